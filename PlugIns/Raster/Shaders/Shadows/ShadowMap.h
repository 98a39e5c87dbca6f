#pragma once

#include "PlugIns/Raster/Library/Geometry/ViewBox.h"
#include "PlugIns/Raster/Shaders/Support/ParamTable.h"
#include "PlugIns/Raster/Shaders/Support/ShaderTable.h"

// How a light's depth maps are rendered and read.
struct NiShadowMapParams {
    static constexpr float kFitted = -1; // for a distance or size that is to follow from the scene

    bool FitsDistances() const { return hither == kFitted || yon == kFitted; }

    float minBias = 2; // a texel shadows only what lies behind it by more than a random amount between these
    float maxBias = 4;
    int32_t xRes = 256;
    int32_t yRes = 256;
    float resFactor = 3;     // the filter's width, in texels
    int32_t numSamples = 10; // rounded to a square number
    float hither = kFitted;
    float yon = kFitted;
    float noise = 0.2f; // added to partial shadows, against banding
};

// What the samples of a filter count as when they fall beside the map.
enum class NiBesideMap { Lit, LeftOut };

// One depth map. It is acquired when the first sample needs it, and kept.
class NiShadowMap {
public:
    bool IsAcquired() const { return bool(table); }
    NiStatus Acquire(const NiShadeEnv& environment);
    // For one that was rendered in perspective, with that angle.
    NiStatus Acquire(const NiShadeEnv& environment, float viewAngle);

    bool IsEmpty() const { return table->IsEmpty(); }
    const NiDepthRecord& View() const { return *table->extra.depth; }

    // From the space of a perspective view to x and y in its window; z stays the distance.
    NiVector Project(const NiVector& inView) const;

    // How much of the light is kept from a point in the window, from 0 to 1.
    float NiShadowFraction(const NiVector& inWindow, const NiShadowMapParams& params, NiBesideMap beside,
                           uint16_t& random) const;

    NiName name = {};

private:
    NiShaderTable table;
    NiViewBox viewPort;
};
