#include "Graphics/Raster/Strokes/ThinCurves.h"

#include "Graphics/Raster/Flatten.h"

#include <cstdlib>

namespace {

constexpr double kThinFlatness = 1.0 / 16;

// The pixel that a coordinate inside the device range lies in.
int32_t PixelAt(double value)
{
    constexpr int32_t kAboveZero = 1 << 17; // where cutting off rounds down
    return int32_t(value + kAboveZero) - kAboveZero;
}

Pixel PixelOf(const PVXExactPoint& point)
{
    return {PixelAt(point.x), PixelAt(point.y)};
}

int32_t FirstMiddleFrom(double value)
{
    return -PixelAt(0.5 - value);
}

// The rows, or columns, whose middle a straight way from one coordinate to another crosses.
class Middles {
public:
    Middles(double from, double to)
    {
        const int32_t first = FirstMiddleFrom(from), end = FirstMiddleFrom(to);
        if (first == end)
            return;
        step = first < end ? 1 : -1;
        next = first < end ? first : first - 1;
        count = (end - first) * step;
        const double share = 1 / (to - from);
        place = (next + 0.5 - from) * share;
        toNext = step * share;
    }

    int32_t Count() const { return count; }
    int32_t Step() const { return step; }
    int32_t Next() const { return next; }
    // The share of the way up to there; behind its end when there is none.
    double Place() const { return place; }
    void Pass()
    {
        next += step;
        place = --count > 0 ? place + toNext : kNever;
    }

private:
    static constexpr double kNever = 2;

