#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// A node of the tree through which rays find the scene. The scan does not draw its children.
struct NiBoxNodeData {
    NiBound bound;
    NiBound worldBound;                   // in the camera's space, once active
    float extent = 1;                     // of that
    NiArray<NiRef<NiPrimitive>> children; // tested last first; null for one that could not be activated
    NiArray<NiRef<NiPrimitive>> pending;  // expanded by the first ray that comes, unless the scan was there before
};

extern const NiPrimClass kNiBoxNodeClass;

NiStatus NiBoxNodeAddPending(NiPrimitive& node, NiPrimitive& container);
