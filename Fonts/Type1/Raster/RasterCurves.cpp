/*
 * Turns a cubic curve into line segments by halving it until its parts are straight enough, and
 * hands their ends to RasterLineTo in curve order. A curve too large for 8.8 coordinates is first
 * halved in full precision; the finer halving then works relative to the least coordinates of its
 * control points.
 */
#include "Fonts/Type1/Raster/Type1Rasterizer.h"

namespace {

constexpr Fixed kLargestSpan = 127 * kFixedOne; // of a curve that is flattened in 8.8
constexpr int kTo8Dot8 = 8, kMostHalvings = 5;

// One coordinate of a cubic curve.
struct Cubic {
    int32_t p0, p1, p2, p3;

    int32_t Least() const { return std::min({p0, p1, p2, p3}); }
    int32_t Extent() const { return std::max({p0, p1, p2, p3}) - Least(); }

    Cubic In8Dot8(Fixed origin) const
    {
        return {(p0 - origin) >> kTo8Dot8, (p1 - origin) >> kTo8Dot8, (p2 - origin) >> kTo8Dot8,
                (p3 - origin) >> kTo8Dot8};
    }

    std::pair<Cubic, Cubic> Halves() const
    {
        const int32_t a = (p0 + p1) >> 1, b = (p1 + p2) >> 1, c = (p2 + p3) >> 1;
        const int32_t ab = (a + b) >> 1, bc = (b + c) >> 1, middle = (ab + bc) >> 1;
        return {{p0, a, ab, middle}, {middle, bc, c, p3}};
    }

    // On a straight, evenly paced curve p1 lies a third of the way and p2 two thirds: 0, 100, 200,
    // 300 gives 0 in both tests. A coordinate that turns back is not flat, however small the
    // swing.
    bool IsFlat(int32_t tolerance) const
    {
        const bool isMonotone = (p0 <= p1 && p1 <= p2 && p2 <= p3) || (p0 >= p1 && p1 >= p2 && p2 >= p3);
        return isMonotone && std::abs(p3 - p0 - 3 * (p1 - p0)) <= tolerance &&
               std::abs(2 * (p3 - p0) - 3 * (p2 - p0)) <= tolerance;
    }
};

class Flattener {
public:
    // IsFlat measures three times the distance, hence the factor of 3: a flatness of one pixel
    // gives 3 * 64 / 2 = 96, which allows an eighth of a pixel.
    Flattener(Type1Rasterizer& rasterizer, Fixed flatness)
        : rasterizer(rasterizer),
          tolerance(std::max(3 * (flatness >> 10) / 2, kFinestTolerance))
    {
    }

    void FlattenCurve(const Cubic& x, const Cubic& y)
    {
        if (x.Extent() >= kLargestSpan || y.Extent() >= kLargestSpan) {
            const auto xs = x.Halves(), ys = y.Halves();
            FlattenCurve(xs.first, ys.first);
            FlattenCurve(xs.second, ys.second);
            return;
        }
        corner = {x.Least(), y.Least()};
        AddInnerPoints(x.In8Dot8(corner.x), y.In8Dot8(corner.y), kMostHalvings);
        // The end is passed in full precision, so the rounding to 8.8 does not carry into the next
        // curve.
        rasterizer.RasterLineTo({x.p3, y.p3});
    }

private:
    static constexpr int32_t kFinestTolerance = 8;

    void AddInnerPoints(const Cubic& x, const Cubic& y, int halvingsLeft)
    {
        // Five halvings leave at most 31 inner points.
        if (halvingsLeft == 0 || (x.IsFlat(tolerance) && y.IsFlat(tolerance)))
            return;
        const auto xs = x.Halves(), ys = y.Halves();
        AddInnerPoints(xs.first, ys.first, halvingsLeft - 1);
        rasterizer.RasterLineTo({corner.x + (xs.first.p3 << kTo8Dot8), corner.y + (ys.first.p3 << kTo8Dot8)});
        AddInnerPoints(xs.second, ys.second, halvingsLeft - 1);
    }

    Type1Rasterizer& rasterizer;
    const int32_t tolerance; // 8.8
    PVXPoint corner = {};
};

} // namespace

void Type1Rasterizer::RasterCurveTo(PVXPoint from, PVXPoint first, PVXPoint second, PVXPoint to)
{
    const PVXPoint a = Limited(from), b = Limited(first), c = Limited(second), d = Limited(to);
    Flattener(*this, request.flatness).FlattenCurve({a.x, b.x, c.x, d.x}, {a.y, b.y, c.y, d.y});
}
