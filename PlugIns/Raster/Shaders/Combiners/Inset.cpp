/*
 * Shows one procedure inside a rectangle of the surface's coordinates and another outside it.
 * Prepare works out the turn once; Shade then finds for each sample how much of the outer
 * procedure it gets, and leaves running and mixing the two to NiMixAlternatives.
 */
#include "PlugIns/Raster/Shaders/Combiners/Alternatives.h"

namespace {

// One procedure within a rectangle of the surface's coordinates, another around it, and a soft border between.
struct NiInsetData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"inside", inside, PARAM_ON_DEMAND},
                                           {"outside", outside, PARAM_ON_DEMAND},
                                           {"minUV", minUV},
                                           {"maxUV", maxUV},
                                           {"blendRegionSize", blendRegionSize},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           {"origin", origin},
                                           {"degrees", degrees},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NEED_UV | PROC_ACTIVE; }

    void Prepare(NiNeeds)
    {
        // The angle is negated because the samples are turned and not the rectangle. At 90 degrees
        // about (0, 0), the sample at (0, 1) is tested as if it lay at (1, 0), so the rectangle
        // appears turned by +90.
        sine = float(std::sin(NiRadians(-degrees)));
        cosine = float(std::cos(NiRadians(-degrees)));
    }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        float outsideShares[kNiBatch] = {};
        for (int i = 0; i < count; ++i)
            outsideShares[i] = OutsideShareAt(degrees != 0 ? Turned(context.uv[i]) : context.uv[i]);
        return NiMixAlternatives({inside, outside, instance->needs}, outsideShares, context, out, count);
    }

    NiVector2 Turned(const NiVector2& uv) const
    {
        const float u = uv.u - origin.u, v = uv.v - origin.v;
        return {cosine * u - sine * v + origin.u, sine * u + cosine * v + origin.v};
    }

    // Without a border, the rectangle's own edges lie outside.
    float OutsideShareAt(const NiVector2& p) const
    {
        // Signed distances past the nearer edge, negative between the two edges.
        const float beyondU = std::max(minUV.u - p.u, p.u - maxUV.u), beyondV = std::max(minUV.v - p.v, p.v - maxUV.v);
        if (beyondU < 0 && beyondV < 0)
            return 0;
        // The distance to the rectangle, so the border is round at its corners. With a border of
        // 0.2 and the default rectangle, (1.1, 0.5) is 0.1 beyond in u and not in v, which gives a
        // share of 0.5.
        return blendRegionSize > 0
                   ? NiLimit(std::hypot(std::max(beyondU, 0.0f), std::max(beyondV, 0.0f)) / blendRegionSize)
                   : 1;
    }

    NiColorSamples inside;
    NiColorSamples outside = NiSampleOf(kNiWhite);
    NiVector2 minUV = {0, 0};
    NiVector2 maxUV = {1, 1};
    float blendRegionSize = 0;
    NiVector2 origin = {0, 0}; // about which it is turned
    float degrees = 0;

    float sine = 0;
    float cosine = 1;
};

} // namespace

constinit const NiProcClass kNiInsetClass = NiClassOf<NiInsetData>("inset");
