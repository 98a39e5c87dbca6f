#pragma once

#include <array>
#include <bit>
#include <cstdint>

// Coverage, red, green and blue, or the four inks.
using MixedPixel = std::array<uint8_t, 4>;

// The same, to compute with all four at once.
using MixedLevels = float __attribute__((vector_size(16)));
using MixedWholeLevels = int32_t __attribute__((vector_size(16)));

inline MixedWholeLevels WholeLevelsOf(const MixedPixel& pixel)
{
    using Bytes = uint8_t __attribute__((vector_size(16)));
    using Pairs = uint16_t __attribute__((vector_size(16)));
    const auto bytes = Bytes(MixedWholeLevels{std::bit_cast<int32_t>(pixel)});
    const auto pairs =
        Pairs(__builtin_shufflevector(bytes, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23));
    return MixedWholeLevels(__builtin_shufflevector(pairs, Pairs{}, 0, 8, 1, 9, 2, 10, 3, 11));
}

inline MixedLevels LevelsOf(const MixedWholeLevels& whole)
{
    return __builtin_convertvector(whole, MixedLevels);
}

// Cut to whole numbers from 0 to 255; also what is no number.
inline MixedWholeLevels Limited(const MixedLevels& levels)
{
    const MixedLevels positive = levels > 0 ? levels : 0;
    return __builtin_convertvector(positive < 255 ? positive : 255, MixedWholeLevels);
}

inline MixedPixel PixelOf(const MixedWholeLevels& whole)
{
    const auto [first, second] = std::bit_cast<std::array<uint64_t, 2>>(whole);
    const uint64_t pairs = first | second << 16;
    return std::bit_cast<MixedPixel>(static_cast<uint32_t>(pairs | pairs >> 24));
}
