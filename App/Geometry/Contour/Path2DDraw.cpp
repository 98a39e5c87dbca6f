/*
 * Draws a contour, its selection marks and the picture of a drag, and moves its points for good.
 * Feedback and the actual change share DragSelectedPoints, which works out the new shape of each
 * segment and hands it to a callback that either draws it or stores it, so both follow the same
 * rules. Drawing polls the busy ticker first and stops there when time is up. Moving either shifts
 * the cached bounds along or clears their flags.
 */
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/BusyTicker.h"

namespace {

constexpr int kDrawDragged = 8;

// --- What follows a drag

// Whether the segment itself was grabbed, rather than an anchor of it.
bool IsPicked(const Path2D& contour, int32_t segment)
{
    return (contour.segments[segment]->flags & kSegSelected) && !contour.IsAnchorSelected(segment) &&
           !contour.IsAnchorSelected(segment + 1);
}

bool IsPickedLine(const Path2D& contour, int32_t segment)
{
    return segment >= 0 && segment < contour.segments.Count() && (contour.segments[segment]->flags & kSegStraight) &&
           IsPicked(contour, segment);
}

// An anchor follows when it is selected or belongs to a straight segment that was picked. Control
// points go with their anchors.
bool AnchorFollows(const Path2D& contour, int32_t anchor)
{
    // The first and last anchors of a closed contour are one place. Whatever moves one of them,
    // its selection or a picked line on either side, has to move both, or the contour would come
    // apart.
    const int32_t last = contour.segments.Count();
    if (contour.IsClosed() && (anchor == 0 || anchor == last))
        return contour.IsAnchorSelected(0) || contour.IsAnchorSelected(last) || IsPickedLine(contour, 0) ||
               IsPickedLine(contour, last - 1);
    // At the ends of an open contour one of the two neighbours does not exist; IsPickedLine
    // answers false for the indices -1 and Count().
    return contour.IsAnchorSelected(anchor) || IsPickedLine(contour, anchor - 1) || IsPickedLine(contour, anchor);
}

// Hands each segment to `place` in the shape that the drag gives it, and answers the new start. `move`
// takes a point to its new place; `bend` is how far the middle of a picked curve goes.
template<class Move, class Place>
Point2D DragSelectedPoints(const Path2D& contour, const Move& move, const Point2D& bend, const Place& place)
{
    const auto drag = [&move](const Point2D& point, bool follows) { return follows ? move(point) : point; };
    bool startFollows = AnchorFollows(contour, 0);
    const Point2D newStart = drag(contour.start, startFollows);
    // Each shape starts where the one before it ended after the drag. The new end comes from the
    // shape, so it makes no difference that `place` may already have overwritten the segment.
    Point2D from = newStart;
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D& segment = *contour.segments[i];
        const bool endFollows = AnchorFollows(contour, i + 1);
        Bezier2D shape(from, drag(segment.GetPoint(0), startFollows), drag(segment.GetPoint(1), endFollows),
                       drag(segment.GetPoint(2), endFollows));
        // Done after the ends have been placed: a picked curve has no selected anchor, but a
        // picked line next to it can still have moved one of its ends.
        if (!(segment.flags & kSegStraight) && IsPicked(contour, i))
            Path2D::ReshapeBezierThrough(shape, bend);
        place(segment, shape);
        from = shape.p3;
        startFollows = endFollows;
    }
    return newStart;
}

void SetPoints(Segment2D& segment, const Bezier2D& shape)
{
    segment.GetPoint(0) = shape.p1;
    segment.GetPoint(1) = shape.p2;
    segment.GetPoint(2) = shape.p3; // last, since it is the only one of a line
}

// How far the matrix moves the middle of a picked curve: its translation, whatever else it does.
Point2D BendOf(const Matrix4& matrix)
{
    // Half the way from where the inverse takes the origin to where the matrix takes it. A shift
    // by (10, 0) puts them at (-10, 0) and (10, 0), which gives (10, 0) again.
    Matrix4 inverse = matrix;
    inverse.Invert();
    return (TransformPoint2({}, matrix) - TransformPoint2({}, inverse)) * 0.5;
}

// --- Drawing

void DrawSegment(ViewMapping& mapping, const Segment2D& segment, const Bezier2D& shape)
{
    if (segment.flags & kSegStraight)
        mapping.DrawLine(shape.p0, shape.p3);
    else
        mapping.DrawCurve(shape);
}

void DrawDragged(ViewMapping& mapping, const Path2D& contour, const Matrix4& matrix)
{
    const auto move = [&matrix](const Point2D& point) { return TransformPoint2(point, matrix); };
    DragSelectedPoints(contour, move, BendOf(matrix), [&mapping](const Segment2D& segment, const Bezier2D& shape) {
        DrawSegment(mapping, segment, shape);
        FeedbackBounds.Extend(shape.p0);
        FeedbackBounds.Extend(shape.p3);
        // A curve stays within the box around its four points, so adding the control points covers
        // what was drawn. For a line the two ends are enough.
        if (!(segment.flags & kSegStraight)) {
            FeedbackBounds.Extend(shape.p1);
            FeedbackBounds.Extend(shape.p2);
        }
    });
}

