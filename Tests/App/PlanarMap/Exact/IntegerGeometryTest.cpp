/*
 * Exercises the integer primitives for points, boxes, runs of segments, distances and areas,
 * mostly with coordinates small enough to check by hand. Extreme coordinates probe the cross
 * products, and a seeded random test compares the distance to a whole run with a search over its
 * segments. Functions that take a run are given the number of segments, one less than the number
 * of points.
 */
#include "App/PlanarMap/Exact/IntegerGeometry.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <vector>

TEST(IntegerGeometry, CrossProductsAreExactAtTheBorders)
{
    const int32_t far = IPLPNTMAXCD;
    const iplpnt origin{0, 0}, right{far, 0}, up{0, far}, low{-far, -far}, high{far, far}, lowRight{far, -far};
    EXPECT_EQ(iplpntcrs(&origin, &right, &origin, &up), int64_t(far) * far);
    // The vectors are (2 far, 2 far) and (0, -2 far), so the product is -4 far², which needs
    // 64-bit arithmetic.
    EXPECT_EQ(iplpntcrs(&low, &high, &high, &lowRight), -4 * int64_t(far) * far);
    EXPECT_EQ(iplare1chd(&lowRight, &high), 2 * int64_t(far) * far);
}

TEST(IntegerGeometry, BoxesThatTouchShareAPoint)
{
    const iplpnt a{0, 4}, b{4, 0}, corner{4, 4}, beyond{9, 9}, outside{5, 5};
    // What counts is the boxes spanned by each pair, not the segments: (4, 4) is off the line from
    // a to b but is a corner of their box.
    EXPECT_FALSE(iplpntsep(&a, &b, &corner, &beyond));
    EXPECT_TRUE(iplpntsep(&a, &b, &outside, &beyond));

    iplbox box, other;
    iplpntbox(&box, &a, &b);
    // The corners come in descending order here, and the box must still end up with its lower
    // corner first.
    iplpntbox(&other, &beyond, &corner);
    EXPECT_TRUE(iplboxovl(&box, &other));
    EXPECT_FALSE(iplboxovl(&box, iplpntbox(&other, &beyond, &outside)));
    EXPECT_TRUE(iplboxpnt(&box, &corner));
    EXPECT_FALSE(iplboxpnt(&box, &outside));
}

TEST(IntegerGeometry, BoxesGrowToHoldOthers)
{
    const iplpnt p{1, 2}, q{5, 0};
    const iplbox one{{-3, 1}, {0, 9}}, two{{0, -7}, {20, 0}};
    iplbox box;
    const auto is = [&](int32_t x0, int32_t y0, int32_t x1, int32_t y1) {
        return box.p0.x == x0 && box.p0.y == y0 && box.p1.x == x1 && box.p1.y == y1;
    };
    // The comma operator finishes the call that fills the box before the lambda reads it.
    EXPECT_TRUE((iplpntboxext(&box, &p, &q, &one), is(-3, 0, 5, 9)));
    EXPECT_TRUE((iplpntboxext2(&box, &p, &q, &one, &two), is(-3, -7, 20, 9)));
    // The diagonal box holds x - y and x + y in place of x and y: (1, 2) gives (-1, 3) and (5, 0)
    // gives (5, 5).
    EXPECT_TRUE((iplpntboxdia(&box, &p, &q), is(-1, 3, 5, 5)));
    EXPECT_TRUE((iplpntboxdiaext(&box, &p, &q, &one), is(-3, 1, 5, 9)));
    EXPECT_TRUE((iplpntboxdiaext2(&box, &p, &q, &one, &two), is(-3, -7, 20, 9)));
    // The result is also the box to be included, so its old borders must be taken into account
    // before they are overwritten.
    EXPECT_TRUE((box = one, iplpntboxext(&box, &p, &q, &box), is(-3, 0, 5, 9)));
}

