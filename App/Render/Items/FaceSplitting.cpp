/*
 * Cuts a flat face in two where a polygon or region passes through it, and finds the segment
 * between two points where an item's outline meets a region's plane. CrossChords walks round the
 * corners and notes two changes of side, and CutAt builds both pieces from these crossings. For
 * cutting, the corners count as joined by straight chords, even along curves. The outlines must
 * still be in view space, so this comes before Project, which moves them onto the page in place.
 */
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Cutters.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr double kLeastOverlap = 0.0001; // of the stretches in which two faces cross each other's planes

// Answers 1 or -1 for the two sides, and 0 within kInPlane of the plane. The callers rely on 0
// being neither side, so that rounding near the plane makes no false crossings.
int SideOf(const Plane& plane, const Vector3& point)
{
    const double distance = plane.SignedDistance(point);
    return distance > kInPlane ? 1 : distance < -kInPlane ? -1 : 0;
}

Plane PlaneOf(const Path3D& outline)
{
    return Plane(outline.ComputeNormal(), outline.start);
}

// For ends that don't lie on one side of the plane. An end that lies in the plane is the crossing.
Vector3 CrossingOf(const Plane& plane, const Vector3& from, const Vector3& to)
{
    if (SideOf(plane, from) == 0)
        return from;
    if (SideOf(plane, to) == 0)
        return to;
    const double distance = plane.SignedDistance(from);
    // The distances have opposite signs here, so the divisor can't be zero: 3 and -1 give 3 / (3 +
    // 1) = 0.75, three quarters of the way.
    return Interpolate(from, to, distance / (distance - plane.SignedDistance(to)));
}

struct ChordCrossing {
    Vector3 point;
    int32_t behind; // the corner that follows it; the first counts as the last
};

// The first two places where a closed chain of corners goes through the plane from one side to the other.
template<class CornerAt>
std::optional<std::array<ChordCrossing, 2>> CrossChords(const Plane& plane, int32_t corners, CornerAt cornerAt)
{
    int side = 0;
    // Corner 0 gives the side to start from. If it lies in the plane, the search goes backwards
    // from the last corner, to the side that the chain comes from. With all corners in the plane,
    // side stays 0 and nothing is found.
    for (int32_t corner = corners; side == 0 && corner > 0; corner--)
        side = SideOf(plane, cornerAt(corner % corners));

    std::array<ChordCrossing, 2> crossings;
    std::size_t found = 0;
    for (int32_t corner = 1; side != 0 && corner <= corners; corner++) {
        const Vector3& end = cornerAt(corner % corners);
        // Corners in the plane are passed over, so a chain that touches it and turns back has no
        // crossing. Sides 1, 0, -1, -1 give corner 1 itself with behind 2, and a point between
        // corners 3 and 0 with behind 4.
        if (SideOf(plane, end) != -side)
            continue;
        side = -side;
        crossings[found++] = {CrossingOf(plane, cornerAt(corner - 1), end), corner};
        if (found == crossings.size())
            return Coincide(crossings[0].point, crossings[1].point) ? std::nullopt : std::optional(crossings);
    }
    return std::nullopt;
}

std::optional<std::array<ChordCrossing, 2>> CrossChords(const Plane& plane, const Path3D& outline)
{
    return CrossChords(plane, outline.knots.Count(), [&](int32_t i) -> const Vector3& { return outline.GetAnchor(i); });
}

// Both stretches lie on the line in which the two planes meet.
bool Overlap(const std::array<ChordCrossing, 2>& a, const std::array<ChordCrossing, 2>& b)
{
    const Vector3 run = a[1].point - a[0].point;
    const Vector3 size(std::fabs(run.x), std::fabs(run.y), std::fabs(run.z));
    // The axis in which the run is longest. As both stretches lie on one line, comparing them
    // along this axis is enough.
    const int axis = size.x >= size.y && size.x > size.z ? 0 : size.y > size.x && size.y > size.z ? 1 : 2;
    const auto [lowA, highA] = std::minmax({a[0].point[axis], a[1].point[axis]});
    const auto [lowB, highB] = std::minmax({b[0].point[axis], b[1].point[axis]});
    // Stretches that only touch don't count: 0 to 5 and 5 to 8 fail, as 5 is more than 4.9999,
    // while 0 to 5 and 4 to 8 pass.
    return lowB <= highA - kLeastOverlap && highB >= lowA + kLeastOverlap;
}

PlanarItem NewPiece(const PlanarRenderItem& whole, std::unique_ptr<Path3D> outline, const Camera& camera)
{
    // The item's plane is on the page while the outline is still in view space, so the start is
    // projected first.
    PlanarItem piece(new PlanarRenderItem(Plane(whole.plane.normal, camera.Project(outline->start))));
    piece->SetOutline(outline.release());
    return piece;
}

