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

    // Damaged patterns have tiles without a size, or more of them than anyone would paint.
    bool IsUsable() const;
    int32_t Columns() const { return columns; }
    int32_t Rows() const { return rows; }

    const Art* Background() const;                          // painted behind all tiles in one piece; may be null
    ArtComplex* NewTile(int32_t column, int32_t row) const; // a group in its place; null without memory

private:
    const Pattern& pattern;
    const float width;
    const float height;
    const Point2D offset;
    int32_t columns = 0;
    int32_t rows = 0;
};

// The tiles with the stroke of what they fill over them, if it has one. Takes them over. Runs inside a FailureTrap.
Art* AddStrokeOf(const Art& filled, Art* tiles, PaintAttributeTable& attributes);
