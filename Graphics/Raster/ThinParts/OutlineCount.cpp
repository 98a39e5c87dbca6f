#include "Graphics/Raster/ThinParts/OutlineCount.h"

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/LineStepper.h"

#include <cstdlib>

namespace {

int32_t MiddlesBetween(Fixed a, Fixed b)
{
    return std::abs(FirstCentreFrom(a) - FirstCentreFrom(b));
}

int32_t MiddlesAlong(Fixed p0, Fixed p1, Fixed p2, Fixed p3)
{
    double turns[2];
    const int count = FindTurns(p0, p1, p2, p3, turns);
    int32_t middles = 0;
    for (int i = 0; i < count; ++i) {
        const Fixed turn = FixedFromUnits(turns[i]);
        middles += MiddlesBetween(p0, turn);
        p0 = turn;
    }
    return middles + MiddlesBetween(p0, p3);
}

// The same for two rows of any spans: each border switches between "alike" and "different".
int32_t CountChangesSlowly(const int16_t* a, const int16_t* b)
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

// How many pixels are in one of the two rows and not in the other.
inline int32_t CountChanges(const int16_t* a, const int16_t* b)
{
    if (*a != *b || *a == 0)
        return CountChangesSlowly(a, b);
    const int32_t borders = 2 * *a;
    int32_t changes = std::abs(a[1] - b[1]);
    bool alternate = true; // one border of each row in turn
    for (int32_t i = 2; i <= borders; ++i) {
        changes += std::abs(a[i] - b[i]);
        alternate = alternate & (a[i] >= b[i - 1]) & (b[i] >= a[i - 1]);
    }
    return alternate ? changes : CountChangesSlowly(a, b);
}

// For rows of one span each. False when some have nothing in common with the next.
bool CountChangesOfOne(const int16_t* row, int32_t rows, int32_t& changes)
{
    int32_t sum = 0, apart = 0; // below 0 when they are
    int32_t x0 = row[1], x1 = row[2];
    for (const int16_t* const end = row + 3 * rows; (row += 3) < end;) {
        const int32_t next0 = row[1], next1 = row[2];
        sum += std::abs(next0 - x0) + std::abs(next1 - x1);
        apart |= (x1 - next0) | (next1 - x0);
        x0 = next0;
        x1 = next1;
    }
    changes = sum;
    return apart >= 0;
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
            start = current = point;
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

inline void OutlineCount::Include(PVXPoint point)
{
    bounds = {std::min(bounds.x0, point.x), std::min(bounds.y0, point.y), std::max(bounds.x1, point.x),
              std::max(bounds.y1, point.y)};
}

inline void OutlineCount::AddLine(PVXPoint to)
{
    Include(to);
    hasPoints = hasPoints || !(to == current);
    crossings.inColumns += MiddlesBetween(current.x, to.x);
    crossings.inRows += MiddlesBetween(current.y, to.y);
    current = to;
}

void OutlineCount::AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
{
    Include(p1);
    Include(p2);
    Include(p3);
    hasPoints = true;
    crossings.inColumns += MiddlesAlong(current.x, p1.x, p2.x, p3.x);
    crossings.inRows += MiddlesAlong(current.y, p1.y, p2.y, p3.y);
    current = p3;
}

void OutlineCount::Close()
{
    if (hasPoints)
        AddLine(start);
    const int64_t now = crossings.inRows + crossings.inColumns;
    hasDots = hasDots || (hasPoints && now == before);
    before = now;
    hasPoints = false;
}

OutlineCount::Counts OutlineCount::SidesOf(const PVXRunArray& pixels)
{
    const int32_t rows = pixels.bounds.Height();
    if (pixels.IsRectangle())
        return {2 * rows, 2 * pixels.bounds.Width()};
    const int16_t* const first = pixels.SpanRows();
    const int64_t borders = (pixels.size - int64_t(sizeof(PVXRunArray))) / int64_t(sizeof(int16_t)) - rows;
    if (int32_t changes; pixels.extent == 1 && borders == 2 * rows && CountChangesOfOne(first, rows, changes))
        return {borders, CountPixels(first) + changes + CountPixels(first + 3 * (rows - 1))};
    const int16_t* row = first;
    int64_t changes = CountPixels(row);
    for (int32_t i = 1; i < rows; ++i) {
        const int16_t* const next = NextRunRow(row);
        changes += CountChanges(row, next);
        row = next;
    }
    return {borders, changes + CountPixels(row)};
}
