/*
 * Implements the group's own answers to searching, selecting, copying and flattening, mostly by
 * asking each child and gathering the results. Flattening empties the group: its leaves move to
 * the caller's list, followed by a marked copy of the mask if the group began with one.
 */
#include "App/Art/Groups/ArtGroup.h"

#include "App/Art/Clip/WholeArt.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/OwningList.h"

#include <memory>

ArtGroup* ArtGroup::NewInstance() const
{
    return new ArtGroup;
}

Art* ArtGroup::FindByName(const char* name)
{
    Art* const own = Art::FindByName(name);
    return own ? own : children.FirstAnswer([name](Art& child) { return child.FindByName(name); });
}

void ArtGroup::ToggleSelection()
{
    children.ToggleEach();
    ChildSelectionChanged(0, nullptr);
}

int32_t ArtGroup::CountLeaves(int kind, bool counted) const
{
    // Once a group on the way down has the bit, everything below it is counted.
    return children.CountLeavesAll(kind, counted || (flags & kArtCountedGroup));
}

Art* ArtGroup::CloneAsMask() const
{
    return MakeWhole([this]() -> Art* {
        std::unique_ptr<ArtGroup> mask(new ArtGroup);
        for (const Art* child : children)
            if (Art* const part = child->CloneAsMask())
                mask->AppendChild(part);
        mask->SetFlags(kArtMask);
        return mask->children.IsEmpty() ? nullptr : mask.release();
    });
}

int ArtGroup::CollectPathCopies(ArtList& list, int flags)
{
    // Collected apart, so that a failure here leaves the caller's list as it was.
    ArtList copies;
    if (children.CollectPathCopiesAll(copies, flags))
        return 1;
    if (!(flags & kInOneGroup))
        return list.MoveAllFrom(copies);
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    if (!group || group->MoveAllFrom(copies))
        return 1;
    // The parameter hides the member, hence "this". Assigned after the move, whose SyncFlags would
    // change the bits.
    group->flags = this->flags;
    return list.AppendNew(group.release());
}

// --- Flattening

// A clipping group's leaves end with a marked copy of its mask.
static Art* NewEndOfClip(const ArtGroup& group)
{
    Art* const end = group.children[0]->Clone();
    if (end)
        end->SetFlags(kArtEndOfClip | (group.flags & kArtCountedGroup));
    return end;
}

static bool BeginsWithMask(const ArtList& list)
{
    return !list.IsEmpty() && ClipsOthers(*list[0]) && list[0]->GetType() != kTypeRasterArt;
}

int ArtGroup::CollectLeaves(ArtList& list)
{
    const bool isClipped = BeginsWithMask(children);
    // Cloned before the loop, which gives the mask away.
    std::unique_ptr<Art> endOfClip(isClipped ? NewEndOfClip(*this) : nullptr);
    if (isClipped && !endOfClip)
        return 1;
    while (!children.IsEmpty()) {
        Art* const child = children[0];
        if (child->CollectLeaves(list))
            return 1;
        // Popped only after its leaves are handed over, so on failure the group still owns it. A
        // leaf now belongs to the list; only an emptied container is deleted.
        children.PopFront();
        delete AsInnerContainer(child);
    }
    return isClipped ? list.AppendNew(endOfClip.release()) : 0;
}

// A mask acts on what comes behind it in this group only.
void ArtGroup::BuildFaces(VisibleArt& output, FaceRecordList& clipFaces)
{
    // Masks among the children change clipFaces, so the state from outside is kept here and put
    // back afterwards.
    const std::unique_ptr<FaceRecordList> outerClip(clipFaces.Clone());
    ArtComplex::BuildFaces(output, clipFaces);
    clipFaces.DeleteAll();
    clipFaces.TakeOver(*outerClip);
    // The faces belong to clipFaces again; without this they would be deleted along with
    // outerClip.
    outerClip->Detach();
}

ArtGroup* NewPlaceholder(const Art& art)
{
    ArtGroup* const group = new ArtGroup;
    // Keeps these two bits so that SyncFlags on the container counts the placeholder like the art
    // it replaces.
    group->flags = art.flags & kArtLockedOrHidden;
    return group;
}
