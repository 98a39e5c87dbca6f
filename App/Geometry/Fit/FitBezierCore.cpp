/*
 * Fits a cubic whose handles lie on the end tangents, so only their two lengths are to be found.
 * FitBezierCore sets the ends, refuses what the arithmetic cannot hold and lets
 * IntersectTangentLines choose the way. Flat and S-shaped runs get simple handles that are then
 * verified. With a triangle, three samples are solved directly, while longer runs are measured in
 * three directions, matched against a table of shapes and, if needed, refined by least squares.
 * Both handles are then fractions of the way from the tip to the ends.
 */
#include "App/Geometry/Fit/FitBezierCore.h"

#include "App/Geometry/Curves/BernsteinTable.h"
#include "App/Geometry/Curves/ExtremeAlongDirection.h"
#include "App/Geometry/Curves/TangentTriangle.h"
#include "App/Geometry/Fit/FitShapeTable.h"
#include "App/Geometry/Fit/RefineFitByLeastSquares.h"
#include "App/Geometry/Fit/VerifyBezierFit.h"
#include "App/Geometry/FixedVectorMath.h"

#include <algorithm>
#include <optional>

namespace {

bool IsInRange(std::span<const FixedVector> samples)
{
    return std::ranges::all_of(
        samples, [](const FixedVector& p) { return Magnitude(p.x) < kFitRange && Magnitude(p.y) < kFitRange; });
}

// Handles along the tangents, a third of the chord long when seen from there.
void TangentHandleBezier(FixedBezier& curve, const FixedVector& t0, const FixedVector& t1)
{
    constexpr Fract kLeastCosine = 0x2D413CCD; // of 45 degrees; a flatter handle gets no longer
    constexpr double kSqrt2 = 23170.475 / 16384;

    FixedVector along;
    // Zero for ends that coincide or nearly do; there is no direction to divide by then, and the
    // handles collapse onto the start.
    const Fixed third = FixedNormalize(curve.p3 - curve.p0, along) / 3;
    if (third == 0) {
        curve.p1 = curve.p2 = curve.p0;
        return;
    }
    const auto lengthFor = [&](const FixedVector& tangent) {
        // Dividing by the cosine makes the handle cover a third of the chord along it. For a chord
        // of 6 and a cosine of 0.8 it is 2 / 0.8 = 2.5 long. At 60 degrees the limit holds instead
        // and gives 2 * 1.414 = 2.83.
        const Fract cosine = Saturated(Magnitude(Dot(tangent, along)));
        return cosine < kLeastCosine ? SaturatingInt(third * kSqrt2) : DivideToFract(third, cosine);
    };
    curve.p1 = curve.p0 + t0 * lengthFor(t0);
    curve.p2 = curve.p3 + t1 * lengthFor(t1);
}

// --- Three samples

struct HandleFraction {
    Fract value; // how far both handles reach, from the tip to the ends
    bool isClamped;
};

// How far the sample lies from one tangent line, where the end of the other one has the distance 1. Nothing
// when it lies outside.
std::optional<Fract> PartOfDistance(const FixedVector& tangent, const FixedVector& sample, const FixedVector& end)
{
    const int32_t whole = Cross(tangent, end);
    // The sign is taken from the side on which the other end lies, so a negative part means the
    // sample is on the wrong side of the tangent.
    const int32_t part = whole < 0 ? Saturated(-int64_t{Cross(tangent, sample)}) : Cross(tangent, sample);
    if (part < 0 || part > Magnitude(whole))
        return std::nullopt;
    return DivideToFract(part, Saturated(Magnitude(whole)));
}

// The parameter, from the last sample to the first, at which a curve with equal fractions passes the sample:
// where the weight of two control points meets the line from `atStart` to `atEnd`.
Fract MeetWeight(Fract atStart, Fract atEnd)
{
    int low = 0;
    int high = BernsteinTable::kSteps;
    Fract lineLow = atStart;
    Fract lineHigh = atEnd;
    // The weight is not above the line at low and not below it at high. Each round halves the
    // steps between them, and the line needs only a halving of its own values.
    while (high - low > 1) {
        const int middle = (low + high) / 2;
        const Fract line = Halfway(lineLow, lineHigh);
        if (kWeight23.AtStep(middle) > line) {
            high = middle;
            lineHigh = line;
        } else {
            low = middle;
            lineLow = line;
        }
    }
    // Within the last step both weight and line count as straight, so the gaps at its two ends
    // divide it in proportion.
    const int64_t below = int64_t{lineLow} - kWeight23.AtStep(low);
    const int64_t above = int64_t{kWeight23.AtStep(high)} - lineHigh;
    constexpr int kStep = kFractOne / BernsteinTable::kSteps;
    return low * kStep + MultiplyFract(kStep, DivideToFract(Saturated(below), Saturated(below + above)));
}

// Nothing when the middle sample lies outside the triangle of the chord and the tangents.
std::optional<HandleFraction> FitThreePoints(std::span<const FixedVector> samples, const FixedVector& t0,
                                             const FixedVector& t1)
{
    constexpr Fract kLeast = -kFractOne / 8;

    const std::optional<Fract> fromStart = PartOfDistance(t0, samples[1] - samples[0], samples[2] - samples[0]);
    const std::optional<Fract> fromEnd = PartOfDistance(t1, samples[1] - samples[2], samples[0] - samples[2]);
    // The two parts are the shares of the ends in the sample's position, and the tip has the rest.
    // A sum above 1 puts the sample beyond the chord.
    if (!fromStart || !fromEnd || int64_t{*fromStart} + *fromEnd > kFractOne)
        return std::nullopt;
    // Counted from the last sample, fromStart is weight 0 plus the fraction times weight 1, and
    // fromEnd is weight 3 plus the fraction times weight 2. On the line between these two values
    // the fraction cancels, so t is found before it.
    const Fract t = MeetWeight(*fromEnd, kFractOne - *fromStart);
    // Divides by the larger of the two middle weights, which keeps the quotient accurate near the
    // ends. With both parts 0.3125, t is 0.5 and the fraction (0.3125 - 0.125) / 0.375 = 0.5.
    const Fract fraction = t < kFractOne / 2 ? DivideToFract(*fromStart - kWeight0.At(t), kWeight1.At(t))
                                             : DivideToFract(*fromEnd - kWeight3.At(t), kWeight2.At(t));
    // 1 leaves the handles on the ends, 0 puts them on the tip, and negative values reach past it.
    // A clamped curve no longer passes through the sample, which the caller must know.
    const Fract clamped = std::clamp(fraction, kLeast, kFractOne);
    return HandleFraction{clamped, clamped != fraction};
}

// --- Four samples and more

// How far the run reaches in the directions of the shape table.
struct RunExtents {
    bool AreInside() const
    {
        for (int k = 0; k < 3; k++)
            if (values[k] < 0 || values[k] > normalisers[k])
                return false;
        return true;
    }

