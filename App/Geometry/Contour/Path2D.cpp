/*
 * Keeps a path as a start point and a list of owned segments, each beginning where the one before
 * it ends. Appending, copying and taking over segments maintain their owner and the flags that say
 * whether the cached bounds still hold; the bounds are computed again when next asked for. Methods
 * that can fail answer nonzero or null. The last part reshapes a single Bezier curve so that its
 * middle follows an offset.
 */
#include "App/Geometry/Contour/Path2D.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/View/PathOutput.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kParallelSine = 0.005; // handles closer to parallel than this do not span the plane
constexpr float kFourThirds = 4.0f / 3;
constexpr Point2D kNoHandle;

// Extends the rectangle, which holds the curve's start, by the rest of it.
void ExtendByCurve(Rect2D& rect, const Bezier2D& curve)
{
    rect.Extend(curve.p3);
    // A Bezier curve stays within the hull of its four points, so if all of them are inside, the
    // search for extrema can be skipped.
    if (rect.Contains(curve.p1) && rect.Contains(curve.p2))
        return;
    double turns[4];
    for (int count = curve.FindExtrema(turns); count > 0; count--)
        rect.Extend(curve.PointAt(turns[count - 1]));
}

// From an anchor to its control point. Rounding may have moved one that lay there, and tells no direction.
Point2D HandleAt(const Point2D& anchor, const Point2D& control)
{
    return Coincide(anchor, control) ? kNoHandle : control - anchor;
}

// How far the vector leads along the handle, in lengths of it.
double ShareAlong(const Point2D& handle, const Point2D& vector)
{
    const double squaredLength = Dot(handle, handle);
    return squaredLength > 0 ? Dot(vector, handle) / squaredLength : 0;
}

// Moves a control point by the part of the offset that runs along its handle, up to the anchor.
void SlideAlongHandle(Point2D& control, const Point2D& anchor, const Point2D& offset)
{
    const Point2D handle = HandleAt(anchor, control);
    const double growth = ShareAlong(handle, offset);
    // At a growth of -1 the handle has shrunk to nothing, and beyond that it would turn round. A
    // handle (2, 0) with offset (1, 5) grows by 0.5 to (3, 0); with (-3, 0) it ends at the anchor.
    control = growth > -1 ? control + handle * growth : anchor;
}

} // namespace

// --- Making and copying

Path2D::Path2D(const Point2D& start, const Point2D& end) : start(start)
{
    AppendNew(new LineSegment2D(end));
}

Path2D::Path2D(const Path2D& other) : start(other.start)
{
    // A failed copy is left without segments rather than with some of them.
    if (!other.Clone(this))
        Clear();
}

Path2D::~Path2D()
{
    Clear();
}

void Path2D::Clear()
{
    flags = 0;
    for (const Segment2D* segment : segments)
        delete segment;
    segments.Clear();
}

Path2D* Path2D::Clone(Path2D* destination) const
{
    Path2D* const copy = destination ? destination : new Path2D(start);
    if (!copy)
        return nullptr;

    // Must be found before anything is appended: the source's bounds fit only if the destination
    // adds nothing of its own and begins at the same point.
    const bool sameExtent = copy->segments.IsEmpty() && copy->start == start;
    if (copy->AppendCopies(segments)) {
        // A destination passed in still belongs to the caller, and may hold some of the copies
        // after a failure.
        if (!destination)
            delete copy;
        return nullptr;
    }
    copy->flags = flags | (copy->flags & kPathHasNoStroke); // of what the destination held before
    if (!sameExtent)
        copy->flags &= ~kPathAnyBoundsValid;
    copy->bounds = bounds;
    copy->exactBounds = exactBounds;
    copy->startHandle = startHandle;
    copy->endHandle = endHandle;
    return copy;
}

// --- Segments

