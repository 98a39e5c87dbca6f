/*
 * Turns the needed rectangle into strips and tests lines and curves against them. The constructor
 * widens each strip by a pixel and by the pen's reach across it, so callers pass bare centre
 * lines. With no strips Cut keeps the whole line and Misses is false.
 */
#include "Graphics/Raster/Strokes/PenSight.h"

#include <algorithm>
#include <cmath>

PenSight::PenSight(const PVXRect16& needed, const Pen* pen, double radii)
{
    const auto add = [&](PVXExactPoint normal) {
        const double x0 = needed.x0 * normal.x, x1 = needed.x1 * normal.x;
        const double y0 = needed.y0 * normal.y, y1 = needed.y1 * normal.y;
        const double reach = kFixedOne + (pen ? pen->ReachAlong(normal) * radii : 0);
        strips[stripCount++] = {normal, (std::min(x0, x1) + std::min(y0, y1)) * kFixedOne - reach,
                                (std::max(x0, x1) + std::max(y0, y1)) * kFixedOne + reach};
    };
    add({1, 0});
    add({0, 1});
    if (pen) {
        const PVXExactPoint axis = pen->LongAxis();
        add(axis);
        add({-axis.y, axis.x});
    }
}

bool PenSight::Cut(PVXExactPoint from, PVXExactPoint to, double& begin, double& end) const
{
    begin = 0;
    end = 1;
    for (const Strip* strip = strips; strip < strips + stripCount; ++strip) {
        const double first = strip->At(from), way = strip->At(to) - first;
        if (way == 0) {
            if (first < strip->from || first > strip->to)
                return false;
            continue;
        }
        // A line that runs against the normal meets the far side first, hence the min and max.
        // From 0 to 10 through a strip of 2 to 7 it keeps 0.2 to 0.7.
        const double enters = (strip->from - first) / way, leaves = (strip->to - first) / way;
        begin = std::max(begin, std::min(enters, leaves));
        end = std::min(end, std::max(enters, leaves));
    }
    return begin < end;
}

bool PenSight::Misses(const PVXExactPoint curve[4]) const
{
    // A curve stays within the hull of its points, so four beyond one side of the same strip are
    // proof. Points beyond different sides are not.
    return std::any_of(strips, strips + stripCount, [curve](const Strip& strip) {
        const auto all = [&](auto&& isBeyond) { return std::all_of(curve, curve + 4, isBeyond); };
        return all([&](PVXExactPoint p) { return strip.At(p) < strip.from; }) ||
               all([&](PVXExactPoint p) { return strip.At(p) > strip.to; });
    });
}
