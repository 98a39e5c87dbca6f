/*
 * Decides whether samples lie near enough to a cubic by flattening it into at most 64 chords and
 * walking chords and samples side by side, once, from start to end. A sample beside a chord is
 * measured across the axis in which that chord runs further, and the walk changes axis where the
 * chords turn past 45 degrees. RunMeasurer keeps its place in both sequences through such changes,
 * so the samples must come in the order of the curve. The first sample too far off ends the walk,
 * and the error then covers only the samples up to it.
 */
#include "App/Geometry/Fit/VerifyBezierFit.h"

#include "App/Geometry/FixedVectorMath.h"

#include <cstdlib>

namespace {

constexpr int kDeepest = 6;

// How often a curve must be halved until its chords lie within the tolerance.
int FlatteningDepth(const FixedBezier& curve, Fixed tolerance)
{
    constexpr int64_t kFinest = 8192;
    const auto bend = [](int64_t a, int64_t b, int64_t c) { return Magnitude(a - 2 * b + c); };
    const int64_t most = std::max({bend(curve.p0.x, curve.p1.x, curve.p2.x), bend(curve.p0.y, curve.p1.y, curve.p2.y),
                                   bend(curve.p1.x, curve.p2.x, curve.p3.x), bend(curve.p1.y, curve.p2.y, curve.p3.y)});
    // Beyond a ratio of 8192 the loop below would reach kDeepest anyway, as three quarters of it
    // exceed 4^6 = 4096. Answering here keeps the quotient within the range of a Fixed.
    if (tolerance < kFixedOne && tolerance * kFinest < most)
        return kDeepest;
    const Fixed ratio = DivideToFixed(Saturated(most), tolerance);
    int depth = 0;
    // On either axis a chord strays from a cubic by at most 3/4 of the largest second difference,
    // and each halving quarters that. A bend of 16 at a tolerance of 1 starts with 12, then 3,
    // then 0.75: depth 2, four chords.
    for (int64_t rest = int64_t{ratio >> 2} + (ratio >> 1); rest > kFixedOne && depth < kDeepest; rest >>= 2)
        depth++;
    return depth;
}

// The curve as chords between points at even steps of its parameter.
class FlattenedBezier {
public:
    FlattenedBezier(const FixedBezier& curve, int depth) : depth(depth)
    {
        points[0] = curve.p0;
        FlattenFixedBezier(curve, 0, SegmentCount());
    }

    int SegmentCount() const { return 1 << depth; }
    const FixedVector& operator[](int index) const { return points[index]; }
    // At depth 2, segment 3 with fraction 0.5 gives 0.75 + 0.125 = 0.875.
    Fract ParameterAt(int segment, Fract fraction) const { return (segment << (30 - depth)) + (fraction >> depth); }

private:
    // Each leaf writes only its end, since its start is the end of the leaf before it or the p0
    // set by the constructor.
    void FlattenFixedBezier(const FixedBezier& curve, int first, int count)
    {
        if (count == 1) {
            points[first + 1] = curve.p3;
            return;
        }
        const auto [firstHalf, secondHalf] = curve.Halves();
        FlattenFixedBezier(firstHalf, first, count / 2);
        FlattenFixedBezier(secondHalf, first + count / 2, count / 2);
    }

    const int depth;
    FixedVector points[(1 << kDeepest) + 1];
};

// Goes along curve and samples together and measures each sample across the axis in which the curve runs.
class RunMeasurer {
public:
    RunMeasurer(std::span<const FixedVector> samples, const FlattenedBezier& curve, Fixed tolerance,
                FitMeasures* measures)
        : sample(samples.data() + 1),
          lastSample(samples.data() + samples.size() - 1),
          curve(curve),
          tolerance(tolerance),
          measures(measures)
    {
    }

    FitResult Measure(bool startAlongX)
    {
        Outcome outcome = startAlongX ? kGoAlongX : kGoAlongY;
        // This comes to an end because a run hands over only a chord that is steeper than 45
        // degrees for its own axis, and the other axis then takes that chord.
        while (outcome == kGoAlongX || outcome == kGoAlongY)
            outcome = outcome == kGoAlongX ? MeasureRunAlongX() : MeasureRunAlongY();
        return outcome == kDone ? kFitAccepted : kFitTooFar;
    }

    Fixed Error() const { return error; }

private:
    enum Outcome { kDone, kTooFar, kGoAlongX, kGoAlongY };

    Outcome MeasureRunAlongX() { return MeasureRun<&FixedVector::x, &FixedVector::y, kGoAlongY>(); }
    Outcome MeasureRunAlongY() { return MeasureRun<&FixedVector::y, &FixedVector::x, kGoAlongX>(); }

    template<auto along, auto across, Outcome goAcross>
    Outcome MeasureRun();
    Outcome MeasureBehindEnd();
    bool Record(const FixedVector& from, const FixedVector& to, Fract fraction, int64_t extent, Fixed distance);

