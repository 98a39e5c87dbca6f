#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Matrix.h"
#include "PlugIns/Raster/Library/Scene/Needs.h"

// A vertex is a row of floats: the position, some groups of values, and any extra ones. In the application's vertices a
// layout says which groups are there; in those of the library ("world vertices") a mask of needs does.

// In their order in the vertex.
enum NiLayoutFlag : uint16_t {
    LAYOUT_NORMAL = 0x1,
    LAYOUT_UV = 0x2,
    LAYOUT_OBJECT_POINT = 0x4,
    LAYOUT_TANGENTS = 0x8,
    LAYOUT_VERTEX_COLOR = 0x20,
};

constexpr int kNiPositionSize = 3;
constexpr int kNiMaxVertexSize = 32; // of a world vertex

struct NiVertexGroup {
    NiNeeds need;
    uint16_t layout; // 0 for what is computed
    int size;
};

constexpr NiVertexGroup kNiVertexGroups[] = {
    {NEED_NORMAL, LAYOUT_NORMAL, 3},
    {NEED_REFLECT, 0, 3},
    {NEED_NDOTV, 0, 1},
    {NEED_UV, LAYOUT_UV, 2},
    {NEED_OBJECT_POINT, LAYOUT_OBJECT_POINT, 3},
    {NEED_TANGENTS, LAYOUT_TANGENTS, 6},
    {NEED_VERTEX_COLOR, LAYOUT_VERTEX_COLOR, 4},
};

// Where a group begins, or would begin, in a world vertex; for no group, where the extra values do.
constexpr int NiVarOffset(NiNeeds mask, NiNeeds group = 0)
{
    int offset = kNiPositionSize;
#pragma GCC unroll 8 // most callers know the group, and need no loop
    for (const NiVertexGroup& each : kNiVertexGroups) {
        if (each.need == group)
            break;
        offset += mask & each.need ? each.size : 0;
    }
    return offset;
}

inline NiVector NiVectorAt(const float* values)
{
    return {values[0], values[1], values[2]};
}

inline void NiStoreVector(const NiVector& vector, float* values)
{
    values[0] = vector.x;
    values[1] = vector.y;
    values[2] = vector.z;
}

struct NiVertexFormat {
    bool operator==(const NiVertexFormat&) const = default;

    NiNeeds mask = 0;
    int size = kNiPositionSize;
};

constexpr int NiVarExtraCount(NiVertexFormat format)
{
    return format.size - NiVarOffset(format.mask);
}

// The application's vertices, which stay its own.
struct NiVertexArray {
    const float* operator[](size_t index) const { return values + index * size; }
    NiVector Position(size_t index) const { return NiVectorAt((*this)[index]); }
    NiVector Normal(size_t index) const { return NiVectorAt((*this)[index] + kNiPositionSize); }
    // Where a group begins; for no group, where the extra values do.
    int Offset(uint16_t group = 0) const;
    NiBox Box() const; // of at least one
    bool HoldsItsLayout() const { return size >= Offset(); }

    const float* values;
    size_t count;
    int size;
    uint16_t layout;
};

// What world vertices made from these hold: the needs that they can serve, and all their extra values.
NiVertexFormat NiVertexSize(const NiVertexArray& input, NiNeeds needs);

// Makes the world vertices of one primitive.
struct NiVertexConversion {
    // `normal` is in the object's space, like the vertex.
    void Preshade(size_t index, const NiVector& normal, float* out) const;
    // For input with coordinates on the surface but no tangents: the world vertex gets them from its two neighbours.
    bool MustComputeTangents() const { return (format.mask & NEED_TANGENTS) && !(input.layout & LAYOUT_TANGENTS); }
    void ComputeTangents(size_t previous, size_t index, size_t next, float* vertex) const;

    NiVertexArray input;
    NiVertexFormat format;
    const NiMatrix& transform;
    const NiMatrix& normalMatrix;
    bool perspective;
};
