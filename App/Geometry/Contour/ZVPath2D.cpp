#include "App/Geometry/Contour/ZVPath2D.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"

namespace {

int32_t LastKnot(const Path2D& path)
{
    return path.segments.Count();
}

bool HasKnot(const Path2D* path, int32_t knot)
{
    return path && knot >= 0 && knot <= LastKnot(*path);
}

// What lies before and behind a knot; null at the ends.
Segment2D* Incoming(const Path2D& path, int32_t knot)
{
    return knot > 0 ? path.segments[knot - 1] : nullptr;
}

Segment2D* Outgoing(const Path2D& path, int32_t knot)
{
    return knot < LastKnot(path) ? path.segments[knot] : nullptr;
}

bool IsClosed(const Path2D& path)
{
    return !path.segments.IsEmpty() && path.GetEndPoint() == path.start;
}

Point2D FirstHandle(const Segment2D& segment, const Point2D& from)
{
    return segment.IsCurve() ? segment.GetPoint(0) : from;
}

Point2D SecondHandle(const Segment2D& segment)
{
    return segment.GetPoint(1); // the end, for a line
}

Segment2D* NewSegment(bool hasHandle, const Point2D& control1, const Point2D& control2, const Point2D& end,
                      uint32_t lineFlags)
{
    if (hasHandle)
        return new BezierSegment2D(control1, control2, end);
    return new LineSegment2D(end, lineFlags);
}

// Puts a segment just made, which may be null, in the place of the one before the knot.
bool Replace(Path2D& path, int32_t knot, Segment2D* segment)
{
    if (!segment)
        return false;
    Segment2D*& place = path.segments[knot - 1];
    delete place;
    place = segment;
    segment->owner = &path;
    return true;
}

// Puts a segment just made before the one that leads to the knot.
bool Insert(Path2D& path, int32_t knot, Segment2D* segment)
{
    if (!segment)
        return false;
    CursorGuard cursor(path.segments);
    path.segments.SetCursor(knot - 2);
    if (path.InsertAfterCursor(segment)) {
        delete segment;
        return false;
    }
    return true;
}

void Remove(Path2D& path, int32_t knot)
{
    CursorGuard cursor(path.segments);
    path.segments.SetCursor(knot - 1);
    delete path.segments.RemoveAtCursor();
}

// Gives the segment that leads to the knot these handles; it becomes a line when both are retracted, and a
// line becomes a curve with the flags when one is not.
bool SetHandles(Path2D& path, int32_t knot, const Point2D& first, const Point2D& second,
                uint32_t curveFlags = kSegCorner)
{
    Segment2D& segment = *Incoming(path, knot);
    const Point2D from = path.GetAnchor(knot - 1), to = segment.GetEndPoint();
    if (first == from && second == to)
        return !segment.IsCurve() || Replace(path, knot, new LineSegment2D(to, kSegCorner));
    if (!segment.IsCurve())
        return Replace(path, knot, new BezierSegment2D(first, second, to, curveFlags));
    segment.GetPoint(0) = first;
    segment.GetPoint(1) = second;
    return true;
}

void BoundsChanged(Path2D& path)
{
    path.flags &= ~kPathAnyBoundsValid;
}

void WriteCorners(const Rect2D& rect, Point2D* min, Point2D* max)
{
    *min = rect.MinCorner();
    *max = rect.MaxCorner();
}

} // namespace

Path2D* ZVPath2D::NewPath()
{
    return new Path2D;
}

void ZVPath2D::DisposePath(Path2D* path)
{
    delete path;
}

Path2D* ZVPath2D::Clone(const Path2D* path)
{
    return path ? path->Clone() : nullptr;
}

// --- Reading

int32_t ZVPath2D::CountPoints(const Path2D* path)
{
    return path ? LastKnot(*path) + 1 : 0;
}

void ZVPath2D::GetPoint(const Path2D* path, int32_t knot, Point2D* point)
{
    if (HasKnot(path, knot) && point)
        *point = path->GetAnchor(knot);
}

void ZVPath2D::GetInHandle(const Path2D* path, int32_t knot, Point2D* point)
{
    if (!HasKnot(path, knot) || !point)
        return;
    if (knot == 0 && IsClosed(*path))
        knot = LastKnot(*path);
    const Segment2D* segment = Incoming(*path, knot);
    *point = segment ? SecondHandle(*segment) : path->start + path->startHandle;
}

void ZVPath2D::GetOutHandle(const Path2D* path, int32_t knot, Point2D* point)
{
    if (!HasKnot(path, knot) || !point)
        return;
    if (knot == LastKnot(*path) && IsClosed(*path))
        knot = 0;
    const Segment2D* segment = Outgoing(*path, knot);
    *point = segment ? FirstHandle(*segment, path->GetAnchor(knot)) : path->GetEndPoint() + path->endHandle;
}

