/*
 * Turns the edges of one patch that bound regions into directed border pieces in the mesh's
 * parameters, each a single line segment. An edge is chosen and flagged first, then cut at its
 * stops, and each stretch between two stops is tested on its own for whether it must be stroked
 * after all. It reads the crossings and edge states gathered by the earlier passes and changes
 * none of them, so those passes must be finished on all patches.
 */
#include "App/Scene/MeshGeometry/PatchSilhouette.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/Surfaces/FlatSurface.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr float kSameStop = 0.001f; // of both sides

// 0 for a surface that lies edge-on. Turned by a right angle, one is off by the rounding of the matrix.
uint32_t SideSeen(double facing)
{
    constexpr double kRounding = 1e-4;
    // Negative values face the eye: -0.5 gives kRegionFront, 0.5 kRegionBack, and 0.00005 gives 0,
    // which differs from both.
    return std::fabs(facing) < kRounding ? 0u : facing < 0 ? kRegionFront : kRegionBack;
}

} // namespace

bool PatchSilhouette::IsSeam(PatchEdge edge) const
{
    // Reads the neighbour unchecked, so callers must know that there is one. A crease flag on
    // either patch is enough, but it counts only for edges along which u varies.
    const bool isCrease = AxisAlong(edge) == 0 && ((patch.flags | neighbours[edge]->patch.flags) & kPatchCreaseEdges);
    return isCrease || WrapsAround(edge);
}

void PatchSilhouette::TraceBoundary(PtrListOfPath2D& pieces) const
{
    for (const PatchEdge edge : kPatchEdges) {
        // Inside the mesh a region simply continues over such an edge, so a piece here would cut
        // it in two.
        if (neighbours[edge] && !onSilhouette[edge] && !IsSeam(edge))
            continue;
        const bool goesOnSmoothly = neighbours[edge] || (patch.flags & PatchEdgeFlag(kPatchEdgeSmooth0, edge));
        uint32_t flags = kSegOnPatchBorder;
        if (onSilhouette[edge])
            flags |= kSegOnSilhouetteEdge;
        else if (goesOnSmoothly)
            flags |= kSegNoStroke;
        if (IsCollapsed(edge))
            flags |= kSegOnCollapsedEdge;
        EmitBoundaryPieces(edge, flags, pieces);
    }
}

// Across a seam the mesh itself goes on.
EdgeBeyond PatchSilhouette::BeyondOf(PatchEdge edge) const
{
    return neighbours[edge] ? EdgeBeyond{&neighbours[edge]->patch, OppositeEdge(edge)} : patch.beyond[edge];
}

// Where a silhouette meets the edge, on either side of it.
std::vector<float> PatchSilhouette::StopsAlong(PatchEdge edge) const
{
    std::vector<float> stops = {0, 1};
    for (const PatchBoundaryPoint& point : boundaryPoints)
        if (point.side == edge)
            stops.push_back(point.place[AxisAlong(edge)]);
    // Crossings shared with a mesh neighbour are already among the boundary points; a patch
    // recorded as lying beyond the edge has to be solved here. If it runs the other way, its root
    // 0.2 is the stop 0.8.
    if (const EdgeBeyond other = patch.beyond[edge]; other.patch) {
        const IsoDirection direction = AxisAlong(other.edge) ? kConstantU : kConstantV;
        double roots[Polynomial::kMaxDegree];
        const int count =
            other.patch->IsoPolynomial(direction, camera, LevelOf(other.edge)).RootsInInterval(roots, 0, 1);
        for (const double root : std::span(roots, roots + count)) {
            const auto stop = static_cast<float>(other.runsBack ? 1 - root : root);
            if (std::ranges::none_of(stops, [stop](float known) { return std::fabs(known - stop) < kSameStop; }))
                stops.push_back(stop);
        }
    }
    std::ranges::sort(stops);
    return stops;
}

// Whether the eye sees another side of the surface beyond the edge there, or none.
bool PatchSilhouette::TurnsAwayAt(PatchEdge edge, float along) const
{
    const auto seenBeside = [this](const BezierPatch& side, PatchEdge border, float place) {
        // On the border itself, smoothly joined surfaces would show the same side, so each is
        // sampled a little inside: at 0.99 for an edge of level 1.
        Point2D inside = PointOnEdge(border, place);
        inside[1 - AxisAlong(border)] += LevelOf(border) == 0 ? kSnapToEdge : -kSnapToEdge;
        return SideSeen(FacingAt(side, camera, side.paramOrigin + inside));
    };
    const EdgeBeyond other = BeyondOf(edge);
    if (other.patch)
        return seenBeside(patch, edge, along) !=
               seenBeside(*other.patch, other.edge, other.runsBack ? 1 - along : along);
    const Vector3 border = patch.PointAt(patch.paramOrigin + PointOnEdge(edge, along));
    return other.face && seenBeside(patch, edge, along) != SideSeen(FacingAt(other.face->GetNormal(), camera, border));
}

void PatchSilhouette::EmitBoundaryPieces(PatchEdge edge, uint32_t segmentFlags, PtrListOfPath2D& pieces) const
{
    std::vector<float> stops = StopsAlong(edge);
    // Keeps the region on the right: an edge that starts at a corner with 1 turns the stops 0,
    // 0.3, 1 into 1, 0.3, 0.
    if (kPatchCorners[edge][AxisAlong(edge)] != 0)
        std::ranges::reverse(stops);

    for (std::size_t i = 1; i < stops.size(); i++) {
        const Point2D from = patch.paramOrigin + PointOnEdge(edge, stops[i - 1]);
        const Point2D to = patch.paramOrigin + PointOnEdge(edge, stops[i]);
        // A crossing snapped to a corner repeats the stop 0 or 1.
        if (from == to)
            continue;
        // The visible side changes only at stops, so the middle speaks for the whole stretch: 0.65
        // for 0.3 to 1.
        const bool isOutline = (segmentFlags & kSegNoStroke) && TurnsAwayAt(edge, (stops[i - 1] + stops[i]) / 2);
        Path2D* const piece = new Path2D(from);
        pieces.Append(piece);
        piece->AppendNew(new LineSegment2D(to, isOutline ? segmentFlags & ~kSegNoStroke : segmentFlags));
        piece->flags |= kPathPatchBorder;
    }
}
