/*
 * Builds the offset of one contour from pieces that arrive in order through EmitOffsetSegment and
 * TurnInPlace. When a piece starts too far from where the last one ended, JoinOffsetEnds first
 * bridges the gap through a JoinWriter. Pieces and joins alike go through Hold, which keeps the
 * newest one back so that CloseContour can still move its end onto the start. CloseContour
 * therefore has to come before EndContour, which releases that piece and clears the state for the
 * next contour.
 */
#include "App/Geometry/Fit/OffsetState.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kStraightSine = 1e-13;
constexpr double kVisibleTurn = 0.1; // sine of a turn that is kept when the piece that made it is left out
constexpr double kTurnAllowance = 1.01;
constexpr double kWideTurnCosine = -0.7;

// A straight curve stays straight, any other keeps its direction at the end.
void MoveEnd(DCubic2D& curve, const DVector2& end)
{
    const auto move = [](double(&c)[4], double to) {
        // The handle moves along with the end: 3 and 5 moved to 5.5 give 3.5 and 5.5. Equal values
        // are set directly so that rounding can't part them. This must precede the next line, as
        // it reads the old end.
        c[2] = c[2] == c[3] ? to : c[2] + (to - c[3]);
        c[3] = to;
    };
    move(curve.x.c, end.x);
    move(curve.y.c, end.y);
}

double HalfAngleCosine(double cosine)
{
    // The root is real only for a cosine of at least -1, which the clamp in JoinOffsetEnds
    // ensures.
    return std::sqrt((1 + cosine) / 2);
}

// A turn around a corner of the input from one offset end to the next.
struct Turn {
    DVector2 from, fromTangent;
    DVector2 to, toTangent;
    DVector2 centre;
    double radius; // negative when the centre lies to the right
    double sine, cosine;
};

// Emits the pieces of one join. The first carries the flags given, later ones their own.
class JoinWriter {
public:
    JoinWriter(const OffsetSink& sink, const OffsetOutput& flags, double tolerance)
        : sink(sink),
          output(flags),
          tolerance(tolerance)
    {
    }

    void AddLine(const DVector2& from, const DVector2& to)
    {
        // A line without length is dropped, and the flags wait for the next piece that is really
        // added.
        if (!(from == to))
            Add(DCubic2D(from, to), true);
    }
    void AddMiter(const Turn& turn, const OffsetJoinSettings& joins);
    void AddArc(const Turn& turn);

private:
    void Add(const DCubic2D& curve, bool nextStartsCorner)
    {
        output.curve = curve;
        sink(output);
        output.startsContour = false;
        output.startsCorner = nextStartsCorner;
    }
    void AddHalves(const Turn& turn, double halfCosine);

    const OffsetSink& sink;
    OffsetOutput output;
    const double tolerance;
};

void JoinWriter::AddMiter(const Turn& turn, const OffsetJoinSettings& joins)
{
    const double cosine = HalfAngleCosine(turn.cosine);
    const double sine = std::sqrt(std::max(0.0, 1 - cosine * cosine));
    // The tip lies tan(half the turn) times the offset from both ends: for a right angle exactly
    // the offset, so a limit of 1 admits it. Multiplying by the cosine keeps a full reversal,
    // where it is 0, away from the division below.
    const bool isWithinLimit = joins.miterLimit * cosine >= sine;
    const double length = std::fabs(turn.radius) * (isWithinLimit ? sine / cosine : joins.miterCutFactor);
    const DVector2 tip = turn.from + turn.fromTangent * length;
    const DVector2 otherTip = isWithinLimit ? tip : turn.to - turn.toTangent * length;
    AddLine(turn.from, tip);
    AddLine(tip, otherTip);
    AddLine(otherTip, turn.to);
}

