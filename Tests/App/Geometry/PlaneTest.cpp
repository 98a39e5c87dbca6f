/*
 * Checks how planes are built and on which side points and boxes lie, and where segments, lines
 * and rays meet a plane, with most of the cases at the borders of being parallel, touching or too
 * close.
 */
#include "App/Geometry/Plane.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Ray3D.h"

#include <gtest/gtest.h>

TEST(Plane, TurnsCounterClockwiseAroundItsNormal)
{
    const Plane plane({0, 0, 0}, {1, 0, 0}, {0, 1, 0});
    EXPECT_EQ(plane.normal, Vector3(0, 0, 1));
    EXPECT_EQ(plane.d, 0);
    EXPECT_TRUE(plane.IsBehind({5, 5, -0.001f}));
    EXPECT_FALSE(plane.IsBehind({5, 5, 0}));
    EXPECT_EQ(Plane({0, 0, 2}, {4, 0, 2}, {0, 3, 2}).AbsDot({9, 9, -1}), 3);
    // The cross product of the two short sides has length 0.0001 and is kept as it is.
    EXPECT_EQ(Plane({0, 0, 0}, {0.01f, 0, 0}, {0, 0.01f, 0}).normal, Vector3(0, 0, 0.0001f))
        << "too short to normalise";
}

// The closeness is measured straight to the plane, not along the segment. From (0, 0, -3) to (4,
// 0, 1) the far end lies 1 above the ground but 1.41 from the crossing, and a limit of 1.1 already
// rejects it while 0.9 does not.
TEST(Plane, CrossesASegmentOnlyWhereEnoughOfItRemains)
{
    const Plane ground({0, 0, 1}, {0, 0, 0});
    // 0.6 and 0.8 are not exact as floats, so for the segment along this plane 4.8 - 4.8 may not
    // come out as zero, and it must still count as parallel.
    const Plane slope({0.6f, 0, 0.8f}, {0, 0, 0});
    const struct {
        const char* what;
        const Plane& plane;
        Vector3 from, to;
        double tooClose;
        bool crosses;
        Vector3 crossing;
    } cases[] = {
        {"through the middle", ground, {0, 0, -1}, {0, 0, 1}, 0, true, {0, 0, 0}},
        {"too close to an end", ground, {0, 0, -1}, {0, 0, 1}, 2, false, {}},
        {"near the far end", ground, {0, 0, -3}, {4, 0, 1}, 1.1, false, {}},
        {"just far enough from it", ground, {0, 0, -3}, {4, 0, 1}, 0.9, true, {3, 0, 0}},
        {"ends before it", ground, {0, 0, 2}, {0, 0, 1}, 0, false, {}},
        {"starts on it", ground, {1, 1, 0}, {0, 0, 1}, 0, true, {1, 1, 0}},
        {"lies in it", ground, {0, 0, 0}, {1, 0, 0}, 0, false, {}},
        {"a slanted plane", slope, {0, 0, -4}, {0, 0, 4}, 0, true, {0, 0, 0}},
        {"along a slanted plane", slope, {-4, 1, 3}, {4, 1, -3}, 0, false, {}},
    };
    for (const auto& c : cases) {
        Vector3 crossing;
        EXPECT_EQ(c.plane.IntersectSegment(c.from, c.to, crossing, c.tooClose), c.crosses) << c.what;
        EXPECT_EQ(crossing, c.crossing) << c.what;
    }
}

TEST(Plane, CrossesALineBeyondItsPoints)
{
    const Plane wall({1, 0, 0}, {5, 0, 0});
    Vector3 crossing;
    EXPECT_TRUE(wall.IntersectLine({0, 0, 0}, {1, 1, 0}, crossing));
    EXPECT_EQ(crossing, Vector3(5, 5, 0));
    // This line would reach the wall after 1250 steps, but it is so nearly parallel that it counts
    // as missing it.
    EXPECT_FALSE(wall.IntersectLine({0, 0, 0}, {0.004f, 1, 0}, crossing));
}

TEST(Plane, MeetsARayAheadOfIt)
{
    const Plane ground({0, 0, 1}, {0, 0, 0});
    double t;
    EXPECT_TRUE(ground.IntersectRay(Ray3D({0, 0, 4}, {0, 0, -2}), t));
    // t counts in lengths of the given direction: 4 units at 2 per step.
    EXPECT_EQ(t, 2);
    EXPECT_FALSE(ground.IntersectRay(Ray3D({0, 0, 4}, {0, 0, 2}), t));
    EXPECT_FALSE(ground.IntersectRay(Ray3D({0, 0, 4}, {1, 0, 0}), t));
}

TEST(Plane, FacesTheViewer)
{
    // With perspective the viewer stands at the origin, otherwise he looks along z.
    const Plane plane({0.8f, 0, -0.6f}, {10, 0, 1});
    EXPECT_TRUE(plane.IsFrontFacing(true));
    EXPECT_FALSE(plane.IsFrontFacing(false));
}

TEST(Plane, HasABoxInFrontOfIt)
{
    const BBox3D box({0, 0, 0}, {1, 1, 1});
    // The box touches this plane with its lower side and still counts as in front. The next plane
    // cuts through it.
    EXPECT_TRUE(Plane({0, 0, 1}, {0, 0, 0}).BoxInFront(box));
    EXPECT_FALSE(Plane({0, 0, 1}, {0, 0, 0.5f}).BoxInFront(box));
    EXPECT_FALSE(Plane().BoxInFront(box));
}
