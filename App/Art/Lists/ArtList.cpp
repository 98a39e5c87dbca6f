/*
 * Keeps a list of owned art together with two caches, the bounds and the counts of selected
 * objects. Whatever adds or removes an object passes through Follow, which drops the bounds and
 * corrects the counts; moves of the whole array and changes to the geometry drop the bounds
 * themselves. The other operations hand the work to each object in turn. Where a method answers an
 * int for success, 0 means that it went well, and FirstAnswer stops at the first other answer.
 */
#include "App/Art/Lists/ArtList.h"

#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/FreeObjects.h"
#include "App/Geometry/View/ViewMapping.h"

#include <algorithm>
#include <memory>

void ArtList::DeleteAll()
{
    // Each object leaves the list before it is deleted, because Follow still asks it for its
    // selection.
    while (Art* art = PopFront())
        delete art;
    Clear();
}

void ArtList::Release()
{
    // The destructor deletes the objects too, so a holder must not touch the list or its art after
    // its own release.
    if (--refCount == 0)
        delete this;
}

// --- Items

int ArtList::Append(Art* art)
{
    // When the list cannot grow, Follow is not reached: caches stay as they were and the art still
    // belongs to the caller.
    return PtrList<Art>::Append(art) ? 1 : Follow(*art, 1);
}

int ArtList::Prepend(Art* art)
{
    return PtrList<Art>::Prepend(art) ? 1 : Follow(*art, 1);
}

int ArtList::InsertAfterCursor(Art* art)
{
    return PtrList<Art>::InsertAfterCursor(art) ? 1 : Follow(*art, 1);
}

int ArtList::AppendNew(Art* art)
{
    if (!art)
        return 1;
    const int failure = Append(art);
    if (failure)
        delete art;
    return failure;
}

Art* ArtList::RemoveAtCursor()
{
    Art* const art = PtrList<Art>::RemoveAtCursor();
    if (art)
        Follow(*art, -1);
    return art;
}

Art* ArtList::PopFront()
{
    Art* const art = PtrList<Art>::PopFront();
    if (art)
        Follow(*art, -1);
    return art;
}

// The object has come, or gone with -1.
int ArtList::Follow(const Art& art, int change)
{
    DropBounds();
    // Without a valid count there is nothing to correct, as the next question counts afresh. A
    // partly selected object that goes changes the counts by -1 and 0, a fully selected one by -1
    // and -1.
    if (isCounted)
        Recount(change * art.IsSelected(), change * art.IsFullySelected());
    return 0;
}

void ArtList::Clear()
{
    DropBounds();
    // An empty list has known counts, both 0, so nothing needs to be counted later.
    SetCounts({});
    PtrList<Art>::Clear();
}

int ArtList::MoveAllFrom(ArtList& other)
{
    if (IsEmpty()) { // hand the array over: that needs no memory
        Clear();
        TakeOver(other);
        // Only one list may hold the array, so the other lets go of it before it is cleared below.
        // The counts did not come along and are taken anew when asked for.
        other.Detach();
        CountSelection();
    } else {
        // Where single objects come one after another, the array has to grow by more than one each time.
        if (other.Count() > 1 && Reserve(other.Count()))
            return 1;
        // Room for all was reserved above if there are several, so no append can fail halfway and
        // leave objects in both lists.
        for (Art* art : other)
            if (Append(art)) // only of a single one
                return 1;
    }
    other.Clear();
    return 0;
}

bool ArtList::Contains(const Art* art) const
{
    return std::find(begin(), end(), art) != end();
}

void ArtList::DeleteAtCursor(ViewMapping* mapping)
{
    Art* const art = Current();
    if (!art)
        return;
    // Asked before the removal, since a deleted object can no longer tell its place. Without a
    // mapping the place is empty.
    const IntRect place = mapping ? art->GetDeviceBounds(*mapping, false, nullptr) : IntRect();
    RemoveAtCursor();
    delete art;
    Redraw(mapping, place);
}

int32_t ArtList::RemoveItem(ViewMapping* mapping, Art* art)
{
    const auto found = std::find(begin(), end(), art);
    if (found == end())
        return -1;
    // Kept for the answer, so that the caller, who now owns the art, can tell where it was.
    const int32_t index = static_cast<int32_t>(found - begin());
    const IntRect place = mapping ? art->GetDeviceBounds(*mapping, false, nullptr) : IntRect();
    SetCursor(index);
    RemoveAtCursor();
    Redraw(mapping, place);
    return index;
}

