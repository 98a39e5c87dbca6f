#pragma once

#include "App/Geometry/Rect2D.h"

#include <cstdint>

// Whether a picture of that many pixels can be made of the rectangle of map space.
inline bool CanBePictured(const Rect2D& rect, int32_t width, int32_t height)
{
    return width >= 1 && width <= INT16_MAX && height >= 1 && height <= INT16_MAX && rect.x1 > rect.x0 &&
           rect.y1 > rect.y0;
}
