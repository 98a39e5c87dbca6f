/*
 * Drives the whole test program through a scripted screen and compares the notes it takes, and
 * pixels of the screen, with what a user should cause. Input is queued first; Run then lets the
 * program work through it and returns the notes of that stretch, so a test can alternate between
 * the two. The file and print dialogs are answered by a ShellScript, while menus, palette and the
 * program's own dialog get real keys and clicks.
 */
#include "Platform/Gdi/Pictures/PngPicture.h"
#include "Platform/Shell/ShellScript.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Shell/PressKeys.h"
#include "Tests/Platform/Shell/TestProgram/TestDocument.h"
#include "Tests/Platform/Shell/TestProgram/TestPalette.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <algorithm>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF, kBlack = 0, kSmoothGreen = 0x28A05A, kHandleRed = 0xC80000;

using Notes = std::vector<std::string>;

// The whole program, used as a user does.
class ProgramTest : public WindowFixture {
protected:
    // The library is loaded first because the program is built from it; the order of the members
    // ensures this.
    ProgramTest() : resources(LoadLibraryA("TestProgram.dll")), program(std::make_unique<TestProgram>(resources))
    {
        SetShellScript(&script);
        EXPECT_TRUE(program->Start());
        screen.After(100);
    }

    void TearDown() override
    {
        // The program goes before the script and the library it uses, and before the base class
        // takes down the screen.
        program.reset();
        SetShellScript(nullptr);
        FreeLibrary(resources);
        WindowFixture::TearDown();
    }

    // What it notes while the script runs, but for the frame's activation and for notes that begin so.
    Notes Run(const char* leaveOut = "frame")
    {
        // Starts from an empty list, so each call reports its own stretch alone. An empty leaveOut
        // would remove everything, as every note begins with it.
        program->notes.clear();
        program->Run();
        std::erase_if(program->notes,
                      [&](const std::string& note) { return note.starts_with("frame") || note.starts_with(leaveOut); });
        return program->notes;
    }

    static PixelPoint OnScreen(WindowHandle window, PixelPoint point)
    {
        ClientToScreen(window, &point);
        return point;
    }
    // Refers to the last document in the list, so the result changes meaning once another is
    // opened.
    PixelPoint InView(PixelPoint point) const { return OnScreen(program->documents.back()->view, point); }

    ShellScript script;
    TemporaryFolder folder;
    ModuleHandle resources;
    std::unique_ptr<TestProgram> program;
};

} // namespace

TEST_F(ProgramTest, ShowsARubberBandWhileADragPollsTheMouse)
{
    const PixelPoint from = InView({50, 50}), to = InView({150, 110});
    // The picture is saved before the release because the band exists only during the drag. The
    // size counts both ends: 150 - 50 + 1 = 101 and 110 - 50 + 1 = 61.
    screen.Move(from).Press().After(50).Move(to).After(100).SavePicture(folder.Real("band.png")).After(10).Release();
    EXPECT_EQ(Run(), Notes{"shape 101 x 61"});

    const std::string file = folder.Read("band.png");
    const PngPicture band = ReadPng(file.data(), file.size());
    const auto bandAt = [&](PixelPoint point) {
        // Pixels lie row by row, and the mask drops the top byte so that only the colour is
        // compared.
        return band.pixels[size_t(point.y) * band.size.width + point.x] & kWhite;
    };
    EXPECT_EQ(bandAt(from), kBlack);
    EXPECT_EQ(bandAt(from + PixelPoint{5, 5}), kWhite);
    // Then the shape itself, with handles from a monochrome buffer.
    EXPECT_EQ(screen.PixelAt(from + PixelPoint{2, 2}), kHandleRed);
    EXPECT_EQ(screen.PixelAt(from), kWhite);
    EXPECT_EQ(screen.PixelAt(from + PixelPoint{50, -3}), kWhite);
}

TEST_F(ProgramTest, TakesItsToolFromAPopupMenuAndPaintsWithTheGraphicsLibrary)
{
    screen.Click(OnScreen(program->documents.back()->box, {5, 5})).After(50).Key("S");
    screen.After(50).Drag(InView({40, 40}), InView({240, 140}));
    EXPECT_EQ(Run(), (Notes{"command 1003", "shape 201 x 101"}));
    EXPECT_EQ(screen.PixelAt(InView({140, 90})), kSmoothGreen);
    // The ellipse has its centre at (140, 90) and radii of 100 and 50. For this point 0.92² +
    // 0.84² is about 1.55, more than 1, so it lies in the frame but outside the curve.
    EXPECT_EQ(screen.PixelAt(InView({48, 48})), kWhite) << "outside the ellipse";

    // Scrolled, with what comes into view painted anew.
    screen.After(50).Click(OnScreen(program->documents.back()->down, {5, 400}));
    Run();
    // The shape ended at y = 140, so scrolling by 160 takes it out of view and leaves white.
    EXPECT_EQ(program->documents.back()->scrolled, (PixelPoint{0, 160}));
    EXPECT_EQ(screen.PixelAt(InView({140, 90})), kWhite);
}