void DrawWhole(ViewMapping& mapping, const Path2D& contour, const Matrix4* matrix)
{
    const auto place = [matrix](const Point2D& point) { return matrix ? TransformPoint2(point, *matrix) : point; };
    Point2D from = place(contour.start);
    for (const Segment2D* segment : contour.segments) {
        const Point2D end = place(segment->GetPoint(2));
        DrawSegment(mapping, *segment, {from, place(segment->GetPoint(0)), place(segment->GetPoint(1)), end});
        from = end;
    }
}

} // namespace

int Path2D::Draw(ViewMapping& mapping, int mode, const Matrix4* matrix) const
{
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    // The mode is tested as a bit and counts only together with a matrix; without one the contour
    // is drawn where it lies.
    const bool dragged = matrix && (mode & kDrawDragged);
    if (segments.IsEmpty()) {
        const Point2D point = matrix ? TransformPoint2(start, *matrix) : start;
        mapping.DrawCross(point);
        if (dragged)
            FeedbackBounds.Extend(point);
    } else if (dragged) {
        DrawDragged(mapping, *this, *matrix);
    } else {
        DrawWhole(mapping, *this, matrix);
    }
    return 0;
}

int Path2D::DrawSelectionMarks(ViewMapping& mapping, int alsoDrawSelectedParts) const
{
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (!(flags & kPathSomeSelected))
        return 0;
    if (alsoDrawSelectedParts)
        Draw(mapping, 0, nullptr);

    // These three describe the anchor at which the next segment starts. Its mark waits until the
    // handle lines on both sides are drawn, the incoming one in the round before, so that it lies
    // on top of them. The mark of the last anchor therefore comes after the loop.
    Point2D anchor = start;
    bool selected = IsStartSelected();
    bool corner = flags & kPathStartCorner;
    if (flags & kPathStartHandleShown)
        mapping.DrawLineWithDot(start, start + startHandle);
    for (const Segment2D* segment : segments) {
        const bool isCurve = segment->IsCurve();
        if (isCurve && (segment->flags & kSegHandle1Shown))
            mapping.DrawLineWithDot(anchor, segment->GetPoint(0));
        mapping.DrawHandle(anchor, selected, IsLocked(), corner);
        anchor = segment->GetEndPoint();
        selected = segment->flags & kSegEndSelected;
        corner = segment->flags & kSegCorner;
        if (isCurve && (segment->flags & kSegHandle2Shown))
            mapping.DrawLineWithDot(anchor, segment->GetPoint(1));
    }
    if (flags & kPathEndHandleShown)
        mapping.DrawLineWithDot(anchor, anchor + endHandle);
    mapping.DrawHandle(anchor, selected, IsLocked(), corner);
    if (IsStartSelected()) // a closed contour's last mark lies on it
        mapping.DrawHandle(start, true, IsLocked(), flags & kPathStartCorner);
    return 0;
}

// --- Moving

void Path2D::Offset(const Point2D& vector, int selectedOnly)
{
    if (selectedOnly && IsLocked())
        return;
    if (selectedOnly && !(flags & kPathAllSelected)) {
        flags &= ~kPathAnyBoundsValid;
        const auto move = [&vector](const Point2D& point) { return point + vector; };
        start = DragSelectedPoints(*this, move, vector, SetPoints);
        return;
    }
    // A shift leaves the rectangles as good as they were, so their flags may stay. The contour's
    // own handles are relative to its anchors and need no change.
    bounds.Offset(vector);
    exactBounds.Offset(vector);
    start += vector;
    for (Segment2D* segment : segments)
        segment->Offset(vector);
}

void Path2D::Transform(const Matrix4& matrix, int selectedOnly)
{
    if (selectedOnly && IsLocked())
        return;
    const bool whole = !selectedOnly || (flags & kPathAllSelected);
    const auto move = [&matrix](const Point2D& point) { return TransformPoint2(point, matrix); };
    // The tips are taken as points on the page before any anchor moves, since the handles are only
    // offsets from their anchors.
    const Point2D startTip = start + startHandle;
    const Point2D endTip = GetEndPoint() + endHandle;
    flags &= ~kPathAnyBoundsValid;
    if (whole) {
        start = move(start);
        for (Segment2D* segment : segments)
            segment->Transform(matrix);
    } else {
        start = DragSelectedPoints(*this, move, BendOf(matrix), SetPoints);
    }

    const auto follow = [&](Point2D& handle, const Point2D& tip, PathFlag shown, const Point2D& anchor) {
        // In a partial drag a handle that is not shown keeps its tip on the page. With the anchor
        // at (10, 0) and a handle of (5, 0), moving the anchor by (2, 0) leaves the tip at (15, 0)
        // and makes the handle (3, 0); a shown one moves along and stays (5, 0).
        if (handle != Point2D()) // none stays none
            handle = (whole || (flags & shown) ? move(tip) : tip) - anchor;
    };
    follow(startHandle, startTip, kPathStartHandleShown, start);
    follow(endHandle, endTip, kPathEndHandleShown, GetEndPoint());
}

void Path2D::Scale(const Point2D& factors)
{
    const auto scale = [&factors](Point2D& point) { point = {point.x * factors.x, point.y * factors.y}; };
    scale(start);
    // Scaling is about the origin, so an offset scales by the same factors as a point and needs no
    // detour over its tip.
    scale(startHandle);
    scale(endHandle);
    Matrix4 matrix;
    matrix.Scale(factors.x, factors.y, 1);
    bounds.Transform(matrix);
    exactBounds.Transform(matrix);
    for (Segment2D* segment : segments)
        segment->Scale(factors);
}
