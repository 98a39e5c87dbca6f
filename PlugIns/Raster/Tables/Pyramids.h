#pragma once

#include "PlugIns/Raster/Tables/Table.h"

// MIP maps made from an RGBA8 or RGB8 image. The target is a new table, in memory or in a file to be made under `name`.
// The descriptor's options: "bias", "levels" (the most halvings) and, for slopes across the edges, "repeat".

// Of colours; the last level is one texel.
NiStatus NfImageToTexture(NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor);
// Of the slopes of the image's brightness.
NiStatus NfImageToBump(NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor);

struct NiMipPlan {
    int32_t levelCount = -1; // on the way in, the most halvings; -1 for all
    int32_t repeat = 0;
    int32_t baseSize = 0;
};

// Shapes the target, of whose levels only the first is described yet. An empty image leaves it as it is.
NiStatus NiMipTargetNew(const NiTable* image, NiTable* target, const char* name, int32_t mode, const char* descriptor,
                        NiDataType dataType, NiOrganisation organisation, NiMipPlan& plan);
