/*
 * Keeps a map of clumps in step with the document. A walk visits the solids and artworks, finds
 * the clump of each by the number the object carries or makes a new one, and then drops the
 * entries it did not meet. ForgetWhatChanges comes before a walk and erases the clumps a command
 * has made stale, so that the walk makes them again. The shown scene points into the entries, so
 * its list is emptied before entries are erased or is refilled with those that stay.
 */
#include "PlugIns/Draft/DraftScene.h"

#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>
#include <new>

namespace {

constexpr char kClumpKey[] = "DRFT";

// The commands that change objects whatever is selected.
constexpr int16_t kHideOthers = 46, kCustomColors = 50, kDocumentChange = 68;

// One counter serves all scenes, so a number given by one matches no entry of another. The first
// number is 1.
uintptr_t lastClumpNumber = 0; // none is used twice: objects in the undo list keep theirs

bool IsLeaf(ZVObject* object)
{
    const int32_t type = Objects().any->GetType(object);
    return type == kZVGObject || type == kZVArtObject;
}

template<class Item, class Function>
constexpr ZVVisitor<Item> kCallFunction =
    [](Item* item, void* function) -> int32_t { return (*static_cast<Function*>(function))(item); };

} // namespace

// --- Building

DraftResult DraftScene::DraftBuildScene(ZVObject* document)
try {
    // These walks leave the texts and the total of the progress dialog alone.
    if (purpose == kForPictureOfSelection || !HoldsObjects(document))
        return Walk(document, kDraftSilently);

    constexpr PlugInString kRendering = {265, 1}; // the host's
    const auto& progress = Host<ZVProgressSuite>();
    const int32_t total = Objects().group->GroupCountRenderUnits(document, false);
    char title[256] = "";
    progress.LoadString(title, kRendering.list, kRendering.index);
    progress.SetStatus(title);
    progress.SetText(TextOf(kDraftProgressText).c_str());
    progress.SetTotal(total);
    progress.SetValue(0);
    const DraftResult result = Walk(document, kDraftWithProgress);
    progress.SetValue(total);
    return result;
} catch (const std::bad_alloc&) {
    return kDraftNoMemory;
}

void DraftScene::DraftReleaseScene()
{
    // The pointers go before the clumps they point to, and the textures last, since their counts
    // fall only with the clumps.
    shown = {};
    entries.clear();
    textures.DropUnused();
}

int32_t DraftScene::CountLackingSurfaces(ZVObject* document)
{
    int32_t count = 0;
    auto add = [&](ZVObject* object) {
        // A leaf counts for at least 1, even if the host finds no surfaces in it.
        if (IsLeaf(object) && !entries.contains(Objects().any->GetNamedData(object, kClumpKey)))
            count += std::max(Objects().gObject->GObjectCountSurfaces(object), 1);
        return kZVVisitParts;
    };
    Objects().group->GroupVisit(document, kCallFunction<ZVObject, decltype(add)>, &add, false, true, false);
    return count;
}

DraftResult DraftScene::Walk(ZVObject* document, DraftProgress progress)
{
    const bool selectedOnly = purpose == kForPictureOfSelection, skipsHidden = true, skipsLocked = selectedOnly;
    // The result starts afresh, so a cancel holds for one walk only. Numbers begin at 1, above the
    // 0 of a new entry.
    walk = {walk.number + 1, progress, kDraftDone};
    shown.clumps.clear();
    shown.lights.clear();
    Objects().group->GroupVisit(document, TakeObject, this, selectedOnly, skipsHidden, skipsLocked);
    Objects().scene->SceneForEachLight(document, DraftLightProc, this);
    // What this walk did not meet was deleted, hidden or, in a picture of the selection, not
    // selected. Entries just put into the shown list bear the current number and stay, so its
    // pointers hold.
    std::erase_if(entries, [this](const auto& entry) { return entry.second.lastWalk != walk.number; });
    textures.DropUnused();
    // Cleared only now, because EntryOf reads it during the visit.
    materialsChanged = false;
    return walk.result;
}

int32_t DraftScene::TakeObject(ZVObject* object, void* scene)
{
    DraftScene& self = *static_cast<DraftScene*>(scene);
    if (!IsLeaf(object))
        return kZVVisitParts;
    // No exception may pass through the host's loop; it becomes the walk's result, and the visit
    // goes on with the next object.
    try {
        Entry& entry = self.EntryOf(object);
        entry.clump.transform = TransformOf(object);
        entry.lastWalk = self.walk.number;
        self.shown.clumps.push_back(&entry.clump);
    } catch (const std::bad_alloc&) {
        self.walk.result = kDraftNoMemory;
    }
    return kZVVisitNext;
}

