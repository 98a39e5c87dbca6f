/*
 * Feeds cubic contours to OffsetCurvePath, gathers the pieces it hands back and checks them.
 * Corner styles are compared as text of rounded points, random contours with an offset sampled
 * densely from the curves and their tangents. That comparison runs between two polylines in both
 * directions, since one direction alone would miss either a stray stretch or an absent one. The
 * other tests cover contours of tiny pieces, smooth closing and input that yields nothing.
 */
#include "App/Geometry/Fit/OffsetCurvePath.h"

#include "App/Geometry/Fit/OffsetSegment.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>
#include <sstream>
#include <vector>

namespace {

struct Contour {
    std::vector<DCubic2D> curves;
    bool isClosed = false;
};

// A segment gives its end point but needs its start from outside, so the start is carried along in
// from. A line becomes a cubic whose control points lie on its ends.
Contour ToContour(const Path2D& path)
{
    Contour contour;
    Point2D from = path.start;
    for (const Segment2D* segment : path.segments) {
        const bool isLine = segment->GetType() == kTypeLineSegment2D;
        const Bezier2D curve =
            isLine ? Bezier2D(from, from, segment->GetEndPoint(), segment->GetEndPoint()) : segment->Curve(from);
        contour.curves.emplace_back(DVector2(curve.p0), DVector2(curve.p1), DVector2(curve.p2), DVector2(curve.p3));
        from = segment->GetEndPoint();
    }
    contour.isClosed = path.GetEndPoint() == path.start;
    return contour;
}

std::vector<OffsetOutput> Offset(const Contour& contour, double distance, double tolerance,
                                 const OffsetJoinSettings& joins)
{
    std::size_t taken = 0;
    std::vector<OffsetOutput> pieces;
    // Hands out one input per call. A closed contour gets one more after its curves, with
    // closesContour set, so a square of four sides makes five.
    const auto source = [&](OffsetInput& input) {
        input.startsContour = taken == 0;
        if (taken < contour.curves.size())
            input.curve = contour.curves[taken];
        else if (contour.isClosed && taken == contour.curves.size())
            input.closesContour = true;
        else
            return false;
        taken++;
        return true;
    };
    OffsetCurvePath(
        source, [&](const OffsetOutput& piece) { pieces.push_back(piece); }, distance, tolerance, joins);
    return pieces;
}

// The points between the pieces, in hundredths.
std::string Corners(const std::vector<OffsetOutput>& pieces)
{
    std::ostringstream text;
    const auto write = [&text](const DVector2& p) {
        // Adding 0.0 turns a negative zero into a positive one, so that -0.001 is written as 0 and
        // not as -0.
        const auto hundredths = [](double value) { return std::round(value * 100) / 100 + 0.0; };
        text << hundredths(p.x) << ',' << hundredths(p.y);
    };
    for (const OffsetOutput& piece : pieces) {
        if (piece.startsContour)
            write(piece.curve.GetPoint(0));
        text << ' ';
        write(piece.curve.GetPoint(3));
    }
    return text.str();
}

// --- The exact offset, point by point

using Polyline = std::vector<DVector2>;

double DistanceTo(const Polyline& line, const DVector2& p)
{
    // A line of fewer than two points is infinitely far away, so an empty result fails a check
    // against an upper bound.
    double least = INFINITY;
    for (std::size_t i = 1; i < line.size(); i++)
        least = std::min(least, DistanceToChord(p, line[i - 1], line[i]));
    return least;
}

// Moves 1001 samples of each curve sideways by the distance and puts an arc wherever the direction
// jumps. A closed contour ends with the turn from its last direction to its first.
class ExactOffset {
public:
    ExactOffset(const Contour& contour, double distance) : distance(distance)
    {
        constexpr int kSteps = 1000;
        for (const DCubic2D& curve : contour.curves) {
            const OffsetSegment segment(curve);
            for (int i = 0; i <= kSteps; i++) {
                const double t = static_cast<double>(i) / kSteps;
                Turn(curve.At(t), segment.OffsetTangentAt(t, i < kSteps ? 1 : 0));
            }
        }
        if (contour.isClosed)
            Turn(contour.curves[0].GetPoint(0), OffsetSegment(contour.curves[0]).OffsetTangentAt(0, 1));
    }

    Polyline points;

private:
    // Goes around the point from the last direction to this one.
    void Turn(const DVector2& at, const DVector2& tangent)
    {
        const double target = std::atan2(tangent.y, tangent.x);
        // The remainder lies within half a turn either way, so the arc takes the shorter side:
        // from 3 to -3 radians the difference of -6 becomes 0.28. The first point has no direction
        // before it and does not turn.
        const double turn = points.empty() ? 0 : std::remainder(target - angle, 2 * std::numbers::pi);
        const int steps = 1 + static_cast<int>(std::fabs(turn) / 0.05);
        for (int i = 1; i <= steps; i++) {
            const double a = target - turn + turn * i / steps;
            points.push_back(at + distance * DVector2(std::sin(a), -std::cos(a)));
        }
        angle = target;
    }

