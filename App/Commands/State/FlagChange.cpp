/*
 * Collects the art and objects whose flag differs from the one wanted, and then inverts it on all
 * of them. Inverting twice restores the start, so the same Flip serves to do, undo and redo. All
 * planning must be over before the first Flip, because Plan compares with the flag as it is now.
 */
#include "App/Commands/State/FlagChange.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Scene/Objects/ArtGObject.h"

template<class Visitor>
static void ForEachArtList(Object3D& object, Visitor visit)
{
    if (object.GetType() != kTypeArtGObject)
        return;
    const ArtGObject& placed = static_cast<ArtGObject&>(object);
    for (ArtList* list : {placed.sourceArt, placed.replacementArt})
        if (list)
            visit(*list);
}

bool FlagChange::Has(const Art& item) const
{
    return item.flags & artFlag;
}

bool FlagChange::Has(const Object3D& object) const
{
    return object.flags & objectFlag;
}

void FlagChange::Plan(Art& item, bool on)
{
    // Compares with the item, not with the list: an item planned twice would be listed twice, and
    // flipped back again.
    if (Has(item) != on)
        isIncomplete |= art.Append(&item) != 0;
}

void FlagChange::Plan(Object3D& object, bool on)
{
    if (Has(object) == on)
        return;
    isIncomplete |= objects.Append(&object) != 0;
    if (object.GetType() != kTypeArtGObject)
        return;
    // Locking always reaches the art inside; hiding does so only where the object says that its
    // art follows.
    if (objectFlag == kObjectLocked || static_cast<ArtGObject&>(object).ArtFollowsHiding())
        ForEachArtList(object, [this, on](const ArtList& list) {
            for (Art* item : list)
                if (Has(*item) != on)
                    ForEachLockable(*item, [this, on](Art& part) { Plan(part, on); });
        });
}

int FlagChange::FlipUnless(int failure) const
{
    if (!failure)
        Flip();
    return failure;
}

void FlagChange::Flip() const
{
    for (Art* item : art) {
        if (Has(*item))
            item->ClearFlags(artFlag);
        else
            item->SetFlags(artFlag);
    }
    for (Object3D* object : objects) {
        object->flags ^= objectFlag;
        ForEachArtList(*object, [](ArtList& list) { list.DropBounds(); }); // hidden art takes no part in them
        object->Changed(kBoundsChanged);
    }
}
