#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "Tests/App/Framework/FrameworkFixture.h"

#include <filesystem>

namespace {

class FrameworkWindow : public FrameworkFixture {
protected:
    struct Floating : Window {
        using Window::Window;
        void OnRectChanged(const IntRect& rect) override { told = rect; }
        bool Close() override
        {
            Hide();
            return true;
        }
        IntRect told;
    };

    ~FrameworkWindow() override { SetSystemVersion({}); }

    void UseShell(bool isNew)
    {
        app.newShell = isNew;
        SetSystemVersion({.majorVersion = isNew ? 4u : 3u});
    }

    Floating& NewPalette()
    {
        auto* const palette = new Floating(&app, kPlainWindowKind);
        palette->Create();
        palette->SetRect({100, 100, 300, 200});
        app.AddWindow(palette);
        Run();
        return *palette;
    }

    PlainView& Opened()
    {
        folder.Write("a.vsc", "old");
        auto& view = static_cast<PlainView&>(*app.OpenDocument(FileSpec(folder.Program("a.vsc").c_str()), 0));
        view.SetChanged();
        return view;
    }

    int FileCount() const
    {
        return std::ranges::count_if(std::filesystem::directory_iterator(folder.Real("")),
                                     [](const auto& file) { return file.is_regular_file(); });
    }
};

TEST_F(FrameworkWindow, SavingReplacesTheFileOrLeavesItAsItWas)
{
    PlainView& view = Opened();
    view.content = "full";
    EXPECT_FALSE(view.Save());
    EXPECT_EQ(folder.Read("a.vsc"), "old");
    EXPECT_TRUE(view.changed);

    view.content = "new";
    view.fileType = kFileTypeZV3D;
    EXPECT_TRUE(view.Save());
    EXPECT_EQ(folder.Read("a.vsc"), "new");
    EXPECT_EQ(view.writtenType, kFileTypeZV3D);
    EXPECT_FALSE(view.changed);

    EXPECT_EQ(FileCount(), 1);
}

TEST_F(FrameworkWindow, ClosingAsksAndStaysOpenUnlessThatWentWell)
{
    const struct {
        int button;
        const char *content, *file;
        bool closes;
    } cases[] = {{kAlertCancel, "new", "old", false},
                 {kAlertYes, "full", "old", false},
                 {kAlertYes, "new", "new", true},
                 {3, "new", "old", true}};
    for (const auto& c : cases) {
        PlainView& view = Opened();
        view.content = c.content;
        AnswerAlerts({c.button});
        EXPECT_EQ(app.CloseWindow(&view), c.closes) << c.button << c.content;
        EXPECT_EQ(folder.Read("a.vsc"), c.file);
        if (!c.closes)
            app.RemoveWindow(&view);
    }
}

TEST_F(FrameworkWindow, AWindowThatLeavesTheScreenIsBroughtBack)
{
    Floating& palette = NewPalette();
    palette.MoveTo(-195, 760);
    SendMessageA(palette.handle, WM_EXITSIZEMOVE, 0, 0);
    EXPECT_EQ(palette.told, (IntRect{-180, 748, 20, 848}));
    SendMessageA(palette.handle, WM_DISPLAYCHANGE, 32, PackHalves(640, 480));
    EXPECT_EQ(palette.GetWindowRect(), (IntRect{1, 380, 201, 480}));

    EXPECT_FALSE(palette.SetRect({50, 50, 50, 90}));
    EXPECT_TRUE(palette.SetRect({5000, 50, 5200, 150}));
    EXPECT_EQ(palette.GetWindowRect(), (IntRect{412, 270, 612, 370}));
}

TEST_F(FrameworkWindow, APaletteReturnsWhenTheScreenGrowsAgainUnlessItWasMoved)
{
    Floating& palette = NewPalette();
    const auto placeOnScreenOf = [&](int32_t width, int32_t height) {
        SendMessageA(palette.handle, WM_DISPLAYCHANGE, 32, PackHalves(width, height));
        return IntPoint{palette.GetWindowRect().left, palette.GetWindowRect().top};
    };
    palette.MoveTo(800, 100);
    EXPECT_EQ(placeOnScreenOf(640, 480), (IntPoint{440, 100}));
    EXPECT_EQ(placeOnScreenOf(700, 480), (IntPoint{500, 100}));
    EXPECT_EQ(placeOnScreenOf(1024, 768), (IntPoint{800, 100}));
    placeOnScreenOf(640, 480);
    palette.MoveTo(400, 50);
    EXPECT_EQ(placeOnScreenOf(1024, 768), (IntPoint{400, 50}));
}

TEST_F(FrameworkWindow, PalettesAreMovedAndClosedByTheirCaptionWhoeverDrawsIt)
{
    for (const bool newShell : {true, false}) {
        UseShell(newShell);
        Floating &palette = NewPalette(), &other = NewPalette();
        EXPECT_TRUE(IsPaletteWindow(palette.handle)) << newShell;
        screen->Drag({200, 108}, {500, 408});
        Run(200);
        EXPECT_EQ(other.told, (IntRect{400, 400, 600, 500})) << newShell;

        screen->KeyDown(VK_CONTROL);
        Run();
        SendMessageA(other.handle, WM_SYSCOMMAND, SC_CLOSE, 0);
        screen->KeyUp(VK_CONTROL);
        Run();
        EXPECT_FALSE(palette.IsVisible() || other.IsVisible()) << newShell;
    }
    EXPECT_FALSE(IsPaletteWindow(NewView().handle) || IsPaletteWindow(app.frameWindow));
}

TEST_F(FrameworkWindow, TheDrawnCloseBoxOpensTheCaptionMenu)
{
    UseShell(false);
    Floating& palette = NewPalette();
    screen->Click({106, 106}).After(50).Key("Down");
    screen->Key("Enter");
    Run(200);
    EXPECT_FALSE(palette.IsVisible());
}

} // namespace
