#pragma once

#include "PlugIns/Raster/Library/Core/Matrix.h"
#include "PlugIns/Raster/Library/Core/Object.h"

struct NiPrimitive;
struct NiProcInstance;
struct NiProcList;
struct NiRenderer;
struct NiTableCache;
struct NiViewBox;

// What every procedure and shading context of a renderer shares.
struct NiShadeEnv {
    const NiMatrix* pointMatrix = nullptr; // from the camera's space back to the world
    const NiMatrix* directionMatrix = nullptr;
    bool perspective = false;
    NiTableCache* tableCache = nullptr; // of the render in progress
    NiContext* context = nullptr;
    const NiViewBox* viewBox = nullptr;
    NiRef<NiPrimitive> sceneRoot;      // null unless rays are traced
    NiRef<NiProcList> environmentList; // its first entry colours the rays that hit nothing
    NiRef<NiProcInstance> environment;
    NiRenderer* renderer = nullptr;
    uint32_t maxRayDepth = 4;
    float pruningWeight = 0;
};
