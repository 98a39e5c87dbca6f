/*
 * Copies the record of a revolved object and hands work on paint attribute indexes to the art
 * lists it owns. Collecting, taking and setting go to profile alone, while shifting covers
 * replacementProfile too.
 */
#include "App/Scene/ArtExtension.h"

#include "App/System/CloneOwned.h"

ArtExtension* ArtExtension::Clone() const
{
    std::unique_ptr<ArtExtension> copy(new ArtExtension(caps, angle));
    if (!copy || !CloneOwned(copy->profile, profile) || !CloneOwned(copy->replacementProfile, replacementProfile))
        return nullptr;
    // The constructor took only caps and angle. A field added to the class needs a line here, or
    // clones lose it.
    copy->editCallback = editCallback;
    copy->axisStart = axisStart;
    copy->axisEnd = axisEnd;
    copy->axisX = axisX;
    copy->seamTurn = seamTurn;
    return copy.release();
}

int ArtExtension::CollectAttrIndexes(IntList& list) const
{
    return profile ? profile->CollectAttrIndexes(list, false) : 0;
}

void ArtExtension::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    if (profile)
        profile->TakeAttrIndexes(attributes, indexes, false);
}

void ArtExtension::ShiftAttrIndexes(int32_t delta)
{
    for (ArtList* const list : {profile.get(), replacementProfile.get()})
        if (list)
            list->ShiftAttrIndexes(delta, false);
}

void ArtExtension::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index)
{
    if (profile)
        profile->SetAttrIndex(attributes, index, false);
}
