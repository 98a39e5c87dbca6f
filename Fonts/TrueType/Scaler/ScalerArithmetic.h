#pragma once

#include "Fonts/FontArithmetic.h"

using F26Dot6 = int32_t; // pixels, 64 units to each
using F2Dot14 = int16_t; // the components of unit vectors

constexpr F26Dot6 kPixel = 64, kHalfPixel = 32;
constexpr F2Dot14 kUnitLength = 0x4000;
constexpr int kFixedTo26Dot6 = 10; // a shift

// A point or a distance, in 26.6 pixels or in the font's units.
struct ScalerVector {
    int32_t x = 0, y = 0;

    ScalerVector operator+(ScalerVector other) const { return {x + other.x, y + other.y}; }
    ScalerVector operator-(ScalerVector other) const { return {x - other.x, y - other.y}; }
    bool operator==(const ScalerVector&) const = default;
};

constexpr F26Dot6 FloorToPixel(F26Dot6 value)
{
    return value & -kPixel;
}

constexpr F26Dot6 RoundToPixel(F26Dot6 value)
{
    return FloorToPixel(value + kHalfPixel);
}

constexpr int64_t Multiply32To64(int32_t a, int32_t b)
{
    return int64_t{a} * b;
}

// Rounded, halves away from zero; saturates, also for a divisor of 0.
constexpr int32_t Divide64By32(int64_t dividend, int32_t divisor)
{
    if (divisor == 0)
        return dividend < 0 ? INT32_MIN : INT32_MAX;
    const int64_t quotient = (Magnitude(dividend) + Magnitude(divisor) / 2) / Magnitude(divisor);
    return SaturateToFixed((dividend < 0) != (divisor < 0) ? -quotient : quotient);
}

constexpr int32_t MultiplyDivide(int32_t a, int32_t b, int32_t c)
{
    return Divide64By32(Multiply32To64(a, b), c);
}

constexpr int32_t MultiplyDivide16(int32_t a, int16_t b, int16_t c)
{
    return MultiplyDivide(a, b, c);
}

// Halves away from zero.
constexpr int32_t ShiftRounding(int64_t value, int shift)
{
    return static_cast<int32_t>((value + (int64_t{1} << (shift - 1)) - (value < 0)) >> shift);
}

constexpr int32_t Multiply2Dot14(int32_t a, F2Dot14 factor)
{
    return ShiftRounding(Multiply32To64(a, factor), 14);
}

constexpr int32_t Product2Dot14(F2Dot14 u, F2Dot14 v)
{
    return (u * v + kUnitLength / 2) >> 14;
}

constexpr F26Dot6 Multiply26Dot6(F26Dot6 a, F26Dot6 b)
{
    constexpr int32_t kLargestSmallFactor = 46340; // its square fits 32 bits
    if (Magnitude(a) > kLargestSmallFactor || Magnitude(b) > kLargestSmallFactor)
        return ShiftRounding(Multiply32To64(a, b), 6);
    return (a * b + kHalfPixel) >> 6;
}

// Truncated; saturates, also for a divisor of 0.
constexpr F26Dot6 Divide26Dot6(F26Dot6 a, F26Dot6 b)
{
    return b ? SaturateToFixed(Multiply32To64(a, kPixel) / b) : Divide64By32(a, 0);
}
