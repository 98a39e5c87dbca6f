#include "App/PlanarMap/Engine/Fan.h"

#include <utility>

namespace {

constexpr int32_t kQuarterBits = 30; // of a measure around a point, below the number of the quarter
constexpr Band kAllAround = {0, int64_t(4) << kQuarterBits};

} // namespace

// Grows with the angle from the positive x axis, though not evenly.
int64_t Fan::Turn(const iplpnt& p) const
{
    int64_t x = p.x - at.x, y = p.y - at.y;
    int64_t quarter = 0;
    for (; x <= 0 || y < 0; ++quarter)
        x = std::exchange(y, -x);
    return (quarter << kQuarterBits) + (y << kQuarterBits) / (x + y);
}

Band Fan::OfLine(const iplpnt& p, const iplpnt& q) const
{
    if (!star) {
        const int64_t a = Across(p), b = Across(q);
        return {std::min(a, b), std::max(a, b)};
    }
    if (StartsAt(p) || StartsAt(q)) {
        const int64_t turn = Turn(StartsAt(p) ? q : p);
        return {turn, turn};
    }
    // Less than half a turn, unless the line goes through the point.
    int64_t from = Turn(p), to = Turn(q);
    const int64_t side = iplpntcrs(&at, &p, &at, &q);
    if (side < 0)
        std::swap(from, to);
    const bool passesAxis = from > to;
    return passesAxis || (side == 0 && from != to) ? kAllAround : Band{from, to};
}

Band Fan::OfBox(const iplbox& box) const
{
    if (star)
        return kAllAround;
    Band band = OfLine(box.p0, box.p1);
    band.Enclose(OfLine({box.p0.x, box.p1.y}, {box.p1.x, box.p0.y}));
    return band;
}

int64_t Fan::LowestOver(int32_t x, const Band& band) const
{
    return star ? -IPLPNTMAXCD : (band.low + std::min(int64_t(at.y) * x, int64_t(at.y) * (x + 1))) / at.x - 1;
}

int64_t Fan::HighestOver(int32_t x, const Band& band) const
{
    return star ? IPLPNTMAXCD : (band.high + std::max(int64_t(at.y) * x, int64_t(at.y) * (x + 1))) / at.x + 1;
}
