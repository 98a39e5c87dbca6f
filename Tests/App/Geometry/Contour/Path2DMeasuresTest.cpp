#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/System/AllocationFault.h"
#include "App/System/Random.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <numbers>
#include <random>

namespace {

constexpr char kSquare[] = "0 0 m 2 0 l 2 2 l 0 2 l 0 0 l z";
constexpr char kArrow[] = "0 0 m 8 4 l 0 8 l 4 4 l 0 0 l z"; // its notch is on the left

using Polyline = std::vector<Point2D>;

Polyline Sample(const Path2D& contour)
{
    constexpr int kSamples = 100;
    Polyline points{contour.start};
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        for (int k = 1; k <= kSamples; k++)
            points.push_back(contour.segments[i]->PointAt(contour.GetAnchor(i), static_cast<float>(k) / kSamples));
    return points;
}

// How often the polyline goes around the point, by the angles seen from there; -1 when it passes too
// close to tell.
int CountTurns(const Polyline& points, const Point2D& point)
{
    constexpr double kTooClose = 0.02;
    double angle = 0;
    for (std::size_t i = 1; i < points.size(); i++) {
        const Point2D from = points[i - 1] - point;
        const Point2D to = points[i] - point;
        if (DistanceToChord({}, from, to) < kTooClose)
            return -1;
        angle += std::atan2(Cross(from, to), Dot(from, to));
    }
    return static_cast<int>(std::lround(std::fabs(angle) / (2 * std::numbers::pi)));
}

} // namespace

TEST(Path2DMeasures, TellTheDirectionAndTheArea)
{
    const struct {
        const char *what, *contour;
        bool clockwise;
        double signedArea;
    } cases[] = {
        {"counter-clockwise square", kSquare, false, -4},
        {"clockwise square", "0 0 m 0 2 l 2 2 l 2 0 l 0 0 l z", true, 4},
        {"the handles alone go around clockwise", "0 0 m 0 4 4 4 4 0 c 0 0 l z", true, 0},
        {"the handles alone go around counter-clockwise", "0 0 m 0 -4 4 -4 4 0 c 0 0 l z", false, 0},
        {"a point", "3 4 m", true, 0},
    };
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        EXPECT_EQ(contour.IsClockwise(), c.clockwise) << c.what;
        EXPECT_EQ(contour.SignedArea(), c.signedArea) << c.what;
        EXPECT_EQ(contour.Area(), std::fabs(c.signedArea)) << c.what;
    }
}

TEST(Path2DMeasures, TellWherePointsLie)
{
    const struct {
        const char *what, *contour;
        Point2D point;
        PointPosition position;
    } cases[] = {
        {"inside, level with the tip", kArrow, {6, 4}, kPointInside},
        {"in the notch, level with its vertex and the tip", kArrow, {2, 4}, kPointOutside},
        {"level with a vertex that the outline only touches",
         "0 0 m 4 4 l 8 0 l 8 8 l 0 8 l 0 0 l z",
         {1, 4},
         kPointInside},
        {"on a slanted side", kArrow, {2, 1}, kPointOnBorder},
        {"on a vertex", kArrow, {8, 4}, kPointOnBorder},
        {"on the border of the bounds", kArrow, {0, 4}, kPointOutside},
        {"level with the anchors of a lens", "0 0 m 2 4 6 4 8 0 c 6 -4 2 -4 0 0 c z", {4, 0}, kPointInside},
        {"level with the anchor between two curves",
         "0 0 m 4 0 8 4 8 8 c 8 12 4 16 0 16 c 0 0 l z",
         {2, 8},
         kPointInside},
        {"beyond that anchor", "0 0 m 4 0 8 4 8 8 c 8 12 4 16 0 16 c 0 0 l z", {-1, 8}, kPointOutside},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TextContour(c.contour).Contains(c.point), c.position) << c.what;

    TextContour broken("0 0 m 2 4 6 4 8 0 c 0 0 l z");
    broken.segments[0]->GetPoint(0).y = std::numeric_limits<float>::quiet_NaN();
    EXPECT_EQ(broken.Contains({4, 1}), kPointOutside) << "and it answers at once";
}

