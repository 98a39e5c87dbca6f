#pragma once

#include "PlugIns/Raster/Tables/Table.h"

// What NfTableSetSample chooses from, for tables in memory that are not empty. A coordinate that is not finite, or
// outside a table that neither wraps nor clamps, gives zeros.

// PlaneSamplers.cpp
NiStatus NiSamplePointRGBA8(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSamplePointRGB8(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSamplePointBump(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSample2DRGBA8(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSample2DRGB8(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSample2DBump(const NiTable* table, const float* st, const void*, void* out);
NiStatus NiSampleMipRGBA8(const NiTable* table, const float* st, const void* footprint, void* out);
NiStatus NiSampleMipRGB8(const NiTable* table, const float* st, const void* footprint, void* out);
NiStatus NiSampleMipBump(const NiTable* table, const float* st, const void* footprint, void* out);

// RowSamplers.cpp. Bytes are not zero outside, but those at the ends.
NiStatus NiSample1DRGBA8(const NiTable* table, const float* s, const void*, void* out);
NiStatus NiSample1DRGB8(const NiTable* table, const float* s, const void*, void* out);
NiStatus NiSample1DByte(const NiTable* table, const float* s, const void*, void* out);
NiStatus NiVSample1DByte(const NiTable* table, const float* s, const float*, float* out, int32_t count);

// VectorMipSamplers.cpp, only for tables that wrap. The first one serves RGB8 too.
NiStatus NiVSampleMipRGBA8(const NiTable* table, const float* st, const float* footprints, float* out, int32_t count);
NiStatus NiVSampleMipBump(const NiTable* table, const float* st, const float* footprints, float* out, int32_t count);

// Stands in the slot of a table that can't be sampled.
NiStatus NiNoSampler(const NiTable*, const float*, const void*, void*);
