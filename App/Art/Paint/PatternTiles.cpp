#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>

namespace {

constexpr double kSliver = 0.001;  // of a tile, at the far edges, is not worth a tile
constexpr double kMostParts = 5e6; // paths and their segments: as many as a million plain tiles have

int32_t CountTiles(float extent, float tileSize)
{
    return SaturatingInt(std::ceil(static_cast<double>(extent) / tileSize - kSliver));
}

double CountParts(ArtGroup& tile)
{
    double parts = std::max(tile.CountLeaves(0, false), 1);
    const auto add = [&parts](Art& path) {
        parts += static_cast<ArtPath&>(path).path.segments.Count();
        return 0;
    };
    tile.ForEachOfType(add, kTypeArtPath);
    return parts;
}

// The first that something in the tile is painted with.
int32_t PaintOfOnePart(ArtGroup& tile, PaintAttributeTable& attributes)
{
    int32_t paint = tile.GetAttrIndex();
    const auto take = [&](Art& path) {
        if (!(path.flags & kArtPainted))
            return 0;
        paint = path.GetAttrIndex();
        if (!(path.flags & kArtFilled))
            paint = attributes.AddForColor(attributes[paint].strokeColor);
        return 1;
    };
    tile.ForEachOfType(take, kTypeArtPath);
    return paint;
}

// A pattern's tile, repeated over what it fills from the lower left corner on.
class PatternTiles {
public:
    PatternTiles(const Pattern& pattern, const Rect2D& filled);

    bool IsUsable() const; // damaged patterns have tiles without a size
    // Tiles so fine that their parts would be millions are none: one of their colours lies behind them.
    int32_t Columns() const { return columns; }
    int32_t Rows() const { return rows; }

    // The attribute of what is painted behind all tiles in one piece; kNoIndex for nothing.
    int32_t PaintBehind(PaintAttributeTable& attributes) const;
    // A group in its place. Runs inside a FailureTrap.
    ArtComplex* NewTile(int32_t column, int32_t row) const;

private:
    bool HasBackground() const;

    const Pattern& pattern;
    const float width;
    const float height;
    const Point2D offset;
    int32_t columns = 0;
    int32_t rows = 0;
    bool areTooMany = false;
};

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
    areTooMany = pattern.artwork && static_cast<double>(columns) * rows * CountParts(*pattern.artwork) > kMostParts;
    if (areTooMany)
        columns = rows = 0;
}

bool PatternTiles::IsUsable() const
{
    return pattern.artwork && width > 0 && height > 0;
}

bool PatternTiles::HasBackground() const
{
    const ArtList& tile = pattern.artwork->children;
    return !tile.IsEmpty() && (tile[0]->flags & kArtTileBackground);
}

int32_t PatternTiles::PaintBehind(PaintAttributeTable& attributes) const
{
    if (HasBackground())
        return pattern.artwork->children[0]->GetAttrIndex();
    return areTooMany ? PaintOfOnePart(*pattern.artwork, attributes) : PaintAttributeTable::kNoIndex;
}

ArtComplex* PatternTiles::NewTile(int32_t column, int32_t row) const
{
    if (userInterface->ProgressPollCancel())
        RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
    ArtComplex* const tile = static_cast<ArtComplex*>(pattern.artwork->Clone());
    if (HasBackground())
        delete tile->children.PopFront();
    Matrix4 placement;
    placement.Translate(offset.x, offset.y, 0);
    placement.Translate(column * static_cast<double>(width), row * static_cast<double>(height), 0);
    tile->Transform(placement, false);
    return tile;
}

// The tiles with the stroke of what they fill over them, if it has one.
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

// The tiles, clipped by what they fill. Those of a path lie beside each other, others in groups of their own.
Art* ShowTiles(const Art& filled, const PatternTiles& tiles, PaintAttributeTable& attributes)
{
    ArtList mask;
    if (mask.AppendNew(filled.CloneAsMask()))
        return nullptr;
    mask.Flatten();
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    group->AppendChild(mask.PopFront());
    if (const int32_t paint = tiles.PaintBehind(attributes); paint != PaintAttributeTable::kNoIndex) {
        Art* const area = filled.Clone();
        area->SetAttrIndex(nullptr, paint, false);
        area->ClearFlagsDeep(kArtStroked);
        group->AppendChild(area);
    }
    for (int32_t column = 0; column < tiles.Columns(); column++)
        for (int32_t row = 0; row < tiles.Rows(); row++) {
            std::unique_ptr<ArtComplex> tile(tiles.NewTile(column, row));
            if (filled.GetType() != kTypeArtPath)
                group->AppendChild(tile.release());
            else
                while (Art* art = tile->children.PopFront())
                    group->AppendChild(art);
        }
    group->flags = filled.flags | kArtCountedGroup | kArtMask;
    return LockOrHideLike(filled, AddStrokeOf(filled, group.release(), attributes));
}

// Also while it is hidden, unlike its bounds.
Rect2D AreaOf(Art& art)
{
    std::optional<Rect2D> area;
    const auto add = [&area](Art& path) {
        const Rect2D bounds = path.ExactBounds();
        if (area)
            area->Union(bounds);
        else
            area = bounds;
        return 0;
    };
    art.ForEachOfType(add, kTypeArtPath);
    return area.value_or(Rect2D());
}

} // namespace

Art* Art::Expand(PaintAttributeTable& attributes, bool& changed)
{
    const Pattern* const pattern = attributes[GetAttrIndex()].fillColor.pattern;
    if ((flags & (kArtRaster | kArtGuide)) || !(flags & kArtFilled) || !pattern)
        return nullptr;
    const PatternTiles tiles(*pattern, AreaOf(*this));
    Art* const expanded = tiles.IsUsable() ? MakeWhole([&] { return ShowTiles(*this, tiles, attributes); }) : nullptr;
    changed |= expanded != nullptr;
    return expanded;
}
