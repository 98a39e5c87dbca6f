/*
 * Outlines the stroke of a container with one paint, and keeps the attribute index of the
 * container and its parts the same. Selection is decided at the container; the parts then follow
 * regardless of their own.
 */
#include "App/Art/Paint/ArtOfOnePaint.h"

#include "App/Art/Clip/WholeArt.h"
#include "App/Art/FreeObjects.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ThinnestStroke.h"

Art* ArtOfOnePaint::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    const PaintAttribute& paint = attributes[attrIndex];
    // Only the stroked bit may be set of the two, so a stroked guide is left alone.
    if ((flags & (kArtStroked | kArtGuide)) != kArtStroked || (patternOnly && IsStoredAsStroke(paint)))
        return nullptr;
    // Set only after OutlineParts has returned, so that its null, which means no outlines, is not
    // taken for a failure.
    int32_t fillIndex = PaintAttributeTable::kNoIndex;
    bool outlined = false;
    Art* const outlines = MakeWhole([&] {
        Art* const made = OutlineParts(attributes, outlined);
        fillIndex = attributes.AddForColor(paint.fillColor);
        return made;
    });
    if (fillIndex == PaintAttributeTable::kNoIndex)
        return nullptr;
    // The outlines now stand for the stroke, so the container and its parts change to the
    // attribute made from the fill colour.
    SetAttrIndex(&attributes, fillIndex, false);
    changed |= outlined;
    return outlines;
}

int ArtOfOnePaint::CollectAttrIndexes(IntList& list, bool selectedOnly) const
{
    return IsTaken(*this, selectedOnly) ? list.Append(attrIndex) : 0;
}

void ArtOfOnePaint::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly)
{
    if (!IsTaken(*this, selectedOnly))
        return;
    attrIndex = index;
    children.SetAttrIndex(attributes, index, false);
    FollowPaint(*this, attributes, index);
}

void ArtOfOnePaint::TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly)
{
    Art::TakeAttrIndexes(attributes, indexes, selectedOnly);
}

void ArtOfOnePaint::ShiftAttrIndexes(int32_t delta, bool selectedOnly)
{
    if (selectedOnly && !IsSelected())
        return;
    attrIndex += delta;
    children.ShiftAttrIndexes(delta, false);
}
