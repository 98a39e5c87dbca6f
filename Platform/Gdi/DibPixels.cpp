/*
 * Checks the header of an uncompressed bitmap and turns its rows into 32-bit pixels with blue in
 * the lowest byte. The constructor works out size, row length and colour count, which PixelAt and
 * Decode rely on, so isGood must hold before either is used.
 */
#include "Platform/Gdi/DibPixels.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int64_t kMostPixels = 1 << 28;

uint32_t Read(const uint8_t* bytes, int count)
{
    uint32_t value = 0;
    std::memcpy(&value, bytes, count);
    return value;
}

// Five bits as eight.
uint32_t Widen(uint32_t value)
{
    // Repeating the top three bits at the bottom makes 31 into 255 and not 248. The mask lets
    // callers pass values with higher bits still set.
    return (value & 31) << 3 | (value & 31) >> 2;
}

} // namespace

DibLayout::DibLayout(const BITMAPINFOHEADER* header) : header(header)
{
    // INT32_MIN is refused because std::abs cannot represent its positive counterpart.
    if (!header || header->size < sizeof *header || header->compression != 0 || header->height == INT32_MIN)
        return;
    constexpr uint16_t kDepths[] = {1, 4, 8, 16, 24, 32};
    const uint16_t depth = header->bitsPerPixel;
    size = {header->width, std::abs(header->height)};
    runsUpward = header->height > 0;
    // The checks run in order, so the height is above 0 before it divides.
    isGood = std::count(std::begin(kDepths), std::end(kDepths), depth) == 1 && size.width > 0 && size.height > 0 &&
             size.width <= kMostPixels / size.height;
    // Rows are padded to four bytes: 5 pixels of 24 bits are 120 bits, which take 16 bytes.
    rowBytes = (size_t(std::max(size.width, 0)) * depth + 31) / 32 * 4;
    if (isGood && depth <= 8)
        colorCount = header->colorsUsed == 0 ? 1u << depth : std::min(header->colorsUsed, 1u << depth);
}

uint32_t DibLayout::PixelAt(const uint8_t* row, int32_t x) const
{
    const uint32_t depth = header->bitsPerPixel;
    if (depth >= 24)
        return Read(row + size_t(x) * depth / 8, 3);
    if (depth == 16) {
        const uint32_t value = Read(row + size_t(x) * 2, 2);
        return Widen(value >> 10) << 16 | Widen(value >> 5) << 8 | Widen(value);
    }
    const uint32_t perByte = 8 / depth;
    // The leftmost pixel lies in the highest bits: at 4 bits, x = 0 shifts by 4 and x = 1 by 0.
    const uint32_t index = row[x / perByte] >> (perByte - 1 - x % perByte) * depth & ((1u << depth) - 1);
    const auto* colors = reinterpret_cast<const uint8_t*>(header) + header->size;
    return index < colorCount ? Read(colors + index * 4, 3) : 0;
}

std::vector<uint32_t> DibLayout::Decode(const void* pixels, uint32_t firstScan, int32_t first, int32_t end) const
{
    std::vector<uint32_t> decoded;
    decoded.reserve(size_t(end - first) * size.width);
    for (int32_t y = first; y < end; ++y) {
        // The buffer begins at row firstScan, so rows are counted from there. The caller keeps
        // first to end within the rows it holds.
        const uint8_t* row = static_cast<const uint8_t*>(pixels) + (Flip(y) - int64_t(firstScan)) * int64_t(rowBytes);
        for (int32_t x = 0; x < size.width; ++x)
            decoded.push_back(PixelAt(row, x));
    }
    return decoded;
}
