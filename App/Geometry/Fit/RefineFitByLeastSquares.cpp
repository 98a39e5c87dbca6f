/*
 * Refits a cubic whose inner control points may only slide along two sides of a triangle, which
 * leaves two lengths to solve for. The measures of an earlier walk give one linear equation per
 * measured sample; with four samples the two equations are solved as they stand, otherwise through
 * their normal equations. Lengths outside 0 to 1 are turned down. A large change sends the curve
 * through VerifyBezierFit again, a small one is spared that walk.
 */
#include "App/Geometry/Fit/RefineFitByLeastSquares.h"

#include "App/Geometry/Curves/BernsteinTable.h"
#include "App/Geometry/FixedVectorMath.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kSmallMovementBits = 8; // of the mean length of the chords the samples were measured by

// What one sample says about the handles: atStart * alpha + atEnd * beta = wanted, where alpha and beta are
// their lengths as parts of the triangle's sides.
struct HandleEquation {
    Fixed atStart;
    Fixed atEnd;
    Fixed wanted;

    Fixed ResidualOf(const Fract (&handles)[2]) const
    {
        return Saturated(
            Magnitude(int64_t{wanted} - MultiplyFract(atStart, handles[0]) - MultiplyFract(atEnd, handles[1])));
    }
};

// With p1 = p0 + alpha * (tip - p0) and p2 = p3 + beta * (tip - p3), the curve's point at t is p0
// + (p3 - p0) * (B2 + B3) + alpha * B1 * (tip - p0) + beta * B2 * (tip - p3). Only the part across
// the chord enters, so a sample's place along the curve does not pull at the handles.
HandleEquation EquationFor(const FixedVector& sample, const FitMeasures::Measure& measure, const FixedBezier& curve,
                           const FixedVector& tip)
{
    FixedVector along;
    FixedNormalize(measure.to - measure.from, along);
    const FixedVector across{-along.y, along.x};
    const Fract t = measure.parameter;
    const FixedVector onChord = (curve.p3 - curve.p0) * kWeight23.At(t);
    return {MultiplyFract(Dot(across, tip - curve.p0), kWeight1.At(t)),
            MultiplyFract(Dot(across, tip - curve.p3), kWeight2.At(t)), Dot(across, sample - curve.p0 - onChord)};
}

EquationPair NormalEquations(std::span<const HandleEquation> equations)
{
    EquationPair sums;
    const auto add = [](int32_t& sum, Fixed a, Fixed b) { sum = Saturated(int64_t{sum} + MultiplyFixed(a, b)); };
    for (const HandleEquation& equation : equations) {
        add(sums.m[0][0], equation.atStart, equation.atStart);
        add(sums.m[0][1], equation.atStart, equation.atEnd);
        add(sums.m[1][1], equation.atEnd, equation.atEnd);
        add(sums.r[0], equation.atStart, equation.wanted);
        add(sums.r[1], equation.atEnd, equation.wanted);
    }
    sums.m[1][0] = sums.m[0][1];
    return sums;
}

// How far the equations must be scaled down so that their products can be summed up.
int ShiftFor(Fixed chord, int sampleCount)
{
    // 181 squared is 32761, just below the 32768 where a Fixed ends. For three samples the limit
    // is 60.3, so a chord of 100 gets a shift of 1. sampleCount must not be 0.
    constexpr Fixed kRootOfRange = 0xB50000; // 181
    int shift = 0;
    while (chord >> shift > kRootOfRange / sampleCount)
        shift++;
    return shift;
}

// Divides when the quotient lies between -1 and 2.
bool DivideNearUnit(int32_t numerator, int32_t denominator, Fract& quotient)
{
    const int64_t size = Magnitude(denominator);
    // The range is tested by 64-bit products before dividing: 3 by -2 gives part -3 and size 2,
    // which is refused and leaves quotient as it was.
    const int64_t part = denominator < 0 ? -int64_t{numerator} : numerator;
    if (size == 0 || part < -size || part > 2 * size)
        return false;
    quotient = DivideToFract(numerator, denominator);
    return true;
}

} // namespace

