#include "App/Scene/MeshGeometry/MeshIntersector.h"

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Plane.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>

namespace {

constexpr float kFlatAgainstPlanes = 3;
// Closer to a plane than this, which is what rounding does far from the eye, a point lies in it. A plane that runs
// along the edges of cells, as through the equator of a sphere, then cuts there once and without gaps.
constexpr float kInPlane = 0.02f;
constexpr int32_t kNoDepth = -1;
// A plane that only grazes a surface crosses so few cells that their corners would show. These are split further.
constexpr std::size_t kSegmentsOfRoundCurve = 48;
constexpr int32_t kMostExtraDepth = 2;
constexpr int kCrossingSteps = 2; // from the chord of an edge to the edge itself

Triangle3D Moved(Triangle3D triangle, const Vector3& offset)
{
    for (Vector3* vertex : {&triangle.p0, &triangle.p1, &triangle.p2})
        *vertex = *vertex + offset;
    return triangle;
}

BBox3D Inflated(const BBox3D& box, float by)
{
    const Vector3 margin(by, by, by);
    return {box.min - margin, box.max + margin};
}

// No larger than those that will be cut: the triangles of a larger one may lie far beside a small surface.
template<class Test>
void CollectFlatCells(PatchCell& cell, const Test& isNear, std::vector<PatchCell*>& found)
{
    if (!isNear(cell))
        return;
    if ((cell.flat && cell.depth >= PatchCell::kLeastDepth) || cell.depth >= PatchCell::kDeepest)
        return found.push_back(&cell);
    for (const auto& child : cell.Children(kFlatAgainstPlanes))
        CollectFlatCells(*child, isNear, found);
}

} // namespace

// A plane that cuts the mesh, with what counts as lying in it.
class MeshIntersector::Knife : public Plane {
public:
    Knife(const Plane& plane, BBox3D mesh) : Plane(plane), inPlane(kInPlane)
    {
        mesh.Extend(plane.point);
        inPlane = std::max(inPlane, static_cast<float>(RoundingIn(mesh)));
    }

    double HeightOf(const Vector3& p) const
    {
        const double height = Dot(normal, p - point);
        return std::fabs(height) < inPlane ? 0 : height;
    }

    // Points in the plane count as above it.
    bool Straddles(const PatchCell& cell) const
    {
        const auto below = std::ranges::count_if(cell.points, [this](const Vector3& p) { return HeightOf(p) < 0; });
        return below != 0 && below != std::ssize(cell.points);
    }

    // Rounding decides whether such a triangle is crossed; a little beside the plane it surely is.
    bool HoldsEdgeOf(const Triangle3D& triangle) const
    {
        const Vector3* const vertices[] = {&triangle.p0, &triangle.p1, &triangle.p2};
        return std::ranges::count_if(vertices, [this](const Vector3* p) { return HeightOf(*p) == 0; }) == 2;
    }

    // Whether the other plane lies in this one as far as the mesh reaches, but for rounding. That turns the plane of a
    // small face, which is then far off at the other end of a large mesh, but hardly moves it: the top of a sheet does
    // not lie in the table below.
    bool Holds(const Plane& other, const BBox3D& mesh) const
    {
        constexpr double kMostTurn = 30, kMostGap = 6; // in roundings
        const double side = Dot(normal, other.normal) < 0 ? -1 : 1;
        const double turn = (normal - other.normal * side).Length() * (mesh.max - mesh.min).Length() / 2;
        const Vector3 middle = mesh.GetCenter();
        const double gap = Dot(normal, middle - point) - side * Dot(other.normal, middle - other.point);
        const double rounding = RoundingIn(mesh);
        return turn < kMostTurn * rounding && std::fabs(gap) < kMostGap * rounding;
    }

    float inPlane;
};

MeshIntersector::MeshIntersector(const PatMesh& mesh, PtrListOfPath2D& curves)
    : mesh(mesh),
      curves(curves),
      cells(mesh, kFlatAgainstPlanes)
{
}

void MeshIntersector::IntersectPlane(const Plane& plane)
{
    const Knife knife(plane, mesh.GetBounds());
    const auto isCrossed = [&](PatchCell& cell) {
        ParamSegments segments;
        AddCellSegments(cell, knife, segments);
        return !segments.empty();
    };
    CutAtDepthOf(
        knife, [&knife](PatchCell& cell) { return knife.Straddles(cell); }, isCrossed);
}

void MeshIntersector::IntersectPolygon(const Polygon3D& polygon)
{
    if (polygon.vertexCount < 3)
        return;
    const Plane plane(polygon.GetNormal(), polygon.vertices[0]);
    IntersectFace(polygon, plane, [&](const Triangle3D& triangle, TriangleCut& cut) {
        return triangle.CrossPolygon(polygon.vertices, polygon.vertexCount, plane, cut);
    });
}

void MeshIntersector::IntersectRegion(const Region3D& region)
{
    const Plane plane(region.GetNormal(), region.outline.start);
    IntersectFace(region, plane, [&](const Triangle3D& triangle, TriangleCut& cut) {
        return triangle.CrossPath3D(region.outline, plane, cut);
    });
}

