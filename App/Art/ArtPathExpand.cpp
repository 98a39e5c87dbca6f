/*
 * Makes a group that looks like a path filled with a pattern. The group starts with a mask in the
 * shape of the path, then comes the background in one piece, if the tile has one, then the tiles,
 * column by column. TileGrid works out how many are needed and where they go. The path itself is
 * not changed; a null answer means that it stays as it is.
 */
#include "App/Art/ArtGroup.h"
#include "App/Art/ArtPath.h"
#include "App/Art/PaintAttributeTable.h"
#include "App/Art/Pattern.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Saturate.h"

#include <cmath>
#include <memory>

namespace {

constexpr double kSliver = 0.001;  // of a tile, at the far edges, is not worth a tile
constexpr double kMostTiles = 1e6; // patterns of more are taken for damaged

int32_t CountTiles(float extent, float tileSize)
{
    // An extent of 100 with tiles of 30 gives 4. At 90.01 the last 0.0003 of a tile falls under
    // kSliver and 3 are enough. The result saturates, as a tiny tile could give more than an int
    // holds.
    return SaturatingInt(std::ceil(static_cast<double>(extent) / tileSize - kSliver));
}

// A pattern's tile, repeated from the lower left corner of what it fills.
struct TileGrid {
    TileGrid(const Rect2D& tile, const Rect2D& filled)
        : width(tile.x1 - tile.x0),
          height(tile.y1 - tile.y0),
          offset(filled.MinCorner() - tile.MinCorner())
    {
        // A tile without width or height keeps 0 columns and rows, which also avoids dividing by
        // zero.
        if (!HasSize())
            return;
        columns = CountTiles(filled.x1 - filled.x0, width);
        rows = CountTiles(filled.y1 - filled.y0, height);
    }

    bool HasSize() const { return width > 0 && height > 0; }
    // Multiplied as doubles, since 100000 columns by 100000 rows would overflow 32 bits.
    bool IsUsable() const { return HasSize() && static_cast<double>(columns) * rows <= kMostTiles; }

    Matrix4 Placement(int32_t column, int32_t row) const
    {
        Matrix4 placement;
        placement.Translate(offset.x, offset.y, 0);
        // For a tile of 30 by 20 with its corner at (5, 5) and an area that starts at (100, 200),
        // the offset is (95, 195). Column 2, row 1 then moves by (155, 215), which puts the corner
        // at (160, 220).
        placement.Translate(column * static_cast<double>(width), row * static_cast<double>(height), 0);
        return placement;
    }

    float width;
    float height;
    Point2D offset;
    int32_t columns = 0;
    int32_t rows = 0;
};

// A copy of the tile without its background, which is painted in one piece.
std::unique_ptr<ArtComplex> CloneTile(const ArtGroup& tile, const Art* background)
{
    std::unique_ptr<ArtComplex> copy(static_cast<ArtComplex*>(tile.Clone()));
    // The background is the first child of the tile, so it is the first of the copy too.
    if (copy && background)
        delete copy->children.PopFront();
    return copy;
}

int AppendTile(ArtComplex& group, const ArtComplex& tile, const Matrix4& placement)
{
    const std::unique_ptr<ArtComplex> placed(static_cast<ArtComplex*>(tile.Clone()));
    // Room is made for all the parts before the first one moves.
    if (!placed || group.children.Reserve(placed->children.Count()))
        return 1;
    placed->Transform(placement, false);
    while (Art* art = placed->children.PopFront())
        group.AppendChild(art);
    return 0;
}

} // namespace

Art* ArtPath::Expand(PaintAttributeTable& attributes, bool& changed)
{
    const Pattern* const pattern = attributes[attrIndex].fillColor.pattern;
    if ((flags & kArtRaster) || !(flags & kArtFilled) || !pattern || !pattern->artwork)
        return nullptr;
    const TileGrid grid(pattern->tileBounds, ExactBounds());
    if (!grid.IsUsable())
        return nullptr;

    const ArtList& tileArt = pattern->artwork->children;
    const Art* const first = tileArt.IsEmpty() ? nullptr : tileArt[0];
    const Art* const background = first && (first->flags & kArtTileBackground) ? first : nullptr;
    const std::unique_ptr<ArtComplex> tile = CloneTile(*pattern->artwork, background);
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    // The mask has to come first, because it clips what lies behind it in the group.
    if (!tile || !group || group->AppendNew(CloneAsMask()))
        return nullptr;
    if (background) {
        Art* const area = Clone();
        if (group->AppendNew(area))
            return nullptr;
        // The copy has the shape of the whole path but takes the paint of the tile's background.
        area->SetAttrIndex(nullptr, background->GetAttrIndex(), false);
    }
    for (int32_t column = 0; column < grid.columns; column++)
        for (int32_t row = 0; row < grid.rows; row++)
            if (AppendTile(*group, *tile, grid.Placement(column, row)))
                return nullptr;
    group->SetFlags(flags | kArtCountedGroup | kArtMask);
    // Set only when the group is complete, so an early null leaves the caller's value alone.
    changed = true;
    return group.release();
}
