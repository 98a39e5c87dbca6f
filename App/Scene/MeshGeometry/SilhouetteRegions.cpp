#include "App/Geometry/View/Camera.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/JoinOpenContours.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "App/Scene/MeshGeometry/SampledSilhouettes.h"

#include <algorithm>
#include <memory>

namespace {

// The passes go wrong where a silhouette grazes a corner, an edge or a pole. Then they run again on the mesh
// turned a little, in degrees about x and y. A silhouette is where the picture is widest, so that moves
// the outline only by the square of the angle: a four-thousandth of the radius at first.
constexpr Point2D kTurnsAside[] = {{1.0f, 0.7f}, {-0.7f, 1.0f}, {-1.3f, -1.5f}, {1.6f, -1.2f}};
// Sampled silhouettes are coarse, and leave folds in the regions: a spot beside a pole is not worth that.
constexpr double kTolerableFlaw = 0.05; // in patches
constexpr double kRectangular = 0.999;  // of its bounds, covered by a region
constexpr Point2D kFacingProbes[] = {{0, 0}, {0.6f, 0.2f}, {-0.2f, 0.6f}, {-0.6f, -0.2f}, {0.2f, -0.6f}}; // in radii

using Poll = void (*)();

void RunPasses(const PatMesh& mesh, const Camera& camera, Poll poll, PtrListOfPath2D& pieces)
{
    std::vector<PatchSilhouette> patches = PatchSilhouette::OfMesh(mesh, camera);
    for (const auto pass : {&PatchSilhouette::ComputeEdgeSilhouettes, &PatchSilhouette::InheritEdgeSilhouettes,
                            &PatchSilhouette::ShareNeighbourEdges, &PatchSilhouette::ResolveCorners})
        for (PatchSilhouette& patch : patches)
            (patch.*pass)();

    for (PatchSilhouette& patch : patches) {
        poll();
        patch.TraceSilhouettes(pieces);
    }
    for (const PatchSilhouette& patch : patches)
        patch.TraceBoundary(pieces);
}

bool IsRectangle(const Path2D& contour, double area)
{
    const Point2D size = contour.GetBounds().MaxCorner() - contour.GetBounds().MinCorner();
    return area >= kRectangular * size.x * size.y;
}

// By several points: in any one, such as the corner of a patch, the surface may be turned a little past the silhouette.
Facing FacingWithin(const InnerCircle& circle, const PatMesh& mesh, const Camera& camera)
{
    double sum = 0;
    for (const Point2D& probe : kFacingProbes)
        sum += FacingAt(mesh, camera, circle.centre + probe * circle.radius);
    return sum < 0 ? kRegionFront : kRegionBack;
}

// The parameter plane of a mesh, divided along its silhouettes.
class Division {
public:
    Division(const PatMesh& mesh, const Camera& camera, const PtrListOfPath2D& pieces, Poll poll);

    PtrListOfPath2D contours; // with their facing; an inner silhouette is there in both directions
    std::unique_ptr<FaceRecordList> regions = std::make_unique<FaceRecordList>();
};

Division::Division(const PatMesh& mesh, const Camera& camera, const PtrListOfPath2D& pieces, Poll poll)
{
    JoinOpenContours(pieces, contours);
    std::vector<Point2D> interiorPoints;
    std::vector<float> areas;
    for (Path2D* contour : contours) {
        auto region = std::make_unique<FaceRecord>(contour->Clone());
        const InnerCircle inside = InnerCircleOf(*region);
        for (Path2D* outline : {contour, region->outline})
            SetFacing(*outline, FacingWithin(inside, mesh, camera));
        const double area = contour->SignedArea();
        if (area < kMinRegionArea)
            continue;
        poll();
        interiorPoints.push_back(inside.centre);
        areas.push_back(static_cast<float>(area));
        if ((mesh.flags & kSurfaceStraightAlongV) && IsRectangle(*contour, area))
            region->outline->flags |= kPathRect;
        regions->Append(region.release());
    }
    regions->AddNestedHoles(interiorPoints.data(), areas.data());
    for (const FaceRecord* region : *regions)
        if (!region->holes.IsEmpty()) // the circle may have lain in one of them
            SetFacing(*region->outline, FacingWithin(InnerCircleOf(*region), mesh, camera));
}

std::unique_ptr<PatMesh> TurnedAside(const PatMesh& mesh, const Point2D& angles)
{
    const Vector3 centre = mesh.GetBounds().GetCenter();
    Matrix4 turn;
    turn.TranslateByVector(-centre);
    turn.RotateX(angles.x);
    turn.RotateY(angles.y);
    turn.TranslateByVector(centre);
    std::unique_ptr<PatMesh> turned(mesh.CloneGeometry());
    turned->TransformPoints(turn);
    return turned;
}

// The first division that is right, or else the one that is least wrong.
std::unique_ptr<Division> Divide(const PatMesh& mesh, const Camera& camera, Poll poll)
{
    const FacingSamples samples(mesh, camera);
    std::unique_ptr<Division> best;
    double leastFlaw = 0;
    const auto isRight = [&](const PatMesh& seen, auto trace) {
        PtrListOfPath2D pieces;
        trace(seen, camera, pieces);
        auto division = std::make_unique<Division>(seen, camera, pieces, poll);
        if (const double flaw = samples.FlawOf(*division->regions); !best || flaw < leastFlaw) {
            best = std::move(division);
            leastFlaw = flaw;
        }
        return leastFlaw == 0;
    };
    const auto byPasses = [poll](const PatMesh& seen, const Camera& eye, PtrListOfPath2D& pieces) {
        RunPasses(seen, eye, poll, pieces);
    };
    const auto isRightAside = [&](const Point2D& angles) { return isRight(*TurnedAside(mesh, angles), byPasses); };
    if (!isRight(mesh, byPasses) && std::ranges::none_of(kTurnsAside, isRightAside) && leastFlaw > kTolerableFlaw)
        isRight(mesh, TraceSampledSilhouettes);
    return best;
}

} // namespace

FaceRecordList& PatMesh::BuildSilhouetteRegions(const Camera& camera)
{
    if (!regionCache)
        regionCache = Divide(*this, camera, [] { PollRenderCancel(); })->regions.release();
    return *regionCache;
}

void PatMesh::BuildSilhouetteContours(const Camera& camera, PtrListOfPath2D& contours) const
{
    const std::unique_ptr<Division> division = Divide(*this, camera, [] {});
    while (Path2D* const contour = division->contours.PopFront()) {
        if (contour->flags & kRegionFront)
            contours.Append(contour);
        else
            contours.Prepend(contour);
    }
}