void MeshIntersector::IntersectFace(const FlatSurface& face, const Plane& plane, const TriangleTest& crosses)
{
    const Knife knife(plane, mesh.GetBounds());
    Matrix4 level; // in this frame the bounds of the face are tight
    level.RotateBetween({0, 1, 0}, plane.normal);
    const std::unique_ptr<Surface3D> levelled(face.CloneGeometry());
    levelled->TransformPoints(level);
    const BBox3D bounds = Inflated(face.GetBounds(), knife.inPlane),
                 levelBounds = Inflated(levelled->GetBounds(), knife.inPlane);

    const auto isNear = [&](PatchCell& cell) {
        if (!cell.GetBounds().Overlaps(bounds))
            return false;
        const BBox3D levelCell = cell.GetBoundsIn(level);
        const bool liesInPlane = levelCell.max.y - levelCell.min.y < knife.inPlane; // however finely it is split
        return !liesInPlane && levelCell.Overlaps(levelBounds);
    };
    const auto isCrossedInside = [&](const Triangle3D& triangle) {
        TriangleCut cut;
        const auto end = [&](int i) { return triangle.InterpolateParams(cut.params[i].x, cut.params[i].y); };
        return crosses(triangle, cut) && !SegmentOnMeshBorder(mesh.GetMapExtent(), {end(0), end(1)});
    };
    const Vector3 aside = plane.normal * (2.0 * knife.inPlane);
    const auto isCrossed = [&](PatchCell& cell) {
        return std::ranges::any_of(cell.Triangles(), [&](const auto& triangle) {
            return isCrossedInside(*triangle) ||
                   (knife.HoldsEdgeOf(*triangle) &&
                    (isCrossedInside(Moved(*triangle, aside)) || isCrossedInside(Moved(*triangle, -aside))));
        });
    };
    CutAtDepthOf(knife, isNear, isCrossed);
}

// Only cells of one size give segments whose ends meet. The smallest flat cell that is crossed sets it.
void MeshIntersector::CutAtDepthOf(const Knife& knife, const CellTest& isNear, const CellTest& isCrossed)
{
    std::vector<PatchCell*> flatCells;
    for (PatchCell* root : cells)
        CollectFlatCells(*root, isNear, flatCells);
    int32_t depth = kNoDepth;
    for (PatchCell* cell : flatCells)
        if (cell->depth > depth && isCrossed(*cell))
            depth = cell->depth;
    if (depth == kNoDepth)
        return;
    // Solids in a row have faces in one plane. Between a cut along each, rounding would leave slivers.
    const BBox3D bounds = mesh.GetBounds();
    const auto isSame = [&](const Cut& cut) { return cut.depth >= depth && knife.Holds(cut.plane, bounds); };
    if (std::ranges::any_of(cuts, isSame))
        return;
    cuts.push_back({knife, depth});

    ParamSegments segments;
    for (int32_t more = 0; more <= kMostExtraDepth && segments.size() < kSegmentsOfRoundCurve; more++) {
        segments.clear();
        for (PatchCell* root : cells)
            UniformSegmentsAtLevel(*root, knife, depth + more, segments);
    }
    JoinSegmentsIntoPaths(segments, curves);
}

void MeshIntersector::UniformSegmentsAtLevel(PatchCell& cell, const Knife& knife, int32_t depth,
                                             ParamSegments& segments) const
{
    if (!knife.Straddles(cell))
        return;
    if (cell.depth == depth)
        return AddCellSegments(cell, knife, segments);
    for (const auto& child : cell.Children(kFlatAgainstPlanes))
        UniformSegmentsAtLevel(*child, knife, depth, segments);
}

// Whether an edge is crossed, the heights of its ends decide, so that neighbours agree about it. Where, the surface
// tells: the edge itself may be curved.
Point2D MeshIntersector::CrossingBetween(const Point2D& from, double height, const Point2D& to, double otherHeight,
                                         const Knife& knife) const
{
    double low = 0, high = 1;
    for (int step = 0; step < kCrossingSteps; step++) {
        const double middle = std::lerp(low, high, height / (height - otherHeight));
        const double found = knife.HeightOf(mesh.PointAtParam(Interpolate(from, to, middle)));
        if ((found < 0) == (height < 0)) {
            low = middle;
            height = found;
        } else {
            high = middle;
            otherHeight = found;
        }
    }
    return Interpolate(from, to, std::lerp(low, high, height / (height - otherHeight)));
}

void MeshIntersector::AddCellSegments(const PatchCell& cell, const Knife& knife, ParamSegments& segments) const
{
    constexpr int kCorners = 4;
    double heights[kCorners];
    for (int corner = 0; corner < kCorners; corner++)
        heights[corner] = knife.HeightOf(cell.CornerPoint(corner));

    Point2D crossings[kCorners];
    int count = 0;
    for (const int from : {3, 0, 1, 2}) { // four crossings pair up on both sides of the triangles' diagonal
        const int to = (from + 1) % kCorners;
        if ((heights[from] < 0) != (heights[to] < 0))
            crossings[count++] = CrossingBetween(cell.origin + cell.corners[from], heights[from],
                                                 cell.origin + cell.corners[to], heights[to], knife);
    }
    for (int i = 0; i < count; i += 2) {
        const ParamSegment segment{crossings[i], crossings[i + 1]};
        if (segment.start != segment.end && !SegmentOnMeshBorder(mesh.GetMapExtent(), segment))
            segments.push_back(segment);
    }
}
