/*
 * Carries out the steps shared by the tests of the solids palettes: opening a palette, adding and
 * selecting flat art, drawing in an object window. Changes to the document go through its
 * commands, and most steps end with Wait so that palettes and windows have caught up before a test
 * looks at them.
 */
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"

void PaletteFixture::OpenPalette(int16_t command, int index)
{
    Choose(command);
    Window* const window = app->FindPalette(index);
    ASSERT_TRUE(window && window->IsVisible());
    const PixelRect desktop = WindowRectOf(GetDesktopWindow());
    // Keeps 30 pixels free at the right: a palette 200 wide on a desktop of 1920 starts at 1690.
    window->MoveTo(desktop.right - WidthOf(window->GetWindowRect()) - 30, 150);
    palette = window->handle;
    Wait();
}

std::string PaletteFixture::TextIn(int item) const
{
    return TextOf(GetDlgItem(palette, item));
}

void PaletteFixture::AddFlatArt(const char* name, const char* contour)
{
    std::unique_ptr<ArtList> art(NewArtList({NewPath(contour, kArtFilled)}));
    Doc().DoCommand(new CommitArtGObjectCommand(*Doc().scene, nullptr, std::move(art), {}, name));
    // The new object is taken to be the last child of the scene.
    SelectOnly(&Object(ObjectCount() - 1));
}

void PaletteFixture::SelectOnly(BaseObject* object)
{
    Doc().DoCommand(Doc().NewDeselectCommand());
    Doc().scene->PostSelectCommands([this](Command* command) { Doc().DoCommand(command); }, object);
    Wait();
}

void PaletteFixture::Draw(const char* contour)
{
    ASSERT_TRUE(Front());
    Front()->artwork->AppendChild(NewPath(contour, kArtFilled));
    // The path was appended without a command, so this bare one exists for its flags, which
    // announce the change and ask for a redraw.
    Command* const notice = new Command;
    notice->SetFlags(kCmdObjectsChanged | kCmdRedrawView);
    Front()->DoCommand(notice);
    Wait();
}

void PaletteFixture::Activate(Window& window)
{
    window.Select();
    Wait();
}

int PaletteFixture::ObjectWindowCount()
{
    return static_cast<int>(std::ranges::count_if(app->windows, AsObjectWindow));
}
