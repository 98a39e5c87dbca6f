/*
 * Shades metal from ambient light, highlights and a mirrored environment, the last two tinted by a
 * reflectance or by the angle of view. Shade runs the reflectance's link first, then gathers
 * highlights over the lights, then builds each sample from both. The strengths travel in the
 * highlights' fourth component and end up raising the opacity. Colours changed by the user are
 * undone after the loop that reads them, and rays come last.
 */
#include "PlugIns/Raster/Shaders/Rays/SecondaryRays.h"
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Surfaces/Grazing.h"
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"

namespace {

// The metal's own colour when it is seen head-on, white from the side.
NiColor NiMetalFresnel(const NiColor& color, float NdotV)
{
    // A component of 0.6 becomes 1 - 0.4 * 0.5 = 0.8 at an NdotV of 0.5. The absolute value treats
    // both sides alike.
    return kNiWhite - (kNiWhite - color) * std::abs(NdotV);
}

// A light brighter than white tints no more than white does.
NiColor NiMetalHighlight(const NiColor& light, float strength)
{
    // Alpha is set to 1 before the scaling so that it ends up as the strength. A light of (2, 1,
    // 0.5) at strength 0.5 gives (0.5, 0.5, 0.25, 0.5).
    return NiWithAlpha(NiLimit(light), 1) * strength;
}

// No diffuse light; highlights and the mirrored environment take the metal's colour.
struct NiMetalData : NiColoredSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"color", color, PARAM_BEFORE},
                                           {"hilite", hilite, PARAM_ON_DEMAND},
                                           {"reflectance", reflectance, PARAM_ON_DEMAND},
                                           {"ka", ka},
                                           {"ks", ks},
                                           {"kr", rays.kr},
                                           {"kt", rays.kt},
                                           {"sp", sp},
                                           {"twosided", twosided},
                                           {"envColor", envColor, PARAM_BEFORE},
                                           {"ior", rays.ior},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"userDef", userDef, color},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs)
    {
        NiColoredSurfaceData::GetInfo(needs);
        needs |= rays.Needs(Environment()) | NEED_POINT | NEED_NORMAL | NEED_REFLECT | NEED_NDOTV | PROC_ACTIVE |
                 NEED_LIGHTING;
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        NiColor highlights[kNiBatch] = {};
        // Highlights, environment and their tint are multiplied by ks in the end, so at 0 there is
        // no need to run the link or visit the lights.
        if (ks != 0) {
            if (const NiStatus status = NiExecParamLink(reflectance, context, count))
                return status;
            AddHighlights(context, highlights, count);
        }

        const NiColor ambient = NiAmbientSum(context) * ka;
        for (int i = 0; i < count; ++i) {
            const NiColor& own = color[i].color;
            // A linked reflectance takes the place of the angle's effect and isn't combined with
            // it.
            const NiColor tint = reflectance.IsLinked() ? reflectance[i].color : NiMetalFresnel(own, context.NdotV[i]);
            const NiColor mirrored = envColor.IsLinked() ? envColor[i].color + highlights[i] : highlights[i];
            // An alpha of 0.5, an NdotV of 0.5 and strengths of 0.5 at a ks of 0.6 give 0.125 +
            // 0.3 + 0.5 = 0.925.
            const float opacity = NiGrazingOpacity(own.a, context.NdotV[i], highlights[i].a * ks);
            out[i] = {NiWithAlpha(own * ambient + mirrored * tint * ks, opacity), color[i].filter};
        }
        UndoUserDef(count);
        return MayTraceRays() ? rays.AddTo(context, out, count) : NI_OK;
    }

    // The fourth component sums the strengths.
    void AddHighlights(const NiShadeContext& context, NiColor* sums, int count) const
    {
        const NiHighlight highlight(sp);
        const NiBatchTriples reflections(context.R, count);
        NiBatchFloats strengths = {};
        for (const NiLightRecord& light : NiDirectLights(context)) {
            NiDotArray(reflections, light, strengths, count);
            // Spares the loop for a light that gives no highlight in the batch.
            if (!highlight.LookUp(strengths, count))
                continue;
            for (int i = 0; i < count; ++i)
                sums[i] = sums[i] + NiMetalHighlight(light.colors[i], strengths[i]);
        }
    }

    NiPerSample<float> hilite; // accepted, without effect
    NiColorSamples reflectance;
    NiColorSamples envColor;
    float ka = 0.4f;
    float ks = 0.6f;
    float sp = 0.2f;
    NiSecondaryRays rays;
};

} // namespace

constinit const NiProcClass kNiMetalClass = NiClassOf<NiMetalData>("metal");
