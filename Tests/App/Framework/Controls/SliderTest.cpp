/*
 * Checks the slider by its pixels, its messages and the mouse. The middle of the thumb travels
 * from pixel 5 to pixel 95, so a value's share of the range times 90, plus 5, is where the thumb
 * has to be. During a drag the item's callback hears of the values, while the dialog gets a single
 * hit at the end.
 */
#include "App/Framework/Controls/Slider.h"

#include "App/Framework/Controls/BitmapTable.h"
#include "Resources/ResourceIds.h"
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

namespace {

// 101 pixels wide, with a thumb of 11.
class Sliders : public SampleFixture {
protected:
    // The middle of the thumb as the screen shows it, or -1.
    int32_t ThumbPosition()
    {
        Run(10);
        std::vector<int32_t> covered;
        // The corner has to stay bare, as it supplies the background colour. Row 5 has to cross
        // the thumb and nothing else, or a slider without a thumb would not give -1.
        const uint32_t face = screen->PixelAt(PointIn(slider.window, {0, 0}));
        for (int32_t x = 0; x < 101; ++x) {
            if (screen->PixelAt(PointIn(slider.window, {x, 5})) != face)
                covered.push_back(x);
        }
        return covered.empty() ? -1 : (covered.front() + covered.back()) / 2;
    }

    LRESULT Send(uint32_t message, WPARAM wParam, LPARAM lParam = 0)
    {
        return SendMessageA(slider.window, message, wParam, lParam);
    }

    DialogItem& slider = *OpenPalette().GetItem(kSampleSlider);
};

TEST_F(Sliders, ShowTheirValueWithinTheirRange)
{
    EXPECT_EQ(ThumbPosition(), 50);
    slider.SetMin(-100);
    EXPECT_EQ(slider.GetValue(), 50);
    // 50 is three quarters of the way from -100 to 100: 5 + 67.5, rounded up.
    EXPECT_EQ(ThumbPosition(), 73);
    slider.SetValue(-70000);
    EXPECT_EQ(slider.GetValue(), -100);
    EXPECT_EQ(ThumbPosition(), 5);
    slider.SetMax(-100);
    EXPECT_EQ(slider.GetMax(), -100);
    slider.Disable();
    EXPECT_EQ(ThumbPosition(), -1);
    EXPECT_TRUE(TakeHits().empty());
}

TEST_F(Sliders, TellEveryValueOfADragAndHitOnceAtItsEnd)
{
    std::vector<int32_t> values;
    slider.callback = [&](DialogItem& item) {
        values.push_back(item.GetValue());
        item.SetValue(0); // ignored until the end
    };
    // Ends outside the slider, which shows that the drag follows the mouse there and that the
    // value stops at 100.
    screen->Drag(PointIn(slider.window, {50, 9}), PointIn(slider.window, {150, 60}));
    Run(500);
    ASSERT_GT(values.size(), 5u);
    // An obeyed SetValue(0) would show up as a fall in this list.
    EXPECT_TRUE(std::ranges::is_sorted(values));
    EXPECT_EQ(std::pair(values.front(), values.back()), std::pair(50, 100));
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleSlider});
    EXPECT_FALSE(GetCapture());
}

TEST_F(Sliders, EndTheirDragWhenAnAlertTakesTheMouse)
{
    int calls = 0;
    slider.callback = [&](DialogItem&) {
        if (++calls == 2)
            ReleaseCapture(); // as an alert does
    };
    screen->Drag(PointIn(slider.window, {50, 9}), PointIn(slider.window, {90, 9}));
    Run(500);
    EXPECT_EQ(calls, 3) << "two for moves, and one for the end";
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleSlider});
}

TEST_F(Sliders, JumpToAClick)
{
    screen->Click(PointIn(slider.window, {14, 9}));
    Run();
    // (14 - 5) / 90 of the range from 0 to 100.
    EXPECT_EQ(slider.GetValue(), 10);
    EXPECT_EQ(ThumbPosition(), 14);
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleSlider});
}

TEST_F(Sliders, HaveUpToFourThumbsWhichKnowWhenTheyAreApart)
{
    Send(kSliderAddThumb, kTableSliderThumb, 1);
    // The first thumb is still at 50, so the two are apart until it follows to 20 as well.
    Send(kSliderSetValue, 20, PackHalves(2, true));
    EXPECT_EQ(Send(kSliderIsApart, 1), kSliderThumbApart);
    Send(kSliderSetValue, 20, PackHalves(1, true));
    EXPECT_EQ(Send(kSliderIsApart, 2), 0);

    for (int number = 3; number <= 5; ++number) {
        Send(kSliderAddThumb, kTableSliderThumb, 0);
        Send(kSliderSetValue, 70, PackHalves(number, true));
        // Values are set by a number from 1 but read by an index from 0. The fifth thumb was
        // refused and reads as 0.
        EXPECT_EQ(Send(kSliderGetValue, number - 1), number <= 4 ? 70 : 0);
    }
}

TEST_F(Sliders, HaveNoThumbWithoutTheTable)
{
    EXPECT_EQ(BitmapTableSize(kTableSliderThumb), (PixelSize{11, 15}));
    EXPECT_EQ(BitmapTableSize(1030), PixelSize());
    // The failed load also drops the table that was there, so the repaint below finds no thumb to
    // draw.
    EXPECT_FALSE(LoadBitmapTable(app.resourceModule, kDataBitmapTable + 1));
    InvalidateRect(slider.window, nullptr, true);
    EXPECT_EQ(ThumbPosition(), -1);
}

} // namespace
