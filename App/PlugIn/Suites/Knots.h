/*
 * Lets a path, in the plane or in space, be edited as a row of knots with handles, although it is
 * stored as a start point and a list of segments. PathKind supplies the types and the small
 * differences, and Knots does the rest for both. Edits are reduced to reshaping, replacing or
 * inserting segments, and a segment turns from line to curve and back as its handles require.
 * Handles are absolute points here, while the path stores those of its open ends relative to their
 * anchors.
 */
#pragma once

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/Scene/Paths/Path3D.h"

#include <algorithm>
#include <optional>
#include <utility>

// What differs between paths in the plane and in space.
template<class Path>
struct PathKind;

template<>
struct PathKind<Path2D> {
    using Point = Point2D;
    using Segment = Segment2D;
    using Line = LineSegment2D;
    using Curve = BezierSegment2D;

    static PtrList<Segment>& Segments(Path2D& path) { return path.segments; }
    // A segment in the plane points back to its path, so one that is added or replaced must be
    // given its owner.
    static void Adopt(Path2D& path, Segment& segment) { segment.owner = &path; }
};

template<>
struct PathKind<Path3D> {
    using Point = Vector3;
    using Segment = PathElem3D;
    using Line = PathPoint3D;
    using Curve = PathCurve3D;

    static PtrList<Segment>& Segments(Path3D& path) { return path.knots; }
    // Empty, so that Knots can call it for both kinds.
    static void Adopt(Path3D&, Segment&) {}
};

// A path as plug-ins see it: see ZVKnotFunctions. Segment k runs from knot k to knot k + 1. The list's cursor is as it
// was afterwards.
template<class Path>
class Knots {
    using Kind = PathKind<Path>;
    using Point = typename Kind::Point;
    using Segment = typename Kind::Segment;

public:
    explicit Knots(Path& path) : path(path), segments(Kind::Segments(path)), cursor(segments) {}

    // A path of n segments has n + 1 knots, so the count is also the index of the last knot. An
    // empty path still has knot 0, its start.
    int32_t Last() const { return segments.Count(); }
    bool Has(int32_t k) const { return k >= 0 && k <= Last(); }

    Point Anchor(int32_t k) const { return path.GetAnchor(k); }

    // The handle before knot k belongs to segment k - 1. On a closed path of 4 segments knot 0
    // takes it from segment 3; on an open one it comes from the stored start handle.
    Point InHandle(int32_t k) const
    {
        if (k == 0 && !IsClosed())
            return path.start + path.startHandle;
        return ShapeOf((k == 0 ? Last() : k) - 1).second;
    }

    // The mirror of InHandle: the last knot of a closed path takes its handle from segment 0.
    Point OutHandle(int32_t k) const
    {
        if (k == Last() && !IsClosed())
            return Anchor(k) + path.endHandle;
        return ShapeOf(k == Last() ? 0 : k).first;
    }

    // Moves the anchor alone; the handles stay where they are. A line from (0,0) to (10,0) whose
    // end moves to (10,5) therefore becomes a curve with its second handle at (10,0). Knot 0 and
    // the last knot move separately, so a closed path stays closed only if both are set.
    bool SetPoint(int32_t k, const Point& point)
    {
        if (point == Anchor(k))
            return true;
        // All of this must be read before the anchor moves, since the handles of lines and of open
        // ends are derived from it.
        const Point in = InHandle(k), out = OutHandle(k);
        const std::optional<Shape> before = k > 0 ? std::optional(ShapeOf(k - 1)) : std::nullopt;
        const std::optional<Shape> behind = k < Last() ? std::optional(ShapeOf(k)) : std::nullopt;
        (k == 0 ? path.start : segments[k - 1]->GetEndPoint()) = point;
        if (k == 0)
            path.startHandle = in - point;
        if (k == Last())
            path.endHandle = out - point;
        Changed();
        const bool isInShape = !before || Reshape(k - 1, before->first, before->second);
        // The segment behind is reshaped even if the one before failed, and either failure is
        // reported.
        return (!behind || Reshape(k, behind->first, behind->second)) && isInShape;
    }

    bool SetInHandle(int32_t k, const Point& handle)
    {
        if (k > 0)
            return Reshape(k - 1, ShapeOf(k - 1).first, handle);
        path.startHandle = handle - path.start;
        return Changed();
    }

    bool SetOutHandle(int32_t k, const Point& handle)
    {
        if (k < Last())
            return Reshape(k, handle, ShapeOf(k).second);
        path.endHandle = handle - Anchor(k);
        return Changed();
    }

    // The last knot's outgoing handle becomes the first handle of the new segment, so a path
    // without an end handle grows by a line.
    bool AppendPoint(const Point& point)
    {
        const int32_t k = Last();
        if (path.AppendNew(NewSegment(Anchor(k), {OutHandle(k), point}, point, kSegCorner, 0)) != 0)
            return false;
        // Last is the new knot by now, so this leaves it without a handle of its own.
        path.endHandle = point - Anchor(Last());
        return Changed();
    }

