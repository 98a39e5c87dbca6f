#pragma once

#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Textures/Noise.h"

// A material that fills space, so that objects look carved from it.
struct NiSolidData : NiSurfaceData {
    // Those of one that is made of these colours.
    NiNeeds NeedsOf(std::span<const NiColorSamples> colors) const;
    void Prepare(NiNeeds) { noise = NiNoiseTableNew(uint16_t(seed)); }

    NiVector Scaled(const NiVector& p) const { return {p.x * scale.x, p.y * scale.y, p.z * scale.z}; }
    NiVector PointOf(const NiShadeContext& context, int sample) const;

    int16_t useXYZ = 0; // 1: the pattern stands still in the world, not in the object
    NiVector scale = {1, 1, 1};
    NiVector offset = {};
    int16_t seed = 1;
    int16_t flag = 0; // accepted, without effect

    NiNoiseTable noise = {};
};
