#pragma once

#include "Graphics/Ports/PVXShowRecord.h"

#include <algorithm>
#include <vector>

// A glyph at one size, with a bit for each pixel.
class GlyphImage {
public:
    static constexpr int32_t kLargestSide = 2048;

    // Makes it blank. False for one that is too large or too far from its origin to be worth an image.
    bool Prepare(int32_t left, int32_t top, int32_t rowBytes, int32_t height);

    const PVXGlyphMap& Map() const { return words.front(); }
    uint8_t* Rows() { return reinterpret_cast<uint8_t*>(words.data() + 1); }
    const uint8_t* Rows() const { return reinterpret_cast<const uint8_t*>(words.data() + 1); }
    size_t Bytes() const { return words.capacity() * sizeof(PVXGlyphMap); }

    int32_t left = 0, top = 0; // its corner, in pixels from the glyph's origin with y downwards
    double advance = 0;        // in ems, unhinted

private:
    std::vector<PVXGlyphMap> words; // the map's head, and room for its rows behind that
};

// Sets the pixels from `start` up to, not including, `end`.
inline void SetBitRun(uint8_t* row, int32_t start, int32_t end)
{
    if (start >= end)
        return;
    uint8_t *first = row + (start >> 3), *const last = row + ((end - 1) >> 3);
    const uint8_t head = 0xFF >> (start & 7), tail = static_cast<uint8_t>(0xFF00 >> (((end - 1) & 7) + 1));
    if (first == last) {
        *first |= head & tail;
        return;
    }
    *first |= head;
    std::fill(first + 1, last, 0xFF);
    *last |= tail;
}
