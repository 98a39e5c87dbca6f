/*
 * Carries the operations of art through a group to its children. Flattening empties the group into
 * a list, with a marked copy of its mask as the end of the clip. MakeStrokeOutline and Expand work
 * in two passes: the first makes what is needed inside a FailureTrap without touching the group,
 * the second puts it in place. Both passes must meet the parts in the same order, because the
 * lists between them are matched by position alone. MakeStrokeOutline changes the group in place,
 * while Expand hands its children to a new group.
 */
#include "App/Art/ArtGroup.h"

#include "App/Art/WholeArt.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/OwningList.h"

#include <memory>

constexpr int kInOneGroup = 1; // of the flags of CollectPathCopies

ArtGroup* ArtGroup::NewInstance() const
{
    return new ArtGroup;
}

Art* ArtGroup::FindByName(const char* name)
{
    // The group's own name comes first, so a child of the same name is not reached.
    Art* const own = Art::FindByName(name);
    return own ? own : children.FirstAnswer([name](Art& child) { return child.FindByName(name); });
}

void ArtGroup::ToggleSelection()
{
    for (Art* child : children)
        child->ToggleSelection();
}

int32_t ArtGroup::CountLeaves(int kind, bool counted) const
{
    // Once a counted group has been passed, `counted` stays true for everything below it, however
    // deep.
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
    // Collected aside first, so that a failure among the children adds nothing to the caller's
    // list.
    ArtList copies;
    if (children.CollectPathCopiesAll(copies, flags))
        return 1;
    if (!(flags & kInOneGroup))
        return list.MoveAllFrom(copies);
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    if (!group || group->MoveAllFrom(copies))
        return 1;
    // The parameter hides the member of the same name. Without `this` the new group would get the
    // copy options as its flags, and kInOneGroup, being 1, would read as kArtStroked.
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
    // Made before the loop, which moves the mask itself out of the group. A failure here has moved
    // nothing yet.
    std::unique_ptr<Art> endOfClip(isClipped ? NewEndOfClip(*this) : nullptr);
    if (isClipped && !endOfClip)
        return 1;
    while (!children.IsEmpty()) {
        Art* const child = children[0];
        // The child leaves the group only after its leaves have moved, so on failure it is still
        // held here. A leaf now belongs to the list; only a container that was emptied is deleted.
        if (child->CollectLeaves(list))
            return 1;
        children.PopFront();
        delete AsInnerContainer(child);
    }
    return isClipped ? list.AppendNew(endOfClip.release()) : 0;
}

// A mask acts on what comes behind it in this group only.
void ArtGroup::BuildFaces(VisibleArt& output, FaceRecordList& clipFaces)
{
    // Masks among the children change clipFaces in place. The copy brings back the state at entry
    // for whatever lies behind this group.
    const std::unique_ptr<FaceRecordList> outerClip(clipFaces.Clone());
    ArtComplex::BuildFaces(output, clipFaces);
    clipFaces.DeleteAll();
    clipFaces.TakeOver(*outerClip);
    outerClip->Detach();
}

// --- Parts that others take the place of. These are made first; putting them there cannot fail.

namespace {

// Visits everything in the groups below that is no group itself, in a place where it can be exchanged.
template<class Visitor>
void ForEachPlace(ArtGroup& group, Visitor visitor)
{
    // A reference to the slot in the child list, so that a visitor can put another object there.
    // Containers of other types, such as compounds, count as one place.
    for (Art*& child : group.children) {
        if (child->GetType() == kTypeArtGroup)
            ForEachPlace(static_cast<ArtGroup&>(*child), visitor);
        else
            visitor(group, child);
    }
}

// Makes room for a second object beside each.
int ReserveBesideAll(ArtGroup& group)
{
    for (Art* child : group.children)
        if (child->GetType() == kTypeArtGroup && ReserveBesideAll(static_cast<ArtGroup&>(*child)))
            return 1;
    // A group of three gets room for three more, one outline for each child, so that the
    // insertions in PutInto need no memory.
    return group.children.Reserve(group.children.Count());
}

// Copies of the parts of a group without their strokes, and the outlines of these; null where there is none.
struct StrokeOutlines {
    // The two lists run in parallel, with one entry for each place, null outlines included.
    OwningList<Art> copies;
    OwningList<Art> outlines;

