/*
 * Measures outlines in two ways: for a path, by how many middles of columns or rows it passes, and
 * for finished pixels, by how many pixel sides lie between covered and uncovered. Cross follows
 * one coordinate along the path and leaves whole curves to MiddlesAlong, while SidesOf compares
 * each row of runs with the next.
 */
#include "Graphics/Raster/ThinParts/Crossings.h"

#include "Graphics/Raster/Flatten.h"

#include <algorithm>
#include <cstdlib>

namespace {

int32_t MiddlesAlongBends(Fixed p0, Fixed p1, Fixed p2, Fixed p3)
{
    double turns[2];
    const int count = FindTurns(p0, p1, p2, p3, turns);
    int32_t middles = 0, from = FirstCentreFrom(p0);
    // Middles passed again on the way back count again. If the first centres at p0, a single turn
    // and p3 are 0, 3 and 1, the sum is 3 + 2 = 5, where the ends alone would give 1.
    for (int i = 0; i < count; ++i) {
        const int32_t to = FirstCentreFrom(FixedFromUnits(turns[i]));
        middles += std::abs(to - from);
        from = to;
    }
    return middles + std::abs(FirstCentreFrom(p3) - from);
}

template<Fixed PVXSegment::*across>
Crossings Cross(std::span<const PVXSegment> path)
{
    Crossings crossings;
    // No count equals -1, so the first kMoveTo does not report a subpath that passes no middle.
    int64_t count = 0, before = -1;
    int32_t start = 0, place = 0;
    const auto goTo = [&](int32_t next) {
        count += std::abs(next - place);
        place = next;
    };
    for (size_t i = 0; i < path.size(); ++i) {
        const Fixed to = path[i].*across;
        if (path[i].kind == kCurveTo && i + 2 < path.size()) {
            // A curve starts at the point of the segment before it, so a path must not begin with
            // one.
            count += MiddlesAlong(path[i - 1].*across, to, path[i + 1].*across, path[i + 2].*across);
            i += 2;
            place = FirstCentreFrom(path[i].*across);
        } else if (path[i].kind == kMoveTo) {
            // Closes the subpath before, open or not; if it is back at its start this adds 0. One
            // subpath that left the count unchanged is enough to set missesAll.
            goTo(start);
            crossings.missesAll |= count == before;
            before = count;
            start = place = FirstCentreFrom(to);
        } else {
            // Other kinds go straight to their point, as do the segments of a curve that is cut
            // short by the end of the path.
            goTo(FirstCentreFrom(to));
        }
    }
    goTo(start);
    crossings.missesAll |= count == before;
    crossings.count = count;
    return crossings;
}

// How many pixels are in one of the two rows and not in the other.
int32_t CountChanges(const int16_t* a, const int16_t* b)
{
    const int16_t *const endA = NextRunRow(a), *const endB = NextRunRow(b);
    int32_t changes = 0, from = 0;
    ++a;
    ++b;
    // Each border switches between "alike" and "different".
    for (bool differ = false; a < endA || b < endB; differ = !differ) {
        // Takes the borders of both rows in rising order. For 2 to 6 and 4 to 9 they are 2, 4, 6,
        // 9, which gives 2 + 3 = 5. Equal borders follow each other and add 0.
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

// The sides on the left and the right border of the window.
int64_t CountOnBorder(const PVXRunArray& pixels, const PVXRect16& window)
{
    int64_t sides = 0;
    const int16_t* row = pixels.SpanRows();
    for (int32_t i = pixels.bounds.Height(); i > 0; --i) {
        const int16_t* const next = NextRunRow(row);
        // An empty row has no borders: row[1] would belong to the next row, and next[-1] would be
        // the count.
        sides += row[0] > 0 ? (row[1] == window.x0) + (next[-1] == window.x1) : 0;
        row = next;
    }
    return sides;
}

} // namespace

int32_t MiddlesAlong(Fixed p0, Fixed p1, Fixed p2, Fixed p3)
{
    return GoesOneWay(p0, p1, p2, p3) ? std::abs(FirstCentreFrom(p3) - FirstCentreFrom(p0))
                                      : MiddlesAlongBends(p0, p1, p2, p3);
}

Crossings CrossColumns(std::span<const PVXSegment> path)
{
    return Cross<&PVXSegment::x>(path);
}

Crossings CrossRows(std::span<const PVXSegment> path)
{
    return Cross<&PVXSegment::y>(path);
}

SideCounts SidesOfBlock(const PVXRunArray& pixels)
{
    constexpr int32_t kRow = 3; // a count of one, and the span
    const int32_t rows = pixels.bounds.Height();
    const int16_t* row = pixels.SpanRows();
    if (!pixels.IsRectangle()) {
        // The size alone does not prove one span in each row: two spans and none take 5 + 1
        // numbers, as many as two rows with one each.
        if (pixels.size != int32_t(sizeof(PVXRunArray)) + rows * kRow * int32_t(sizeof(int16_t)) || pixels.extent != 1)
            return {};
        bool isApart = false;
        // Spans that meet at a corner are not apart: 2 to 5 may be followed by 5 to 8, but not by
        // 6 to 8.
        for (const int16_t* const last = row + (rows - 1) * kRow; row < last; row += kRow)
            isApart |= (row[kRow + 1] > row[2]) | (row[kRow + 2] < row[1]);
        if (isApart)
            return {};
    }
    return {2 * rows, 2 * pixels.bounds.Width()};
}

// Sides on the border of the window do not count. A rectangle of 4 rows and 6 columns that touches
// only the left border has 4 and 12.
SideCounts SidesOf(const PVXRunArray& pixels, const PVXRect16& window)
{
    const PVXRect16& bounds = pixels.bounds;
    const int32_t rows = bounds.Height();
    const bool atTop = bounds.y0 == window.y0, atBottom = bounds.y1 == window.y1;
    const bool atLeft = bounds.x0 == window.x0, atRight = bounds.x1 == window.x1;
    if (pixels.IsRectangle())
        return {rows * (2 - atLeft - atRight), bounds.Width() * (2 - atTop - atBottom)};
    const int16_t *const first = pixels.SpanRows(), *last = first;
    // All numbers behind the header, less one count for each row, are borders, and each is a side
    // one pixel high.
    const int64_t borders = (pixels.size - int64_t(sizeof(PVXRunArray))) / int64_t(sizeof(int16_t)) - rows;
    int64_t changes = 0;
    for (int32_t i = 1; i < rows; ++i) {
        const int16_t* const next = NextRunRow(last);
        changes += CountChanges(last, next);
        last = next;
    }
    // Pixels in the first row have their upper side free and those in the last their lower one,
    // which the comparison of neighbouring rows leaves out. With a single row, first and last are
    // the same.
    return {borders - (atLeft || atRight ? CountOnBorder(pixels, window) : 0),
            changes + (atTop ? 0 : CountPixels(first)) + (atBottom ? 0 : CountPixels(last))};
}