EquationPair::Outcome EquationPair::SolveClamped2x2(Fract (&x)[2]) const
{
    EquationPair e = *this;
    // The larger entry of the first column goes on top, which keeps factor between -1 and 1. Rows
    // 1 2 | 2 and 2 1 | 1.75 are swapped and give factor 0.5, pivot 1.5, x[1] = 1.125 / 1.5 = 0.75
    // and x[0] = 1 / 2 = 0.5.
    if (Magnitude(e.m[0][0]) < Magnitude(e.m[1][0])) {
        std::swap(e.m[0], e.m[1]);
        std::swap(e.r[0], e.r[1]);
    }
    if (e.m[0][0] == 0)
        return kNoSolution;
    const Fract factor = DivideToFract(e.m[1][0], e.m[0][0]);
    const int32_t pivot = Saturated(int64_t{e.m[1][1]} - MultiplyFract(e.m[0][1], factor));
    if (!DivideNearUnit(Saturated(int64_t{e.r[1]} - MultiplyFract(e.r[0], factor)), pivot, x[1]))
        return kNoSolution;
    if (!DivideNearUnit(Saturated(int64_t{e.r[0]} - MultiplyFract(e.m[0][1], x[1])), e.m[0][0], x[0]))
        return kNoSolution;
    Outcome outcome = kSolved;
    // Clamping comes last because x[0] is worked out from the unclamped x[1].
    for (Fract& value : x) {
        const Fract clamped = std::clamp(value, 0, kFractOne);
        if (clamped != value)
            outcome = kClamped;
        value = clamped;
    }
    return outcome;
}

FitResult RefineFitByLeastSquares(std::span<const FixedVector> samples, const TangentTriangle& triangle, Fract a,
                                  Fract b, const FitMeasures& measures, Fixed tolerance, BezierFit& fit)
{
    HandleEquation storage[FitMeasures::kMost];
    const std::span<HandleEquation> equations(storage, measures.count);
    // Measure k belongs to sample k + 1, since the walk starts behind the first sample and records
    // in order.
    for (int k = 0; k < measures.count; k++)
        equations[k] = EquationFor(samples[k + 1], measures.measures[k], fit.curve, triangle.tip);

    const bool isExact = samples.size() == 4;
    int shift = 0;
    EquationPair pair;
    if (isExact) {
        for (int k = 0; k < 2; k++) {
            pair.m[k][0] = equations[k].atStart;
            pair.m[k][1] = equations[k].atEnd;
            pair.r[k] = equations[k].wanted;
        }
    } else {
        // Both sides of an equation shrink alike, so the handles stay the same but for rounding.
        shift = ShiftFor(triangle.chord, static_cast<int>(samples.size()) - 2);
        for (HandleEquation& equation : equations)
            equation = {equation.atStart >> shift, equation.atEnd >> shift, equation.wanted >> shift};
        pair = NormalEquations(equations);
    }
    Fract handles[2];
    if (pair.SolveClamped2x2(handles) != EquationPair::kSolved)
        return kFitNoShape;

    const FixedBezier moved{fit.curve.p0, fit.curve.p0 + (triangle.tip - fit.curve.p0) * handles[0],
                            fit.curve.p3 + (triangle.tip - fit.curve.p3) * handles[1], fit.curve.p3};
    // a and b count from the tip, handles from the ends, so an unmoved handle equals 1 - a. With a
    // = 0.45 a handle of 0.6 has moved by 0.05.
    const int64_t change =
        Magnitude(int64_t{handles[0]} + a - kFractOne) + Magnitude(int64_t{handles[1]} + b - kFractOne);
    if (MultiplyFract(triangle.chord, Saturated(change)) >= measures.extentSum / measures.count >> kSmallMovementBits) {
        // The curve is replaced before the check and stays replaced even if the answer is
        // kFitTooFar.
        fit.curve = moved;
        return VerifyBezierFit(samples, fit.curve, tolerance, tolerance / 4, fit.error);
    }

    // So small a movement leaves the samples beside the places where they were measured.
    fit.error = 0;
    if (isExact)
        return kFitAccepted;
    for (const HandleEquation& equation : equations)
        fit.error = std::max(fit.error, equation.ResidualOf(handles));
    // The residuals come from scaled equations, so the tolerance is scaled down too, and the error
    // is brought back to full size afterwards.
    const bool isClose = fit.error <= tolerance >> shift;
    fit.error = Saturated(int64_t{fit.error} << shift);
    if (!isClose)
        return kFitTooFar;
    fit.curve = moved;
    return kFitAccepted;
}
