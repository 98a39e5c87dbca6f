/*
 * Fits one cubic to a run of fixed-point samples with given tangents at both ends. The runs are
 * built in doubles from arcs, waves and random curves, then converted. A fit is either accepted,
 * and its distance from the samples is measured independently, or refused with a reason, an index
 * to cut at and a tangent for the cut. The last test solves the small equation systems for the
 * handles directly.
 */
#include "App/Geometry/Fit/BezierFit.h"

#include "App/Geometry/Curves/Bezier1D.h"
#include "App/Geometry/Fit/RefineFitByLeastSquares.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <vector>

namespace {

using Samples = std::vector<FixedVector>;

FixedVector ToFixed(const DVector2& p)
{
    return {FixedFromDouble(p.x), FixedFromDouble(p.y)};
}

DVector2 ToDouble(const FixedVector& p)
{
    return {FixedToDouble(p.x), FixedToDouble(p.y)};
}

// Takes even steps in the parameter, not in length, and includes both ends, so count must be at
// least 2.
Samples SampleCurve(const DCubic2D& curve, int count)
{
    Samples samples;
    for (int i = 0; i < count; i++)
        samples.push_back(ToFixed(curve.At(static_cast<double>(i) / (count - 1))));
    return samples;
}

// Looks for the nearest of 2001 points on the curve. This can slightly exceed the true distance,
// so the tests allow a little more than the tolerance they fit with.
double DistanceToFit(const BezierFit& fit, const FixedVector& sample)
{
    constexpr int kSteps = 2000;
    const DCubic2D curve(ToDouble(fit.curve.p0), ToDouble(fit.curve.p1), ToDouble(fit.curve.p2),
                         ToDouble(fit.curve.p3));
    double least = INFINITY;
    for (int i = 0; i <= kSteps; i++)
        least = std::min(least, DVector2Distance(curve.At(static_cast<double>(i) / kSteps), ToDouble(sample)));
    return least;
}

// Both tangents point forward along the run and need not have unit length.
struct SampleRun {
    Samples samples;
    DVector2 startTangent;
    DVector2 endTangent;
};

FitResult Fit(const SampleRun& run, double tolerance, BezierFit& fit)
{
    return FitBezierToRun(run.samples, ToFixed(run.startTangent), ToFixed(run.endTangent), FixedFromDouble(tolerance),
                          fit);
}

// An arc of the given angle in degrees, which starts towards +x.
SampleRun MakeArc(double angle, int count, double radius = 100)
{
    SampleRun run{{}, {1, 0}, {}};
    const double end = angle * std::numbers::pi / 180;
    for (int i = 0; i < count; i++) {
        // The guard avoids a division by zero when a single sample is asked for.
        const double a = end * i / std::max(count - 1, 1);
        run.samples.push_back(ToFixed({radius * std::sin(a), radius * (1 - std::cos(a))}));
    }
    // The circle has its centre at (0, radius), so 90 degrees with radius 100 ends at (100, 100),
    // heading towards +y.
    run.endTangent = {std::cos(end), std::sin(end)};
    return run;
}

SampleRun MakeWave(int count)
{
    // The slope of the wave is cos(2πt): 1 at both ends, which gives the tangents, and -1 in the
    // middle.
    SampleRun run{{}, {1, 1}, {1, 1}};
    for (int i = 0; i < count; i++) {
        const double t = static_cast<double>(i) / (count - 1);
        run.samples.push_back(ToFixed({60 * t, 60 / (2 * std::numbers::pi) * std::sin(2 * std::numbers::pi * t)}));
    }
    return run;
}

} // namespace

TEST(BezierFit, FollowsAnArcWhateverItsNumberOfSamples)
{
    for (const int count : {2, 3, 4, 5, 8, 9, 14, 15, 16, 50, 200}) {
        const SampleRun run = MakeArc(90, count);
        BezierFit fit;
        ASSERT_EQ(Fit(run, 0.5, fit), kFitAccepted) << count;
        // The outer samples must be met exactly, or curves fitted to neighbouring runs would not
        // join.
        EXPECT_EQ(fit.curve.p0, run.samples.front());
        EXPECT_EQ(fit.curve.p3, run.samples.back());
        for (const FixedVector& sample : run.samples)
            EXPECT_LT(DistanceToFit(fit, sample), count == 2 ? 1 : 0.55) << count;
    }
}

TEST(BezierFit, AcceptsOnlyWhatIsCloseAndElseCutsInside)
{
    // The seed makes runs repeatable, but the distributions may give other numbers with another
    // standard library. The checks therefore hold for any curve drawn.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> coordinate(-100, 100);
    std::uniform_int_distribution<int> counts(3, 60);
    const auto point = [&] {
        // x is drawn in a statement of its own because the order in which arguments are evaluated
        // is unspecified.
        const double x = coordinate(random);
        return DVector2(x, coordinate(random));
    };
    int accepted = 0;
    for (int i = 0; i < 600; i++) {
        const DVector2 start = point();
        const DVector2 control1 = point();
        const DVector2 control2 = point();
        const DVector2 end = point();
        // The tangents come from the handles of the sampled curve, so the run and its directions
        // belong together.
        const SampleRun run{SampleCurve({start, control1, control2, end}, counts(random)), control1 - start,
                            end - control2};
        BezierFit fit;
        if (Fit(run, 1, fit) == kFitAccepted) {
            accepted++;
            for (const FixedVector& sample : run.samples)
                ASSERT_LT(DistanceToFit(fit, sample), 1.25) << i;
        } else {
            // A cut strictly inside leaves two shorter runs that share the sample, so repeated
            // cutting comes to an end.
            ASSERT_GT(fit.splitIndex, 0) << i;
            ASSERT_LT(fit.splitIndex, static_cast<int>(run.samples.size()) - 1) << i;
            ASSERT_NE(fit.splitTangent, FixedVector()) << i;
        }
    }
    // A fit that refused everything would pass the checks above; this makes sure that enough runs
    // are accepted.
    EXPECT_GT(accepted, 40);
}

