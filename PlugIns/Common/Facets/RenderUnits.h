#pragma once

#include "PlugIns/Interface/ZVObjectSuite.h"

// The share of a surface or of an art object, by its type, in what GroupCountRenderUnits answers.
constexpr int32_t RenderUnitsOf(int32_t type)
{
    switch (type) {
    case kZVPatchMesh:
        return 16;
    case kZVRegion:
    case kZVArtObject:
        return 6;
    case kZVPolygon:
        return 1;
    default:
        return 0;
    }
}
