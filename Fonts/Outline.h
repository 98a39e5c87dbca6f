#pragma once

#include "Fonts/SB.h"

#include <array>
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
};

struct OutlineSegment {
    SBSegment kind;
    std::array<FontPoint, 3> points = {}; // as many as SBSegment says
};

// A glyph as it was designed: in ems, y upwards, every contour closed.
struct Outline {
    std::vector<OutlineSegment> segments;
    double advance = 0;
};
