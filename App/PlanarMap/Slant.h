#pragma once

#include "App/PlanarMap/IntegerGeometry.h"

// What lies between two parallel lines.
struct Band {
    int64_t low;
    int64_t high;

    bool Overlaps(const Band& other) const { return low <= other.high && other.low <= high; }
    void Enclose(const Band& other) { *this = {std::min(low, other.low), std::max(high, other.high)}; }
};

// The direction of lines that run side by side, as in a hatching. It is neither upright nor level.
class Slant {
public:
    explicit Slant(const iplpnt& direction) : d(direction) {} // to the right

    // Grows to the left of the direction and stays the same along it.
    int64_t At(const iplpnt& p) const { return int64_t(d.x) * p.y - int64_t(d.y) * p.x; }
    // The heights between which a band passes over the unit from x to x + 1, and up to 2 more on each side.
    int64_t LowestOver(int32_t x, const Band& band) const
    {
        return (band.low + std::min(int64_t(d.y) * x, int64_t(d.y) * (x + 1))) / d.x - 1;
    }
    int64_t HighestOver(int32_t x, const Band& band) const
    {
        return (band.high + std::max(int64_t(d.y) * x, int64_t(d.y) * (x + 1))) / d.x + 1;
    }

private:
    iplpnt d;
};
