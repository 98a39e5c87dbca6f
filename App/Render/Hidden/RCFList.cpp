/*
 * Holds the projected items, leaves their ordering to a HiddenSurfacePass, whose steps
 * ResolveHidden runs in a fixed order, and gathers the art they carry, emptying each item from the
 * front so that its order is kept.
 */
#include "App/Render/Hidden/RCFList.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Render/Hidden/HiddenSurfacePass.h"
#include "App/Render/RenderProgress.h"

void RCFList::Add(std::unique_ptr<RenderItem> item)
{
    // Released only after the list has it, so a failure in Append still leaves the item with an
    // owner.
    Append(item.get());
    item.release();
}

void RCFList::ResolveHidden(const Camera& camera, const PaintAttributeTable& attributes)
{
    renderBudget.SpendOnOrdering(Count());
    HiddenSurfacePass pass(*this, camera, attributes);
    pass.DropCovered();
    pass.OrderPairs();
    pass.EmitInOrder(*this);
    pass.CutCyclesOpen();
}

void RCFList::CollectArt(ArtList& output)
{
    ArtList collected;
    for (RenderItem* item : *this)
        AddObjectItems(*item, collected);
    if (collected.Count() == 1) {
        output.MoveAllFrom(collected);
        return;
    }
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    group->MoveAllFrom(collected);
    output.AppendNew(group.release());
}

void RCFList::AddObjectItems(RenderItem& item, ArtList& target)
{
    while (!item.mappedArt.IsEmpty())
        target.AppendNew(item.mappedArt.PopFront());
}
