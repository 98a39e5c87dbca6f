/*
 * Carries what surfaces have in common: passing news and questions to the owner, copying,
 * selection and paint indexes. Clone builds on CloneUnnamed, and that on the CloneGeometry of the
 * actual type, with artwork and name added on the way. Paint indexes are collected into a flat
 * list and later taken back through its cursor. Both walks must therefore visit the surface and
 * its lists in the same order.
 */
#include "App/Scene/Surfaces/Surface3D.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Geometry/Selection.h"
#include "App/Scene/Objects/Object3D.h"

// The lists whose art has paint of its own, in the order in which their indexes are collected.
template<class Action>
static void ForPaintedLists(const Surface3D& surface, Action action)
{
    for (int side = 0; side < kSides; side++)
        for (ArtList* const list : {surface.artB[side], surface.artC[side]})
            if (list)
                action(*list);
}

// --- What the owner answers for

void Surface3D::Changed(int code)
{
    if (owner)
        owner->Changed(code);
}

int Surface3D::ChildSelectionChanged(int mode, BaseObject*)
{
    // Passes on the surface itself in place of the child it was told of.
    return owner ? owner->ChildSelectionChanged(mode, this) : 0;
}

bool Surface3D::IsLocked() const
{
    return owner && owner->IsLocked();
}

bool Surface3D::IsHidden() const
{
    return owner && owner->IsHidden();
}

Scene3D* Surface3D::GetScene() const
{
    return owner ? owner->GetScene() : nullptr;
}

// --- Copies

Surface3D* Surface3D::Clone() const
{
    std::unique_ptr<Surface3D> copy(CloneUnnamed());
    // A copy whose name can't be made is deleted as a whole, so the caller gets a full clone or
    // null.
    return copy && copy->CopyNameFrom(*this) ? copy.release() : nullptr;
}

Surface3D* Surface3D::CloneUnnamed() const
{
    std::unique_ptr<Surface3D> copy(CloneGeometry());
    if (!copy || copy->CopyArtFrom(*this))
        return nullptr;
    // CopySettingsTo leaves this out, so a bare CloneGeometry doesn't carry it.
    copy->progressUnits = progressUnits;
    return copy.release();
}

void Surface3D::CopySettingsTo(Surface3D& copy) const
{
    copy.attrIndex = attrIndex;
    copy.flags = flags;
    copy.mapOffset = mapOffset;
    copy.mapScale = mapScale;
    // The copy points to the same owner, but nothing here enters it among the owner's surfaces.
    copy.owner = owner;
}

// --- Selection

bool Surface3D::SelectAfterHit(int mode)
{
    Select(1, IsToggleMode(mode));
    // Comes after Select, so that the owner recounts with the new state.
    ChildSelectionChanged(kModeRecount, nullptr);
    return true;
}

int Surface3D::AddSelectionEntry(Selection& selection)
{
    if (!IsSelected())
        return 0;
    SelectionState* const entry = new SelectionState(this);
    if (entry)
        entry->bounds = GetBounds();
    return selection.AppendNew(entry);
}

void Surface3D::ApplySelectionEntry(Selection& selection)
{
    const SelectionState* const entry = selection.entries.Current();
    // Deselects the surface unless the current entry is its own. The cursor isn't stepped here.
    Select(entry && entry->object == this, 0);
}

// --- Paint

int Surface3D::CollectAttrIndex(IntList& list, bool onlySelected) const
{
    // A spared surface adds nothing and still counts as success. Taking indexes back needs the
    // same selection and the same `onlySelected`, or they shift to the wrong surfaces.
    return IsSpared(onlySelected) ? 0 : list.Append(attrIndex);
}

int Surface3D::CollectAllAttrIndexes(IntList& list) const
{
    bool failed = list.Append(attrIndex);
    // The walk can't be broken off, so after a failure the remaining lists are passed over.
    ForPaintedLists(*this, [&](const ArtList& art) { failed = failed || art.CollectAttrIndexes(list, false); });
    return failed;
}

void Surface3D::SetAttrIndex(const PaintAttributeTable*, int32_t index, bool onlySelected)
{
    if (!IsSpared(onlySelected))
        attrIndex = index;
}

void Surface3D::TakeAttrIndex(const PaintAttributeTable*, IntList& indexes, bool onlySelected)
{
    if (IsSpared(onlySelected))
        return;
    // Reads before stepping: from a list of 3, 5, 7 with the cursor at its start, the surface
    // takes 3 and leaves the cursor at 5 for its art.
    attrIndex = indexes.Current();
    indexes.StepCursor();
}

void Surface3D::TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    TakeAttrIndex(attributes, indexes, false);
    ForPaintedLists(*this, [&](ArtList& art) { art.TakeAttrIndexes(attributes, indexes, false); });
}

void Surface3D::ShiftAttrIndexes(int32_t delta, bool onlySelected, std::unordered_set<const ArtList*>& shifted)
{
    if (IsSpared(onlySelected))
        return;
    attrIndex += delta;
    ForPaintedLists(*this, [&](ArtList& art) {
        // Surfaces may share a list, and the set lets it shift just once. With a delta of 10 an
        // index of 4 would otherwise become 24 instead of 14, so one set has to serve all surfaces
        // of the same shift.
        if (shifted.insert(&art).second)
            art.ShiftAttrIndexes(delta, false);
    });
}