// --- Copies

ArtList* ArtList::Clone() const
{
    return CloneFiltered(true, true);
}

// Does not unclip what lies behind a mask; one that was hidden counts like any other.
static void DeleteParts(ArtList& list, uint32_t bits)
{
    for (list.SetCursor(0); list.Remaining(); list.StepCursor()) {
        Art* const art = list.Current();
        if (IsMaskOutline(*art)) {
            // With only kArtHidden in `bits`, the round for kArtLocked clears 0, which changes
            // nothing.
            for (const uint32_t bit : {kArtHidden, kArtLocked})
                art->ClearFlagsDeep(bits & bit);
        } else if (art->flags & bits) {
            list.RemoveAtCursor();
            delete art;
        } else if (ArtComplex* const container = AsInnerContainer(art)) {
            DeleteParts(container->children, bits);
        }
    }
    // A removal inside a container drops the bounds of that container's list; this list's bounds
    // cover the same parts and have to go as well.
    list.DropBounds();
}

ArtList* ArtList::CloneFiltered(bool withHidden, bool withLocked) const
{
    // Clone passes true twice and gets 0, which leaves nothing out; with true and false only
    // kArtLocked is left out.
    const uint32_t leftOut = (withHidden ? 0u : kArtHidden) | (withLocked ? 0u : kArtLocked);
    // The pointer deletes the unfinished copy and the objects already in it when the function is
    // left early.
    std::unique_ptr<ArtList> copy(new ArtList);
    if (!copy || copy->Reserve(Count()))
        return nullptr;
    for (const Art* art : *this) {
        ClipProgress.PollCancel(__FILE__, __LINE__);
        if (!(art->flags & leftOut) && copy->AppendNew(art->Clone()))
            return nullptr;
    }
    // The counts and bounds fit only if no object was left out. This comes before DeleteParts,
    // which drops the bounds again when parts inside containers may go.
    if (copy->Count() == Count())
        copy->CopyCacheFrom(*this);
    if (copy->GetFlagsUnion() & leftOut)
        DeleteParts(*copy, leftOut);
    return copy.release();
}

void ArtList::CopyCacheFrom(const ArtList& other)
{
    cacheFlags = other.cacheFlags;
    // Counts() rather than the field, so that the other list counts first if its numbers are out
    // of date. Bounds that are not valid do no harm, since their flags come along.
    SetCounts(other.Counts());
    bounds = other.bounds;
    exactBounds = other.exactBounds;
}

int ArtList::CopySelectedInto(ArtList& destination, bool onlyFree) const
{
    return FirstAnswer([&](const Art& art) {
        if (onlyFree ? !HasRemovableSelection(art) : !art.IsSelected())
            return 0;
        // A partly selected object picks out its own selected parts; only a fully selected one is
        // cloned whole.
        if (!art.IsFullySelected())
            return art.CopySelectedInto(destination, onlyFree);
        Art* const copy = art.Clone();
        // The clone brought locked and hidden parts along. They are removed from the copy, and the
        // original keeps them.
        if (ArtComplex* const container = AsInnerContainer(copy); container && onlyFree)
            DeleteParts(container->children, kArtLockedOrHidden);
        return destination.AppendNew(copy);
    });
}

int ArtList::CopyUnselectedInto(ArtList& destination, bool skipLocked) const
{
    return FirstAnswer([&](const Art& art) {
        // Fully selected objects add nothing, partly selected ones give their unselected parts.
        if (art.IsSelected())
            return art.IsFullySelected() ? 0 : art.CopyUnselectedInto(destination, skipLocked);
        return skipLocked && art.IsLocked() ? 0 : destination.AppendNew(art.Clone());
    });
}

int ArtList::CollectPathCopiesAll(ArtList& list, int flags)
{
    return FirstAnswer([&](Art& art) { return art.CollectPathCopies(list, flags); });
}

// --- Flags

void ArtList::SetFlagsAll(uint32_t bits)
{
    for (Art* art : *this)
        art->SetFlagsDeep(bits);
}

void ArtList::ClearFlagsAll(uint32_t bits)
{
    for (Art* art : *this)
        art->ClearFlagsDeep(bits);
}

void ArtList::ReleaseMasks()
{
    for (Art* art : *this)
        if (IsMaskOutline(*art))
            art->ClearFlagsDeep(kArtMask);
}

