#pragma once

#include "Platform/Gdi/GdiObjects.h"

#include <cstddef>

// Pixels in memory, rows from the top: 32 bits each, 0x00rrggbb, or one bit, the first of eight highest and 1 white.
struct PixelBlock {
    uint8_t* base = nullptr;
    int32_t rowBytes = 0;
    int32_t depth = 32;
    PixelSize size;

    PixelRect Bounds() const { return {0, 0, size.width, size.height}; }
    uint8_t* Bits(int32_t y) const { return base + static_cast<ptrdiff_t>(y) * rowBytes; }
    uint32_t* Pixels(int32_t y) const { return reinterpret_cast<uint32_t*>(Bits(y)); }
};

constexpr uint32_t kColorBits = 0xFFFFFF;

// Between 0x00bbggrr, which the program speaks, and pixels.
constexpr uint32_t PixelOf(GdiColor color)
{
    return static_cast<uint32_t>(RedOf(color) << 16 | GreenOf(color) << 8 | BlueOf(color));
}

// Whether white is nearer to the pixel than black: what becomes of it in one bit.
constexpr bool IsLight(uint32_t pixel)
{
    return 2 * (RedOf(pixel) + GreenOf(pixel) + BlueOf(pixel)) > 3 * 255;
}

// What a pen or a brush does to pixels.
struct Ink {
    uint32_t color = 0;               // a pixel
    const uint8_t* pattern = nullptr; // eight rows of eight pixels, repeated: 1 takes the colour; null: all do
    PixelPoint patternOrigin = {};
    bool fillsGaps = false; // the others take the gap colour, or stay
    uint32_t gapColor = 0;
    bool inverts = false; // the same again brings back what was there
};

// The pixels from x0 up to x1, which must lie in the block.
void FillRow(const PixelBlock& block, int32_t x0, int32_t x1, int32_t y, const Ink& ink);
// The pixels of a rectangle, which must lie in the block.
void FillRows(const PixelBlock& block, const PixelRect& rect, const Ink& ink);
