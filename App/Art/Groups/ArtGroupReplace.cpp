#include "App/Art/Groups/ArtGroup.h"

#include "App/System/Failure.h"
#include "App/System/OwningList.h"

#include <memory>

// Strokes that become areas, and patterns that become tiles. What takes the place of something is made first;
// putting it there cannot fail.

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

// Makes room for a second object beside each.
int ReserveBesideAll(ArtGroup& group)
{
    for (Art* child : group.children)
        if (child->GetType() == kTypeArtGroup && ReserveBesideAll(static_cast<ArtGroup&>(*child)))
            return 1;
    return group.children.Reserve(group.children.Count());
}

// Copies of the parts of a group without their strokes, and the outlines of these; null where there is none.
struct StrokeOutlines {
    OwningList<Art> copies;
    OwningList<Art> outlines;

    void PutInto(ArtGroup& group);

private:
    static void TakeStroke(Art& art, const Art& withoutStroke);
};

void StrokeOutlines::TakeStroke(Art& art, const Art& withoutStroke)
{
    if (!(art.flags & ~withoutStroke.flags & kArtStroked))
        return;
    art.SetAttrIndex(nullptr, withoutStroke.GetAttrIndex(), false);
    art.ClearFlagsDeep(kArtStroked);
}

// Outlines are painted where the strokes were: over the rest of the object.
void StrokeOutlines::PutInto(ArtGroup& group)
{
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
        if ((art.flags & (kArtBecomesOutline | kArtFilled)) == kArtBecomesOutline)
            delete group.PopChildAtCursor();
        group.InsertChildAfterCursor(outline);
    }
}

} // namespace

Art* ArtGroup::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    if (TestFlagsDeep(kArtStroked) == kFlagsNowhere || ReserveBesideAll(*this)) // not all is copied for nothing
        return nullptr;
    std::unique_ptr<StrokeOutlines> strokes;
    bool isAny = false;
    const int failure = FailureTrap::Run([&] {
        auto made = std::make_unique<StrokeOutlines>();
        ForEachPlace(*this, [&](ArtGroup&, Art*& art) {
            made->copies.Append(art->Clone());
            Art& copy = *made->copies[made->copies.Count() - 1];
            made->outlines.Append(copy.MakeStrokeOutline(attributes, isAny, patternOnly));
        });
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
        group.ChildSelectionChanged(0, art);
        group.DropBounds();
    });
    expanded->MoveAllFrom(children);
    expanded->flags = flags;
    changed = true;
    return expanded.release();
}
