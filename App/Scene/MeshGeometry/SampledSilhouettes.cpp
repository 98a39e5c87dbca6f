/*
 * Finds silhouettes by marching over one grid of cells that spans the whole mesh. The constructor
 * first stores for each node whether the surface there faces the eye; the cells are then visited
 * one by one and rely on those answers. Where the facing changes along a side, the crossing is
 * narrowed down by halving, and lines between crossings become silhouette pieces. Sides on the
 * border of the mesh are added too, so that the pieces can close into regions.
 */
#include "App/Scene/MeshGeometry/SampledSilhouettes.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/IntPoint.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"

namespace {

constexpr int32_t kCellsPerPatch = 8; // each way
constexpr int kHalvings = 6;          // of the side of a cell; few enough to keep crossings off its corners

class SampledTracer {
public:
    SampledTracer(const PatMesh& mesh, const Camera& camera, PtrListOfPath2D& pieces);

    void TraceCells();

private:
    static Point2D PlaceOf(const IntPoint& node)
    {
        return {static_cast<float>(node.x) / kCellsPerPatch, static_cast<float>(node.y) / kCellsPerPatch};
    }
    // A facing of exactly zero counts as back, for nodes and halvings alike.
    bool FacesEye(const Point2D& place) const { return FacingAt(mesh, camera, place) < 0; }
    bool IsFront(const IntPoint& node) const
    {
        // A row has one node more than it has cells; the constructor fills the rows in this same
        // order.
        return fronts[static_cast<std::size_t>(node.y) * (cells.x + 1) + node.x];
    }

    void TraceCell(const IntPoint& cell);
    Point2D CrossingBetween(Point2D front, Point2D back) const;
    bool LiesOnBorder(const IntPoint& cell, PatchEdge side) const;
    void Emit(const Point2D& from, const Point2D& to, uint32_t flags);

    const PatMesh& mesh;
    const Camera& camera;
    PtrListOfPath2D& pieces;
    const IntPoint cells;
    std::vector<bool> fronts; // of the nodes, row by row
};

SampledTracer::SampledTracer(const PatMesh& mesh, const Camera& camera, PtrListOfPath2D& pieces)
    : mesh(mesh),
      camera(camera),
      pieces(pieces),
      cells{mesh.columns * kCellsPerPatch, mesh.rows * kCellsPerPatch}
{
    for (int32_t y = 0; y <= cells.y; y++)
        for (int32_t x = 0; x <= cells.x; x++)
            fronts.push_back(FacesEye(PlaceOf({x, y})));
}

void SampledTracer::TraceCells()
{
    for (int32_t y = 0; y < cells.y; y++)
        for (int32_t x = 0; x < cells.x; x++)
            TraceCell({x, y});
}

void SampledTracer::TraceCell(const IntPoint& cell)
{
    const auto corner = [&cell](int index) {
        const Point2D& offset = kPatchCorners[index % kPatchEdgeCount];
        return IntPoint{cell.x + static_cast<int32_t>(offset.x), cell.y + static_cast<int32_t>(offset.y)};
    };
    Point2D crossings[kPatchEdgeCount];
    int count = 0;
    for (const PatchEdge side : kPatchEdges) {
        const IntPoint first = corner(side), second = corner(side + 1);
        const Point2D from = PlaceOf(first), to = PlaceOf(second);
        Point2D stop = to;
        // The front end always goes first, so two cells that share a side halve it alike and get
        // exactly the same point.
        if (IsFront(first) != IsFront(second))
            stop = crossings[count++] = IsFront(first) ? CrossingBetween(from, to) : CrossingBetween(to, from);
        if (LiesOnBorder(cell, side)) {
            const bool isSeam = AxisAlong(side) == 1 ? mesh.IsClosedInU() : mesh.IsClosedInV();
            const uint32_t flags = kSegOnPatchBorder | (isSeam ? kSegNoStroke : 0u);
            // Split at the crossing, since the regions on its two sides differ in facing. Without
            // one, the first piece covers the whole side.
            Emit(from, stop, flags);
            Emit(stop, to, flags);
        }
    }
    // Going round the cell, the facing changes an even number of times, so crossings come in
    // pairs. With four, the two lines cut off opposite corners and don't meet. Each is laid both
    // ways, once for the region on either side.
    for (int i = 0; i < count; i += 2) {
        Emit(crossings[i], crossings[i + 1], 0);
        Emit(crossings[i + 1], crossings[i], 0);
    }
}

Point2D SampledTracer::CrossingBetween(Point2D front, Point2D back) const
{
    // One end stays in front and the other at the back throughout. Six halvings leave 1/64 of the
    // side, so the answer keeps at least 1/128 of it away from either corner.
    for (int i = 0; i < kHalvings; i++) {
        const Point2D middle = (front + back) * 0.5;
        (FacesEye(middle) ? front : back) = middle;
    }
    return (front + back) * 0.5;
}

bool SampledTracer::LiesOnBorder(const IntPoint& cell, PatchEdge side) const
{
    // A side that runs along the second axis can only lie on the first or last column, any other
    // on the first or last row.
    const bool isAcrossU = AxisAlong(side) == 1;
    const int32_t last = (isAcrossU ? cells.x : cells.y) - 1;
    return (isAcrossU ? cell.x : cell.y) == (LevelOf(side) == 0 ? 0 : last);
}

void SampledTracer::Emit(const Point2D& from, const Point2D& to, uint32_t flags)
{
    Path2D* const piece = new Path2D(from);
    pieces.Append(piece);
    piece->AppendNew(new LineSegment2D(to, flags));
}

} // namespace

void TraceSampledSilhouettes(const PatMesh& mesh, const Camera& camera, PtrListOfPath2D& pieces)
{
    SampledTracer(mesh, camera, pieces).TraceCells();
}
