#pragma once

#include "Graphics/Raster/Strokes/Pen.h"

#include <numbers>

constexpr double kCapRadii = std::numbers::sqrt2; // from the end of a line to the corners of its square cap

// Where a line must run for its pen to touch the pixels that are needed. Device lengths are in 1/65536 pixels.
class PenSight {
public:
    PenSight() = default; // everywhere
    // Within so many radii of the pen; without a pen for lines of one pixel.
    PenSight(const PVXRect16& needed, const Pen* pen, double radii);

    // The part of the line that can be seen, from 0 at its begin to 1 at its end; false for none.
    bool Cut(PVXExactPoint from, PVXExactPoint to, double& begin, double& end) const;
    // Whether a curve with these points has no such part for certain.
    bool Misses(const PVXExactPoint curve[4]) const;

private:
    // The region is what all strips have in common: upright ones, and ones along the axes of the pen, which may be
    // much longer than it is wide.
    struct Strip {
        PVXExactPoint normal;
        double from, to;

        double At(PVXExactPoint p) const { return p.x * normal.x + p.y * normal.y; }
    };

    Strip strips[4];
    int stripCount = 0;
};
