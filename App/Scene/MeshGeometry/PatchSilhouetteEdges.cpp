#include "App/Scene/MeshGeometry/PatchSilhouette.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"

#include <algorithm>
#include <unordered_map>

namespace {

constexpr double kLeastNoise = 0.08;
constexpr double kRoundingOfCoefficients = 1e-5; // of the distance from the eye
constexpr double kRoundingOfRoots = 1e-3;        // a silhouette through a corner may seem to pass beside it
constexpr float kNearEdgeStart = 0.002f;         // roots beyond these belong to an edge that vanishes there
constexpr float kNearEdgeEnd = 0.999f;
constexpr double kEdgeOn = 0.03; // a cosine: an edge whose ends lie on a silhouette may leave it in between

// Control points are floats, so the error of a polynomial grows with the patch and with its distance.
double NoiseOf(const BezierPatch& patch, const Camera& camera)
{
    BBox3D box;
    patch.GetBounds(box);
    const double distance = std::max(box.min.Length(), box.max.Length());
    const double ofNormal = kRoundingOfCoefficients * distance * (box.max - box.min).Length();
    return std::max(kLeastNoise, camera.IsPerspective() ? ofNormal * distance : ofNormal);
}

// The edges that meet this one where its parameter is 0 and 1.
PatchEdge EdgeAtStart(PatchEdge edge)
{
    return AxisAlong(edge) ? kEdgeV0 : kEdgeU0;
}

PatchEdge EdgeAtEnd(PatchEdge edge)
{
    return OppositeEdge(EdgeAtStart(edge));
}

// The two edges that meet in a corner.
PatchEdge EdgeOfConstantU(int corner)
{
    return kPatchCorners[corner].x == 0 ? kEdgeU0 : kEdgeU1;
}

PatchEdge EdgeOfConstantV(int corner)
{
    return kPatchCorners[corner].y == 0 ? kEdgeV0 : kEdgeV1;
}

float Snapped(float parameter)
{
    return parameter < kSnapToEdge ? 0 : parameter > 1 - kSnapToEdge ? 1 : parameter;
}

bool IsCorner(const Point2D& place)
{
    return std::ranges::count(kPatchCorners, place) != 0;
}

bool ShareAnEdge(const PatchBoundaryPoint& a, const PatchBoundaryPoint& b)
{
    return std::ranges::any_of(kPatchEdges, [&](PatchEdge edge) { return a.LiesOn(edge) && b.LiesOn(edge); });
}

} // namespace

PatchSilhouette::PatchSilhouette(const BezierPatch& patch, const Camera& camera)
    : patch(patch),
      camera(camera),
      noise(NoiseOf(patch, camera))
{
}

std::vector<PatchSilhouette> PatchSilhouette::OfMesh(const PatMesh& mesh, const Camera& camera)
{
    std::vector<PatchSilhouette> all;
    all.reserve(mesh.Patches().size());
    std::unordered_map<const BezierPatch*, PatchSilhouette*> ofPatch;
    for (const BezierPatch* patch : mesh.Patches())
        ofPatch[patch] = &all.emplace_back(PatchSilhouette(*patch, camera));
    for (PatchSilhouette& one : all)
        for (const PatchEdge edge : kPatchEdges)
            one.neighbours[edge] = ofPatch[one.patch.neighbours[edge]];
    return all;
}

bool PatchSilhouette::IsCollapsed(PatchEdge edge) const
{
    return patch.flags & PatchEdgeFlag(kPatchEdgeCollapsed0, edge);
}

bool PatchSilhouette::WrapsAround(PatchEdge edge) const
{
    const int across = 1 - AxisAlong(edge);
    const float step = neighbours[edge]->patch.paramOrigin[across] - patch.paramOrigin[across];
    return LevelOf(edge) == 0 ? step >= 0 : step <= 0;
}

bool PatchSilhouette::Vanishes(Polynomial polynomial) const
{
    return polynomial.IsZero(noise);
}

// --- The roots on the edges

void PatchSilhouette::ComputeEdge(PatchEdge edge)
{
    edgePolynomials[edge] = patch.IsoPolynomial(AxisAlong(edge) ? kConstantU : kConstantV, camera, LevelOf(edge));
    onSilhouette[edge] = IsCollapsed(edge) || Vanishes(edgePolynomials[edge]);
}

void PatchSilhouette::ComputeEdgeSilhouettes()
{
    patch.UpdateEdgeFlags();
    ComputeEdge(kEdgeU0);
    ComputeEdge(kEdgeV0);
    for (const PatchEdge edge : {kEdgeV1, kEdgeU1})
        if (!neighbours[edge])
            ComputeEdge(edge);
}

void PatchSilhouette::InheritEdgeSilhouettes()
{
    for (const PatchEdge edge : {kEdgeV1, kEdgeU1})
        if (neighbours[edge])
            onSilhouette[edge] = neighbours[edge]->onSilhouette[OppositeEdge(edge)];
    for (const PatchEdge edge : {kEdgeV1, kEdgeU1})
        if (!neighbours[edge])
            AddEdgeRoots(edge);
    AddEdgeRoots(kEdgeU0);
    AddEdgeRoots(kEdgeV0);
}

