/*
 * Prepares profiles for sweeping about a vertical axis. SplitAtAxis has AxisCutter follow a
 * contour and divide it wherever it meets the axis, then orients the pieces and turns around those
 * that bound bays. The nesting of the pieces is worked out from their heights on the axis and
 * their reach away from it. Cut points get exactly the axis's x, which the exact comparisons in
 * the sweeping code rely on.
 */
#include "App/Scene/Solids/Revolution/RevolveProfile.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>
#include <memory>

namespace {

constexpr double kSnapDistance = 0.25;
constexpr float kCutMargin = 100.0f / 65536; // of x, and of a segment's parameter
constexpr float kCutterOverhang = 10;

// Follows a contour, and begins a new piece wherever it meets the axis.
class AxisCutter {
public:
    AxisCutter(const Path2D& contour, float axisX, PtrListOfPath2D& pieces)
        : contour(contour),
          top(axisX, contour.GetExactBounds().y1 + kCutterOverhang),
          bottom(axisX, contour.GetExactBounds().y0 - kCutterOverhang),
          pieces(pieces),
          current(std::make_unique<Path2D>(contour.start))
    {
    }

    void Cut()
    {
        for (int32_t i = 0; i < contour.segments.Count(); i++)
            Follow(*contour.segments[i], contour.GetAnchor(i));
        // Without a crossing nothing has been handed over; what was collected is dropped, and
        // SplitAtAxis answers false.
        if (pieces.IsEmpty())
            return;
        // The end of a closed contour goes on into its first piece, unless the axis lies between them.
        if (contour.EndsAtStart() && !startsAtAxis && !current->segments.IsEmpty()) {
            // A loop that starts at S, crosses at A and returns at B has given S to A and A to B,
            // with B to S left over. Joined in front of the first piece, that becomes B to S to A.
            current->AppendPath(pieces[0]);
            pieces[0]->start = current->start;
            pieces[0]->TakeSegments(*current);
        }
        ClosePiece();
    }

private:
    // Ascending.
    std::vector<float> FindCrossings(const Segment2D& segment, const Point2D& start) const
    {
        // A cubic meets a line at three points at most.
        float parameters[3], fractions[3];
        const int count = segment.IsCurve()
                              ? segment.Curve(start).IntersectSegment(top, bottom, parameters, fractions)
                              : segment.Intersect(start, top, LineSegment2D(bottom), parameters[0], fractions[0]);
        std::vector<float> crossings(parameters, parameters + count);
        std::ranges::sort(crossings);
        return crossings;
    }

    void Follow(const Segment2D& segment, const Point2D& start)
    {
        std::unique_ptr<Segment2D> rest(segment.Clone());
        float done = 0;
        bool endsAtAxis = segment.GetEndPoint().x == top.x;
        for (float t : FindCrossings(segment, start)) {
            // A crossing this close to the end would leave a sliver, so the segment stays whole
            // and the piece is closed after it.
            if (1 - t < kCutMargin) {
                endsAtAxis = true;
            } else if (t - done < kCutMargin) {
                // The contour itself begins on the axis, so Cut must not join its tail to its
                // first piece.
                startsAtAxis |= pieces.IsEmpty() && current->segments.IsEmpty();
                ClosePiece();
            } else {
                // `t` belongs to the whole segment, but only the rest is split. With crossings at
                // 0.25 and 0.5, the second cut falls at 0.25 / 0.75, a third of the rest.
                rest = CutOff(*rest, (t - done) / (1 - done));
                done = t;
            }
        }
        Append(std::move(rest));
        if (endsAtAxis)
            ClosePiece();
    }

    // Answers what is left.
    std::unique_ptr<Segment2D> CutOff(const Segment2D& segment, float t)
    {
        Segment2D *first, *second;
        segment.SplitAt(current->GetEndPoint(), t, first, second);
        std::unique_ptr<Segment2D> rest(second);
        // Removes the rounding of the split; the next piece starts at this same point.
        first->GetEndPoint().x = top.x;
        Append(std::unique_ptr<Segment2D>(first));
        ClosePiece();
        return rest;
    }

    void Append(std::unique_ptr<Segment2D> segment)
    {
        // Released only after the list has taken it, so the segment has an owner until then.
        current->AppendSegment(segment.get());
        segment.release();
    }

