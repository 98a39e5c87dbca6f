/*
 * Three ways to combine two procedures: by a number, by the opacity of a third, or by laying one
 * over the other. What decides the mix runs before Shade, while the procedures it may make
 * needless run on demand from within it. The first two leave that to NiMixAlternatives; the
 * overlay has its own test, as its foreground has run already.
 */
#include "PlugIns/Raster/Shaders/Combiners/Alternatives.h"

namespace {

// Two procedures, mixed by a number.
struct NiLirpData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"shader0", shader0, PARAM_ON_DEMAND},
                                           {"shader1", shader1, PARAM_ON_DEMAND},
                                           {"blend", blend, PARAM_BEFORE},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // A blend of 0 gives shader0 and 1 gives shader1, so the default of 1 never runs shader0.
        // Passing the needs lets shader1 start from the batch's own normals.
        return NiMixAlternatives({shader0, shader1, instance->needs}, blend.values.data(), context, out, count);
    }

    NiColorSamples shader0;
    NiColorSamples shader1 = NiSampleOf(kNiWhite);
    NiPerSample<float> blend = 1;
};

// Two procedures, mixed by the opacity of a third.
struct NiSelectData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"shader0", shader0, PARAM_ON_DEMAND},
                                           {"shader1", shader1, PARAM_ON_DEMAND},
                                           {"select", select, PARAM_BEFORE},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        float clearness[kNiBatch] = {};
        // The shares are those of shader0, which goes second below: an opacity of 0.25 gives 0.75
        // of shader0 and 0.25 of shader1.
        for (int i = 0; i < count; ++i)
            clearness[i] = 1 - select[i].color.a;
        // With 0 for the needs, normals aren't put back in between, so shader0 sees those that
        // shader1 leaves. The order of the two therefore matters.
        return NiMixAlternatives({shader1, shader0, 0}, clearness, context, out, count);
    }

    NiColorSamples shader0 = NiSampleOf(kNiWhite);
    NiColorSamples shader1 = NiSampleOf(kNiWhite);
    NiColorSamples select = NiSampleOf(kNiWhite);
};

// One procedure over another, which runs only where it can be seen.
struct NiOverlayData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"background", background, PARAM_ON_DEMAND},
                                           {"foreground", foreground, PARAM_BEFORE},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // One sample that isn't opaque is enough to run the background for the whole batch. If it
        // is skipped, Over still gets its samples but returns the front without using them.
        const bool isCovered = std::all_of(&foreground[0], &foreground[0] + count,
                                           [](const NiColorSample& front) { return front.color.a >= 1; });
        const NiStatus status = isCovered ? NI_OK : NiExecParamLink(background, context, count);
        for (int i = 0; !status && i < count; ++i)
            out[i] = Over(foreground[i], background[i]);
        return status;
    }

    static NiColorSample Over(const NiColorSample& front, const NiColorSample& back)
    {
        const float opacity = front.color.a;
        if (opacity >= 1 || opacity <= 0)
            return opacity >= 1 ? front : back;
        // The back is tinted by the front's filter before the front covers it. Opacities combine
        // by what they let through: 0.25 over 0.5 gives 1 - 0.75 * 0.5 = 0.625.
        return {
            NiWithAlpha(NiMix(back.color * front.filter, front.color, opacity), 1 - (1 - opacity) * (1 - back.color.a)),
            NiWithAlpha(back.filter * front.filter, 0)};
    }

    NiColorSamples background = NiSampleOf(kNiWhite);
    NiColorSamples foreground = NiSampleOf(kNiRed);
};

} // namespace

constinit const NiProcClass kNiLirpClass = NiClassOf<NiLirpData>("lirp");
constinit const NiProcClass kNiSelectClass = NiClassOf<NiSelectData>("select");
constinit const NiProcClass kNiOverlayClass = NiClassOf<NiOverlayData>("overlay");
