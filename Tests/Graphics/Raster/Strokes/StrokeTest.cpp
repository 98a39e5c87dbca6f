/*
 * Checks the outlines of wide lines by filling them and comparing the pixels with plain geometry,
 * pictures or bounds. Round strokes are measured against the distance to the path, and ends,
 * corners and dashes against shapes whose borders can be worked out by hand. Dashing comes before
 * stroking: segments go into the dasher, which passes its pieces to the stroker, which writes an
 * outline. The last test builds that chain by hand to refuse its memory at each step.
 */
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

namespace {

// Kept in floating point, so that the expected distances do not share the rounding of the
// fixed-point paths.
struct Spot {
    double x, y;
};

double DistanceToLine(Spot p, Spot a, Spot b)
{
    const double dx = b.x - a.x, dy = b.y - a.y, square = dx * dx + dy * dy;
    // The share of the way from a to b nearest to p, held to the segment's ends: for p = (5, 3)
    // and a line from (0, 0) to (4, 0) it is 20 / 16, cut to 1. A line without length falls back
    // to its start instead of dividing by zero.
    const double t = square > 0 ? std::clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / square, 0.0, 1.0) : 0;
    return std::hypot(a.x + t * dx - p.x, a.y + t * dy - p.y);
}

double DistanceToPath(Spot p, const std::vector<Spot>& path)
{
    // Larger than the distances met here; a path of a single point would keep it.
    double distance = 1e9;
    for (size_t i = 1; i < path.size(); ++i)
        distance = std::min(distance, DistanceToLine(p, path[i - 1], path[i]));
    return distance;
}

// With round joins and caps a stroke is all that lies within half its width of the path.
void ExpectWithin(const PVXRunArray& runs, const std::vector<Spot>& path, double radius, double slack, int round)
{
    // Paths lie between 0 and 60 and half a width is at most 12.5, so the window holds the whole
    // stroke and some empty room around it.
    for (int y = -20; y < 80; ++y) {
        for (int x = -20; x < 80; ++x) {
            const double distance = DistanceToPath({x + 0.5, y + 0.5}, path);
            // Pixels whose centres lie within the slack of the border may fall either way and are
            // not judged.
            if (std::fabs(distance - radius) > slack) {
                ASSERT_EQ(HasPixel(runs, x, y), distance < radius)
                    << "round " << round << " at " << x << ", " << y << ", " << distance << " from the path";
            }
        }
    }
}

} // namespace

TEST(Stroke, RoundStrokesAreWhatLiesWithinHalfTheirWidth)
{
    std::mt19937 random(5);
    std::uniform_real_distribution<double> coordinate(0, 60), width(1.6, 25);
    for (int round = 0; round < 250; ++round) {
        Drawing drawing;
        drawing.cap = kRoundCap;
        drawing.join = kRoundJoin;
        drawing.width = width(random);
        drawing.arcsAsCurves = round % 3 == 0;
        const auto spot = [&] { return Spot{coordinate(random), coordinate(random)}; };
        std::vector<Spot> path = {spot()};
        drawing.M(path[0].x, path[0].y);
        for (int i = 0; i < 1 + round % 5; ++i) {
            const Spot from = path.back(), to = spot();
            // Odd rounds draw curves and even ones lines, with one to five pieces in a path.
            if (round % 2) {
                const Spot c1 = spot(), c2 = spot();
                drawing.C(c1.x, c1.y, c2.x, c2.y, to.x, to.y);
                // The reference follows the curve by 60 chords, their ends weighted by the cubic's
                // four polynomials.
                for (int step = 1; step <= 60; ++step) {
                    const double t = step / 60.0, u = 1 - t;
                    const double a = u * u * u, b = 3 * u * u * t, c = 3 * u * t * t, d = t * t * t;
                    path.push_back(
                        {a * from.x + b * c1.x + c * c2.x + d * to.x, a * from.y + b * c1.y + c * c2.y + d * to.y});
                }
            } else {
                drawing.L(to.x, to.y);
                path.push_back(to);
            }
        }
        // The reference needs its first point again, since it has no closing line of its own.
        if (round % 4 >= 2) {
            drawing.Z();
            path.push_back(path[0]);
        }
        ExpectWithin(drawing.Stroke(), path, drawing.width / 2, 0.3, round);
        // A failed ASSERT only leaves ExpectWithin, so the loop has to stop here itself.
        ASSERT_FALSE(HasFatalFailure());
    }
}

