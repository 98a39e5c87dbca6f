/*
 * Drives the tool palette with scripted mouse input and checks both the global tool variables and
 * what the current window is told. The fixture creates the palette and a Listener, adds both to
 * the application and makes the Listener current, so that commands and changes of tool arrive
 * there. Cells are addressed by column and row, and a cell's look is read from the screen.
 */
#include "App/Shell/Palettes/ToolPalette.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

// Stands for the current window, and notes what it is asked and told.
class Listener : public Window {
public:
    Listener() : Window(application, kPlainWindowKind) {}

    // Notes the command and answers true, as if it had been carried out.
    bool DoMenuCommand(int16_t id) override { return commands.push_back(id), true; }
    void PreferencesChanged(int32_t tool) override { toldTool = tool; }

    std::vector<int> commands;
    int32_t toldTool = kNoTool;
};

class ToolPalettes : public FrameworkFixture {
protected:
    // Pixels from one cell to the next. The middle of cell 1, 0 is thus at 1 * 29 + 14 = 43, 14.
    static constexpr int32_t kPitch = 29;

    ToolPalettes()
    {
        app.AddWindow(&palette);
        app.AddWindow(&listener);
        app.currentWindow = &listener;
        Run();
    }

    PixelPoint Cell(int column, int row) const
    {
        return PointIn(palette.handle, {column * kPitch + 14, row * kPitch + 14});
    }
    // Looks 13 pixels up and left of the middle, one pixel inside the cell's corner, where the
    // background shows and not the tool's picture.
    bool LooksSelected(PixelPoint cell) { return (screen->PixelAt(cell - PixelPoint{13, 13}) & 0xFFFFFF) == 0x336EB8; }

    // Clicks 60 ms apart count as belonging together; the run of a second afterwards keeps the
    // next call from continuing them.
    void Click(PixelPoint cell, int times = 1)
    {
        for (int click = 0; click < times; ++click)
            screen->Click(cell).After(60);
        Run(1000);
    }

    // Must stay before the cells, which are worked out from its window handle when the fixture is
    // built. They are screen points and don't follow the palette if it moves.
    ToolPalette& palette = *CreateToolPalette(&app, kDataDocumentTools, 200, 100);
    Listener& listener = *new Listener;
    const PixelPoint select = Cell(0, 0), box = Cell(0, 2), axes = Cell(0, 5);
};

TEST_F(ToolPalettes, AreAsLargeAsTheirGridAndRememberTheirPlace)
{
    EXPECT_EQ(ClientRectOf(palette.handle).Size(), (PixelSize{2 * kPitch, 7 * kPitch}));
    EXPECT_EQ(WindowRectOf(palette.handle).TopLeft(), (PixelPoint{200, 100}));
    palette.MoveTo(300, 150);
    EXPECT_EQ(preferences.GetPalettePosition(kDocumentToolPalette).x, 300);
    EXPECT_FALSE(CreateToolPalette(&app, 9999, 0, 0));
}

TEST_F(ToolPalettes, AClickChoosesTheToolForAllWindows)
{
    // Set so that the click can be seen to clear it.
    SavedTool = kHandTool;
    EXPECT_TRUE(LooksSelected(select));
    Click(Cell(1, 0));
    Click(box);
    EXPECT_EQ(CurrentTool, kBoxTool);
    EXPECT_EQ(SavedTool, kNoTool);
    // The tool of cell 1, 0, clicked before the box. Choosing a tool that doesn't select must
    // leave it as it is.
    EXPECT_EQ(LastSelectionTool, kDirectSelectionTool);
    EXPECT_EQ(listener.toldTool, kBoxTool);
    EXPECT_TRUE(LooksSelected(box) && !LooksSelected(select));
    EXPECT_TRUE(listener.commands.empty());
}

TEST_F(ToolPalettes, TheSecondClickOrAltOpensTheOptionsButHelpModeExplains)
{
    // Three clicks give one command: the first chooses, the second opens the options and the third
    // adds nothing.
    Click(box, 3);
    EXPECT_EQ(listener.commands, std::vector<int>{kMenuCreateBox});

    // Alt stays down to the end, so the last click also shows that help mode comes before the
    // options.
    screen->KeyDown(VK_MENU);
    Click(Cell(0, 6));
    app.EnterHelpMode();
    Click(box);
    EXPECT_EQ(listener.commands, (std::vector<int>{kMenuCreateBox, kMenuZoomToFit}));
    EXPECT_EQ(app.helpTopics, std::vector<int32_t>{kToolTopicBase + kBoxTool});
}

TEST_F(ToolPalettes, HoldingTheButtonOffersTheOtherToolsOfTheCell)
{
    // After 250 ms the hold is still a plain click and gives the cell's own tool. After 500 ms the
    // other tools are on offer, and a move of 2 * 29 + 4 = 62 pixels to the right picks the last
    // of them, which then stays in the cell.
    screen->Move(axes).Press().After(250).Release();
    Run(1000);
    EXPECT_EQ(CurrentTool, kRotateXTool);

    screen->Move(axes).Press().After(500).Move(axes + PixelPoint{2 * kPitch + 4, 0}).After(50).Release();
    Run(1500);
    EXPECT_EQ(CurrentTool, kRotateZTool);
    Click(select);
    Click(axes);
    EXPECT_EQ(CurrentTool, kRotateZTool);

    screen->KeyDown(VK_SHIFT);
    // Two clicks on the selection tool with Shift held bring the first tool of the axes cell back.
    Click(select, 2);
    Click(axes);
    EXPECT_EQ(CurrentTool, kRotateXTool);
}

TEST_F(ToolPalettes, SelectingAVariantBringsItOut)
{
    EXPECT_FALSE(palette.SelectTool(kPenTool, true));
    // False as the second argument only brings the tool out in its cell, without choosing it; the
    // click below then does that.
    EXPECT_TRUE(palette.SelectTool(kRotateYTool, false));
    EXPECT_EQ(CurrentTool, kSelectionTool);
    Click(axes);
    EXPECT_EQ(CurrentTool, kRotateYTool);
    EXPECT_TRUE(palette.SelectTool(kGroupSelectionTool, true));
    EXPECT_TRUE(CurrentTool == kGroupSelectionTool && LooksSelected(Cell(1, 0)));
}

} // namespace