// One cubic up to a right angle when it is close enough, else two halves.
void JoinWriter::AddArc(const Turn& turn)
{
    // A little below 0, so that a right angle blurred by rounding is still tried as one cubic.
    constexpr double kRightAngle = -1e-15;
    constexpr double kErrorFactor = 4.0 / 27;
    constexpr double kHandleFactor = 4.0 / 3;

    const double halfCosine = HalfAngleCosine(turn.cosine);
    if (turn.cosine >= kRightAngle) {
        const double cosine = HalfAngleCosine(halfCosine); // of a quarter of the turn
        // From sin(a) = 4 sin(a/4) cos(a/4) cos(a/2).
        const double sine = turn.sine / (4 * cosine * halfCosine);
        // For a right angle this is about 0.000545 of the radius. At radius 100 and a tolerance of
        // 0.05 that is 0.0545, too much; each half then has about 0.00085. As halving shrinks the
        // error some 64 times, the recursion soon ends, provided the tolerance is above 0.
        const double error = std::fabs(std::pow(sine, 6) * turn.radius / (cosine * cosine) * kErrorFactor);
        if (error < tolerance) {
            const double handle = std::fabs(turn.radius / cosine * sine * kHandleFactor);
            Add({turn.from, turn.from + turn.fromTangent * handle, turn.to - turn.toTangent * handle, turn.to}, false);
            return;
        }
    }
    AddHalves(turn, halfCosine);
}

void JoinWriter::AddHalves(const Turn& turn, double halfCosine)
{
    DVector2 tangent = turn.fromTangent + turn.toTangent;
    // From (1, 0) to (-1, 0) the sum vanishes, but the difference (2, 0) turned a quarter to the
    // left gives (0, 2), the direction halfway round a left turn.
    if (turn.cosine < kWideTurnCosine) { // the sum is short there; the difference stands across it
        const DVector2 across = turn.fromTangent - turn.toTangent;
        tangent = turn.radius > 0 ? DVector2(-across.y, across.x) : DVector2(across.y, -across.x);
    }
    tangent = tangent * (1 / tangent.Length());
    const DVector2 middle = turn.centre + turn.radius * DVector2(tangent.y, -tangent.x);

    Turn half = turn;
    half.cosine = halfCosine;
    // The quotient would divide by 0 for a full reversal, while the root loses digits for small
    // turns. The root drops the sign, which AddArc doesn't need.
    half.sine = turn.cosine <= 0 ? std::sqrt(1 - halfCosine * halfCosine) : turn.sine / (2 * halfCosine);
    half.to = middle;
    half.toTangent = tangent;
    AddArc(half);
    half.from = middle;
    half.fromTangent = tangent;
    half.to = turn.to;
    half.toTangent = turn.toTangent;
    AddArc(half);
}

} // namespace

void OffsetState::CloseContour()
{
    if (!HasStarted())
        return;
    // A join ends on the start by itself; a gap within the tolerance is closed by shifting the end
    // of the held piece.
    if (IsFarFromLast(first->point))
        JoinOffsetEnds(*last, *first);
    else
        MoveEnd(held->curve, first->point);
    turnIsPending = false;
}

void OffsetState::EndContour()
{
    if (held)
        sink(*held);
    held.reset();
    first.reset();
    last.reset();
    turnIsPending = false;
}

void OffsetState::Hold(const OffsetOutput& piece)
{
    if (held)
        sink(*held);
    held = piece;
}

void OffsetState::EmitOffsetSegment(const DCubic2D& curve, const DVector2& startTangent, const DVector2& endTangent,
                                    bool isReversed)
{
    const OffsetEnd start = OffsetEnd::FromInput(curve.GetPoint(0), startTangent, isReversed);
    const OffsetEnd end = OffsetEnd::FromInput(curve.GetPoint(3), endTangent, isReversed);
    if (HasStarted() && IsFarFromLast(start.point))
        JoinTo(start);

    if (curve.IsSmallerThan(SmallestPiece())) {
        if (!last)
            return;
        // Measured from the last end kept, which stays put while pieces are left out, so that
        // their lengths add up. With a tolerance of 0.1, pieces of 0.04 in a row are left out at
        // 0.04 and 0.08, and the third, at 0.12, is emitted.
        const double gap = DVector2Distance(last->point, end.point);
        if (gap <= SmallestPiece()) {
            NoteTurn(end, gap);
            return;
        }
    }

    const bool startsCorner = turnIsPending || (HasStarted() && isReversed != last->isReversed);
    Hold({curve, !HasStarted(), startsCorner, isReversed});
    turnIsPending = false;
    last = end;
    // Set only after Hold, since an empty first is what marks the piece as the start of the
    // contour.
    if (!HasStarted())
        first = start;
}

