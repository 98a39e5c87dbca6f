/*
 * Adds, subtracts, scales and multiplies pairs of 32-bit numbers and cuts a cubic curve in two.
 * Sums and differences are formed in 64 bits and narrowed by Saturated last, so no carry wraps on
 * the way. The midpoints need no clamp, because a mean lies between its two inputs.
 */
#pragma once

#include "App/Geometry/Fixed.h"

#include <algorithm>
#include <array>

// Vectors of Fixed numbers, and unit vectors of Fract numbers. Results that pass the range stop at its ends.

constexpr int32_t Saturated(int64_t value)
{
    return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

constexpr FixedVector operator+(const FixedVector& a, const FixedVector& b)
{
    return {Saturated(int64_t{a.x} + b.x), Saturated(int64_t{a.y} + b.y)};
}
constexpr FixedVector operator-(const FixedVector& a, const FixedVector& b)
{
    return {Saturated(int64_t{a.x} - b.x), Saturated(int64_t{a.y} - b.y)};
}
constexpr FixedVector operator-(const FixedVector& v)
{
    // Through the saturating subtraction INT32_MIN becomes INT32_MAX; a plain minus would
    // overflow.
    return FixedVector() - v;
}
constexpr FixedVector operator*(const FixedVector& v, Fract factor)
{
    return {MultiplyFract(v.x, factor), MultiplyFract(v.y, factor)};
}

// Of these two at least one vector has Fract components.
constexpr int32_t Cross(const FixedVector& a, const FixedVector& b)
{
    return Saturated(int64_t{MultiplyFract(a.x, b.y)} - MultiplyFract(a.y, b.x));
}
constexpr int32_t Dot(const FixedVector& a, const FixedVector& b)
{
    return Saturated(int64_t{MultiplyFract(a.x, b.x)} + MultiplyFract(a.y, b.y));
}

constexpr int64_t Magnitude(int64_t value)
{
    return value < 0 ? -value : value;
}

constexpr int32_t Halfway(int32_t a, int32_t b)
{
    // Rounds down, not towards zero: -3 and 0 give -2.
    return static_cast<int32_t>((int64_t{a} + b) >> 1);
}
constexpr FixedVector Halfway(const FixedVector& a, const FixedVector& b)
{
    return {Halfway(a.x, b.x), Halfway(a.y, b.y)};
}

struct FixedBezier {
    std::array<FixedBezier, 2> Halves() const
    {
        // De Casteljau's construction at t = 0.5. The last midpoint ends one half and starts the
        // other, so they join exactly.
        const FixedVector q0 = Halfway(p0, p1), q1 = Halfway(p1, p2), q2 = Halfway(p2, p3);
        const FixedVector r0 = Halfway(q0, q1), r1 = Halfway(q1, q2), middle = Halfway(r0, r1);
        return {{{p0, q0, r0, middle}, {middle, r1, q2, p3}}};
    }

    FixedVector p0, p1, p2, p3;
};
