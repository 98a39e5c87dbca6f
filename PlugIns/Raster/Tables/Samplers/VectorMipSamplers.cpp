/*
 * Takes many samples at once from the levels of a MIP-mapped table, blending four texels in each
 * of two levels and then the two results. The two entry points pick the texel type and hand it to
 * SampleAll, which refuses tables that do not wrap and cuts the request into batches for
 * SampleBatch. Scratch arrays live on the stack, so calls share nothing but the table, which they
 * only read. The table needs its level record and its data before a call.
 */
#include "PlugIns/Raster/Tables/Samplers/LevelOfDetail.h"
#include "PlugIns/Raster/Tables/Samplers/Samplers.h"
#include "PlugIns/Raster/Tables/Samplers/Taps.h"

// A batch goes through three passes: levels, addresses, blends. With every address known before the first texel is
// read, the waits for memory overlap.

namespace {

// Also the length of SampleBatch's arrays, so a batch must not be longer.
constexpr int32_t kBatchSize = 32;

// The four texels around a sample in one level.
struct Cell {
    const uint8_t *upperLeft, *upperRight, *lowerLeft, *lowerRight;
    float fx, fy;
};

// Rows are stored from the top while t runs up, hence the subtraction: in a level 4 rows high, t =
// 0.25 gives 3, which is row 3 with row 0 as its neighbour across the wrap.
template<class Texels>
Cell NiMipTexelAddr(const NiMipLevel& level, const uint8_t* storage, const float* st)
{
    const NiTap across = NiWrappedTap(level.width * st[0], level.width);
    const NiTap down = NiWrappedTap(level.height - st[1] * level.height, level.height);
    const size_t rowBytes = size_t(level.width) * Texels::kBytes;
    const uint8_t* upper = storage + level.offset + down.index * rowBytes;
    const uint8_t* lower = storage + level.offset + down.neighbour * rowBytes;
    const int32_t left = across.index * Texels::kBytes, right = across.neighbour * Texels::kBytes;
    __builtin_prefetch(upper + left);
    __builtin_prefetch(lower + left);
    return {upper + left, upper + right, lower + left, lower + right, across.fraction, down.fraction};
}

template<class Texels>
NiChannels NiMipLerp(const Cell& cell)
{
    return NiMix(NiMix(Texels::Load(cell.upperLeft), Texels::Load(cell.upperRight), cell.fx),
                 NiMix(Texels::Load(cell.lowerLeft), Texels::Load(cell.lowerRight), cell.fx), cell.fy);
}

template<class Texels>
[[gnu::flatten]] void SampleBatch(const NiTable* table, const float* st, const float* footprints, float* out,
                                  int32_t count)
{
    const NiMipRecord* mip = table->extra.mip;
    int32_t pairs[kBatchSize][2];
    float fractions[kBatchSize];
    NiMipLevels(mip, footprints, pairs, fractions, count);

    Cell finer[kBatchSize], coarser[kBatchSize];
    for (int32_t i = 0; i < count; ++i) {
        finer[i] = NiMipTexelAddr<Texels>(mip->level[pairs[i][0]], table->data, st + 2 * i);
        coarser[i] = NiMipTexelAddr<Texels>(mip->level[pairs[i][1]], table->data, st + 2 * i);
    }

    for (int32_t i = 0; i < count; ++i) {
        const NiChannels blend = NiMix(NiMipLerp<Texels>(finer[i]), NiMipLerp<Texels>(coarser[i]), fractions[i]);
        // NiWrappedTap put a coordinate that is not finite at texel 0, which kept the addresses
        // inside the table. The made-up blend is dropped here, its alpha too.
        NiStoreChannels<Texels>(NiIsFinite(st + 2 * i) ? Texels::Settle(blend) : NiChannels{},
                                out + i * Texels::kChannels);
    }
}

template<class Texels>
NiStatus SampleAll(const NiTable* table, const float* st, const float* footprints, float* out, int32_t count)
{
    if (!table->Has(NiTable::wrap))
        return FAILURE;
    // 70 samples go as 32, 32 and 6. A count of 0 or less does nothing and succeeds.
    for (ptrdiff_t first = 0; first < count; first += kBatchSize)
        SampleBatch<Texels>(table, st + 2 * first, footprints ? footprints + first : nullptr,
                            out + first * Texels::kChannels, std::min(int32_t(count - first), kBatchSize));
    return NI_OK;
}

} // namespace

NiStatus NiVSampleMipRGBA8(const NiTable* table, const float* st, const float* footprints, float* out, int32_t count)
{
    if (table->dataType == NiDataType::RGB8)
        return SampleAll<NiRGB8Texels>(table, st, footprints, out, count);
    if (table->Has(NiTable::opaque))
        return SampleAll<NiOpaqueRGBA8Texels>(table, st, footprints, out, count);
    return SampleAll<NiRGBA8Texels>(table, st, footprints, out, count);
}

NiStatus NiVSampleMipBump(const NiTable* table, const float* st, const float* footprints, float* out, int32_t count)
{
    return SampleAll<NiBumpTexels>(table, st, footprints, out, count);
}
