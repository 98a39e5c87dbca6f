/*
 * Turns strokes into areas and patterns into tiles, on a list that is drained and rebuilt in its
 * old order. Each item passes through ConvertItems as a unique_ptr and is deleted unless Keep puts
 * it into the new list. PrepareArt works on a clone and outlines first, so the pattern pass also
 * goes over the new outlines.
 */
#include "App/Art/Lists/PreparedArt.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ThinnestStroke.h"

#include <algorithm>
#include <utility>

// Visits an item, or everything in it if it is a group.
template<class Visitor>
static void ForEachItem(Art& item, Visitor visit)
{
    if (item.GetType() != kTypeArtGroup)
        return visit(item);
    for (Art* child : AsInnerContainer(&item)->children)
        ForEachItem(*child, visit);
}

// Hands each item to `convert`, which appends what takes its place to the list that it is given.
template<class Convert>
static void ConvertItems(ArtList& list, Convert convert)
{
    ArtList converted;
    while (Art* const item = list.PopFront())
        convert(std::unique_ptr<Art>(item), converted);
    list.MoveAllFrom(converted);
}

static void Keep(std::unique_ptr<Art>& art, ArtList& list)
{
    // The pointer lets go only after Append has returned, so the item has an owner until then.
    list.Append(art.get());
    art.release();
}

bool OutlineStrokes(ArtList& list, PaintAttributeTable& attributes, OutlinedItem rule)
{
    PtrList<Art> held; // hairlines, which get their strokes back
    const auto prepare = [&](Art& item) {
        if (!(item.flags & kArtStroked))
            return;
        const bool isHairline = attributes[item.GetAttrIndex()].lineWidth < kThinnestStroke;
        if (rule == OutlinedItem::kGoesWhenMarked && isHairline) {
            held.Append(&item);
            // Without this flag the item counts as unstroked while outlines are made; the loop at
            // the end sets it again.
            item.ClearFlags(kArtStroked);
        } else if (rule == OutlinedItem::kGoesUnlessFilled && !isHairline && !(item.flags & (kArtMask | kArtRaster))) {
            item.SetFlags(kArtBecomesOutline);
        }
    };
    bool changed = false;
    ConvertItems(list, [&](std::unique_ptr<Art> item, ArtList& converted) {
        ForEachItem(*item, prepare);
        std::unique_ptr<Art> outline(item->MakeStrokeOutline(attributes, changed, false));
        // An item goes only if it has an outline, is marked and has no fill. Marked and filled,
        // both bits are set, the comparison fails and the item stays with its outline after it.
        if (!outline || (item->flags & (kArtBecomesOutline | kArtFilled)) != kArtBecomesOutline)
            Keep(item, converted);
        if (outline)
            Keep(outline, converted);
    });
    for (Art* item : held)
        item->SetFlags(kArtStroked);
    return changed;
}

bool ExpandPatterns(ArtList& list, PaintAttributeTable& attributes)
{
    bool changed = false;
    ConvertItems(list, [&](std::unique_ptr<Art> item, ArtList& converted) {
        std::unique_ptr<Art> tiles(item->Expand(attributes, changed));
        // Without tiles the item itself is kept; otherwise it is deleted at the end of this call.
        Keep(tiles ? tiles : item, converted);
    });
    return changed;
}

std::unique_ptr<ArtList> PreparedArt::Replace(std::unique_ptr<ArtList>& drawn)
{
    // Without a change `drawn` keeps its list, and the copy stays in `art`.
    return hadStrokes || hadPatterns ? std::exchange(drawn, std::move(art)) : nullptr;
}

PreparedArt PrepareArt(const ArtList& drawn, PaintAttributeTable& attributes)
{
    PreparedArt prepared{std::unique_ptr<ArtList>(drawn.Clone())};
    prepared.hadStrokes = OutlineStrokes(*prepared.art, attributes, OutlinedItem::kGoesWhenMarked);
    prepared.hadPatterns = ExpandPatterns(*prepared.art, attributes);
    return prepared;
}

bool ShowAllHidden(ArtList& list)
{
    // One visible item is enough to leave all flags alone, since the hidden ones must then stay
    // hidden by themselves.
    if (!std::ranges::all_of(list, [](const Art* item) { return item->flags & kArtHidden; }))
        return false;
    for (Art* item : list)
        item->ClearFlagsDeep(kArtHidden);
    return true;
}
