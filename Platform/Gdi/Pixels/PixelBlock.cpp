/*
 * Fills rows and rectangles of a PixelBlock with an Ink: a plain colour, an 8 by 8 pattern with or
 * without its gaps, or an inversion. FillRows goes down the rectangle, and FillRow picks the
 * routine for the block's depth and the ink. Nothing is checked against the block's size.
 */
#include "Platform/Gdi/Pixels/PixelBlock.h"

#include <algorithm>
#include <cstring>

namespace {

// The pattern's row at y, turned so that its highest bit belongs to the pixels whose x divides by eight.
uint8_t PatternRow(const Ink& ink, int32_t y)
{
    if (!ink.pattern)
        return 0xFF;
    const uint8_t row = ink.pattern[(y - ink.patternOrigin.y) & 7];
    const int32_t turn = ink.patternOrigin.x & 7;
    // With the origin at x = 3, the row 0x80 becomes 0x10, whose bit belongs to x = 3, 11 and so
    // on. With no turn, the part shifted left by 8 falls away in the cast.
    return static_cast<uint8_t>(row >> turn | row << (8 - turn));
}

void FillPixels(uint32_t* row, int32_t x0, int32_t x1, const Ink& ink)
{
    if (!ink.inverts) {
        std::fill(row + x0, row + x1, ink.color);
        return;
    }
    // White flips nothing and black flips all 24 colour bits; the mask leaves the highest byte
    // alone.
    const uint32_t changed = ~ink.color & kColorBits;
    for (int32_t x = x0; x < x1; ++x)
        row[x] ^= changed;
}

void FillPatternPixels(uint32_t* row, int32_t x0, int32_t x1, uint8_t pattern, const Ink& ink)
{
    for (int32_t x = x0; x < x1; ++x) {
        const bool inPattern = pattern >> (7 - (x & 7)) & 1;
        if (!inPattern && !ink.fillsGaps)
            continue;
        const uint32_t color = inPattern ? ink.color : ink.gapColor;
        row[x] = ink.inverts ? row[x] ^ (~color & kColorBits) : color;
    }
}

void FillBits(uint8_t* row, int32_t x0, int32_t x1, uint8_t pattern, const Ink& ink)
{
    const uint8_t touched = ink.fillsGaps ? 0xFF : pattern;
    // `touched` marks the bits that the ink reaches, `ones` those that it would make white. When
    // inverting, the touched bits that are not in `ones` flip.
    const uint8_t ones = (IsLight(ink.color) ? pattern : 0) | (ink.fillsGaps && IsLight(ink.gapColor) ? ~pattern : 0);
    const auto fill = [&](uint8_t& byte, uint8_t mask) {
        mask &= touched;
        byte = ink.inverts ? byte ^ (~ones & mask) : (byte & ~mask) | (ones & mask);
    };
    const int32_t first = x0 >> 3, last = (x1 - 1) >> 3;
    // From x0 = 3 to x1 = 21, byte 0 gets the mask 0x1F, byte 1 is filled whole and byte 2 gets
    // 0xF8.
    const uint8_t firstMask = static_cast<uint8_t>(0xFF >> (x0 & 7));
    const uint8_t lastMask = static_cast<uint8_t>(0xFF << (7 - ((x1 - 1) & 7)));
    if (first == last)
        return fill(row[first], firstMask & lastMask);
    fill(row[first], firstMask);
    for (int32_t i = first + 1; i < last; ++i)
        fill(row[i], 0xFF);
    fill(row[last], lastMask);
}

} // namespace

void FillRow(const PixelBlock& block, int32_t x0, int32_t x1, int32_t y, const Ink& ink)
{
    if (x0 >= x1)
        return;
    if (block.depth == 1)
        FillBits(block.Bits(y), x0, x1, PatternRow(ink, y), ink);
    else if (ink.pattern)
        FillPatternPixels(block.Pixels(y), x0, x1, PatternRow(ink, y), ink);
    else
        FillPixels(block.Pixels(y), x0, x1, ink);
}

void FillRows(const PixelBlock& block, const PixelRect& rect, const Ink& ink)
{
    if (rect.IsEmpty())
        return;
    // A plain colour gives each row the same pixels, so the first is filled and then copied. A
    // pattern differs by row, and inverting depends on what was there.
    const bool rowsAreAlike = block.depth == 32 && !ink.pattern && !ink.inverts;
    const int32_t filled = rowsAreAlike ? rect.top + 1 : rect.bottom;
    for (int32_t y = rect.top; y < filled; ++y)
        FillRow(block, rect.left, rect.right, y, ink);
    const uint32_t* first = block.Pixels(rect.top) + rect.left;
    for (int32_t y = filled; y < rect.bottom; ++y)
        std::memcpy(block.Pixels(y) + rect.left, first, size_t(rect.Width()) * sizeof *first);
}
