/*
 * Builds the lists of lights that use shadow maps. NiLightsBuild walks the whole tree for lights
 * that reach the entire scene, and NiLocalLightsBuild takes one state's own. Both go through
 * AddLights, which reads the flags from the text and makes an instance only for a light that
 * matches, so each light belongs to just one of the two kinds of list.
 */
#include "PlugIns/Raster/Library/Core/Words.h"
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

enum class Reach { Scene, State };

// From the text, so that lights without shadow maps need no instance.
NiStatus ReadLightFlags(const NiProcEntry* entry, uint32_t& flags)
{
    constexpr std::string_view kWord = "flags=";
    if (!entry || !entry->descriptor)
        return entry ? NULL_DESCRIPTOR : BAD_ATTR_OFFSET;
    // Split as a copy, so the entry's own text stays whole for making the instance later.
    const NiText copy = NiCopyText(entry->descriptor.get());
    if (!copy)
        return NO_MEMORY;
    const NiWords words = NiSplitWords(copy.get());
    for (const char* word : words.All()) {
        // For "flags=6" the six characters of the word are skipped and 6 is read: LIGHT_SHADOW_MAP
        // with LIGHT_GLOBAL. The last such word wins, and without one the caller's value stays.
        if (std::string_view(word).starts_with(kWord))
            flags = NiGetInt(word + kWord.size());
    }
    return NI_OK;
}

NiStatus AddLight(NiRenderer& renderer, const NiState& state, int index, NiRef<NiRTLightList>& list)
{
    NiProcInstance* light = nullptr;
    NiStatus status = NiGetProcInstance(state.lightDescriptors, renderer.environment, index, kNiFirstOfGroup, light);
    if (!status)
        status = NiVerifyShadeTree(*light, kNiLightNeeds | NEED_UV, PT_NONE);
    // Tested because a class may leave Prepare null.
    if (!status && light->slots.Prepare)
        status = light->slots.Prepare(*light, 0);
    if (status)
        return status;

    // The light's views will apply the camera's extra matrix to the scene, so it must move the light too.
    const bool hasExtra = renderer.camera.flags & CAMERA_EXTRA_MATRIX;
    // The first factor acts first: the state's transform, then the camera's extra matrix.
    const NiMatrix transform = hasExtra ? NiMatMultiply(state.transform, renderer.camera.matrix) : state.transform;
    if ((status = light->slots.Transform(*light, transform, NiMatNormalXform(transform))))
        return status;
    if (!list)
        list = NiObjectNew<NiRTLightList>();
    return list && list->records.Append({.instance = light, .shadows = nullptr}) ? NI_OK : NO_MEMORY;
}

// Makes the list when the first light needs it.
NiStatus AddLights(NiRenderer& renderer, const NiState& state, Reach wanted, NiRef<NiRTLightList>& list)
{
    for (int index = 0; state.lightDescriptors && index < state.lightDescriptors->CountGroups(); ++index) {
        uint32_t flags = 0;
        NiStatus status = ReadLightFlags(NiGetEntry(*state.lightDescriptors, index), flags);
        // Lights of the root reach the scene whatever their flags. In a child state "flags=6" does
        // so too, but "flags=2" stays with the state.
        const Reach reach = !state.parent || (flags & LIGHT_GLOBAL) ? Reach::Scene : Reach::State;
        if (!status && (flags & LIGHT_SHADOW_MAP) && reach == wanted)
            status = AddLight(renderer, state, index, list);
        if (status)
            return status;
    }
    return NI_OK;
}

} // namespace

NiStatus NiLightsBuild(NiRenderer& renderer)
{
    NiRef<NiRTLightList> list;
    const NiStatus status = NiStateWalkPre(
        *renderer.rootState, [&](const NiState& state) { return AddLights(renderer, state, Reach::Scene, list); });
    // The root and the renderer share one list. It is null after a failure, and also when no light
    // qualifies.
    renderer.rootState->lights = renderer.lights = status ? nullptr : list;
    return status;
}

NiStatus NiLocalLightsBuild(NiRenderer& renderer, NiState& state)
{
    // The root has no lights of State reach, so going on would replace the list from NiLightsBuild
    // with null.
    if (!state.parent)
        return NI_OK;
    NiRef<NiRTLightList> list;
    const NiStatus status = AddLights(renderer, state, Reach::State, list);
    // Takes the place of the list inherited in PushState, even when nothing here qualifies.
    state.lights = status ? nullptr : list;
    return status;
}