TEST(BezierFit, SaysWhyARunDoesNotFit)
{
    SampleRun farAway = MakeArc(90, 10);
    farAway.samples[4] = ToFixed({20000, 0});
    SampleRun outside = MakeArc(90, 3);
    // The start tangent runs along +x and the arc bends upwards, so a sample at y = -20 lies on
    // the wrong side of it.
    outside.samples[1] = ToFixed({50, -20});
    SampleRun jagged = MakeArc(90, 40);
    jagged.samples[4].y += 5 * kFixedOne;

    // The limit lies between the 200 samples accepted above and the 201 refused here. The split
    // ranges are loose where the exact place does not matter: 1 to 38 is any inner sample of 40,
    // while three samples have just one. Without samples there is nothing to cut, hence -1.
    const struct {
        const char* what;
        SampleRun run;
        double tolerance;
        FitResult result;
        int leastSplit, mostSplit;
    } cases[] = {
        {"too many samples", MakeArc(90, 201), 1, kFitTooManySamples, 95, 105},
        {"an S", MakeWave(41), 0.1, kFitSShaped, 18, 22},
        {"more than half a turn", MakeArc(250, 40), 1, kFitTurnsAway, 15, 25},
        {"out of range", farAway, 1, kFitOutOfRange, 1, 8},
        {"no samples", {}, 1, kFitOutOfRange, -1, -1},
        {"no shape within the tolerance", MakeArc(150, 40), 0.01, kFitNoShape, 15, 25},
        {"one sample off the curve", jagged, 1, kFitTooFar, 1, 38},
        {"three samples that leave their tangents", outside, 1, kFitTooFar, 1, 1},
    };
    for (const auto& c : cases) {
        BezierFit fit;
        EXPECT_EQ(Fit(c.run, c.tolerance, fit), c.result) << c.what;
        EXPECT_GE(fit.splitIndex, c.leastSplit) << c.what;
        EXPECT_LE(fit.splitIndex, c.mostSplit) << c.what;
    }
}

TEST(BezierFit, CutsAWaveAlongItsMiddle)
{
    BezierFit fit;
    ASSERT_EQ(Fit(MakeWave(41), 0.1, fit), kFitSShaped);
    // In its middle the wave falls at 45 degrees, and a cut there must take that direction.
    EXPECT_NEAR(std::atan2(fit.splitTangent.y, fit.splitTangent.x), -std::numbers::pi / 4, 0.05);
}

TEST(BezierFit, TakesStraightRunsAsLinesButNoUnevenOnes)
{
    SampleRun line{{}, {1, 0}, {1, 0}};
    for (int i = 0; i < 30; i++)
        line.samples.push_back(ToFixed({3.0 * i, 0}));
    BezierFit fit;
    EXPECT_EQ(Fit(line, 0.1, fit), kFitAccepted);
    EXPECT_EQ(fit.error, 0);

    // Its ends give no hint that it bulges between them.
    for (int i = 5; i < 25; i++)
        line.samples[i].y = 10 * kFixedOne;
    // The reason is left open: 20 samples lie 10 units off a line fitted with tolerance 0.1, so
    // anything but acceptance will do.
    EXPECT_NE(Fit(line, 0.1, fit), kFitAccepted);
    EXPECT_GT(fit.splitIndex, 0);
}

TEST(BezierFit, SolvesForHandlesInsideTheirTriangle)
{
    constexpr int32_t kOne = kFixedOne;
    // The systems are given as two rows and their right sides. 2x + y = 1 and x + 2y = 1 give 1/3
    // for both. The second has a zero where elimination would divide first, so its rows must
    // change places. The solution (-0.5, 1.5) is pulled back to (0, 1), but (1, 3) is too far out,
    // and without a first column x0 cannot be determined.
    const struct {
        const char* what;
        EquationPair equations;
        EquationPair::Outcome outcome;
        double x0, x1;
    } cases[] = {
        {"inside", {{{2 * kOne, kOne}, {kOne, 2 * kOne}}, {kOne, kOne}}, EquationPair::kSolved, 1 / 3.0, 1 / 3.0},
        {"rows in need of exchange", {{{0, kOne}, {kOne, 0}}, {kOne / 4, kOne / 2}}, EquationPair::kSolved, 0.5, 0.25},
        {"a little outside", {{{kOne, 0}, {0, kOne}}, {-kOne / 2, 3 * kOne / 2}}, EquationPair::kClamped, 0, 1},
        {"far outside", {{{kOne, 0}, {0, kOne}}, {kOne, 3 * kOne}}, EquationPair::kNoSolution, 0, 0},
        {"no first column", {{{0, kOne}, {0, kOne}}, {kOne, kOne}}, EquationPair::kNoSolution, 0, 0},
    };
    for (const auto& c : cases) {
        Fract x[2] = {};
        EXPECT_EQ(c.equations.SolveClamped2x2(x), c.outcome) << c.what;
        // Without a solution the values in x mean nothing and are not looked at.
        if (c.outcome != EquationPair::kNoSolution) {
            EXPECT_NEAR(FractToDouble(x[0]), c.x0, 1e-4) << c.what;
            EXPECT_NEAR(FractToDouble(x[1]), c.x1, 1e-4) << c.what;
        }
    }
}
