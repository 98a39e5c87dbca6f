/*
 * Checks a bitmap header and turns the rows it describes into 32-bit pixels, top row first. The
 * constructor works out size, row length and colour count once; Decode then finds each row's bytes
 * and DecodeRow unpacks them. The header is kept by pointer, so it must outlive the layout with
 * its colour table right behind it.
 */
#include "Platform/Gdi/Pictures/DibPixels.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int64_t kMostPixels = 1 << 28;

template<class Number>
Number Read(const uint8_t* bytes)
{
    // Copied bytewise since the address need not be aligned for the type.
    Number value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

// Five bits as eight.
uint32_t Widen(uint32_t value)
{
    // Repeating the top bits below makes the range complete: 31 becomes 248 + 7 = 255, and 16
    // becomes 132.
    return (value & 31) << 3 | (value & 31) >> 2;
}

} // namespace

DibLayout::DibLayout(const BITMAPINFOHEADER* header) : header(header)
{
    // INT32_MIN has no positive counterpart, so std::abs could not take it.
    if (!header || header->size < sizeof *header || header->compression != 0 || header->height == INT32_MIN)
        return;
    constexpr uint16_t kDepths[] = {1, 4, 8, 16, 24, 32};
    const uint16_t depth = header->bitsPerPixel;
    size = {header->width, std::abs(header->height)};
    runsUpward = header->height > 0;
    // The height is known to be positive before it divides, and dividing avoids a product that
    // could overflow.
    isGood = std::count(std::begin(kDepths), std::end(kDepths), depth) == 1 && size.width > 0 && size.height > 0 &&
             size.width <= kMostPixels / size.height;
    // Three pixels of 24 bits are 72 bits, rounded up to 12 bytes.
    rowBytes = (size_t(std::max(size.width, 0)) * depth + 31) / 32 * 4;
    if (isGood && depth <= 8)
        colorCount = header->colorsUsed == 0 ? 1u << depth : std::min(header->colorsUsed, 1u << depth);
}

void DibLayout::DecodeRow(const uint8_t* row, uint32_t* out) const
{
    const int32_t depth = header->bitsPerPixel;
    const auto fill = [&](auto pixelAt) {
        for (int32_t x = 0; x < size.width; ++x)
            out[x] = pixelAt(x);
    };
    if (depth == 32)
        return fill([=](int32_t x) { return Read<uint32_t>(row + x * size_t(4)) & kColorBits; });
    if (depth == 24)
        return fill([=](int32_t x) {
            const uint8_t* pixel = row + x * size_t(3);
            return static_cast<uint32_t>(pixel[0] | pixel[1] << 8 | pixel[2] << 16);
        });
    if (depth == 16)
        return fill([=](int32_t x) {
            const uint32_t value = Read<uint16_t>(row + x * size_t(2));
            return Widen(value >> 10) << 16 | Widen(value >> 5) << 8 | Widen(value);
        });
    const int32_t perByte = 8 / depth;
    const auto* colors = reinterpret_cast<const uint8_t*>(header) + header->size;
    fill([&](int32_t x) {
        // The leftmost pixel sits in the highest bits: at 4 bits, x = 0 shifts by 4 and x = 1 by
        // 0. An index beyond the table gives black.
        const uint32_t index = row[x / perByte] >> (perByte - 1 - x % perByte) * depth & ((1u << depth) - 1);
        return index < colorCount ? Read<uint32_t>(colors + index * 4) & kColorBits : 0;
    });
}

std::vector<uint32_t> DibLayout::Decode(const void* pixels, uint32_t firstScan, int32_t first, int32_t end) const
{
    std::vector<uint32_t> decoded(size_t(end - first) * size.width);
    uint32_t* out = decoded.data();
    for (int32_t y = first; y < end; ++y, out += size.width)
        DecodeRow(static_cast<const uint8_t*>(pixels) + (Flip(y) - int64_t(firstScan)) * int64_t(rowBytes), out);
    return decoded;
}
