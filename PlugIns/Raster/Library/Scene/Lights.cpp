/*
 * Evaluates lights for a batch of samples and keeps the tally of occluders that darkens them.
 * NiShadeLights fills the directions and colours of the context's records through the slots of
 * each light's instance. Occluders gather by colour in NiShadowListAdd, NiShadowListsFlush passes
 * them to the lights, and NiLightsReset takes the darkening back; the lists themselves are emptied
 * by NiShadowListsReset.
 */
#include "PlugIns/Raster/Library/Scene/Lights.h"

#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

NiStatus NiShadeLight(NiLightRecord& light, NiShadeContext& context, int firstSample, int count)
{
    NiProcInstance& instance = *light.instance;
    NiStatus status = NI_OK;
    // Directions go first; if they fail, no colour is computed.
    if (!(light.flags & RECORD_AMBIENT))
        status = instance.slots.LightDirection(instance, context, light.directions + firstSample, count);
    if (!status && instance.slots.Shade)
        status = instance.slots.Shade(instance, context, light.colors + firstSample, count);
    return status;
}

NiStatus NiShadeLights(NiShadeContext& context, int firstSample, int count)
{
    for (NiLightRecord& light : context.lights) {
        NiProcInstance& instance = *light.instance;
        // Checked before the constant lights are skipped, so a failed light stops the shading even
        // if it is one of those.
        if (instance.HasFailed())
            return LINK_FAILURE;
        if (!(instance.needs & PROC_ACTIVE))
            continue;
        NiStatus status = NiShadeLight(light, context, firstSample, count);
        if (!status && (light.flags & RECORD_AFTER_ILLUMINATE))
            status = instance.slots.AfterIlluminate(instance, context, light, count);
        if (status)
            return status;
    }
    return NI_OK;
}

NiStatus NiVerifyShadeTree(const NiProcInstance& instance, NiNeeds allowed, NiParamType resultType)
{
    if (instance.resultType != resultType)
        return RETURN_TYPE_MISMATCH;
    // A light with NEED_POINT and NEED_UV, checked against kNiLightNeeds, has NEED_UV left over,
    // hence INFO_MISSING.
    return instance.needs & ~allowed ? INFO_MISSING : NI_OK;
}

NiStatus NiShadowListAdd(NiLightRecord& light, const NiColor& color, uint16_t count)
{
    NiArray<NiOccluderEntry>& entries = light.shadows->entries;
    // One entry for each colour: red once and then red twice leaves a single entry with count 3.
    NiOccluderEntry* const same = std::ranges::find(entries, color, &NiOccluderEntry::color);
    if (same == entries.end())
        return entries.Append({color, count}) ? NI_OK : NO_MEMORY;
    same->count += count;
    return NI_OK;
}

void NiShadowListsReset(NiRTLightList& lights)
{
    for (NiLightRecord& light : lights.records)
        light.shadows->entries.Clear();
}

bool NiShadowListsAny(const NiRTLightList& lights)
{
    // An entry whose count is 0 does not make a light occluded.
    return std::ranges::any_of(lights.records, [](const NiLightRecord& light) {
        return std::ranges::any_of(light.shadows->entries, &NiOccluderEntry::count);
    });
}

void NiShadowListsFlush(NiRTLightList& lights)
{
    for (NiLightRecord& light : lights.records) {
        for (const NiOccluderEntry& entry : light.shadows->entries) {
            if (entry.count)
                light.instance->slots.Attenuate(*light.instance, entry);
        }
    }
}

void NiLightsReset(NiRTLightList& lights)
{
    for (NiLightRecord& light : lights.records)
        light.instance->slots.ResetLight(*light.instance);
}
