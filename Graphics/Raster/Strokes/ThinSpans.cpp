/*
 * Gathers pixels as spans of rows, in the order they are added, so they may overlap and rows may
 * repeat. Each way of adding drops what lies outside the bounds, reserves room before it writes
 * and widens the range from top to bottom. Lines are split into flat and steep ones, while curves
 * bring single pixels or whole ways. RemovePixel can take back only the pixel added last.
 */
#include "Graphics/Raster/Strokes/ThinSpans.h"

#include <utility>

Pixel ThinSpans::PixelAtEnd(PVXPoint end, PVXPoint other)
{
    const int64_t width = int64_t(other.x) - end.x, height = int64_t(other.y) - end.y;
    const bool isCorner = end.x % kFixedOne == 0 && end.y % kFixedOne == 0;
    // A diagonal that ends on a corner of the grid takes the pixel it runs through, not the one it
    // only touches. From (3, 3) towards (1, 1) that is (2, 2), and towards (5, 1) it is (3, 2).
    const bool entersMiddle = isCorner && std::abs(width) == std::abs(height);
    return {FixedFloor(end.x) - (entersMiddle && width < 0), FixedFloor(end.y) - (entersMiddle && height < 0)};
}

bool ThinSpans::AddLine(PVXPoint from, PVXPoint to)
{
    // From top to bottom, so that a line has the same pixels both ways.
    if (from.y > to.y || (from.y == to.y && from.x > to.x))
        std::swap(from, to);
    const auto [x0, y0] = PixelAtEnd(from, to);
    const auto [x1, y1] = PixelAtEnd(to, from);
    const int32_t rows = y1 - y0;
    // Counted from the line's first row. Rows 5 to 12 with bounds from 8 up to 10 give 3 and 5, so
    // rows 8 and 9.
    const int32_t first = std::max(0, bounds.y0 - y0), end = std::min(rows + 1, bounds.y1 - y0);
    if (first >= end)
        return true;
    if (!scratch.Reserve((size_t(count) + size_t(end - first)) * sizeof(ThinSpan)))
        return false;
    top = std::min(top, y0 + first);
    bottom = std::max(bottom, y0 + end);
    // The flat form needs x at the border below the first row, the steep one at that row's centre.
    // Equal distances count as steep.
    if (rows == 0)
        Put(y0, std::min(x0, x1), std::max(x0, x1) + 1);
    else if (std::abs(x1 - x0) > rows)
        AddFlatLine(x0, y0, x1, rows, LineStepper(from, to, int64_t(y0 + 1) * kFixedOne), first, end);
    else
        AddSteepLine(x0, y0, x1, rows, LineStepper(from, to, CentreOfRow(y0)), first, end);
    return true;
}

// More columns than rows: the line changes rows where it crosses the border between them, and every row gets a pixel.
// It may be steeper than it is flat all the same, if its ends lie so in their pixels.
void ThinSpans::AddFlatLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                            int32_t end)
{
    const bool goesRight = x1 > x0;
    // At least a column for each row, or two changes could fall together and leave a row empty.
    const int64_t step = goesRight ? std::max(line.step, kColumn) : std::min(line.step, -kColumn);
    const auto changeAbove = [&](int32_t row) {
        if (row == 0)
            return goesRight ? x0 : x0 + 1;
        if (row > rows)
            return goesRight ? x1 + 1 : x1;
        const int32_t column = WholeColumn(line.x + kToFirstPixel + (row > 1 ? step * (row - 1) : 0));
        // Leaves a column for each row before and after. From 0 to 5 over 2 rows down, the changes
        // lie in 1 to 4 and 2 to 5; at 2 and 4 the rows get 0 to 2, 2 to 4 and 4 to 6.
        return goesRight ? std::clamp(column, x0 + row, x1 - (rows - row))
                         : std::clamp(column, x1 + 1 + (rows - row), x0 + 1 - row);
    };
    int32_t previous = changeAbove(i);
    for (; i < end; ++i) {
        const int32_t next = changeAbove(i + 1);
        Put(y0 + i, std::min(previous, next), std::max(previous, next));
        previous = next;
    }
}

// One pixel in a row, never farther from its neighbours, and the ends, than the rows between allow.
void ThinSpans::AddSteepLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                             int32_t end)
{
    const int64_t step = rows > 1 ? std::clamp(line.step, -kColumn, kColumn) : 0;
    const int64_t start = rows > 1 ? line.x : 0;
    for (; i < end; ++i) {
        const int32_t column = WholeColumn(start + kRoundingSlack + step * i);
        // With no more columns than rows, left and right meet at x0 in the first row and at x1 in
        // the last, so the ends are exact whatever the stepper gives.
        const int32_t left = x1 > x0 ? std::max(x0, x1 - (rows - i)) : std::max(x1, x0 - i);
        const int32_t right = x1 > x0 ? std::min(x1, x0 + i) : std::min(x0, x1 + (rows - i));
        const int32_t x = std::clamp(column, left, right);
        Put(y0 + i, x, x + 1);
    }
}

bool ThinSpans::AddPixel(Pixel pixel)
{
    if (!IsInside(pixel))
        return true;
    if (!scratch.Reserve(size_t(count + 1) * sizeof(ThinSpan)))
        return false;
    Include(pixel.y);
    Data()[count++] = {int16_t(pixel.y), int16_t(pixel.x), int16_t(pixel.x + 1)};
    return true;
}

bool ThinSpans::AddWay(const PixelWay& way)
{
    const Pixel first = way.At(0), last = way.At(way.count - 1);
    if (AreFarOutside(first, last))
        return true;
    // A way is straight, so with both ends inside the rest is too and needs no test.
    if (!IsInside(first) || !IsInside(last)) {
        for (int32_t i = 0; i < way.count; ++i) {
            if (!AddPixel(way.At(i)))
                return false;
        }
        return true;
    }
    if (!scratch.Reserve(size_t(count + way.count) * sizeof(ThinSpan)))
        return false;
    Include(first.y);
    Include(last.y);
    ThinSpan* next = Data() + count;
    for (int32_t i = 0; i < way.count; ++i) {
        const auto [x, y] = way.At(i);
        // Going right, (4, 7), (5, 7) and (6, 8) become 4 to 6 and 6 to 7. Testing i keeps spans
        // from before this way untouched.
        if (way.isFlat && i > 0 && next[-1].row == y) {
            next[-1].x0 = std::min(next[-1].x0, int16_t(x));
            next[-1].x1 = std::max(next[-1].x1, int16_t(x + 1));
            continue;
        }
        *next++ = {int16_t(y), int16_t(x), int16_t(x + 1)};
    }
    count = int32_t(next - Data());
    return true;
}

void ThinSpans::RemovePixel(Pixel pixel)
{
    if (!IsInside(pixel))
        return;
    ThinSpan& last = Data()[count - 1];
    // The pixel is at one end of the newest span: the right one if the way went right, else the
    // left. The range of rows stays, so a row may be left empty.
    if (last.x1 - last.x0 == 1)
        --count;
    else if (last.x0 == pixel.x)
        ++last.x0;
    else
        --last.x1;
}
