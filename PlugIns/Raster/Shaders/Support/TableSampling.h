#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Core/Vector.h"
#include "PlugIns/Raster/Tables/Table.h"

// What a table shows outside 0 to 1.
enum class NiMappingMode : uint8_t { Transparent, Repeat, Clamp, MirrorS, MirrorT, MirrorBoth };

// Procedures share tables but not their ways of sampling them: this sets one way, for as long as it lives. It writes
// nothing to a table that is already sampled so.
class NiTableSampling {
public:
    static uint32_t FlagsFor(NiMappingMode mode, uint32_t flags);

    NiTableSampling(NiTable& table, NiMappingMode mode);
    NiTableSampling(const NiTableSampling&) = delete;
    ~NiTableSampling();

    NiStatus Choose(NiSampleType sampleType);

    // From 0 to 1; transparent black where the table has nothing.
    NiColor ColorAt(const NiVector2& st) const;

    // `out` takes `floatsPerTexel` floats for each sample, as the sampler gives them. The extents may be null.
    NiStatus Sample(const NiVector2* st, const NiVector2* extents, float* out, int floatsPerTexel, int count) const;

private:
    NiTable& table;
    const uint32_t flags;
    const NiSampleType sampleType;
    const NiSampler sampler;
    const NiVectorSampler vectorSampler;
};
