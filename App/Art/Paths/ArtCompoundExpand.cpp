/*
 * Turns a compound with a pattern fill into a group of real tiles masked by its contours. Expand
 * measures the contours, lays out the tiles and lets ShowTiles build the group in order: mask,
 * paint behind the pattern, tiles, and last the compound's own stroke.
 */
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paint/PatternTiles.h"
#include "App/Art/Paths/ArtCompound.h"

#include <memory>
#include <optional>

// The tiles seen through the compound. Runs inside a FailureTrap.
static Art* ShowTiles(const ArtCompound& compound, const PatternTiles& tiles, PaintAttributeTable& attributes)
{
    const std::unique_ptr<Art> contours(compound.CloneAsMask());
    if (!contours)
        return nullptr;
    // Flattening gives one compound of all the mask contours and leaves the emptied clone to the
    // unique_ptr.
    ArtList mask;
    contours->CollectLeaves(mask);
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    group->AppendChild(mask.PopFront());

    if (const int32_t paint = tiles.PaintBehind(attributes); paint != PaintAttributeTable::kNoIndex) {
        Art* const area = compound.Clone();
        area->SetAttrIndex(&attributes, paint, false);
        // The stroke would otherwise show beneath the tiles; AddStrokeOf brings it in for the
        // whole group.
        area->ClearFlagsDeep(kArtStroked);
        group->AppendChild(area);
    }
    for (int32_t column = 0; column < tiles.Columns(); column++)
        for (int32_t row = 0; row < tiles.Rows(); row++)
            group->AppendChild(tiles.NewTile(column, row));
    group->flags = compound.flags | kArtCountedGroup | kArtMask;
    return LockOrHideLike(compound, AddStrokeOf(compound, group.release(), attributes));
}

// Also while it is hidden, unlike its bounds.
static Rect2D AreaOf(ArtCompound& compound)
{
    // Empty until the first path, so that no default rectangle is joined in: contours from 10 to
    // 20 and 30 to 40 give 10 to 40.
    std::optional<Rect2D> area;
    const auto add = [&area](Art& path) {
        const Rect2D bounds = path.ExactBounds();
        if (area)
            area->Union(bounds);
        else
            area = bounds;
        return 0;
    };
    compound.ForEachOfType(add, kTypeArtPath);
    return area.value_or(Rect2D());
}

Art* ArtCompound::Expand(PaintAttributeTable& attributes, bool& changed)
{
    const Pattern* const pattern = attributes[attrIndex].fillColor.pattern;
    if ((flags & kArtGuide) || !(flags & kArtFilled) || !pattern)
        return nullptr;
    const PatternTiles tiles(*pattern, AreaOf(*this));
    Art* const expanded = tiles.IsUsable() ? MakeWhole([&] { return ShowTiles(*this, tiles, attributes); }) : nullptr;
    // Only ever raised, so that an earlier change is not forgotten.
    changed |= expanded != nullptr;
    return expanded;
}
