/*
 * Does vector arithmetic on points in space, component by component and in single precision.
 */
#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <cmath>

// Exact, without tolerance: points that differ only by rounding are unequal.
constexpr bool operator==(const ZVPoint3D& a, const ZVPoint3D& b)
{
    return a.x == b.x && a.y == b.y && a.z == b.z;
}

constexpr ZVPoint3D operator+(const ZVPoint3D& a, const ZVPoint3D& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}

constexpr ZVPoint3D operator-(const ZVPoint3D& a, const ZVPoint3D& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

constexpr ZVPoint3D operator*(const ZVPoint3D& a, float factor)
{
    return {a.x * factor, a.y * factor, a.z * factor};
}

constexpr float Dot(const ZVPoint3D& a, const ZVPoint3D& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

// The order matters: x by y gives z, y by x gives -z. Parallel vectors give zero.
constexpr ZVPoint3D Cross(const ZVPoint3D& a, const ZVPoint3D& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr ZVPoint3D Between(const ZVPoint3D& a, const ZVPoint3D& b, float t)
{
    return a * (1 - t) + b * t;
}

// One that is no longer than `shortest` stays as it is.
inline ZVPoint3D Normalized(const ZVPoint3D& a, float shortest = 0)
{
    const float length = std::sqrt(Dot(a, a));
    // With `shortest` at 0 a zero vector comes back unchanged instead of being divided by 0; (3,
    // 0, 4) has length 5 and becomes (0.6, 0, 0.8).
    return length > shortest ? a * (1 / length) : a;
}
