/*
 * Builds the lists of lights that shading runs through: one for the whole scene in
 * renderer.lights, then one for a state with lights of its own. A state's list takes in its
 * parent's or, if that has none, the scene's, so those must be complete before it.
 * LightListBuilder gets the instance of each descriptor group, checks its needs, gives it the
 * state's transform and appends a record. A state without lights shares the list it inherits.
 */
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

namespace {

NiNeeds ShadowsOffered(uint32_t options)
{
    return (options & OPTION_SHADOW_MAPS ? OFFER_SHADOW_MAPS : 0) |
           (options & OPTION_SHADOW_VOLUMES ? OFFER_SHADOW_VOLUMES : 0) |
           (options & OPTION_RAY_SHADOWS ? OFFER_RAY_SHADOWS : 0);
}

uint8_t RecordFlagsOf(NiNeeds needs)
{
    return (needs & PROC_AMBIENT_LIGHT ? RECORD_AMBIENT : 0) | (needs & PROC_OWN_COSINES ? RECORD_OWN_COSINES : 0) |
           (needs & NEED_AFTER_ILLUMINATE ? RECORD_AFTER_ILLUMINATE : 0);
}

class LightListBuilder {
public:
    LightListBuilder(NiRenderer& renderer, NiRTLightList& list) : renderer(renderer), list(list) {}

    // Those of the state's lights for which `takesPart(instance, lightFlags)`. One that fails is reported, once.
    template<class Choice>
    NiStatus NiBuildLightList(const NiState& state, Choice takesPart)
    {
        const NiProcList* const descriptors = state.lightDescriptors;
        for (int index = 0; descriptors && index < descriptors->CountGroups(); ++index) {
            const NiProcEntry* const entry = NiGetEntry(*descriptors, index);
            // Marked by an earlier pass; the same descriptors are walked for the scene and again
            // for their state.
            if (entry && entry->instance && entry->instance->HasFailed())
                continue;
            NiProcInstance* light = nullptr;
            uint32_t lightFlags = 0;
            NiStatus status = Fetch(*descriptors, index, light, lightFlags);
            if (!status && takesPart(*light, lightFlags))
                status = Add(*light, lightFlags, state);
            // Marked even if the handler lets the work go on, so that later passes skip it.
            if (status && light)
                light->state |= PROC_FAILED;
            if (status && (status = NiHandleError(status | LIGHT_ERROR, *renderer.environment.context)))
                return status;
        }
        return NI_OK;
    }

private:
    NiStatus Fetch(const NiProcList& descriptors, int index, NiProcInstance*& light, uint32_t& lightFlags)
    {
        NiStatus status = NiGetProcInstance(&descriptors, renderer.environment, index, kNiFirstOfGroup, light);
        if (!status)
            status = NiVerifyShadeTree(*light, kNiLightNeeds, PT_NONE);
        return status ? status : light->slots.GetLightFlags(*light, lightFlags);
    }

    NiStatus Place(NiProcInstance& light, uint32_t lightFlags, const NiState& state)
    {
        // The offers are for Prepare and do not enter light.needs here.
        const NiNeeds offered = light.needs | ShadowsOffered(renderer.options);
        NiStatus status = light.slots.Prepare ? light.slots.Prepare(light, offered) : NI_OK;
        // A shadow differs from point to point, so such a light must be evaluated for each sample
        // even if its procedure calls itself constant.
        if (lightFlags & (LIGHT_SHADOW_VOLUME | LIGHT_SHADOW_MAP | LIGHT_RAY_SHADOW))
            light.needs |= PROC_ACTIVE;
        if (!status)
            status = NiPrepareLinks(light.params, light.needs);
        return status ? status : light.slots.Transform(light, state.transform, state.normalMatrix);
    }

    NiStatus Add(NiProcInstance& light, uint32_t lightFlags, const NiState& state)
    {
        // Goes before the record, whose flags come from needs that Place may still change.
        if (const NiStatus status = Place(light, lightFlags, state))
            return status;
        NiLightRecord record = {
            .flags = RecordFlagsOf(light.needs), .instance = &light, .shadows = NiObjectNew<NiShadowList>()};
        // The same at every sample: a whole batch is filled now, in a context made from the
        // environment alone, and NiShadeLights passes over it.
        if (!(light.needs & PROC_ACTIVE)) {
            NiShdrContext anywhere(&renderer.environment);
            if (const NiStatus status = NiShadeLight(record, anywhere, 0, kNiBatch))
                return status;
            light.state |= PROC_PREPARED;
        }
        if (!record.shadows || !list.records.Append(std::move(record)))
            return NO_MEMORY;
        list.needs |= light.needs & kNiLightNeeds;
        return NI_OK;
    }

    NiRenderer& renderer;
    NiRTLightList& list;
};

bool Holds(const NiRTLightList* list, const NiProcInstance& light)
{
    return list &&
           std::ranges::any_of(list->records, [&](const NiLightRecord& record) { return record.instance == &light; });
}

// Records are copied with their evaluated colours, while the instance and the occluder list behind
// them stay shared.
NiStatus Inherit(NiRTLightList& list, const NiRTLightList& inherited)
{
    list.needs |= inherited.needs;
    for (const NiLightRecord& record : inherited.records) {
        if (!list.records.Append(record))
            return NO_MEMORY;
    }
    return NI_OK;
}

} // namespace

NiStatus NiRTLightsGlobal(NiRenderer& renderer)
{
    renderer.lights = nullptr;
    const NiRef<NiRTLightList> list = NiObjectNew<NiRTLightList>();
    if (!list)
        return NO_MEMORY;
    LightListBuilder builder(renderer, *list);
    const NiStatus status = NiStateWalkPre(*renderer.rootState, [&](const NiState& state) {
        // The root's lights reach the whole scene whatever their flags, those of other states only
        // with LIGHT_GLOBAL.
        return builder.NiBuildLightList(
            state, [&](const NiProcInstance&, uint32_t flags) { return !state.parent || (flags & LIGHT_GLOBAL); });
    });
    if (!status && !list->records.empty())
        renderer.lights = list;
    return status;
}

NiStatus NiRTLightsForState(NiRenderer& renderer, NiState& state)
{
    const NiRef<NiRTLightList>& inherited =
        state.parent && state.parent->lights ? state.parent->lights : renderer.lights;
    if (!state.lightDescriptors) {
        // A list that the state already has is kept.
        if (!state.lights)
            state.lights = inherited;
        return NI_OK;
    }
    state.lights = nullptr;
    const NiRef<NiRTLightList> list = NiObjectNew<NiRTLightList>();
    if (!list)
        return NO_MEMORY;
    // A state that is set up at once takes all its lights, but none twice.
    const auto isOwn = [&](const NiProcInstance& light, uint32_t flags) {
        // Without OPTION_IMMEDIATE, and with A at the root, B global and C local in a child, the
        // scene's list has A and B; the child takes C here and gains A and B from Inherit.
        return renderer.options & OPTION_IMMEDIATE ? !Holds(inherited, light) : state.parent && !(flags & LIGHT_GLOBAL);
    };
    NiStatus status = LightListBuilder(renderer, *list).NiBuildLightList(state, isOwn);
    if (!status && inherited)
        status = Inherit(*list, *inherited);
    // Stays null after a failure, so that no half-filled list is left behind.
    if (!status)
        state.lights = list;
    return status;
}