int32_t DraftScene::DraftLightProc(ZVLight* light, void* scene)
{
    DraftScene& self = *static_cast<DraftScene*>(scene);
    try {
        self.shown.lights.push_back(DraftLightOf(light));
        return 0;
    } catch (const std::bad_alloc&) {
        self.walk.result = kDraftNoMemory;
        return 1;
    }
}

DraftScene::Entry& DraftScene::EntryOf(ZVObject* object)
{
    // Artwork with another frame is treated like a new object. Its old entry is not met again and
    // goes at the end of the walk.
    if (const auto found = entries.find(Objects().any->GetNamedData(object, kClumpKey));
        found != entries.end() && !DraftHasOtherFrame(found->second.clump)) {
        if (materialsChanged)
            DraftMaterialPass(found->second.clump);
        return found->second;
    }
    Entry& entry = entries[++lastClumpNumber];
    // Written after the entry exists, so a failed allocation leaves the object's number as it was.
    if (purpose == kForView)
        Objects().any->SetNamedData(object, kClumpKey, lastClumpNumber);
    // After a cancel or a failure the entry stays empty but is numbered, so later walks find it
    // and don't try again until it is forgotten.
    if (walk.result == kDraftDone)
        entry.clump = DraftBuildObjectClump(object);
    return entry;
}

Clump DraftScene::DraftBuildObjectClump(ZVObject* object)
try {
    // A cancel comes back as an empty optional, a lack of memory as an exception. Both end in a
    // clump without surfaces, which draws nothing.
    std::optional<Clump> clump = DraftMakeClump(object, walk.progress);
    if (!clump) {
        walk.result = kDraftCancelled;
        return {};
    }
    DraftTexturePass(*clump, textures);
    DraftMaterialPass(*clump);
    return std::move(*clump);
} catch (const std::bad_alloc&) {
    walk.result = kDraftNoMemory;
    return {};
}

// --- Commands

void DraftScene::Forget(const ZVSelection* selection, int32_t type)
{
    auto forgetObject = [&](ZVObject* object) {
        // Erasing a number that has no entry does nothing, so groups and unknown objects need no
        // test.
        if (type == 0 || Objects().any->GetType(object) == type)
            entries.erase(Objects().any->GetNamedData(object, kClumpKey));
        return kZVVisitParts;
    };
    auto forgetEntry = [&](const ZVSelectionState* entry) {
        ZVObject* const object = Host<ZVSelectionStateSuite>().GetObject(entry);
        // A group with entries of its own below it is opened, so that only those are forgotten;
        // otherwise everything under the object is.
        if (!IsLeaf(object) && !Host<ZVSelectionStateSuite>().HasNoChildren(entry))
            return kZVVisitParts;
        Objects().group->GroupVisit(object, kCallFunction<ZVObject, decltype(forgetObject)>, &forgetObject, 0, 0, 0);
        return kZVVisitNext;
    };
    shown.clumps.clear();
    Host<ZVSelectionSuite>().ForEach(selection, kCallFunction<const ZVSelectionState, decltype(forgetEntry)>,
                                     &forgetEntry);
}

bool DraftScene::ForgetWhatChanges(const ZVCommand* command)
{
    const auto& commands = Host<ZVCommandSuite>();
    const bool isReshaped = commands.HasFlag16(command) || commands.HasFlag128(command);
    const bool isPainted = commands.HasFlag64(command);
    // Added up, since several commands may come before the next walk. With flag 4096 alone the
    // clumps stay, and that walk only reads their materials again.
    materialsChanged |= isPainted || commands.HasFlag4096(command);
    if (!isReshaped && !isPainted)
        return false;

    if (const int16_t id = commands.GetCommandID(command);
        id == kHideOthers || id == kCustomColors || id == kDocumentChange) {
        DraftReleaseScene();
        return true;
    }
    const int32_t type = isReshaped ? 0 : kZVArtObject; // the paint of artwork is in its texture
    // A command may change the selection itself, so an object it touched may be in only one of the
    // two.
    Forget(commands.GetSelectionBefore(command), type);
    Forget(commands.GetSelectionAfter(command), type);
    return true;
}