    Fixed values[3];
    Fixed normalisers[3]; // what the triangle reaches
    Fixed allowance;      // for what lies between the samples
    int farthest;         // the sample farthest from the chord
};

RunExtents MeasureExtents(std::span<const FixedVector> samples, const TangentTriangle& triangle, Fixed tolerance)
{
    FixedVector directions[3];
    RunExtents extents;
    for (int k = 0; k < 3; k++) {
        const FixedVector& weights = FitShapeTable().directions[k];
        const FixedVector across =
            (samples.front() - triangle.tip) * weights.x - (samples.back() - triangle.tip) * weights.y;
        const Fixed length = FixedNormalize(across, directions[k]);
        if (triangle.turnsLeft)
            directions[k] = -directions[k];
        // A quotient of 2 or more does not fit a Fract, so a short length takes the coarser Fixed
        // division.
        extents.normalisers[k] = 2 * int64_t{length} <= triangle.chord
                                     ? MultiplyFixed(triangle.height, DivideToFixed(triangle.chord, length))
                                     : MultiplyFract(triangle.height, DivideToFract(triangle.chord, length));
    }
    const int steps = static_cast<int>(samples.size()) - 1;
    // Shrinks with the square of the number of steps: a reach of 4 over 9 samples allows 4 / 64 =
    // 1/16.
    extents.allowance = extents.normalisers[2] / (steps * steps);
    for (int k = 0; k < 3; k++) {
        const Extreme extreme = ExtremeAlongDirection(directions[k], samples);
        // Where samples are sparse for the tolerance, the extreme between them matters and is
        // estimated; otherwise the sample's own value will do.
        const Fixed value =
            tolerance >> 2 <= extents.allowance ? RefineExtreme(directions[k], samples, extreme) : extreme.value;
        extents.values[k] = Saturated(int64_t{value} - Cross(directions[k], triangle.tip));
        // Each pass overwrites this, so the index of the last direction stays.
        extents.farthest = extreme.index;
    }
    return extents;
}

// For a run that leaves the triangle: the symmetric shape as high as it.
ShapeMatch MatchSymmetricShape(const RunExtents& extents)
{
    const ShapeTable& table = FitShapeTable();
    const Fract height = DivideToFract(extents.values[2], extents.normalisers[2]);
    int row = table.NearestRow(height);
    // Outside the triangle the ratio is no usable height, so the nearest end of the table replaces
    // the row found.
    if (extents.values[2] < 0)
        row = 0;
    else if (extents.values[2] > extents.normalisers[2])
        row = ShapeTable::kRowCount - 1;
    const ShapeRecord& record = table.rows[row].records[0];
    const auto missOf = [&](int k, Fract ratio) {
        return Magnitude(int64_t{extents.values[k]} - MultiplyFract(extents.normalisers[k], ratio));
    };
    const int64_t miss = std::max({missOf(0, record.r1), missOf(1, record.r2), missOf(2, table.rows[row].key)});
    return {record.a, record.a, Saturated(miss)};
}

FitResult FitWithHandles(std::span<const FixedVector> samples, const FixedVector& t0, const FixedVector& t1,
                         Fixed tolerance, BezierFit& fit)
{
    TangentHandleBezier(fit.curve, t0, t1);
    return VerifyBezierFit(samples, fit.curve, tolerance, tolerance >> 2, fit.error);
}

void SetHandles(FixedBezier& curve, const FixedVector& tip, Fract a, Fract b)
{
    // A fraction of 0 puts the handle on the tip and 1 on the end. With the tip at (3, 4), an end
    // at (0, 0) and 0.5 it is at (1.5, 2).
    curve.p1 = tip + (curve.p0 - tip) * a;
    curve.p2 = tip + (curve.p3 - tip) * b;
}

FitResult FitThree(std::span<const FixedVector> samples, const FixedVector& t0, const FixedVector& t1,
                   const TangentTriangle& triangle, Fixed tolerance, BezierFit& fit)
{
    const std::optional<HandleFraction> fraction = FitThreePoints(samples, t0, t1);
    if (!fraction) {
        // The middle sample is the only place to cut three samples.
        fit.splitIndex = 1;
        return kFitTooFar;
    }
    SetHandles(fit.curve, triangle.tip, fraction->value, fraction->value);
    // An unclamped fraction sends the curve through the middle sample, so there is nothing left to
    // measure and the error stays 0.
    if (!fraction->isClamped)
        return kFitAccepted;
    return VerifyBezierFit(samples, fit.curve, tolerance, tolerance / 4, fit.error);
}

FitResult FitMany(std::span<const FixedVector> samples, const TangentTriangle& triangle, Fixed tolerance,
                  BezierFit& fit)
{
    const RunExtents extents = MeasureExtents(samples, triangle, tolerance);
    // Proposed before the outcome is known, so that each refusal below carries a place to cut.
    fit.splitIndex = extents.farthest;
    const ShapeMatch match = extents.AreInside() ? LookUpShapeTable(extents.values, extents.normalisers, tolerance >> 2)
                                                 : MatchSymmetricShape(extents);
    // The table match and the first check get this extra room because the refinement can still
    // bring the curve closer.
    const Fixed allowed = Saturated(int64_t{tolerance} + extents.allowance);
    if (match.miss > allowed) {
        fit.error = match.miss;
        return kFitNoShape;
    }
    SetHandles(fit.curve, triangle.tip, match.a, match.b);
    // Too many samples to record measures for, so no refinement can follow and the plain tolerance
    // decides at once.
    if (samples.size() > FitMeasures::kMost)
        return VerifyBezierFit(samples, fit.curve, tolerance, tolerance / 4, fit.error);

    FitMeasures measures;
    const FitResult result = VerifyBezierFit(samples, fit.curve, allowed, tolerance / 4, fit.error, &measures);
    // Acceptance within the wider limit is not enough: the error must also meet the tolerance that
    // was asked for. Otherwise the measures go on to the refinement.
    if (result == kFitAccepted && fit.error <= tolerance)
        return kFitAccepted;
    if (measures.count < 2) // too few to correct two handles by
        return kFitTooFar;
    return RefineFitByLeastSquares(samples, triangle, match.a, match.b, measures, tolerance, fit);
}

} // namespace

