#pragma once

#include "PlugIns/Raster/Tables/Table.h"

constexpr int32_t kNiCubeFaces = 6;

// The six faces of a cube lie side by side in one table. `st` is clamped to the face, whatever the table's flags say.
NiStatus NiSampleCubeEnvRGBA8(const NiTable* table, const float* st, int32_t face, float* rgba);
NiStatus NiSampleCubeEnvRGB8(const NiTable* table, const float* st, int32_t face, float* rgba);
