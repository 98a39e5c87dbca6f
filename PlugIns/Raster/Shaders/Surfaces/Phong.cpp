/*
 * Shades a surface with limited ambient and diffuse light and adds highlights and a mirrored
 * environment on top. GetInfo counts the linked parameters, and that count decides both where
 * Shade takes the surface colours from and what IsReentrant answers, so it has to run before them.
 * When the colour has the one link, Shade runs it straight into the output and then overwrites
 * each sample in place. Otherwise the colours are read from the parameter's own values.
 */
#include "PlugIns/Raster/Shaders/Rays/SecondaryRays.h"
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"

#include <cstring>

namespace {

// Highlights in the colour of the lights, over ambient and diffuse light. However many lights there are, those two show
// the surface's own colour at most.
struct NiPhongData : NiColoredSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"color", color, PARAM_BEFORE},
                                           {"hilite", hilite, PARAM_ON_DEMAND},
                                           {"ka", ka},
                                           {"kd", kd},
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
                                           kNiBefore,
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs)
    {
        NiColoredSurfaceData::GetInfo(needs);
        // The list ends with a null name. Links of other parameters count too, userDef and
        // envColor included.
        for (const NiParamRecord* param = instance->params; param->name; ++param)
            linkCount += param->link != nullptr;
        // Shade runs the colour's link itself, so it is taken off the links to run beforehand.
        if (HasOnlyColorLinked())
            instance->linkBits &= ~LINKS_BEFORE;
        // Without links or rays the opacity is the given alpha throughout, as Shade passes it on
        // unchanged.
        if (linkCount == 0 && rays.kr == 0 && rays.kt == 0)
            instance->leastOpacity = givenColor.color.a;
        needs |= rays.Needs(Environment()) | NEED_NORMAL | NEED_REFLECT | PROC_ACTIVE | NEED_LIGHTING;
    }

    // Such a colour goes straight to where the surface's own will be, so that threads don't share a place for it.
    bool HasOnlyColorLinked() const { return linkCount == 1 && color.IsLinked(); }

    // Links other than the colour's leave their values in this object, where threads would
    // overwrite each other's. A lone colour link is reentrant when its own procedure is.
    bool IsReentrant() const
    {
        return rays.kr == 0 && rays.kt == 0 &&
               (linkCount == 0 || (HasOnlyColorLinked() && (color.record->link->state & PROC_REENTRANT)));
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        const NiColorSample* const colors = HasOnlyColorLinked() ? out : color.values.data();
        if (const NiStatus status = colors == out ? NiProcShade(*color.record->link, context, out, count) : NI_OK)
            return status;
        const bool mirrors = envColor.IsLinked();
        // With an environment the ambient share is cut by kd too: 0.3 * 0.4 = 0.12 at the
        // defaults.
        const NiColor ambient = NiAmbientSum(context) * (mirrors ? ka * kd : ka);
        const NiBatchTriples diffuse = kd != 0 ? NiDiffuseSums(context, count) : NiBatchTriples(count);
        NiBatchTriples specular(count);
        if (const NiStatus status = ks != 0 ? AddHighlights(context, specular, count) : NI_OK)
            return status;

        for (int i = 0; i < count; ++i) {
            // Limited before the colour is applied: diffuse light of 3 at a kd of 0.4 plus an
            // ambient 0.3 makes 1.5, which counts as 1. Since `colors` may be `out`, the sample is
            // read before it is written.
            NiColor lit = NiLimit(NiGetTriple(diffuse, i) * kd + ambient) * colors[i].color;
            if (mirrors)
                lit = lit + envColor[i].color * ks;
            out[i] = {NiWithAlpha(lit + NiGetTriple(specular, i) * ks, colors[i].color.a), colors[i].filter};
        }
        UndoUserDef(count);
        return MayTraceRays() ? rays.AddTo(context, out, count) : NI_OK;
    }

    NiStatus AddHighlights(NiShadeContext& context, NiBatchTriples& sums, int count)
    {
        const NiHighlight highlight(sp);
        const NiBatchTriples reflections(context.R, count);
        NiBatchFloats strengths = {};
        for (const NiLightRecord& light : NiDirectLights(context)) {
            NiDotArray(reflections, light, strengths, count);
            if (hilite.IsLinked()) {
                // The procedure gets the raw cosines, negative ones included, and the table is not
                // consulted.
                std::memcpy(hilite.values.data(), strengths.groups, count * sizeof(float));
                if (const NiStatus status = NiExecParamLink(hilite, context, count))
                    return status;
                std::memcpy(strengths.groups, hilite.values.data(), count * sizeof(float));
            } else if (!highlight.LookUp(strengths, count)) {
                continue;
            }
            NiAccumLightColor(strengths, light, sums, count);
        }
        return NI_OK;
    }

    NiPerSample<float> hilite; // a procedure linked to it finds the cosines there, and leaves the strengths
    NiColorSamples envColor;
    float ka = 0.3f;
    float kd = 0.4f;
    float ks = 0.3f;
    float sp = 0.2f;
    NiSecondaryRays rays;
    int linkCount = 0;
};

} // namespace

constinit const NiProcClass kNiPhongClass = NiClassOf<NiPhongData>("phong");
