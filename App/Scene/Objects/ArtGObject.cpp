/*
 * Passes on to one or two lists of flat artwork what is done to the object that holds them:
 * cloning, locking, hiding, and the numbering of paint. All measures start from GetArtRect, in the
 * object's own coordinates; UpdateBounds takes them through the matrix and leaves the result alone
 * while it is marked valid. Hidden and locked bits have to be changed through the flag methods,
 * which carry them into the artwork. Collecting attribute indexes and taking them back follow one
 * order, since an index is known only by its place.
 */
#include "App/Scene/Objects/ArtGObject.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/Geometry/Selection.h"
#include "App/Scene/MappedArtPicture.h"

#include <utility>

namespace {

template<class Action>
void ForBothLists(const ArtGObject& object, Action action)
{
    for (ArtList* const list : {object.sourceArt, object.replacementArt})
        if (list)
            action(*list);
}

// With all parts of those that change. Parts of the others may differ from them.
void SetFlagOfItems(ArtList& list, uint32_t bit, bool on)
{
    const auto change = [bit, on](Art& part) { on ? part.SetFlags(bit) : part.ClearFlags(bit); };
    for (Art* item : list)
        if (((item->flags & bit) != 0) != on)
            ForEachLockable(*item, change);
}

} // namespace

ArtGObject::~ArtGObject()
{
    ForBothLists(*this, [](ArtList& list) { list.Release(); });
}

ArtGObject* ArtGObject::Clone() const
{
    std::unique_ptr<ArtGObject> copy(new ArtGObject);
    // A missing list is no failure, but a failed clone is. The destructor of the half-made copy
    // then releases the list it already has.
    if (!copy || (sourceArt && !(copy->sourceArt = sourceArt->Clone())) ||
        (replacementArt && !(copy->replacementArt = replacementArt->Clone())))
        return nullptr;
    copy->center = center;
    return CopyBasicsTo(*copy) ? copy.release() : nullptr;
}

// --- The artwork

ArtList* ArtGObject::SetArt(ArtList* art)
{
    Changed(kBoundsChangedBack);
    return std::exchange(sourceArt, art);
}

ArtList* ArtGObject::SetReplacementArt(ArtList* art)
{
    return std::exchange(replacementArt, art);
}

// What is drawn as a line reaches half its width further, and may have no other extent.
static void AddStrokeOutlines(const ArtList& art, Rect2D& rect)
{
    const auto add = [&rect](Art& path) {
        if ((path.flags & (kArtStrokeOutline | kArtHidden)) == kArtStrokeOutline)
            rect.Union(path.ExactBounds());
        return 0;
    };
    for (Art* item : art)
        item->ForEachOfType(add, kTypeArtPath);
}

Rect2D ArtGObject::GetArtRect() const
{
    Rect2D rect;
    if (const ArtList* const art = GetEffectiveArt())
        art->GetBoundsExact(rect, false, nullptr);
    // With two lists it is the replacement that has been measured, while the stroke outlines are
    // in the source.
    if (sourceArt && replacementArt)
        AddStrokeOutlines(*sourceArt, rect);
    return rect;
}

std::array<Vector3, 4> ArtGObject::GetFrame() const
{
    const Rect2D rect = GetArtRect();
    // Neighbours in this order share an edge, so the corners can be joined up as an outline: a
    // rectangle from (0, 0) to (4, 2) gives (0, 0), (0, 2), (4, 2), (4, 0).
    return {{{rect.x0, rect.y0, 0}, {rect.x0, rect.y1, 0}, {rect.x1, rect.y1, 0}, {rect.x1, rect.y0, 0}}};
}

bool ArtGObject::IsPoint() const
{
    const Rect2D rect = GetArtRect();
    return rect.MinCorner() == rect.MaxCorner();
}

RasterArt* ArtGObject::RenderPreview(const Rect2D& rect, int32_t width, int32_t height, PaintAttributeTable& attributes)
{
    const Rect2D art = GetArtRect();
    // Artwork without width or height would make the scale below divide by zero.
    if (!sourceArt || art.x0 == art.x1 || art.y0 == art.y1 || !CanBePictured(rect, width, height))
        return nullptr;
    // Artwork from (10, 20) to (60, 120) gets the shift (-10, -20) and the scale 0.02 by 0.01,
    // which brings its far corner to (1, 1).
    return sourceArt->RenderToRaster(rect, static_cast<int16_t>(width), static_cast<int16_t>(height), attributes,
                                     {1 / (art.x1 - art.x0), 1 / (art.y1 - art.y0)}, -art.MinCorner());
}

