#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Core/Matrix.h"

#include <numbers>

// Colours are added and multiplied component by component, the opacity included.

constexpr NiColor kNiWhite = {1, 1, 1, 1};
constexpr NiColor kNiBlack = {0, 0, 0, 1};
constexpr NiColor kNiRed = {1, 0, 0, 1};

constexpr float kNiPerByte = 1.0f / 255; // from what samplers give to 0 ... 1

constexpr NiColor operator+(const NiColor& a, const NiColor& b)
{
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}

constexpr NiColor operator-(const NiColor& a, const NiColor& b)
{
    return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}

constexpr NiColor operator*(const NiColor& a, const NiColor& b)
{
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

constexpr NiColor operator*(const NiColor& a, float factor)
{
    return {a.r * factor, a.g * factor, a.b * factor, a.a * factor};
}

constexpr NiColor NiWithAlpha(const NiColor& color, float alpha)
{
    return {color.r, color.g, color.b, alpha};
}

// The opacity stays.
constexpr void NiSetRGB(NiColor& color, const NiColor& rgb)
{
    color = NiWithAlpha(rgb, color.a);
}

// A surface that filters light by its own colour.
constexpr NiColorSample NiSampleOf(const NiColor& color)
{
    return {color, color};
}

constexpr NiColor NiMix(const NiColor& atZero, const NiColor& atOne, float share)
{
    return atZero * (1 - share) + atOne * share;
}

// The filters too. From 0 and 1 outward, only one of the two is read.
constexpr NiColorSample NiMix(const NiColorSample& atZero, const NiColorSample& atOne, float share)
{
    if (share >= 1 || share <= 0)
        return share >= 1 ? atOne : atZero;
    return {NiMix(atZero.color, atOne.color, share), NiMix(atZero.filter, atOne.filter, share)};
}

// What is no number becomes `low`.
constexpr float NiLimit(float value, float low = 0, float high = 1)
{
    return value > low ? (value < high ? value : high) : low;
}

constexpr NiColor NiLimit(const NiColor& color)
{
    return {NiLimit(color.r), NiLimit(color.g), NiLimit(color.b), NiLimit(color.a)};
}

constexpr double NiRadians(double degrees)
{
    constexpr double kHalfTurn = 180;
    return degrees * std::numbers::pi / kHalfTurn;
}

inline NiVector NiXformDirNormalize(const NiMatrix& matrix, const NiVector& direction)
{
    return NiVecUnit(NiXformDir(matrix, direction));
}

// A direction that meets the surface from behind goes on as it is.
constexpr NiVector NiReflectDir(const NiVector& normal, const NiVector& direction)
{
    const float cosine = NiVecDot(direction, normal);
    return cosine < 0 ? direction - normal * (2 * cosine) : direction;
}
