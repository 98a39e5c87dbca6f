/*
 * Checks the controls that hold a value between two limits, partly through the item's own methods
 * and partly by what the mouse does and the screen shows.
 */
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

namespace {

class RangeControls : public SampleFixture {
protected:
    SampleDialog& palette = OpenPalette();
};

TEST_F(RangeControls, ADisabledScrollBarKeepsItsValue)
{
    DialogItem& bar = *palette.GetItem(kSampleScrollBar);
    bar.SetMax(10);
    bar.SetValue(4);
    bar.Disable();
    bar.SetValue(8);
    EXPECT_EQ(bar.GetValue(), 4);
}

TEST_F(RangeControls, ATrackbarFollowsTheUserThroughItsDialog)
{
    DialogItem& bar = *palette.GetItem(kSampleTrackbar);
    EXPECT_EQ(std::pair(bar.GetMin(), bar.GetMax()), std::pair(0, 100));
    bar.SetValue(50);
    // The drag goes 300 pixels to the right, and the value stops at the maximum.
    screen->Drag(palette.Middle(kSampleTrackbar), palette.Middle(kSampleTrackbar) + PixelPoint{300, 0});
    Run(500);
    EXPECT_EQ(bar.GetValue(), 100);
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleTrackbar});
}

TEST_F(RangeControls, AProgressBarKeepsOneLimitWhenTheOtherIsSet)
{
    DialogItem& bar = *palette.GetItem(kSampleProgressBar);
    const PixelRect rect = WindowRectOf(bar.window);
    const auto colorAt = [&](int percent) {
        return screen->PixelAt({rect.left + rect.Width() * percent / 100, MiddleOf(bar.window).y});
    };
    // The value 150 lies halfway from 50 to 250, so the colour changes between 45 and 55 percent.
    // With the maximum back at 100 the bar would be full.
    bar.SetMax(250);
    bar.SetMin(50);
    bar.SetValue(150);
    Run();
    EXPECT_EQ(colorAt(45), colorAt(10));
    EXPECT_NE(colorAt(55), colorAt(10));
}

} // namespace