int Path2D::AppendSegment(Segment2D* segment)
{
    const Point2D end = GetEndPoint();
    // A curve that returns to its start still has length if a control point lies elsewhere.
    const bool hasLength = segment->GetPoint(0) != end || segment->GetPoint(1) != end || segment->GetPoint(2) != end;
    if (!hasLength) {
        // Success means that the path has taken the segment, even when it is deleted here, so the
        // caller must not use the pointer unless it knows that the segment has length. On failure
        // the segment stays with the caller.
        delete segment;
        return 0;
    }
    if (segments.Append(segment))
        return 1;
    segment->owner = this;
    if (segment->flags & kSegNoStroke)
        flags |= kPathHasNoStroke;
    flags &= ~kPathAnyBoundsValid;
    // The handle belonged to the previous end point.
    endHandle = kNoHandle;
    return 0;
}

int Path2D::AppendNew(Segment2D* segment)
{
    if (!segment)
        return 1;
    if (AppendSegment(segment)) {
        delete segment;
        return 1;
    }
    return 0;
}

int Path2D::AppendCopies(const PtrList<Segment2D>& others)
{
    // Failing here leaves the path unchanged, whereas a failure in the loop leaves the copies made
    // so far.
    if (segments.Reserve(others.Count()))
        return 1;
    for (const Segment2D* other : others)
        if (AppendNew(other->Clone()))
            return 1;
    return 0;
}

int Path2D::Prepend(Segment2D* segment)
{
    // Neither tests for length nor moves the path's start, which is up to the caller.
    if (segments.Prepend(segment))
        return 1;
    segment->owner = this;
    flags &= ~kPathAnyBoundsValid;
    return 0;
}

int Path2D::InsertAfterCursor(Segment2D* segment)
{
    if (segments.InsertAfterCursor(segment))
        return 1;
    segment->owner = this;
    flags &= ~kPathAnyBoundsValid;
    return 0;
}

int Path2D::AppendPath(const Path2D* other)
{
    if (!other)
        return 0;
    if (other->start != GetEndPoint()) {
        // The reference is to flags in the segment itself, or in the path if it is empty, so it
        // outlasts growth of the list.
        uint32_t& joint = segments.IsEmpty() ? flags : segments[segments.Count() - 1]->flags;
        const uint32_t corner = segments.IsEmpty() ? uint32_t{kPathStartCorner} : uint32_t{kSegCorner};
        LineSegment2D* const joiner = new LineSegment2D(other->start);
        if (AppendNew(joiner))
            return 1;
        // The joiner still exists, because it leads to a different point and so was not dropped
        // for want of length. Flags are set only now, so that a failed append leaves the old joint
        // as it was.
        joiner->flags |= kSegCorner;
        joint |= corner;
    }
    if (AppendCopies(other->segments))
        return 1;
    flags |= other->flags & kPathHasNoStroke;
    flags &= ~kPathAnyBoundsValid;
    return 0;
}

void Path2D::TakeSegments(Path2D& other)
{
    for (const Segment2D* segment : segments)
        delete segment;
    segments.Clear();
    segments.TakeOver(other.segments);
    // The other path must let go of the list, or both would delete the same segments. The start is
    // not taken along: DashCutter::EndRun sets it itself.
    other.segments.Detach();
    for (Segment2D* segment : segments)
        segment->owner = this;
    flags &= ~kPathAnyBoundsValid;
}

Segment2D* Path2D::NextSegment() const
{
    const int32_t next = segments.Cursor() + 1;
    return next < segments.Count() ? segments[next] : nullptr;
}

Segment2D* Path2D::PrevSegment() const
{
    const int32_t previous = segments.Cursor() - 1;
    return previous >= 0 ? segments[previous] : nullptr;
}

// --- Ends

const Point2D& Path2D::GetEndPoint() const
{
    return GetAnchor(segments.Count());
}

const Point2D& Path2D::GetAnchor(int32_t index) const
{
    // Anchor 0 is the start and anchor k the end of segment k - 1, so the end point of an empty
    // path is its start.
    return index > 0 ? segments[index - 1]->GetEndPoint() : start;
}

bool Path2D::IsAnchorSelected(int32_t index) const
{
    return index > 0 ? segments[index - 1]->flags & kSegEndSelected : IsStartSelected();
}

Point2D Path2D::GetStartTangent() const
{
    // The path must have at least one segment, here as in GetEndTangent.
    return segments[0]->StartTangent(start);
}

