#pragma once

#include "App/Geometry/Fixed.h"

#include <span>

struct Extreme {
    Fixed value; // the smallest cross product of the direction and a sample
    int index;   // of that sample
};

// Seeks the sample farthest to the right of a unit direction, with y up. The run must bend one way.
Extreme ExtremeAlongDirection(const FixedVector& direction, std::span<const FixedVector> samples);

// What the value would be if the run were a smooth curve through the samples: for up to 15 of them, where
// that can be told.
Fixed RefineExtreme(const FixedVector& direction, std::span<const FixedVector> samples, const Extreme& extreme);
