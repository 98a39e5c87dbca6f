/*
 * Paints a surface with an image, or turns the image's brightness into one number a sample.
 * GetInfo has to run first: it finds out whether the image is opaque, which decides what Prepare
 * loads and whether the surface counts as transparent. Shade then fetches a batch of texels and
 * sends each through Blended. The opacity variant builds on these steps and averages the resulting
 * colour.
 */
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Textures/MappedTable.h"

namespace {

enum Blend : uint8_t {
    kClearFilter = 0, // the texel as it is; what passes through keeps its colour
    kOverColor = 1,   // "color" shows where the texel is not opaque; so it is for any other value too
    kTexelFilter = 2, // the texel as it is, and as the filter
};

// An image on the surface.
struct NiTextureData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"scale", image.tiling.scale},
                                           {"offset", image.tiling.offset},
                                           {"repeat", image.repeat},
                                           {"name", image.name},
                                           {"sampletype", image.sampleType},
                                           {"color", color},
                                           {"blend", blend},
                                           {"opacity", opacity},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"mappingMode", image.mappingMode},
                                           {"autocache", image.autocache},
                                           {"properties", image.properties},
                                           {"matrix", image.matrix},
                                           kNiAfter});
    }

    NiStatus GetInfo(NiNeeds& needs)
    {
        needs |= NEED_UV | PROC_ACTIVE;
        if (const NiStatus status = NiShaderTableTraits(Environment(), image.Request(NiDataType::RGBA8), traits))
            return status;
        // Outside a Transparent image nothing is painted, unless "color" fills in there with full
        // alpha.
        const bool coversOutside = image.Mode() != NiMappingMode::Transparent || (blend == kOverColor && color.a == 1);
        if (!(traits.opaque && coversOutside))
            needs |= PROC_TRANSPARENT;
        image.needsExtent = image.SampleType() == NiSampleType::Mip || image.SampleType() == NiSampleType::User ||
                            (image.SampleType() == NiSampleType::Automatic && traits.mipMapped);
        if (image.needsExtent)
            needs |= NEED_UV_EXTENT;
        return NI_OK;
    }

    NiStatus Prepare(NiNeeds)
    {
        // An opaque image is loaded without alpha, at three bytes a texel instead of four.
        return image.Prepare(Environment(), image.Request(traits.opaque ? NiDataType::RGB8 : NiDataType::RGBA8));
    }

    bool IsReentrant() const { return image.IsReentrant(); }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // Without a table the samples stay as the caller set them, and this is no error.
        if (!image.table)
            return NI_OK;
        // Room for one batch, so `count` must not exceed kNiBatch.
        NiColor texels[kNiBatch];
        if (const NiStatus status = image.Sample(context, &texels->r, sizeof(NiColor) / sizeof(float), count))
            return status;
        // In Transparent mode even an opaque image keeps its sampled alpha, which tells the places
        // outside it apart.
        const bool isOpaque = image.table->Has(NiTable::opaque) && image.Mode() != NiMappingMode::Transparent;
        for (int i = 0; i < count; ++i) {
            // Scaled first, because Blended compares alpha with exactly 0 and 1.
            const NiColor texel = texels[i] * kNiPerByte;
            out[i] = Blended(isOpaque ? NiWithAlpha(texel, 1) : texel);
        }
        return NI_OK;
    }

    // Under kOverColor a texel with alpha 0.25 is mixed into "color" at 0.25, and the result keeps
    // alpha 0.25. A fully clear texel gives way to "color" with that colour's own alpha, which is
    // 0 by default.
    NiColorSample Blended(const NiColor& texel) const
    {
        // A clear texel must not become the filter; the white one lets what lies behind keep its
        // colour.
        if (blend == kClearFilter || (blend == kTexelFilter && texel.a == 0))
            return {texel, kNiWhite};
        if (blend == kTexelFilter || texel.a == 1)
            return NiSampleOf(texel);
        return NiSampleOf(texel.a == 0 ? color : NiWithAlpha(NiMix(color, texel, texel.a), texel.a));
    }

    NiMappedTable image;
    NiColor color = {1, 1, 1, 0};
    uint8_t blend = kOverColor;
    int16_t opacity = 0; // accepted, without effect

    NiTableTraits traits;
};

// An image's brightness, for a parameter that takes a number for each sample.
struct NiOpacityData : NiTextureData {
    using Result = float;

    // So that "color" is not mixed into the brightness.
    NiOpacityData() { blend = kClearFilter; }

    NiStatus GetInfo(NiNeeds& needs)
    {
        // Added even for an opaque image, as the result depends on brightness, not on alpha.
        needs |= PROC_TRANSPARENT;
        return NiTextureData::GetInfo(needs);
    }

    void GetColor(NiColorSample&, NiSurfaceColor) const {}

    NiStatus Shade(NiShadeContext& context, float* out, int count)
    {
        // Initialised, since the inherited Shade leaves them alone when there is no table.
        NiColorSample samples[kNiBatch] = {};
        const NiStatus status = NiTextureData::Shade(context, samples, count);
        // After a failure `out` stays unwritten. Otherwise 0.9, 0.6 and 0 average to 0.5.
        for (int i = 0; !status && i < count; ++i)
            out[i] = (samples[i].color.r + samples[i].color.g + samples[i].color.b) / 3;
        return status;
    }
};

} // namespace

constinit const NiProcClass kNiTextureClass = NiClassOf<NiTextureData>("texture");
constinit const NiProcClass kNiOpacityClass = NiClassOf<NiOpacityData>("opacity");
