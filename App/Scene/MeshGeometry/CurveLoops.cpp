#include "App/Scene/MeshGeometry/CurveLoops.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <memory>
#include <optional>

namespace {

constexpr float kSnapTolerance = 0.001f;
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

} // namespace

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
