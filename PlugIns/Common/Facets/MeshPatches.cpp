/*
 * Addresses the patches of a mesh by a pair of indices and answers normals and positions across
 * them. Where an edge has shrunk to a point, NormalAt adds up normals from the patches that meet
 * there, on both sides of the edge; elsewhere it asks the host.
 */
#include "PlugIns/Common/Facets/MeshPatches.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVObjectSuite.h"

static const ZVPatchMeshTable& Meshes()
{
    return *Objects().patchMesh;
}

MeshPatches::MeshPatches(ZVObject* mesh)
    : counts{Meshes().PatchMeshGetWord19(mesh), Meshes().PatchMeshGetWord20(mesh)},
      mesh(mesh)
{
}

ZVPatch* MeshPatches::At(const Place& place) const
{
    ZVPatch* patch = nullptr;
    Meshes().PatchMeshGetPatch(mesh, place[0], place[1], &patch);
    return patch;
}

bool MeshPatches::Contains(const Place& place) const
{
    return place[0] >= 0 && place[0] < counts[0] && place[1] >= 0 && place[1] < counts[1];
}

bool MeshPatches::IsPoint(const Place& place, Edge edge) const
{
    const auto& patches = Host<ZVPatchSuite>();
    const std::array tests = {patches.HasFlag4, patches.HasFlag10, patches.HasFlag20, patches.HasFlag8};
    // The order of the table matters: axis 1 with end 0 picks entry 2, HasFlag20.
    return tests[2 * edge.axis + edge.end](At(place));
}

ZVPoint3D MeshPatches::NormalOnEdge(const Place& place, Edge edge, float along) const
{
    const auto across = static_cast<float>(edge.end);
    ZVPoint3D normal;
    Host<ZVPatchSuite>().GetNormal(At(place), edge.axis == 0 ? across : along, edge.axis == 0 ? along : across,
                                   &normal);
    return normal;
}

// The first patch whose edge has a length ends the fan, and counts with its near corner.
ZVPoint3D MeshPatches::SumOfFan(const Place& place, Edge edge) const
{
    const auto meanOf = [&](const Place& patch) {
        return Between(NormalOnEdge(patch, edge, 0), NormalOnEdge(patch, edge, 1), 0.5f);
    };
    ZVPoint3D sum = meanOf(place);
    for (const int step : {1, -1}) {
        Place next = place;
        // Walks along the edge's direction, both ways from `place`, and stops at the mesh's border
        // without wrapping round.
        for (next[1 - edge.axis] += step; Contains(next) && IsPoint(next, edge); next[1 - edge.axis] += step)
            sum = sum + meanOf(next);
        // Going up, the near corner is at 0, going down at 1.
        if (Contains(next))
            sum = sum + NormalOnEdge(next, edge, step > 0 ? 0 : 1);
    }
    return sum;
}

ZVPoint3D MeshPatches::NormalAt(const Place& place, float s, float t) const
{
    for (const Edge edge : {Edge{0, 0}, Edge{0, 1}, Edge{1, 0}, Edge{1, 1}}) {
        // The comparison is exact, so only 0 and 1 themselves count as on an edge. At a corner the
        // first edge in the list that is a point decides.
        if ((edge.axis == 0 ? s : t) != static_cast<float>(edge.end) || !IsPoint(place, edge))
            continue;
        Place beyond = place;
        beyond[edge.axis] += edge.end == 0 ? -1 : 1;
        // The neighbour's facing edge has the opposite end: past edge {0, 1} of patch {3, 1} lies
        // edge {0, 0} of {4, 1}. The sum is not scaled to unit length.
        return SumOfFan(place, edge) + (Contains(beyond) ? SumOfFan(beyond, {edge.axis, 1 - edge.end}) : ZVPoint3D());
    }
    ZVPoint3D normal;
    Host<ZVPatchSuite>().GetNormal(At(place), s, t, &normal);
    return normal;
}

ZVPoint2D MeshPatches::InMesh(const Place& place, float s, float t) const
{
    const auto along = [&](int axis, float inPatch) {
        // Patch 2 of 4 at 0.5 gives 2.5 / 4 = 0.625.
        return (static_cast<float>(place[axis]) + inPatch) / static_cast<float>(counts[axis]);
    };
    return {along(0, s), along(1, t)};
}
