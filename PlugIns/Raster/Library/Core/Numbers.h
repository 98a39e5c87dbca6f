#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

using NiFixed = int32_t; // 16.16

constexpr NiFixed kNiFixedOne = 0x10000;

// Toward zero; what does not fit becomes the nearest that does, and what is no number 0.
template<class Integer>
constexpr Integer NiTruncate(double value)
{
    using Limits = std::numeric_limits<Integer>;
    return value == value ? Integer(std::clamp<double>(value, Limits::min(), Limits::max())) : 0;
}

constexpr NiFixed NiToFixed(double value)
{
    return NiTruncate<NiFixed>(value * kNiFixedOne);
}

constexpr NiFixed NiMulFix(NiFixed a, NiFixed b)
{
    return NiTruncate<NiFixed>(double(a) * b / kNiFixedOne);
}

// Negative values stay as they are.
constexpr int NiModWrap(int value, int size)
{
    return value < size ? value : value % size;
}

constexpr void NiSeedRandom(uint16_t& state, uint16_t seed)
{
    state = seed;
}

constexpr int16_t NiRandom(uint16_t& state)
{
    constexpr uint32_t kMultiplier = 397;
    constexpr uint32_t kModulus = 65537;
    state = uint16_t(uint16_t(~state) * kMultiplier % kModulus);
    return int16_t(state);
}

// Reverse the bytes in place.
inline void NiSwap2(void* value)
{
    std::reverse(static_cast<uint8_t*>(value), static_cast<uint8_t*>(value) + sizeof(uint16_t));
}

inline void NiSwap4(void* value)
{
    std::reverse(static_cast<uint8_t*>(value), static_cast<uint8_t*>(value) + sizeof(uint32_t));
}
