/*
 * Asks the application for the lights and attributes of an object and puts copies into the current
 * state. Fetch drives the callbacks, Begin once and then Get and Release for each batch that
 * arrives, and Append joins the batches into one list. The object goes into the state before
 * either fetch, since it is what the callbacks are asked about.
 */
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

bool Append(NiProcList& list, const NiDescriptorBatch& batch)
{
    constexpr uint16_t kOneGroup[] = {0};
    const size_t first = list.entries.size();
    for (const char* text : batch.texts) {
        if (!list.entries.Resize(list.entries.size() + 1) ||
            (text && !(list.entries.back().descriptor = NiCopyText(text))))
            return false;
    }
    // Indices count from the start of their batch and are moved by the entries already there: a
    // batch of three texts without indices, then one with indices 0 and 2, gives 0, 3 and 5.
    for (const uint16_t index : batch.indices.empty() ? std::span(kOneGroup) : batch.indices) {
        if (!list.indexMap.Append(uint16_t(first + index)))
            return false;
    }
    list.kind = batch.kind;
    return true;
}

// `fetched` stays null when the application has nothing for the object.
NiStatus Fetch(const NiDescriptorCallbacks& callbacks, void* data, void* object, NiRef<NiProcList>& fetched)
{
    const NiReply begun = callbacks.Begin(data, object);
    if (begun == NiReply::Stop || begun == NiReply::Abort)
        return TERMINATE;
    if (begun == NiReply::None)
        return NI_OK;
    const NiRef<NiProcList> list = NiObjectNew<NiProcList>();
    if (!list)
        return NO_MEMORY;
    bool isGrouped = false; // a single batch without indices is a plain list
    for (int batches = 0;; ++batches) {
        NiDescriptorBatch batch;
        const NiReply got = callbacks.Get(data, object, batch);
        if (got == NiReply::None)
            break;
        if (got == NiReply::Stop)
            return TERMINATE;
        isGrouped = isGrouped || batches > 0 || !batch.indices.empty();
        const bool isCopied = Append(*list, batch);
        // The batch goes back even if copying it failed; the memory error waits until then.
        if (callbacks.Release(data, object, batch) == NiReply::Stop)
            return TERMINATE;
        if (!isCopied)
            return NO_MEMORY;
    }
    // With the single 0 in the map, all texts would be one group; with no map, each is an entry
    // that its own number finds.
    if (!isGrouped)
        list->indexMap.Clear();
    fetched = list;
    return NI_OK;
}

NiStatus NiFetchAttrs(NiRenderer& renderer, NiState& state)
{
    NiRef<NiProcList> list;
    const NiStatus status = Fetch(renderer.app.attributes, renderer.appData, state.object, list);
    if (list)
        state.attributes = list;
    return status;
}

NiStatus NiFetchLights(NiRenderer& renderer, NiState& state)
{
    NiRef<NiProcList> list;
    const NiStatus status = Fetch(renderer.app.lights, renderer.appData, state.object, list);
    if (!list)
        return status;
    state.lightDescriptors = list;
    return renderer.options & OPTION_IMMEDIATE ? NiRTLightsForState(renderer, state) : NI_OK;
}

} // namespace

NiStatus NiStateSetObject(NiRenderer& renderer, void* object, const NiBound* bound)
{
    NiState& state = *renderer.currentState;
    state.object = object;
    if (object)
        state.flags &= ~STATE_EMPTY;
    if (bound)
        state.bound = *bound;
    state.flags |= bound ? STATE_BOUND_KNOWN : STATE_UNBOUNDED;
    const NiStatus status = NiFetchLights(renderer, state);
    return status ? status : NiFetchAttrs(renderer, state);
}
