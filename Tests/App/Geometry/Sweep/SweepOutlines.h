#pragma once

#include "App/Geometry/Sweep/PathSet.h"

#include <random>

// The random outlines of a test case repeat themselves from its number.
class Draw {
public:
    explicit Draw(unsigned seed) : engine(seed) {}

    double Between(double low, double high) { return low + (high - low) * (engine() / 4294967296.0); }
    int Below(int limit) { return static_cast<int>(engine() % static_cast<unsigned>(limit)); }

private:
    std::mt19937 engine;
};

// All lie within (0, 0) and (100, 100).
SweepContour* Tangle(Draw& draw, int count, uint32_t mark); // any vertices, so that the outline may cross itself
SweepContour* GridTangle(Draw& draw, int count,
                         uint32_t mark); // the same on a coarse grid, so that much falls together
SweepContour* Star(Draw& draw, double x, double y, double radius, int count, uint32_t mark); // in either direction
SweepContour* GridRectangle(Draw& draw, uint32_t mark); // sides at multiples of 10, so that they often meet
SweepContour* Closed(SweepContour* contour);            // the same with its first vertex repeated at the end
