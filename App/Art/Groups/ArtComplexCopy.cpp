/*
 * Makes new containers from existing ones: full copies, copies warped through a patch mesh, and
 * copies of what overlaps other art. The new container comes from NewInstance, so it has the type
 * of the old one, and a unique_ptr holds it until it is complete, so that an early return deletes
 * a half-filled one. Warping and CloneIfOverlaps depend on each other through the order of the
 * children.
 */
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Groups/ArtGroup.h"

#include <algorithm>
#include <memory>

ArtComplex* ArtComplex::CloneInto(ArtComplex* copy) const
{
    // The copy belongs to this method from here on, also when it fails.
    std::unique_ptr<ArtComplex> made(copy);
    if (!made || made->children.Reserve(children.Count()))
        return nullptr;
    for (const Art* child : children) {
        ClipProgress.PollCancel(__FILE__, __LINE__);
        if (made->AppendNew(child->Clone()))
            return nullptr;
    }
    made->children.CopyCacheFrom(children);
    // Set after the loop, because Adopt may change the locked and hidden bits with each child that
    // is appended.
    made->flags = flags;
    made->SetName(GetName());
    // SetName's success is judged by its effect: a name here but none in the copy is a failure.
    if (GetName() && !made->GetName())
        return nullptr;
    return made.release();
}

Art* ArtComplex::Clone() const
{
    return CloneInto(NewInstance());
}

int ArtComplex::CopySelectedInto(ArtList& destination, bool onlyFree) const
{
    return children.CopySelectedInto(destination, onlyFree);
}

int ArtComplex::CopyUnselectedInto(ArtList& destination, bool skipLocked) const
{
    return children.CopyUnselectedInto(destination, skipLocked);
}

// What the surface doesn't show is left out. But without one of its contours a compound would be another
// shape, and when nothing is left of a mask, nothing is left of what it clips.
Art* ArtComplex::WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                      ShadeContext* shading)
{
    ClipProgress.PollCancel(__FILE__, __LINE__);
    return MakeWhole([&]() -> Art* {
        std::unique_ptr<ArtComplex> warped(NewInstance());
        // An empty container counts as shown and gives an empty copy; otherwise at least one child
        // must be seen.
        bool showsAny = children.IsEmpty();
        for (Art* child : children) {
            Art* const shown = child->WarpThroughPatchMesh(surface, camera, attributes, shading);
            if (!shown && GetType() == kTypeArtCompound)
                return nullptr;
            // Children in front of this one in the list are kept. If the mask is the first child,
            // nothing has been shown yet and the answer is null.
            if (!shown && ClipsOthers(*child))
                break;
            showsAny |= shown != nullptr;
            warped->AppendChild(shown ? shown
                                      : NewPlaceholder(*child)); // CloneIfOverlaps pairs children by their places
        }
        warped->flags = flags;
        // The copied flags describe the old children, of which some may be missing after a break.
        warped->SyncFlags();
        return showsAny ? warped.release() : nullptr;
    });
}

// When the mask of a mask overlaps nothing, neither does what it clips.
static bool HidesRest(const Art& firstChild)
{
    // The contours of a compound don't clip each other, so they are exempt.
    const ArtComplex* const group = firstChild.parent;
    return (firstChild.flags & kArtMask) && !(firstChild.flags & kArtShading) && group && (group->flags & kArtMask) &&
           group->GetType() != kTypeArtCompound;
}

Art* ArtComplex::CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const
{
    const ArtComplex* const partners = AsInnerContainer(other);
    if (!other || (partners && partners->children.IsEmpty()) || !other->Bounds().Intersects(rect))
        return nullptr;
    std::unique_ptr<ArtComplex> copy(NewInstance());
    if (!copy)
        return nullptr;
    copy->flags = flags;

    for (int32_t i = 0; i < children.Count(); i++) {
        const Art& child = *children[i];
        // Children pair by index, and surplus ones share the last partner: with 5 children and 3
        // partners, children 3 and 4 both meet partner 2. Art that is no container is the partner
        // of every child.
        Art* const partner = partners ? partners->children[std::min(i, partners->children.Count() - 1)] : other;
        Art* const overlap = child.CloneIfOverlaps(partner, contour, rect);
        if (overlap && copy->AppendNew(overlap))
            return nullptr;
        // Nothing has been copied at this point, so the answer becomes null.
        if (!overlap && i == 0 && HidesRest(child))
            break;
    }
    return copy->children.IsEmpty() ? nullptr : copy.release();
}
