#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// Objects that are asked for their polygons one vertex at a time.

enum NiPolyListOption : uint32_t {
    POLY_LIST_INDEXED = 0x1, // a polygon's `first` counts indices, not vertices
    // These give every polygon the flags 6, 4, 2 and 16.
    POLY_LIST_FLAGS_6 = 0x4,
    POLY_LIST_FLAG_4 = 0x8,
    POLY_LIST_FLAG_2 = 0x10,
    POLY_LIST_NEVER_HIT = 0x20,
};

// The library's own object of that kind.
struct NiPolyList : NiObject {
    struct Polygon {
        uint16_t vertexCount;
        uint16_t attribute;
        uint32_t first;
        uint16_t flags;
    };

    uint32_t options = 0;
    uint16_t floatsPerVertex = 0;
    uint16_t layout = 0;
    NiArray<float> vertices;
    NiArray<Polygon> polygons;
    NiArray<uint32_t> indices;
};

// One of the two.
struct NiOldIntfData {
    void* appObject = nullptr; // known to the renderer's geometry callbacks
    NiRef<NiPolyList> list;
};

extern const NiPrimClass kNiOldInterfaceClass;

NiStatus NiMakeOldInterface(NiContext& context, NiOldIntfData data, NiRef<NiPrimitive>& primitive);
