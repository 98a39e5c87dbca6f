/*
 * Gives the default behaviour of a single art object; containers such as ArtGroup override parts
 * of it to reach their children. Flag changes go through SetFlags or ClearFlags into ChangeFlags,
 * which drops the parent's kept bounds when visibility changes. Those two leave the parent's own
 * flags alone. The variants for selected art add that step through SyncParentFlags, after the
 * object's own bits have changed.
 */
#include "App/Art/Art.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/Geometry/View/ViewMapping.h"

#include <cstring>

Art* Art::FindByName(const char* name)
{
    return GetName() && name && std::strcmp(GetName(), name) == 0 ? this : nullptr;
}

bool Art::IsInText() const
{
    for (const Art* art = this; art; art = art->parent)
        if (art->GetType() == kTypeArtText)
            return true;
    return false;
}

void Art::ToggleSelection()
{
    Select(!IsSelected(), 0);
    ChildSelectionChanged(0, nullptr);
}

int Art::CollectSelected(ArtList&)
{
    return 0;
}

void Art::SetFlags(uint32_t bits)
{
    ChangeFlags(flags | bits);
}

void Art::ClearFlags(uint32_t bits)
{
    ChangeFlags(flags & ~bits);
}

void Art::ChangeFlags(uint32_t value)
{
    // The XOR keeps the bits that differ, so this holds whether the object is hidden or shown:
    // 0x40001 becoming 0x1 leaves 0x40000, while 0x3 becoming 0x1 leaves nothing of the hidden
    // bit.
    const bool appears = (flags ^ value) & kArtHidden;
    flags = value;
    if (appears) // hidden art takes no part in the exact bounds
        DropParentBounds();
}

FlagState Art::TestFlagsOnSelected(uint32_t bits) const
{
    // One matching bit is enough, and a single object has no mixed state. ClearFlagsOnSelected
    // relies on kFlagsNowhere being 0.
    return IsSelected() && (flags & bits) ? kFlagsEverywhere : kFlagsNowhere;
}

void Art::SetFlagsOnSelected(uint32_t bits)
{
    if (!IsSelected())
        return;
    SetFlags(bits);
    SyncParentFlags(bits);
}

void Art::ClearFlagsOnSelected(uint32_t bits)
{
    if (!TestFlagsOnSelected(bits))
        return;
    ClearFlags(bits);
    SyncParentFlags(bits);
}

// One of the bits is enough: asked for 0xC0000, an object with 0x80000 is selected and loses that
// bit. An object with none of them keeps its selection as it was.
void Art::ClearFlagsAndSelect(uint32_t bits)
{
    if (!(flags & bits))
        return;
    Select(1, 0);
    ChildSelectionChanged(0, nullptr);
    ClearFlags(bits);
    SyncParentFlags(bits);
}

void Art::SyncParentFlags(uint32_t bit)
{
    if (parent)
        parent->children.SyncOwnerFlag(*parent, bit);
}

void Art::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly)
{
    if (!IsTaken(*this, selectedOnly))
        return;
    // The cursor moves on only for an object that takes part. If a skipped object used up an
    // index, those after it would get their neighbours' paint.
    const int32_t index = indexes.Current();
    indexes.StepCursor();
    SetAttrIndex(attributes, index, false);
}

IntRect Art::GetDeviceBounds(const ViewMapping& mapping, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    Rect2D bounds;
    GetBounds(bounds, selectedOnly, attributes);
    return mapping.PageRectToDevice(bounds);
}

void Art::DropParentBounds()
{
    if (parent)
        parent->DropBounds();
}

Rect2D Art::Bounds() const
{
    Rect2D bounds;
    GetBounds(bounds, false, nullptr);
    return bounds;
}

Rect2D Art::ExactBounds() const
{
    Rect2D bounds;
    GetBoundsExact(bounds, false, nullptr);
    return bounds;
}
