/*
 * Combines and shifts pixel rectangles edge by edge, taking the smaller or larger of two
 * coordinates. Intersecting and insetting reset an empty result to all zero, so such results
 * compare equal.
 */
#include "App/Geometry/IntRect.h"

#include "App/Geometry/Saturate.h"

#include <algorithm>

namespace {

int32_t Moved(int32_t coordinate, int distance)
{
    // In double the sum is exact and cannot overflow before it is narrowed.
    return SaturatingInt(static_cast<double>(coordinate) + distance);
}

} // namespace

bool IntRectOverlaps(const IntRect& a, const IntRect& b)
{
    return std::min(a.right, b.right) >= std::max(a.left, b.left) &&
           std::max(a.top, b.top) <= std::min(a.bottom, b.bottom);
}

bool IntRectIntersect(const IntRect& a, const IntRect& b, IntRect& out)
{
    out = {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
    if (!out.IsEmpty())
        return true;
    out = IntRect();
    return false;
}

IntRect IntRectUnion(const IntRect& a, const IntRect& b)
{
    // Empty rectangles count here: all zero joined with (10, 10, 20, 20) gives (0, 0, 20, 20),
    // where IntRectCover gives the second unchanged.
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

IntRect IntRectCover(const IntRect& a, const IntRect& b)
{
    return a.IsEmpty() ? b : b.IsEmpty() ? a : IntRectUnion(a, b);
}

void IntRectInset(IntRect& rect, int16_t dx, int16_t dy)
{
    rect = {Moved(rect.left, dx), Moved(rect.top, dy), Moved(rect.right, -dx), Moved(rect.bottom, -dy)};
    if (rect.IsEmpty())
        rect = IntRect();
}

void IntRectOffset(IntRect& rect, int16_t dx, int16_t dy)
{
    rect = {Moved(rect.left, dx), Moved(rect.top, dy), Moved(rect.right, dx), Moved(rect.bottom, dy)};
}

IntRect IntRectFromPoints(int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    return {std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
}
