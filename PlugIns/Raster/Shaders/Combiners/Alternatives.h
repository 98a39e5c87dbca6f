#pragma once

#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"

// Two procedures that run on demand, mixed sample by sample. One that no sample of the batch needs does not run.
struct NiAlternatives {
    NiColorSamples& first; // runs first
    NiColorSamples& second;
    NiNeeds bendsNormals; // the owner's needs, if each is to get the normals as the batch had them; else 0
};

// `shares` are those of the second.
NiStatus NiMixAlternatives(const NiAlternatives& alternatives, const float* shares, NiShadeContext& context,
                           NiColorSample* out, int count);
