#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/SceneWindows.h"

namespace {

// All that refers to the attributes of a scene. Indexes are given back in the order in which they were collected.
class AttributeUsers {
public:
    explicit AttributeUsers(Scene3D& scene) : scene(scene), table(*scene.attributeTable) {}

    int Find(DocumentWindow* window)
    {
        for (int32_t i = 0; i < table.Count(); i++)
            for (const Pattern* pattern : {table[i].fillColor.pattern, table[i].strokeColor.pattern})
                if (pattern && pattern->artwork && otherArt.Append(pattern->artwork))
                    return 1;
        const auto findUnsavedArt = [this](Object3D& object) {
            ArtList* const list = object.extension ? object.extension->GetUnsavedArt() : nullptr;
            return list && FirstAnswer<Art>(*list, [this](Art& art) { return otherArt.Append(&art); }) ? kVisitStop
                                                                                                       : kVisitParts;
        };
        return scene.Visit(findUnsavedArt) == kVisitStop ||
               (window && sceneWindows->CollectWindowArt(*window, otherArt));
    }

    int Collect(IntList& indexes) const
    {
        return scene.CollectAllAttrIndexes(indexes) ||
               FirstAnswer(otherArt, [&](const Art& art) { return art.CollectAttrIndexes(indexes, false); });
    }

    // Without the table, or what is not painted as its attribute says, like a mask, would be from now on.
    void GiveBack(IntList& indexes)
    {
        indexes.SetCursor(0);
        scene.TakeAllAttrIndexes(nullptr, indexes);
        for (Art* art : otherArt)
            art->TakeAttrIndexes(nullptr, indexes, false);
    }

private:
    Scene3D& scene;
    const PaintAttributeTable& table;
    PtrList<Art> otherArt; // of patterns, of object windows, and what generators keep besides
};

bool IsInTable(int32_t index, const PaintAttributeTable& table)
{
    return index >= 0 && index < table.Count();
}

// Whatever has a pattern stays, since the pattern's artwork has been collected.
void MarkUsed(PaintAttributeTable& table, const IntList& indexes)
{
    table.ClearMarks();
    for (int32_t i = 0; i < table.Count(); i++)
        if (table[i].HasPattern())
            table.Edit(i).marks |= kAttributeInUse;
    for (const int32_t index : indexes)
        if (IsInTable(index, table))
            table.Edit(index).marks |= kAttributeInUse;
}

// To the places that the marked attributes will have. False without memory.
bool Renumber(IntList& indexes, const PaintAttributeTable& table)
{
    const BlockArray<int32_t> places = AllocateArray<int32_t>(static_cast<std::size_t>(table.Count()));
    if (!places)
        return false;
    for (int32_t i = 0, next = 0; i < table.Count(); i++)
        places[i] = table[i].marks & kAttributeInUse ? next++ : 0;
    for (int32_t& index : indexes)
        if (IsInTable(index, table))
            index = places[index];
    return true;
}

} // namespace

bool Scene3D::CompactAttributes(DocumentWindow* window, bool keepCurrent)
{
    if (!attributeTable || attributeTable->Count() < 2)
        return true;
    PaintAttributeTable& table = *attributeTable;
    if (!window && !table.GiveOwnPatterns())
        return false;

    AttributeUsers users(*this);
    IntList indexes;
    if (users.Find(window) || users.Collect(indexes))
        return false;
    // Behind all that is given back.
    if (keepCurrent &&
        (indexes.Append(0) || indexes.Append(IsInTable(table.currentIndex, table) ? table.currentIndex : 0)))
        return false;

    MarkUsed(table, indexes);
    if (!Renumber(indexes, table))
        return false;
    const int32_t countBefore = table.Count();
    table.DeleteUnmarked();
    if (table.Count() == countBefore)
        return true;
    users.GiveBack(indexes);
    if (keepCurrent)
        table.currentIndex = indexes[indexes.Count() - 1];
    return true;
}
