#include "App/Render/Mesh/SmoothEdges.h"

#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace {

struct FreeEdge {
    BezierPatch* patch;
    PatchEdge edge;
};

auto PlaceOf(const Vector3& point)
{
    return std::tuple(point.x, point.y, point.z);
}

void Link(const FreeEdge& from, const FreeEdge& to)
{
    const bool runsBack = from.patch->Edge(from.edge).p0 != to.patch->Edge(to.edge).p0;
    from.patch->beyond[from.edge] = {to.patch, to.edge, runsBack};
}

} // namespace

void LinkSmoothEdges(GObject& copy)
{
    using Place = std::tuple<float, float, float>;
    std::map<std::pair<Place, Place>, FreeEdge> byEnds; // those without a partner so far
    const auto add = [&byEnds](const FreeEdge& free) {
        const Bezier3D curve = free.patch->Edge(free.edge);
        const auto [other, isFirst] = byEnds.try_emplace(std::minmax({PlaceOf(curve.p0), PlaceOf(curve.p3)}), free);
        if (isFirst)
            return;
        Link(free, other->second);
        Link(other->second, free);
        byEnds.erase(other);
    };
    for (Surface3D* surface : copy.surfaces)
        if (surface->IsPatchMesh())
            for (BezierPatch* patch : static_cast<PatMesh*>(surface)->Patches())
                for (const PatchEdge edge : kPatchEdges)
                    if (!patch->neighbours[edge] && (patch->flags & PatchEdgeFlag(kPatchEdgeSmooth0, edge)))
                        add({patch, edge});
}

bool AreLinked(const PatMesh& mesh, const PatMesh& other)
{
    const auto leadsToOther = [&other](const EdgeBeyond& beyond) {
        return beyond.patch && std::ranges::find(other.Patches(), beyond.patch) != other.Patches().end();
    };
    return &mesh == &other || std::ranges::any_of(mesh.Patches(), [&leadsToOther](const BezierPatch* patch) {
        return std::ranges::any_of(patch->beyond, leadsToOther);
    });
}
