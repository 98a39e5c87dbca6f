#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// Primitives that only stand for others, and hand them over when the scan or a ray gets there.

struct NiListData {
    struct Node {
        NiRef<NiPrimitive> child;
        std::optional<NiBox> bound;
    };

    NiArray<Node> nodes; // handed over last first
};

// An object whose primitives the application supplies.
struct NiMarkerData {
    void* object = nullptr;
    NiBound bound;
};

// Its callback adds primitives: in the camera's space, unless they have PRIM_IN_OBJECT_SPACE.
struct NiLazyData {
    NiStatus (*callback)(NiRenderer& renderer, void* data, NiStateMatrices matrices) = NiAnswer<NI_OK>;
    void* data = nullptr;
    NiBox box = {};
    NiMatrix transform, normalMatrix; // of its activation
};

extern const NiPrimClass kNiListClass;
extern const NiPrimClass kNiMarkerClass;
extern const NiPrimClass kNiLazyClass;

// Null is no bound.
constexpr NiBound NiBoundOf(const NiBox* box)
{
    return box ? NiBound::OfBox(*box) : NiBound();
}

NiStatus NiMakeMarker(NiContext& context, void* object, const NiBound& bound, NiRef<NiPrimitive>& marker);

// The Print of a class that has only its name to tell.
template<const char* text>
NiStatus NiPrintText(NiPrimitive&)
{
    fputs(text, stderr);
    return NI_OK;
}