// Small whole coordinates put most points level with some anchor or turn of the contour.
TEST(Path2DMeasures, ContainWhatTheContourGoesAroundAnOddNumberOfTimes)
{
    std::mt19937 random(7);
    const auto next = [&random] {
        const float x = static_cast<float>(random() % 13);
        return Point2D(x, static_cast<float>(random() % 13));
    };
    int tested = 0;
    for (int i = 0; i < 400; i++) {
        Path2D contour(next());
        for (int k = random() % 5 + 1; k > 0; k--) {
            const Point2D end = k == 1 ? contour.start : next();
            Segment2D* const segment = random() % 2 ? static_cast<Segment2D*>(new LineSegment2D(end))
                                                    : new BezierSegment2D(next(), next(), end);
            contour.AppendNew(segment);
        }
        const Polyline outline = Sample(contour);
        for (int k = 0; k < 20; k++) {
            const Point2D point = next();
            ASSERT_EQ(Path2D({-5, -5}, point).Overlaps(contour), contour.Contains(point) != kPointOutside)
                << ToText(contour) << " at " << point;
            const int turns = CountTurns(outline, point);
            if (turns < 0)
                continue;
            tested++;
            ASSERT_EQ(contour.Contains(point), turns % 2 ? kPointInside : kPointOutside)
                << ToText(contour) << " at " << point;
        }
    }
    EXPECT_GT(tested, 5000);
}

TEST(Path2DMeasures, FindAPointInside)
{
    EXPECT_EQ(TextContour(kSquare).FindInteriorPoint(1), Point2D(1, 1));

    const TextContour corner("0 0 m 9 0 l 9 1 l 1 1 l 1 9 l 0 9 l 0 0 l z");
    for (uint32_t seed = 1; seed < 20; seed++) {
        const Point2D found = corner.FindInteriorPoint(seed);
        EXPECT_EQ(corner.Contains(found), kPointInside);
        EXPECT_EQ(corner.FindInteriorPoint(seed), found) << "the same seed finds the same point";
    }

    for (const char* const thin : {"0 0 m 500 500 l 500 500.2 l 0 0.2 l 0 0 l z",
                                   "0 0 m 400 100 l 500 500 l 499.9 500 l 399.9 100.1 l 0 0.1 l 0 0 l z",
                                   "0 0 m 200 0 200 300 400 300 c 400 300.1 l 200 300.1 200 0.1 0 0.1 c 0 0 l z"}) {
        const TextContour needle(thin);
        EXPECT_EQ(needle.Contains(needle.FindInteriorPoint(1)), kPointInside) << thin;
    }

    const TextContour line("0 0 m 100 101 l 0 0 l z");
    EXPECT_EQ(line.FindInteriorPoint(1), Point2D(-1, -1));
    const int32_t following = NextRandom();
    SeedRandom(1);
    for (int i = 0; i < 2 * 99; i++)
        NextRandom();
    EXPECT_EQ(following, NextRandom()) << "99 candidates after the middle";

    TextContour located(kArrow);
    located.flags |= kPathRect;
    located.Offset({-3, 0}, 0);
    EXPECT_EQ(located.FindInteriorPoint(1), Point2D(1, 4));
}

TEST(Path2DMeasures, OverlapWhenAnAnchorLiesInTheOther)
{
    const struct {
        const char *what, *contour;
        bool overlaps;
    } cases[] = {
        {"inside", "1 3 m 5 4 l 6 4 l", true},
        {"apart", "20 20 m 21 21 l", false},
        {"in the notch", "0.5 3 m 0.5 4 l 1 4 l", false},
        {"only the start inside", "5 4 m 20 4 l", false},
        {"touching a side", "0 20 m 4 2 l", true},
    };
    const TextContour arrow(kArrow);
    for (const auto& c : cases) {
        const TextContour contour(c.contour);
        EXPECT_EQ(contour.Overlaps(arrow), c.overlaps) << c.what;
        const AllocationFault fault(0);
        EXPECT_EQ(contour.Overlaps(arrow), c.overlaps) << c.what << ", without memory";
    }
}
