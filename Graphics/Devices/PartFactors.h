#pragma once

#include <algorithm>
#include <cstdint>

// The products of GetProductTable by multiplication, for many values at once: value * 1024 * factor >> 23 is
// 255 * value * weight / 63^2, for all values from 0 to 63. The factor of a weight stands in both halves of its word.
struct PVXPartFactors {
    uint32_t twice[64] = {};

    constexpr PVXPartFactors()
    {
        for (int weight = 0; weight < 64; ++weight) {
            uint32_t factor = 0;
            for (int value = 1; value < 64; ++value) {
                const int part = 255 * value * weight / (63 * 63);
                factor = std::max(factor, uint32_t((part * 8192 + value - 1) / value));
            }
            twice[weight] = factor * 0x10001;
        }
    }
};
inline constexpr PVXPartFactors kPartFactors;

// Takes that part of every byte of a vector of pixels; Halves are the same bytes as 16-bit numbers.
template<class Halves, class Pixels>
inline __attribute__((always_inline)) void TakeParts(Pixels& pixels, const Halves& factors)
{
    constexpr int kCount = sizeof(Halves) / 2;
    uint16_t even[kCount], odd[kCount], factor[kCount];
    Halves values = (Halves)pixels << 8 & 0xFC00;
    __builtin_memcpy(even, &values, sizeof even);
    values = (Halves)pixels & 0xFC00;
    __builtin_memcpy(odd, &values, sizeof odd);
    __builtin_memcpy(factor, &factors, sizeof factor);
    for (int i = 0; i < kCount; ++i)
        even[i] = uint16_t(uint32_t(even[i]) * factor[i] >> 16);
    for (int i = 0; i < kCount; ++i)
        odd[i] = uint16_t(uint32_t(odd[i]) * factor[i] >> 16);
    Halves upper;
    __builtin_memcpy(&values, even, sizeof even);
    __builtin_memcpy(&upper, odd, sizeof odd);
    pixels = (Pixels)(values >> 7 | (upper << 1 & 0xFF00));
}