void OffsetState::TurnInPlace(const DVector2& from, const DVector2& to, const DVector2& startTangent,
                              const DVector2& endTangent, bool isReversed)
{
    const OffsetEnd start = OffsetEnd::FromInput(from, startTangent, isReversed);
    const OffsetEnd end = OffsetEnd::FromInput(to, endTangent, isReversed);
    if (!HasStarted())
        last = start;
    else if (IsFarFromLast(from))
        JoinTo(start);

    if (DVector2Distance(last->point, to) <= SmallestPiece()) {
        NoteTurn(end, 0);
        return;
    }
    JoinTo(end);
    if (!HasStarted())
        first = start;
}

// A turn shows in the end when it is sharp or moves the offset curve.
void OffsetState::NoteTurn(const OffsetEnd& end, double gap)
{
    const double sine = std::fabs(DVector2Cross(last->tangent, end.tangent));
    // The second test estimates how far the turn shifts the offset curve. At distance 10 a sine of
    // 0.02 gives 0.202; with a gap of 0.05 that reaches a tolerance of 0.25, with 0.03 it doesn't.
    if (sine > kVisibleTurn || tolerance <= std::fabs(distance) * sine * kTurnAllowance + gap)
        turnIsPending = true;
    // Without a pending turn the old tangent stays, so that several slight turns add up until they
    // show.
    if (turnIsPending) {
        last->tangent = end.tangent;
        last->isReversed = end.isReversed;
    }
}

// --- Joins

// Goes on from the join: its direction counts from there.
void OffsetState::JoinTo(const OffsetEnd& next)
{
    const bool isReversed = JoinOffsetEnds(*last, next);
    turnIsPending = false;
    // The tangent is flipped where the join runs the other way than the next piece, which leaves
    // InputTangent() unchanged. A next piece that runs against the join is then marked as a
    // corner.
    last = {next.point, next.isReversed == isReversed ? next.tangent : -next.tangent, isReversed};
}

// Answers whether the join runs backwards: on the inner side of the corner.
bool OffsetState::JoinOffsetEnds(const OffsetEnd& from, const OffsetEnd& to)
{
    const DVector2 fromTangent = from.InputTangent();
    const DVector2 toTangent = to.InputTangent();
    const double cosine = std::clamp(DVector2Dot(fromTangent, toTangent), -1.0, 1.0);
    double sine = DVector2Cross(fromTangent, toTangent);
    // Keeps rounding from making a straight passage look like an inner corner.
    if (std::fabs(sine) < kStraightSine)
        sine = 0;
    const auto cornerAt = [this](const DVector2& point, const DVector2& tangent) {
        return point - distance * DVector2(tangent.y, -tangent.x);
    };
    // Stepping back from each end by the offset finds the corner of the input twice; the mean
    // evens out small differences.
    const DVector2 centre = (cornerAt(from.point, fromTangent) + cornerAt(to.point, toTangent)) * 0.5;

    // With distance 5, a left turn of sine 1 gives 5, the outer side, and a right turn gives -5,
    // the inner one. Multiplying by side then gives the radius the sign of the sine and turns the
    // tangents to the way the join runs.
    const bool isReversed = distance * sine < 0;
    const double side = isReversed ? -1 : 1;
    const Turn turn{from.point, fromTangent * side, to.point, toTangent * side, centre, distance * side, sine, cosine};
    const OffsetOutput flags{{}, !HasStarted(), turnIsPending || from.isReversed != isReversed, isReversed};
    JoinWriter writer(hold, flags, tolerance);
    if (isReversed && joins.passInnerCorners) {
        writer.AddLine(from.point, centre);
        writer.AddLine(centre, to.point);
    } else if (joins.style == OffsetJoin::kRound) {
        writer.AddArc(turn);
    } else if (joins.style == OffsetJoin::kMiter && !isReversed) {
        writer.AddMiter(turn, joins);
    } else {
        writer.AddLine(from.point, to.point);
    }
    return isReversed;
}