TEST_F(ProgramTest, DrawsSmoothlyOnAViewBetweenItsPaintings)
{
    Run(); // and all is painted
    SmoothPort port(program->documents.front()->view);
    // Worked out before the second document opens, while both points still refer to the first.
    // Both lie inside the ellipse: one at its centre, the other 60 of 70 pixels to the left.
    const PixelPoint covered = InView({70, 70}), open = InView({10, 70});
    port.FillEllipse({0, 0, 140, 140}, MakeColor(1, 2, 3));
    Run();
    EXPECT_EQ(screen.PixelAt(covered), 0x010203u);

    screen.Key("Ctrl+N"); // lies over the first one, but for its left and top
    Run();
    // The port was made before the new document covered the view. It must follow that change: the
    // open part takes the new colour, the covered one stays white.
    port.FillEllipse({0, 0, 140, 140}, MakeColor(4, 5, 6));
    Run();
    EXPECT_EQ(screen.PixelAt(open), 0x040506u);
    EXPECT_EQ(screen.PixelAt(covered), kWhite);
}

TEST_F(ProgramTest, KeepsTheFocusInAPalettesFieldAtEveryKey)
{
    screen.Key("F6");
    Run();
    const WindowHandle width = GetDlgItem(program->palette->window, 3);
    screen.After(50).Click(OnScreen(width, {5, 5})).After(50).Type("12");
    screen.After(50).Key("Tab");
    // Focus comes with 256 and goes with 512. Each of the two digits brings 1024 and then 768, and
    // no focus change stands between them.
    EXPECT_EQ(Run(), (Notes{"palette item 3 code 256", "palette item 3 code 1024", "palette item 3 code 768",
                            "palette item 3 code 1024", "palette item 3 code 768", "palette item 3 code 512",
                            "palette item 5 code 256"}));

    // Accelerators of the frame work from there, but for those of disabled commands.
    PressKeys(screen, {"Ctrl+Z", "Ctrl+N"});
    // Ctrl+Z leaves no command here because its command is disabled; Ctrl+N gives 200.
    EXPECT_EQ(Run("palette"), (Notes{"command 200", "document deactivated", "document activated"}));

    // So do its menus.
    screen.After(50).Click(OnScreen(width, {5, 5}));
    PressKeys(screen, {"Alt+F", "N"});
    const Notes notes = Run("palette");
    EXPECT_EQ(std::count(notes.begin(), notes.end(), "command 200"), 1);
}

TEST_F(ProgramTest, RunsADialogWithEveryControl)
{
    PressKeys(screen, {"Alt+V", "C", "Alt+N"});
    screen.After(50).Type("7");
    PressKeys(screen, {"Alt+V", "Enter"});
    const Notes notes = Run();
    EXPECT_EQ(std::count(notes.begin(), notes.end(), "item 4 code 0"), 1) << "the check box";
    EXPECT_EQ(notes.back(), "dialog 1");
    // When the dialog has closed, the frame must be active again and not some other window.
    EXPECT_EQ(GetActiveWindow(), program->frame);
}

TEST_F(ProgramTest, OpensAndPrints)
{
    script.fileAnswers.push_back({.path = "C:\\tmp\\Vase.txt"});
    script.printerAnswers.push_back({});
    script.printers = {"Office"};
    PressKeys(screen, {"Ctrl+O", "Ctrl+P"});
    EXPECT_EQ(Run(), (Notes{"command 201", "file C:\\tmp\\Vase.txt", "command 210", "printer chosen"}));
    EXPECT_EQ(script.dialogs, (std::vector<std::string>{"open", "print"}));
}

TEST_F(ProgramTest, EndsWithItsDocumentsWhenTheDesktopClosesIt)
{
    screen.Key("Ctrl+N");
    // Comes from the desktop and not from a key or menu, so "close" is noted without a command
    // before it.
    screen.After(100).Add({.kind = ScreenEvent::kClose});
    EXPECT_EQ(Run("document"), (Notes{"command 200", "close"}));
    EXPECT_FALSE(IsWindow(program->frame));
}
