#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scene/Procedure.h"

// A descriptor is a class name and words for its parameters: "phong color@1 ks=0.3". `name=value` sets one,
// `name@n` links it to the procedure of entry n of the same group.

struct NiProcEntry {
    NiText descriptor;
    NiProcInstance* instance = nullptr; // made on first use, and counted
    bool underConstruction = false;
};

// The attributes or the lights of a state.
struct NiProcList : NiObject {
    ~NiProcList();

    // Attributes or lights, each with the entries that it links to.
    int CountGroups() const { return int(indexMap.empty() ? entries.size() : indexMap.size()); }

    uint16_t kind = 0;
    NiArray<NiProcEntry> entries;
    NiArray<uint16_t> indexMap; // where each group begins; without it a link names any entry of the list
};

constexpr int kNiFirstOfGroup = -1;

// Copies both. Null without memory.
NiProcList* NiProcListBuild(std::span<const char* const> texts, std::span<const uint16_t> indices = {},
                            uint16_t kind = 0);

// Null when the list has no such entry.
NiProcEntry* NiGetEntry(const NiProcList& list, int index, int subIndex = kNiFirstOfGroup);

// A descriptor that fails is reported. If the application goes on, the answer is LINK_FAILURE with an instance that
// is marked as failed. `list` may be null for a text without links.
NiStatus NiDescToProc(const NiProcList* list, NiShadeEnv& environment, const char* descriptor, int ownIndex,
                      NiRef<NiProcInstance>& instance);

// The instance of an entry, which stays the list's; its needs are `instance->needs`.
NiStatus NiGetProcInstance(const NiProcList* list, NiShadeEnv& environment, int index, int subIndex,
                           NiProcInstance*& instance);
