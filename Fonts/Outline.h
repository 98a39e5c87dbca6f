#pragma once

#include "Fonts/SB.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

struct FontPoint {
    double x = 0, y = 0;

    FontPoint operator+(const FontPoint& other) const { return {x + other.x, y + other.y}; }
    FontPoint operator-(const FontPoint& other) const { return {x - other.x, y - other.y}; }
    FontPoint operator*(double factor) const { return {x * factor, y * factor}; }
};

// x' = a x + c y, y' = b x + d y.
struct FontMatrix {
    double a = 1, b = 0, c = 0, d = 1;

    FontPoint Map(const FontPoint& p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
    FontMatrix After(const FontMatrix& first) const
    {
        const FontPoint x = Map({first.a, first.b}), y = Map({first.c, first.d});
        return {x.x, x.y, y.x, y.y};
    }

    double Determinant() const { return a * d - b * c; }
    double Size() const { return std::sqrt(std::max(a * a + b * b, c * c + d * d)); } // of the longer axis

    bool operator==(const FontMatrix&) const = default;
};

struct OutlineSegment {
    SBSegment kind;
    std::array<FontPoint, 3> points = {}; // as many as SBSegment says

    std::span<const FontPoint> Points() const
    {
        return {points.data(), kind == kSBCurveTo ? 3u : kind == kSBClosePath ? 0u : 1u};
    }
};

// A glyph as it was designed: in ems, y upwards, every contour closed.
struct Outline {
    std::vector<OutlineSegment> segments;
    double advance = 0;
};
