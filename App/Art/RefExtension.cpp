/*
 * Copies the record of an extrusion and hands work on attribute indexes down to the art it owns,
 * passing over parts that are null. Shifting also reaches memoryList; collecting, taking and
 * setting go to artList and art alone.
 */
#include "App/Art/RefExtension.h"

#include "App/System/CloneOwned.h"

RefExtension* RefExtension::Clone() const
{
    std::unique_ptr<RefExtension> copy(new RefExtension(setting1));
    // The first part that cannot be cloned ends the copying, and the unique_ptr then deletes the
    // half-made copy with what it already owns.
    if (!copy || !CloneOwned(copy->artList, artList) || !CloneOwned(copy->art, art) ||
        !CloneOwned(copy->memoryList, memoryList))
        return nullptr;
    copy->setting2 = setting2;
    copy->depth = depth;
    copy->editCallback = editCallback;
    return copy.release();
}

int RefExtension::CollectAttrIndexes(IntList& list) const
{
    // A nonzero result from the list is returned at once, before art is asked.
    if (const int failure = artList ? artList->CollectAttrIndexes(list, false) : 0)
        return failure;
    return art ? art->CollectAttrIndexes(list, false) : 0;
}

void RefExtension::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    if (artList)
        artList->TakeAttrIndexes(attributes, indexes, false);
    if (art)
        art->TakeAttrIndexes(attributes, indexes, false);
}

void RefExtension::ShiftAttrIndexes(int32_t delta)
{
    for (ArtList* const list : {artList.get(), memoryList.get()})
        if (list)
            list->ShiftAttrIndexes(delta, false);
    if (art)
        art->ShiftAttrIndexes(delta, false);
}

void RefExtension::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index)
{
    if (artList)
        artList->SetAttrIndex(attributes, index, false);
    if (art)
        art->SetAttrIndex(attributes, index, false);
}
