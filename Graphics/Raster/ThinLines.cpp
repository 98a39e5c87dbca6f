/*
 * Turns the lines and curves of a path into runs of the pixels they pass. ThinPath walks the
 * segments and hands straight pieces to SpanList, which cuts them to the bounds and keeps at most
 * one span for each row of a piece in scratch memory. ConvertThinLines then sorts the spans,
 * unless they already follow row by row, and writes them through a SpanWriter. The run array gets
 * its size from the number of spans, so the whole path has to be listed before the array is
 * prepared.
 */
#include "Graphics/Raster/ThinLines.h"

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/SpanWriter.h"

namespace {

constexpr double kThinFlatness = 0.25;

// Covers the columns from x0 up to, but not including, x1. Put stores no empty ones, so x0 < x1
// holds in the list.
struct Span {
    int16_t row;
    int16_t x0;
    int16_t x1;
};

// The spans of all lines, in the order they are drawn.
class SpanList {
public:
    SpanList(ScratchBlock& scratch, const PVXRect16& bounds) : scratch(scratch), bounds(bounds) {}

    bool AddLine(PVXPoint from, PVXPoint to);

    int32_t Count() const { return count; }
    Span* Spans() const { return scratch.At<Span>(0); }

private:
    void AddFlatLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i, int32_t end);
    void AddSteepLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                      int32_t end);
    void Put(int32_t row, int32_t x0, int32_t x1)
    {
        // Cut before the narrowing to int16_t. The row needs no test here, as AddLine passes on
        // only rows inside the bounds.
        x0 = std::max<int32_t>(x0, bounds.x0);
        x1 = std::min<int32_t>(x1, bounds.x1);
        if (x0 < x1)
            Spans()[count++] = {int16_t(row), int16_t(x0), int16_t(x1)};
    }

    ScratchBlock& scratch;
    const PVXRect16 bounds;
    int32_t count = 0;
};

bool SpanList::AddLine(PVXPoint from, PVXPoint to)
{
    // From top to bottom, so that a line has the same pixels both ways.
    if (from.y > to.y || (from.y == to.y && from.x > to.x))
        std::swap(from, to);
    const int32_t x0 = FixedFloor(from.x), y0 = FixedFloor(from.y), x1 = FixedFloor(to.x), y1 = FixedFloor(to.y);
    const int32_t rows = y1 - y0;
    // Counted from y0, with end one past the last row. A line from row -3 to row 4, in bounds from
    // 0 to 3, gets first = 3 and end = 6, which are the rows 0, 1 and 2.
    const int32_t first = std::max(0, bounds.y0 - y0), end = std::min(rows + 1, bounds.y1 - y0);
    if (first >= end)
        return true;
    // Put writes without looking for room, so there must be enough for one span in each row before
    // the first is added.
    if (!scratch.Reserve((size_t(count) + size_t(end - first)) * sizeof(Span)))
        return false;
    // Within one row the higher end may still be the right one, hence min and max.
    if (rows == 0)
        Put(y0, std::min(x0, x1), std::max(x0, x1) + 1);
    else if (std::abs(x1 - x0) > rows)
        AddFlatLine(x0, y0, x1, rows, LineStepper(from, to, int64_t(y0 + 1) * kFixedOne), first, end);
    else
        AddSteepLine(x0, y0, x1, rows, LineStepper(from, to, CentreOfRow(y0)), first, end);
    return true;
}

