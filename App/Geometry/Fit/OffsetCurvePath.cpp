/*
 * Replaces the curves delivered by a source with cubics that run parallel to them at a signed
 * distance, and passes these to an outline that feeds the sink. A segment goes through three
 * cutting stages, at inflections, at cusps of the offset and at large turns, and each stage relies
 * on what the one before has established. The resulting pieces are skipped, drawn straight, fitted
 * by a cubic or halved and tried again, in order along the curve. The outline and the end of the
 * last drawn piece carry over from one segment to the next until the contour ends.
 */
#include "App/Geometry/Fit/OffsetCurvePath.h"

#include "App/Geometry/Fit/FitShapeTable.h"
#include "App/Geometry/Fit/OffsetState.h"
#include "App/Geometry/Fit/VerifyOffsetPiece.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double kToleranceOfDistance = 0.1;
constexpr double kNegligibleOfTolerance = 0.01;
// Takes over once the tolerance exceeds 0.001: at a tolerance of 0.1 a hundredth would be 0.001,
// but 1e-5 is used.
constexpr double kMostNegligible = 1e-5;
constexpr double kInflectionTolerance = 1e-8;
constexpr double kStraightSine = 0.017; // about a degree
constexpr double kShortestPart = 1e-5;  // of a segment; what does not fit here never will, for want of precision

// Whether rounding leaves the tolerance visible in a number of that size.
bool IsExact(double value, double tolerance)
{
    constexpr double kRounding = 1e-14;
    // With a tolerance of 0.1, a value of 1e12 passes (0.01) and one of 1e14 does not (1). NaN and
    // infinity fail the comparison too.
    return std::fabs(value) * kRounding < tolerance;
}

bool IsExact(const DCubic2D& curve, double tolerance)
{
    const auto isExact = [tolerance](double value) { return IsExact(value, tolerance); };
    return std::ranges::all_of(curve.x.c, isExact) && std::ranges::all_of(curve.y.c, isExact);
}

// Where the lines along the tangents at both ends meet, and the legs from there to the ends.
struct OffsetTriangle {
    OffsetTriangle(const DVector2& start, const DVector2& startTangent, const DVector2& end, const DVector2& endTangent)
    {
        // Crossing with the end tangent removes the unknown distance along that tangent. From (0,
        // 0) heading (1, 0) to (2, 1) heading (0, 1), `along` is 2 and the tip (2, 0). Parallel
        // tangents divide by zero; the legs are then not finite, and FitByShapeTable turns them
        // down.
        const double along = DVector2Cross(end - start, endTangent) / DVector2Cross(startTangent, endTangent);
        tip = start + startTangent * along;
        legs[0] = start - tip;
        legs[1] = end - tip;
    }

    double Area() const { return DVector2Cross(legs[0], legs[1]); } // twice that

    DVector2 tip;
    DVector2 legs[2];
};

// What is known about a piece while its offset is sought.
struct PieceToFit {
    PieceToFit(const OffsetPiece& piece, double distance)
        : piece(piece),
          start(piece.PointAt(piece.t0)),
          end(piece.PointAt(piece.t1)),
          startTangent(piece.TangentAt(piece.t0)),
          endTangent(piece.TangentAt(piece.t1)),
          offsetStart(start + distance * DVector2(startTangent.y, -startTangent.x)),
          offsetEnd(end + distance * DVector2(endTangent.y, -endTangent.x))
    {
    }

    const OffsetPiece piece;
    // The order of these members matters: the offset ends are initialised from the points and
    // tangents declared before them. For a tangent (1, 0) and a distance of 2, the offset lies at
    // (0, -2) from the curve.
    const DVector2 start, end;
    const DVector2 startTangent, endTangent;
    const DVector2 offsetStart, offsetEnd;
};

// One call of OffsetCurvePath. Each segment is cut where its offset changes character, and every piece is
// fitted by one curve or halved until it can be.
class OffsetRun {
public:
    OffsetRun(const OffsetSink& sink, double distance, double tolerance, const OffsetJoinSettings& joins)
        : distance(distance),
          tolerance(tolerance),
          negligible(std::min(kNegligibleOfTolerance * tolerance, kMostNegligible)),
          joinTinyPieces(joins.joinTinyPieces),
          outline(sink, joins, distance, tolerance, negligible)
    {
    }

    void Add(const OffsetInput& input);
    void EndContour();

private:
    template<class Next>
    void CutAt(const OffsetPiece& piece, const ParameterList& cuts, Next next);

    void SplitAtInflections(const OffsetPiece& piece);
    void SplitAtOffsetCusps(const OffsetPiece& piece);
    void SplitAtQuarterTurns(const OffsetPiece& piece);