void ZVPath2D::GetTightBounds(const Path2D* path, Point2D* min, Point2D* max)
{
    if (path && min && max)
        WriteCorners(path->GetExactBounds(), min, max);
}

void ZVPath2D::GetControlBounds(const Path2D* path, Point2D* min, Point2D* max)
{
    if (path && min && max)
        WriteCorners(path->GetBounds(), min, max);
}

// --- Moving

int32_t ZVPath2D::SetPoint(Path2D* path, int32_t knot, const Point2D* point)
{
    if (!HasKnot(path, knot) || !point)
        return 0;
    const Point2D from = path->GetAnchor(knot), to = *point;
    if (to == from)
        return 1;
    Segment2D* const incoming = Incoming(*path, knot);
    Segment2D* const outgoing = Outgoing(*path, knot);
    const Point2D inHandle = incoming ? SecondHandle(*incoming) : from + path->startHandle;
    const Point2D outHandle = outgoing ? FirstHandle(*outgoing, from) : from + path->endHandle;

    (incoming ? incoming->GetEndPoint() : path->start) = to;
    BoundsChanged(*path);
    bool done = true;
    if (!incoming)
        path->startHandle = inHandle - to;
    else
        done &= SetHandles(*path, knot, FirstHandle(*incoming, path->GetAnchor(knot - 1)), inHandle);
    if (outgoing)
        done &= SetHandles(*path, knot + 1, outHandle, SecondHandle(*outgoing));
    else if (incoming)
        path->endHandle = outHandle - to;
    return done;
}

int32_t ZVPath2D::SetInHandle(Path2D* path, int32_t knot, const Point2D* point)
{
    if (!HasKnot(path, knot) || !point)
        return 0;
    BoundsChanged(*path);
    if (const Segment2D* segment = Incoming(*path, knot))
        return SetHandles(*path, knot, FirstHandle(*segment, path->GetAnchor(knot - 1)), *point);
    path->startHandle = *point - path->start;
    return 1;
}

int32_t ZVPath2D::SetOutHandle(Path2D* path, int32_t knot, const Point2D* point)
{
    if (!HasKnot(path, knot) || !point)
        return 0;
    BoundsChanged(*path);
    if (const Segment2D* segment = Outgoing(*path, knot))
        return SetHandles(*path, knot + 1, *point, SecondHandle(*segment));
    path->endHandle = *point - path->GetEndPoint();
    return 1;
}

// --- Adding and removing

int32_t ZVPath2D::AppendPoint(Path2D* path, const Point2D* point)
{
    if (!path || !point)
        return 0;
    const Point2D end = path->GetEndPoint(), handle = end + path->endHandle, to = *point;
    const bool failed = path->AppendNew(NewSegment(handle != end, handle, to, to, kSegCorner));
    path->endHandle = to - path->GetEndPoint();
    BoundsChanged(*path);
    return !failed;
}

int32_t ZVPath2D::InsertPoint(Path2D* path, int32_t knot, const Point2D* point)
{
    if (!path || !point)
        return 0;
    if (knot < 0)
        return 1;
    if (knot >= LastKnot(*path))
        return AppendPoint(path, point);
    const Point2D to = *point;
    BoundsChanged(*path);
    if (knot == 0) {
        const Point2D start = path->start, handle = start + path->startHandle;
        const bool done = Insert(*path, 1, NewSegment(handle != start, to, handle, start, kSegCorner));
        path->start = to;
        path->startHandle = {};
        return done;
    }
    const Point2D from = path->GetAnchor(knot - 1), handle = FirstHandle(*Incoming(*path, knot), from);
    return Insert(*path, knot, NewSegment(handle != from, handle, to, to, 0)) &&
           SetHandles(*path, knot + 1, to, SecondHandle(*Incoming(*path, knot + 1)));
}

int32_t ZVPath2D::DeletePoint(Path2D* path, int32_t knot)
{
    if (!HasKnot(path, knot) || path->segments.IsEmpty())
        return 0;
    BoundsChanged(*path);
    if (knot == 0) {
        const Segment2D& first = *Outgoing(*path, 0);
        path->start = first.GetEndPoint();
        path->startHandle = SecondHandle(first) - path->start;
        Remove(*path, 1);
        return 1;
    }
    const Point2D handle = FirstHandle(*Incoming(*path, knot), path->GetAnchor(knot - 1));
    Remove(*path, knot);
    if (const Segment2D* following = Outgoing(*path, knot - 1))
        return SetHandles(*path, knot, handle, SecondHandle(*following), 0);
    path->endHandle = handle - path->GetEndPoint();
    return 1;
}
