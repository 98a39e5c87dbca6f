#pragma once

#include "App/Geometry/Point2D.h"

#include <cmath>
#include <cstdint>

enum SweepVertexFlag : uint32_t {
    kVertexOfRegion = 0x1, // the outline it lies on; a crossing of the two lies on both
    kVertexOfArt = 0x2,
    kVertexCorner = 0x4, // the outline keeps a corner here
};

// A vertex of the plane sweeps.
class SweepVertex {
public:
    SweepVertex() = default;
    SweepVertex(double x, double y, uint32_t flags = 0) : x(x), y(y), flags(flags) {}

    Point2D ToPoint2D() const { return {static_cast<float>(x), static_cast<float>(y)}; }

    double x = 0;
    double y = 0;
    uint32_t flags = 0;
};

// Coordinates this close are equal to the sweeps.
constexpr double kSweepEpsilon = 1e-9f;

// Positive when p lies below the line from a to b, taken left to right with y up.
inline double OrientDet(const SweepVertex& p, const SweepVertex& a, const SweepVertex& b)
{
    return (a.y - b.y) * (a.x - p.x) - (a.y - p.y) * (a.x - b.x);
}
inline int Orient(const SweepVertex& p, const SweepVertex& a, const SweepVertex& b) // its sign, exact
{
    const double det = OrientDet(p, a, b);
    return (det > 0) - (det < 0);
}
// The cross product of b - a and d - c.
inline double CrossDet(const SweepVertex& a, const SweepVertex& b, const SweepVertex& c, const SweepVertex& d)
{
    return (b.x - a.x) * (d.y - c.y) - (b.y - a.y) * (d.x - c.x);
}

inline bool SamePlace(const SweepVertex& a, const SweepVertex& b)
{
    return std::fabs(a.x - b.x) <= kSweepEpsilon && std::fabs(a.y - b.y) <= kSweepEpsilon;
}
// Whether a comes after b: first by x, then by y.
bool PointAfter(const SweepVertex& a, const SweepVertex& b);
// Of two vertices that are not in the same place, exactly one is before the other.
inline bool PointBefore(const SweepVertex& a, const SweepVertex& b)
{
    const double dx = b.x - a.x;
    return dx > kSweepEpsilon || (dx >= -kSweepEpsilon && b.y - a.y > kSweepEpsilon);
}
// Exchanges the contents when a comes after b, and tells so.
bool OrderPair(SweepVertex& a, SweepVertex& b);

// Where segment a1-a2 meets segment b1-b2: one point twice, or the two ends of a common stretch.
// Reorders the contents of the four vertices.
bool SegmentIntersect(SweepVertex& a1, SweepVertex& a2, SweepVertex& b1, SweepVertex& b2, SweepVertex& out1,
                      SweepVertex& out2);
// The same, leaving them alone.
bool SegmentIntersectCopies(SweepVertex a1, SweepVertex a2, SweepVertex b1, SweepVertex b2, SweepVertex& out1,
                            SweepVertex& out2);
