#include "App/IO/Native/StoredArt.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"

#include <algorithm>
#include <memory>

static bool HasPattern(const PaintAttribute& paint)
{
    return paint.fillColor.pattern || paint.strokeColor.pattern;
}

bool HasPatterns(const PaintAttributeTable& attributes)
{
    for (int32_t index = 0; index < attributes.Count(); ++index)
        if (HasPattern(attributes[index]))
            return true;
    return false;
}

bool UsesPatterns(const Art& art, const PaintAttributeTable& attributes)
{
    IntList indexes;
    art.CollectAttrIndexes(indexes, false);
    return std::ranges::any_of(indexes, [&attributes](int32_t index) { return HasPattern(attributes[index]); });
}

static void WriteExpanded(PsOutput& output, Art& art, PaintAttributeTable& attributes)
{
    bool changed = false;
    const std::unique_ptr<Art> expanded(art.Expand(attributes, changed));
    (expanded ? *expanded : art).WriteLM(output, &attributes);
}

// A stroke with a pattern becomes an area first.
static void WriteWithoutPatterns(PsOutput& output, const Art& art, PaintAttributeTable& attributes)
{
    bool changed = false;
    const std::unique_ptr<Art> copy(art.Clone());
    const std::unique_ptr<Art> outline(copy->MakeStrokeOutline(attributes, changed, true));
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
    for (const Art* object : *art)
        if (UsesPatterns(*object, attributes))
            WriteWithoutPatterns(output, *object, attributes);
        else
            object->WriteLM(output, &attributes);
}
