/*
 * Carries out the operations of art on a container by passing them to its child list, so that a
 * call goes down the tree from container to container. News of changes goes up instead: each
 * container updates its own list and then tells its parent. Whether a container is selected is
 * read from that list, which therefore has to hear of selection changes below it. Moving, scaling
 * and mapping end by dropping the bounds here and in the containers above, since those enclose
 * this one.
 */
#include "App/Art/Groups/ArtComplex.h"

#include "App/Art/FreeObjects.h"

void ArtComplex::Changed(int code)
{
    children.InvalidateOnChange(code);
    if (parent)
        parent->Changed(code);
}

int ArtComplex::ChildSelectionChanged(int mode, BaseObject* child)
{
    // A null child means that this list is already up to date. The parent still gets `this`, so
    // that it can count this container anew.
    if (child)
        children.ChildSelectionChanged(mode, child);
    return parent ? parent->ChildSelectionChanged(mode, this) : 0;
}

void ArtComplex::DropBounds()
{
    for (ArtComplex* container = this; container; container = container->parent)
        container->children.DropBounds();
}

// --- Selection

void ArtComplex::Select(int mode, int toggle)
{
    children.SelectAll(mode, toggle);
}

int ArtComplex::CollectSelected(ArtList& list)
{
    // Being hidden or locked holds for everything inside, so selected children of such a container
    // are not collected.
    if (!IsFree(*this))
        return 0;
    return children.FirstAnswer([&](Art& child) { return child.IsSelected() ? child.CollectSelected(list) : 0; });
}

int ArtComplex::SaveSelection(Selection& selection)
{
    return children.SaveSelection(*this, selection);
}

int ArtComplex::SaveSelectionFlagged(Selection& selection, uint32_t bits, bool selectedOnly)
{
    return children.AddSelectionEntries(*this, selection, bits, selectedOnly);
}

void ArtComplex::RestoreSelection(Selection& selection)
{
    children.RestoreSelection(*this, selection);
}

bool ArtComplex::SelectInRect(const Rect2D& rect, int mode)
{
    if (IsHidden() || !Bounds().Intersects(rect))
        return false;
    // Both are read before the children are touched, because the walk below changes them.
    const bool wasSelected = IsSelected();
    const bool wasFullySelected = IsFullySelected();
    const bool isHit = children.SelectInRect(rect, mode);
    // Mode 1 selects the whole container whatever was selected before. Mode 5 passes 1 for one
    // that was partly selected or not at all, and 0 for one that was fully selected.
    if (isHit && (mode == 1 || mode == 5)) // the whole container goes with the part that was hit
        Select(mode == 1 || !wasFullySelected, 0);
    // The parent needs to know only none, some or all: going from one to two selected children of
    // three tells it nothing new.
    if (IsSelected() != wasSelected || IsFullySelected() != wasFullySelected)
        ChildSelectionChanged(0, nullptr);
    return isHit;
}

bool ArtComplex::SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode)
{
    return children.SelectInViewRect(mapping, rect, mode);
}

// --- The tree

int ArtComplex::ForEachOfType(const ArtVisitor& visitor, int type)
{
    const int own = GetType();
    // Type 0 visits containers of every class; a given type matches the container itself only if
    // that is a group or a compound.
    const bool isMeant = type == 0 || (type == own && (own == kTypeArtGroup || own == kTypeArtCompound));
    const int answer = isMeant ? visitor(*this) : 0;
    // An answer other than 0 skips what lies in this container, but does not stop the walk: the
    // children's answers are dropped, so the parent goes on with its next child.
    if (answer == 0)
        for (Art* child : children)
            child->ForEachOfType(visitor, type);
    return answer;
}

int32_t ArtComplex::CountLeaves(int kind, bool counted) const
{
    return children.CountLeavesAll(kind, counted);
}

bool ArtComplex::HasLeaves() const
{
    return children.FirstAnswer([](const Art& child) { return child.HasLeaves(); });
}

void ArtComplex::BuildFaces(VisibleArt& output, FaceRecordList& clipFaces)
{
    // All children share one list of clip faces, so what a child changes in it holds for those
    // painted after it, and for the caller.
    for (Art* child : children)
        child->BuildFaces(output, clipFaces);
}

// --- Flags

void ArtComplex::SetFlagsDeep(uint32_t bits)
{
    SetFlags(bits);
    children.SetFlagsAll(bits);
}

uint32_t ArtComplex::GetFlagsDeep() const
{
    return flags | children.GetFlagsUnion();
}

void ArtComplex::ClearFlagsDeep(uint32_t bits)
{
    ClearFlags(bits);
    children.ClearFlagsAll(bits);
}

