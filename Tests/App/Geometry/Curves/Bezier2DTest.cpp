/*
 * Compares a planar cubic curve with numbers worked out by hand, or with its own PointAt, so that
 * splitting, arcs, derivatives, loops, turning points and segment crossings agree on one
 * parameter. Much of it rests on one symmetrical arch whose values are easy to trace. The tables
 * of cases carry a name that is printed when a case fails.
 */
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Rect2D.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

constexpr double kPi = 3.141592653589793;

const Bezier2D kArch({0, 0}, {0, 4}, {6, 4}, {6, 0}); // 3 high, in the middle

void ExpectNear(const Point2D& actual, const Point2D& expected, double tolerance = 1e-6)
{
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
}

} // namespace

TEST(Bezier2D, SplitsWhereItsPointLies)
{
    // These coordinates have no exact binary form, so a split point computed in another way than
    // by PointAt could differ in its last bits, and the exact comparisons would fail.
    const Bezier2D curve({0.1f, 0.7f}, {3.3f, 9.1f}, {-5.7f, 2.2f}, {8.9f, 1.3f});
    Bezier2D first, second;
    for (double t : {0.0, 0.2, 0.5, 1.0}) {
        curve.SplitAt(t, first, second);
        EXPECT_EQ(first.p3, curve.PointAt(t));
        EXPECT_EQ(second.p0, curve.PointAt(t));
        // Each part runs from 0 to 1 again: for t = 0.2 the middle of the first lies at 0.1 of the
        // whole and that of the second at 0.6.
        ExpectNear(first.PointAt(0.5), curve.PointAt(t / 2));
        ExpectNear(second.PointAt(0.5), curve.PointAt((1 + t) / 2));
    }
    curve.SplitAt(0, first, second);
    EXPECT_EQ(first, Bezier2D(curve.p0, curve.p0, curve.p0, curve.p0));
    EXPECT_EQ(second, curve);

    Bezier2D eighths[8];
    curve.SplitIntoEighths(eighths);
    for (int i = 0; i < 8; i++)
        ExpectNear(eighths[i].p0, curve.PointAt(i / 8.0));
}

TEST(Bezier2D, DrawsArcsOfCirclesAndEllipses)
{
    const Rect2D rect(10, 20, 30, 50);
    for (int quarter = 0; quarter < 4; quarter++) {
        const double start = quarter * kPi / 2;
        Bezier2D arc;
        arc.SetUnitArc(start, start + kPi / 2);
        ExpectNear(arc.p0, Point2D(std::cos(start), std::sin(start)));
        // A quarter of the unit circle needs handles of 4/3 (√2 - 1), about 0.5523. The curve then
        // strays from the radius by less than 3 in 10000.
        EXPECT_NEAR((arc.p1 - arc.p0).Length(), 0.5523, 1e-4);
        for (double t = 0; t <= 1; t += 0.125)
            EXPECT_NEAR(arc.PointAt(t).Length(), 1, 3e-4);

        Bezier2D ellipse;
        ellipse.SetEllipseArc(start, start + kPi / 2, rect);
        // The rectangle has its centre at (20, 35) and half sizes 10 and 15. The tolerance is
        // wider here because floats near 50 lie about 4e-6 apart.
        ExpectNear(ellipse.p0, Point2D(20 + 10 * std::cos(start), 35 + 15 * std::sin(start)), 1e-5);
    }
}

TEST(Bezier2D, MeasuresItsDirectionAndCurvature)
{
    ExpectNear(kArch.Derivative(0), {0, 12});
    ExpectNear(kArch.Derivative(0.5), {9, 0});
    // The normal is the derivative turned a quarter to the left, (x, y) to (-y, x), and keeps its
    // length.
    ExpectNear(kArch.Normal(0.5), {0, 9});
    ExpectNear(kArch.SecondDerivative(0.5), {0, -24});
    // |x'y'' - y'x''| / |d|³ is 9 * 24 / 729 = 24 / 81. The arch turns right and the arc below
    // turns left, yet both expect a positive value, so curvature carries no sign.
    EXPECT_NEAR(kArch.Curvature(0.5), 24.0 / 81, 1e-12);
    Bezier2D arc;
    arc.SetUnitArc(0, kPi / 2);
    EXPECT_NEAR(arc.Curvature(0.5), 1, 0.02);
}

