/*
 * Converts a path to runs of pixels in two stages. ThinPath walks the segments and fills a
 * ThinSpans list, with lines directly and with curves through ThinCurves, which writes to the same
 * list. ConvertThinLines then writes the list as it is when it has one span in each row, and
 * otherwise sorts it by row and column and joins what meets. The list, its sorted copy and the row
 * ends lie in one scratch block. A false result stops the work at once.
 */
#include "Graphics/Raster/Strokes/ThinLines.h"

#include "Graphics/Raster/SortLine.h"
#include "Graphics/Raster/SpanWriter.h"
#include "Graphics/Raster/Strokes/ThinCurves.h"

#include <cmath>
#include <utility>

namespace {

// Hands every line and curve of the path to the list, closed subpaths with their last line.
class ThinPath {
public:
    explicit ThinPath(ThinSpans& spans) : spans(spans), curves(spans) {}

    bool Add(const PVXSegment* segments, int32_t count)
    {
        for (int32_t i = 0; i < count; ++i) {
            const PVXPoint point = segments[i].Point();
            bool added = true;
            switch (segments[i].kind) {
            case kMoveTo:
                added = EndCurves();
                Begin(point);
                break;
            case kCurveTo:
                // A curve takes three segments. One cut short by the end of the array is left out,
                // but the curves before it are still ended.
                if (i + 2 >= count)
                    return EndCurves();
                added = AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
                i += 2;
                break;
            case kClosePath:
                added = Close();
                // Segments that follow without a move go on from the same start.
                Begin(start);
                break;
            case kBorderTo:
                break;
            default:
                added = AddLine(point);
                break;
            }
            if (!added)
                return false;
        }
        return EndCurves();
    }

private:
    static Pixel PixelOf(PVXPoint point) { return {FixedFloor(point.x), FixedFloor(point.y)}; }

    void Begin(PVXPoint point)
    {
        current = start = point;
        isEmpty = true;
        beginsWithLine = false;
    }

    // Lines have a pixel at each end, and curves go on from there.
    bool AddLine(PVXPoint to)
    {
        const PVXPoint from = std::exchange(current, to);
        const Pixel first = ThinSpans::PixelAtEnd(from, to);
        // The curves must end before the line is added: they may still take back their last pixel,
        // and RemovePixel looks for it in the newest span only.
        const bool ended = !std::exchange(inCurves, false) || curves.EndAtLine(first);
        if (std::exchange(isEmpty, false)) {
            beginsWithLine = true;
            firstOfLines = first;
        }
        lastOfLine = ThinSpans::PixelAtEnd(to, from);
        return ended && spans.AddLine(from, to);
    }

    bool AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3)
    {
        // A control point on the end point gives no direction, so the next one is taken. The same
        // holds for `behind` at the other end.
        const PVXPoint ahead = p1 == current ? p2 : p1;
        // At a corner a line of no length ends the curves and puts the pixel there. It also sets
        // lastOfLine, from which the new curves begin.
        if (inCurves && IsCornerTowards(ahead) && !AddLine(current))
            return false;
        if (isEmpty)
            secondPoint = ahead;
        behind = p2 == p3 ? p1 : p2;
        const auto exactly = [](PVXPoint p) { return PVXExactPoint{FixedToDouble(p.x), FixedToDouble(p.y)}; };
        const PVXExactPoint curve[4] = {exactly(current), exactly(p1), exactly(p2), exactly(p3)};
        if (!inCurves && !isEmpty)
            curves.BeginAtLine(lastOfLine);
        inCurves = true;
        isEmpty = false;
        current = p3;
        return curves.Add(curve);
    }

    // Where curves don't go on in each other they have the pixel there, as lines do.
    bool IsCornerTowards(PVXPoint ahead) const
    {
        // A turn of 45 degrees still passes as smooth: (1, 0) then (1, 1) gives 1 against 0.99. A
        // right angle gives 0 and is a corner. A direction of length 0 gives 0 < 0, so it is none.
        constexpr double kSharp = 0.7; // the cosine of the turn
        const double x0 = double(current.x) - behind.x, y0 = double(current.y) - behind.y;
        const double x1 = double(ahead.x) - current.x, y1 = double(ahead.y) - current.y;
        return x0 * x1 + y0 * y1 < kSharp * std::hypot(x0, y0) * std::hypot(x1, y1);
    }

    bool Close()
    {
        // The last line is also added when it has no length, unless curves come back smoothly to
        // the start or to a first line. AddLine sets beginsWithLine for an empty subpath, so the
        // order matters. After a first curve the start's own pixel is added too, as PixelAtEnd may
        // have chosen a neighbour.
        if (!inCurves || !(current == start) || (!beginsWithLine && IsCornerTowards(secondPoint)))
            return AddLine(start) && (beginsWithLine || spans.AddPixel(PixelOf(start)));
        inCurves = false;
        return beginsWithLine ? curves.EndAtLine(firstOfLines) : curves.Close(PixelOf(start));
    }

    // Clears inCurves, so a second call does nothing.
    bool EndCurves() { return !std::exchange(inCurves, false) || curves.End(PixelOf(current)); }