TEST(IntegerGeometry, RunsEndWhereAnyDirectionTurns)
{
    // The run counts segments before the first turn. In the staircase x and y never fall, but x -
    // y goes 0, 1, 0, so it ends after one.
    const struct {
        const char* what;
        std::vector<iplpnt> points;
        int32_t run;
    } cases[] = {
        {"x turns", {{0, 0}, {2, 1}, {4, 3}, {6, 4}, {5, 7}}, 3},
        {"a staircase turns x - y", {{0, 0}, {1, 0}, {1, 1}, {2, 1}}, 1},
        {"a repeated point has no direction", {{0, 0}, {0, 0}, {1, 3}, {1, 5}}, 3},
        {"straight back", {{0, 0}, {5, 5}, {2, 2}}, 1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(iplmon(c.points.data(), static_cast<int32_t>(c.points.size()) - 1), c.run) << c.what;
    EXPECT_STREQ(catch1([&] { iplmon(cases[0].points.data(), 0); }).message, "(\"iplmon\", an > 0)");
}

TEST(IntegerGeometry, DropsRepeatedPointsInPlaceToo)
{
    iplpnt points[] = {{0, 0}, {0, 0}, {5, 5}, {5, 5}, {5, 5}, {7, 1}};
    uint16_t map[6];
    // Five segments go in and two come out. The map gives, for each point kept, the index of its
    // first occurrence in the input.
    ASSERT_EQ(ipldup(points, 5, points, map), 2);
    EXPECT_TRUE(points[0].x == 0 && points[1].x == 5 && points[2].x == 7);
    EXPECT_TRUE(map[0] == 0 && map[1] == 2 && map[2] == 5);
}

TEST(IntegerGeometry, DistancesToSegmentsAndBoxes)
{
    // These distances are not Euclidean: (6, 2) is 4 from the diagonal, measured along x to (2,
    // 2), where the perpendicular is about 2.83. Beyond an end the larger coordinate offset
    // counts, so (2, 5) is 2 from (0, 4).
    const struct {
        iplpnt a, b, p;
        int32_t distance;
    } cases[] = {
        {{0, 0}, {4, 0}, {2, 5}, 5}, {{0, 0}, {0, 4}, {2, 5}, 2}, {{0, 0}, {0, 4}, {3, 2}, 3},
        {{0, 0}, {8, 8}, {6, 2}, 4}, {{3, 3}, {3, 3}, {7, 5}, 4},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ipldis1chd(&c.a, &c.b, &c.p), c.distance) << c.p.x << ' ' << c.p.y;

    const iplbox box{{0, 0}, {4, 4}}, upsideDown{{0, 4}, {4, 0}};
    const iplpnt inside{1, 3}, right{10, 3}, below{3, -2}, q{3, 4}, origin{0, 0};
    EXPECT_EQ(ipldis1box(&box, &inside), 0);
    EXPECT_EQ(ipldis1box(&box, &right), 6);
    EXPECT_EQ(ipldis1box(&box, &below), 2);
    EXPECT_EQ(catch1([&] { ipldis1box(&upsideDown, &inside); }).code, kEngineCheck);
    EXPECT_EQ(iplpntdis(&origin, &q), 5);
}

TEST(IntegerGeometry, TheDistanceToARunIsThatToItsNearestSegment)
{
    std::mt19937 random(3);
    for (int i = 0; i < 2000; ++i) {
        std::vector<iplpnt> run{{0, 0}};
        // Steps never go left or up, which keeps the run monotone in x and y. A step of (0, 0) is
        // possible and repeats a point.
        for (int n = 1 + random() % 20; n > 0; --n)
            run.push_back({run.back().x + int32_t(random() % 50), run.back().y - int32_t(random() % 50)});
        // Twenty steps of at most 49 reach 980, so these points, spread over 1200 units each way,
        // can fall on either side of the run and past its ends.
        const iplpnt p{int32_t(random() % 1200) - 100, 100 - int32_t(random() % 1200)};
        int32_t nearest = 2147483647;
        for (std::size_t k = 1; k < run.size(); ++k)
            nearest = std::min(nearest, ipldis1chd(&run[k - 1], &run[k], &p));
        ASSERT_EQ(ipldis1ipl(run.data(), static_cast<int32_t>(run.size()) - 1, &p), nearest);
    }
}

TEST(IntegerGeometry, ThePointDistanceIsWithinSixPercent)
{
    const iplpnt origin{0, 0};
    for (double angle = 0; angle < 6.3; angle += 0.01) {
        const iplpnt p{static_cast<int32_t>(1e6 * std::cos(angle)), static_cast<int32_t>(1e6 * std::sin(angle))};
        EXPECT_NEAR(iplpntdis(&origin, &p), 1e6, 6e4) << angle;
    }
}

TEST(IntegerGeometry, SweptAreasAddUp)
{
    const iplpnt square[] = {{1, 1}, {5, 1}, {5, 5}, {1, 5}, {1, 1}};
    // The result is twice the area: the four chords give -4, 20, 20 and -4, which is 32 for a
    // square of 16.
    EXPECT_EQ(iplare1ipl(square, 4), 32);
}