// --- Geometry

void ArtGObject::UpdateBounds() const
{
    if (HasValidBounds())
        return;
    bounds = BBox3D(GetArtRect());
    bounds.Transform(matrix);
    state |= kObjectBoundsValid;
}

void ArtGObject::GetBounds(BBox3D& out, bool selectedOnly) const
{
    if (!selectedOnly || IsSelected())
        Object3D::GetBounds(out, selectedOnly);
}

// --- Selection

void ArtGObject::Select(int on, int toggle)
{
    // With `toggle` set, `on` has no say: the present state is simply reversed.
    if (toggle ? !IsSelected() : on != 0)
        SetFlags(kObjectSelected);
    else
        ClearFlags(kObjectSelected);
}

int ArtGObject::SaveSelection(Selection& selection)
{
    return IsSelected() ? AppendEntry(selection, nullptr) : 0;
}

void ArtGObject::ApplySelectionEntry(Selection& selection)
{
    const SelectionState* const entry = selection.entries.Current();
    Select(entry && entry->object == this, 0);
}

// --- Flags

void ArtGObject::SetFlags(uint32_t bits)
{
    flags |= bits;
    if (bits & kObjectHiddenOrLocked)
        SyncArtFlags();
}

void ArtGObject::SetFlagWord(uint32_t word)
{
    flags = 0;
    SetFlags(word);
}

void ArtGObject::ClearFlags(uint32_t bits)
{
    flags &= ~bits;
    if (bits & kObjectHiddenOrLocked)
        SyncArtFlags();
}

bool ArtGObject::ArtFollowsHiding() const
{
    return replacementArt && replacementArt->Count() == 1;
}

void ArtGObject::SyncArtFlags()
{
    // Locking reaches both lists in any case, hiding only when ArtFollowsHiding allows it.
    ForBothLists(*this, [this](ArtList& list) { SetFlagOfItems(list, kArtLocked, IsLocked()); });
    SyncHiding();
}

void ArtGObject::SyncHiding()
{
    if (!ArtFollowsHiding())
        return;
    ForBothLists(*this, [this](ArtList& list) { SetFlagOfItems(list, kArtHidden, IsHidden()); });
    if (!IsHidden()) { // hidden art has had no part in the bounds
        ForBothLists(*this, [](ArtList& list) { list.InvalidateOnChange(kBoundsChanged); });
        Changed(kBoundsChangedBack);
    }
}

// --- Paint

int ArtGObject::CollectAttrIndexes(IntList& list, bool onlySelected) const
{
    int failure = 0;
    // A failure in the source does not keep the replacement from being collected; it stays in
    // `failure` for the answer.
    if (IsTaken(*this, onlySelected))
        ForBothLists(*this, [&](const ArtList& art) { failure |= art.CollectAttrIndexes(list, false); });
    return failure;
}

int ArtGObject::CollectAllAttrIndexes(IntList& list) const
{
    return (extension && extension->CollectAttrIndexes(list)) || CollectAttrIndexes(list, false);
}

void ArtGObject::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected)
{
    if (IsTaken(*this, onlySelected))
        ForBothLists(*this, [&](ArtList& art) { art.SetAttrIndex(attributes, index, false); });
}

void ArtGObject::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected)
{
    if (IsTaken(*this, onlySelected))
        ForBothLists(*this, [&](ArtList& art) { art.TakeAttrIndexes(attributes, indexes, false); });
}

void ArtGObject::TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes)
{
    // The order is that of CollectAllAttrIndexes: with two indexes from the extension and three
    // from the source, the replacement begins at the sixth.
    if (extension)
        extension->TakeAttrIndexes(attributes, indexes);
    TakeAttrIndexes(attributes, indexes, false);
}

void ArtGObject::ShiftAttrIndexes(int32_t delta, bool onlySelected)
{
    if (onlySelected && !IsSelected())
        return;
    if (extension)
        extension->ShiftAttrIndexes(delta);
    ForBothLists(*this, [&](ArtList& art) { art.ShiftAttrIndexes(delta, false); });
}

// --- Rendering

int ArtGObject::CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags)
{
    if (IsSelected() || !(renderFlags & kOnlySelectedObjects))
        list.Append(this);
    return 0;
}

int32_t ArtGObject::CountMappedArt(const Camera&, uint32_t, const ShadeContext&)
{
    // One for the object itself, even without artwork, and one count more from the leaves of the
    // source.
    return 1 + (sourceArt ? sourceArt->CountLeavesAll(0) : 0);
}
