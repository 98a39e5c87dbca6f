/*
 * Provides surfaces without highlights: one lit by ambient and diffuse light, one that shows its
 * colour unchanged, a plain white one, and one that just reports a colour. The first two take
 * their colours from the inherited parameter and undo the user's changes once these are read. The
 * other two have a single colour and read nothing from the lights.
 */
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"
#include "PlugIns/Raster/Shaders/Surfaces/Lighting.h"

namespace {

// Ambient and diffuse light, without highlights.
struct NiDiffuseData : NiColoredSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"color", color, PARAM_BEFORE},
                                           {"ka", ka},
                                           {"kd", kd},
                                           {"twosided", twosided},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"userDef", userDef, color},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs)
    {
        NiColoredSurfaceData::GetInfo(needs);
        // Shade needs normals and lights on top of what the colour asks for.
        needs |= NEED_NORMAL | PROC_ACTIVE | NEED_LIGHTING;
    }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        const NiColor ambient = NiAmbientSum(context) * ka;
        // A kd of 0 would cancel the sums, so the lights are not visited for them.
        const NiBatchTriples diffuse = kd != 0 ? NiDiffuseSums(context, count) : NiBatchTriples(count);
        // The light's alpha is set to 1 so that the product keeps the colour's opacity. Nothing
        // limits the sum here: diffuse light of 2 at a kd of 0.4 plus an ambient 0.3 multiplies
        // the colour by 1.1.
        for (int i = 0; i < count; ++i)
            out[i] = {color[i].color * NiWithAlpha(NiGetTriple(diffuse, i) * kd + ambient, 1), color[i].filter};
        UndoUserDef(count);
    }

    float ka = 0.3f;
    float kd = 0.4f;
};

// The colour as it is, whatever the lights.
struct NiFlatData : NiColoredSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"color", color, PARAM_BEFORE},
                                           {"userDef", userDef, color},
                                           {"twosided", twosided},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    void Shade(NiShadeContext&, NiColorSample* out, int count)
    {
        // Opacity and filter are copied along with the colour. The copy has to come before the
        // undoing, or the user's changes would be lost.
        std::copy_n(color.values.begin(), count, out);
        UndoUserDef(count);
    }
};

// Stands in for a surface whose descriptor failed.
struct NiErrorShaderData : NiProcData {
    using Result = NiColorSample;
    static constexpr NiColorSample kColor = NiSampleOf(kNiWhite);

    void Shade(NiShadeContext&, NiColorSample* out, int count) { std::fill_n(out, count, kColor); }
    // Shadow and line colours get the same white.
    void GetColor(NiColorSample& out, NiSurfaceColor) const { out = kColor; }
};

// Shades nothing: it only tells a colour.
struct NiShadowProcData : NiProcData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"light", light}, {"backface", backface}, {"color", color}});
    }
    // The kind of colour asked for makes no difference.
    void GetColor(NiColorSample& out, NiSurfaceColor) const { out = NiSampleOf(color); }

    int32_t light = 0; // accepted, without effect, like the next
    int32_t backface = 0;
    NiColor color = kNiWhite;
};

} // namespace

// `constinit` has these set up at compile time, so they are ready before any start-up code runs.
constinit const NiProcClass kNiDiffuseClass = NiClassOf<NiDiffuseData>("diffuse");
constinit const NiProcClass kNiFlatClass = NiClassOf<NiFlatData>("flat");
constinit const NiProcClass kNiErrorShaderClass = NiClassOf<NiErrorShaderData>("errorShader");
constinit const NiProcClass kNiShadowClass = NiClassOf<NiShadowProcData>("shadow");
