#include "Graphics/Raster/Fixed.h"

#include <algorithm>
#include <cmath>

Fixed FixedPower(Fixed x, Fixed y)
{
    if (y == kFixedOne)
        return x;
    return FixedFromDouble(std::pow(FixedToDouble(x), FixedToDouble(y)));
}

bool IntersectRects(const PVXRect16& a, const PVXRect16& b, PVXRect16& out)
{
    out = {std::max(a.x0, b.x0), std::max(a.y0, b.y0), std::min(a.x1, b.x1), std::min(a.y1, b.y1)};
    if (!out.IsEmpty())
        return true;
    out = kNoPixels;
    return false;
}