ItemHalves CutAt(const PlanarRenderItem& item, const std::array<ChordCrossing, 2>& crossings, const Camera& camera)
{
    const Path3D& whole = *item.outline;
    const auto& [in, out] = crossings;
    // An edge is stroked like the one that it is a part of, and the cut is not.
    const auto appendPart = [&whole](Path3D& path, int32_t corner, const Vector3& end) {
        path.AppendLine(end, whole.knots[corner - 1]->flags & kSegNoStroke);
    };
    const auto appendCorners = [&](Path3D& path, int32_t first, int32_t end) {
        for (int32_t corner = first; corner < end; corner++)
            appendPart(path, corner, whole.GetAnchor(corner));
    };

    // For four corners with in.behind 2 and out.behind 4, this piece runs 0, 1, in, out, 0 and the
    // other 2, 3, out, in, 2. Both keep the direction of the whole.
    std::unique_ptr<Path3D> near(new Path3D(whole.start));
    appendCorners(*near, 1, in.behind);
    appendPart(*near, in.behind, in.point);
    near->AppendLine(out.point, kSegNoStroke);
    appendCorners(*near, out.behind, whole.knots.Count() + 1);

    std::unique_ptr<Path3D> beyond(new Path3D(whole.GetAnchor(in.behind)));
    appendCorners(*beyond, in.behind + 1, out.behind);
    appendPart(*beyond, out.behind, out.point);
    beyond->AppendLine(in.point, kSegNoStroke);
    appendPart(*beyond, in.behind, beyond->start);
    return {NewPiece(item, std::move(near), camera), NewPiece(item, std::move(beyond), camera)};
}

// Where one knot meets the plane; answers the number of points.
int CrossKnot(const Path3D& outline, int32_t index, const Plane& plane, std::array<Vector3, 3>& points)
{
    if (outline.knots[index]->IsCurve()) {
        const Bezier3D curve = outline.GetCurve(index);
        double roots[3];
        const int count = curve.IntersectPlane(plane, roots);
        for (int i = 0; i < count; i++)
            points[i] = curve.PointAt(roots[i]);
        return count;
    }
    const Vector3& from = outline.GetAnchor(index);
    const Vector3& to = outline.GetAnchor(index + 1);
    // An edge that lies wholly in the plane gives no point, but a corner in the plane can be
    // answered by both edges that meet there.
    if (SideOf(plane, from) == SideOf(plane, to))
        return 0;
    points[0] = CrossingOf(plane, from, to);
    return 1;
}

} // namespace

std::vector<Vector3> PointsAround(const Path3D& outline)
{
    constexpr int kSamplesOfCurve = 8;
    std::vector<Vector3> points;
    for (int32_t i = 0; i < outline.knots.Count(); i++) {
        const int samples = outline.knots[i]->IsCurve() ? kSamplesOfCurve : 1;
        for (int sample = 0; sample < samples; sample++)
            points.push_back(outline.knots[i]->Lerp(outline.GetAnchor(i), static_cast<double>(sample) / samples));
    }
    return points;
}

bool ReachThrough(const std::vector<Vector3>& points, const Plane& plane)
{
    const auto isOn = [&plane](int side) {
        return [&plane, side](const Vector3& point) { return SideOf(plane, point) == side; };
    };
    return std::ranges::any_of(points, isOn(1)) && std::ranges::any_of(points, isOn(-1));
}

std::optional<ItemHalves> PlanarRenderItem::SplitByPolygon(const Camera& camera, const Polygon3D& polygon) const
{
    const std::span<const Vector3> vertices = polygon.Vertices();
    if (vertices.size() < 3)
        return std::nullopt;
    const auto own = CrossChords(Plane(polygon.GetNormal(), vertices[0]), *outline);
    if (!own)
        return std::nullopt;
    // This plane is made from the outline, since the item's own plane is already on the page.
    const auto other =
        CrossChords(PlaneOf(*outline), polygon.vertexCount, [&](int32_t i) -> const Vector3& { return vertices[i]; });
    if (!other || !Overlap(*own, *other))
        return std::nullopt;
    return CutAt(*this, *own, camera);
}

std::optional<ItemHalves> PlanarRenderItem::SplitByRegion(const Camera& camera, const Region3D& region) const
{
    const auto own = CrossChords(PlaneOf(region.outline), *outline);
    if (!own || !ReachThrough(PointsAround(region.outline), PlaneOf(*outline)))
        return std::nullopt;
    return CutAt(*this, *own, camera);
}

std::optional<LineSegment3D> RenderItem::RegionIntersectionSegment(const Region3D& region) const
{
    const Plane regionPlane = PlaneOf(region.outline);
    if (!ReachThrough(PointsAround(*outline), regionPlane) ||
        !ReachThrough(PointsAround(region.outline), PlaneOf(*outline)))
        return std::nullopt;
    std::optional<Vector3> first;
    for (int32_t i = 0; i < outline->knots.Count(); i++) {
        std::array<Vector3, 3> points;
        // Neighbouring knots can answer the same corner, so the segment only ends at a point that
        // doesn't coincide with the first.
        for (const Vector3& point : std::span(points.data(), CrossKnot(*outline, i, regionPlane, points))) {
            if (!first)
                first = point;
            else if (!Coincide(*first, point))
                return LineSegment3D{*first, point};
        }
    }
    return std::nullopt;
}