    // The point becomes knot k, and the old knot k moves up by one. With 3 segments, k = 2 splits
    // segment 1, while k = 3 or more appends the point as knot 4. A negative k changes nothing and
    // still succeeds.
    bool InsertPoint(int32_t k, const Point& point)
    {
        if (k < 0 || k >= Last())
            return k < 0 || AppendPoint(point);
        if (k > 0) {
            const Shape cut = ShapeOf(k - 1);
            return Insert(k - 1, NewSegment(Anchor(k - 1), {cut.first, point}, point, 0, 0)) &&
                   Reshape(k, point, cut.second);
        }
        // The new segment runs to the old start, so it must be made before the start is
        // overwritten; if it fails, the path is as it was.
        if (!Insert(0, NewSegment(point, {point, InHandle(0)}, path.start, kSegCorner, 0)))
            return false;
        path.start = point;
        path.startHandle = {};
        return true;
    }

    // An inner knot merges its two segments and keeps their outer handles. For knot 2, segment 2
    // is replaced by one from knot 1 to knot 3, and then segment 1 is removed. At an end one
    // segment goes, and its handle at the remaining knot becomes the path's start or end handle.
    bool DeletePoint(int32_t k)
    {
        if (Last() == 0)
            return false;
        const int32_t index = k == 0 ? 0 : k - 1;
        const Shape removed = ShapeOf(index);
        if (k == 0) {
            path.start = Anchor(1);
            path.startHandle = removed.second - path.start;
        } else if (k == Last()) {
            path.endHandle = removed.first - Anchor(index);
        } else if (!Replace(k, NewSegment(Anchor(index), {removed.first, ShapeOf(k).second}, Anchor(k + 1), kSegCorner,
                                          0))) {
            return false;
        }
        // The list removes at its cursor and leaves the segment to the caller to delete; the guard
        // puts the cursor back.
        segments.SetCursor(index);
        delete segments.RemoveAtCursor();
        return Changed();
    }

private:
    // The handles of a segment; those of a line lie on its anchors.
    using Shape = std::pair<Point, Point>;

    // Decided by exact equality of the two end points, not by a flag, so moving one of them opens
    // the path.
    bool IsClosed() const { return Last() > 0 && Anchor(Last()) == path.start; }

    Shape ShapeOf(int32_t index) const
    {
        const Segment& segment = *segments[index];
        return {segment.IsCurve() ? segment.GetPoint(0) : Anchor(index), segment.GetPoint(1)};
    }

    static Segment* NewSegment(const Point& from, const Shape& shape, const Point& to, uint32_t lineFlags,
                               uint32_t curveFlags)
    {
        // A line is made only if both handles lie exactly on the ends.
        const bool isLine = shape == Shape(from, to);
        Segment* segment = nullptr;
        if (isLine)
            segment = new typename Kind::Line(to);
        else
            segment = new typename Kind::Curve(shape.first, shape.second, to);
        if (segment)
            segment->flags |= isLine ? lineFlags | kSegStraight : curveFlags;
        return segment;
    }

    // A segment that changes its kind ends in a corner.
    bool Reshape(int32_t index, const Point& first, const Point& second)
    {
        // A segment that stays of its kind is changed in place; otherwise a new one takes its
        // place.
        Segment& segment = *segments[index];
        const Point from = Anchor(index), to = Anchor(index + 1);
        const bool isCurve = first != from || second != to;
        if (isCurve != segment.IsCurve())
            return Replace(index, NewSegment(from, {first, second}, to, kSegCorner, kSegCorner));
        if (isCurve) {
            segment.GetPoint(0) = first;
            segment.GetPoint(1) = second;
        }
        return Changed();
    }

    // These take a segment just made, which may be null for want of memory.
    bool Replace(int32_t index, Segment* segment)
    {
        if (!segment)
            return false;
        Kind::Adopt(path, *segment);
        // The old segment is deleted only once its successor is in the list, so a failure above
        // leaves the path whole.
        delete std::exchange(segments[index], segment);
        return Changed();
    }

    // Owns the segment from here on and deletes it on failure. It is appended and then rotated
    // into place: for index 1, a b c n becomes a n b c.
    bool Insert(int32_t index, Segment* segment)
    {
        if (!segment || segments.Append(segment) != 0) {
            delete segment;
            return false;
        }
        Kind::Adopt(path, *segment);
        std::rotate(segments.begin() + index, segments.end() - 1, segments.end());
        return Changed();
    }

    // Drops the cached bounds after an edit. It returns true so that an edit can end with it.
    bool Changed()
    {
        path.flags &= ~kPathAnyBoundsValid;
        return true;
    }

    Path& path;
    PtrList<Segment>& segments;
    const CursorGuard<Segment*> cursor;
};
