/*
 * Checks enlarged copies of parts of a small picture, given in window pixels.
 */
#include "Platform/Screen/ScaledPixels.h"

#include <gtest/gtest.h>

TEST(ScaledPixels, AreWholeSquaresUpToTheEdgeOfAnOddWindow)
{
    uint32_t pixels[] = {1, 2, 3, 4, 5, 6};
    const ScreenPicture picture = {pixels, 3, {3, 2}};
    const auto part = [&](int32_t scale, const PixelRect& rect) {
        std::vector<uint32_t> copy(static_cast<size_t>(rect.Width()) * rect.Height());
        CopyScaled(picture, scale, rect, copy.data(), rect.Width());
        return copy;
    };
    using Pixels = std::vector<uint32_t>;
    // Doubled, the 3 by 2 picture has 6 by 4 pixels; a window of 5 by 3 cuts the last squares in
    // half.
    EXPECT_EQ(part(2, {0, 0, 5, 3}), (Pixels{1, 1, 2, 2, 3, 1, 1, 2, 2, 3, 4, 4, 5, 5, 6}));
    // Starts inside a square: columns 1, 2, 3 come from picture columns 0, 1, 1.
    EXPECT_EQ(part(2, {1, 1, 4, 3}), (Pixels{1, 2, 2, 4, 5, 5}));
    EXPECT_EQ(part(1, {1, 0, 3, 2}), (Pixels{2, 3, 5, 6}));
}
