/*
 * Builds, copies, flattens and outlines groups of contours that share one paint index. Copies
 * start in ArtComplex, and attrIndex is carried over here afterwards. To separate the contours
 * into shapes, they are sorted by the area of their bounds, so that an outer contour is met before
 * its holes. Flattening moves the contours out into a new compound and leaves the old one empty,
 * which is why the stroke outlines are made from a clone.
 */
#include "App/Art/Paths/ArtCompound.h"

#include "App/Art/ArtSurface.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"

#include <memory>

// The sort hands over the addresses of list slots, so the item is a pointer to an Art pointer.
static float BoundsArea(const void* item)
{
    const Rect2D bounds = (*static_cast<Art* const*>(item))->Bounds();
    return (bounds.x1 - bounds.x0) * (bounds.y1 - bounds.y0);
}

int CompareByBoundsArea(const void* a, const void* b)
{
    const float areaA = BoundsArea(a);
    const float areaB = BoundsArea(b);
    return areaA > areaB ? -1 : areaA < areaB;
}

ArtCompound* ArtCompound::NewInstance() const
{
    return new ArtCompound;
}

// --- Children

void ArtCompound::Adopt(Art& child)
{
    child.parent = this;
    child.SetFlagsDeep(kArtCompoundMember);
    DropBounds();
}

void ArtCompound::ClearFlagsDeep(uint32_t bits)
{
    ClearFlags(bits);
    // The member bit comes off this object alone. When it is the only bit asked for, others is 0
    // and the children are not visited.
    if (const uint32_t others = bits & ~kArtCompoundMember)
        children.ClearFlagsAll(others);
}

// --- Copies

Art* ArtCompound::Clone() const
{
    ArtCompound* const copy = static_cast<ArtCompound*>(ArtComplex::Clone());
    if (copy)
        copy->attrIndex = attrIndex;
    return copy;
}

Art* ArtCompound::CloneAsMask() const
{
    return MakeWhole([this]() -> Art* {
        std::unique_ptr<ArtCompound> mask(new ArtCompound);
        // Children that give no mask are left out; if none is left, the unique_ptr frees the empty
        // compound and the answer is null.
        for (const Art* child : children)
            if (Art* const contour = child->CloneAsMask())
                mask->AppendChild(contour);
        mask->SetFlags(kArtMask);
        mask->attrIndex = attrIndex;
        return mask->children.IsEmpty() ? nullptr : mask.release();
    });
}

Art* ArtCompound::WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                       ShadeContext* shading)
{
    // The children get no shading context, since the warped compound is shaded as one below.
    std::unique_ptr<ArtCompound> warped(
        static_cast<ArtCompound*>(ArtComplex::WarpThroughPatchMesh(surface, camera, attributes, nullptr)));
    if (!warped)
        return nullptr;
    warped->attrIndex = attrIndex;
    if (shading && (flags & kArtPainted) && surface.ShadeMappedArt(*warped, *shading, attributes))
        return nullptr;
    return warped.release();
}

namespace {

bool IsPath(const Art& art)
{
    return art.GetType() == kTypeArtPath;
}

// Takes an outer contour, and from the others the contours that lie in it, as a compound of copies. What is
// left of them stays in the list.
int CopyWithHoles(const ArtCompound& source, ArtPath& outer, PtrList<Art>& others, int flags, ArtList& list)
{
    ArtList copies;
    if (outer.CollectPathCopies(copies, flags))
        return 1;
    for (others.SetCursor(0); others.Remaining(); others.StepCursor()) {
        Art& art = *others.Current();
        if (!IsPath(art) || !static_cast<ArtPath&>(art).path.Overlaps(outer.path))
            continue;
        // Once taken as a hole, a contour must not come up again as an outer one in the caller's
        // loop.
        others.RemoveAtCursor();
        if (art.CollectPathCopies(copies, flags | kRunsCounterClockwise))
            return 1;
    }
    if (copies.IsEmpty())
        return 0;
    std::unique_ptr<ArtCompound> compound(new ArtCompound);
    if (!compound || compound->children.Reserve(copies.Count()))
        return 1;
    while (Art* copy = copies.PopFront())
        compound->AppendChild(copy);
    compound->attrIndex = source.attrIndex;
    compound->flags = source.flags;
    return list.AppendNew(UnwrapSingleChild(compound.release()));
}

} // namespace

// Each of the largest contours becomes a compound with the holes that lie in it.
int ArtCompound::CollectPathCopies(ArtList& list, int flags)
{
    if (children.Count() == 1)
        return children[0]->CollectPathCopies(list, flags);
    PtrList<Art> contours;
    for (Art* child : children)
        if (contours.Append(child))
            return 1;
    // With areas 100, 9 and 4, the contour of 100 comes first and takes the 9 if they overlap; a 4
    // lying elsewhere then starts a shape of its own. In another order a hole could be taken for
    // an outer contour.
    contours.Sort(CompareByBoundsArea);
    // Gathered apart, so that a failure in the loop leaves the caller's list as it was.
    ArtList copies;
    while (Art* art = contours.PopFront())
        if (IsPath(*art) ? CopyWithHoles(*this, static_cast<ArtPath&>(*art), contours, flags, copies)
                         : art->CollectPathCopies(copies, flags))
            return 1;
    return list.MoveAllFrom(copies);
}

// --- Flattening

static int32_t CountContours(const ArtList& leaves)
{
    int32_t count = 0;
    for (const Art* leaf : leaves)
        count += leaf->CountLeaves(0, false);
    return count;
}

int ArtCompound::CollectLeaves(ArtList& list)
{
    std::unique_ptr<ArtCompound> whole(new ArtCompound);
    // Room for all the contours and for the list entry is made before the first contour moves.
    if (!whole || children.Flatten() || whole->children.Reserve(CountContours(children)) || list.Reserve(1))
        return 1;
    whole->attrIndex = attrIndex;
    whole->flags = flags;
    whole->SetName(GetName());
    if (GetName() && !whole->GetName())
        return 1;
    while (Art* leaf = children.PopFront()) {
        ArtComplex* const compound = AsInnerContainer(leaf);
        if (!compound) {
            whole->AppendChild(leaf);
            continue;
        }
        whole->SetFlags(compound->flags);
        while (Art* contour = compound->children.PopFront())
            whole->AppendChild(contour);
        delete compound;
    }
    // This compound or an inner one may have passed on the member bit, but the whole stands by
    // itself in the list.
    whole->ClearFlags(kArtCompoundMember);
    return list.Append(whole.release());
}

// --- Strokes

Art* ArtCompound::OutlineParts(PaintAttributeTable& attributes, bool& outlined) const
{
    const bool isDashed = attributes[attrIndex].DashCount() > 0; // from where each contour begins
    const std::unique_ptr<Art> copy(Clone());
    ArtList leaves;
    copy->CollectLeaves(leaves);
    std::unique_ptr<ArtGroup> outlines(new ArtGroup);
    for (Art* contour : static_cast<ArtCompound*>(leaves[0])->children) {
        if (!IsPath(*contour))
            continue;
        contour->ClearFlags(kArtCompoundMember);
        contour->SetFlags(kArtStroked);
        Path2D& path = static_cast<ArtPath*>(contour)->path;
        // Solid contours are all brought to run clockwise. Dashed ones keep their direction,
        // because reversing would lay the dashes from the other end.
        if (!isDashed && !path.IsClockwise())
            path.Reverse();
        if (Art* const outline = contour->MakeStrokeOutline(attributes, outlined, false))
            outlines->AppendChild(outline);
    }
    return outlines->children.IsEmpty() ? nullptr : outlines.release();
}
