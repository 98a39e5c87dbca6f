#pragma once

#include <algorithm>
#include <cstdint>

// Whole pixels, y down. A rectangle holds its left and top edges and not its right and bottom ones.

struct PixelPoint {
    int32_t x = 0, y = 0;

    PixelPoint operator+(PixelPoint p) const { return {x + p.x, y + p.y}; }
    PixelPoint operator-(PixelPoint p) const { return {x - p.x, y - p.y}; }
    bool operator==(const PixelPoint&) const = default;
};

struct PixelSize {
    int32_t width = 0, height = 0;

    bool operator==(const PixelSize&) const = default;
};

struct PixelRect {
    int32_t left = 0, top = 0, right = 0, bottom = 0;

    int32_t Width() const { return right - left; }
    int32_t Height() const { return bottom - top; }
    PixelPoint TopLeft() const { return {left, top}; }
    PixelSize Size() const { return {Width(), Height()}; }
    bool IsEmpty() const { return left >= right || top >= bottom; }
    bool Contains(PixelPoint p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
    bool Contains(const PixelRect& r) const
    {
        return r.left >= left && r.top >= top && r.right <= right && r.bottom <= bottom;
    }
    bool Meets(const PixelRect& r) const
    {
        return std::max(left, r.left) < std::min(right, r.right) && std::max(top, r.top) < std::min(bottom, r.bottom);
    }
    PixelRect Moved(PixelPoint by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    // Smaller on every side; negative values enlarge.
    PixelRect Inset(int32_t dx, int32_t dy) const { return {left + dx, top + dy, right - dx, bottom - dy}; }
    bool operator==(const PixelRect&) const = default;
};

inline PixelRect RectAt(PixelPoint corner, PixelSize size)
{
    return {corner.x, corner.y, corner.x + size.width, corner.y + size.height};
}

// All zero when nothing is in both.
inline PixelRect Intersection(const PixelRect& a, const PixelRect& b)
{
    if (!a.Meets(b))
        return {};
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

// The smallest rectangle around both; an empty one does not count.
inline PixelRect Union(const PixelRect& a, const PixelRect& b)
{
    if (a.IsEmpty())
        return b;
    if (b.IsEmpty())
        return a;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}
