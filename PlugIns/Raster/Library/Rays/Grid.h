#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Rays/GridCells.h"

// Many primitives in one, sorted into cells when the first ray comes, so that a ray tests only those along its way.

enum class NiGridKind : int32_t { Uniform = 1 };

// Boxes are in the space of the grid's state.
struct NiGrid {
    struct Child {
        NiRef<NiPrimitive> primitive; // null for one that could not be activated
        NiBox box;
    };

    NiArray<Child> children;
    NiArray<NiGridRecord> records;
    NiBox box = {};    // of the children, without pads
    NiVector pad = {}; // twice the largest of the records
    NiGridCells cells;
    bool needsBuild = true;

    // From its activation.
    NiMatrix inverse; // from the camera's space
    float scale = 0;  // its longest side there
};

extern const NiPrimClass kNiGridClass;
