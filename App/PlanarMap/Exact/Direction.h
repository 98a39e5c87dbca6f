#pragma once

#include "App/PlanarMap/Exact/IntegerGeometry.h"

// The order of directions, counter-clockwise from that of the x axis.
inline bool IsDirectionBefore(const iplpnt& a, const iplpnt& b)
{
    const auto isLower = [](const iplpnt& d) { return d.y < 0 || (d.y == 0 && d.x < 0); };
    if (isLower(a) != isLower(b))
        return isLower(b);
    return int64_t(a.x) * b.y - int64_t(a.y) * b.x > 0;
}

// Whether a turn from `first` counter-clockwise to `last` comes by d; not when it only ends there. From a
// direction to itself is a full turn.
inline bool IsDirectionWithin(const iplpnt& first, const iplpnt& d, const iplpnt& last)
{
    const bool reached = !IsDirectionBefore(d, first), left = !IsDirectionBefore(d, last);
    return IsDirectionBefore(first, last) ? reached && !left : reached || !left;
}
