#pragma once

#include "PlugIns/Raster/Tables/Table.h"

// NiSamplers for a texture that is kept as a sheet (DrawSheet), whose clear texels are black. `extent` is the sample's
// own in s and in t.
NiStatus SampleSheet(const NiTable* table, const float* st, const void* extent, void* out);
// As the library's own samplers have it, a texel lies where its upper left corner is.
NiStatus SampleSheetAtCorners(const NiTable* table, const float* st, const void* extent, void* out);
