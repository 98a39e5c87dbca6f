#pragma once

#include "PlugIns/Raster/Tables/MipRecord.h"

// Exact at the whole numbers up to 1024 and straight between them; 0 below and 10 above.
float NiFastLog2(float x);

// A footprint is the size of a sample in texture coordinates.
float NiMipLod(const NiMipRecord* mip, float footprint);

// The two levels that each sample lies between, and the share of the second. Without footprints: level 0.
void NiMipLevels(const NiMipRecord* mip, const float* footprints, int32_t (*pairs)[2], float* fractions, int32_t count);
