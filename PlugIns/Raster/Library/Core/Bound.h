#pragma once

#include "PlugIns/Raster/Library/Core/Vector.h"

#include <algorithm>

struct NiBox {
    NiVector min, max;

    bool operator==(const NiBox&) const = default;
};

constexpr NiBox NiBoxUnion(const NiBox& a, const NiBox& b)
{
    return {{std::min(a.min.x, b.min.x), std::min(a.min.y, b.min.y), std::min(a.min.z, b.min.z)},
            {std::max(a.max.x, b.max.x), std::max(a.max.y, b.max.y), std::max(a.max.z, b.max.z)}};
}

// Around so many points, at least one.
template<class PointAt>
constexpr NiBox NiBoxAround(size_t count, PointAt pointAt)
{
    const NiVector first = pointAt(0);
    NiBox box = {first, first};
    for (size_t i = 1; i < count; ++i) {
        const NiVector point = pointAt(i);
        box = NiBoxUnion(box, {point, point});
    }
    return box;
}

enum class NiBoundKind : int32_t {
    Box = 0,
    Sphere = 1,
    Own = 2, // only in a question: whichever suits the primitive
    Infinite = 3,
};

struct NiBound {
    static constexpr NiBound OfBox(const NiBox& box) { return {NiBoundKind::Box, box}; }
    static constexpr NiBound OfSphere(const NiVector& center, float radius)
    {
        return {NiBoundKind::Sphere, {center, {radius, radius * radius, 0}}};
    }

    const NiVector& Center() const { return box.min; } // of a sphere
    float Radius() const { return box.max.x; }

    NiBoundKind kind = NiBoundKind::Infinite;
    NiBox box = {};
};

// `out` may be an input. An infinite bound has no box or sphere (FAILURE), a box no sphere (NOT_SUPPORTED).
NiStatus NiBoundConvert(const NiBound& bound, NiBound& out, NiBoundKind kind);
NiStatus NiBoundUnion(const NiBound& a, const NiBound& b, NiBound& out, NiBoundKind kind);
