#pragma once

#include <cstdint>

// What a message carries: numbers, handles and addresses.
using WPARAM = uintptr_t;
using LPARAM = intptr_t;
using LRESULT = intptr_t;

constexpr uint16_t LowWord(uint64_t value)
{
    return static_cast<uint16_t>(value);
}

constexpr uint16_t HighWord(uint64_t value)
{
    return static_cast<uint16_t>(value >> 16);
}

// The halves as signed numbers: coordinates left of or above the origin are negative.
constexpr int32_t LowHalf(uint64_t value)
{
    return static_cast<int16_t>(LowWord(value));
}

constexpr int32_t HighHalf(uint64_t value)
{
    return static_cast<int16_t>(HighWord(value));
}

// Two 16-bit numbers as one 32-bit value, sign-extended like every number that a message carries.
constexpr LPARAM PackHalves(int64_t low, int64_t high)
{
    return static_cast<int32_t>(LowWord(low) | static_cast<uint32_t>(LowWord(high)) << 16);
}

// Handles and addresses on their way through a message.
template<class T>
LPARAM AsParam(T* pointer)
{
    return reinterpret_cast<LPARAM>(pointer);
}

template<class T>
T FromParam(uintptr_t value)
{
    return reinterpret_cast<T>(value);
}
