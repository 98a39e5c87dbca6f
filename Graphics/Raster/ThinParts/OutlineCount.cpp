#include "Graphics/Raster/ThinParts/OutlineCount.h"

#include "Graphics/Raster/Flatten.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace {

// The part of the way from a to b, from its share `first` up to `last`, on which the coordinate is between the limits.
void Clip(double a, double b, double lowest, double highest, double& first, double& last)
{
    if (a == b) {
        if (a < lowest || a > highest)
            last = -1;
        return;
    }
    const auto [enters, leaves] = std::minmax({(lowest - a) / (b - a), (highest - a) / (b - a)});
    first = std::max(first, enters);
    last = std::min(last, leaves);
}

} // namespace

void OutlineCount::Add(std::span<const PVXSegment> segments)
{
    for (size_t i = 0; i < segments.size(); ++i) {
        const PVXPoint point = segments[i].Point();
        switch (segments[i].kind) {
        case kMoveTo:
            Close();
            start = current = point;
            break;
        case kCurveTo:
            if (i + 2 >= segments.size())
                return;
            AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
            i += 2;
            break;
        default:
            AddLine(point);
            break;
        }
    }
}

inline OutlineCount::Place OutlineCount::PlaceOf(PVXPoint point)
{
    return {FirstCentreFrom(point.x), FirstCentreFrom(point.y)};
}

// Between the middles of the first pixels and those of the last.
inline bool OutlineCount::IsInside(Place place) const
{
    return place.x > window.x0 && place.x < window.x1 && place.y > window.y0 && place.y < window.y1;
}

bool OutlineCount::AreOnOneSide(const Place* places, int count) const
{
    const std::span all(places, size_t(count));
    return std::ranges::all_of(all, [this](Place p) { return p.x <= window.x0; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.x >= window.x1; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.y <= window.y0; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.y >= window.y1; });
}

void OutlineCount::AddLine(PVXPoint to)
{
    AddClipped(current, to);
    current = to;
}

void OutlineCount::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    const std::array points = {current, p1, p2, p3};
    Place places[4];
    std::ranges::transform(points, places, PlaceOf);
    if (std::ranges::all_of(places, [this](Place place) { return IsInside(place); })) {
        crossings.inColumns += MiddlesAlong(current.x, p1.x, p2.x, p3.x);
        crossings.inRows += MiddlesAlong(current.y, p1.y, p2.y, p3.y);
    } else if (!AreOnOneSide(places, 4)) {
        PVXExactPoint curve[4];
        std::ranges::transform(points, curve, [](PVXPoint p) { return PVXExactPoint{double(p.x), double(p.y)}; });
        PVXPoint from = current;
        FlattenCurve(curve, CurveSteps(curve, kFillFlatness), [&](const PVXExactPoint& p) {
            const PVXPoint to = {FixedFromUnits(p.x), FixedFromUnits(p.y)};
            AddClipped(from, to);
            from = to;
        });
    }
    current = p3;
}

void OutlineCount::AddClipped(PVXPoint from, PVXPoint to)
{
    Place places[2] = {PlaceOf(from), PlaceOf(to)};
    if (AreOnOneSide(places, 2))
        return;
    if (!IsInside(places[0]) || !IsInside(places[1])) {
        const auto middle = [](int32_t pixel) { return double(pixel) * kFixedOne + kFixedHalf; };
        const double width = double(to.x) - from.x, height = double(to.y) - from.y;
        double first = 0, last = 1;
        Clip(from.x, to.x, middle(window.x0), middle(window.x1 - 1) + 1, first, last);
        Clip(from.y, to.y, middle(window.y0), middle(window.y1 - 1) + 1, first, last);
        if (first >= last)
            return;
        const auto placeAt = [&](double share) {
            return PlaceOf({FixedFromUnits(from.x + share * width), FixedFromUnits(from.y + share * height)});
        };
        places[0] = placeAt(first);
        places[1] = placeAt(last);
    }
    crossings.inColumns += std::abs(places[1].x - places[0].x);
    crossings.inRows += std::abs(places[1].y - places[0].y);
}
