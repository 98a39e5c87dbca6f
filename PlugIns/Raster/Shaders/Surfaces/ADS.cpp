/*
 * Shades a surface from separate ambient, diffuse and specular colours, blended with a texture,
 * and works out an opacity for each sample. GetInfo asks for the inputs that the parameters call
 * for, and Prepare turns the shininess into the highlight that Shade uses. For a lit surface,
 * Shade sums the light of the whole batch first, then puts each sample together, undoes the user's
 * colour changes, and adds rays last. A condition changed in Shade or OpacityAt needs the matching
 * change in GetInfo.
 */
#include "PlugIns/Raster/Shaders/Rays/SecondaryRays.h"
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Surfaces/Grazing.h"
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"

namespace {

// A highlight whose exponent is a power of two.
class PowerHighlight {
public:
    // A shininess of 0.32 gives 3.205, so 3 squarings and an exponent of 8, with a cutoff near
    // 0.42 and a scale near 0.48. The rounding term keeps a product just short of a whole number
    // from losing a squaring.
    explicit PowerHighlight(float shininess = 0)
        : squarings(int(NiLimit(shininess * kSquaringsPerUnit + kRounding, 0, kMostSquarings)))
    {
        // Cutoff and scale stay 0 here, so the strengths come out 0. A shininess of 0.05 ends this
        // way.
        if (squarings == 0)
            return;
        // The cosine whose power is just kFaintest; what would be fainter is dropped.
        cutoff = float(std::pow(kFaintest, std::ldexp(1.0, -squarings)));
        scale = float(std::sin(shininess * std::numbers::pi / 2));
    }

    NiLanes StrengthOf(NiLanes cosines) const
    {
        // Negative cosines have to go before the squaring, which would make them positive.
        NiLanes power = cosines > cutoff ? cosines : 0;
        for (int i = 0; i < squarings; ++i)
            power *= power;
        return power * scale;
    }

private:
    static constexpr float kSquaringsPerUnit = 10;
    static constexpr float kRounding = 0.005f;
    static constexpr float kMostSquarings = 32; // by then every float below 1 has become 0
    static constexpr double kFaintest = 0.001;

