/*
 * Compares PixelRegion with a plain set of pixels, a bitset of 16 by 16. Random rectangles are
 * added to two regions and to two bitsets side by side, then both kinds are combined by the four
 * set operations and must agree. Equality, bounds and the queries for a point or a rectangle are
 * checked on the same regions.
 */
#include "Platform/Gdi/Pixels/PixelRegion.h"

#include <bitset>
#include <gtest/gtest.h>
#include <random>

namespace {

constexpr int32_t kSide = 16;
using Pixels = std::bitset<kSide * kSide>;

// The region must lie within the square, as the coordinates become an index unchecked. The
// rectangles that ForEach hands out may not overlap.
Pixels PixelsOf(const PixelRegion& region)
{
    Pixels pixels;
    region.ForEach([&](const PixelRect& rect) {
        for (int32_t y = rect.top; y < rect.bottom; ++y)
            for (int32_t x = rect.left; x < rect.right; ++x) {
                EXPECT_FALSE(pixels[y * kSide + x]) << "a pixel in two rectangles";
                pixels[y * kSide + x] = true;
            }
    });
    return pixels;
}

} // namespace

TEST(PixelRegion, CombinesLikeTheSetsOfItsPixels)
{
    std::mt19937 random(7);
    // Goes up to 16 inclusive, because right and bottom edges lie one past the last pixel.
    const auto coordinate = [&] { return static_cast<int32_t>(random() % (kSide + 1)); };
    for (int round = 0; round < 3000; ++round) {
        PixelRegion regions[2];
        Pixels pixels[2];
        for (int i = 0; i < 2; ++i)
            for (int n = random() % 4; n >= 0; --n) {
                const int32_t x = coordinate(), y = coordinate();
                // The maximum keeps the edges in order. Equal edges make an empty rectangle, which
                // must do no harm.
                const PixelRegion rect(PixelRect{x, y, std::max(x, coordinate()), std::max(y, coordinate())});
                regions[i].Add(rect);
                pixels[i] |= PixelsOf(rect);
            }
        PixelRegion sum = regions[0], common = regions[0], rest = regions[0], either = regions[0];
        sum.Add(regions[1]);
        common.Intersect(regions[1]);
        rest.Subtract(regions[1]);
        either.Exclusive(regions[1]);
        ASSERT_EQ(PixelsOf(sum), pixels[0] | pixels[1]);
        ASSERT_EQ(PixelsOf(common), pixels[0] & pixels[1]);
        ASSERT_EQ(PixelsOf(rest), pixels[0] & ~pixels[1]);
        ASSERT_EQ(PixelsOf(either), pixels[0] ^ pixels[1]);

        // The same set is the same value, however it came about.
        PixelRegion again = common;
        // What both have and what just one has make up the sum, built here by another way.
        again.Add(either);
        ASSERT_TRUE(again == sum);
        PixelRect around;
        sum.ForEach([&](const PixelRect& rect) { around = Union(around, rect); });
        ASSERT_EQ(sum.Bounds(), around);
        // The remainder turns 16 into 0, since a pixel ends at 15.
        const PixelPoint point{coordinate() % kSide, coordinate() % kSide};
        ASSERT_EQ(sum.Contains(point), PixelsOf(sum)[point.y * kSide + point.x]);

        // With sides of 1 to 6 this may stick out of the square, so it is checked by subtraction
        // and not through the bitset.
        const PixelRect part = RectAt(point, {1 + coordinate() / 3, 1 + coordinate() / 3});
        PixelRegion missing = part;
        missing.Subtract(sum);
        ASSERT_EQ(sum.Covers(part), missing.IsEmpty());
    }
}
