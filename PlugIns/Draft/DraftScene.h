#pragma once

#include "PlugIns/Draft/DraftGeometry.h"
#include "PlugIns/Draft/DraftLooks.h"
#include "PlugIns/Draft/Kit/KitRenderer.h"

#include <unordered_map>

enum DraftResult : int32_t { kDraftDone = 0, kDraftNoMemory = 1, kDraftCancelled = 2 };

// A document as the kit draws it: a clump for each solid and each artwork that is not hidden.
//
// An object carries the number of its clump as named data, which no copy inherits. So a walk over the document finds
// what is new and what is gone, whichever command did it, and nothing is ever asked of an object that may be deleted.
class DraftScene {
public:
    // That of a picture leaves no trace on the objects, and so can't follow them.
    enum Purpose { kForView, kForPicture, kForPictureOfSelection };

    explicit DraftScene(Purpose purpose) : purpose(purpose) {}

    // Both make the clumps that are lacking; the first tells the host's progress dialog. After a cancel or a failure
    // the remaining objects stay out of the scene, until a command reshapes them or the scene is released.
    DraftResult DraftBuildScene(ZVObject* document);
    DraftResult Follow(ZVObject* document) { return Walk(document, kDraftSilently); }
    void DraftReleaseScene();
    int32_t CountLackingSurfaces(ZVObject* document); // that a walk will have to make

    // Of shapes and looks; places and lights are always read anew. False when the command can't have changed any.
    bool ForgetWhatChanges(const ZVCommand* command);

    const KitScene& Shown() const { return shown; } // after a walk

private:
    struct Entry {
        Clump clump; // without surfaces when the object was left out
        uint32_t lastWalk = 0;
    };

    DraftResult Walk(ZVObject* document, DraftProgress progress);
    static int32_t TakeObject(ZVObject* object, void* scene);
    static int32_t DraftLightProc(ZVLight* light, void* scene);
    Entry& EntryOf(ZVObject* object);
    Clump DraftBuildObjectClump(ZVObject* object);

    void Forget(const ZVSelection* selection, int32_t type); // 0 is any

    const Purpose purpose;
    std::unordered_map<uintptr_t, Entry> entries;
    SharedTextures textures;
    KitScene shown;
    bool materialsChanged = false;
    struct {
        uint32_t number = 0;
        DraftProgress progress = kDraftSilently;
        DraftResult result = kDraftDone;
    } walk; // the latest
};
