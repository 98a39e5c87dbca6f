/*
 * Compares what RectTree finds with a plain loop over the same rectangles, for trees of 0 to 69
 * items. The vectors are compared in order, so Find has to report indices ascending.
 */
#include "App/Geometry/Contour/RectTree.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

TEST(RectTree, FindsInOrderWhatLookingAtEveryRectangleFinds)
{
    // Scatters the corners without randomness: i = 4 gives (5, 3) and a rectangle up to (8, 5).
    const auto boundsOf = [](int32_t i) {
        const Point2D corner(static_cast<float>(i * 7 % 23), static_cast<float>(i * 5 % 17));
        return Rect2D(corner, corner + Point2D(3, 2));
    };
    const Rect2D wanted(2, 0, 12, 8);
    for (int32_t count = 0; count < 70; count++) {
        std::vector<int32_t> expected, found;
        for (int32_t i = 0; i < count; i++)
            if (wanted.Intersects(boundsOf(i)))
                expected.push_back(i);
        RectTree(count, boundsOf)
            .Find([&](const Rect2D& rect) { return wanted.Intersects(rect); },
                  [&](int32_t i) {
                      found.push_back(i);
                      // Returning false lets the search go on to the next match.
                      return false;
                  });
        EXPECT_EQ(found, expected) << count;
    }
}

} // namespace
