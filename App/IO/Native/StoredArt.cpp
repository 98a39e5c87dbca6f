/*
 * Writes a list of art item by item, and turns those with patterned attributes into plain areas on
 * the way. The conversion works on a clone, while the other items are written directly.
 */
#include "App/IO/Native/StoredArt.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"

#include <algorithm>
#include <memory>

bool IsStoredAsAreas(Art& art, const PaintAttributeTable& attributes)
{
    IntList indexes;
    art.CollectAttrIndexes(indexes, false);
    return std::ranges::any_of(indexes, [&attributes](int32_t index) { return attributes[index].HasPattern(); });
}

static void WriteExpanded(PsOutput& output, Art& art, PaintAttributeTable& attributes)
{
    bool changed = false;
    // Null means there is no expanded form, and the art is then written itself.
    const std::unique_ptr<Art> expanded(art.Expand(attributes, changed));
    (expanded ? *expanded : art).WriteLM(output, &attributes);
}

// Strokes become areas first, whose patterns become tiles.
static void WriteAsAreas(PsOutput& output, const Art& art, PaintAttributeTable& attributes)
{
    bool changed = false;
    const std::unique_ptr<Art> copy(art.Clone());
    const std::unique_ptr<Art> outline(copy->MakeStrokeOutline(attributes, changed, true));
    // An item that is also filled is written before its outline, so that the stroke is painted
    // over the fill. One that is only a stroke is replaced by the outline.
    const bool isReplaced = outline && (copy->flags & (kArtFilled | kArtBecomesOutline)) == kArtBecomesOutline;
    if (!isReplaced)
        WriteExpanded(output, *copy, attributes);
    if (outline)
        WriteExpanded(output, *outline, attributes);
}

void WriteStoredArt(PsOutput& output, const ArtList* art, PaintAttributeTable& attributes)
{
    if (!art)
        return;
    for (Art* object : *art)
        if (IsStoredAsAreas(*object, attributes))
            WriteAsAreas(output, *object, attributes);
        else
            object->WriteLM(output, &attributes);
}
