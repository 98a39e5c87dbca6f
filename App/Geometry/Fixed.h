#pragma once

#include "App/Geometry/Point2D.h"
#include "App/Geometry/Saturate.h"
#include "Graphics/Raster/Fixed.h"

#include <cstdint>

using Fract = int32_t; // value x 2^30: unit vectors and ratios

constexpr Fract kFractOne = 0x40000000;
constexpr int32_t kLargestFixed = INT32_MAX; // also what a quotient by zero yields
constexpr int32_t kSmallestFixed = INT32_MIN;

constexpr double FractToDouble(Fract value)
{
    return value * (1.0 / kFractOne);
}
constexpr Fract FractFromDouble(double value)
{
    return SaturatingInt(value * kFractOne); // truncates, as FixedFromDouble does
}

// Products and quotients are formed in double and truncated.
constexpr Fixed MultiplyFixed(Fixed a, Fixed b)
{
    return FixedFromDouble(FixedToDouble(a) * FixedToDouble(b));
}
// Of a Fixed, or a Fract, and a Fract: of the kind of a.
constexpr int32_t MultiplyFract(int32_t a, Fract b)
{
    return SaturatingInt(a * FractToDouble(b));
}
constexpr int32_t QuotientByZero(int32_t numerator)
{
    return numerator >= 0 ? kLargestFixed : kSmallestFixed;
}
// The quotient of two numbers of one kind.
constexpr Fixed DivideToFixed(int32_t a, int32_t b)
{
    return b ? FixedFromDouble(static_cast<double>(a) / b) : QuotientByZero(a);
}
constexpr Fract DivideToFract(int32_t a, int32_t b)
{
    return b ? FractFromDouble(static_cast<double>(a) / b) : QuotientByZero(a);
}

struct FixedVector {
    int32_t x = 0;
    int32_t y = 0;

    bool operator==(const FixedVector&) const = default;
};

// sqrt(1 + (i / 64)^2) as Fract; the last entry repeats the one before it.
extern const Fract SqrtOnePlusSquareTable[66];

Fixed FixedVectorLength(Fixed x, Fixed y);
// `unit` becomes the direction of v as Fract numbers. Answers the length of v; when that is 0 the
// components of `unit` are the largest or smallest numbers, by the signs of v.
Fixed FixedNormalize(const FixedVector& v, FixedVector& unit);
FixedVector FixedPairFromFloats(const Point2D& p);