FlagState ArtComplex::TestFlagsDeep(uint32_t bits) const
{
    const FlagState below = children.TestFlagsAll(bits);
    // The answer below stands unless the container itself disproves it. If it has a bit and its
    // children answer `kFlagsNowhere`, the result is mixed; if they answer `kFlagsEverywhere`, it
    // stays so. With several bits, one that is set counts as set: flags 0x1 match bits 0x3.
    const FlagState contradiction = flags & bits ? kFlagsNowhere : kFlagsEverywhere;
    return below == contradiction ? kFlagsMixed : below;
}

FlagState ArtComplex::TestFlagsOnSelected(uint32_t bits) const
{
    return TestFlagsDeep(bits);
}

void ArtComplex::SetFlagsOnSelected(uint32_t bits)
{
    // The container's own flags stay as they are, unlike in `SetFlagsDeep`.
    children.SetFlagsOnSelected(bits);
}

void ArtComplex::ClearFlagsOnSelected(uint32_t bits)
{
    children.ClearFlagsOnSelected(bits);
}

void ArtComplex::ClearFlagsAndSelect(uint32_t bits)
{
    children.ClearFlagsAndSelect(bits);
    // The list has just changed its own selection, so only the containers above have to be told.
    ChildSelectionChanged(0, nullptr);
}

// --- Bounds and geometry

void ArtComplex::GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    children.GetBounds(out, selectedOnly, attributes);
}

void ArtComplex::GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    children.GetBoundsExact(out, selectedOnly, attributes);
}

bool ArtComplex::IntersectsRect(const Rect2D& rect) const
{
    return children.FirstAnswer([&](const Art& child) { return child.IntersectsRect(rect); });
}

void ArtComplex::Transform(const Matrix4& matrix, bool selectedOnly)
{
    // With `selectedOnly`, a hidden or locked container stays where it is with all its children,
    // even selected ones.
    if (IsTaken(*this, selectedOnly))
        children.TransformSelected(matrix, selectedOnly);
    DropBounds();
}

void ArtComplex::Translate(const Point2D& vector, bool selectedOnly)
{
    if (IsTaken(*this, selectedOnly))
        children.TranslateSelected(vector, selectedOnly);
    DropBounds();
}

void ArtComplex::Scale(const Point2D& factors)
{
    children.ScaleAll(factors);
    DropBounds();
}

void ArtComplex::MapPoints(PointMapping& mapping)
{
    children.MapPointsAll(mapping);
    DropBounds();
}

void ArtComplex::SetMapBounds(const Rect2D& bounds)
{
    for (Art* child : children)
        child->SetMapBounds(bounds);
}

void ArtComplex::SetMapOutline(const Path2D& outline)
{
    for (Art* child : children)
        child->SetMapOutline(outline);
}

// --- Paint

int32_t ArtComplex::GetAttrIndex() const
{
    // The first child speaks for the whole container, also when the others are painted
    // differently.
    return children.IsEmpty() ? 0 : children[0]->GetAttrIndex();
}

int ArtComplex::CollectAttrIndexes(IntList& list, bool selectedOnly) const
{
    // The operations on paint ask here only for a selection, not whether the container is hidden
    // or locked, as moving does.
    return selectedOnly && !IsSelected() ? 0 : children.CollectAttrIndexes(list, selectedOnly);
}

void ArtComplex::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly)
{
    if (!selectedOnly || IsSelected())
        children.SetAttrIndex(attributes, index, selectedOnly);
}

void ArtComplex::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly)
{
    if (!selectedOnly || IsSelected())
        children.TakeAttrIndexes(attributes, indexes, selectedOnly);
}

void ArtComplex::ShiftAttrIndexes(int32_t delta, bool selectedOnly)
{
    if (!selectedOnly || IsSelected())
        children.ShiftAttrIndexes(delta, selectedOnly);
}

// --- Drawing and hits

int ArtComplex::DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag)
{
    // 0 says that nothing was painted, which lets the drawing go on with the next object.
    return IsHidden() ? 0 : children.DrawFiltered(mapping, mode, drag);
}

int ArtComplex::DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts)
{
    return IsHidden() ? 0 : children.DrawSelectionMarksAll(mapping, alsoDrawSelectedParts);
}

int ArtComplex::DrawThroughCamera(CameraMapping& mapping, int mode)
{
    return children.DrawThroughCameraAll(mapping, mode);
}

int ArtComplex::DrawMarksThroughCamera(CameraMapping& mapping)
{
    return children.DrawMarksThroughCameraAll(mapping);
}

int ArtComplex::HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit)
{
    // Cleared before the test for hidden, so that the caller never reads an old hit when this
    // answers 0 at once.
    if (hit)
        *hit = nullptr;
    return IsHidden() ? 0 : children.HitTestTopmost(mapping, point, hit);
}

int ArtComplex::HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    return children.HitTestInView(mapping, point, hit, hitPoint);
}
