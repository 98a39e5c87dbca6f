#include "App/Art/Paint/PatternTiles.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Geometry/Saturate.h"

#include <cmath>
#include <memory>

namespace {

constexpr double kSliver = 0.001; // of a tile, at the far edges, is not worth a tile
constexpr double kMostTiles = 1e6;

int32_t CountTiles(float extent, float tileSize)
{
    return SaturatingInt(std::ceil(static_cast<double>(extent) / tileSize - kSliver));
}

} // namespace

PatternTiles::PatternTiles(const Pattern& pattern, const Rect2D& filled)
    : pattern(pattern),
      width(pattern.tileBounds.x1 - pattern.tileBounds.x0),
      height(pattern.tileBounds.y1 - pattern.tileBounds.y0),
      offset(filled.MinCorner() - pattern.tileBounds.MinCorner())
{
    if (!(width > 0 && height > 0))
        return;
    columns = CountTiles(filled.x1 - filled.x0, width);
    rows = CountTiles(filled.y1 - filled.y0, height);
}

bool PatternTiles::IsUsable() const
{
    return pattern.artwork && width > 0 && height > 0 && static_cast<double>(columns) * rows <= kMostTiles;
}

const Art* PatternTiles::Background() const
{
    const ArtList& tile = pattern.artwork->children;
    return !tile.IsEmpty() && (tile[0]->flags & kArtTileBackground) ? tile[0] : nullptr;
}

ArtComplex* PatternTiles::NewTile(int32_t column, int32_t row) const
{
    ArtComplex* const tile = static_cast<ArtComplex*>(pattern.artwork->Clone());
    if (!tile)
        return nullptr;
    if (Background())
        delete tile->children.PopFront();
    Matrix4 placement;
    placement.Translate(offset.x, offset.y, 0);
    placement.Translate(column * static_cast<double>(width), row * static_cast<double>(height), 0);
    tile->Transform(placement, false);
    return tile;
}

Art* AddStrokeOf(const Art& filled, Art* tiles, PaintAttributeTable& attributes)
{
    std::unique_ptr<Art> below(tiles);
    if (!(filled.flags & kArtStroked))
        return below.release();
    const PaintAttribute& paint = attributes[filled.GetAttrIndex()];
    const int32_t unfilled = attributes.AddFromTemplate(ColorValue(), paint.strokeColor, paint);
    std::unique_ptr<Art> stroke(filled.Clone());
    stroke->SetAttrIndex(&attributes, unfilled, false);
    std::unique_ptr<ArtGroup> both(new ArtGroup);
    both->AppendChild(below.release());
    both->AppendChild(stroke.release());
    return both.release();
}
