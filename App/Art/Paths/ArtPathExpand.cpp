/*
 * Replaces a pattern fill by a group of ordinary art. Expand checks that there is a pattern to
 * replace, and ShowTiles, run by MakeWhole, puts together the mask, the paint behind the tiles,
 * the tiles and the stroke. The path itself is not changed, and null means that there is no group
 * to take its place.
 */
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paint/PatternTiles.h"
#include "App/Art/Paths/ArtPath.h"

#include <memory>

// The tiles, clipped by the path. Runs inside a FailureTrap.
static Art* ShowTiles(const ArtPath& path, const PatternTiles& tiles, PaintAttributeTable& attributes)
{
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    group->AppendChild(path.CloneAsMask());
    if (const int32_t paint = tiles.PaintBehind(attributes); paint != PaintAttributeTable::kNoIndex) {
        Art* const area = path.Clone();
        area->SetAttrIndex(nullptr, paint, false);
        // The stroke is left to AddStrokeOf below, which gets the finished group.
        area->ClearFlags(kArtStroked);
        group->AppendChild(area);
    }
    for (int32_t column = 0; column < tiles.Columns(); column++)
        for (int32_t row = 0; row < tiles.Rows(); row++) {
            const std::unique_ptr<ArtComplex> tile(tiles.NewTile(column, row));
            // Emptying the tile hands its art to the group, so that deleting the tile does not
            // delete the art.
            while (Art* art = tile->children.PopFront())
                group->AppendChild(art);
        }
    group->SetFlags(path.flags | kArtCountedGroup | kArtMask);
    return LockOrHideLike(path, AddStrokeOf(path, group.release(), attributes));
}

Art* ArtPath::Expand(PaintAttributeTable& attributes, bool& changed)
{
    const Pattern* const pattern = attributes[attrIndex].fillColor.pattern;
    if ((flags & (kArtRaster | kArtGuide)) || !(flags & kArtFilled) || !pattern)
        return nullptr;
    const PatternTiles tiles(*pattern, ExactBounds());
    Art* const expanded = tiles.IsUsable() ? MakeWhole([&] { return ShowTiles(*this, tiles, attributes); }) : nullptr;
    // Only ever sets `changed`, so that one variable can serve for many objects.
    changed |= expanded != nullptr;
    return expanded;
}