    void ClosePiece()
    {
        // Two crossings at one place must not yield an empty piece.
        if (current->segments.IsEmpty())
            return;
        const Point2D end = current->GetEndPoint();
        pieces.Append(current.get());
        current.release();
        current = std::make_unique<Path2D>(end);
    }

    const Path2D& contour;
    const Point2D top;
    const Point2D bottom;
    PtrListOfPath2D& pieces;
    std::unique_ptr<Path2D> current;
    bool startsAtAxis = false;
};

float Reach(const Path2D& piece, float axisX)
{
    const Rect2D& bounds = piece.GetExactBounds();
    return std::max(axisX - bounds.x0, bounds.x1 - axisX);
}

// Of two pieces that start and end on the axis and do not cross.
bool Encloses(const Path2D& outer, const Path2D& inner, float axisX)
{
    const auto [outerLow, outerHigh] = std::minmax(outer.start.y, outer.GetEndPoint().y);
    const auto [innerLow, innerHigh] = std::minmax(inner.start.y, inner.GetEndPoint().y);
    // The strict comparison of reach keeps a piece from enclosing itself, so callers need not
    // leave it out.
    return outerLow <= innerLow && innerHigh <= outerHigh && Reach(outer, axisX) > Reach(inner, axisX) &&
           LiesLeftOfAxis(outer.GetExactBounds(), axisX) == LiesLeftOfAxis(inner.GetExactBounds(), axisX);
}

} // namespace

void SnapToAxis(Path2D& contour, float axisX)
{
    for (Point2D* end : {&contour.start, &contour.segments[contour.segments.Count() - 1]->GetEndPoint()})
        if (std::fabs(static_cast<double>(end->x) - axisX) < kSnapDistance)
            end->x = axisX;
    // The ends were written directly, so the contour has to be told that its bounds no longer
    // hold.
    contour.NotifyChanged(kBoundsChanged);
}

bool LiesLeftOfAxis(const Rect2D& bounds, float axisX)
{
    // Compares how far the bounds reach to each side, so a slight overlap does no harm: with the
    // axis at 10, bounds from 2 to 10.001 lie left, as 8 exceeds 0.001.
    return axisX - bounds.x0 > bounds.x1 - axisX;
}

void OrientOutward(Path2D& contour, float axisX)
{
    const bool left = LiesLeftOfAxis(contour.GetExactBounds(), axisX);
    const float rise = contour.GetEndPoint().y - contour.start.y;
    // A clockwise loop rises on its left side, which is the outside only when it lies left of the
    // axis; on the right it is reversed. Holes are treated alike and so keep the opposite sense.
    // Open contours simply have to rise, and if their ends are level, the turning sense decides.
    const bool runsOutward = contour.EndsAtStart() ? left : rise != 0 ? rise > 0 : contour.IsClockwise() == left;
    if (!runsOutward)
        contour.Reverse();
}

bool SplitAtAxis(const Path2D& contour, float axisX, PtrListOfPath2D& pieces)
{
    const Rect2D& bounds = contour.GetExactBounds();
    if (!(bounds.x0 + kCutMargin < axisX && axisX < bounds.x1 - kCutMargin))
        return false;
    AxisCutter(contour, axisX, pieces).Cut();
    for (Path2D* piece : pieces) {
        OrientOutward(*piece, axisX);
        // A bay is an inner wall, so it runs down. Reversing it within the loop is harmless, as
        // nesting depends only on heights and bounds, not on direction.
        if (contour.EndsAtStart() && FindPieceAroundBay(*piece, pieces, axisX))
            piece->Reverse();
    }
    return !pieces.IsEmpty();
}

const Path2D* FindPieceAroundBay(const Path2D& piece, const PtrListOfPath2D& pieces, float axisX)
{
    const Path2D* closest = nullptr;
    bool isBay = false;
    for (const Path2D* other : pieces) {
        if (!Encloses(*other, piece, axisX))
            continue;
        // An odd number of enclosing pieces makes a bay, an even number an area of its own: a
        // piece inside a bay has two around it and is solid again.
        isBay = !isBay;
        if (!closest || Encloses(*closest, *other, axisX))
            closest = other;
    }
    return isBay ? closest : nullptr;
}
