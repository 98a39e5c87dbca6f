#pragma once

#include "Graphics/Raster/Fixed.h"
#include "Graphics/Raster/Memory.h"

enum PVXRunKind : int32_t {
    kBitmapRuns = 0, // bits, most significant first, from bounds.x0
    kAlphaRuns = 1,  // a byte of alpha for each pixel
    kSpanRuns = 2,   // sorted spans, row by row
};

constexpr int32_t kRectangleRunSize = 16;
constexpr int32_t kAlphaHeaderSize = 16;

// A set of device pixels as one movable block: this header, then the rows from bounds.y0 on.
//
// Spans: per row an int16 count and that many pairs (x0, x1), half-open, sorted, with a gap between neighbours.
// A rectangle has no rows: its 16 bytes, which end before `extent`, say it all.
// Bitmap: rows of `extent` bytes. Alpha: the 16-byte header, then rows of bounds.Width() bytes.
struct PVXRunArray {
    int32_t kind;
    PVXRect16 bounds;
    int32_t size;   // of the whole block, this header included
    int32_t extent; // spans: the most pairs of any row; bitmap: the bytes of a row

    bool IsRectangle() const { return kind == kSpanRuns && size == kRectangleRunSize; }
    bool IsEmpty() const { return bounds.IsEmpty(); }

    const int16_t* SpanRows() const { return reinterpret_cast<const int16_t*>(this + 1); }
    int16_t* SpanRows() { return reinterpret_cast<int16_t*>(this + 1); }
    const uint8_t* Bits() const { return reinterpret_cast<const uint8_t*>(this + 1); }
    uint8_t* Bits() { return reinterpret_cast<uint8_t*>(this + 1); }
    const uint8_t* Alpha() const { return reinterpret_cast<const uint8_t*>(this) + kAlphaHeaderSize; }
    uint8_t* Alpha() { return reinterpret_cast<uint8_t*>(this) + kAlphaHeaderSize; }

    void SetRectangle(const PVXRect16& rect)
    {
        kind = kSpanRuns;
        bounds = rect;
        size = kRectangleRunSize;
        extent = 1;
    }
};
static_assert(sizeof(PVXRunArray) == 20);

// The row behind this one.
inline const int16_t* NextRunRow(const int16_t* row)
{
    return row + 1 + 2 * row[0];
}

// The row of spans for device row y, which must lie inside the bounds; not for rectangles and bitmaps.
const int16_t* FindRunRow(const PVXRunArray& runs, int32_t y);

// The pixels that are in both. `result` is null or a PVXNewPtr block of this memory, which is used again or replaced;
// false, with `result` still valid to delete, when memory is exhausted. A bitmap on either side gives a bitmap; alpha
// counts from one half on. The result may not be one of the two.
bool PVXIntersectRuns(const PVXRunArray& a, const PVXRunArray& b, PVXRunArray*& result, const PVXMemRecord* memory);

// True when the set has a pixel inside the rectangle; looks no further than the first.
bool RunsMeetRect(const PVXRunArray& runs, const PVXRect16& rect);

// Moves the set; what leaves the device range is an error, answered with false and the set unchanged.
bool OffsetRuns(PVXRunArray& runs, int32_t dx, int32_t dy);