TEST(Bezier2D, CrossesItselfInALoop)
{
    // With ends 6 apart and handles level with each other, a cusp forms when the handles overlap
    // by exactly 6. The loop overlaps by 12 and the near cusp by 5.8. Ends that merely meet do not
    // count as a crossing.
    const struct {
        const char* what;
        Bezier2D curve;
        bool crosses;
    } cases[] = {
        {"an arch", kArch, false},
        {"a loop", {{0, 0}, {9, 6}, {-3, 6}, {6, 0}}, true},
        {"a cusp that is not quite reached", {{0, 0}, {5.9f, 6}, {0.1f, 6}, {6, 0}}, false},
        {"the loop lies beyond the end", {{0, 0}, {9, 6}, {6, 7}, {3, 6}}, false},
        {"a drop that ends where it starts", {{0, 0}, {6, 6}, {-6, 6}, {0, 0}}, false},
        {"a line", {{0, 0}, {2, 2}, {4, 4}, {6, 6}}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.curve.CrossesItself(), c.crosses) << c.what;
}

TEST(Bezier2D, FindsWhereItTurnsInY)
{
    // For the S, y' is proportional to 16t² - 16t + 3, which is zero at 0.25 and 0.75. A turn at
    // about 0.00025 is too near the start to be listed, and turns at 0.496 and 0.504 are so close
    // that one is reported.
    const struct {
        const char* what;
        Bezier2D curve;
        std::vector<float> extrema;
    } cases[] = {
        {"an arch", kArch, {0.5f}},
        {"rising", {{0, 0}, {1, 1}, {2, 2}, {3, 3}}, {}},
        {"an S", {{0, 0}, {1, 3}, {2, -2}, {3, 1}}, {0.25f, 0.75f}},
        {"turning at its very start", {{0, 0}, {1, -0.001f}, {2, 2}, {3, 3}}, {}},
        {"two turns as one", {{0, 0}, {1, 1}, {2, -0.000128f}, {3, 0.999872f}}, {0.504f}},
    };
    for (const auto& c : cases) {
        float extrema[3];
        // The count has to be right before the loop reads entries that the call may not have
        // written.
        ASSERT_EQ(c.curve.FindYExtrema(extrema), static_cast<int>(c.extrema.size())) << c.what;
        for (size_t i = 0; i < c.extrema.size(); i++)
            EXPECT_NEAR(extrema[i], c.extrema[i], 0.0005) << c.what;
    }
}

TEST(Bezier2D, MeetsSegments)
{
    // The height 2.25 is met at t = 0.75 and t = 0.25, and the later one is expected first.
    // Crossings beyond either end of the segment are left out.
    const struct {
        const char* what;
        Point2D from, to;
        std::vector<Point2D> points;
    } cases[] = {
        {"level, through both sides", {-1, 2.25f}, {9, 2.25f}, {{5.0625f, 2.25f}, {0.9375f, 2.25f}}},
        {"level, from inside", {3, 2.25f}, {9, 2.25f}, {{5.0625f, 2.25f}}},
        {"upright", {3, 0}, {3, 5}, {{3, 3}}},
        {"upright, too short", {3, 0}, {3, 2}, {}},
        {"beside", {7, 0}, {7, 5}, {}},
    };
    for (const auto& c : cases) {
        Point2D points[3];
        float parameters[3], fractions[3];
        const int count = kArch.IntersectLine(c.from, c.to, points);
        ASSERT_EQ(count, static_cast<int>(c.points.size())) << c.what;
        // Both calls must agree in count and order, since the loop uses one index for points,
        // curve parameters and fractions along the segment.
        ASSERT_EQ(kArch.IntersectSegment(c.from, c.to, parameters, fractions), count) << c.what;
        for (int i = 0; i < count; i++) {
            ExpectNear(points[i], c.points[i], 1e-5);
            ExpectNear(kArch.PointAt(parameters[i]), c.points[i], 1e-5);
            ExpectNear(Interpolate(c.from, c.to, fractions[i]), c.points[i], 1e-5);
        }
    }
}

TEST(Bezier2D, ItsEndBelongsToTheNextCurve)
{
    float parameters[3], fractions[3];
    const Bezier2D rising({0, 0}, {1, 1}, {2, 2}, {3, 3});
    // The curve's end (3, 3) is no hit while its start is one, so a segment through the joint of
    // two curves counts it once.
    EXPECT_EQ(rising.IntersectSegment({2, 3}, {4, 3}, parameters, fractions), 0);
    ASSERT_EQ(rising.IntersectSegment({-1, 0}, {1, 0}, parameters, fractions), 1);
    EXPECT_EQ(parameters[0], 0);
    EXPECT_EQ(fractions[0], 0.5f);
    // A segment without length meets nothing, even though (1, 1) lies on the curve.
    EXPECT_EQ(rising.IntersectSegment({1, 1}, {1, 1}, parameters, fractions), 0);
}
