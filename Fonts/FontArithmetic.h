#pragma once

#include "Graphics/Raster/Fixed.h"

#include <cmath>

// The fixed-point arithmetic of both rasterizers. Products and quotients are truncated toward zero, and saturate.
// Sums of a damaged font's numbers wrap around: the library is compiled so.

using FontFract = int32_t; // 2.30
constexpr FontFract kFontFractOne = 1 << 30;

constexpr int64_t Magnitude(int64_t value)
{
    return value < 0 ? -value : value;
}

constexpr Fixed FontFixedMultiply(Fixed a, Fixed b)
{
    return PVXFixMul(a, b);
}

constexpr Fixed FontFixedDivide(Fixed a, Fixed b)
{
    return std::max(PVXFixDiv(a, b), -INT32_MAX);
}

constexpr FontFract FontFractMultiply(FontFract a, FontFract b)
{
    return SaturateToFixed(int64_t{a} * b / kFontFractOne);
}

constexpr FontFract FontFractDivide(FontFract a, FontFract b)
{
    return b ? SaturateToFixed(int64_t{a} * kFontFractOne / b) : FontFixedDivide(a, 0);
}

// One part in 32768 too small, so that no result overflows.
inline FontFract FontFractSquareRoot(FontFract a)
{
    constexpr double kAlmostRootOfOne = 32767;
    return a > 0 ? static_cast<FontFract>(std::sqrt(a) * kAlmostRootOfOne) : 0;
}

// The whole number at or below, and the nearest one with halves going up.
constexpr Fixed FloorToWhole(Fixed value)
{
    return value & -kFixedOne;
}

constexpr Fixed RoundToWhole(Fixed value)
{
    return FloorToWhole(value + kFixedHalf);
}

constexpr int32_t RoundToInteger(Fixed value)
{
    return FixedFloor(value + kFixedHalf);
}
