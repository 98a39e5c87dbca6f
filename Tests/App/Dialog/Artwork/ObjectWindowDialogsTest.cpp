/*
 * Drives the bar of an artwork window and the dialog that averages points, by clicks and menu
 * commands as a user would. Each test begins with a new, empty artwork in front, and palette holds
 * the handle of its bar, through which the items are found. What was done is then read from the
 * windows and the art themselves.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Dialog/Artwork/ObjectWindowBar.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

class ObjectWindowDialogs : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        Choose(kMenuNewArtwork);
        // Stops here if no window has opened, since the next line goes through it to the bar.
        ASSERT_TRUE(Front());
        palette = Front()->bar->handle;
    }
};

TEST_F(ObjectWindowDialogs, TheBarAppliesChangesWhileItsWindowIsActive)
{
    ObjectWindow& window = *Front();
    EXPECT_FALSE(IsEnabled(kObjectBarApply));
    Draw("0 0 m 40 0 L 40 40 L 0 0 L z");
    Activate(Doc());
    EXPECT_FALSE(IsEnabled(kObjectBarApply));
    Activate(window);
    SavePicture("object-bar");
    ClickOn(kObjectBarApply);
    EXPECT_EQ(ObjectCount(), 1);
    EXPECT_FALSE(IsEnabled(kObjectBarApply));
    EXPECT_TRUE(window.HasFocus());

    Choose(kMenuSelectAll);
    Choose(kMenuClear);
    // Applying an emptied artwork removes the object and closes the window, so the reference
    // window must not be used from here on.
    ClickOn(kObjectBarApply); // the button goes with its window
    EXPECT_EQ(ObjectCount(), 0);
    EXPECT_EQ(ObjectWindowCount(), 0);
}

TEST_F(ObjectWindowDialogs, TheBarChoosesTheViewerAndNeverCoversItsList)
{
    ObjectWindowBar& bar = *Front()->bar;
    const int before = Front()->viewHandlers->ActiveIndex();
    EXPECT_EQ(bar.GetItem(kObjectBarViewers)->GetValue(), before + 1);
    // The click below goes to the second entry, which is a change only if the first one is active.
    ASSERT_EQ(before, 0);
    const PixelRect list = WindowRectOf(GetDlgItem(palette, kObjectBarViewers));
    const PixelPoint secondEntry = {list.left + 20, list.bottom + 20};
    screen->Click({secondEntry.x, list.top + 6}).After(20).Click(secondEntry);
    Wait(100);
    EXPECT_NE(Front()->viewHandlers->ActiveIndex(), before);
    EXPECT_TRUE(Front()->HasFocus());

    EXPECT_EQ(bar.GetItem(kObjectBarApply)->GetRect().right, bar.GetClientRect().right - 4);
    // At a width of 50 there is no room for both, and the button has to stop at the edge of the
    // list.
    bar.OnSize(50, 20);
    EXPECT_EQ(bar.GetItem(kObjectBarApply)->GetRect().left, bar.GetItem(kObjectBarViewers)->GetRect().right);
}

TEST_F(ObjectWindowDialogs, PointsAreAveragedOnlyWhenThatIsConfirmed)
{
    Draw("0 0 m 40 20 L");
    Choose(kMenuSelectAll);
    const auto start = [this] { return static_cast<ArtPath*>((*Front()->GetArtList())[0])->path.start; };

    // Set up before the menu command, which opens the dialog that this acts on.
    InNextDialog([this](WindowHandle dialog) {
        ClickItem(dialog, kAverageSameY);
        SavePicture("average");
        PostMessageA(dialog, WM_CLOSE, 0, 0);
    });
    Choose(kMenuAveragePoints);
    EXPECT_EQ(start(), Point2D(0, 0));

    // The item for the same y is not clicked again, yet the start is expected at (0, 10), the mean
    // of 0 and 20 in y alone, and not at (20, 10). So that choice must already be set when the
    // dialog opens.
    InNextDialog([this](WindowHandle dialog) { ClickItem(dialog, Dialog::kOkItem); });
    Choose(kMenuAveragePoints);
    EXPECT_EQ(start(), Point2D(0, 10));
    Choose(kMenuUndo);
    EXPECT_EQ(start(), Point2D(0, 0));
}

} // namespace
