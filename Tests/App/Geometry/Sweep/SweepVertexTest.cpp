/*
 * Checks the order of sweep vertices, the meeting of two segments and the side of a line on which
 * a point lies, mostly from tables of small cases. The order comes first, since an overlap is
 * reported with its ends in that same order, however its segments were drawn. Coordinates and
 * flags are compared exactly.
 */
#include "App/Geometry/Sweep/SweepVertex.h"

#include <gtest/gtest.h>

TEST(SweepVertex, OrdersByXThenY)
{
    // The last two rows differ in x by 5e-10, which counts as equal, so y decides: 1 is not after
    // 2, but 3 is.
    const struct {
        SweepVertex a, b;
        bool after;
    } cases[] = {
        {{1, 0}, {0, 5}, true},  {{0, 5}, {1, 0}, false},         {{1, 2}, {1, 1}, true},
        {{1, 1}, {1, 1}, false}, {{1 + 5e-10, 1}, {1, 2}, false}, {{1 - 5e-10, 3}, {1, 2}, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PointAfter(c.a, c.b), c.after) << c.a.x << ',' << c.a.y << " after " << c.b.x << ',' << c.b.y;

    SweepVertex a(1, 0, 5), b(0, 0, 6);
    // True means that the two were swapped. The flags move along, so a now carries 6, and a second
    // call finds the pair in order.
    EXPECT_TRUE(OrderPair(a, b));
    EXPECT_EQ(a.flags, 6u);
    EXPECT_FALSE(OrderPair(a, b));
}

TEST(SweepVertex, IntersectsSegments)
{
    // A single meeting point inside at least one segment comes back with flags 7, in the T even
    // though the inputs carry 1 and 2. Shared ends and overlaps come back with the default flags.
    const struct {
        const char* what;
        SweepVertex a1, a2, b1, b2;
        bool meet;
        SweepVertex from, to;
    } cases[] = {
        {"crossing", {0, 0}, {2, 2}, {0, 2}, {2, 0}, true, {1, 1, 7}, {1, 1, 7}},
        {"crossing, drawn backwards", {2, 2}, {0, 0}, {2, 0}, {0, 2}, true, {1, 1, 7}, {1, 1, 7}},
        {"apart", {0, 0}, {1, 1}, {0, 2}, {0.5, 1.5}, false, {}, {}},
        {"a T", {0, 0, 1}, {2, 0, 1}, {1, 0, 2}, {1, 1, 2}, true, {1, 0, 7}, {1, 0, 7}},
        {"overlapping on a line", {0, 0}, {2, 0}, {1, 0}, {3, 0}, true, {1, 0}, {2, 0}},
        {"overlapping on a line but for rounding",
         {0, 4 * 28.35},
         {4 * 28.35, 0},
         {28.35, 3 * 28.35},
         {3 * 28.35, 28.35},
         true,
         {28.35, 3 * 28.35},
         {3 * 28.35, 28.35}},
        {"apart on a line", {0, 0}, {1, 0}, {2, 0}, {3, 0}, false, {}, {}},
        {"one start", {0, 0}, {1, 1}, {0, 0}, {1, -1}, true, {0, 0}, {0, 0}},
        {"one start, one line", {0, 0}, {3, 3}, {0, 0}, {2, 2}, true, {0, 0}, {2, 2}},
        {"one end", {0, 0}, {2, 2}, {0, 4}, {2, 2}, true, {2, 2}, {2, 2}},
        {"one end, one line", {0, 0}, {2, 2}, {1, 1}, {2, 2}, true, {1, 1}, {2, 2}},
        {"end to start", {0, 0}, {1, 0}, {1, 0}, {2, 5}, true, {1, 0}, {1, 0}},
        {"the same", {0, 0}, {1, 0}, {1, 0}, {0, 0}, true, {0, 0}, {1, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SweepVertex from, to;
        ASSERT_EQ(SegmentIntersectCopies(c.a1, c.a2, c.b1, c.b2, from, to), c.meet);
        // Exact equality works even for the rounded multiples of 28.35, because the expected ends
        // are end points that were passed in.
        EXPECT_EQ(from.x, c.from.x);
        EXPECT_EQ(from.y, c.from.y);
        EXPECT_EQ(to.x, c.to.x);
        EXPECT_EQ(to.y, c.to.y);
        EXPECT_EQ(from.flags, c.from.flags);
    }
}

TEST(SweepVertex, OrientationIsPositiveBelowTheLine)
{
    EXPECT_EQ(Orient({1, -1}, {0, 0}, {2, 0}), 1);
    EXPECT_EQ(Orient({1, 1}, {0, 0}, {2, 0}), -1);
    // Beyond the end of the segment but on its line, hence 0.
    EXPECT_EQ(Orient({5, 0}, {0, 0}, {2, 0}), 0);
    // Directions count, not places: (1, 0) and (0, 2) give 1 * 2 - 0 * 0 = 2.
    EXPECT_EQ(CrossDet({0, 0}, {1, 0}, {5, 5}, {5, 7}), 2);
}
