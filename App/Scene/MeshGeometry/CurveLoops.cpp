#include "App/Scene/MeshGeometry/CurveLoops.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <algorithm>
#include <memory>
#include <optional>

namespace {

constexpr float kSnapTolerance = 0.001f;
constexpr float kWidestGap = 0.08f;
constexpr float kOvershoot = 0.003f; // of a bridge, so that it surely crosses
constexpr int kChordsPerCurve = 32;
constexpr float kAlongFirstPatch = 0.5f; // where a border is asked whether it is spared

using Route = std::vector<Point2D>;
using Spared = std::function<bool(const Point2D&)>;

Point2D With(Point2D point, int axis, float value)
{
    point[axis] = value;
    return point;
}

// The corners on the way from `end` to `start`; none when both lie on one border.
std::optional<Route> RouteHome(const Point2D& start, const Point2D& end, const Point2D& size, const Spared& isSpared)
{
    for (int axis = 0; axis < 2; axis++) {
        if (std::min(start[axis], end[axis]) == 0 && std::max(start[axis], end[axis]) == size[axis]) {
            const float level = isSpared(With({}, axis, kAlongFirstPatch)) ? size[1 - axis] : 0;
            return Route{With(end, 1 - axis, level), With(start, 1 - axis, level)};
        }
    }
    for (const Point2D& corner : {Point2D(), Point2D(0, size.y), Point2D(size.x, 0), size}) {
        for (int axis = 0; axis < 2; axis++) { // the one along which the border of the end runs
            if (start[axis] != corner[axis] || end[1 - axis] != corner[1 - axis])
                continue;
            const Point2D opposite = size - corner;
            if (!isSpared(corner))
                return Route{corner};
            return Route{With(corner, axis, opposite[axis]), opposite, With(opposite, axis, corner[axis])};
        }
    }
    for (int axis = 0; axis < 2; axis++)
        if (start[axis] == end[axis] && (end[axis] == 0 || end[axis] == size[axis]))
            return Route{};
    return std::nullopt;
}

void SnapToBorder(Point2D& point, const Point2D& size)
{
    for (int axis = 0; axis < 2; axis++)
        for (const float border : {0.0f, size[axis]})
            if (std::fabs(point[axis] - border) < kSnapTolerance)
                point[axis] = border;
}

bool IsClosed(const Path2D& curve)
{
    return IsSamePoint(curve.start, curve.GetEndPoint());
}

bool LiesInside(Point2D point, const Point2D& size)
{
    SnapToBorder(point, size);
    return point.x > 0 && point.x < size.x && point.y > 0 && point.y < size.y;
}

// The chord of the curve that comes closest to the point, if that is within the widest gap.
std::optional<ParamSegment> ClosestChord(const Path2D& curve, const Point2D& point, Point2D& foot)
{
    const Point2D reach(kWidestGap, kWidestGap);
    const Rect2D around(point - reach, point + reach);
    std::optional<ParamSegment> closest;
    double least = kWidestGap;
    for (int32_t i = 0; i < curve.segments.Count() && curve.GetBounds().Intersects(around); i++) {
        const Segment2D& segment = *curve.segments[i];
        const int chords = segment.IsCurve() ? kChordsPerCurve : 1;
        Point2D from = curve.GetAnchor(i);
        for (int k = 1; k <= chords; k++) {
            const Point2D to = segment.PointAt(curve.GetAnchor(i), static_cast<float>(k) / static_cast<float>(chords));
            const Point2D onChord = ParamSegment{from, to}.ClosestTo(point);
            if ((onChord - point).Length() < least) {
                least = (onChord - point).Length();
                closest = {from, to};
                foot = onChord;
            }
            from = to;
        }
    }
    return closest;
}

// From the end of a curve to the other one and back; null when that is too far away.
Path2D* NewBridge(const Point2D& end, const Path2D& other)
{
    Point2D foot;
    const std::optional<ParamSegment> chord = ClosestChord(other, end, foot);
    if (!chord || end == other.start || end == other.GetEndPoint())
        return nullptr;
    Point2D across(chord->start.y - chord->end.y, chord->end.x - chord->start.x);
    Normalize2(across);
    std::vector<Point2D> route = {foot + across * kOvershoot, foot - across * kOvershoot, foot + across * kOvershoot};
    for (const Point2D& otherEnd : {other.start, other.GetEndPoint()})
        if (IsSamePoint(foot, otherEnd, kOvershoot))
            route = {otherEnd};

    Path2D* const bridge = new Path2D(end);
    route.push_back(end);
    for (const Point2D& point : route)
        bridge->AppendNew(new LineSegment2D(point));
    return bridge;
}

} // namespace

void BridgeGaps(PtrListOfPath2D& curves, const Point2D& meshSize)
{
    const int32_t count = curves.Count();
    for (int32_t i = 0; i < count; i++) {
        Path2D& curve = *curves[i];
        if (LiesInside(curve.start, meshSize) && IsSamePoint(curve.start, curve.GetEndPoint(), kOvershoot))
            curve.AppendNew(new LineSegment2D(curve.start));
        for (const Point2D& end : {curve.start, curve.GetEndPoint()}) {
            if (IsClosed(curve) || !LiesInside(end, meshSize))
                continue;
            for (int32_t other = 0; other < count; other++)
                if (Path2D* const bridge = other == i ? nullptr : NewBridge(end, *curves[other]))
                    curves.Append(bridge);
        }
    }
}

bool CloseAlongBorder(Path2D& curve, const Point2D& meshSize, const Spared& isSpared)
{
    if (IsClosed(curve))
        return true;
    const std::optional<Route> route = RouteHome(curve.start, curve.GetEndPoint(), meshSize, isSpared);
    if (!route)
        return false;
    for (const Point2D& corner : *route)
        curve.AppendNew(new LineSegment2D(corner));
    curve.AppendNew(new LineSegment2D(curve.start));
    return true;
}

void CloseIntersectionCurve(Path2D& curve, const Point2D& meshSize)
{
    if (IsClosed(curve))
        return;
    SnapToBorder(curve.start, meshSize);
    SnapToBorder(curve.segments[curve.segments.Count() - 1]->GetEndPoint(), meshSize);
    curve.NotifyChanged(kBoundsChanged);
    if (!CloseAlongBorder(curve, meshSize, [](const Point2D&) { return false; }))
        curve.AppendPath(std::unique_ptr<Path2D>(curve.Reversed()).get());
}
