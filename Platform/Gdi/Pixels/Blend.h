#pragma once

#include "Platform/Gdi/Pixels/PixelBlock.h"

// The pixel as it is when `alpha` of 255 parts of it are covered with the colour. One bit takes the colour from half
// on.
inline void BlendPixel(const PixelBlock& pixels, int32_t x, int32_t y, uint32_t color, uint32_t alpha)
{
    if (pixels.depth == 1) {
        const uint8_t bit = static_cast<uint8_t>(0x80 >> (x & 7));
        uint8_t& byte = pixels.Bits(y)[x >> 3];
        if (alpha >= 128)
            byte = IsLight(color) ? byte | bit : byte & ~bit;
        return;
    }
    if (alpha == 0)
        return;
    uint32_t& pixel = pixels.Pixels(y)[x];
    const uint32_t part = alpha + (alpha >> 7), rest = 256 - part; // of 256
    const uint32_t redBlue = (color & 0xFF00FF) * part + (pixel & 0xFF00FF) * rest;
    const uint32_t green = (color & 0xFF00) * part + (pixel & 0xFF00) * rest;
    pixel = (redBlue >> 8 & 0xFF00FF) | (green >> 8 & 0xFF00);
}
