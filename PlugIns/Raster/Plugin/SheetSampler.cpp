#include "PlugIns/Raster/Plugin/SheetSampler.h"

#include "PlugIns/Common/Facets/TextureSheet.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"
#include "PlugIns/Raster/Tables/Samplers/LevelOfDetail.h"
#include "PlugIns/Raster/Tables/Samplers/Taps.h"

namespace {

// How many texels of a version lie in a pixel. With more, lines would look dotted; with fewer, letters blurred.
constexpr float kTexelsPerPixel = 1.4f;

// `texel` counts those of the finest version.
NiTap TapIn(const SheetAxis& axis, int32_t number, float texel)
{
    static constexpr float kShares[SheetAxis::kVersions] = {1, 1 / 2.f, 1 / 4.f, 1 / 8.f, 1 / 16.f};
    const auto [start, size] = axis.At(number);
    const NiTap tap = NiEdgeTap(NiLimit(texel * kShares[number] - 0.5f, 0, float(size - 1)), size);
    return {start + tap.index, start + tap.neighbour, tap.fraction};
}

// In the two versions that suit a sample best.
struct Taps {
    // `shift` in texels of the finest version.
    Taps(int32_t length, float place, float shift, float extent)
    {
        constexpr float kLast = SheetAxis::kVersions - 1;
        const SheetAxis axis = SheetAxis::OfLength(length);
        const float texel = place * float(axis.size) + shift, reach = extent * float(axis.size) / kTexelsPerPixel;
        const float level = reach > 1 ? std::min(NiFastLog2(reach), kLast) : 0;
        const auto whole = int32_t(level);
        finer = TapIn(axis, whole, texel);
        fraction = level - float(whole);
        if (fraction != 0)
            coarser = TapIn(axis, whole + 1, texel);
    }

    // Of what `sample` gives for each.
    NiChannels Blend(auto sample) const
    {
        const NiChannels first = sample(finer);
        return fraction == 0 ? first : NiMix(first, sample(coarser), fraction);
    }

    NiTap finer, coarser;
    float fraction; // the coarser one's share
};

// Blending with clear texels, which are black, has darkened the paint by as much as it shows of what lies behind.
NiChannels WithPaintAsItWas(NiChannels blend)
{
    const float opacity = blend[NiRGBA8Texels::kAlpha];
    if (opacity <= 0 || opacity >= kNiOpaqueAlpha)
        return blend;
    blend *= kNiOpaqueAlpha / opacity;
    blend[NiRGBA8Texels::kAlpha] = opacity;
    return blend;
}

// `shift` in texels, to the right and down.
inline NiStatus Sample(const NiTable* table, const float* st, float shift, const void* extent, void* out)
{
    const auto& [extentS, extentT] = *static_cast<const NiVector2*>(extent);
    const NiTexelGrid<NiRGBA8Texels> sheet{table->data, table->size[0], table->size[1]};
    const Taps across(sheet.width, st[0], shift, extentS), up(sheet.height, st[1], -shift, extentT);
    const NiChannels color = up.Blend([&](const NiTap& row) {
        return across.Blend([&](const NiTap& column) { return sheet.Bilinear(column, row); });
    });
    // They have the order of an ArtPicture's.
    const NiChannels ordered = __builtin_shufflevector(color, kNiOpaqueAlpha - color, 1, 2, 3, 4);
    NiStoreChannels<NiRGBA8Texels>(WithPaintAsItWas(NiRGBA8Texels::Settle(ordered)), out);
    return NI_OK;
}

} // namespace

[[gnu::flatten]] NiStatus SampleSheet(const NiTable* table, const float* st, const void* extent, void* out)
{
    return Sample(table, st, 0, extent, out);
}

[[gnu::flatten]] NiStatus SampleSheetAtCorners(const NiTable* table, const float* st, const void* extent, void* out)
{
    return Sample(table, st, 0.5f, extent, out);
}