    ThinSpans& spans;
    ThinCurves curves;
    PVXPoint current = {0, 0};
    PVXPoint start = {0, 0};
    PVXPoint secondPoint = {0, 0}; // those that tell in which directions the first curve begins and the last one ends
    PVXPoint behind = {0, 0};
    Pixel firstOfLines = {0, 0}; // of a subpath that begins with them
    Pixel lastOfLine = {0, 0};
    bool isEmpty = true; // the subpath
    bool beginsWithLine = false;
    bool inCurves = false;
};

// As a single line has them.
bool IsOneInEachRow(const ThinSpan* spans, int32_t count)
{
    // Rows 4, 5, 6 pass and need no sorting; 4, 4, 5 or 6, 5, 4 do not. A single span passes.
    for (int32_t i = 1; i < count; ++i) {
        if (spans[i].row != spans[i - 1].row + 1)
            return false;
    }
    return true;
}

void WriteOneInEachRow(const ThinSpan* span, const ThinSpan* end, PVXRunArray& runs)
{
    SpanWriter writer(runs, span->row);
    for (; span < end; ++span)
        writer.AddRow(span->x0, span->x1);
    writer.Finish();
}

// Joins the spans of a row where they meet.
int16_t* JoinSpans(const ThinSpan* span, const ThinSpan* end, int16_t* out)
{
    int16_t* const first = out;
    for (; span < end; ++span) {
        // Needs the spans sorted by x0. As x1 is exclusive, 2 to 5 and 5 to 7 become 2 to 7. The
        // max keeps 2 to 9 whole when 3 to 5 follows.
        if (out > first && span->x0 <= out[-1]) {
            out[-1] = std::max(out[-1], span->x1);
            continue;
        }
        *out++ = span->x0;
        *out++ = span->x1;
    }
    return out;
}

// Brings the spans into the order of their rows. `rowEnds`, a count for each row, is where each row's spans end then.
void ListByRow(const ThinSpan* spans, int32_t count, int32_t top, int32_t rows, ThinSpan* listed, int32_t* rowEnds)
{
    // A counting sort. Counts of 2, 0 and 1 first become the starts 0, 2 and 2; placing the spans
    // moves these on to the ends 2, 2 and 3.
    std::fill_n(rowEnds, rows, 0);
    for (int32_t i = 0; i < count; ++i)
        ++rowEnds[spans[i].row - top];
    int32_t before = 0;
    for (int32_t row = 0; row < rows; ++row)
        before += std::exchange(rowEnds[row], before);
    for (int32_t i = 0; i < count; ++i)
        listed[rowEnds[spans[i].row - top]++] = spans[i];
}

void WriteRows(ThinSpan* span, int32_t top, int32_t rows, const int32_t* rowEnds, PVXRunArray& runs)
{
    ThinSpan* const spans = span;
    SpanWriter writer(runs, top);
    for (int32_t row = 0; row < rows; ++row) {
        ThinSpan* const end = spans + rowEnds[row];
        // A row without spans has `end` equal to `span` and is written empty.
        SortLine(span, end, [](const ThinSpan& a, const ThinSpan& b) { return a.x0 < b.x0; });
        writer.EndRow(JoinSpans(span, end, writer.Pairs()));
        span = end;
    }
    writer.Finish();
}

} // namespace

bool ConvertThinLines(PVXRunSet& runs, const PVXSegment* segments, int32_t count, const PVXRect16& bounds,
                      ScratchBlock& scratch)
{
    ThinSpans list(scratch, bounds);
    if (!ThinPath(list).Add(segments, count))
        return false;
    if (list.Count() == 0)
        return runs.SetRectangle(kNoPixels);
    const int32_t top = list.Top(), rows = list.Bottom() - top;
    // Enough for the worst case, as joining only makes spans fewer: 3 rows and 5 spans take 8 + 20
    // bytes after the header. The sum is in 64 bits so that it can't overflow.
    PVXRunArray* array =
        runs.Prepare(int64_t(sizeof(PVXRunArray)) + 2 * (int64_t(rows) + 1) + 4 * int64_t(list.Count()));
    if (!array)
        return false;
    if (IsOneInEachRow(list.Data(), list.Count())) {
        WriteOneInEachRow(list.Data(), list.Data() + list.Count(), *array);
        return true;
    }
    // The row ends follow the list and a copy of equal size, at a multiple of four for int32_t.
    const size_t rowsAt = (2 * size_t(list.Count()) * sizeof(ThinSpan) + 3) & ~size_t(3);
    if (!scratch.Reserve(rowsAt + size_t(rows) * sizeof(int32_t)))
        return false;
    // Taken after Reserve, so that the pointers hold even if the block has moved.
    ThinSpan* listed = list.Data() + list.Count();
    auto* rowEnds = scratch.At<int32_t>(rowsAt);
    ListByRow(list.Data(), list.Count(), top, rows, listed, rowEnds);
    WriteRows(listed, top, rows, rowEnds, *array);
    return true;
}
