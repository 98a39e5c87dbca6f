#include "PlugIns/Raster/Shaders/Support/TableSampling.h"

#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

NiTableSampling::NiTableSampling(NiTable& table, NiMappingMode mode)
    : table(table),
      flags(table.flags),
      sampleType(table.sampleType),
      sampler(table.sampler),
      vectorSampler(table.vectorSampler)
{
    using enum NiMappingMode;
    table.Set(NiTable::wrap, mode == Repeat);
    table.Set(NiTable::clamp, mode == Clamp);
    table.Set(NiTable::mirrorS, mode == MirrorS || mode == MirrorBoth);
    table.Set(NiTable::mirrorT, mode == MirrorT || mode == MirrorBoth);
}

NiTableSampling::~NiTableSampling()
{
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

NiStatus NiTableSampling::Sample(const NiVector2* st, const float* footprints, float* out, int floatsPerTexel,
                                 int count) const
{
    if (table.Has(NiTable::wrap) && table.Has(NiTable::hasVectorSampler))
        return table.vectorSampler(&table, &st->u, footprints, out, count);
    std::fill_n(out, floatsPerTexel * count, 0.0f); // a table that can't be sampled writes nothing
    for (int i = 0; i < count; ++i)
        table.sampler(&table, &st[i].u, footprints ? footprints + i : nullptr, out + i * floatsPerTexel);
    return NI_OK;
}
