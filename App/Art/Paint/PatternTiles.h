#pragma once

#include "App/Geometry/Rect2D.h"

class Art;
class ArtComplex;
class PaintAttributeTable;
class Pattern;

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
    // A group in its place; null without memory. Runs inside a FailureTrap.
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

// The tiles with the stroke of what they fill over them, if it has one. Takes them over. Runs inside a FailureTrap.
Art* AddStrokeOf(const Art& filled, Art* tiles, PaintAttributeTable& attributes);
