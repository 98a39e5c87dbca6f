/*
 * Measures how one flat face reaches through the plane of another. FindMeeting takes the face's
 * stretch in the ground's plane and the ground's stretch in the face's plane, both ordered along
 * the same direction, and compares them there. If they overlap, Measure turns depths and lengths
 * from view space into points of the page. Everything rests on the points and the plane that
 * FlatShape takes once from each surface.
 */
#include "App/Render/Flat/Meeting.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Cutters.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <cmath>

namespace {

std::vector<Vector3> PointsAround(const FlatSurface& face)
{
    if (face.GetType() == kTypeRegion3D)
        return PointsAround(static_cast<const Region3D&>(face).outline);
    const std::span<const Vector3> vertices = static_cast<const Polygon3D&>(face).Vertices();
    return {vertices.begin(), vertices.end()};
}

// Where a closed chain of points crosses the plane or lies in it, from the first such place along the direction to the
// last. None when it is a single point.
std::optional<LineSegment3D> StretchIn(const Plane& plane, const std::vector<Vector3>& points, const Vector3& along)
{
    std::vector<Vector3> met;
    for (Vector3 from = points.back(); const Vector3& to : points) {
        // A point in the plane is taken as it is; otherwise a change of sides is placed by
        // proportion, distances of -1 and 3 giving a quarter of the way. A place found twice does
        // no harm, as only the two extremes count.
        const double start = plane.SignedDistance(from), end = plane.SignedDistance(to);
        if (std::fabs(end) < kInPlane)
            met.push_back(to);
        else if ((start < 0) != (end < 0))
            met.push_back(Interpolate(from, to, start / (start - end)));
        from = to;
    }
    if (met.empty())
        return std::nullopt;
    const auto [first, last] =
        std::ranges::minmax_element(met, {}, [&along](const Vector3& point) { return Dot(point, along); });
    return Dot(*last - *first, along) > kInPlane ? std::optional(LineSegment3D{*first, *last}) : std::nullopt;
}

void Measure(Meeting& meeting, const std::vector<Vector3>& points, const Camera& camera)
{
    const Vector3 from = camera.Project(meeting.line.from), way = camera.Project(meeting.line.to) - from;
    // Stands upright on the page along the line, so that the distance from it leaves depth out.
    const Plane edge(Normalized(Vector3(way.y, -way.x, 0)), from);
    const double scale = PointsPerUnit(camera, meeting.line.from);
    // It comes in view units, and is negative when the ground goes on past both ends of the line.
    meeting.beyond = std::max(0.0, scale * meeting.beyond);
    for (const Vector3& point : points) {
        const double height = scale * meeting.ground.SignedDistance(point);
        meeting.above = std::max(meeting.above, height);
        meeting.below = std::max(meeting.below, -height);
        if (height < 0)
            meeting.belowOnPage = std::max(meeting.belowOnPage, edge.AbsDot(camera.Project(point)));
    }
}

} // namespace

FlatShape::FlatShape(const FlatSurface& face) : points(PointsAround(face))
{
    if (!points.empty())
        plane = Plane(face.GetNormal(), points.front());
}

std::optional<Meeting> FindMeeting(const FlatShape& face, const FlatShape& ground, const Camera& camera)
{
    const Vector3 along = Normalized(Cross(face.plane.normal, ground.plane.normal));
    const Plane plane = PlaneTowardsEye(ground, camera);
    if (!ReachThrough(face.points, plane))
        return std::nullopt;
    const std::optional<LineSegment3D> ofFace = StretchIn(plane, face.points, along);
    const std::optional<LineSegment3D> ofGround = StretchIn(face.plane, ground.points, along);
    // Stretches that merely touch do not meet: with the face from 0 to 4 and the ground from 4 to
    // 8, the first difference is 0.
    if (!ofFace || !ofGround || Dot(ofFace->to - ofGround->from, along) <= 0 ||
        Dot(ofGround->to - ofFace->from, along) <= 0)
        return std::nullopt;
    Meeting meeting{plane, *ofFace};
    meeting.beyond = std::max(Dot(ofGround->from - ofFace->from, along), Dot(ofFace->to - ofGround->to, along));
    Measure(meeting, face.points, camera);
    return meeting;
}

Plane PlaneTowardsEye(const FlatShape& face, const Camera& camera)
{
    const Plane& plane = face.plane;
    return FacesAway(camera, plane.normal, plane.point) ? Plane(-plane.normal, plane.point) : plane;
}

double PointsPerUnit(const Camera& camera, const Vector3& point)
{
    return camera.Project(point + Vector3(1, 0, 0)).x - camera.Project(point).x;
}