    void FitWhole(const OffsetPiece& piece);
    void FitOffsetPiece(OffsetPiece piece, bool isReversed);
    bool SkipTinyPiece(const PieceToFit& fit, bool isReversed);
    bool EmitStraight(const PieceToFit& fit, bool isReversed);
    bool EmitFitted(const PieceToFit& fit, bool isReversed);
    std::optional<DCubic2D> FitByShapeTable(const PieceToFit& fit, bool isReversed) const;
    std::optional<DCubic2D> FitByHandles(const PieceToFit& fit, bool isReversed) const;

    const double distance;
    const double tolerance;
    const double negligible;
    const bool joinTinyPieces;
    // Must stay below `negligible`, which its initialiser reads.
    OffsetState outline;
    // Skipped pieces do not move it, so their lengths add up against the tolerance instead of
    // being forgotten one by one.
    std::optional<DVector2> lastPieceEnd; // on the input
};

void OffsetRun::Add(const OffsetInput& input)
{
    if (input.startsContour)
        EndContour();
    if (input.closesContour)
        outline.CloseContour();
    // The curve of a closing input is not offset. Curves too small to matter, or too large for the
    // tolerance to survive rounding, are dropped here before any root finding.
    if (input.closesContour || input.curve.IsSmallerThan(negligible) || !IsExact(input.curve, tolerance))
        return;
    const OffsetSegment segment(input.curve);
    SplitAtInflections({segment});
}

void OffsetRun::EndContour()
{
    outline.EndContour();
    // The next contour has to measure from its own first piece, not from where this one stopped.
    lastPieceEnd.reset();
}

// --- Cutting

template<class Next>
void OffsetRun::CutAt(const OffsetPiece& piece, const ParameterList& cuts, Next next)
{
    double from = piece.t0;
    const auto handOn = [&](double to) {
        const OffsetPiece part{piece.segment, from, to};
        if (to > from && !part.IsSmallerThan(negligible))
            (this->*next)(part);
        // Moves on even if the part was dropped, so a dropped part is left out and not merged into
        // its neighbour. The cuts must therefore ascend; repeated ones only give empty parts,
        // which are passed over.
        from = to;
    };
    for (const double t : cuts)
        handOn(t);
    handOn(piece.t1);
}

void OffsetRun::SplitAtInflections(const OffsetPiece& piece)
{
    // Afterwards the curvature keeps one sign within a piece, which lets the next stage judge that
    // sign from the middle alone.
    CutAt(piece, PolyRealRoots(piece.segment.CurvatureNumerator(), piece.t0, piece.t1, kInflectionTolerance, true),
          &OffsetRun::SplitAtOffsetCusps);
}

// The offset turns back where the curve's centre of curvature lies on it.
void OffsetRun::SplitAtOffsetCusps(const OffsetPiece& piece)
{
    constexpr double kValueTolerance = 0.001;
    constexpr double kWidthTolerance = 1e-10;

    const OffsetSegment& segment = piece.segment;
    ParameterList cusps;
    // A cusp needs 1 + distance * curvature = 0, so only a piece whose curvature has the opposite
    // sign to the distance can have one.
    if (segment.CurvatureNumerator().At(piece.Middle()) * -distance > 0) {
        const double sharpness = 1 / std::fabs(distance);
        // On these pieces this is the sign of the curvature, so `slope` is the derivative of its
        // absolute value, as `excess` requires.
        const double side = distance > 0 ? -1 : 1;
        const auto excess = [&](double t) { return std::fabs(segment.CurvatureAt(t)) - sharpness; };
        const auto slope = [&](double t) { return side * segment.CurvatureSlopeAt(t); };
        double a = piece.t0;
        const auto search = [&](double b) {
            // Between neighbouring extrema the curvature is monotonic, so a change of sign
            // encloses exactly one cusp and no change means there is none.
            if ((excess(a) > 0) != (excess(b) > 0))
                cusps.Add(NewtonBisectRoot(excess, slope, a, b,
                                           sharpness * tolerance / std::fabs(distance) * kValueTolerance,
                                           kWidthTolerance));
            a = b;
        };
        for (const double t : segment.CurvatureExtrema())
            if (t > piece.t0 && t < piece.t1)
                search(t);
        search(piece.t1);
    }
    CutAt(piece, cusps, &OffsetRun::SplitAtQuarterTurns);
}