uint32_t ArtList::GetFlagsUnion() const
{
    uint32_t all = 0;
    for (const Art* art : *this)
        all |= art->GetFlagsDeep();
    return all;
}

FlagState ArtList::TestFlagsAll(uint32_t bits) const
{
    // Also guards the access to the first object below.
    if (IsEmpty())
        return kFlagsNowhere;
    // All must answer as the first does. If the first is mixed in itself, the result is
    // kFlagsMixed either way.
    const FlagState first = (*this)[0]->TestFlagsDeep(bits);
    const auto isLikeFirst = [&](const Art* art) { return art->TestFlagsDeep(bits) == first; };
    return std::all_of(begin() + 1, end(), isLikeFirst) ? first : kFlagsMixed;
}

void ArtList::SetFlagsOnSelected(uint32_t bits)
{
    for (Art* art : *this)
        if (art->IsSelected())
            art->SetFlagsOnSelected(bits);
}

void ArtList::ClearFlagsOnSelected(uint32_t bits)
{
    for (Art* art : *this)
        if (art->IsSelected())
            art->ClearFlagsOnSelected(bits);
}

void ArtList::SyncOwnerFlag(ArtComplex& owner, uint32_t bit)
{
    // For an empty list all_of would hold and give the owner a bit that no child has.
    if (IsEmpty())
        return;
    // Hiding or showing one child can change the owner's bounds even when the owner's own flag
    // stays as it is.
    if (bit & kArtHidden)
        owner.DropBounds();
    // Where many objects change one by one, the first or the last mostly tells it.
    const auto has = [bit](const Art* art) { return (art->flags & bit) == bit; };
    const bool all = has(*begin()) && has((*this)[Count() - 1]) && std::all_of(begin(), end(), has);
    // The owner already agrees with its children, so nothing changes further up and the climb ends
    // here. If the last of three children gets the bit that the other two have, it goes on.
    if (all == ((owner.flags & bit) == bit))
        return;
    if (all)
        owner.SetFlags(bit);
    else
        owner.ClearFlags(bit);
    owner.SyncParentFlags(bit);
}

// --- Geometry

void ArtList::TransformSelected(const Matrix4& matrix, bool selectedOnly)
{
    DropBounds();
    for (Art* art : *this)
        if (IsTaken(*art, selectedOnly))
            art->Transform(matrix, selectedOnly);
}

void ArtList::TranslateSelected(const Point2D& vector, bool selectedOnly)
{
    DropBounds();
    for (Art* art : *this)
        if (IsTaken(*art, selectedOnly))
            art->Translate(vector, selectedOnly);
}

void ArtList::ScaleAll(const Point2D& factors)
{
    DropBounds();
    for (Art* art : *this)
        art->Scale(factors);
}

void ArtList::MapPointsAll(PointMapping& mapping)
{
    DropBounds();
    for (Art* art : *this)
        art->MapPoints(mapping);
}

void ArtList::TransformAndRedraw(ViewMapping& mapping, const Point2D& vector, bool selectedOnly)
{
    if (IsEmpty())
        return;
    // Taken before the move: the view has to redraw both the place that the art leaves and the one
    // that it reaches.
    const IntRect before = GetBoundsInView(mapping, selectedOnly, nullptr);
    TranslateSelected(vector, selectedOnly);
    Redraw(&mapping, IntRectUnion(before, GetBoundsInView(mapping, selectedOnly, nullptr)));
}

// --- Paint

int ArtList::CollectAttrIndexes(IntList& list, bool selectedOnly) const
{
    return FirstAnswer([&](const Art& art) { return art.CollectAttrIndexes(list, selectedOnly); });
}

void ArtList::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly)
{
    // Unselected objects are asked too; each one gets `selectedOnly` and heeds it itself.
    for (Art* art : *this)
        art->SetAttrIndex(attributes, index, selectedOnly);
}

void ArtList::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly)
{
    // One index list passes through all objects in list order, the same order in which
    // CollectAttrIndexes asks them.
    for (Art* art : *this)
        art->TakeAttrIndexes(attributes, indexes, selectedOnly);
}

void ArtList::ShiftAttrIndexes(int32_t delta, bool selectedOnly)
{
    for (Art* art : *this)
        art->ShiftAttrIndexes(delta, selectedOnly);
}
