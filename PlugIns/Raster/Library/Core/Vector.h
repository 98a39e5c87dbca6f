#pragma once

#include "PlugIns/Raster/Library/Core/Status.h"

#include <cmath>

struct NiVector {
    float x, y, z;

    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    bool operator==(const NiVector&) const = default;
};

// Coordinates on a surface or in a table.
struct NiVector2 {
    float u, v;

    bool operator==(const NiVector2&) const = default;
};

constexpr NiVector operator+(const NiVector& a, const NiVector& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}

constexpr NiVector operator-(const NiVector& a, const NiVector& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

constexpr NiVector operator-(const NiVector& a)
{
    return {-a.x, -a.y, -a.z};
}

constexpr NiVector operator*(const NiVector& a, float factor)
{
    return {a.x * factor, a.y * factor, a.z * factor};
}

constexpr float NiVecDot(const NiVector& a, const NiVector& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

constexpr NiVector NiVecCross(const NiVector& a, const NiVector& b)
{
    return {float(double(a.y) * b.z - double(a.z) * b.y), float(double(a.z) * b.x - double(a.x) * b.z),
            float(double(a.x) * b.y - double(a.y) * b.x)};
}

// In double precision, where no square of a float overflows or vanishes.
constexpr double NiVecSquaredLength(const NiVector& a)
{
    return double(a.x) * a.x + double(a.y) * a.y + double(a.z) * a.z;
}

inline float NiVecLength(const NiVector& a)
{
    return float(std::sqrt(NiVecSquaredLength(a)));
}

// A zero vector stays zero.
inline NiVector NiVecUnit(const NiVector& a)
{
    const double squared = NiVecSquaredLength(a);
    const double scale = squared > 0 ? 1 / std::sqrt(squared) : 0;
    return {float(a.x * scale), float(a.y * scale), float(a.z * scale)};
}

// INVALID_VECTOR, and zeros, for one that is too short to have a direction. `out` may be `a`.
inline NiStatus NiVecNormalize(const NiVector& a, NiVector& out)
{
    constexpr float kNegligible = 1.1e-19f;
    const bool hasDirection = std::abs(a.x) > kNegligible || std::abs(a.y) > kNegligible || std::abs(a.z) > kNegligible;
    out = hasDirection ? NiVecUnit(a) : NiVector{};
    return hasDirection ? NI_OK : INVALID_VECTOR;
}

void NiNormalizeArray(NiVector* vectors, int count);
