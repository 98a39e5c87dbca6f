/*
 * Carries paint indexes and art lists between a group's children and a caller, and walks their
 * surfaces. The paint methods go through the children in order, after a test that can skip a whole
 * hidden or unselected group, and after the group's `extension` where that is concerned. A walk is
 * ResetSurfaceIterator, then NextSurface until it answers null; TakeIteratedSurface may follow a
 * NextSurface to remove the surface just answered.
 */
#include "App/Scene/Objects/GGroup.h"

// --- Paint

int GGroup::CollectAttrIndexes(IntList& list, bool onlySelected) const
{
    if (GuardsItsChildren() && IsHidden())
        return 0;
    return FirstAnswer(children, [&](const Object3D& child) { return child.CollectAttrIndexes(list, onlySelected); });
}

int GGroup::CollectAllAttrIndexes(IntList& list) const
{
    if (extension && extension->CollectAttrIndexes(list))
        return 1;
    return FirstAnswer(children, [&](const Object3D& child) { return child.CollectAllAttrIndexes(list); });
}

void GGroup::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected)
{
    // A hidden group is spared only while `onlySelected` is set; otherwise the index goes to its
    // children too.
    if (GuardsItsChildren() && onlySelected && IsHidden())
        return;
    for (Object3D* child : children)
        child->SetAttrIndex(attributes, index, onlySelected);
}

void GGroup::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected)
{
    // The same test and the same order as in CollectAttrIndexes, so that the indexes meet the
    // children they were collected from.
    if (GuardsItsChildren() && IsHidden())
        return;
    for (Object3D* child : children)
        child->TakeAttrIndexes(attributes, indexes, onlySelected);
}

void GGroup::TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    if (extension)
        extension->TakeAttrIndexes(attributes, indexes);
    for (Object3D* child : children)
        child->TakeAllAttrIndexes(attributes, indexes);
}

void GGroup::ShiftAttrIndexes(int32_t delta, bool onlySelected)
{
    if (GuardsItsChildren() && onlySelected && !IsSelected())
        return;
    if (extension)
        extension->ShiftAttrIndexes(delta);
    for (Object3D* child : children)
        child->ShiftAttrIndexes(delta, onlySelected);
}

// --- Surfaces

int GGroup::CollectArtLists(PtrList<ArtList>& list) const
{
    return FirstAnswer(children, [&](const Object3D& child) { return child.CollectArtLists(list); });
}

void GGroup::ReplaceArtLists(PtrList<ArtList>& lists)
{
    for (Object3D* child : children)
        child->ReplaceArtLists(lists);
}

void GGroup::ResetSurfaceIterator()
{
    // The index can stay as it is: no child equals null, so NextSurface starts again at 0.
    surfaceWalkChild = nullptr;
    for (Object3D* child : children)
        child->ResetSurfaceIterator();
}

Surface3D* GGroup::NextSurface()
{
    // The children before the last one asked have nothing left, unless the children have changed.
    if (surfaceWalkIndex >= children.Count() || children[surfaceWalkIndex] != surfaceWalkChild)
        surfaceWalkIndex = 0;
    for (; surfaceWalkIndex < children.Count(); surfaceWalkIndex++) {
        surfaceWalkChild = children[surfaceWalkIndex];
        // A child is asked until it has no more. With two surfaces in the first child and one in
        // the second, the answers come from the first, the first, the second, and then null.
        if (Surface3D* const surface = surfaceWalkChild->NextSurface())
            return surface;
    }
    surfaceWalkChild = nullptr;
    return nullptr;
}

Surface3D* GGroup::TakeIteratedSurface()
{
    if (!surfaceWalkChild)
        return nullptr;
    // The group is losing a surface, so its bounds have to be worked out anew.
    state = 0;
    return surfaceWalkChild->TakeIteratedSurface();
}
