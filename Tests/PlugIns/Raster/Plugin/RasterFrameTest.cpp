/*
 * Checks how edges are rounded, where the crop window lies and which filter is chosen when a frame
 * is described for output.
 */
#include "PlugIns/Raster/Plugin/RasterFrame.h"

#include <gtest/gtest.h>

namespace {

TEST(RasterFrame, FarEdgesAreRoundedAwayFromZero)
{
    // A difference of 5e-7 is dropped as noise, while 0.01 carries the value on to the next
    // integer.
    for (const auto& [value, rounded] : {std::pair{2.0, 2}, {2.0000005, 2}, {2.01, 3}, {-2.01, -3}, {-0.0000005, 0}})
        EXPECT_EQ(RasterRoundOut(value), rounded) << value;
}

TEST(RasterFrame, TheCropWindowHasAPixelAllAroundAndLiesInTheImage)
{
    // A crop from 10 to 20 gives a window that starts at 9 and is 12 wide. Where the crop touches
    // an edge, the image grows by the extra pixel, so 0 to 100 needs a side of 102.
    const struct {
        int32_t start, end, side, windowStart;
    } cases[] = {{10, 20, 100, 9}, {0, 20, 101, 0}, {10, 100, 101, 9}, {0, 100, 102, 0}};
    for (const auto& c : cases) {
        const RasterOutputDesc output =
            *RasterFrame(100, 100, {c.start, c.start, c.end, c.end}).DescribeForExport(false);
        EXPECT_EQ(std::tuple(output.width, output.windowX, output.windowWidth),
                  std::tuple(c.side, c.windowStart, c.end - c.start + 2));
        EXPECT_EQ(std::tuple(output.height, output.windowY, output.windowHeight),
                  std::tuple(c.side, c.windowStart, c.end - c.start + 2));
    }
}

TEST(RasterFrame, TheFineFilterIsForEnlargementsThatItCanHold)
{
    constexpr ZVRect kWindow = {5, 5, 9, 9};
    EXPECT_EQ(RasterFrame(100, 100, kWindow).DescribeForExport(false)->filterType, 2);
    EXPECT_EQ(RasterFrame(100, 8191, kWindow).DescribeForExport(true)->filterType, 5);
    // One pixel more than in the line above is enough to fall back to filter 2.
    EXPECT_EQ(RasterFrame(100, 8192, kWindow).DescribeForExport(true)->filterType, 2);
    EXPECT_FALSE(RasterFrame(32768, 100, kWindow).DescribeForExport(true));
    EXPECT_EQ(RasterFrame(100, 50, kWindow).DescribeForView()->aspectY, 0.5f);
}

} // namespace
