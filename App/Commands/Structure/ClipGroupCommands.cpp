/*
 * Making a clip group builds masks from a copy of the topmost selected object, then plans one edit
 * that deletes this object and moves the other selected ones into the new group. Releasing plans
 * the opposite: the children of each group go back to the artwork and the group goes away. Both
 * first narrow the selection to what they can handle, and the artwork's tree changes only when the
 * finished plan is carried out at the end.
 */
#include "App/Commands/Structure/ClipGroupCommands.h"

#include "App/Art/Artwork.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Commands/Structure/WholeObjects.h"

// Masks clip one another, and nothing would be left between the letters of a word. As one, they show what lies in any.
// Inside a FailureTrap, like all that follows.
static void JoinOutlines(ArtList& leaves)
{
    if (leaves.Count() < 2)
        return;
    auto joined = std::make_unique<ArtCompound>();
    ArtList others;
    while (Art* const leaf = leaves.PopFront()) {
        // A compound gives its children to the joined one, and its empty shell is deleted at the
        // end of this turn. A path moves over whole, so it must not be owned here.
        const std::unique_ptr<Art> emptied(leaf->GetType() == kTypeArtCompound ? leaf : nullptr);
        if (emptied)
            joined->MoveAllFrom(AsInnerContainer(leaf)->children);
        else if (leaf->GetType() == kTypeArtPath)
            joined->AppendNew(leaf);
        else
            others.AppendNew(leaf);
    }
    if (!joined->children.IsEmpty())
        leaves.AppendNew(joined.release());
    leaves.MoveAllFrom(others);
}

// A group that holds the leaves of the art as masks.
static Art* NewGroupOfMasks(const Art& art, const std::string& name)
{
    ArtList masks;
    masks.AppendNew(art.Clone());
    if (art.GetFlagsDeep() & kArtMask) // what others hide of it shows nothing either
        masks.FlattenCollect();
    masks.Flatten();
    JoinOutlines(masks);
    masks.SetFlagsAll(kArtMask);
    masks.ClearFlagsAll(kArtFilled | kArtGuide);
    for (Art* mask : masks) {
        if (mask->GetType() == kTypeArtPath || mask->GetType() == kTypeArtCompound)
            mask->ClearFlagsDeep(kArtPainted);
        LockOrHideLike(*mask, mask); // a text has these bits without its outlines
        // This has to follow the changes to the flags of the members.
        if (ArtComplex* const compound = AsInnerContainer(mask))
            compound->SyncFlags();
    }

    auto group = std::make_unique<ArtGroup>();
    group->MoveAllFrom(masks);
    group->SetFlags(kArtMask);
    group->SetName(name.c_str());
    group->Select(1, 0);
    return group.release();
}

// Guides are no part of the drawing, and stay.
int MakeClipGroupCommand::Do()
{
    KeepSelectedIf(artwork, [](const Art& art) { return IsTakenWhole(art) && !(art.flags & kArtGuide); });
    Art* const topmost = artwork.children.FirstAnswerFromTop(
        [](Art& art) { return art.IsSelected() && !IsLoneAnchor(art) ? &art : nullptr; });
    // One object becomes the mask, and at least one other has to be left for it to clip.
    if (!topmost || artwork.SelectedCount() < 2)
        return kCommandRefused;
    std::unique_ptr<Art> made(
        MakeWhole([&] { return NewGroupOfMasks(*topmost, artwork.MakeUniqueName(nullptr, kNameOfClipGroup)); }));
    ArtComplex* const group = AsInnerContainer(made.get());
    // Without a group the making has failed, which is an error. A group without masks only means
    // that the topmost object has no outline to clip with, so the command is refused.
    if (!group)
        return 1;
    if (group->children.IsEmpty())
        return kCommandRefused;

    // The topmost object lives on as the copy in the group, so it is deleted, while the others are
    // only taken out to be put in elsewhere.
    for (Art* art : artwork.children)
        if (art->IsSelected())
            art == topmost ? artEdit.Delete(*art) : artEdit.TakeOut(*art);
    for (Art* art : artwork.children)
        if (art->IsSelected() && art != topmost)
            artEdit.PutIn(*group, *art);
    artEdit.Add(artwork, made.release());
    return artEdit.Apply();
}

int ReleaseClipGroupCommand::Do()
{
    KeepSelectedIf(artwork, [](const Art& art) {
        return art.GetType() == kTypeArtGroup && (art.flags & kArtMask) && art.IsFullySelected() && IsFree(art);
    });
    DissolveContainers(artEdit, artwork, kTypeArtGroup);
    for (Art* group : artEdit.Deleted()) {
        const ArtList& children = AsInnerContainer(group)->children;
        Art& mask = *children[0];
        // What follows relies on the first child being a mask. Otherwise the command gives up
        // before the plan is carried out.
        if (!(mask.flags & kArtMask))
            return 1;
        // The mask goes in last to lie over the rest: children M, A, B come out as A, B, M.
        for (int32_t i = 1; i < children.Count(); i++)
            artEdit.PutIn(artwork, *children[i]);
        artEdit.PutIn(artwork, mask);
        for (Art* child : children)
            Unmask(*child);
    }
    return Redo();
}
