/*
 * Fits one curve to a run and, where that fails, proposes where to cut it and which direction both
 * parts get there. The fitting itself is left to FitBezierCore. After a refusal an S-shaped run is
 * cut at its inflection if that is clear, and other runs at the sample farthest from the chord. If
 * there is none, a straight line is tried last, so a refusal can still end as accepted.
 */
#include "App/Geometry/Fit/BezierFit.h"

#include "App/Geometry/Curves/ExtremeAlongDirection.h"
#include "App/Geometry/Fit/FitBezierCore.h"
#include "App/Geometry/Fit/VerifyBezierFit.h"
#include "App/Geometry/FixedVectorMath.h"

namespace {

// How much a deviation must be of the way to the sample: a 512th.
bool IsVisible(Fixed deviation, const FixedVector& way)
{
    constexpr int kVisibleBits = 9;
    // A sample 5.12 away must lie at least 0.01 off the tangent.
    return Magnitude(deviation) >= FixedVectorLength(way.x, way.y) >> kVisibleBits;
}

bool LeavesStartTangent(std::span<const FixedVector> samples, const FixedVector& tangent, Fixed& deviation)
{
    for (const FixedVector& sample : samples.subspan(1)) {
        const FixedVector way = sample - samples.front();
        // Overwritten for each sample, so on success it belongs to the first visible one, and its
        // sign tells the side.
        deviation = Cross(tangent, way);
        if (IsVisible(deviation, way))
            return true;
    }
    return false;
}

bool LeavesEndTangent(std::span<const FixedVector> samples, const FixedVector& tangent, Fixed& deviation)
{
    for (int i = static_cast<int>(samples.size()) - 2; i >= 0; i--) {
        const FixedVector way = samples.back() - samples[i];
        // The operands are swapped against those at the start, so a run that bends one way has the
        // same sign at both ends.
        deviation = Cross(way, tangent);
        if (IsVisible(deviation, way))
            return true;
    }
    return false;
}

Fixed CurvatureAt(std::span<const FixedVector> samples, int index)
{
    // Needs a neighbour on both sides. The result is the sine of the turn times the length of the
    // next step.
    FixedVector before;
    FixedNormalize(samples[index] - samples[index - 1], before);
    return Cross(before, samples[index + 1] - samples[index]);
}

// Cuts an S-shaped run where it changes sides. False when it has no clear sides.
bool SplitAtInflection(std::span<const FixedVector> samples, const FixedVector& startTangent,
                       const FixedVector& endTangent, BezierFit& fit)
{
    Fixed atLower = 0;
    Fixed atUpper = 0;
    if (!LeavesStartTangent(samples, startTangent, atLower) || !LeavesEndTangent(samples, endTangent, atUpper))
        return false;
    const bool bendsLeftFirst = atLower > 0;
    if (bendsLeftFirst == (atUpper > 0))
        return false;

    const int last = static_cast<int>(samples.size()) - 1;
    int lower = 0;
    int upper = last;
    // Bisection keeps lower on the part that bends like the start and upper on the part that does
    // not, until they are neighbours. middle stays strictly between them, so CurvatureAt has both
    // neighbours.
    for (int middle = upper / 2; middle != lower; middle = (lower + upper) / 2) {
        const Fixed curvature = CurvatureAt(samples, middle);
        if (bendsLeftFirst ? curvature <= 0 : curvature >= -1) {
            upper = middle;
            atUpper = curvature;
        } else {
            lower = middle;
            atLower = curvature;
        }
    }
    // The flatter of the two is nearer to the inflection. The clamp keeps both parts from being
    // empty and needs three samples or more.
    fit.splitIndex = std::clamp(Magnitude(atLower) < Magnitude(atUpper) ? lower : upper, 1, last - 1);
    fit.splitTangent = samples[upper] - samples[lower];
    return true;
}

// Cuts the run at the sample farthest from its chord, unless a place is already proposed. False when no sample
// lies off the chord.
bool SplitFarthest(std::span<const FixedVector> samples, BezierFit& fit)
{
    const int last = static_cast<int>(samples.size()) - 1;
    const auto isInside = [last](int index) { return index > 0 && index < last; };
    FixedVector chord;
    FixedNormalize(fit.splitTangent, chord);
    // The second pass looks on the other side of the chord. It turns splitTangent along with
    // chord, so the comparison with the secant below can restore the direction of travel for both.
    for (int side = 0; side < 2 && !isInside(fit.splitIndex); side++) {
        if (side == 1) {
            chord = -chord;
            fit.splitTangent = -fit.splitTangent;
        }
        fit.splitIndex = ExtremeAlongDirection(chord, samples).index;
    }
    if (!isInside(fit.splitIndex))
        return false;
    const FixedVector secant = samples[fit.splitIndex + 1] - samples[fit.splitIndex - 1];
    if (fit.splitTangent == FixedVector()) // the run ends where it starts
        fit.splitTangent = secant;
    else if (Dot(secant, chord) < 0)
        fit.splitTangent = -fit.splitTangent;
    return true;
}

// A run without a farthest sample is straight, or too uneven to find one: that is cut in the middle.
bool AcceptStraight(std::span<const FixedVector> samples, Fixed tolerance, BezierFit& fit)
{
    // With the handles on the ends the curve is the straight chord.
    fit.curve.p1 = fit.curve.p0;
    fit.curve.p2 = fit.curve.p3;
    if (VerifyBezierFit(samples, fit.curve, tolerance, tolerance / 4, fit.error) == kFitAccepted) {
        fit.error = 0;
        return true;
    }
    // Runs of one or two samples were accepted earlier, so there are at least three here and both
    // neighbours of the middle exist.
    fit.splitIndex = static_cast<int>(samples.size()) / 2;
    fit.splitTangent = samples[fit.splitIndex + 1] - samples[fit.splitIndex - 1];
    return false;
}

} // namespace

FitResult FitBezierToRun(std::span<const FixedVector> samples, const FixedVector& startTangent,
                         const FixedVector& endTangent, Fixed tolerance, BezierFit& fit)
{
    FixedVector start;
    FixedVector end;
    FixedNormalize(startTangent, start);
    FixedNormalize(endTangent, end);
    // The core wants both tangents to point into the run, so the one at the end is reversed.
    const FitResult result = FitBezierCore(samples, start, -end, tolerance, fit);
    if (result == kFitAccepted || samples.empty())
        return result;

    if (result == kFitSShaped && SplitAtInflection(samples, start, end, fit))
        return result;
    // The core sets both ends before it refuses a run that has samples, so the chord is known even
    // when no curve was found.
    fit.splitTangent = fit.curve.p3 - fit.curve.p0;
    if (SplitFarthest(samples, fit))
        return result;
    return AcceptStraight(samples, tolerance, fit) ? kFitAccepted : result;
}