FitResult FitBezierCore(std::span<const FixedVector> samples, const FixedVector& startTangent,
                        const FixedVector& endTangent, Fixed tolerance, BezierFit& fit)
{
    fit.error = 0;
    fit.splitIndex = -1;
    if (samples.empty())
        return kFitOutOfRange;
    // Set before the refusals below, because FitBezierToRun takes the chord from these ends even
    // when the run is refused.
    fit.curve.p0 = samples.front();
    fit.curve.p3 = samples.back();
    if (samples.size() > kMostFitSamples)
        return kFitTooManySamples;
    // Must come before the cross products and differences, which rely on coordinates inside the
    // range.
    if (!IsInRange(samples))
        return kFitOutOfRange;
    // One or two samples are the ends themselves, so any curve between them fits and none is
    // verified. A single one gives a curve shrunk to a point.
    if (samples.size() <= 2) {
        TangentHandleBezier(fit.curve, startTangent, endTangent);
        return kFitAccepted;
    }

    TangentTriangle triangle;
    switch (IntersectTangentLines(fit.curve.p0, startTangent, fit.curve.p3, endTangent, triangle)) {
    case TangentCase::kSShaped:
        // kFitAccepted is 0, so any failure of the check counts as true here and is reported as
        // S-shaped, which makes the caller look for an inflection.
        return FitWithHandles(samples, startTangent, endTangent, tolerance, fit) ? kFitSShaped : kFitAccepted;
    case TangentCase::kFlat:
        return FitWithHandles(samples, startTangent, endTangent, tolerance, fit);
    case TangentCase::kOutOfRange:
        return kFitOutOfRange;
    case TangentCase::kTurnsAway:
        return kFitTurnsAway;
    case TangentCase::kTriangle:
        break;
    }
    return samples.size() == 3 ? FitThree(samples, startTangent, endTangent, triangle, tolerance, fit)
                               : FitMany(samples, triangle, tolerance, fit);
}
