/*
 * Joins the smooth free edges of a solid's patch meshes to whatever goes on beyond them. Such
 * edges are first collected in a table by their end points; when a second edge with the same ends
 * arrives, both are told of each other and the entry goes. The sides of polygons and regions are
 * then looked up among the edges left over, so the meshes have to be gathered before any flat face
 * is tried.
 */
#include "App/Render/Mesh/SmoothEdges.h"

#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <map>
#include <span>
#include <tuple>

namespace {

// An edge without a neighbour in its own mesh.
struct FreeEdge {
    BezierPatch* patch;
    PatchEdge edge;
};

using Place = std::tuple<float, float, float>;
using Ends = std::pair<Place, Place>; // in either order

Ends EndsOf(const Vector3& a, const Vector3& b)
{
    // The smaller point comes first, so an edge from A to B finds one from B to A. The coordinates
    // must be exactly equal.
    return std::minmax({Place(a.x, a.y, a.z), Place(b.x, b.y, b.z)});
}

void TellWhatLiesBeyond(const FreeEdge& from, const FreeEdge& to)
{
    // Both edges have the same two ends, so different starts mean opposite directions.
    const bool runsBack = from.patch->Edge(from.edge).p0 != to.patch->Edge(to.edge).p0;
    from.patch->beyond[from.edge] = {.patch = to.patch, .edge = to.edge, .runsBack = runsBack};
}

// The smooth edges at which no other mesh begins.
class SmoothBorder {
public:
    void Add(const FreeEdge& free)
    {
        const Bezier3D curve = free.patch->Edge(free.edge);
        const auto [other, isFirst] = byEnds.try_emplace(EndsOf(curve.p0, curve.p3), free);
        if (isFirst)
            return;
        TellWhatLiesBeyond(free, other->second);
        TellWhatLiesBeyond(other->second, free);
        // The pair is complete. If the entry stayed, a flat face could take the place of the mesh
        // just linked.
        byEnds.erase(other);
    }

    // Answers whether the side from a to b of a flat face lies along one.
    bool Link(const FlatSurface& face, const Vector3& a, const Vector3& b)
    {
        const auto free = byEnds.find(EndsOf(a, b));
        if (free == byEnds.end())
            return false;
        free->second.patch->beyond[free->second.edge] = {.face = &face};
        return true;
    }

private:
    std::map<Ends, FreeEdge> byEnds;
};

void LinkPolygon(const Polygon3D& polygon, SmoothBorder& border)
{
    const std::span<const Vector3> vertices = polygon.Vertices();
    // The modulo closes the polygon: of 4 vertices, the last side runs from 3 to 0.
    for (std::size_t i = 0; i < vertices.size(); i++)
        border.Link(polygon, vertices[i], vertices[(i + 1) % vertices.size()]);
}

void LinkContour(const Region3D& region, Path3D& contour, SmoothBorder& border)
{
    for (int32_t i = 0; i < contour.knots.Count(); i++)
        if (border.Link(region, contour.GetAnchor(i), contour.GetAnchor(i + 1)))
            contour.knots[i]->flags |= kSegNoStroke;
}

} // namespace

void LinkSmoothEdges(GObject& copy)
{
    SmoothBorder border;
    for (Surface3D* surface : copy.surfaces)
        if (surface->IsPatchMesh())
            for (BezierPatch* patch : static_cast<PatMesh*>(surface)->Patches())
                for (const PatchEdge edge : kPatchEdges)
                    if (!patch->neighbours[edge] && (patch->flags & PatchEdgeFlag(kPatchEdgeSmooth0, edge)))
                        border.Add({patch, edge});

    for (Surface3D* surface : copy.surfaces) {
        if (surface->GetType() == kTypePolygon3D)
            LinkPolygon(static_cast<const Polygon3D&>(*surface), border);
        if (surface->GetType() != kTypeRegion3D)
            continue;
        auto& region = static_cast<Region3D&>(*surface);
        LinkContour(region, region.outline, border);
        for (Path3D* hole : region.holes)
            LinkContour(region, *hole, border);
    }
}
