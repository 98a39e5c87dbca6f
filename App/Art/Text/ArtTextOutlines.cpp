/*
 * Lets a text take part in work on its character outlines: copying, clipping, warping, flattening
 * and stroking. The operations that a group already has are run on an OutlineGroup, which borrows
 * the children for one call and whose Clone gives back a text. Flattening instead moves the
 * children out of the text into a compound, so it changes the text that it is called on.
 */
#include "App/Art/Clip/ClipRegion.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Text/ArtText.h"

#include <memory>

namespace {

// Stands in for a text where its outlines are treated like the children of a group. Its copy is one of the text.
class OutlineGroup : public ArtGroup {
public:
    // The list of a const text is only borrowed here. The destructor detaches it before the base
    // class is destroyed, so the children stay the property of the text.
    explicit OutlineGroup(const ArtText& text) : text(text)
    {
        children.TakeOver(text.children);
        flags = text.flags;
    }
    ~OutlineGroup() override { children.Detach(); }

    Art* Clone() const override { return text.Clone(); }

private:
    const ArtText& text;
};

} // namespace

// --- Copies

Art* ArtText::Clone() const
{
    std::unique_ptr<ArtText> copy(static_cast<ArtText*>(CloneInto(NewInstance())));
    // SetText and AttachWindow answer nonzero on failure; the half-made copy is then deleted by
    // its unique_ptr.
    if (!copy || copy->SetText(buffer) || copy->AttachWindow(editWindow))
        return nullptr;
    copy->SetFont(textFont);
    copy->attrIndex = attrIndex;
    copy->textMatrix = textMatrix;
    return copy.release();
}

Art* ArtText::CloneAsMask() const
{
    return LockOrHideLike(*this, OutlineGroup(*this).CloneAsMask());
}

Art* ArtText::CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const
{
    return LockOrHideLike(*this, OutlineGroup(*this).CloneIfOverlaps(other, contour, rect));
}

int ArtText::CollectPathCopies(ArtList& list, int flags)
{
    return OutlineGroup(*this).CollectPathCopies(list, flags);
}

// --- Clipping and warping

Art* ArtText::ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines)
{
    return MakeWhole([&]() -> Art* {
        Art* const clipped = OutlineGroup(*this).ClipToRegion(region, regionSet, crossings, asLines);
        // A text can come back only through OutlineGroup::Clone, so this type means that nothing
        // was cut off.
        const bool isWhole = clipped && clipped->GetType() == kTypeArtText;
        // A text without children gives null as well, which says nothing about where it lies;
        // hence the test for children.
        const bool isOutside = !clipped && !children.IsEmpty() && LieApart(Bounds(), region.GetBounds());
        // The two cases exclude each other, as one needs a result and the other needs none. A
        // whole text is counted once, one outside twice, and a cut one not here.
        if (region.flags & kPathRect) // which was decided on without counting
            for (int i = 0; i < isWhole + 2 * isOutside; i++)
                ArtGroup::AddProgress(*this);
        if (isWhole || isOutside)
            return clipped;
        if (clipped)
            return LockOrHideLike(*this, clipped);
        ArtGroup* const place = new ArtGroup; // where it was among what is clipped with it
        place->flags = flags;
        return place;
    });
}

Art* ArtText::WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                   ShadeContext* shading)
{
    return LockOrHideLike(*this, OutlineGroup(*this).WarpThroughPatchMesh(surface, camera, attributes, shading));
}

// --- Flattening

// Contours are named after the character that they show, or like all paths when they are several.
void ArtText::NameContours()
{
    // Spaces have no child, so the index into the buffer runs ahead of the children. For "A B" the
    // first child takes index 0; the second finds the space at 1, moves on to 2 and is named "B".
    const std::string usualName = LoadObjectName(kNameOfPath);
    int32_t next = 0;
    for (Art* child : children) {
        while (next < buffer.Count() && buffer.Characters()[next]->code == ' ') // which has no outline
            next++;
        if (child->GetType() == kTypeArtPath) {
            // When there are more children than characters, the rest get an empty name.
            const char name[] = {next < buffer.Count() ? static_cast<char>(buffer.Characters()[next]->code) : '\0', 0};
            // A single path keeps a name it already has, whereas the contours of a compound are
            // renamed regardless.
            if (!child->GetName())
                child->SetName(name);
        } else {
            child->ForEachOfType(
                [&](Art& contour) {
                    contour.SetName(usualName.c_str());
                    return 0;
                },
                kTypeArtPath);
        }
        next++;
    }
}

int ArtText::CollectLeaves(ArtList& list)
{
    if (children.IsEmpty()) // it can't be shown here
        return 0;
    // The name is set and checked before any child is moved, so running out of memory here leaves
    // the text as it was.
    ArtCompound outlines;
    outlines.SetName(GetName());
    if (GetName() && !outlines.GetName())
        return 1;
    // Has to come before the move, because it walks the text's own children.
    NameContours();
    outlines.MoveAllFrom(children);
    outlines.flags = flags;
    outlines.attrIndex = attrIndex;
    if (!outlines.CollectLeaves(list))
        return 0;
    // Collecting failed, so the children go back to the text. After success they are not returned.
    MoveAllFrom(outlines.children);
    flags = outlines.flags; // the outlines need not be locked or hidden like the text
    return 1;
}

// --- Strokes and patterns

Art* ArtText::OutlineParts(PaintAttributeTable& attributes, bool& outlined) const
{
    // The strokes are made from copies, which are deleted at the end, so this text keeps its
    // outlines. Children without a stroke add nothing, and null means that none had one.
    const std::unique_ptr<ArtList> copies(children.Clone());
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    for (Art* copy : *copies)
        if (Art* const stroke = copy->MakeStrokeOutline(attributes, outlined, false))
            group->AppendChild(stroke);
    return group->children.IsEmpty() ? nullptr : LockOrHideLike(*this, group.release());
}

Art* ArtText::Expand(PaintAttributeTable& attributes, bool& changed)
{
    if (!(flags & kArtFilled) || !attributes[attrIndex].fillColor.pattern)
        return nullptr;
    // Works on a copy because CollectLeaves takes the children away from the text that it
    // flattens.
    const std::unique_ptr<Art> copy(Clone());
    ArtList outlines;
    // Here CollectLeaves answers 0 for success, but also for a text without children, so the list
    // has to be tested too.
    const bool hasOutlines = copy && !copy->CollectLeaves(outlines) && !outlines.IsEmpty();
    return hasOutlines ? outlines[0]->Expand(attributes, changed) : nullptr;
}