    const FixedVector* sample;
    const FixedVector* const lastSample;
    const FlattenedBezier& curve;
    int segment = 0;
    const Fixed tolerance;
    Fixed error = 0;
    FitMeasures* const measures;
};

Fixed DistanceBetween(const FixedVector& a, const FixedVector& b)
{
    const FixedVector way = a - b;
    return FixedVectorLength(way.x, way.y);
}

// The distance to a line from the distance across, by the line's slope in steps of a quarter.
Fixed ShortenBySlope(Fixed across, int64_t rise, int64_t run)
{
    // Slopes from 0, 1/4, 1/2 and 3/4 get the factors 1, 15/16, 27/32 and 3/4 in place of 1 /
    // sqrt(1 + slope^2). At slope 1/2 that is 0.84 for 0.89.
    if (rise >= run / 4) {
        if (rise < run / 2) {
            across -= across >> 4;
        } else {
            if (rise < run * 3 / 4)
                across = Saturated(int64_t{across} + (across >> 3));
            across -= across >> 2;
        }
    }
    return Saturated(Magnitude(across));
}

template<auto along, auto across, RunMeasurer::Outcome goAcross>
RunMeasurer::Outcome RunMeasurer::MeasureRun()
{
    for (; segment < curve.SegmentCount(); segment++) {
        const FixedVector& from = curve[segment];
        const FixedVector& to = curve[segment + 1];
        const int64_t run = int64_t{to.*along} - from.*along;
        const int64_t rise = int64_t{to.*across} - from.*across;
        if (Magnitude(run) < Magnitude(rise))
            return goAcross;
        // As the rise is no larger than the run, such a chord is a single point and has no
        // direction to measure by.
        if (run == 0)
            continue;
        const int direction = run > 0 ? 1 : -1;
        for (; sample < lastSample; sample++) {
            const int64_t past = int64_t{*sample.*along} - from.*along;
            // A sample beyond the far end of this chord waits for a later one.
            if (past * direction > Magnitude(run))
                break;
            Fract fraction = 0;
            Fixed distance;
            // On the chord from (0, 0) to (8, 4) a sample at (4, 3) has fraction 0.5, an offset of
            // 2 - 3 = -1 and so a distance of 0.84.
            if (past * direction > 0) {
                fraction = FractFromDouble(static_cast<double>(past) / static_cast<double>(run));
                const double rest = static_cast<double>(rise) * FractToDouble(fraction);
                const int64_t offset = from.*across + static_cast<int64_t>(rest) - *sample.*across;
                distance = ShortenBySlope(Saturated(offset), Magnitude(rise), Magnitude(run));
            } else {
                // A sample level with the chord's start or behind it, as can happen at a bend, is
                // measured from that corner point.
                distance = DistanceBetween(*sample, from);
            }
            if (!Record(from, to, fraction, run, distance))
                return kTooFar;
        }
        // The rest of the curve is not looked at: the samples are tested, not where the curve goes
        // beyond them.
        if (sample == lastSample)
            return kDone;
    }
    return MeasureBehindEnd();
}

// Here segment equals SegmentCount(), the index of the last point. These samples get no entry in
// the measures, whose count may so stay below the number of inner samples.
RunMeasurer::Outcome RunMeasurer::MeasureBehindEnd()
{
    const FixedVector& end = curve[segment];
    for (; sample < lastSample; sample++) {
        error = std::max(error, DistanceBetween(*sample, end));
        if (error > tolerance)
            return kTooFar;
    }
    return kDone;
}

bool RunMeasurer::Record(const FixedVector& from, const FixedVector& to, Fract fraction, int64_t extent, Fixed distance)
{
    // Error and measures are updated before the tolerance is tested, so a sample that fails is
    // entered too.
    error = std::max(error, distance);
    if (measures) {
        measures->measures[measures->count++] = {from, to, curve.ParameterAt(segment, fraction)};
        measures->extentSum += extent;
    }
    return distance <= tolerance;
}

// Steps of no length are passed over, since p1 may lie on p0. A wrong start costs one change of
// axis before any sample is measured, and for a curve that is a single point either answer does.
bool RunsAlongX(const FixedBezier& curve)
{
    for (const FixedVector& step : {curve.p1 - curve.p0, curve.p2 - curve.p1, curve.p3 - curve.p2})
        if (step != FixedVector())
            return Magnitude(step.y) < Magnitude(step.x);
    return false;
}

} // namespace

FitResult VerifyBezierFit(std::span<const FixedVector> samples, const FixedBezier& curve, Fixed tolerance,
                          Fixed flatteningTolerance, Fixed& error, FitMeasures* measures)
{
    const FlattenedBezier flattened(curve, FlatteningDepth(curve, flatteningTolerance));
    RunMeasurer measurer(samples, flattened, tolerance, measures);
    const FitResult result = measurer.Measure(RunsAlongX(curve));
    error = measurer.Error();
    return result;
}
