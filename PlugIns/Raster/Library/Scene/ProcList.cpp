/*
 * Keeps a list of descriptors and makes their instances on first use. NiGetEntry finds an entry by
 * group and place, and NiGetProcInstance builds it through NiDescToProc, then hands the same
 * instance to later callers. The list holds a reference of its own to each instance; callers get a
 * plain pointer.
 */
#include "PlugIns/Raster/Library/Scene/ProcList.h"

NiProcList::~NiProcList()
{
    // Links hold instances of other entries, which must not reach back into this list when they go.
    for (NiProcEntry& entry : entries) {
        if (entry.instance)
            entry.instance->owner = nullptr;
    }
    for (NiProcEntry& entry : entries)
        NiRelease(entry.instance);
}

NiProcList* NiProcListBuild(std::span<const char* const> texts, std::span<const uint16_t> indices, uint16_t kind)
{
    NiOwned<NiProcList> list(NiObjectNew<NiProcList>());
    if (!list || !list->entries.Resize(texts.size()) || !list->indexMap.Resize(indices.size()))
        return nullptr;
    list->kind = kind;
    std::ranges::copy(indices, list->indexMap.begin());
    for (size_t i = 0; i < texts.size(); ++i) {
        // A null text leaves its entry without a descriptor, for which NiGetProcInstance answers
        // NULL_DESCRIPTOR.
        if (texts[i] && !(list->entries[i].descriptor = NiCopyText(texts[i])))
            return nullptr;
    }
    return list.release();
}

NiProcEntry* NiGetEntry(const NiProcList& list, int index, int subIndex)
{
    // Without groups, a given subIndex alone is the number. With a map of 0, 3, 5, index 1 and
    // subIndex 1 give entry 4; index 1 and kNiFirstOfGroup give 3.
    int64_t number = subIndex == kNiFirstOfGroup ? index : subIndex;
    if (!list.indexMap.empty()) {
        if (index < 0 || index >= list.CountGroups())
            return nullptr;
        number = int64_t(list.indexMap[index]) + (subIndex == kNiFirstOfGroup ? 0 : subIndex);
    }
    return number >= 0 && number < std::ssize(list.entries) ? &list.entries[number] : nullptr;
}

NiStatus NiGetProcInstance(const NiProcList* list, NiShadeEnv& environment, int index, int subIndex,
                           NiProcInstance*& instance)
{
    instance = nullptr;
    if (!list)
        return MISSING_ATTR_LIST;
    NiProcEntry* const entry = NiGetEntry(*list, index, subIndex);
    if (!entry)
        return BAD_ATTR_OFFSET;
    if (entry->instance) {
        instance = entry->instance;
        return instance->HasFailed() ? LINK_FAILURE : NI_OK;
    }
    if (!entry->descriptor)
        return NULL_DESCRIPTOR;
    if (entry->underConstruction) // it links to itself, perhaps through others
        return LINK_FAILURE;

    NiRef<NiProcInstance> made;
    entry->underConstruction = true;
    const NiStatus status = NiDescToProc(list, environment, entry->descriptor.get(), index, made);
    entry->underConstruction = false;
    // A failed instance is kept too, and later calls answer LINK_FAILURE at once; with none, the
    // next call tries again.
    instance = entry->instance = NiRetain(made.get());
    // This is the address of the slot within the entry, so the entries must not move from now on.
    if (instance)
        instance->owner = &entry->instance;
    return status;
}
