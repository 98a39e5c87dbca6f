/*
 * Keeps an object's list of surfaces and does the object's work through them: copying, bounds,
 * paint indexes and the choice of what is rendered. Changes to the list set `state` to 0, which
 * drops the mark on the cached bounds, and UpdateBounds works them out again when asked.
 * NextSurface and TakeIteratedSurface share `surfaceIterator`, which stands one past the surface
 * answered last.
 */
#include "App/Scene/Objects/GObject.h"

#include "App/Art/FreeObjects.h"
#include "App/Scene/Surfaces/ArtListCopies.h"

// --- Surfaces

int GObject::AddSurface(Surface3D* surface)
{
    // On failure the surface has not been adopted: its owner is unchanged and it is still the
    // caller's.
    if (surfaces.Append(surface))
        return 1;
    Adopt(*surface);
    return 0;
}

int GObject::PrependSurface(Surface3D* surface)
{
    if (surfaces.Prepend(surface))
        return 1;
    Adopt(*surface);
    return 0;
}

void GObject::Adopt(Surface3D& surface)
{
    surface.owner = this;
    state = 0;
}

void GObject::DeleteSurfaces()
{
    // Without surfaces UpdateBounds could not work out a box, so an object that was empty already
    // keeps the state it has.
    if (!surfaces.IsEmpty())
        state = 0;
    surfaces.DeleteAll();
}

int GObject::CollectArtLists(PtrList<ArtList>& list) const
{
    return FirstAnswer(surfaces, [&](const Surface3D& surface) { return surface.CollectArtB0(list); });
}

void GObject::ReplaceArtLists(PtrList<ArtList>& lists)
{
    for (Surface3D* surface : surfaces)
        surface->ReplaceArtB0(lists);
}

Surface3D* GObject::NextSurface()
{
    return surfaceIterator < surfaces.Count() ? surfaces[surfaceIterator++] : nullptr;
}

Surface3D* GObject::TakeIteratedSurface()
{
    // Below 1 nothing has been answered yet; above the count, the list has shrunk since.
    if (surfaceIterator < 1 || surfaceIterator > surfaces.Count())
        return nullptr;
    state = 0;
    // Steps back so that the walk skips nothing. With a, b, c and b just answered, the iterator is
    // 2; b is removed at 1, the iterator stays at 1, and the next answer is c.
    surfaces.SetCursor(--surfaceIterator);
    return surfaces.RemoveAtCursor();
}

// --- Copies

GObject* GObject::CloneSurfaces(Surface3D* (Surface3D::*clone)() const) const
{
    // `clone` chooses how a surface is copied. The room is reserved up front, so AddSurface cannot
    // run out of it below, and a surface that fails to copy takes the unfinished object with it.
    std::unique_ptr<GObject> copy(new GObject);
    if (!copy || copy->surfaces.Reserve(surfaces.Count()))
        return nullptr;
    for (const Surface3D* surface : surfaces) {
        Surface3D* const cloned = (surface->*clone)();
        if (!cloned)
            return nullptr;
        copy->AddSurface(cloned);
    }
    return copy.release();
}

GObject* GObject::Clone() const
{
    // Not mentioned again below: it works through its lifetime, and so must exist before the first
    // surface is cloned.
    const ArtListCopies sharing;
    std::unique_ptr<GObject> copy(CloneSurfaces(&Surface3D::Clone));
    return copy && CopyBasicsTo(*copy) ? copy.release() : nullptr;
}

GObject* GObject::CloneCore()
{
    GObject* const copy = CloneSurfaces(&Surface3D::CloneUnnamed);
    if (!copy)
        return nullptr;
    // CloneSurfaces has made the copy the owner; this turns the link back to the present object,
    // which must therefore stay alive as long as the link is used.
    for (Surface3D* surface : copy->surfaces)
        surface->owner = this;
    CopyPlaceAndFlagsTo(*copy);
    return copy;
}

// --- Geometry

void GObject::UpdateBounds() const
{
    // An object without surfaces keeps the box it has, and is not marked valid here.
    if (HasValidBounds() || surfaces.IsEmpty())
        return;
    bounds = surfaces[0]->GetBounds();
    for (int32_t i = 1; i < surfaces.Count(); i++)
        bounds.Union(surfaces[i]->GetBounds());
    // The boxes are united in the object's own coordinates and moved once at the end, so the
    // result encloses the moved box and can be larger than the shape needs.
    bounds.Transform(matrix);
    state |= kObjectBoundsValid;
}

void GObject::FreezeTransform(const Matrix4& by)
{
    // MoveBy comes first, so that the points take the object's matrix with `by` already in it. The
    // matrix must be reset before UpdateBounds, which would otherwise apply it a second time.
    MoveBy(by);
    for (Surface3D* surface : surfaces)
        surface->TransformPoints(matrix);
    matrix.SetIdentity();
    if (!surfaces.IsEmpty()) // the box around a turned box would grow with every turn
        state &= ~kObjectBoundsValid;
    UpdateBounds();
}

// --- Paint

int GObject::CollectAttrIndexes(IntList& list, bool onlySelected) const
{
    if (IsHidden() || !IsTaken(*this, onlySelected))
        return 0;
    return FirstAnswer(surfaces,
                       [&](const Surface3D& surface) { return surface.CollectAttrIndex(list, onlySelected); });
}

int GObject::CollectAllAttrIndexes(IntList& list) const
{
    if (extension && extension->CollectAttrIndexes(list))
        return 1;
    return FirstAnswer(surfaces, [&](const Surface3D& surface) { return surface.CollectAllAttrIndexes(list); });
}

void GObject::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected)
{
    if (!IsTaken(*this, onlySelected))
        return;
    for (Surface3D* surface : surfaces)
        surface->SetAttrIndex(attributes, index, onlySelected);
}

void GObject::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected)
{
    // The same conditions and order as in CollectAttrIndexes, so that the indexes meet the
    // surfaces they were collected from.
    if (IsHidden() || !IsTaken(*this, onlySelected))
        return;
    for (Surface3D* surface : surfaces)
        surface->TakeAttrIndex(attributes, indexes, onlySelected);
}

void GObject::TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    if (extension)
        extension->TakeAttrIndexes(attributes, indexes);
    for (Surface3D* surface : surfaces)
        surface->TakeAllAttrIndexes(attributes, indexes);
}

void GObject::ShiftAttrIndexes(int32_t delta, bool onlySelected)
{
    if (onlySelected && !IsSelected())
        return;
    if (extension)
        extension->ShiftAttrIndexes(delta);
    // Surfaces may share an art list, and the set makes sure it is shifted once. With a delta of
    // 5, an index 3 in a list shared by two surfaces becomes 8, not 13.
    std::unordered_set<const ArtList*> shifted;
    for (Surface3D* surface : surfaces)
        surface->ShiftAttrIndexes(delta, onlySelected, shifted);
}

// --- Rendering

bool GObject::IsRendered(uint32_t renderFlags) const
{
    return !IsHidden() && (IsSelected() || !(renderFlags & kOnlySelectedObjects));
}

int GObject::CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags)
{
    if (IsRendered(renderFlags))
        list.Append(this);
    return 0;
}

int32_t GObject::CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading)
{
    // Uses the same test as CollectVisible, so an object that is left out of the render counts 0.
    int32_t units = 0;
    if (IsRendered(renderFlags))
        for (Surface3D* surface : surfaces)
            units += surface->CountMappedArt(camera, renderFlags, shading);
    return units;
}
