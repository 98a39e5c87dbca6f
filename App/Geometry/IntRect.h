#pragma once

#include "App/Geometry/IntPoint.h"

#include <cstdint>

// Pixels of a window. Not empty when right > left and bottom > top.
class IntRect {
public:
    bool IsEmpty() const { return right <= left || bottom <= top; }
    bool Contains(const IntPoint& p) const // the border counts
    {
        return p.x >= left && p.x <= right && p.y >= top && p.y <= bottom;
    }
    bool operator==(const IntRect&) const = default;

    int32_t left = 0;
    int32_t top = 0;
    int32_t right = 0;
    int32_t bottom = 0;
};

bool IntRectOverlaps(const IntRect& a, const IntRect& b); // touching counts
// False, with `out` all zero, when nothing is common to both.
bool IntRectIntersect(const IntRect& a, const IntRect& b, IntRect& out);
IntRect IntRectUnion(const IntRect& a, const IntRect& b);
IntRect IntRectCover(const IntRect& a, const IntRect& b); // the same, but an empty one adds nothing
void IntRectInset(IntRect& rect, int16_t dx, int16_t dy); // all zero when it becomes empty
void IntRectOffset(IntRect& rect, int16_t dx, int16_t dy);
IntRect IntRectFromPoints(int32_t x1, int32_t y1, int32_t x2, int32_t y2);
