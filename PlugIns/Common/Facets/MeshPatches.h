#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <array>

// The patches of one of the host's meshes.
class MeshPatches {
public:
    using Place = std::array<int32_t, 2>; // column and row

    explicit MeshPatches(ZVObject* mesh);

    ZVPatch* At(const Place& place) const;
    // Of any length. An edge that is one point, such as a pole, gets the sum of the fan of patches that meet there.
    ZVPoint3D NormalAt(const Place& place, float s, float t) const;
    ZVPoint2D InMesh(const Place& place, float s, float t) const; // from 0 to 1 over all patches

    const Place counts;

private:
    struct Edge {
        int axis; // 0: s is constant on it
        int end;  // and has this value
    };

    bool Contains(const Place& place) const;
    bool IsPoint(const Place& place, Edge edge) const;
    ZVPoint3D NormalOnEdge(const Place& place, Edge edge, float along) const;
    ZVPoint3D SumOfFan(const Place& place, Edge edge) const;

    ZVObject* const mesh;
};