    void PutInto(ArtGroup& group);

private:
    static void TakeStroke(Art& art, const Art& withoutStroke);
};

void StrokeOutlines::TakeStroke(Art& art, const Art& withoutStroke)
{
    // Acts only if the stroke is on the object but gone from the copy: 0x3 against 0x2 leaves 0x1,
    // while 0x3 against 0x3 leaves 0.
    if (!(art.flags & ~withoutStroke.flags & kArtStroked))
        return;
    art.SetAttrIndex(nullptr, withoutStroke.GetAttrIndex(), false);
    art.ClearFlagsDeep(kArtStroked);
}

// Outlines are painted where the strokes were: over the rest of the object.
void StrokeOutlines::PutInto(ArtGroup& group)
{
    // Goes down into groups just as ForEachPlace does, so the front entries of both lists belong
    // to the object at the cursor.
    for (group.children.SetCursor(0); group.children.Remaining(); group.children.StepCursor()) {
        Art& art = *group.children.Current();
        if (art.GetType() == kTypeArtGroup) {
            PutInto(static_cast<ArtGroup&>(art));
            continue;
        }
        const std::unique_ptr<Art> copy(copies.PopFront());
        TakeStroke(art, *copy);
        Art* const outline = outlines.PopFront();
        if (!outline)
            continue;
        // Without a fill nothing would be left to paint, so the outline replaces the object:
        // 0x1000000 passes the test, but 0x1000002 is filled and stays beneath its outline.
        if ((art.flags & (kArtBecomesOutline | kArtFilled)) == kArtBecomesOutline)
            delete group.PopChildAtCursor();
        group.InsertChildAfterCursor(outline);
    }
}

} // namespace

Art* ArtGroup::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    if (ReserveBesideAll(*this))
        return nullptr;
    std::unique_ptr<StrokeOutlines> strokes;
    bool isAny = false;
    const int failure = FailureTrap::Run([&] {
        auto made = std::make_unique<StrokeOutlines>();
        ForEachPlace(*this, [&](ArtGroup&, Art*& art) {
            // The stroke is taken from a copy, so the group is still as it was if a later part
            // fails.
            made->copies.Append(art->Clone());
            Art& copy = *made->copies[made->copies.Count() - 1];
            made->outlines.Append(copy.MakeStrokeOutline(attributes, isAny, patternOnly));
        });
        // Reached only when every part has been made.
        strokes = std::move(made);
    });
    if (failure)
        return nullptr;
    strokes->PutInto(*this);
    changed |= isAny;
    return nullptr;
}

Art* ArtGroup::Expand(PaintAttributeTable& attributes, bool& changed)
{
    std::unique_ptr<ArtGroup> expanded;
    PtrList<Art> replacements; // null for what stays
    bool isAny = false;
    const int failure = FailureTrap::Run([&] {
        OwningList<Art> made;
        // Nulls are kept as entries, so that the second walk finds each replacement at its own
        // place.
        ForEachPlace(*this, [&](ArtGroup&, Art*& art) { made.Append(art->Expand(attributes, isAny)); });
        if (!isAny)
            return;
        std::unique_ptr<ArtGroup> group(new ArtGroup);
        // The name and the taking over of the list are done inside the trap too, before the first
        // child is exchanged.
        group->SetName(GetName());
        expanded = std::move(group);
        replacements.TakeOver(made);
        made.Detach();
    });
    if (failure || !isAny)
        return nullptr;

    ForEachPlace(*this, [&](ArtGroup& group, Art*& art) {
        Art* const replacement = replacements.PopFront();
        if (!replacement)
            return;
        delete art;
        art = replacement;
        art->parent = &group;
        group.DropBounds();
    });
    // Leaves this group empty; the new one, with its name and flags, is to take its place.
    expanded->MoveAllFrom(children);
    expanded->flags = flags;
    changed = true;
    return expanded.release();
}
