/*
 * Finds where the end tangents of a run meet, or tells why that place is of no use. Cross products
 * with half the chord give the sides first, then the tip is found as an offset from the middle of
 * the chord. The triangle is complete only for kTriangle; other cases may leave it partly filled.
 */
#include "App/Geometry/Curves/TangentTriangle.h"

#include "App/Geometry/Fit/BezierFit.h"
#include "App/Geometry/FixedVectorMath.h"

#include <utility>

namespace {

constexpr Fixed kShortestChord = 512;   // 1/128
constexpr Fract kParallelSine = 32769;  // about 3e-5
constexpr int kFlattestHeightBits = 21; // of Fract over Fixed: 1/128

bool IsInRange(const FixedVector& p)
{
    return Magnitude(p.x) < kFitRange && Magnitude(p.y) < kFitRange;
}

} // namespace

TangentCase IntersectTangentLines(const FixedVector& p0, const FixedVector& t0, const FixedVector& p3,
                                  const FixedVector& t1, TangentTriangle& triangle)
{
    const FixedVector middle = Halfway(p0, p3);
    if (!IsInRange(middle))
        return TangentCase::kOutOfRange;
    // The whole chord could overflow for ends near opposite limits of the range; half of it fits.
    const FixedVector half = middle - p0;
    int32_t side0 = Cross(half, t0);
    int32_t side1 = Cross(t1, half);
    if ((side0 > 0 && side1 > 0) || (side0 < 0 && side1 < 0))
        return TangentCase::kSShaped;

    FixedVector along;
    triangle.chord = Saturated(int64_t{2} * FixedNormalize(half, along));
    const bool turnsAway = Dot(t0, along) < 0 && Dot(along, t1) > 0;
    if (triangle.chord < kShortestChord)
        return turnsAway ? TangentCase::kTurnsAway : TangentCase::kFlat;

    int32_t sine = Cross(t0, t1);
    triangle.turnsLeft = sine < 0;
    if (triangle.turnsLeft) {
        sine = -sine;
        side0 = -side0;
        side1 = -side1;
    }
    sine = std::min(sine, kFractOne - 1);

    // The tip lies at middle + toTip / sine.
    const FixedVector toTip = t1 * side0 - t0 * side1;
    const Fixed height = Saturated(Magnitude(Cross(along, toTip)));
    if (sine < kParallelSine || sine >> 14 >= int64_t{height} << (kFlattestHeightBits - 14))
        return TangentCase::kFlat;
    if (turnsAway)
        return TangentCase::kTurnsAway;
    // From a ratio of 1 on, the tip would lie 16384 or more from the middle.
    if (sine <= Magnitude(toTip.x) || sine <= Magnitude(toTip.y))
        return TangentCase::kOutOfRange;
    // For a chord from (0, 0) to (6, 0) with tangents (0.6, 0.8) and (-0.6, 0.8), toTip is (0,
    // 3.84) and sine 0.96, so the tip is (3, 4).
    triangle.tip = middle + FixedVector{DivideToFract(toTip.x, sine), DivideToFract(toTip.y, sine)};
    triangle.height = DivideToFract(height, sine);
    return IsInRange(triangle.tip) ? TangentCase::kTriangle : TangentCase::kOutOfRange;
}
