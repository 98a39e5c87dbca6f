#pragma once

#include "PlugIns/Raster/Library/Core/Vector.h"

// Where one copy of a pattern lies in a surface's coordinates, and how large it is there.
struct NiTiling {
    bool IsPlain() const { return scale == NiVector2{1, 1} && offset == NiVector2{0, 0}; }

    void Prepare()
    {
        invScale = {1 / scale.u, 1 / scale.v};
        offsetScaled = {offset.u / scale.u, offset.v / scale.v};
    }

    NiVector2 Map(const NiVector2& uv) const
    {
        return {uv.u * invScale.u - offsetScaled.u, uv.v * invScale.v - offsetScaled.v};
    }

    NiVector2 scale = {1, 1};
    NiVector2 offset = {0, 0};
    NiVector2 invScale = {1, 1};
    NiVector2 offsetScaled = {0, 0};
};
