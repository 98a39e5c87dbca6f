/*
 * Adds single glyph maps to a mask, cut to its bounds. ForRows picks the rows that meet the mask
 * and hands each to a merge step, which treats the columns: whole bytes are shifted and ORed into
 * bits, while alpha goes pixel by pixel through one template for all three depths.
 */
#include "Graphics/Ports/RasterPort/MergeGlyphs.h"

#include <algorithm>

namespace {

// Calls merge(glyph row, mask y counted from the top) for the rows that lie in the mask.
template<class MergeRow>
void ForRows(const PVXGlyphEntry& glyph, const PVXRunArray& mask, MergeRow mergeRow)
{
    const auto* rows = reinterpret_cast<const uint8_t*>(glyph.map + 1);
    // Negative when the glyph starts above the mask: at -3 the first three rows are skipped and
    // the fourth lands in mask row 0.
    const int32_t top = glyph.y - mask.bounds.y0;
    const int32_t end = std::min<int32_t>(glyph.map->height, mask.bounds.Height() - top);
    for (int32_t row = std::max(-top, 0); row < end; ++row)
        mergeRow(rows + row * glyph.map->rowBytes, top + row);
}

uint8_t CoverBoth(uint32_t a, uint32_t b)
{
    // What both leave open is multiplied: 128 over 128 gives 256 - 64 = 192. The sum can't pass
    // 255, and 255 stays 255.
    return uint8_t(a + b - (a * b + 127) / 255);
}

template<int bits>
uint8_t AlphaAt(const uint8_t* row, int32_t x)
{
    constexpr int kPixels = 8 / bits, kMost = (1 << bits) - 1;
    // The leftmost pixel is in the highest bits. With 4 bits, x = 1 shifts by 0 and takes the low
    // half; a value of 15 times 17 becomes 255.
    const int value = row[x / kPixels] >> (8 - bits * (x % kPixels + 1)) & kMost;
    return uint8_t(value * (255 / kMost));
}

template<int bits>
void MergeToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask)
{
    const int32_t width = mask.bounds.Width();
    const int32_t left = glyph.x - mask.bounds.x0;
    const int32_t end = std::min(glyph.map->rowBytes * (8 / bits), width - left);
    ForRows(glyph, mask, [&](const uint8_t* from, int32_t y) {
        uint8_t* to = mask.Alpha() + int64_t(y) * width + std::max(left, 0);
        // x counts in the glyph, `to` in the mask; a glyph that starts left of the mask skips its
        // first -left pixels.
        for (int32_t x = std::max(-left, 0); x < end; ++x, ++to)
            if (const uint8_t alpha = AlphaAt<bits>(from, x))
                *to = *to ? CoverBoth(*to, alpha) : alpha;
    });
}

} // namespace

void MergeGlyphBits(const PVXGlyphEntry& glyph, PVXRunArray& mask)
{
    const int32_t left = glyph.x - mask.bounds.x0;
    // Shift and mask round down for negative places too: left = -3 gives byte -1 and shift 5, so
    // the first three pixels fall into byte -1, which add leaves out.
    const int32_t firstByte = left >> 3;
    const int shift = left & 7;
    ForRows(glyph, mask, [&](const uint8_t* from, int32_t y) {
        uint8_t* const to = mask.Bits() + int64_t(y) * mask.extent;
        const auto add = [&](int32_t byte, int bits) {
            if (byte >= 0 && byte < mask.extent)
                to[byte] |= uint8_t(bits);
        };
        for (int32_t i = 0; i < glyph.map->rowBytes; ++i) {
            add(firstByte + i, from[i] >> shift);
            // The bits pushed out on the right go to the next byte; with a shift of 0 this adds
            // nothing.
            add(firstByte + i + 1, from[i] << (8 - shift) & 0xFF);
        }
    });
}

void MergeGlyphBitsToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask)
{
    MergeToAlpha<1>(glyph, mask);
}

void MergeGlyph4ToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask)
{
    MergeToAlpha<4>(glyph, mask);
}

void MergeGlyph8ToAlpha(const PVXGlyphEntry& glyph, PVXRunArray& mask)
{
    MergeToAlpha<8>(glyph, mask);
}
