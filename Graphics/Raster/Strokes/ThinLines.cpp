#include "Graphics/Raster/Strokes/ThinLines.h"

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/SpanWriter.h"

#include <utility>

namespace {

constexpr double kThinFlatness = 0.25;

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
    int32_t Top() const { return top; }
    int32_t Bottom() const { return bottom; }
    Span* Spans() const { return scratch.At<Span>(0); }

private:
    void AddFlatLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i, int32_t end);
    void AddSteepLine(int32_t x0, int32_t y0, int32_t x1, int32_t rows, const LineStepper& line, int32_t i,
                      int32_t end);
    void Put(int32_t row, int32_t x0, int32_t x1)
    {
        x0 = std::max<int32_t>(x0, bounds.x0);
        x1 = std::min<int32_t>(x1, bounds.x1);
        if (x0 < x1)
            Spans()[count++] = {int16_t(row), int16_t(x0), int16_t(x1)};
    }

    ScratchBlock& scratch;
    const PVXRect16 bounds;
    int32_t count = 0;
    int32_t top = INT32_MAX;
    int32_t bottom = INT32_MIN;
};

bool SpanList::AddLine(PVXPoint from, PVXPoint to)
{
    // From top to bottom, so that a line has the same pixels both ways.
    if (from.y > to.y || (from.y == to.y && from.x > to.x))
        std::swap(from, to);
    const int32_t x0 = FixedFloor(from.x), y0 = FixedFloor(from.y), x1 = FixedFloor(to.x), y1 = FixedFloor(to.y);
    const int32_t rows = y1 - y0;
    const int32_t first = std::max(0, bounds.y0 - y0), end = std::min(rows + 1, bounds.y1 - y0);
    if (first >= end)
        return true;
    if (!scratch.Reserve((size_t(count) + size_t(end - first)) * sizeof(Span)))
        return false;
    top = std::min(top, y0 + first);
    bottom = std::max(bottom, y0 + end);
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
    const auto changeAbove = [&](int32_t row) {
        if (row == 0)
            return goesRight ? x0 : x0 + 1;
        if (row > rows)
            return goesRight ? x1 + 1 : x1;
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
    const int64_t step = rows > 1 ? line.step : 0;
    const int64_t start = rows > 1 ? line.x : 0;
    for (; i < end; ++i) {
        const int32_t column = WholeColumn(start + kRoundingSlack + step * i);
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
                if (i + 2 >= count)
                    return true;
                added = AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
                i += 2;
                break;
            case kClosePath:
                added = spans.AddLine(current, start);
                current = start;
                break;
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

// Joins the spans of a row where they meet.
int16_t* JoinSpans(const Span* span, const Span* end, int16_t* out)
{
    int16_t* const first = out;
    for (; span < end; ++span) {
        if (out > first && span->x0 <= out[-1]) {
            out[-1] = std::max(out[-1], span->x1);
            continue;
        }
        *out++ = span->x0;
        *out++ = span->x1;
    }
    return out;
}

void SortRow(Span* first, Span* end)
{
    constexpr int kFewSpans = 24;
    const auto fromLeft = [](const Span& a, const Span& b) { return a.x0 < b.x0; };
    if (end - first > kFewSpans) {
        std::sort(first, end, fromLeft);
        return;
    }
    for (Span* next = first; next < end; ++next) {
        const Span span = *next;
        Span* at = next;
        for (; at > first && span.x0 < at[-1].x0; --at)
            *at = at[-1];
        *at = span;
    }
}

// Brings the spans into the order of their rows. `rowEnds`, a count for each row, is where each row's spans end then.
void ListByRow(const Span* spans, int32_t count, int32_t top, int32_t rows, Span* listed, int32_t* rowEnds)
{
    std::fill_n(rowEnds, rows, 0);
    for (int32_t i = 0; i < count; ++i)
        ++rowEnds[spans[i].row - top];
    int32_t before = 0;
    for (int32_t row = 0; row < rows; ++row)
        before += std::exchange(rowEnds[row], before);
    for (int32_t i = 0; i < count; ++i)
        listed[rowEnds[spans[i].row - top]++] = spans[i];
}

void WriteRows(Span* span, int32_t top, int32_t rows, const int32_t* rowEnds, PVXRunArray& runs)
{
    Span* const spans = span;
    SpanWriter writer(runs, top);
    for (int32_t row = 0; row < rows; ++row) {
        Span* const end = spans + rowEnds[row];
        SortRow(span, end);
        writer.EndRow(JoinSpans(span, end, writer.Pairs()));
        span = end;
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
    if (list.Count() == 0)
        return runs.SetRectangle(kNoPixels);
    const int32_t top = list.Top(), rows = list.Bottom() - top;
    PVXRunArray* array =
        runs.Prepare(int64_t(sizeof(PVXRunArray)) + 2 * (int64_t(rows) + 1) + 4 * int64_t(list.Count()));
    if (!array)
        return false;
    if (IsOneInEachRow(list.Spans(), list.Count())) {
        WriteOneInEachRow(list.Spans(), list.Spans() + list.Count(), *array);
        return true;
    }
    const size_t rowsAt = (2 * size_t(list.Count()) * sizeof(Span) + 3) & ~size_t(3);
    if (!scratch.Reserve(rowsAt + size_t(rows) * sizeof(int32_t)))
        return false;
    Span* listed = list.Spans() + list.Count();
    auto* rowEnds = scratch.At<int32_t>(rowsAt);
    ListByRow(list.Spans(), list.Count(), top, rows, listed, rowEnds);
    WriteRows(listed, top, rows, rowEnds, *array);
    return true;
}
