/*
 * Checks a glyph's size and offset, then lays out one zeroed buffer for its map and rows.
 */
#include "Fonts/GlyphImage.h"

#include <cstdlib>

bool GlyphImage::Prepare(int32_t newLeft, int32_t newTop, int32_t rowBytes, int32_t height)
{
    if (std::max({std::abs(newLeft), std::abs(newTop), rowBytes * 8, height}) > kLargestSide)
        return false;
    left = newLeft;
    top = newTop;
    // The rows' bytes are rounded up to whole maps, behind one map for the head.
    words.assign(1 + (rowBytes * height + sizeof(PVXGlyphMap) - 1) / sizeof(PVXGlyphMap), {});
    words.front() = {static_cast<int16_t>(rowBytes), static_cast<int16_t>(height)};
    return true;
}
