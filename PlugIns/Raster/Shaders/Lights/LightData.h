#pragma once

#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Shaders/Rays/ShadowRays.h"
#include "PlugIns/Raster/Shaders/Shadows/ShadowView.h"
#include "PlugIns/Raster/Shaders/Support/ProcData.h"

// Prepare starts a light afresh from its parameters, and Transform moves it from there into the camera's space.

// What all lights have.
struct NiLightData : NiProcData {
    using Result = NiColor;

    void GetLightFlags(uint32_t& out) const { out = uint16_t(flags); }
    void ResetLight() { workColor = color; }
    void Attenuate(const NiOccluderEntry& occluders);
    // For lights whose fourth component fades with the others: an opaque occluder takes that too.
    void AttenuateWithAlpha(const NiOccluderEntry& occluders);

    NiColor color = kNiWhite;
    float intensity = 1; // accepted, without effect
    int16_t flags = 0;   // NiLightFlag

    NiColor workColor = kNiWhite; // the colour, less what occluders have taken since the last reset
};

// One that shines from a point, and may grow fainter with the distance.
struct NiPointLightData : NiLightData {
    static constexpr NiNeeds kNeeds = NEED_POINT | PROC_ACTIVE;

    void Prepare(NiNeeds);
    void Transform(const NiMatrix& transform, const NiMatrix&) { place = NiXformPoint(transform, position); }
    void LightDirection(NiShadeContext& context, NiVector* out, int count);

    void NiApplyFalloff(const NiShadeContext& context, NiColor* colors, int count) const;

    NiVector position = {};
    NiVector falloff = {1, 0, 0}; // it is divided by x + y * distance or, where y is 0, by x + z * distance squared

    NiVector place = {};
    NiVector lastDirs[kNiBatch] = {}; // towards the light, for the Shade that follows
};

void NiGetLocLitDir(const NiShadeContext& context, const NiVector& light, NiVector* out, int count);

// The shadows of a light that can have either kind.
struct NiLightShadows {
    // Of a light with these flags, and what a light at a point needs more.
    static NiNeeds NeedsOf(int16_t flags, NiNeeds forRays = 0);

    // Maps go before rays, where the renderer offers both.
    void Prepare(int16_t flags, NiNeeds offered);

    NiShadowMapParams params;

    bool byMaps = false;
    bool byRays = false;
    NiShadowRays rays;
    int viewCount = 0; // given since BeginShadowViews
};
