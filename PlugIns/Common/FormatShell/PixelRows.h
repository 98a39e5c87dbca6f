#pragma once

#include <cstdint>
#include <span>

// Decodes PackBits until `row` is full, and takes what it has used off the front of `source`. False, with `source` as
// it was, when that ends too soon or a packet does not fit.
bool FormatUnpackBits(std::span<const uint8_t>& source, std::span<uint8_t> row);

void InvertBytes(std::span<uint8_t> bytes);

// Makes a plane one of the channels of interleaved pixels; `first` is its byte in the first of them.
void SpreadPlane(std::span<const uint8_t> plane, uint8_t* first, int channels);

// The colours of an indexed picture.
struct FormatPalette {
    static constexpr int kColors = 256, kChannels = 3;

    void Expand(std::span<const uint8_t> indexes, uint8_t* rgb) const;

    uint8_t levels[kChannels * kColors] = {}; // all reds, all greens, all blues
};
