#pragma once

#include "Platform/Gdi/Pixels/Painting.h"

// Draws lines with a context's pen. Points are pixels: lines run from the middle of one to the middle of the next.

struct Outline {
    std::vector<PixelPoint> points = {}; // for curves a point, then three for each
    bool isCurved = false;
};

// Thin lines leave out the last point, so that what is joined to it draws it once.
void StrokeOutline(ContextRecord& context, const Outline& outline);

// Adds the outline to the path, seen from the middle of its pixels.
void AddToPath(PVXPath& path, const Outline& outline);

// The four quarters of the ellipse that touches the middles of the rectangle's outermost pixels.
Outline EllipseOutline(const PixelRect& rect);
