#pragma once

#include "App/Geometry/Contour/PtrListOfPath2D.h"
#include "App/Geometry/Curves/Polynomial.h"
#include "App/Scene/Mesh/BezierPatch.h"

#include <optional>
#include <span>
#include <vector>

class Camera;
class PatMesh;

// What the segments of a border piece say besides kSegNoStroke, which seams and smooth borders carry.
constexpr uint32_t kSegOnCollapsedEdge = kSegSilhouette1; // has no length on the surface
constexpr uint32_t kSegOnSilhouetteEdge = kSegSilhouette2;
constexpr uint32_t kSegOnPatchBorder = kSegSilhouette3;

enum BoundaryPointFlag : uint32_t {
    kPointThroughCorner = 0x1, // the silhouette passes through this corner from patch to patch
    kPointOnSplitLine = 0x4,
    kPointOfClosingCut = 0x8, // divides the border, but no silhouette ends here
    kPointAtCorner = 0x10,
};

// Where a silhouette meets the border of a patch, or of a cell in it.
struct PatchBoundaryPoint {
    bool LiesOn(PatchEdge edge) const;

    Point2D place; // (s, t)
    PatchEdge side;
    uint32_t flags = 0;
};

// The search for silhouettes in one patch of a mesh in view space. They are the zeros of the patch's iso
// polynomials. Every pass is finished on all patches before the next begins; together they leave open pieces
// in the mesh's parameters, each with a region on its right. Runs inside a FailureTrap.
class PatchSilhouette {
public:
    // One for each patch, in the mesh's order and linked like the patches.
    static std::vector<PatchSilhouette> OfMesh(const PatMesh& mesh, const Camera& camera);

    // --- Where silhouettes cross the edges (PatchSilhouetteEdges.cpp). An edge that two patches share is
    // solved once, so that both have the same points.
    void ComputeEdgeSilhouettes();
    void InheritEdgeSilhouettes();
    void ShareNeighbourEdges();
    void ResolveCorners();

    // --- The curves between the crossings, each in both directions (PatchSilhouetteCurves.cpp)
    void TraceSilhouettes(PtrListOfPath2D& pieces);

    // --- The edges that bound regions, cut at the crossings (PatchSilhouetteBorder.cpp)
    void TraceBoundary(PtrListOfPath2D& pieces) const;

private:
    using Points = std::vector<PatchBoundaryPoint>;
    class Tracer;

    PatchSilhouette(const BezierPatch& patch, const Camera& camera);

    bool IsCollapsed(PatchEdge edge) const;
    bool WrapsAround(PatchEdge edge) const; // to the far side of the mesh
    bool Vanishes(Polynomial polynomial) const;

    void ComputeEdge(PatchEdge edge);
    void AddEdgeRoots(PatchEdge edge);
    void CopyNeighbourEdgePoints(PatchEdge edge);
    bool ChangesSignAtCorner(int corner) const;
    void MergeDuplicatePoints();

    bool IsSeam(PatchEdge edge) const;
    EdgeBeyond BeyondOf(PatchEdge edge) const;
    std::vector<float> StopsAlong(PatchEdge edge) const;
    bool TurnsAwayAt(PatchEdge edge, float along) const;
    void EmitBoundaryPieces(PatchEdge edge, uint32_t segmentFlags, PtrListOfPath2D& pieces) const;

    const BezierPatch& patch;
    const Camera& camera;
    double noise; // of the coefficients of its polynomials
    PatchSilhouette* neighbours[kPatchEdgeCount] = {};

    Points boundaryPoints;
    Polynomial edgePolynomials[kPatchEdgeCount];
    bool onSilhouette[kPatchEdgeCount] = {}; // along the whole edge
    std::optional<float> exitBelow;          // the s at which the patch below left through a collapsed edge
};

// The coordinate of (s, t) that varies along an edge, and the value of the other there.
constexpr int AxisAlong(PatchEdge edge)
{
    return edge == kEdgeU0 || edge == kEdgeU1 ? 1 : 0;
}
constexpr float LevelOf(PatchEdge edge)
{
    return edge == kEdgeU0 || edge == kEdgeV0 ? 0 : 1;
}
constexpr Point2D PointOnEdge(PatchEdge edge, float along)
{
    return AxisAlong(edge) ? Point2D(LevelOf(edge), along) : Point2D(along, LevelOf(edge));
}

// Silhouettes so close to a corner or an edge are taken to lie on it.
constexpr float kSnapToEdge = 0.01f;

// Edge k runs from corner k to the next.
constexpr Point2D kPatchCorners[kPatchEdgeCount] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

inline bool PatchBoundaryPoint::LiesOn(PatchEdge edge) const
{
    return place[1 - AxisAlong(edge)] == LevelOf(edge);
}
