/*
 * Drops the paint attributes that nothing refers to from a scene's table and closes up the numbers
 * of the others. The constructor does it all through Run; the old entries and indexes are kept
 * until Commit deletes what was dropped, or the destructor puts everything back. Indexes are
 * matched with their users by position alone, so CollectIndexes and GiveIndexes must go through
 * the scene and then the other art in the same order.
 */
#include "App/Scene/Objects/AttributeCompaction.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Scene/SceneWindows.h"

namespace {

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
    // With entries used, unused, used, used the places are 0, 0, 1, 2, so index 3 becomes 2. The 0
    // of an unused entry is not looked up, as MarkUsed has marked every valid index of the same
    // list.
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
    AttributeCompaction compaction(*this, window, keepCurrent);
    compaction.Commit();
    return compaction.IsPossible();
}

AttributeCompaction::AttributeCompaction(Scene3D& scene, DocumentWindow* window, bool keepCurrent)
    : scene(scene),
      table(scene.attributeTable.get())
{
    if (table && table->Count() > 1)
        isPossible = Run(window, keepCurrent);
}

AttributeCompaction::~AttributeCompaction()
{
    if (entriesBefore.IsEmpty())
        return;
    table->Swap(entriesBefore);
    table->currentIndex = currentBefore;
    GiveIndexes(indexesBefore);
}

void AttributeCompaction::Commit()
{
    int32_t kept = 0;
    // The table holds what was kept in its old order, so one pass tells them apart: of A, B, C, D
    // with A and C kept, B is met while C is awaited, and D after the table's end.
    for (const PaintAttribute* entry : entriesBefore)
        if (kept < table->Count() && &(*table)[kept] == entry)
            ++kept;
        else
            delete entry;
    entriesBefore.Clear();
}

bool AttributeCompaction::Run(DocumentWindow* window, bool keepCurrent)
{
    // CollectIndexes goes through the art that FindOtherArt has gathered, so it has to come last.
    if ((!window && !table->GiveOwnPatterns()) || FindOtherArt(window) || CollectIndexes())
        return false;
    IntList indexes;
    PtrList<PaintAttribute> used;
    // All room is made before anything is changed, so the appends below need no check; the two
    // more are for `keepCurrent`.
    if (indexes.Reserve(indexesBefore.Count() + 2) || used.Reserve(table->Count()))
        return false;
    for (const int32_t index : indexesBefore)
        indexes.Append(index); // there is room
    currentBefore = table->currentIndex;
    if (keepCurrent) { // behind all that is given back
        // Entry 0 is marked too, and so keeps its place. The current index goes last, where it is
        // read back after renumbering.
        indexes.Append(0);
        indexes.Append(IsInTable(currentBefore, *table) ? currentBefore : 0);
    }

    MarkUsed(*table, indexes);
    if (!Renumber(indexes, *table))
        return false;
    for (int32_t i = 0; i < table->Count(); i++)
        if (PaintAttribute& entry = table->Edit(i); entry.marks & kAttributeInUse)
            used.Append(&entry);
    // With nothing to drop, every number stays as it was, and the empty entriesBefore tells Commit
    // and the destructor that there is nothing to do.
    if (used.Count() == table->Count())
        return true;
    table->Swap(used);
    entriesBefore.Swap(used);
    GiveIndexes(indexes);
    if (keepCurrent)
        table->currentIndex = indexes[indexes.Count() - 1];
    return true;
}

int AttributeCompaction::FindOtherArt(DocumentWindow* window)
{
    for (int32_t i = 0; i < table->Count(); i++)
        for (const Pattern* pattern : {(*table)[i].fillColor.pattern, (*table)[i].strokeColor.pattern})
            if (pattern && pattern->artwork && otherArt.Append(pattern->artwork))
                return 1;
    const auto findUnsavedArt = [this](Object3D& object) {
        ArtList* const list = object.extension ? object.extension->GetDrawnArt() : nullptr;
        return list && FirstAnswer<Art>(*list, [this](Art& art) { return otherArt.Append(&art); }) ? kVisitStop
                                                                                                   : kVisitParts;
    };
    return scene.Visit(findUnsavedArt) == kVisitStop || (window && sceneWindows->CollectWindowArt(*window, otherArt));
}

int AttributeCompaction::CollectIndexes()
{
    return scene.CollectAllAttrIndexes(indexesBefore) ||
           FirstAnswer(otherArt, [this](const Art& art) { return art.CollectAttrIndexes(indexesBefore, false); });
}

// Without the table, or what is not painted as its attribute says, like a mask, would be from now on.
void AttributeCompaction::GiveIndexes(IntList& indexes)
{
    indexes.SetCursor(0);
    scene.TakeAllAttrIndexes(nullptr, indexes);
    for (Art* art : otherArt)
        art->TakeAttrIndexes(nullptr, indexes, false);
}