void PatchSilhouette::AddEdgeRoots(PatchEdge edge)
{
    if (onSilhouette[edge])
        return;
    double roots[Polynomial::kMaxDegree];
    const int count = edgePolynomials[edge].RootsInInterval(roots, -kRoundingOfRoots, 1 + kRoundingOfRoots);
    for (int i = 0; i < count; i++) {
        const float root = static_cast<float>(roots[i]);
        const bool isRepeated = std::count(roots, roots + i, roots[i]) != 0;
        const bool belongsToOtherEdge = (root <= kNearEdgeStart && onSilhouette[EdgeAtStart(edge)]) ||
                                        (root >= kNearEdgeEnd && onSilhouette[EdgeAtEnd(edge)]);
        if (!isRepeated && !belongsToOtherEdge)
            boundaryPoints.push_back({PointOnEdge(edge, Snapped(root)), edge});
    }
}

void PatchSilhouette::ShareNeighbourEdges()
{
    for (const PatchEdge edge : {kEdgeV1, kEdgeU1}) {
        if (!neighbours[edge])
            continue;
        edgePolynomials[edge] = neighbours[edge]->edgePolynomials[OppositeEdge(edge)];
        CopyNeighbourEdgePoints(edge);
    }
}

void PatchSilhouette::CopyNeighbourEdgePoints(PatchEdge edge)
{
    const Points theirs = neighbours[edge]->boundaryPoints; // a patch may be its own neighbour
    for (const PatchBoundaryPoint& point : theirs)
        if (point.side == OppositeEdge(edge))
            boundaryPoints.push_back({PointOnEdge(edge, point.place[AxisAlong(edge)]), edge, point.flags});
}

// --- Corners

// A silhouette through the corner itself, or along a crease that ends in it, leaves no root on the edges: the
// same edge has one sign here and the other in the neighbour.
bool PatchSilhouette::ChangesSignAtCorner(int corner) const
{
    const auto changesAcross = [&](PatchEdge crossed, PatchEdge followed) {
        const PatchSilhouette* const next = neighbours[crossed];
        const double here = LevelOf(crossed);
        return next && !onSilhouette[followed] && !next->onSilhouette[followed] &&
               edgePolynomials[followed].Eval(here) * next->edgePolynomials[followed].Eval(1 - here) < 0;
    };
    const PatchEdge uEdge = EdgeOfConstantU(corner), vEdge = EdgeOfConstantV(corner);
    return !IsCollapsed(uEdge) && !IsCollapsed(vEdge) && (changesAcross(uEdge, vEdge) || changesAcross(vEdge, uEdge));
}

void PatchSilhouette::ResolveCorners()
{
    for (int corner = 0; corner < kPatchEdgeCount; corner++) {
        const PatchBoundaryPoint point{kPatchCorners[corner], kPatchEdges[corner], kPointThroughCorner};
        const auto isBeside = [&point](const PatchBoundaryPoint& other) { return ShareAnEdge(point, other); };
        const bool isAccountedFor = boundaryPoints.size() >= 2 && std::ranges::any_of(boundaryPoints, isBeside);
        if (ChangesSignAtCorner(corner) && !isAccountedFor)
            boundaryPoints.push_back(point);
    }
    MergeDuplicatePoints();

    for (PatchBoundaryPoint& point : boundaryPoints)
        if (IsCorner(point.place))
            point.flags |= kPointAtCorner;
    for (const PatchEdge edge : kPatchEdges) {
        const auto endsEdge = [edge](const PatchBoundaryPoint& p) {
            return (p.flags & kPointAtCorner) && p.LiesOn(edge);
        };
        const Point2D middle = patch.paramOrigin + PointOnEdge(edge, 0.5f);
        if (std::ranges::count_if(boundaryPoints, endsEdge) == 2 &&
            std::fabs(FacingAt(patch, camera, middle)) < kEdgeOn)
            onSilhouette[edge] = true;
    }
}

// Curves have two ends: of three points, two on the same edge are taken for one, and a corner gives way. But where a
// whole edge vanishes, the fourth end lies on it.
void PatchSilhouette::MergeDuplicatePoints()
{
    const bool hasOneTooMany = boundaryPoints.size() == 3 && !std::ranges::count(onSilhouette, true);
    Points kept;
    for (const PatchBoundaryPoint& point : boundaryPoints) {
        const auto same = std::ranges::find_if(kept, [&](const PatchBoundaryPoint& other) {
            return hasOneTooMany ? ShareAnEdge(point, other) : point.place == other.place;
        });
        if (same == kept.end()) {
            kept.push_back(point);
            continue;
        }
        const uint32_t flags = same->flags | point.flags;
        if (hasOneTooMany && IsCorner(same->place))
            *same = point;
        same->flags = flags;
    }
    boundaryPoints = std::move(kept);
}
