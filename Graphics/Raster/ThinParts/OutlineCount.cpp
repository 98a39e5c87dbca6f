#include "Graphics/Raster/ThinParts/OutlineCount.h"

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/LineStepper.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <span>

namespace {

// How often a coordinate passes a middle on its way along a curve.
int32_t MiddlesAlong(Fixed p0, Fixed p1, Fixed p2, Fixed p3)
{
    double turns[2];
    const int count = FindTurns(p0, p1, p2, p3, turns);
    int32_t middles = 0, from = FirstCentreFrom(p0);
    for (int i = 0; i < count; ++i) {
        const int32_t to = FirstCentreFrom(FixedFromUnits(turns[i]));
        middles += std::abs(to - from);
        from = to;
    }
    return middles + std::abs(FirstCentreFrom(p3) - from);
}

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

// How many pixels are in one of the two rows and not in the other: each border switches between "alike" and
// "different".
int32_t CountChanges(const int16_t* a, const int16_t* b)
{
    const int16_t *const endA = NextRunRow(a), *const endB = NextRunRow(b);
    int32_t changes = 0, from = 0;
    ++a;
    ++b;
    for (bool differ = false; a < endA || b < endB; differ = !differ) {
        const int32_t border = b == endB || (a < endA && *a < *b) ? *a++ : *b++;
        changes += differ ? border - from : 0;
        from = border;
    }
    return changes;
}

int32_t CountPixels(const int16_t* row)
{
    int32_t pixels = 0;
    for (const int16_t* pair = row + 1; pair < NextRunRow(row); pair += 2)
        pixels += pair[1] - pair[0];
    return pixels;
}

} // namespace

void OutlineCount::Add(const PVXSegment* segments, int32_t count)
{
    for (int32_t i = 0; i < count; ++i) {
        const PVXPoint point = segments[i].Point();
        switch (segments[i].kind) {
        case kMoveTo:
            Close();
            Begin(point);
            break;
        case kCurveTo:
            if (i + 2 >= count)
                return;
            AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
            i += 2;
            break;
        case kClosePath:
            Close();
            break;
        default:
            AddLine(point);
            break;
        }
    }
}

void OutlineCount::Begin(PVXPoint point)
{
    start = current = point;
    startPlace = currentPlace = PlaceOf(point);
}

void OutlineCount::Close()
{
    AddLine(start);
    mayHaveDots = mayHaveDots || (hasLength && staysNear);
    hasLength = false;
    staysNear = true;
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

inline bool OutlineCount::IsNearStart(Place place) const
{
    return std::abs(place.x - startPlace.x) <= 1 && std::abs(place.y - startPlace.y) <= 1;
}

bool OutlineCount::AreOnOneSide(const Place* places, int count) const
{
    const std::span all(places, size_t(count));
    return std::ranges::all_of(all, [this](Place p) { return p.x <= window.x0; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.x >= window.x1; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.y <= window.y0; }) ||
           std::ranges::all_of(all, [this](Place p) { return p.y >= window.y1; });
}

inline void OutlineCount::AddLine(PVXPoint to)
{
    const Place place = PlaceOf(to);
    if (IsInside(currentPlace) && IsInside(place)) {
        crossings.inColumns += std::abs(place.x - currentPlace.x);
        crossings.inRows += std::abs(place.y - currentPlace.y);
    } else {
        AddClipped(current, to);
    }
    hasLength = hasLength || !(to == current);
    staysNear = staysNear && IsNearStart(place);
    current = to;
    currentPlace = place;
}

void OutlineCount::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    const Place places[4] = {currentPlace, PlaceOf(p1), PlaceOf(p2), PlaceOf(p3)};
    if (std::ranges::all_of(places, [this](Place place) { return IsInside(place); })) {
        crossings.inColumns += MiddlesAlong(current.x, p1.x, p2.x, p3.x);
        crossings.inRows += MiddlesAlong(current.y, p1.y, p2.y, p3.y);
    } else if (!AreOnOneSide(places, 4)) {
        PVXExactPoint curve[4];
        std::ranges::transform(std::array{current, p1, p2, p3}, curve, [](PVXPoint p) {
            return PVXExactPoint{double(p.x), double(p.y)};
        });
        PVXPoint from = current;
        FlattenCurve(curve, CurveSteps(curve, kFillFlatness), [&](const PVXExactPoint& p) {
            const PVXPoint to = {FixedFromUnits(p.x), FixedFromUnits(p.y)};
            AddClipped(from, to);
            from = to;
        });
    }
    hasLength = true;
    staysNear = staysNear && std::ranges::all_of(places, [this](Place place) { return IsNearStart(place); });
    current = p3;
    currentPlace = places[3];
}

void OutlineCount::AddClipped(PVXPoint from, PVXPoint to)
{
    const Place places[2] = {PlaceOf(from), PlaceOf(to)};
    if (AreOnOneSide(places, 2))
        return;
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
    const Place begin = placeAt(first), end = placeAt(last);
    crossings.inColumns += std::abs(end.x - begin.x);
    crossings.inRows += std::abs(end.y - begin.y);
}

SideCounts OutlineCount::SidesOf(const PVXRunArray& pixels) const
{
    const PVXRect16& bounds = pixels.bounds;
    const int32_t rows = bounds.Height();
    const bool atTop = bounds.y0 == window.y0, atBottom = bounds.y1 == window.y1;
    const bool atLeft = bounds.x0 == window.x0, atRight = bounds.x1 == window.x1;
    if (pixels.IsRectangle())
        return {rows * (2 - atLeft - atRight), bounds.Width() * (2 - atTop - atBottom)};
    const int16_t *const first = pixels.SpanRows(), *last = first;
    const int64_t borders = (pixels.size - int64_t(sizeof(PVXRunArray))) / int64_t(sizeof(int16_t)) - rows;
    int64_t changes = 0;
    for (int32_t i = 1; i < rows; ++i) {
        const int16_t* const next = NextRunRow(last);
        changes += CountChanges(last, next);
        last = next;
    }
    return {borders - (atLeft || atRight ? CountOnBorder(pixels) : 0),
            changes + (atTop ? 0 : CountPixels(first)) + (atBottom ? 0 : CountPixels(last))};
}

// The sides on the left and the right border of the window.
int64_t OutlineCount::CountOnBorder(const PVXRunArray& pixels) const
{
    int64_t sides = 0;
    const int16_t* row = pixels.SpanRows();
    for (int32_t i = pixels.bounds.Height(); i > 0; --i) {
        const int16_t* const next = NextRunRow(row);
        sides += row[0] > 0 ? (row[1] == window.x0) + (next[-1] == window.x1) : 0;
        row = next;
    }
    return sides;
}
