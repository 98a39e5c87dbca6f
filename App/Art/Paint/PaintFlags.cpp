/*
 * Derives the paint flags of art from its attribute, so they have to be set again when either
 * changes.
 */
#include "App/Art/Paint/PaintFlags.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/PaintAttributeTable.h"

uint32_t PaintFlagsOf(const PaintAttribute& paint)
{
    return (paint.strokeColor.kind != kColorNone ? kArtStroked : 0u) |
           (paint.fillColor.kind != kColorNone ? kArtFilled : 0u) | (paint.lineWidth > 0 ? kArtHasWidth : 0u);
}

void FollowPaint(Art& art, const PaintAttributeTable* attributes, int32_t index)
{
    if (!attributes)
        return;
    // Cleared first, so flags of the former paint don't linger and a mask outline ends up with
    // none.
    art.ClearFlags(kArtStroked | kArtFilled | kArtHasWidth);
    if (!IsMaskOutline(art))
        art.SetFlags(PaintFlagsOf((*attributes)[index]));
}
