#include "PlugIns/Draft/DraftScene.h"

#include "PlugIns/Draft/DraftGeometry.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftLooks.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <new>

constexpr char kClumpKey[] = "DRFT";

struct DraftScene::Walk {
    bool selectedOnly = false;
    bool lasts = true;
    bool showsProgress = false;
};

namespace {

uintptr_t lastClumpNumber = 0; // none is used twice: objects in the undo list keep theirs

bool IsLeaf(ZVObject* object)
{
    const int32_t type = Objects().any->GetType(object);
    return type == kZVGObject || type == kZVArtObject;
}

// A host's walk calls the function for its items. No exception may leave that.
template<class Item, class Function>
constexpr ZVVisitor<Item> kCallFunction =
    [](Item* item, void* function) -> int32_t { return (*static_cast<Function*>(function))(item); };

void BeginProgress(ZVObject* document, bool selectedOnly)
{
    constexpr int32_t kHostProgressTitles = 265, kRendering = 1;
    const auto& progress = Host<ZVProgressSuite>();
    const std::string text = TextOf(kDraftProgressText);
    char title[256] = "";
    progress.LoadString(title, kHostProgressTitles, kRendering);
    progress.Begin();
    progress.SetStatus(title);
    progress.SetText(text.c_str());
    progress.SetTotal(Objects().group->GroupCountRenderUnits(document, selectedOnly));
    progress.SetValue(0);
}

} // namespace

DraftResult DraftScene::DraftBuildScene(ZVObject* document, bool selectedOnly, bool lasts)
{
    const bool showsProgress = !selectedOnly && Objects().group->GroupCountChildren(document) > 0;
    if (showsProgress)
        BeginProgress(document, selectedOnly);
    const DraftResult result = Update(document, {selectedOnly, lasts, showsProgress});
    if (showsProgress)
        Host<ZVProgressSuite>().End();
    return result;
}

void DraftScene::DraftReleaseScene()
{
    shown = {};
    entries.clear();
}

const KitScene& DraftScene::Follow(ZVObject* document)
{
    if (Update(document, {}) != kDraftDone)
        throw std::bad_alloc();
    return shown;
}

DraftResult DraftScene::Update(ZVObject* document, Walk walk)
{
    DraftResult result = kDraftDone;
    const auto tryTo = [&result](const auto& step) {
        try {
            step();
        } catch (const std::bad_alloc&) {
            result = kDraftNoMemory;
        }
        return result == kDraftDone;
    };
    auto takeObject = [&](ZVObject* object) {
        if (IsLeaf(object) && walk.showsProgress && Host<ZVProgressSuite>().TestCancel())
            result = kDraftCancelled;
        else if (IsLeaf(object))
            tryTo([&] { DraftBuildObjectClump(object, walk); });
        return result == kDraftDone ? kZVVisitParts : kZVVisitStop;
    };
    auto takeLight = [&](ZVLight* light) { return !tryTo([&] { shown.lights.push_back(DraftLightOf(light)); }); };

    ++walks;
    shown.clumps.clear();
    shown.lights.clear();
    Objects().group->GroupVisit(document, kCallFunction<ZVObject, decltype(takeObject)>, &takeObject, walk.selectedOnly,
                                true, walk.selectedOnly);
    Objects().scene->SceneForEachLight(document, kCallFunction<ZVLight, decltype(takeLight)>, &takeLight);
    std::erase_if(entries, [this](const auto& entry) { return entry.second.lastWalk != walks; });
    materialsChanged = false;
    return result;
}

void DraftScene::DraftBuildObjectClump(ZVObject* object, const Walk& walk)
{
    auto found = entries.find(Objects().any->GetNamedData(object, kClumpKey));
    if (found == entries.end()) {
        Clump clump = DraftMakeClump(object);
        DraftTexturePass(clump);
        DraftMaterialPass(clump);
        found = entries.emplace(++lastClumpNumber, Entry{std::move(clump)}).first;
        if (walk.lasts)
            Objects().any->SetNamedData(object, kClumpKey, lastClumpNumber);
        if (walk.showsProgress)
            Host<ZVProgressSuite>().Increment(DraftWorkOf(object));
    } else if (materialsChanged) {
        DraftMaterialPass(found->second.clump);
    }
    Entry& entry = found->second;
    Objects().object3D->Object3DGetTransform(object, &entry.clump.transform);
    entry.lastWalk = walks;
    shown.clumps.push_back(&entry.clump);
}

void DraftScene::Forget(const ZVSelection* selection, int32_t type)
{
    auto forgetObject = [&](ZVObject* object) {
        if (type == 0 || Objects().any->GetType(object) == type)
            entries.erase(Objects().any->GetNamedData(object, kClumpKey));
        return kZVVisitParts;
    };
    auto forgetEntry = [&](const ZVSelectionState* entry) {
        ZVObject* const object = Host<ZVSelectionStateSuite>().GetObject(entry);
        if (!IsLeaf(object) && !Host<ZVSelectionStateSuite>().HasNoChildren(entry))
            return kZVVisitParts;
        Objects().group->GroupVisit(object, kCallFunction<ZVObject, decltype(forgetObject)>, &forgetObject, 0, 0, 0);
        return kZVVisitNext;
    };
    shown.clumps.clear();
    Host<ZVSelectionSuite>().ForEach(selection, kCallFunction<const ZVSelectionState, decltype(forgetEntry)>,
                                     &forgetEntry);
}

void DraftScene::ForgetWhatChanges(const ZVCommand* command)
{
    constexpr int16_t kChangesAnyObject[] = {46, 68}; // whatever is selected
    const auto& commands = Host<ZVCommandSuite>();
    const int16_t id = commands.GetCommandID(command);
    const bool isReshaped = commands.HasFlag16(command), isPainted = commands.HasFlag64(command);
    materialsChanged |= isPainted || commands.HasFlag4096(command);
    if (isReshaped && (id == kChangesAnyObject[0] || id == kChangesAnyObject[1]))
        return DraftReleaseScene();
    for (const ZVSelection* const selection :
         {commands.GetSelectionBefore(command), commands.GetSelectionAfter(command)}) {
        if (isReshaped || commands.HasFlag128(command))
            Forget(selection, 0);
        else if (isPainted)
            Forget(selection, kZVArtObject); // its paint is in its texture
    }
}
