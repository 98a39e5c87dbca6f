/*
 * Counts how often an outline passes between the middles of neighbouring pixels that are both in
 * the window. Add walks the segments and keeps the current point and the start of the subpath from
 * call to call, so pieces must come in order, with Close at the end. Curves wholly inside are
 * counted directly; others that may reach the window become chords for AddLine, which clips them
 * first.
 */
#include "Graphics/Raster/ThinParts/OutlineCount.h"

#include "Graphics/Raster/Flatten.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

// The part of the way from a to b, from its share `first` up to `last`, on which the coordinate is between the limits.
void Clip(double a, double b, double lowest, double highest, double& first, double& last)
{
    // Without movement there is nothing to divide by: the limits hold everywhere or nowhere, and
    // -1 leaves an empty range.
    if (a == b) {
        if (a < lowest || a > highest)
            last = -1;
        return;
    }
    // Puts the shares in order for either direction: from 10 to 0 with limits 2 and 6 they are 0.8
    // and 0.4, so the way enters at 0.4.
    const auto [enters, leaves] = std::minmax({(lowest - a) / (b - a), (highest - a) / (b - a)});
    first = std::max(first, enters);
    last = std::min(last, leaves);
}

} // namespace

OutlineCount::OutlineCount(const PVXRect16& window)
{
    const auto middle = [](int32_t pixel) { return Fixed(CentreOfRow(pixel)); };
    middles = {middle(window.x0), middle(window.y0), middle(window.x1 - 1), middle(window.y1 - 1)};
}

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
            // A curve takes three segments, which must come in the same call.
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

bool OutlineCount::AreOnOneSide(std::initializer_list<PVXPoint> points) const
{
    return std::ranges::all_of(points, [this](PVXPoint p) { return p.x <= middles.x0; }) ||
           std::ranges::all_of(points, [this](PVXPoint p) { return p.x > middles.x1; }) ||
           std::ranges::all_of(points, [this](PVXPoint p) { return p.y <= middles.y0; }) ||
           std::ranges::all_of(points, [this](PVXPoint p) { return p.y > middles.y1; });
}

void OutlineCount::AddLine(PVXPoint to)
{
    const PVXPoint from = std::exchange(current, to);
    if (AreOnOneSide({from, to}))
        return;
    double first = 0, last = 1;
    // A coordinate on a middle hasn't passed it yet, as in IsInside; one unit more lets the last
    // middles count.
    Clip(from.x, to.x, middles.x0, middles.x1 + 1.0, first, last);
    Clip(from.y, to.y, middles.y0, middles.y1 + 1.0, first, last);
    if (first >= last)
        return;
    const auto middlesBetween = [first, last](Fixed a, Fixed b) {
        const double way = double(b) - a;
        return std::abs(FirstCentreFrom(FixedFromUnits(a + last * way)) -
                        FirstCentreFrom(FixedFromUnits(a + first * way)));
    };
    // Where x passes a middle, the line goes between two pixels of one column.
    crossings.inColumns += middlesBetween(from.x, to.x);
    crossings.inRows += middlesBetween(from.y, to.y);
}

void OutlineCount::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    // A curve stays within the hull of its four points, so this one needs no clipping.
    if (IsInside(current) && IsInside(p1) && IsInside(p2) && IsInside(p3)) {
        crossings.inColumns += MiddlesAlong(current.x, p1.x, p2.x, p3.x);
        crossings.inRows += MiddlesAlong(current.y, p1.y, p2.y, p3.y);
    } else if (!AreOnOneSide({current, p1, p2, p3})) {
        const auto exactly = [](PVXPoint p) { return PVXExactPoint{double(p.x), double(p.y)}; };
        const PVXExactPoint curve[4] = {exactly(current), exactly(p1), exactly(p2), exactly(p3)};
        FlattenCurve(curve, CurveSteps(curve, kFillFlatness), [this](const PVXExactPoint& p) {
            AddLine({FixedFromUnits(p.x), FixedFromUnits(p.y)});
        });
    }
    current = p3;
}