    const double distance;
    double angle = 0;
};

Polyline ToPolyline(const std::vector<OffsetOutput>& pieces)
{
    constexpr int kSteps = 40;
    Polyline line;
    for (const OffsetOutput& piece : pieces)
        for (int i = 0; i <= kSteps; i++)
            line.push_back(piece.curve.At(static_cast<double>(i) / kSteps));
    return line;
}

// Measures one way, from the points to the line, at every step-th point. No points give 0, so it
// takes the opposite call to notice an empty result.
double FarthestFrom(const Polyline& line, const Polyline& points, std::size_t step)
{
    double farthest = 0;
    for (std::size_t i = 0; i < points.size(); i += step)
        farthest = std::max(farthest, DistanceTo(line, points[i]));
    return farthest;
}

Contour RandomContour(std::mt19937& random)
{
    std::uniform_real_distribution<double> coordinate(0, 100);
    const auto point = [&] {
        // x is drawn in a statement of its own because the order in which arguments are evaluated
        // is unspecified, and both draws advance the generator.
        const double x = coordinate(random);
        return DVector2(x, coordinate(random));
    };
    Contour contour;
    contour.isClosed = random() % 2;
    const DVector2 start = point();
    DVector2 from = start;
    const int count = 1 + random() % 3;
    for (int i = 0; i < count; i++) {
        const DVector2 control1 = point();
        const DVector2 control2 = point();
        const DVector2 to = contour.isClosed && i == count - 1 ? start : point();
        contour.curves.emplace_back(from, control1, control2, to);
        from = to;
    }
    return contour;
}

constexpr OffsetJoinSettings kRound{OffsetJoin::kRound, 0, 0, true};

} // namespace

// The sharp corner closes to less than 6 degrees, so its miter would reach about 20 distances out.
// That is over the limit of 4, and just the two ends of a bevel remain. With 0.5 as the third
// setting each side runs on by half a unit before the cut, to 10.5,-1 and 10.6,0.95. On the inside
// the sides are linked straight, from 10,1 to 9,0, even with a miter.
TEST(OffsetCurvePath, JoinsCornersByStyle)
{
    const char* const corner = "0 0 m 10 0 L 10 10 L";
    const char* const sharp = "0 0 m 10 0 L 0 1 L";
    const char* const square = "0 0 m 10 0 L 10 10 L 0 10 L 0 0 L";
    const struct {
        const char* what;
        const char* contour;
        double distance;
        OffsetJoinSettings joins;
        const char* corners;
    } cases[] = {
        {"round outside", corner, 1, {OffsetJoin::kRound}, "0,-1 10,-1 11,0 11,10"},
        {"bevel outside", corner, 1, {OffsetJoin::kBevel}, "0,-1 10,-1 11,0 11,10"},
        {"miter outside", corner, 1, {OffsetJoin::kMiter, 4}, "0,-1 10,-1 11,-1 11,0 11,10"},
        {"miter inside", corner, -1, {OffsetJoin::kMiter, 4}, "0,1 10,1 9,0 9,10"},
        {"miter over the limit", sharp, 1, {OffsetJoin::kMiter, 4}, "0,-1 10,-1 10.1,1 0.1,2"},
        {"cut off miter", sharp, 1, {OffsetJoin::kMiter, 4, 0.5}, "0,-1 10,-1 10.5,-1 10.6,0.95 10.1,1 0.1,2"},
        {"closed",
         square,
         1,
         {OffsetJoin::kMiter, 4},
         "0,-1 10,-1 11,-1 11,0 11,10 11,11 10,11 0,11 -1,11 -1,10 -1,0 -1,-1 0,-1"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Corners(Offset(ToContour(TextContour(c.contour)), c.distance, 0.01, c.joins)), c.corners) << c.what;
}

TEST(OffsetCurvePath, KeepsItsDistance)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> distances(1, 40);
    // Counted so that the test fails if its contours no longer lead to reversed pieces, which
    // would leave those cases untried.
    int reversedPieces = 0;
    for (int i = 0; i < 60; i++) {
        const Contour contour = RandomContour(random);
        const double distance = distances(random) * (random() % 2 ? 1 : -1);
        const double tolerance = 0.02 * std::fabs(distance);
        const std::vector<OffsetOutput> pieces = Offset(contour, distance, tolerance, kRound);
        const Polyline exact = ExactOffset(contour, distance).points;
        const Polyline made = ToPolyline(pieces);
        EXPECT_LT(FarthestFrom(exact, made, 7), 1.2 * tolerance) << i;
        EXPECT_LT(FarthestFrom(made, exact, 23), 1.2 * tolerance) << i;
        for (std::size_t k = 1; k < pieces.size(); k++)
            EXPECT_LE(DVector2Distance(pieces[k - 1].curve.GetPoint(3), pieces[k].curve.GetPoint(0)), tolerance) << i;
        reversedPieces += std::ranges::count_if(pieces, &OffsetOutput::isReversed);
    }
    EXPECT_GT(reversedPieces, 50); // behind cusps and inside corners
}