Point2D Path2D::GetEndTangent() const
{
    const int32_t last = segments.Count() - 1;
    return segments[last]->EndTangent(GetAnchor(last));
}

// --- Bounds and notices

const Rect2D& Path2D::GetBounds() const
{
    if (flags & kPathBoundsValid)
        return bounds;
    // These bounds include the path's handles as well as its segments' corners, so they may be
    // larger than the exact ones.
    bounds.SetPoint(start);
    bounds.Extend(start + startHandle);
    bounds.Extend(GetEndPoint() + endHandle);
    for (const Segment2D* segment : segments) {
        const Point2D low = segment->GetMinCorner(), high = segment->GetMaxCorner();
        bounds = {std::min(bounds.x0, low.x), std::min(bounds.y0, low.y), std::max(bounds.x1, high.x),
                  std::max(bounds.y1, high.y)};
    }
    flags |= kPathBoundsValid;
    return bounds;
}

const Rect2D& Path2D::GetExactBounds() const
{
    if (flags & kPathExactBoundsValid)
        return exactBounds;
    exactBounds.SetPoint(start);
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        if (segment->IsCurve())
            ExtendByCurve(exactBounds, segment->Curve(from));
        else
            exactBounds.Extend(segment->GetEndPoint());
        from = segment->GetEndPoint();
    }
    flags |= kPathExactBoundsValid;
    return exactBounds;
}

bool Path2D::HitsRect(const Rect2D& rect) const
{
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        if (segment->HitsRect(from, rect))
            return true;
        from = segment->GetEndPoint();
    }
    // No segment touches the rectangle, so it lies wholly inside or wholly outside, and one of its
    // points can answer for all.
    return Contains(rect.GetCenter()) != kPointOutside;
}

void Path2D::NotifyChanged(int code)
{
    // Cleared before the owner hears of the change, so that it gets fresh bounds if it asks for
    // them in Changed.
    if (code == kBoundsChanged || code == kBoundsChangedBack)
        flags &= ~kPathAnyBoundsValid;
    if (owner)
        owner->Changed(code);
}

void Path2D::WritePostScript(PathOutput& output) const
{
    output.MoveTo(start);
    for (const Segment2D* segment : segments)
        segment->WritePS(output);
}

// --- Curve editing

void Path2D::ReshapeBezierThrough(Bezier2D& curve, const Point2D& offset)
{
    const Point2D handle1 = HandleAt(curve.p0, curve.p1);
    const Point2D handle2 = HandleAt(curve.p3, curve.p2);
    const double area = Cross(handle1, handle2);
    // The cross product is the sine times both lengths. Equality counts, so a handle without
    // length also comes here and the division by the area is never by zero.
    if (std::fabs(area) <= kParallelSine * handle1.Length() * handle2.Length()) {
        SlideAlongHandle(curve.p1, curve.p0, offset);
        SlideAlongHandle(curve.p2, curve.p3, offset);
        return;
    }
    // The middle lies at M when the two handles, seen from their anchors, add up to (8 M - 4 p0 - 4 p3) / 3.
    const Point2D middle = curve.PointAt(0.5) + offset;
    const Point2D sum = (2 * middle - curve.p0 - curve.p3) * kFourThirds;
    // Solves share1 * handle1 + share2 * handle2 = sum, which keeps both directions. With anchors
    // (0, 0) and (8, 0), handles (2, 2) and (-2, 2) and offset (0, 1.5), the middle goes from (4,
    // 1.5) to (4, 3), the sum is (0, 8) and both shares are 2.
    double share1 = Cross(sum, handle2) / area, share2 = Cross(handle1, sum) / area;
    if (share1 < 0 || share2 < 0) { // one would turn round: it ends at its anchor, and the other does what it can alone
        share1 = std::max(ShareAlong(handle1, sum), 0.0);
        share2 = std::max(ShareAlong(handle2, sum), 0.0);
        (share1 * handle1.Length() < share2 * handle2.Length() ? share1 : share2) = 0;
    }
    curve.p1 = curve.p0 + handle1 * share1;
    curve.p2 = curve.p3 + handle2 * share2;
}
