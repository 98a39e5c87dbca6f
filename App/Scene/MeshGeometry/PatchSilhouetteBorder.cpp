#include "App/Scene/MeshGeometry/PatchSilhouette.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Mesh/BezierPatch.h"

#include <algorithm>

bool PatchSilhouette::IsSeam(PatchEdge edge) const
{
    const bool isCrease = AxisAlong(edge) == 0 && ((patch.flags | neighbours[edge]->patch.flags) & kPatchCreaseEdges);
    return isCrease || WrapsAround(edge);
}

void PatchSilhouette::TraceBoundary(PtrListOfPath2D& pieces) const
{
    for (const PatchEdge edge : kPatchEdges) {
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

void PatchSilhouette::EmitBoundaryPieces(PatchEdge edge, uint32_t segmentFlags, PtrListOfPath2D& pieces) const
{
    const int axis = AxisAlong(edge);
    std::vector<float> stops = {0, 1};
    for (const PatchBoundaryPoint& point : boundaryPoints)
        if (point.side == edge)
            stops.push_back(point.place[axis]);
    std::ranges::sort(stops);
    if (kPatchCorners[edge][axis] != 0)
        std::ranges::reverse(stops);

    for (std::size_t i = 1; i < stops.size(); i++) {
        const Point2D from = patch.paramOrigin + PointOnEdge(edge, stops[i - 1]);
        const Point2D to = patch.paramOrigin + PointOnEdge(edge, stops[i]);
        if (from == to)
            continue;
        Path2D* const piece = new Path2D(from);
        pieces.Append(piece);
        piece->AppendNew(new LineSegment2D(to, segmentFlags));
        piece->flags |= kPathPatchBorder;
    }
}
