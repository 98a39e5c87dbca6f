#include "PlugIns/Raster/Tables/Samplers/Samplers.h"
#include "PlugIns/Raster/Tables/Samplers/Taps.h"

namespace {

bool IsInside(float s)
{
    return s >= 0 && s <= 1;
}

float Repeated(const NiTable* table, float s)
{
    return table->Has(NiTable::wrap) && !IsInside(s) ? s - std::floor(s) : s;
}

// 0 is the first element and 1 the last.
NiTap TapOf(const NiTable* table, float s)
{
    return NiEdgeTap(float(table->size[0] - 1) * s, table->size[0]);
}

template<class Texels>
NiStatus SampleColor(const NiTable* table, float s, void* out)
{
    const NiTexelGrid<Texels> row{table->data, table->size[0], 1};
    s = Repeated(table, s);
    NiStoreChannels<Texels>(IsInside(s) ? Texels::Settle(row.InRow(TapOf(table, s), 0)) : NiChannels{}, out);
    return NI_OK;
}

// The blend of a row of colours keeps its alpha, however near to opaque.
struct UnsettledRGBA8Texels : NiRGBA8Texels {
    static NiChannels Settle(NiChannels blend) { return blend; }
};

float ByteAt(const NiTable* table, float s)
{
    if (!std::isfinite(s))
        return 0;
    const NiTap tap = TapOf(table, std::clamp(s, 0.0f, 1.0f));
    // As a difference, so that what lies between two equal bytes is not truncated to one less.
    const int first = table->data[tap.index];
    return float(first) + tap.fraction * float(table->data[tap.neighbour] - first);
}

} // namespace

NiStatus NiSample1DRGBA8(const NiTable* table, const float* s, const void*, void* out)
{
    return SampleColor<UnsettledRGBA8Texels>(table, *s, out);
}

NiStatus NiSample1DRGB8(const NiTable* table, const float* s, const void*, void* out)
{
    return SampleColor<NiRGB8Texels>(table, *s, out);
}

NiStatus NiSample1DByte(const NiTable* table, const float* s, const void*, void* out)
{
    *static_cast<uint8_t*>(out) = uint8_t(ByteAt(table, Repeated(table, *s)));
    return NI_OK;
}

NiStatus NiVSample1DByte(const NiTable* table, const float* s, const float*, float* out, int32_t count)
{
    for (int32_t i = 0; i < count; ++i)
        out[i] = ByteAt(table, s[i]);
    return NI_OK;
}
