#pragma once

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <algorithm>
#include <optional>
#include <utility>

// What differs between paths in the plane and in space (Path3DKnots.h).
template<class Path>
struct PathKind;

template<>
struct PathKind<Path2D> {
    using Point = Point2D;
    using Segment = Segment2D;
    using Line = LineSegment2D;
    using Curve = BezierSegment2D;

    static auto& Segments(auto& path) { return path.segments; }
    static void Adopt(Path2D& path, Segment& segment) { segment.owner = &path; }
};

// A path as a row of knots, each an anchor with a handle on either side. Segment k runs from knot k to knot k + 1. On
// a closed path the first and the last knot have the same handles.
template<class Path>
class KnotReader {
public:
    using Point = typename PathKind<Path>::Point;

    explicit KnotReader(const Path& path) : path(path) {}

    int32_t Last() const { return PathKind<Path>::Segments(path).Count(); }
    bool Has(int32_t k) const { return k >= 0 && k <= Last(); }

    Point Anchor(int32_t k) const { return path.GetAnchor(k); }

    Point InHandle(int32_t k) const
    {
        if (k == 0 && !IsClosed())
            return path.start + path.startHandle;
        return ShapeOf((k == 0 ? Last() : k) - 1).second;
    }

    Point OutHandle(int32_t k) const
    {
        if (k == Last() && !IsClosed())
            return Anchor(k) + path.endHandle;
        return ShapeOf(k == Last() ? 0 : k).first;
    }

protected:
    // The handles of a segment; those of a line lie on its anchors.
    using Shape = std::pair<Point, Point>;

    Shape ShapeOf(int32_t index) const
    {
        const auto& segment = *PathKind<Path>::Segments(path)[index];
        return {segment.IsCurve() ? segment.GetPoint(0) : Anchor(index), segment.GetPoint(1)};
    }

private:
    bool IsClosed() const { return Last() > 0 && Anchor(Last()) == path.start; }

    const Path& path;
};

// Edits such a row, and keeps a segment a line exactly while both its handles lie on their anchors. False is the answer
// without memory. The list's cursor is as it was afterwards.
template<class Path>
class Knots : public KnotReader<Path> {
    using Reader = KnotReader<Path>;
    using Kind = PathKind<Path>;
    using Point = typename Kind::Point;
    using Segment = typename Kind::Segment;
    using Shape = typename Reader::Shape;
    using Reader::ShapeOf;

public:
    using Reader::Anchor, Reader::InHandle, Reader::Last, Reader::OutHandle;

    explicit Knots(Path& path) : Reader(path), path(path), segments(Kind::Segments(path)), cursor(segments) {}

    bool SetPoint(int32_t k, const Point& point)
    {
        if (point == Anchor(k))
            return true;
        const Point in = InHandle(k), out = OutHandle(k);
        const std::optional<Shape> before = k > 0 ? std::optional(ShapeOf(k - 1)) : std::nullopt;
        const std::optional<Shape> behind = k < Last() ? std::optional(ShapeOf(k)) : std::nullopt;
        (k == 0 ? path.start : segments[k - 1]->GetEndPoint()) = point;
        if (k == 0)
            path.startHandle = in - point;
        else if (k == Last())
            path.endHandle = out - point;
        Changed();
        const bool isInShape = !before || Reshape(k - 1, before->first, before->second);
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

    // A path that passes through its start while it is being built does not take up its first handle again.
    bool AppendPoint(const Point& point)
    {
        const Point end = Anchor(Last());
        const int failure = path.AppendNew(NewSegment(end, {end + path.endHandle, point}, point, kSegCorner, 0));
        path.endHandle = point - Anchor(Last());
        return Changed() && !failure;
    }

    bool InsertPoint(int32_t k, const Point& point)
    {
        if (k < 0 || k >= Last())
            return k < 0 || AppendPoint(point);
        if (k > 0) {
            const Shape cut = ShapeOf(k - 1);
            return Insert(k - 1, NewSegment(Anchor(k - 1), {cut.first, point}, point, 0, 0)) &&
                   Reshape(k, point, cut.second);
        }
        if (!Insert(0, NewSegment(point, {point, InHandle(0)}, path.start, kSegCorner, 0)))
            return false;
        path.start = point;
        path.startHandle = {};
        return true;
    }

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
        }
        segments.SetCursor(index);
        delete segments.RemoveAtCursor();
        Changed();
        return k == 0 || index == Last() || Reshape(index, removed.first, ShapeOf(index).second, 0);
    }

private:
    static Segment* NewSegment(const Point& from, const Shape& shape, const Point& to, uint32_t lineFlags,
                               uint32_t curveFlags)
    {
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

    // A curve that becomes a line ends in a corner; a line that becomes a curve gets the flags.
    bool Reshape(int32_t index, const Point& first, const Point& second, uint32_t curveFlags = kSegCorner)
    {
        Segment& segment = *segments[index];
        const Point from = Anchor(index), to = Anchor(index + 1);
        const bool isCurve = first != from || second != to;
        if (isCurve != segment.IsCurve())
            return Replace(index, NewSegment(from, {first, second}, to, kSegCorner, curveFlags));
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
        delete std::exchange(segments[index], segment);
        return Changed();
    }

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

    bool Changed()
    {
        path.flags &= ~kPathAnyBoundsValid;
        return true;
    }

    Path& path;
    PtrList<Segment>& segments;
    const CursorGuard<Segment*> cursor;
};
