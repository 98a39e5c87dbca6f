#pragma once

#include "App/PlanarMap/Exact/IntegerGeometry.h"

// From the smallest to the largest measure that a fan gives the points of something.
struct Band {
    int64_t low;
    int64_t high;

    bool Overlaps(const Band& other) const { return low <= other.high && other.low <= high; }
    void Enclose(const Band& other) { *this = {std::min(low, other.low), std::max(high, other.high)}; }
};

// Measures points so that lines which run side by side, as in a hatching, or out of one point, as in a star,
// have narrow bands. Lines whose bands don't overlap have no common point, except that both may end at the
// point of the star.
class Fan {
public:
    static Fan Along(const iplpnt& direction) { return {direction, false}; } // to the right, neither up nor level
    static Fan OutOf(const iplpnt& point) { return {point, true}; }

    bool IsStar() const { return star; }
    bool StartsAt(const iplpnt& p) const { return star && iplpnteq(&p, &at); }

    Band OfLine(const iplpnt& p, const iplpnt& q) const;
    Band OfBox(const iplbox& box) const;

    // The heights between which a band passes over the unit from x to x + 1, and up to 2 more on each side.
    int64_t LowestOver(int32_t x, const Band& band) const;
    int64_t HighestOver(int32_t x, const Band& band) const;

private:
    Fan(const iplpnt& at, bool star) : at(at), star(star) {}

    int64_t Across(const iplpnt& p) const { return int64_t(at.x) * p.y - int64_t(at.y) * p.x; }
    int64_t Turn(const iplpnt& p) const;

    iplpnt at; // the direction or the point
    bool star;
};
