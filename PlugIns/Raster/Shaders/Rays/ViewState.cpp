/*
 * Copies the values that shading a hit may overwrite, from the active lights and from the
 * parameters linked to the surface, and writes them back on destruction. Linked procedures are
 * walked recursively.
 */
#include "PlugIns/Raster/Shaders/Rays/ViewState.h"

#include <cstring>

NiStatus NiViewState::SaveViewState(std::span<NiLightRecord> lights, const NiProcInstance& surface)
{
    for (NiLightRecord& light : lights) {
        if ((light.instance->needs & PROC_ACTIVE) &&
            !(Keep(light.directions, sizeof(NiVector)) && Keep(light.colors, sizeof(NiColor))))
            return NO_MEMORY;
    }
    return KeepLinked(surface) ? NI_OK : NO_MEMORY;
}

bool NiViewState::Keep(void* place, size_t size)
{
    // The size must not exceed that of a NiColorSample, the room in value. Records go to the fixed
    // array until it is full, then to the growing one.
    Kept kept = {place, size, {}};
    std::memcpy(kept.value, place, size);
    if (usualCount == kUsualCount)
        return more.Append(kept);
    usual[usualCount++] = kept;
    return true;
}

bool NiViewState::KeepLinked(const NiProcInstance& procedure)
{
    for (const NiParamRecord* param = procedure.params; param && param->name; ++param) {
        if (!param->link)
            continue;
        if ((param->Storage() && !Keep(param->Storage(), NiParamTypeSize(param->type))) || !KeepLinked(*param->link))
            return false;
    }
    return true;
}

void NiViewState::RestoreViewState()
{
    for (const std::span<Kept> part : {std::span(usual, usualCount), std::span(more.data(), more.size())}) {
        for (const Kept& kept : part)
            std::memcpy(kept.place, kept.value, kept.size);
    }
}
