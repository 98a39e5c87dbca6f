/*
 * Lends a shared table one way of being sampled and gives back the old one afterwards. The
 * constructor saves the table's flags, sample type and samplers before it changes anything, Choose
 * may change the sample type after that, and the destructor restores what was saved. The sampling
 * calls read the table's present state, so they belong after both.
 */
#include "PlugIns/Raster/Shaders/Support/TableSampling.h"

#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

uint32_t NiTableSampling::FlagsFor(NiMappingMode mode, uint32_t flags)
{
    using enum NiMappingMode;
    const auto bit = [](NiTable::Flag flag, bool isOn) { return isOn ? uint32_t(flag) : 0; };
    // Other flags pass through untouched. Transparent sets none of the four, and a mirror mode
    // sets neither wrap nor clamp.
    return (flags & ~uint32_t(NiTable::wrap | NiTable::clamp | NiTable::mirrorS | NiTable::mirrorT)) |
           bit(NiTable::wrap, mode == Repeat) | bit(NiTable::clamp, mode == Clamp) |
           bit(NiTable::mirrorS, mode == MirrorS || mode == MirrorBoth) |
           bit(NiTable::mirrorT, mode == MirrorT || mode == MirrorBoth);
}

NiTableSampling::NiTableSampling(NiTable& table, NiMappingMode mode)
    : table(table),
      flags(table.flags),
      sampleType(table.sampleType),
      sampler(table.sampler),
      vectorSampler(table.vectorSampler)
{
    if (const uint32_t wanted = FlagsFor(mode, flags); wanted != flags)
        table.flags = wanted;
}

NiTableSampling::~NiTableSampling()
{
    if (table.flags == flags && table.sampleType == sampleType)
        return;
    table.flags = flags;
    table.sampleType = sampleType;
    table.sampler = sampler;
    table.vectorSampler = vectorSampler;
}

NiStatus NiTableSampling::Choose(NiSampleType wanted)
{
    return wanted == table.sampleType ? NI_OK : NfTableSetSample(&table, wanted);
}

NiColor NiTableSampling::ColorAt(const NiVector2& st) const
{
    NiColor texel = {};
    table.sampler(&table, &st.u, nullptr, &texel);
    return texel * kNiPerByte;
}

NiStatus NiTableSampling::Sample(const NiVector2* st, const NiVector2* extents, float* out, int floatsPerTexel,
                                 int count) const
{
    float footprints[kNiBatch];
    // One footprint stands for both directions: extents of 0.1 and 0.3 give 0.3. The array holds
    // kNiBatch of them, so with extents `count` may not exceed that.
    for (int i = 0; extents && i < count; ++i)
        footprints[i] = std::max(extents[i].u, extents[i].v);
    if (table.Has(NiTable::wrap) && table.Has(NiTable::hasVectorSampler))
        return table.vectorSampler(&table, &st->u, extents ? footprints : nullptr, out, count);

    // A User sampler gets a pointer to both extents, other types one to the single footprint.
    const bool takesBoth = table.sampleType == NiSampleType::User;
    std::fill_n(out, floatsPerTexel * count, 0.0f); // a table that can't be sampled writes nothing
    for (int i = 0; i < count; ++i) {
        const float* const size = !extents ? nullptr : takesBoth ? &extents[i].u : &footprints[i];
        table.sampler(&table, &st[i].u, size, out + i * floatsPerTexel);
    }
    return NI_OK;
}
