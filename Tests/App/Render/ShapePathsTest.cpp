/*
 * Makes each kind of shape from a rectangle and checks its segments, its bounds and a point on
 * either side of its edge, then makes it again with too little memory.
 */
#include "App/Render/ShapePaths.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

TEST(ShapePaths, FillTheirRectangleAndAreClosed)
{
    const struct {
        const char* what;
        ArtPath* (*make)(const Rect2D&);
        Rect2D rect;
        int32_t segments;
        Point2D start, inside, outside;
    } cases[] = {
        {"rectangle", MakeRectanglePath, {10, 20, 110, 80}, 4, {10, 20}, {11, 21}, {9, 21}},
        {"rounded", MakeRoundedRectPath, {10, 20, 110, 80}, 8, {110, 70}, {14, 24}, {12, 22}},
        {"rounded and narrow", MakeRoundedRectPath, {10, 20, 18, 80}, 6, {18, 70}, {14, 21}, {11, 21}},
        {"ellipse", MakeEllipsePath, {10, 20, 110, 80}, 4, {110, 50}, {26, 30}, {23, 28}},
    };
    // Corners have a radius of 10, but at most half the width: the narrow shape, 8 wide, has no
    // room for its two short sides and keeps 6 segments. From the corner's centre at (20, 30), the
    // point (14, 24) is 8.5 away and inside, (12, 22) is 11.3 away and outside.
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> art(c.make(c.rect));
        const Path2D& path = art->path;
        EXPECT_EQ(path.segments.Count(), c.segments) << c.what;
        EXPECT_LT((path.start - c.start).Length(), 1e-4) << c.what;
        EXPECT_EQ(path.GetEndPoint(), path.start) << c.what;
        EXPECT_TRUE(path.flags & kPathClosed) << c.what;
        EXPECT_LT((path.GetExactBounds().MinCorner() - c.rect.MinCorner()).Length(), 1e-3) << c.what;
        EXPECT_LT((path.GetExactBounds().MaxCorner() - c.rect.MaxCorner()).Length(), 1e-3) << c.what;
        EXPECT_EQ(path.Contains(c.inside), kPointInside) << c.what;
        EXPECT_EQ(path.Contains(c.outside), kPointOutside) << c.what;

        const unsigned before = CountArtObjects();
        // The fourth allocation fails, when a shape is partly built. The count before includes the
        // finished shape above, which is still alive.
        const AllocationFault fault(3);
        EXPECT_EQ(c.make(c.rect), nullptr) << c.what;
        EXPECT_EQ(CountArtObjects(), before) << c.what;
    }
}
