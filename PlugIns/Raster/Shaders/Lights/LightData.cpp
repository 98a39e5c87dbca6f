/*
 * Holds what the lights share: the colour lost to occluders, directions and falloff for lights at
 * a point, and the choice between shadow maps and rays. Attenuate works on workColor in place, so
 * successive occluders multiply until ResetLight restores the full colour.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"

void NiLightData::Attenuate(const NiOccluderEntry& occluders)
{
    const NiColor& glass = occluders.color;
    const int crossings = std::abs(int16_t(occluders.count)); // counted up on the way in and down on the way out
    // The glass tints once, but its alpha counts per crossing: alpha 0.5 crossed twice passes
    // 0.25. Opaque glass is handled apart because pow(0, 0) is 1 and would let light through at a
    // count of zero.
    const float passing = glass.a == 1 ? 0 : float(std::pow(1 - glass.a, crossings));
    NiSetRGB(workColor, workColor * glass * passing);
}

void NiLightData::AttenuateWithAlpha(const NiOccluderEntry& occluders)
{
    Attenuate(occluders);
    if (occluders.color.a == 1)
        workColor.a = 0;
}

void NiPointLightData::Prepare(NiNeeds)
{
    ResetLight();
    place = position;
}

void NiPointLightData::LightDirection(NiShadeContext& context, NiVector* out, int count)
{
    NiGetLocLitDir(context, place, out, count);
    std::copy_n(out, count, lastDirs);
}

void NiPointLightData::NiApplyFalloff(const NiShadeContext& context, NiColor* colors, int count) const
{
    if (falloff.y == 0 && falloff.z == 0)
        return;
    for (int i = 0; i < count; ++i) {
        const float squared = float(NiVecSquaredLength(place - context.P[i]));
        // With falloff {1, 0.5, 0} at distance 4 the divisor is 3. Divisors up to 1 are skipped
        // below, so nearness cannot brighten the light.
        const float divisor = falloff.x + (falloff.y != 0 ? falloff.y * std::sqrt(squared) : falloff.z * squared);
        if (divisor > 1)
            colors[i] = colors[i] * (1 / divisor);
    }
}

void NiGetLocLitDir(const NiShadeContext& context, const NiVector& light, NiVector* out, int count)
{
    for (int i = 0; i < count; ++i)
        out[i] = NiVecUnit(light - context.P[i]);
}

NiNeeds NiLightShadows::NeedsOf(int16_t flags, NiNeeds forRays)
{
    constexpr NiNeeds kForEither = NEED_POINT | NEED_NORMAL | PROC_ACTIVE;
    // Rays are tested first although Prepare prefers maps: with both flags set, rays may still be
    // the kind chosen, and their extra needs must have been announced.
    return flags & LIGHT_RAY_SHADOW   ? kForEither | NEED_TRACE_POINT | forRays
           : flags & LIGHT_SHADOW_MAP ? kForEither
                                      : 0;
}

void NiLightShadows::Prepare(int16_t flags, NiNeeds offered)
{
    byMaps = (flags & LIGHT_SHADOW_MAP) && (offered & OFFER_SHADOW_MAPS);
    byRays = !byMaps && (flags & LIGHT_RAY_SHADOW) && (offered & OFFER_RAY_SHADOWS);
    rays = {};
}
