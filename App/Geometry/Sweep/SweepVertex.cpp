/*
 * Orders points left to right with a tolerance and finds what two segments share. SegmentIntersect
 * first puts both segments in order, then looks for a common end, and compares sides after that,
 * so the later steps can take the segments as running forward without an end in common. The out
 * vertices are written just when it answers true.
 */
#include "App/Geometry/Sweep/SweepVertex.h"

#include <utility>

namespace {

constexpr uint32_t kCrossingFlags = kVertexOfRegion | kVertexOfArt | kVertexCorner;

int Sign(double value)
{
    return (value > 0) - (value < 0);
}

// Whether the directions differ by no more than rounding: then nothing is left of where the lines cross.
bool AreParallel(const SweepVertex& a1, const SweepVertex& a2, const SweepVertex& b1, const SweepVertex& b2)
{
    // The bound grows with the products, so it works alike for short and long segments. A segment
    // without length makes both products 0 and counts as parallel.
    constexpr double kRounding = 1e-12;
    const double product1 = (a2.x - a1.x) * (b2.y - b1.y);
    const double product2 = (a2.y - a1.y) * (b2.x - b1.x);
    return std::fabs(product1 - product2) <= kRounding * (std::fabs(product1) + std::fabs(product2));
}

// Crosses the endless lines, so the caller must have ruled out parallel ones. For (0,0)-(2,2) and
// (0,2)-(2,0) the denominator is -8 and the result (1,1).
SweepVertex LineCrossing(const SweepVertex& a1, const SweepVertex& a2, const SweepVertex& b1, const SweepVertex& b2)
{
    const double ax = a1.x - a2.x;
    const double ay = a1.y - a2.y;
    const double bx = b1.x - b2.x;
    const double by = b1.y - b2.y;
    const double denominator = by * ax - ay * bx;
    const double x = ((a1.y - b1.y) * bx * ax - a1.x * ay * bx + b1.x * by * ax) / denominator;
    const double y = (by * (a1.x - b1.x) * ay - a1.y * by * ax + b1.y * ay * bx) / -denominator;
    return {x, y, kCrossingFlags};
}

// Ordered segments that have an end in common; from there they may lie on each other.
bool MeetInEnd(SweepVertex& a1, SweepVertex& a2, SweepVertex& b1, SweepVertex& b2, SweepVertex& out1, SweepVertex& out2)
{
    // From a common start both run forward, so on one line the nearer far end closes the common
    // stretch; OrderPair leaves it in a2. A common last end mirrors this, with the later start
    // left in b1.
    if (SamePlace(a1, b1)) {
        out1 = a1;
        if (SamePlace(a2, b2) || OrientDet(a2, b1, b2) == 0) {
            OrderPair(a2, b2);
            out2 = a2;
        } else {
            out2 = out1;
        }
        return true;
    }
    if (SamePlace(a1, b2)) {
        out1 = out2 = a1;
        return true;
    }
    if (SamePlace(a2, b1)) {
        out1 = out2 = a2;
        return true;
    }
    if (SamePlace(a2, b2)) {
        out2 = a2;
        if (OrientDet(a1, b1, b2) == 0) {
            OrderPair(a1, b1);
            out1 = b1;
        } else {
            out1 = out2;
        }
        return true;
    }
    return false;
}

} // namespace

bool PointAfter(const SweepVertex& a, const SweepVertex& b)
{
    if (a.x - kSweepEpsilon > b.x)
        return true;
    const bool sameX = !(b.x - a.x > kSweepEpsilon) && !(a.x - b.x > kSweepEpsilon);
    return sameX && a.y - kSweepEpsilon > b.y;
}

bool OrderPair(SweepVertex& a, SweepVertex& b)
{
    if (!PointAfter(a, b))
        return false;
    std::swap(a, b);
    return true;
}

bool SegmentIntersect(SweepVertex& a1, SweepVertex& a2, SweepVertex& b1, SweepVertex& b2, SweepVertex& out1,
                      SweepVertex& out2)
{
    OrderPair(a1, a2);
    OrderPair(b1, b2);
    if (MeetInEnd(a1, a2, b1, b2, out1, out2))
        return true;

    const double side1 = OrientDet(a1, a2, b1);
    const double side2 = OrientDet(a1, a2, b2);
    const bool onOneLine = side1 == 0 && side2 == 0;
    const bool cross = Sign(side1) != Sign(side2) && Orient(b1, b2, a1) != Orient(b1, b2, a2);
    if (onOneLine || (cross && AreParallel(a1, a2, b1, b2))) {
        // Leaves the later start in b1 and the earlier end in a2. On the x axis, 0 to 4 and 1 to 6
        // share 1 to 4; when b1 comes after a2 there is a gap.
        OrderPair(a1, b1);
        OrderPair(a2, b2);
        if (PointAfter(b1, a2))
            return false;
        out1 = b1;
        out2 = a2;
        return true;
    }
    if (!cross)
        return false;
    out1 = out2 = LineCrossing(a1, a2, b1, b2);
    return true;
}

bool SegmentIntersectCopies(SweepVertex a1, SweepVertex a2, SweepVertex b1, SweepVertex b2, SweepVertex& out1,
                            SweepVertex& out2)
{
    return SegmentIntersect(a1, a2, b1, b2, out1, out2);
}