TEST(Stroke, ACurveEndsSquareToItsTangent)
{
    Drawing drawing;
    drawing.width = 60;
    // Nearly a quarter circle of radius 50 around (10, 10). A width of 60 makes it reach from
    // radius 20 to 80, so its ends span 30 to 90; the loop leaves out one pixel at each side.
    const PVXRunArray& runs = drawing.M(60, 10).C(60, 37.6, 37.6, 60, 10, 60).Stroke();
    for (int32_t across = 31; across < 89; ++across) {
        EXPECT_TRUE(HasPixel(runs, across, 10) && !HasPixel(runs, across, 9)) << across;
        EXPECT_TRUE(HasPixel(runs, 10, across) && !HasPixel(runs, 9, across)) << across;
    }
}

TEST(Stroke, TheDashesOfACurveEndSquareToItsTangents)
{
    constexpr double kRadius = 50, kDash = 17, kGap = 9, kDoubt = 0.2; // pixels
    Drawing drawing;
    drawing.width = 60;
    drawing.dashes = {kDash, kGap};
    const PVXRunArray& runs = drawing.M(60, 10).C(60, 37.614, 37.614, 60, 10, 60).Stroke();
    int wrong = 0;
    for (int32_t y = 10; y < 90; ++y) {
        for (int32_t x = 10; x < 90; ++x) {
            // Measured from the circle's centre at (10, 10) to the pixel's centre. The angle times
            // 50 is the length along the middle of the stroke, counted from its start at (60, 10).
            const double radius = std::hypot(x - 9.5, y - 9.5), along = std::atan2(y - 9.5, x - 9.5) * kRadius;
            // The pattern repeats every 26 pixels: 30 along is 4 into a dash, 45 along is 19 and
            // so in a gap.
            const double inPeriod = std::fmod(along, kDash + kGap);
            const double toCap = std::min({inPeriod, std::fabs(inPeriod - kDash), kDash + kGap - inPeriod});
            // Leaves out a pixel at the inner and outer border, the end of the curve at about
            // 78.5, and what lies too near a dash's end to tell.
            if (radius > 21 && radius < 79 && along < 75 && toCap > kDoubt)
                wrong += HasPixel(runs, x, y) != (inPeriod < kDash);
        }
    }
    EXPECT_EQ(wrong, 0);
}

TEST(Stroke, TheTangentsDecideWhetherAMiterIsOverItsLimit)
{
    for (const double limit : {1.40, 1.43}) { // they meet at a right angle, whose miter is the root of 2
        // The bend moves the far ends and their control points but not the tangents at (100, 100),
        // so the result must not change with it.
        for (const double bend : {-40, 40}) {
            Drawing drawing;
            drawing.width = 20;
            drawing.miterLimit = limit;
            drawing.M(0, 100 + bend).C(30, 100 + bend, 70, 100, 100, 100).C(100, 130, 100 - bend, 170, 100 - bend, 200);
            // The miter's tip is at (110, 90), and a bevel would run from (100, 90) to (110, 100).
            // The centre (108.5, 91.5) lies beyond that line, so only a miter covers it.
            EXPECT_EQ(HasPixel(drawing.Stroke(), 108, 91), limit > 1.414) << limit << ' ' << bend;
        }
    }
}

TEST(Stroke, CornersAndEndsFollowTheirKind)
{
    const struct {
        const char* what;
        int join, cap;
        double miterLimit;
        const char* pixels;
    } cases[] = {
        {"miter, butt", kMiterJoin, kButtCap, 10,
         "........\n"
         "........\n"
         "..#####.\n"
         "..#####.\n"
         "..#####.\n"
         "..#####.\n"
         "..####..\n"
         "..####..\n"},
        {"a miter over its limit is a bevel", kMiterJoin, kButtCap, 1.2,
         "........\n"
         "........\n"
         "...####.\n"
         "..#####.\n"
         "..#####.\n"
         "..#####.\n"
         "..####..\n"
         "..####..\n"},
        {"bevel, square", kBevelJoin, kSquareCap, 10,
         "........\n"
         "........\n"
         "...#####\n"
         "..######\n"
         "..######\n"
         "..######\n"
         "..####..\n"
         "..####..\n"},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        drawing.width = 4;
        drawing.join = c.join;
        drawing.cap = c.cap;
        drawing.miterLimit = c.miterLimit;
        // The outer corner is at (2, 2). A bevel from (2, 4) to (4, 2) drops pixel (2, 2) but
        // keeps (3, 2) and (2, 3), whose centres lie right on it. The end at x = 7 shows its cap;
        // the one at y = 20 is out of the picture.
        drawing.M(7, 4).L(4, 4).L(4, 20);
        EXPECT_EQ(PixelsOf(drawing.Stroke(), {0, 0, 8, 8}), c.pixels) << c.what;
    }
}

