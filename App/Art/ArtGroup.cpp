#include "App/Art/ArtGroup.h"

#include "App/Art/WholeArt.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/OwningList.h"

#include <memory>

constexpr int kInOneGroup = 1; // of the flags of CollectPathCopies

int MoveAllInto(ArtComplex& container, ArtList& art)
{
    if (container.children.MoveAllFrom(art))
        return 1;
    for (Art* child : container.children)
        child->parent = &container;
    container.DropBounds();
    container.SyncFlags();
    return 0;
}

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
    for (Art* child : children)
        child->ToggleSelection();
}

int32_t ArtGroup::CountLeaves(int kind, bool counted) const
{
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
    ArtList copies;
    if (children.CollectPathCopiesAll(copies, flags))
        return 1;
    if (!(flags & kInOneGroup))
        return list.MoveAllFrom(copies);
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    if (!group || MoveAllInto(*group, copies))
        return 1;
    group->flags = this->flags;
    return list.AppendNew(group.release());
}

// The children's outlines of strokes are painted where the strokes were. What there is no memory for keeps
// its stroke.
Art* ArtGroup::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    if (children.Reserve(children.Count()))
        return nullptr;
    for (children.SetCursor(0); children.Remaining(); children.StepCursor()) {
        const Art* const child = children.Current();
        Art* const outline = children.Current()->MakeStrokeOutline(attributes, changed, patternOnly);
        if (!outline)
            continue;
        if ((child->flags & (kArtBecomesOutline | kArtFilled)) == kArtBecomesOutline)
            delete PopChildAtCursor();
        InsertChildAfterCursor(outline);
    }
    return nullptr;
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
    if (list.IsEmpty() || !(list[0]->flags & kArtMask))
        return false;
    const int type = list[0]->GetType();
    return type == kTypeArtPath || type == kTypeArtCompound || type == kTypeArtText;
}

int ArtGroup::CollectLeaves(ArtList& list)
{
    const bool isClipped = BeginsWithMask(children);
    std::unique_ptr<Art> endOfClip(isClipped ? NewEndOfClip(*this) : nullptr);
    if (isClipped && !endOfClip)
        return 1;
    while (!children.IsEmpty()) {
        Art* const child = children[0];
        if (child->CollectLeaves(list))
            return 1;
        children.PopFront();
        delete AsInnerContainer(child);
    }
    return isClipped ? list.AppendNew(endOfClip.release()) : 0;
}

// A mask acts on what comes behind it in this group only.
bool ArtGroup::BuildFaces(ArtList& output, FaceRecordList& clipFaces)
{
    std::unique_ptr<FaceRecordList> outerClip(clipFaces.Clone());
    if (!outerClip)
        return output.Append(this) == 0;
    while (!children.IsEmpty()) {
        std::unique_ptr<Art> child(children.PopFront());
        if (child->BuildFaces(output, clipFaces))
            child.release();
    }
    clipFaces.DeleteAll();
    clipFaces.TakeOver(*outerClip);
    outerClip->Detach();
    return false;
}

// --- Expansion

namespace {

// Visits everything in the groups below that is no group itself, in a place where it can be exchanged.
template<class Visitor>
void ForEachPlace(ArtGroup& group, Visitor visitor)
{
    for (Art*& child : group.children) {
        if (child->GetType() == kTypeArtGroup)
            ForEachPlace(static_cast<ArtGroup&>(*child), visitor);
        else
            visitor(group, child);
    }
}

} // namespace

// First makes all that takes the place of something, then puts it there, which cannot fail.
Art* ArtGroup::Expand(PaintAttributeTable& attributes, bool& changed)
{
    std::unique_ptr<ArtGroup> expanded;
    PtrList<Art> replacements; // null for what stays
    bool isAny = false;
    const int failure = FailureTrap::Run([&] {
        OwningList<Art> made;
        ForEachPlace(*this, [&](ArtGroup&, Art*& art) { made.Append(art->Expand(attributes, isAny)); });
        if (!isAny)
            return;
        std::unique_ptr<ArtGroup> group(new ArtGroup);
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
    MoveAllInto(*expanded, children);
    expanded->flags = flags;
    changed = true;
    return expanded.release();
}
