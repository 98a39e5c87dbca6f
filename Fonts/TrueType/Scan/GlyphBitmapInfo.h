#pragma once

#include "Fonts/TrueType/Scaler/Zone.h"

// The first pixel whose centre is at or after the coordinate.
constexpr int32_t FirstCentreFrom(F26Dot6 coordinate)
{
    return (coordinate + kHalfPixel - 1) >> 6;
}

// The rows from `low` up to, not including, `high`; y grows upwards.
struct RowBand {
    int32_t low = 0, high = 0;

    int32_t Height() const { return high - low; }
    bool IsEmpty() const { return high <= low; }
    bool operator==(const RowBand&) const = default;
};

// The pixels whose centres lie in a glyph's box. The bitmap begins with the top row, and each byte with its top bit.
struct GlyphBitmapInfo {
    // An outline between two rows of centres still gets one.
    RowBand Rows() const { return {yMin, hasOutline ? std::max(yMax, yMin + 1) : yMin}; }
    int32_t RowBytes() const { return (xMax - xMin) / 8 + 1; } // with a bit to spare

    bool hasOutline = false;
    int32_t xMin = 0, yMin = 0, xMax = 0, yMax = 0;
    int32_t columnCapacity = 0, rowCapacity = 0; // how often the outline can cross one
};

// Also merges the points of the glyph that coincide. Raises kBitmapTooLarge.
GlyphBitmapInfo MeasureGlyphBitmap(const Zone& glyph);