TEST(Stroke, PathsWithoutLengthShowOnlyTheirRoundCap)
{
    const struct {
        const char* what;
        int cap;
        bool line, close, shows;
    } cases[] = {
        {"a line to where it began", kRoundCap, true, false, true},
        {"a closed point", kRoundCap, false, true, true},
        {"a point that is neither", kRoundCap, false, false, false},
        {"a line without length, butt", kButtCap, true, false, false},
        {"a closed point, square", kSquareCap, false, true, false},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        drawing.width = 6;
        drawing.cap = c.cap;
        drawing.M(10, 10);
        if (c.line)
            drawing.L(10, 10);
        if (c.close)
            drawing.Z();
        // A round cap 6 wide around (10, 10) reaches from 7 to 13 both ways.
        EXPECT_EQ(drawing.Stroke().bounds, c.shows ? PVXRect16({7, 7, 13, 13}) : kNoPixels) << c.what;
    }
}

TEST(Stroke, AdjustedLinesAreEquallyWideWhereverTheyLie)
{
    for (const double width : {0.3, 1.0, 2.4, 2.6, 3.0}) {
        // Eighths of a pixel are exact in binary, so these are eight positions from 10 to 10.875.
        for (double y = 10; y < 11; y += 0.125) {
            Drawing drawing;
            drawing.width = width;
            drawing.strokeAdjust = true;
            drawing.M(0, y).L(20, y);
            // The width is rounded to whole pixels and is at least one: 0.3 gives 1, 2.4 gives 2
            // and 2.6 gives 3.
            EXPECT_EQ(drawing.Stroke().bounds.Height(), std::max(1.0, std::floor(width + 0.5))) << width << " at " << y;
        }
    }
}

TEST(Stroke, ThePenIsTransformedWithThePath)
{
    // Three times as wide as high, also when mirrored or turned by a half turn.
    const PVXFixedMatrix matrices[] = {{3 * kFixedOne, 0, 0, kFixedOne, 0, 0},
                                       {-3 * kFixedOne, 0, 0, kFixedOne, 60 * kFixedOne, 0},
                                       {-3 * kFixedOne, 0, 0, -kFixedOne, 60 * kFixedOne, 40 * kFixedOne}};
    for (const PVXFixedMatrix& matrix : matrices) {
        Drawing drawing(matrix);
        drawing.width = 4;
        drawing.M(5, 5).L(5, 35).M(5, 20).L(15, 20);
        const PVXRunArray& runs = drawing.Stroke();
        // The upright line at x = 5 lands on 15, or on 60 - 15 = 45 when mirrored. Its pen is 4 *
        // 3 = 12 wide there, hence pixels 6 before to 5 after, while the level line stays 4 high,
        // in rows 18 to 21.
        const int upright = matrix.a > 0 ? 15 : 45;
        EXPECT_EQ(runs.bounds, PVXRect16({int16_t(matrix.a > 0 ? 9 : 15), 5, int16_t(matrix.a > 0 ? 45 : 51), 35}));
        EXPECT_TRUE(HasPixel(runs, upright - 6, 8) && HasPixel(runs, upright + 5, 8));
        EXPECT_TRUE(HasPixel(runs, 30, 18) && HasPixel(runs, 30, 21));
        EXPECT_FALSE(HasPixel(runs, 30, 17) || HasPixel(runs, 30, 22));
    }
}

TEST(Stroke, ALimitChangesNothingInsideIt)
{
    std::mt19937 random(9);
    for (int round = 0; round < 200; ++round) {
        Drawing drawing;
        drawing.width = 3 + round % 20;
        drawing.join = round % 3;
        // Changes every third round while the join changes every round, so nine rounds go through
        // all pairs of the two values; dashes in every fourth round meet each pair in turn.
        drawing.cap = round / 3 % 3;
        if (round % 4 == 0)
            drawing.dashes = {5, 7.5, 1};
        const auto coordinate = [&] { return double(random() % 400) - 180; };
        drawing.M(coordinate(), coordinate());
        // The compiler may choose the order in which these arguments are evaluated, so the curves
        // can differ between compilers. The comparison holds regardless, as both strokes come from
        // the same drawing.
        for (int i = 0; i < 6; ++i)
            drawing.C(coordinate(), coordinate(), coordinate(), coordinate(), coordinate(), coordinate())
                .L(coordinate(), coordinate());
        const PVXRect16 limit = {0, 0, 40, 40};
        // Stroked without the limit first and kept as text, to be compared with the limited stroke
        // of the same path.
        const std::string pixels = PixelsOf(drawing.Stroke(), limit);
        ASSERT_EQ(PixelsOf(drawing.Stroke(limit), limit), pixels) << "round " << round;
    }
}

