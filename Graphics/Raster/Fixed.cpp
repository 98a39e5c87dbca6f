/*
 * Raises 16.16 numbers to a power in doubles, saturating the result.
 */
#include "Graphics/Raster/Fixed.h"

#include <cmath>

Fixed FixedPower(Fixed x, Fixed y)
{
    if (y == kFixedOne)
        return x;
    return FixedFromDouble(std::pow(FixedToDouble(x), FixedToDouble(y)));
}