// More columns than rows: the line changes rows where it crosses the border between them, and every row gets a pixel.
void SpanList::AddFlatLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                           int32_t end)
{
    const bool goesRight = x1 > x0;
    // Where the line passes from the row above into this one: the first column of the row when it
    // goes right, the one behind its last when it goes left.
    const auto changeAbove = [&](int32_t row) {
        if (row == 0)
            return goesRight ? x0 : x0 + 1;
        if (row > rows)
            return goesRight ? x1 + 1 : x1;
        // The stepper starts at the border below the first row, so border 1 takes no step. The
        // limits keep x0 in the first row and x1 in the last: with x0 = 10, x1 = 15 and rows = 2,
        // border 1 stays within 11 to 14 and border 2 within 12 to 15.
        const int32_t column = WholeColumn(line.x + kToFirstPixel + (row > 1 ? line.step * (row - 1) : 0));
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

// One pixel in a row, never farther from the ends than the rows between allow.
void SpanList::AddSteepLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                            int32_t end)
{
    // When rows is 1, the limits below leave just x0 for the upper row and x1 for the lower, so
    // the line's own position does not matter.
    const int64_t step = rows > 1 ? line.step : 0;
    const int64_t start = rows > 1 ? line.x : 0;
    for (; i < end; ++i) {
        const int32_t column = WholeColumn(start + kRoundingSlack + step * i);
        // The pixel can be i columns from x0 at most, and rows - i from x1. From x0 = 3 to x1 = 5
        // with rows = 4, i = 1 allows 3 to 4 and i = 3 allows 4 to 5. AddLine comes here only if
        // the columns between the ends are no more than rows; otherwise left could pass right,
        // which std::clamp does not permit.
        const int32_t left = x1 > x0 ? std::max(x0, x1 - (rows - i)) : std::max(x1, x0 - i);
        const int32_t right = x1 > x0 ? std::min(x1, x0 + i) : std::min(x0, x1 + (rows - i));
        const int32_t x = std::clamp(column, left, right);
        Put(y0 + i, x, x + 1);
    }
}

// Hands every line of the path to the list, curves as lines, closed subpaths with their last line.
class ThinPath {
public:
    explicit ThinPath(SpanList& spans) : spans(spans) {}

    bool Add(const PVXSegment* segments, int32_t count)
    {
        for (int32_t i = 0; i < count; ++i) {
            const PVXPoint point = segments[i].Point();
            bool added = true;
            switch (segments[i].kind) {
            case kMoveTo:
                current = start = point;
                break;
            case kCurveTo:
                // A curve takes three segments. If the path ends within one, the lines before it
                // stand and this counts as success.
                if (i + 2 >= count)
                    return true;
                added = AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
                i += 2;
                break;
            // The segment's own point is not used, and what follows goes on from start.
            case kClosePath:
                added = spans.AddLine(current, start);
                current = start;
                break;
            // Leaves current alone, so a line after it begins at the point reached before.
            case kBorderTo:
                break;
            default:
                added = spans.AddLine(current, point);
                current = point;
                break;
            }
            if (!added)
                return false;
        }
        return true;
    }

private:
    bool AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
    {
        const auto exactly = [](PVXPoint p) { return PVXExactPoint{FixedToDouble(p.x), FixedToDouble(p.y)}; };
        // Copied before flattening, because the callback moves current on. Each piece begins at
        // the rounded end of the one before, so they meet in the same pixel.
        const PVXExactPoint curve[4] = {exactly(current), exactly(p1), exactly(p2), exactly(p3)};
        bool added = true;
        FlattenCurve(curve, CurveSteps(curve, kThinFlatness), [&](PVXExactPoint p) {
            const PVXPoint to = {FixedFromDouble(p.x), FixedFromDouble(p.y)};
            added = added && spans.AddLine(current, to);
            current = to;
        });
        return added;
    }

    SpanList& spans;
    PVXPoint current = {0, 0};
    PVXPoint start = {0, 0};
};

// As a single line has them.
bool IsOneInEachRow(const Span* spans, int32_t count)
{
    // A row that comes twice or is left out fails, and the spans then take the way through
    // sorting.
    for (int32_t i = 1; i < count; ++i) {
        if (spans[i].row != spans[i - 1].row + 1)
            return false;
    }
    return true;
}

void WriteOneInEachRow(const Span* span, const Span* end, PVXRunArray& runs)
{
    SpanWriter writer(runs, span->row);
    for (; span < end; ++span)
        writer.AddRow(span->x0, span->x1);
    writer.Finish();
}

// Writes sorted spans as rows, joining what meets.
void WriteSpans(const Span* span, const Span* end, PVXRunArray& runs)
{
    SpanWriter writer(runs, span->row);
    // A row without spans is ended too, so that the rows after it keep their places.
    for (int32_t row = span->row; span < end; ++row) {
        int16_t* const first = writer.Pairs();
        int16_t* out = first;
        for (; span < end && span->row == row; ++span) {
            // As x1 is excluded, equal columns mean that the spans touch: 2 to 5 and 5 to 8 become
            // 2 to 8. The maximum keeps 2 to 9 whole when 4 to 6 follows.
            if (out > first && span->x0 <= out[-1]) {
                out[-1] = std::max(out[-1], span->x1);
                continue;
            }
            *out++ = span->x0;
            *out++ = span->x1;
        }
        writer.EndRow(out);
    }
    writer.Finish();
}

} // namespace

bool ConvertThinLines(PVXRunSet& runs, const PVXSegment* segments, int32_t count, const PVXRect16& bounds,
                      ScratchBlock& scratch)
{
    SpanList list(scratch, bounds);
    if (!ThinPath(list).Add(segments, count))
        return false;
    // The code below reads the first and the last span, so there must be one.
    if (list.Count() == 0)
        return runs.SetRectangle(kNoPixels);
    Span* spans = list.Spans();
    Span* end = spans + list.Count();
    const bool simple = IsOneInEachRow(spans, list.Count());
    // WriteSpans only moves down and compares a span with just the pair before it, so it needs
    // them by row, then by x0.
    if (!simple)
        std::sort(spans, end,
                  [](const Span& a, const Span& b) { return a.row != b.row ? a.row < b.row : a.x0 < b.x0; });
    const int64_t rows = end[-1].row - spans->row + 1;
    // Two bytes for the count of each row and one count to spare, four for the borders of each
    // span. Three rows with four spans take 8 + 16 bytes after the header; joining can only make
    // it less.
    PVXRunArray* array = runs.Prepare(int64_t(sizeof(PVXRunArray)) + 2 * (rows + 1) + 4 * int64_t(list.Count()));
    if (!array)
        return false;
    if (simple)
        WriteOneInEachRow(spans, end, *array);
    else
        WriteSpans(spans, end, *array);
    return true;
}
