#pragma once

#include "PlugIns/Draft/Kit/KitRenderer.h"

#include <unordered_map>

enum DraftResult : int32_t { kDraftDone = 0, kDraftNoMemory = 1, kDraftCancelled = 2 };

// A document as the kit draws it: a clump for each solid and each artwork that is not hidden.
//
// An object carries the number of its clump as named data, which no copy inherits. So a walk over the document finds
// what is new and what is gone, whichever command did it, and nothing is ever asked of an object that may be deleted.
class DraftScene {
public:
    // With a progress dialog. Unless the scene `lasts`, it leaves no trace on the objects, and can't follow them.
    DraftResult DraftBuildScene(ZVObject* document, bool selectedOnly, bool lasts = true);
    void DraftReleaseScene();

    void ForgetWhatChanges(const ZVCommand* command); // of shapes and looks; places and lights are always read anew
    const KitScene& Follow(ZVObject* document);       // throws without memory
    const KitScene& Shown() const { return shown; }

private:
    struct Walk;

    struct Entry {
        Clump clump;
        uint32_t lastWalk = 0;
    };

    DraftResult Update(ZVObject* document, Walk walk);
    void DraftBuildObjectClump(ZVObject* object, const Walk& walk);
    void Forget(const ZVSelection* selection, int32_t type); // 0 is any

    std::unordered_map<uintptr_t, Entry> entries;
    KitScene shown;
    uint32_t walks = 0;
    bool materialsChanged = false;
};
