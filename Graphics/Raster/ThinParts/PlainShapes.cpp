#include "Graphics/Raster/ThinParts/PlainShapes.h"

#include "Graphics/Raster/Flatten.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kPixel = kFixedOne;

struct Corner {
    double x, y;
    double width; // that the shape must have a pixel away from here, if it ends here
};

constexpr double kStraight = 1;
constexpr double kRound = 2; // curves narrow faster than their chords

class Polygon {
public:
    bool Add(PVXPoint point, double width) { return Add({double(point.x), double(point.y), width}); }
    bool Add(const Corner& corner)
    {
        corners[count] = corner;
        const bool isNew = count == 0 || corner.x != corners[count - 1].x || corner.y != corners[count - 1].y;
        count += isNew;
        return count < kMostCorners;
    }
    // Makes it go round: the first two corners follow the last.
    bool Close()
    {
        if (count > 1 && corners[count - 1].x == corners[0].x && corners[count - 1].y == corners[0].y)
            --count;
        corners[count] = corners[0];
        corners[count + 1] = corners[1];
        return count > 2;
    }
    std::span<const Corner> Corners() const { return {corners, size_t(count) + 2}; }

private:
    static constexpr int kMostCorners = 40;

    Corner corners[kMostCorners + 2];
    int count = 0;
};

// Whether the corners make a convex shape that is wide but for its very tips: where it ends upwards, downwards or to a
// side, it widens fast enough, or has a long edge there. Which corners are at an end can't be foretold, so nothing
// branches.
bool AreWideAndConvex(std::span<const Corner> corners)
{
    constexpr double kLeast = 4 * kPixel; // each way
    bool turnsLeft = false, turnsRight = false, isThin = false;
    int waysBack = 0; // up or down
    double around = 0, upAndDown = 0;
    double x1 = corners[1].x - corners[0].x, y1 = corners[1].y - corners[0].y;
    for (size_t i = 2; i < corners.size(); ++i) {
        const Corner& corner = corners[i - 1];
        const double x2 = corners[i].x - corner.x, y2 = corners[i].y - corner.y;
        const double turn = x1 * y2 - y1 * x2, length = (corner.width + 1) * kPixel;
        turnsLeft |= turn < 0;
        turnsRight |= turn > 0;
        waysBack += (y1 < 0) != (y2 < 0);
        const double goesOn = std::min(x1 * x2, y1 * y2); // below 0 at an end
        isThin |= std::fabs(turn) < -corner.width * goesOn;
        isThin |= (std::fabs(x2) < kPixel) & (std::fabs(y2) < length);
        isThin |= (std::fabs(y2) < kPixel) & (std::fabs(x2) < length);
        around += std::fabs(x2);
        upAndDown += std::fabs(y2);
        x1 = x2;
        y1 = y2;
    }
    return !(isThin | (turnsLeft & turnsRight)) & (waysBack <= 2) & (std::min(around, upAndDown) >= 2 * kLeast);
}

// Whether the curve goes straight on upwards or downwards, and to a side, and bends but one way.
bool IsPlainArc(PVXPoint p0, PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    const double x = double(p3.x) - p0.x, y = double(p3.y) - p0.y;
    const double side1 = x * (double(p1.y) - p0.y) - y * (double(p1.x) - p0.x);
    const double side2 = x * (double(p2.y) - p0.y) - y * (double(p2.x) - p0.x);
    return GoesOneWay(p0.x, p1.x, p2.x, p3.x) & GoesOneWay(p0.y, p1.y, p2.y, p3.y) & (side1 * side2 >= 0);
}

} // namespace

bool IsPlainlyWide(std::span<const PVXSegment> path)
{
    Polygon inside; // the shape: it has the middles of the curves as corners, too
    for (size_t i = 0; i < path.size(); ++i) {
        const PVXPoint point = path[i].Point();
        if ((path[i].kind == kMoveTo && i > 0) || (path[i].kind == kClosePath && i + 1 < path.size()))
            return false; // more than one subpath
        if (path[i].kind != kCurveTo || i == 0 || i + 2 >= path.size()) {
            if (!inside.Add(point, kStraight))
                return false;
            continue;
        }
        const PVXPoint from = path[i - 1].Point(), other = path[i + 1].Point(), to = path[i + 2].Point();
        const auto middle = [](Fixed p0, Fixed p1, Fixed p2, Fixed p3) {
            return (double(p0) + p3 + 3 * (double(p1) + p2)) / 8;
        };
        if (!IsPlainArc(from, point, other, to) ||
            !inside.Add({middle(from.x, point.x, other.x, to.x), middle(from.y, point.y, other.y, to.y), kRound}) ||
            !inside.Add(to, kRound))
            return false;
        i += 2;
    }
    return inside.Close() && AreWideAndConvex(inside.Corners());
}