// Each piece is about 0.02 long, a fifth of the tolerance of 0.1, and turns by 0.12 degrees.
// Skipping each one as negligible without adding up what was skipped would lose the circle.
TEST(OffsetCurvePath, GoesAroundPiecesSmallerThanItsTolerance)
{
    constexpr double kRadius = 10;
    constexpr int kPieces = 3000;
    Contour circle{{}, true};
    const auto pointAt = [](int i) {
        const double angle = 2 * std::numbers::pi * (i % kPieces) / kPieces;
        return DVector2(kRadius * std::cos(angle), kRadius * std::sin(angle));
    };
    for (int i = 0; i < kPieces; i++)
        circle.curves.emplace_back(pointAt(i), pointAt(i + 1));

    for (const OffsetJoin style : {OffsetJoin::kRound, OffsetJoin::kBevel, OffsetJoin::kMiter}) {
        for (const double distance : {5.0, -5.0, -15.0}) {
            for (const bool joinTinyPieces : {false, true}) {
                // The circle runs counterclockwise, so a positive distance widens it: 5 gives 15
                // and -5 gives 5. At -15 the offset passes through the centre and comes out with
                // radius 5 again.
                const double radius = std::fabs(kRadius + distance);
                const Polyline made = ToPolyline(Offset(circle, distance, 0.1, {style, 4, 0, joinTinyPieces}));
                for (const DVector2& p : made)
                    ASSERT_NEAR(p.Length(), radius, 0.1) << distance;
                // The loop above finds points off the circle, this one finds parts of the circle
                // that were left out.
                for (double angle = 0; angle < 2 * std::numbers::pi; angle += 0.1)
                    ASSERT_LT(DistanceTo(made, {radius * std::cos(angle), radius * std::sin(angle)}), 0.1) << distance;
            }
        }
    }
}

// Four curves must give four pieces, so no join may appear at the start. In the second contour the
// end direction is off by about one degree, which moves the offset end by some 0.09, well within
// the tolerance of 1. The last piece must still end exactly on the first point.
TEST(OffsetCurvePath, ClosesASmoothContourOnItsStartWithoutAJoin)
{
    // The second comes back at a slightly different angle.
    for (const char* const last : {"-10 -5.523 -5.523 -10 0 -10 c 5.523 -10 10 -5.523 10 0 c",
                                   "-10 -5.523 -5.523 -10 0 -10 c 5.523 -10 9.9 -5.523 10 0 c"}) {
        const std::string circle = std::string("10 0 m 10 5.523 5.523 10 0 10 c -5.523 10 -10 5.523 -10 0 c ") + last;
        for (const double distance : {5.0, -5.0}) {
            const std::vector<OffsetOutput> pieces =
                Offset(ToContour(TextContour(circle.c_str())), distance, 1, kRound);
            ASSERT_EQ(pieces.size(), 4u);
            EXPECT_EQ(pieces.back().curve.GetPoint(3), pieces.front().curve.GetPoint(0));
        }
    }
}

// A distance or tolerance of zero, a curve without extent, huge coordinates, a NaN and an infinite
// distance each have to end the call without a single piece.
TEST(OffsetCurvePath, EndsOnWhatCannotBeOffset)
{
    const DCubic2D curve({0, 0}, {10, 10}, {20, -10}, {30, 0});
    const DCubic2D huge({0, 0}, {1e20, 1e20}, {2e20, -1e20}, {3e20, 0});
    const DCubic2D point({5, 5}, {5, 5});
    EXPECT_TRUE(Offset({{curve}}, 0, 1, kRound).empty());
    EXPECT_TRUE(Offset({{curve}}, 1, 0, kRound).empty());
    EXPECT_TRUE(Offset({{point}}, 1, 1, kRound).empty());
    EXPECT_TRUE(Offset({{huge}}, 1, 1, kRound).empty());
    EXPECT_TRUE(Offset({{{{0, 0}, {NAN, 1}, {2, 2}, {3, 0}}}}, 1, 1, kRound).empty());
    EXPECT_TRUE(Offset({{curve, curve}}, INFINITY, 1, kRound).empty());
}