// Cuts a piece that turns by more than a right angle into equal turns. As it may turn either way, the
// directions on both sides between its end tangents are tried.
void OffsetRun::SplitAtQuarterTurns(const OffsetPiece& piece)
{
    constexpr double kQuarterTurn = std::numbers::pi / 2;
    constexpr double kSameWay = -1e-12;

    const DVector2 startTangent = piece.TangentAt(piece.t0);
    const DVector2 endTangent = piece.TangentAt(piece.t1);
    const auto [low, high] =
        std::minmax({std::atan2(startTangent.y, startTangent.x), std::atan2(endTangent.y, endTangent.x)});
    ParameterList cuts;
    const auto cutBetween = [&](double angle, double turn) {
        // For end tangents at 0 and 135 degrees, the first sweep has two parts and tries 67.5; the
        // second covers the remaining 225 degrees in three parts and tries 210 and 285.
        const int parts = static_cast<int>(std::ceil(turn / kQuarterTurn));
        for (int k = 1; k < parts; k++) {
            const double direction = angle + k * turn / parts;
            const DVector2 wanted(std::cos(direction), std::sin(direction));
            for (const double t : piece.segment.ParallelTangents(wanted, piece.t0, piece.t1, true))
                if (DVector2Dot(piece.TangentAt(t), wanted) >= kSameWay)
                    cuts.Add(t);
        }
    };
    cutBetween(low, high - low);
    cutBetween(high, 4 * kQuarterTurn - (high - low));
    // The two sweeps add their parameters by direction, not by position on the curve, while CutAt
    // needs them ascending.
    cuts.Sort();
    CutAt(piece, cuts, &OffsetRun::FitWhole);
}

// --- Fitting

void OffsetRun::FitWhole(const OffsetPiece& piece)
{
    // Behind the centre of curvature the offset runs backwards.
    const bool isReversed = 1 + distance * piece.segment.CurvatureAt(piece.Middle()) < 0;
    // The middle can speak for the whole piece because the cusps, where this sign changes, are
    // already cuts. Halves made later inherit the answer.
    FitOffsetPiece(piece, isReversed);
}

void OffsetRun::FitOffsetPiece(OffsetPiece piece, bool isReversed)
{
    for (;;) {
        const PieceToFit fit(piece, distance);
        if (SkipTinyPiece(fit, isReversed))
            return;
        if (EmitStraight(fit, isReversed) || EmitFitted(fit, isReversed)) {
            lastPieceEnd = fit.end;
            return;
        }
        const double middle = piece.Middle();
        // The first half is finished completely before the loop takes up the second, so the
        // outline receives the pieces in the order of the curve. Halving ends at the latest when
        // EmitStraight accepts a part for its short parameter range: from a range of 1, that takes
        // 17 halvings.
        FitOffsetPiece({piece.segment, piece.t0, middle}, isReversed);
        piece.t0 = middle;
    }
}

bool OffsetRun::SkipTinyPiece(const PieceToFit& fit, bool isReversed)
{
    if (!lastPieceEnd)
        lastPieceEnd = fit.start;
    // With a tolerance of 0.1 and pieces advancing 0.04 each along a line, the first two are
    // skipped; the third ends 0.12 from the last drawn end and is drawn.
    if (!fit.piece.IsSmallerThan(tolerance) || DVector2Distance(*lastPieceEnd, fit.end) > tolerance)
        return false;
    if (joinTinyPieces)
        outline.TurnInPlace(fit.offsetStart, fit.offsetEnd, fit.startTangent, fit.endTangent, isReversed);
    return true;
}

bool OffsetRun::EmitStraight(const PieceToFit& fit, bool isReversed)
{
    const double sine = std::fabs(DVector2Cross(fit.endTangent, fit.startTangent));
    const double length = DVector2Distance(fit.start, fit.end);
    // A shallow arc rises above its chord by about length * angle / 8, so a quarter leaves a
    // factor of two. With a tolerance of 0.1 and a sine of 0.01, a length of 10 gives 0.025 and
    // passes, while 100 gives 0.25 and does not.
    const bool isStraight = sine < kStraightSine && length * sine * 0.25 < tolerance;
    // A part this short is drawn as a line whatever its error, since otherwise the halving might
    // not end.
    if (!isStraight && fit.piece.t1 - fit.piece.t0 > kShortestPart)
        return false;
    outline.EmitOffsetSegment({fit.offsetStart, fit.offsetEnd}, fit.startTangent, fit.endTangent, isReversed);
    return true;
}

bool OffsetRun::EmitFitted(const PieceToFit& fit, bool isReversed)
{
    std::optional<DCubic2D> curve = FitByShapeTable(fit, isReversed);
    if (!curve)
        curve = FitByHandles(fit, isReversed);
    if (!curve)
        return false;
    // The table compares extents in three directions only, so a small miss there does not bound
    // the error along the curve. A failure here leads to halving, not to a try with the other
    // method.
    if (!VerifyOffsetPiece(fit.piece, {OffsetSegment(*curve)}, distance, tolerance))
        return false;
    outline.EmitOffsetSegment(*curve, fit.startTangent, fit.endTangent, isReversed);
    return true;
}

