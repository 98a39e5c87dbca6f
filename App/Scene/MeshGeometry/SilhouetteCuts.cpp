#include "App/Scene/MeshGeometry/SilhouetteCuts.h"

#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"

#include <optional>
#include <utility>

namespace {

constexpr double kCollinear = 0.95;      // the cosine between two directions on the page
constexpr float kOffset = 20;            // of a point that is made up to span a plane
constexpr std::size_t kFewCrossings = 8; // of a region; a curve that runs along its outline has far more, by chance
constexpr double kThin = 0.2;            // units of the page; what is thinner is not seen

bool ProjectsNearlyCollinear(const Camera& camera, const Vector3& p1, const Vector3& p2, const Vector3& p3)
{
    const auto directionTo = [&](const Vector3& p) {
        return Normalized(Point2DFromPoint3D(camera.Project(p) - camera.Project(p1)));
    };
    return std::fabs(Dot(directionTo(p2), directionTo(p3))) >= kCollinear;
}

// Beside the line through the two.
Vector3 OffsetPointForPlane(const Vector3& p1, const Vector3& p2)
{
    return p1 + (std::fabs(p1.x - p2.x) < std::fabs(p1.y - p2.y) ? Vector3(kOffset, 0, 0) : Vector3(0, kOffset, 0));
}

ParamSegment SegmentOf(const Path2D& polyline, int32_t index)
{
    return {polyline.GetAnchor(index), polyline.GetAnchor(index + 1)};
}

class PlaneFinder {
public:
    PlaneFinder(const PatMesh& mesh, const Camera& camera) : mesh(mesh), camera(camera) {}

    void Visit(const Path2D& outline, const Path2D& curve);
    void Finish();

    std::vector<Plane> planes;

private:
    struct Crossing {
        Point2D point;
        Point2D neighbour; // another point of the outline
        int32_t part;      // of the curve
    };

    bool LiesOnSeam(const ParamSegment& segment) const;
    std::vector<Crossing> FindCrossings(const Path2D& outline, const Path2D& curve) const;
    bool StaysOnOutline(const Path2D& curve, const Crossing& from, const Crossing& to) const;
    bool RunsAlongOutline(const Path2D& curve, const std::vector<Crossing>& crossings) const;
    void PairLeftOver(const Crossing& crossing, const Path2D& outline, const Path2D& curve);
    void AddPlane(const Point2D& first, const Crossing& second);

    const PatMesh& mesh;
    const Camera& camera;
    std::optional<Point2D> held; // a crossing of a curve that goes on beyond a seam
};

bool PlaneFinder::LiesOnSeam(const ParamSegment& segment) const
{
    const auto liesAt = [&segment](int axis, float level) {
        return std::fabs(segment.start[axis] - level) < kSamePoint && std::fabs(segment.end[axis] - level) < kSamePoint;
    };
    return (mesh.IsClosedInU() && (liesAt(0, 0) || liesAt(0, mesh.extentU))) ||
           (mesh.IsClosedInV() && (liesAt(1, 0) || liesAt(1, mesh.extentV)));
}

// In the order of the outline.
std::vector<PlaneFinder::Crossing> PlaneFinder::FindCrossings(const Path2D& outline, const Path2D& curve) const
{
    std::vector<Crossing> crossings;
    for (int32_t i = 0; i < outline.segments.Count(); i++) {
        const ParamSegment edge = SegmentOf(outline, i);
        const bool isMereSeam = LiesOnSeam(edge) && !(outline.segments[i]->flags & kSegOnSilhouetteEdge);
        if (isMereSeam || !curve.GetBounds().SegmentHits(edge.start, edge.end))
            continue;
        for (int32_t k = 0; k < curve.segments.Count(); k++) {
            Point2D point;
            if (IntersectSegments2D(edge, SegmentOf(curve, k), point) &&
                (crossings.empty() || !Coincide(point, crossings.back().point)))
                crossings.push_back({point, Coincide(point, edge.start) ? edge.end : edge.start, k});
        }
    }
    return crossings;
}

bool PlaneFinder::StaysOnOutline(const Path2D& curve, const Crossing& from, const Crossing& to) const
{
    const auto onPage = [this](const Point2D& p) { return Point2DFromPoint3D(camera.Project(mesh.PointAtParam(p))); };
    const Point2D start = onPage(from.point), line = onPage(to.point) - start;
    const Point2D middle = onPage(curve.GetAnchor((from.part + to.part + 1) / 2)) - start;
    return std::fabs(Cross(line, middle)) < kThin * line.Length();
}

// The angles between the two don't tell: a curve that sways around an outline, and needs the planes, may cross it
// just as flatly.
bool PlaneFinder::RunsAlongOutline(const Path2D& curve, const std::vector<Crossing>& crossings) const
{
    if (crossings.size() <= kFewCrossings)
        return false;
    std::size_t staying = 0;
    for (std::size_t i = 1; i < crossings.size(); i++)
        staying += StaysOnOutline(curve, crossings[i - 1], crossings[i]);
    return 2 * staying > crossings.size();
}

void PlaneFinder::Visit(const Path2D& outline, const Path2D& curve)
{
    const std::vector<Crossing> crossings = FindCrossings(outline, curve);
    if (RunsAlongOutline(curve, crossings))
        return;
    for (std::size_t i = 1; i < crossings.size(); i += 2)
        AddPlane(crossings[i - 1].point, crossings[i]);
    if (crossings.size() % 2)
        PairLeftOver(crossings.back(), outline, curve);
}

// The curve has an end in the region.
void PlaneFinder::PairLeftOver(const Crossing& crossing, const Path2D& outline, const Path2D& curve)
{
    const Point2D end = outline.Contains(curve.start) != kPointOutside ? curve.start : curve.GetEndPoint();
    if (outline.Contains(end) == kPointOutside)
        return;
    if (!LiesOnSeam({end, end}))
        AddPlane(end, crossing);
    else if (held)
        AddPlane(*std::exchange(held, std::nullopt), crossing);
    else
        held = crossing.point;
}

void PlaneFinder::Finish()
{
    if (held)
        planes.emplace_back(Vector3(0, 0, 1), mesh.PointAtParam(*held));
}

void PlaneFinder::AddPlane(const Point2D& first, const Crossing& second)
{
    const Vector3 p1 = mesh.PointAtParam(first), p2 = mesh.PointAtParam(second.point);
    const Vector3 p3 = mesh.PointAtParam(second.neighbour);
    // Through both crossings in any case: a cut that passes beside one parts nothing there.
    planes.emplace_back(p1, p2, ProjectsNearlyCollinear(camera, p1, p2, p3) ? OffsetPointForPlane(p1, p2) : p3);
}

} // namespace

std::vector<Plane> PlanesAtSilhouetteCrossings(PatMesh& mesh, const PtrList<Path2D>& curves, const Camera& camera,
                                               bool cullsBack)
{
    PlaneFinder finder(mesh, camera);
    for (const FaceRecord* region : mesh.BuildSilhouetteRegions(camera)) {
        if (cullsBack && FacingOf(*region) == kRegionBack)
            continue;
        for (const Path2D* curve : curves)
            finder.Visit(*region->outline, *curve);
    }
    finder.Finish();
    return std::move(finder.planes);
}