TEST(Dash, CutsALineAsItsPatternSays)
{
    const struct {
        const char* what;
        std::vector<double> dashes;
        double phase;
        int cap;
        const char* pixels;
    } cases[] = {
        {"on and off", {3, 2}, 0, kButtCap, "###..###..###..###..\n"},
        {"an odd number alternates", {3}, 0, kButtCap, "###...###...###...##\n"},
        {"begun inside", {3, 2}, 4, kButtCap, ".###..###..###..###.\n"},
        {"begun before", {3, 2}, -1, kButtCap, ".###..###..###..###.\n"},
        {"sums to nothing", {0, 0}, 0, kButtCap, "####################\n"},
        {"no pattern", {}, 0, kButtCap, "####################\n"},
        {"too fine to see", {0.001, 0.002}, 0, kButtCap, "####################\n"},
        {"square dots", {0, 5}, 2, kSquareCap, "..##...##...##...##.\n"},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        drawing.width = 2;
        drawing.cap = c.cap;
        drawing.dashes = c.dashes;
        drawing.phase = c.phase;
        // A phase of 4 in {3, 2} starts in the gap with one pixel left, and -1 means the same a
        // period earlier. With {0, 5} and a phase of 2 the first dot is at 3, and its square caps
        // fill pixels 2 and 3.
        drawing.M(0, 5).L(20, 5);
        EXPECT_EQ(PixelsOf(drawing.Stroke(), {0, 5, 20, 6}), c.pixels) << c.what;
    }
}

TEST(Dash, AClosedPathJoinsTheDashAcrossItsStart)
{
    // The dash begun at the corner meets the last one there: with a miter the corner is whole.
    Drawing drawing;
    drawing.width = 4;
    drawing.dashes = {10, 5};
    // The outline is 80 long. With a period of 15 the last dash begins at 75 and runs into the
    // start; with the later period of 20 the path ends in a gap, so the first dash has a plain end
    // at the corner.
    drawing.M(10, 10).L(30, 10).L(30, 30).L(10, 30).Z();
    EXPECT_TRUE(HasPixel(drawing.Stroke(), 8, 8));
    drawing.dashes = {10, 10};
    EXPECT_FALSE(HasPixel(drawing.Stroke(), 8, 8));
}

TEST(Stroke, RefusedMemoryEndsInFailureAndLeavesNoBlock)
{
    // Each round allows one allocation more, until the whole chain succeeds.
    for (int allowed = 0, failures = 0;; ++allowed) {
        TestMemory memory;
        bool done = false;
        PVXInitPathStroker();
        {
            PVXPath path(memory, kIdentityFixedMatrix), outline(memory, kIdentityFixedMatrix);
            ASSERT_TRUE(path.MoveTo({0, 0}));
            for (int i = 1; i < 500; ++i)
                ASSERT_TRUE(path.LineTo({i % 7 * 20 * kFixedOne, i * kFixedOne}));
            // Limited only now, so that building the path cannot fail.
            memory.allowed = allowed;
            PVXPathStroker* stroker = PVXNewPathStroker(memory);
            PVXPathDasher* dasher = PVXNewPathDasher(memory);
            const Fixed dashes[] = {300 * kFixedOne, 10 * kFixedOne};
            const PVXMatrix matrix = path.Matrix();
            if (stroker && dasher) {
                // The stroker must be begun first, since the dasher is given its input to write
                // to.
                done = PVXBeginStrokePath(stroker, {3 * kFixedOne, kRoundCap, kRoundJoin, 10 * kFixedOne, matrix,
                                                    kWholePlane, &outline, false, false, kStrokeFlatness}) &&
                       PVXBeginDashPath(dasher, {2, dashes, 0, matrix, StrokerInput(stroker), kStrokeFlatness});
                done = done && DasherInput(dasher)->Add(path.Segments(), path.SegmentCount());
                // The call stands before done so that it runs after a failure too. The dasher ends
                // first, while the stroker can still take what it passes on.
                done = PVXEndDashPath(dasher) && done;
                done = PVXEndStrokePath(stroker) && done;
            }
            PVXDeletePathDasher(dasher);
            PVXDeletePathStroker(stroker);
        }
        PVXCleanupPathStroker();
        // Checked in every round, once the paths, the dasher, the stroker and the stroker's shared
        // set-up are gone.
        EXPECT_EQ(memory.blocks, 0);
        if (done) {
            // At least the rounds that allow 0 to 4 allocations must have failed, which shows that
            // the refusals reached several steps.
            EXPECT_GE(failures, 5);
            break;
        }
        ++failures;
    }
}
