#pragma once

#include "App/Geometry/IntRect.h"
#include "Platform/Kernel/PixelRect.h"

// The program's points and rectangles as the platform takes them, and back.

inline PixelPoint ToPixelPoint(const IntPoint& point)
{
    return {point.x, point.y};
}

inline IntPoint ToIntPoint(const PixelPoint& point)
{
    return {point.x, point.y};
}

inline PixelRect ToPixelRect(const IntRect& rect)
{
    return {rect.left, rect.top, rect.right, rect.bottom};
}

inline IntRect ToIntRect(const PixelRect& rect)
{
    return {rect.left, rect.top, rect.right, rect.bottom};
}

inline int32_t WidthOf(const IntRect& rect)
{
    return rect.right - rect.left;
}

inline int32_t HeightOf(const IntRect& rect)
{
    return rect.bottom - rect.top;
}

inline IntRect Moved(const IntRect& rect, int32_t dx, int32_t dy)
{
    return {rect.left + dx, rect.top + dy, rect.right + dx, rect.bottom + dy};
}

inline IntRect Enlarged(const IntRect& rect, int32_t margin)
{
    return {rect.left - margin, rect.top - margin, rect.right + margin, rect.bottom + margin};
}