// Measures the exact offset where it is parallel to the directions of the table, which are its extremes.
std::optional<DCubic2D> OffsetRun::FitByShapeTable(const PieceToFit& fit, bool isReversed) const
{
    const OffsetTriangle triangle(fit.offsetStart, fit.startTangent, fit.offsetEnd, fit.endTangent);
    // Holds for turns of up to a right angle, which the quarter-turn cuts aim at. Written as a
    // negation so that NaN from parallel tangents is refused as well.
    if (!(DVector2Dot(triangle.legs[0], triangle.legs[1]) <= 0))
        return std::nullopt;

    // Normally the legs make `direction` point against the curve's tangent, and the shift to the
    // offset counts as +distance. On a reversed piece the tip lies on the other side of the ends,
    // `direction` follows the tangent, and the sign flips.
    const double side = isReversed ? -distance : distance;
    Fract ratios[3];
    Fixed normalisers[3];
    for (int k = 0; k < 3; k++) {
        const FixedVector& weights = FitShapeTable().directions[k];
        const DVector2 direction =
            triangle.legs[0] * FractToDouble(weights.x) - triangle.legs[1] * FractToDouble(weights.y);
        const OffsetPiece& piece = fit.piece;
        // An offset has the same tangent directions as its curve, so the input can be searched and
        // the shift added afterwards.
        const ParameterList extremes = piece.segment.ParallelTangents(direction, piece.t0, piece.t1, false);
        if (extremes.Count() == 0)
            return std::nullopt;
        // Of the first two hits, takes the one farther from its end of the piece: for 0.1 and 0.6
        // on 0 to 1, the gaps are 0.1 and 0.4, so the second.
        const bool lastIsFarther = extremes.Count() > 1 && extremes[0] - piece.t0 < piece.t1 - extremes[1];
        const DVector2 extreme = piece.PointAt(extremes[lastIsFarther ? 1 : 0]);
        // For a point tip + u legs[0] + v legs[1] this gives weights.y * u + weights.x * v, which
        // for the first direction is (2 u + v) / sqrt 5, the r1 of the table. The sign of the area
        // cancels out.
        const double ratio =
            (DVector2Cross(direction, extreme - triangle.tip) + side * direction.Length()) / triangle.Area();
        if (!(ratio >= 0 && ratio <= 1))
            return std::nullopt;
        ratios[k] = FractFromDouble(ratio);
        // The distance across `direction` that a ratio of 1 stands for; it turns the table's miss
        // into a length comparable with the tolerance.
        normalisers[k] = FixedFromDouble(std::fabs(triangle.Area() / direction.Length()));
    }

    // A quarter of the tolerance ends the search early; a final miss between that and the full
    // tolerance is still accepted and left to the verification.
    const ShapeMatch match = LookUpShapeTableByRatios(ratios, normalisers, FixedFromDouble(tolerance * 0.25));
    if (FixedToDouble(match.miss) >= tolerance)
        return std::nullopt;
    // Both control points lie on the end tangents' lines, at the tip for 0 and at the curve's end
    // for 1, so the end directions are kept.
    return DCubic2D(fit.offsetStart, triangle.tip + triangle.legs[0] * FractToDouble(match.a),
                    triangle.tip + triangle.legs[1] * FractToDouble(match.b), fit.offsetEnd);
}

std::optional<DCubic2D> OffsetRun::FitByHandles(const PieceToFit& fit, bool isReversed) const
{
    const double length = DVector2Distance(fit.offsetStart, fit.offsetEnd);
    // Covers short pieces the table refuses, such as those with parallel end tangents. The handles
    // stay shorter than the tolerance: at 0.1, a chord of 0.24 gets handles of 0.08.
    if (length >= 3 * tolerance)
        return std::nullopt;
    // A reversed offset travels against the input's tangents, so its handles do too.
    const double handle = (isReversed ? -length : length) / 3;
    return DCubic2D(fit.offsetStart, fit.offsetStart + fit.startTangent * handle,
                    fit.offsetEnd - fit.endTangent * handle, fit.offsetEnd);
}

} // namespace

void OffsetCurvePath(const OffsetSource& source, const OffsetSink& sink, double distance, double tolerance,
                     const OffsetJoinSettings& joins)
{
    // At a distance of 2, a tolerance of 0.5 is reduced to 0.2. A distance of zero makes it zero,
    // and the function returns without output; past the check below, dividing by the distance is
    // possible.
    const double usedTolerance = std::min(tolerance, kToleranceOfDistance * std::fabs(distance));
    if (!(usedTolerance > 0) || !IsExact(distance, usedTolerance)) // nothing would ever fit
        return;
    OffsetRun run(sink, distance, usedTolerance, joins);
    // Resetting the input keeps flags such as `closesContour` from carrying over into the next
    // call of the source.
    for (OffsetInput input; source(input); input = {})
        run.Add(input);
    // The last contour has no following start that would end it.
    run.EndContour();
}