    int squarings;
    float cutoff = 0;
    float scale = 0;
};

struct Highlights {
    NiBatchTriples colors;
    NiBatchFloats strengths = {};
};

// Each light's cosines become strengths in place, before they weigh its colour. The sums are added
// to, so they must start at zero.
void NiFastLight(const NiShadeContext& context, const PowerHighlight& highlight, Highlights& sums, int count)
{
    const NiBatchTriples reflections(context.R, count);
    NiBatchFloats strengths = {};
    for (const NiLightRecord& light : NiDirectLights(context)) {
        NiDotArray(reflections, light, strengths, count);
        for (int group = 0; group < NiGroupsOf(count); ++group) {
            strengths.groups[group] = highlight.StrengthOf(strengths.groups[group]);
            sums.strengths.groups[group] += strengths.groups[group];
        }
        NiAccumLightColor(strengths, light, sums.colors, count);
    }
}

// A colour each for ambient, diffuse and specular light, with which textures are blended. Its `color` is the texture's.
struct NiADSData : NiColoredSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"ambColor", ambColor},
                                           {"diffColor", diffColor},
                                           {"specColor", specColor},
                                           {"transparency", transparency},
                                           {"shininess", shininess},
                                           {"txtBlend", txtBlend},
                                           {"opacBlend", opacBlend},
                                           {"envBlend", envBlend},
                                           {"txtColor", color, PARAM_BEFORE},
                                           {"opacValue", opacValue, PARAM_BEFORE},
                                           {"envColor", envColor, PARAM_BEFORE},
                                           {"selfIllum", selfIllum},
                                           {"type", type},
                                           {"twosided", twosided},
                                           {"decal", decal},
                                           {"reflBlend", rays.kr},
                                           {"transBlend", rays.kt},
                                           {"ior", rays.ior},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"specularOpacity", specularOpacity},
                                           {"userDef", userDef, color},
                                           kNiAfter});
    }

    bool IsUnlit() const { return type == 0; }
    // A transparency of 0.3 gives 0.7 and one of -0.3 gives -0.7: the sign carries over to the
    // opacity.
    float Opacity() const { return (transparency >= 0 ? 1 : -1) - transparency; }

    void GetInfo(NiNeeds& needs)
    {
        givenColor = color[0];
        needs |= NEED_POINT | (transparency != 0 ? PROC_TRANSPARENT : 0);
        if (IsUnlit()) {
            needs |= PROC_WIREFRAME;
            return;
        }
        needs |= rays.Needs(Environment()) | NEED_NORMAL | PROC_ACTIVE | NEED_LIGHTING;
        needs |= (specularOpacity != 0 ? NEED_NDOTV : 0) | (twosided ? 0 : PROC_ONE_SIDED);
        needs |= (opacBlend > 0 ? PROC_TRANSPARENT : 0) | (shininess > 0 ? NEED_REFLECT : 0);
    }

    // Done ahead of shading, as the power and the sine depend on no sample.
    void Prepare(NiNeeds) { highlight = PowerHighlight(shininess); }

    NiStatus GetColor(NiColorSample& out, NiSurfaceColor which) const
    {
        NiColorSample own = {NiWithAlpha(diffColor, Opacity()), diffColor};
        if (which == NiSurfaceColor::Shadow)
            PaleFilter(own);
        return GetColorOr(&own, out, which);
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        if (IsUnlit()) {
            // The limit matters for a transparency below -2: -2.5 would give an opacity of 1.5.
            std::fill_n(out, count, NiColorSample{NiWithAlpha(diffColor, std::min(Opacity(), 1.0f)), diffColor});
            return NI_OK;
        }
        const NiColor ambient = NiAmbientSum(context);
        // A self-lit surface skips the sums, and the loop puts white in their place.
        const NiBatchTriples diffuse = selfIllum ? NiBatchTriples(count) : NiDiffuseSums(context, count);
        // Strengths start at zero, so OpacityAt can read them even when no highlight was worked
        // out.
        Highlights highlights = {NiBatchTriples(count)};
        if (shininess > 0)
            NiFastLight(context, highlight, highlights, count);

        for (int i = 0; i < count; ++i) {
            const NiColor diffuseColor = Textured(diffColor, i);
            NiColor lit =
                Textured(ambColor, i) * ambient + diffuseColor * (selfIllum ? kNiWhite : NiGetTriple(diffuse, i));
            if (shininess > 0)
                lit = lit + (NiGetTriple(highlights.colors, i) + Mirrored(i)) * specColor;
            out[i] = {NiWithAlpha(lit, OpacityAt(context, i, highlights.strengths[i])), diffuseColor};
            // Comes after the assignment, since it reads the opacity just stored.
            PaleFilter(out[i]);
        }
        // Textured reads the changed colours, so the undoing waits for the loop to end.
        UndoUserDef(count);
        return MayTraceRays() ? rays.AddTo(context, out, count) : NI_OK;
    }

    // A decal lets the surface's own colour through where it is not opaque.
    NiColor Textured(const NiColor& own, int sample) const
    {
        if (txtBlend == 0 || !(color.IsLinked() || userDef.IsLinked()))
            return own;
        const NiColor& texel = color[sample].color;
        // With a decal, a blend of 1 and a texel of 0.2 at alpha 0.25, an own 0.8 gives 0.8 * 0.75
        // + 0.2 = 0.8. Without the decal the texel alone is left.
        return NiWithAlpha(own * (1 - txtBlend * (decal ? texel.a : 1)) + texel * txtBlend, texel.a);
    }

    NiColor Mirrored(int sample) const
    {
        return envColor.IsLinked() ? envColor[sample].color * (envBlend * shininess) : NiColor{};
    }

    float OpacityAt(const NiShadeContext& context, int sample, float highlights) const
    {
        float opacity = Opacity();
        // A linked opacity replaces the transparency rather than scaling it: a blend of 0.5 and a
        // value of 0.6 give 0.3. The texture's alpha serves where opacValue has no link.
        if (opacBlend != 0 && (opacValue.IsLinked() || color.IsLinked()))
            opacity = opacBlend * (opacValue.IsLinked() ? opacValue[sample] : color[sample].color.a);
        if (specularOpacity == 0)
            return opacity;
        // Highlights don't darken a shadow, but the grazing term still counts for shadow rays.
        const bool castsShadow = context.rays && (context.rays[sample].depth & kNiShadowRayMark);
        return NiGrazingOpacity(opacity, context.NdotV[sample], castsShadow ? 0 : highlights * specularOpacity);
    }

    // The clearer the surface, the less it colours what passes through.
    static void PaleFilter(NiColorSample& sample)
    {
        NiSetRGB(sample.filter, NiMix(kNiWhite, sample.filter, sample.color.a));
    }

    NiColor ambColor = kNiRed;
    NiColor diffColor = kNiRed;
    NiColor specColor = kNiWhite;
    float transparency = 0;
    float shininess = 0.32f;
    float txtBlend = 0;
    float opacBlend = 0;
    float envBlend = 0;
    float specularOpacity = 0;
    NiPerSample<float> opacValue;
    NiColorSamples envColor;
    int16_t selfIllum = 0;
    // GetInfo and Shade tell 0 from the rest and nothing finer.
    int16_t type = 3;
    int16_t decal = 0;
    NiSecondaryRays rays;

    PowerHighlight highlight;
};

} // namespace

constinit const NiProcClass kNiADSClass = NiClassOf<NiADSData>("ADS");