    int32_t next = 0, step = 0, count = 0;
    double place = kNever, toNext = 0;
};

int32_t Distance(Pixel a, Pixel b)
{
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

bool MeetAtCorner(Pixel a, Pixel b)
{
    return std::abs(a.x - b.x) == 1 && std::abs(a.y - b.y) == 1;
}

// Whether the way from c to d is that from a to b, back.
bool TurnsBack(Pixel a, Pixel b, Pixel c, Pixel d)
{
    return b.x - a.x == c.x - d.x && b.y - a.y == c.y - d.y;
}

// The rows, or columns, that a curve may have pixels in. Those that it reaches into by next to nothing would show a
// dot.
PixelRange RangeOf(double p0, double p1, double p2, double p3)
{
    constexpr double kNextToNothing = 1.0 / 16;
    double turns[2];
    auto [lowest, highest] = std::minmax({p0, p3});
    for (int i = FindTurns(p0, p1, p2, p3, turns); --i >= 0;) {
        lowest = std::min(lowest, turns[i]);
        highest = std::max(highest, turns[i]);
    }
    const double inset = std::min(kNextToNothing, (highest - lowest) / 2); // a flat curve lies where its middle does
    const int32_t first = PixelAt(lowest + inset);
    return {first, std::max(first, PixelAt(highest - inset))};
}

} // namespace

bool ThinCurves::Add(const PVXExactPoint curve[4])
{
    columns = RangeOf(curve[0].x, curve[1].x, curve[2].x, curve[3].x);
    rows = RangeOf(curve[0].y, curve[1].y, curve[2].y, curve[3].y);
    course = kMixed;
    if (spans.AreFarOutside({columns.first, rows.first}, {columns.last, rows.last}))
        return Skip(curve[3]);
    const int32_t steps = CurveSteps(curve, kThinFlatness);
    clearly = std::max(0.5, 1 - 4.0 / steps);
    PVXExactPoint from = curve[0];
    bool added = true;
    FlattenCurve(curve, steps, [&](PVXExactPoint to) {
        added = added && AddPiece(from, to);
        from = to;
    });
    return added;
}

bool ThinCurves::AddPiece(const PVXExactPoint& from, const PVXExactPoint& to)
{
    constexpr double kLong = 3; // has two middles at least
    const double width = std::fabs(to.x - from.x), height = std::fabs(to.y - from.y);
    const Course heading = width > height ? (to.x > from.x ? kRight : kLeft) : (to.y > from.y ? kDown : kUp);
    const double longer = std::max(width, height), shorter = std::min(width, height);
    if (shorter < clearly * longer && (heading == course || longer > kLong))
        return heading == kRight || heading == kLeft ? AddWay(from, to, heading)
                                                     : AddWay({from.y, from.x}, {to.y, to.x}, heading);
    return AddMixed(from, to);
}

// Where the curve turns from flat to steep it has pixels for both, in their order.
bool ThinCurves::AddMixed(const PVXExactPoint& from, const PVXExactPoint& to)
{
    const auto nearest = [](double value, const PixelRange& range) {
        return std::clamp(PixelAt(value), range.first, range.last);
    };
    course = kMixed;
    Middles column(from.x, to.x), row(from.y, to.y);
    if (column.Count() + row.Count() > 0 && spans.AreFarOutside(PixelOf(from), PixelOf(to)))
        return Skip(to);
    while (column.Count() + row.Count() > 0) {
        PVXExactPoint place;
        Pixel pixel;
        if (column.Place() <= row.Place()) {
            place = {column.Next() + 0.5, from.y + column.Place() * (to.y - from.y)};
            pixel = {column.Next(), nearest(place.y, rows)};
            column.Pass();
        } else {
            place = {from.x + row.Place() * (to.x - from.x), row.Next() + 0.5};
            pixel = {nearest(place.x, columns), row.Next()};
            row.Pass();
        }
        if (!AddChecked(pixel, place))
            return false;
    }
    return true;
}

// Elsewhere one for each column, or each row, is enough. A steep piece comes with x and y exchanged.
bool ThinCurves::AddWay(const PVXExactPoint& from, const PVXExactPoint& to, Course heading)
{
    const Middles middles(from.x, to.x);
    if (middles.Count() == 0)
        return true;
    const bool isFlat = heading == kRight || heading == kLeft;
    const double slope = (to.y - from.y) / (to.x - from.x);
    const auto middleOf = [&](int32_t i) {
        const double along = middles.Next() + i * middles.Step() + 0.5;
        return PVXExactPoint{along, from.y + slope * (along - from.x)};
    };
    const PixelWay way = {.isFlat = isFlat,
                          .first = middles.Next(),
                          .step = middles.Step(),
                          .count = middles.Count(),
                          .across = PixelWay::Exactly(middleOf(0).y),
                          .slope = PixelWay::Exactly(slope * middles.Step()),
                          .range = isFlat ? rows : columns};
    const int32_t checked = heading == course ? 0 : 2;
    course = heading;
    const auto placeOf = [&](int32_t i) {
        const auto [along, across] = middleOf(i);
        return isFlat ? PVXExactPoint{along, across} : PVXExactPoint{across, along};
    };
    for (int32_t i = 0; i < checked; ++i) {
        if (!AddChecked(way.At(i), placeOf(i)))
            return false;
    }
    if (way.count == checked)
        return true;
    beforeLast = way.count - checked > 1 ? way.At(way.count - 2) : last;
    last = way.At(way.count - 1);
    lastPlace = placeOf(way.count - 1);
    return spans.AddWay(way.From(checked));
}

// Goes on from a place that is reached outside of the bounds.
bool ThinCurves::Skip(const PVXExactPoint& to)
{
    beforeLast = last = PixelOf(to);
    if (pixelCount == 0)
        first = last;
    pixelCount = std::max(pixelCount, 1);
    return true;
}

// A pixel that fills nothing but the corner between two others is dropped; and if one is missing, it is put in.
bool ThinCurves::AddChecked(Pixel pixel, const PVXExactPoint& place)
{
    if (pixelCount > 0 && Distance(last, pixel) == 0) {
        wayThrough = {(lastPlace.x + place.x) / 2 - pixel.x - 0.5, (lastPlace.y + place.y) / 2 - pixel.y - 0.5};
        return true;
    }
    lastPlace = place;
    return (pixelCount == 0 || ReachTo(pixel)) && AddNext(pixel);
}

bool ThinCurves::ReachTo(Pixel pixel)
{
    if (Distance(last, pixel) > 1 && !AddNext({(last.x + pixel.x) / 2, (last.y + pixel.y) / 2}))
        return false;
    DropCorner(pixel);
    return true;
}

bool ThinCurves::AddNext(Pixel pixel)
{
    if (sinceDropped++ == 1 && TurnsBack(beforeLast, dropped, last, pixel) && !spans.AddPixel(dropped))
        return false; // it was the end of a narrow bow
    beforeLast = last;
    last = pixel;
    wayThrough.reset();
    if (++pixelCount == 1) {
        first = pixel; // a corner, perhaps, when the curves come back to it
        return true;
    }
    if (pixelCount == 2)
        second = pixel;
    return spans.AddPixel(pixel);
}

// The last pixel, when the one before it meets the next without it.
void ThinCurves::DropCorner(Pixel next)
{
    if (pixelCount < 2 || !MeetAtCorner(beforeLast, next) || GoesAroundMiddle(next))
        return;
    spans.RemovePixel(last);
    dropped = last;
    sinceDropped = 0;
    last = beforeLast;
    --pixelCount;
}

// Of the last pixel, between the one before it and the next. The fill beside the curve may have that pixel.
bool ThinCurves::GoesAroundMiddle(Pixel next) const
{
    constexpr double kClearly = 1.0 / 8; // on the other side of it
    const int32_t x = beforeLast.x + next.x - 2 * last.x, y = beforeLast.y + next.y - 2 * last.y;
    return wayThrough && wayThrough->x * x + wayThrough->y * y < kClearly;
}

void ThinCurves::BeginAtLine(Pixel end)
{
    first = last = end;
    pixelCount = 1;
}

bool ThinCurves::EndAtLine(Pixel start)
{
    return (pixelCount == 0 || ReachTo(start)) && End(start);
}

bool ThinCurves::Close(Pixel start)
{
    const bool turnsBack = pixelCount > 2 && TurnsBack(beforeLast, last, first, second);
    if (!turnsBack)
        DropCorner(first);
    if (pixelCount <= 2 || turnsBack || !MeetAtCorner(last, second))
        return End(start);
    pixelCount = 0;
    return true;
}

bool ThinCurves::End(Pixel end)
{
    const Pixel left = pixelCount > 0 ? first : end;
    pixelCount = 0;
    return spans.AddPixel(left);
}
