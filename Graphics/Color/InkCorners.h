#pragma once

#include "Graphics/Raster/Fixed.h"

// One coordinate of a mix of cyan, magenta and yellow without black, between the colours of the full inks. The
// corners are those of PVXCMYKCalibration; each ink is 0 to 1.0.
inline Fixed MixInkCorners(const Fixed (*corner)[3], int coordinate, Fixed c, Fixed m, Fixed y)
{
    constexpr int kCyan = 8, kMagenta = 4, kYellow = 2;
    const auto mix = [](Fixed from, Fixed to, Fixed part) {
        return Fixed(from + (int64_t(to) - from) * part / kFixedOne);
    };
    const auto alongYellow = [&](int inks) {
        return mix(corner[inks][coordinate], corner[inks + kYellow][coordinate], y);
    };
    const auto alongMagenta = [&](int inks) { return mix(alongYellow(inks), alongYellow(inks + kMagenta), m); };
    return mix(alongMagenta(0), alongMagenta(kCyan), c);
}
