/*
 * Closes curves in the parameter plane of a mesh, where a patch is 1 wide, by appending straight
 * segments or by adding slits. A slit runs out and back the same way, so it is a closed contour
 * that encloses nothing. Routes along the border are chosen by exact comparison, so ends must lie
 * precisely on it; CloseIntersectionCurve snaps them first, while CloseAlongBorder relies on its
 * caller.
 */
#include "App/Scene/MeshGeometry/CurveLoops.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <algorithm>
#include <memory>
#include <optional>

namespace {

constexpr float kSnapTolerance = 0.001f;
constexpr float kWidestGap = 0.08f;
constexpr float kOvershoot = 0.003f;     // of a bridge, so that it surely crosses
constexpr int kMostTies = 6;             // of one end: more curves lie near it only where they make no sense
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
        // For size (4, 3), start (0, 1) and end (4, 2), the axis is 0 and the way home is (4, 0),
        // (0, 0). If (0.5, 0) is spared, it is (4, 3), (0, 3) instead.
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
            // The long way, past the other three corners: for size (4, 3), start (0, 1), end (2,
            // 0) and a spared (0, 0), it is (4, 0), (4, 3), (0, 3).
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

bool IsLoop(const Path2D& curve)
{
    return Coincide(curve.start, curve.GetEndPoint(), kEndpointTolerance);
}

bool LiesInside(Point2D point, const Point2D& size)
{
    // Works on a copy, so the caller's point stays put. What is within the snap tolerance of a
    // border counts as lying on it.
    SnapToBorder(point, size);
    return point.x > 0 && point.x < size.x && point.y > 0 && point.y < size.y;
}

// The chord of the curve that comes closest to the point, if that is within the widest gap.
std::optional<ParamSegment> NearbyChord(const Path2D& curve, const Point2D& point, Point2D& foot)
{
    const Point2D reach(kWidestGap, kWidestGap);
    const Rect2D around(point - reach, point + reach);
    std::optional<ParamSegment> closest;
    // The gap is the first distance to beat, so a chord just that far away is ignored. If none is
    // closer, `foot` stays as it was.
    double least = kWidestGap;
    for (int32_t i = 0; i < curve.segments.Count() && curve.GetBounds().Intersects(around); i++) {
        const ParamSegment chord = ClosestChord(curve.GetAnchor(i), *curve.segments[i], point);
        if (const Point2D onChord = chord.ClosestTo(point); (onChord - point).Length() < least) {
            least = (onChord - point).Length();
            closest = chord;
            foot = onChord;
        }
    }
    return closest;
}

// Along the route, and straight back.
Path2D* NewSlit(const Point2D& start, const Route& route)
{
    Path2D* const slit = new Path2D(start);
    for (const Point2D& point : route)
        slit->AppendNew(new LineSegment2D(point));
    slit->AppendNew(new LineSegment2D(start));
    return slit;
}

// From the end of a curve to the other one and back; null when that is too far away.
Path2D* NewBridge(const Point2D& end, const Path2D& other)
{
    Point2D foot;
    const std::optional<ParamSegment> chord = NearbyChord(other, end, foot);
    if (!chord)
        return nullptr;
    const Point2D across = Normalized(Point2D(chord->start.y - chord->end.y, chord->end.x - chord->start.x));
    // Past the chord on both sides, whichever side the end is on: with the foot at (1, 2) on a
    // chord along x, the route visits y = 2.003, 1.997 and 2.003, or the same mirrored.
    Route route = {foot + across * kOvershoot, foot - across * kOvershoot, foot + across * kOvershoot};
    // Near an end of the other curve, the slit goes exactly to that end, and the two share a point
    // instead of crossing.
    for (const Point2D& otherEnd : {other.start, other.GetEndPoint()})
        if (Coincide(foot, otherEnd, kOvershoot))
            route = {otherEnd};

    return NewSlit(end, route);
}

// Along the parameter that goes on best in that direction, where the surface has true curves.
Path2D* NewSlitToBorder(const Point2D& end, const Point2D& onwards, const Point2D& meshSize)
{
    // With size (4, 3), an end at (1.5, 2) that heads for (0.9, -0.2) gets a slit to (4, 2).
    const int axis = std::fabs(onwards.x) > std::fabs(onwards.y) ? 0 : 1;
    return NewSlit(end, {With(end, axis, onwards[axis] > 0 ? meshSize[axis] : 0)});
}

} // namespace

void BridgeGaps(PtrListOfPath2D& curves, const Point2D& meshSize)
{
    // Taken before anything is appended, so that new slits are neither tied themselves nor taken
    // for curves to tie to.
    const int32_t count = curves.Count();
    const auto tie = [&](const Path2D& curve, const Point2D& end, const Point2D& onwards) {
        if (IsLoop(curve) || !LiesInside(end, meshSize))
            return;
        int ties = 0;
        for (int32_t i = 0; i < count && ties < kMostTies; i++) {
            const Path2D& other = *curves[i];
            if (&other == &curve)
                continue;
            // An end that touches exactly needs no bridge, but counts as a tie; otherwise it could
            // get a slit to the border as well.
            const bool meets = end == other.start || end == other.GetEndPoint();
            Path2D* const bridge = meets ? nullptr : NewBridge(end, other);
            if (bridge)
                curves.Append(bridge);
            ties += meets || bridge;
        }
        if (ties == 0)
            curves.Append(NewSlitToBorder(end, onwards, meshSize));
    };
    for (int32_t i = 0; i < count; i++) {
        PollRenderCancel();
        Path2D& curve = *curves[i];
        // This comes before the ties: once closed, the curve is a loop, and both calls below leave
        // it alone.
        if (LiesInside(curve.start, meshSize) && Coincide(curve.start, curve.GetEndPoint(), kOvershoot))
            curve.AppendNew(new LineSegment2D(curve.start));
        tie(curve, curve.start, -curve.GetStartTangent());
        tie(curve, curve.GetEndPoint(), curve.GetEndTangent());
    }
}

bool CloseAlongBorder(Path2D& curve, const Point2D& meshSize, const Spared& isSpared)
{
    if (IsLoop(curve))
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
    if (IsLoop(curve))
        return;
    SnapToBorder(curve.start, meshSize);
    SnapToBorder(curve.segments[curve.segments.Count() - 1]->GetEndPoint(), meshSize);
    // The ends were moved directly inside the path, so bounds from before may no longer fit.
    curve.NotifyChanged(kBoundsChanged);
    // Nothing is spared here, so the route takes the low border or the nearest corner. A false
    // answer leaves the curve unchanged, ready to be doubled back.
    if (!CloseAlongBorder(curve, meshSize, [](const Point2D&) { return false; }))
        curve.AppendPath(std::unique_ptr<Path2D>(curve.Reversed()).get());
}
