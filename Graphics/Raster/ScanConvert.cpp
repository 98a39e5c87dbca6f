#include "Graphics/Raster/ScanConvert.h"

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/SpanWriter.h"
#include "Graphics/Raster/ThinLines.h"

namespace {

// Up to here an exchange of neighbours sorts fastest.
constexpr int32_t kFewEdges = 24;

// Goes down the rows with the edges that cross them, in order from left to right, and writes what lies between.
class Sweep {
public:
    Sweep(PVXEdge* edges, int32_t* firstInRow, PVXEdge* room, int32_t top, const PVXRect16& bounds, PVXRunArray& runs)
        : edges(edges),
          firstInRow(firstInRow - top),
          active(room),
          bounds(bounds),
          writer(runs, top),
          row(top)
    {
    }

    void Run(int32_t bottom, PVXFillRule rule)
    {
        while (row < bottom) {
            TakeIn();
            const int32_t stop = FindNextChange(bottom);
            if (count == 0)
                writer.SkipRows(stop - row);
            else if (count == 2)
                WritePairRows(stop);
            else if (rule == kEvenOdd)
                WriteRows<kEvenOdd>(stop);
            else
                WriteRows<kNonZero>(stop);
            row = stop;
            DropEnded();
        }
        writer.Finish();
    }

private:
    void TakeIn()
    {
        for (int32_t i = firstInRow[row]; i >= 0; i = edges[i].next)
            active[count++] = edges[i];
    }

    // The row where an edge begins or ends next.
    int32_t FindNextChange(int32_t bottom) const
    {
        int32_t stop = bottom;
        for (int32_t i = 0; i < count; ++i)
            stop = std::min(stop, active[i].last);
        int32_t next = row + 1;
        while (next < stop && firstInRow[next] < 0)
            ++next;
        return next;
    }

    void DropEnded()
    {
        int32_t kept = 0;
        for (int32_t i = 0; i < count; ++i) {
            if (active[i].last > row)
                active[kept++] = active[i];
        }
        count = kept;
    }

    int32_t ColumnAt(int64_t x) const
    {
        return std::clamp<int32_t>(LineStepper::FirstPixelFrom(x), bounds.x0, bounds.x1);
    }

    // Two edges leave one span in a row whatever the rule.
    void WritePairRows(int32_t stop)
    {
        int64_t x0 = active[0].x, x1 = active[1].x;
        const int64_t step0 = active[0].step, step1 = active[1].step;
        for (int32_t i = row; i < stop; ++i, x0 += step0, x1 += step1) {
            const int32_t a = ColumnAt(x0), b = ColumnAt(x1);
            int16_t* pair = writer.Pairs();
            pair[0] = int16_t(std::min(a, b));
            pair[1] = int16_t(std::max(a, b));
            writer.EndRow(a == b ? pair : pair + 2);
        }
        active[0].x = x0;
        active[1].x = x1;
    }

    template<PVXFillRule rule>
    void WriteRows(int32_t stop)
    {
        for (int32_t i = row; i < stop; ++i) {
            if (!StepAll())
                Sort();
            writer.EndRow(WriteRow<rule>(writer.Pairs()));
        }
    }

    // Finds the columns of this row and moves on to the next; false when they are out of order.
    bool StepAll()
    {
        int32_t previous = INT32_MIN;
        bool sorted = true;
        for (PVXEdge *edge = active, *end = active + count; edge < end; ++edge) {
            const int32_t column = ColumnAt(edge->x);
            edge->x += edge->step;
            edge->column = column;
            sorted &= column >= previous;
            previous = column;
        }
        return sorted;
    }

    void Sort()
    {
        const auto byColumn = [](const PVXEdge& a, const PVXEdge& b) { return a.column < b.column; };
        int64_t moves = int64_t(count) * kFewEdges;
        for (int32_t i = 1; i < count; ++i) {
            if (!byColumn(active[i], active[i - 1]))
                continue;
            const PVXEdge edge = active[i];
            int32_t at = i;
            for (; at > 0 && byColumn(edge, active[at - 1]); --at)
                active[at] = active[at - 1];
            active[at] = edge;
            moves -= i - at;
            if (moves < 0) {
                std::sort(active, active + count, byColumn);
                return;
            }
        }
    }

    // A span border that meets the one before it joins or cancels it.
    template<PVXFillRule rule>
    int16_t* WriteRow(int16_t* out) const
    {
        constexpr int16_t kNowhere = INT16_MIN;
        out[-1] = kNowhere;
        int32_t winding = 0;
        for (const PVXEdge *edge = active, *end = active + count; edge < end; ++edge) {
            const int32_t before = winding;
            winding += edge->winding;
            if (rule == kNonZero && before != 0 && winding != 0)
                continue;
            const int16_t column = int16_t(edge->column);
            if (out[-1] == column)
                --out;
            else
                *out++ = column;
        }
        return out;
    }

    const PVXEdge* edges;
    const int32_t* firstInRow;
    PVXEdge* active;
    int32_t count = 0;
    const PVXRect16 bounds;
    SpanWriter writer;
    int32_t row;
};

// Lists the edges of every row by their first.
void LinkRows(EdgeTable& table, int32_t* firstInRow)
{
    std::fill_n(firstInRow, table.Bottom() - table.Top(), -1);
    PVXEdge* edges = table.Edges();
    for (int32_t i = 0; i < table.Count(); ++i) {
        int32_t& first = firstInRow[edges[i].next - table.Top()];
        edges[i].next = first;
        first = i;
    }
}

bool SweepEdges(EdgeTable& table, ScratchBlock& scratch, PVXFillRule rule, const PVXRect16& bounds, PVXRunSet& runs)
{
    if (table.Count() == 0)
        return runs.SetRectangle(kNoPixels);
    const int64_t rows = table.Bottom() - table.Top();
    const size_t edgeSize = size_t(table.Count()) * sizeof(PVXEdge);
    if (!scratch.Reserve(2 * edgeSize + size_t(rows) * sizeof(int32_t)))
        return false;
    // Each crossing gives at most one border of a span.
    PVXRunArray* array = runs.Prepare(int64_t(sizeof(PVXRunArray)) + 2 * (rows + 1 + table.CrossingCount()));
    if (!array)
        return false;
    auto* firstInRow = scratch.At<int32_t>(2 * edgeSize);
    LinkRows(table, firstInRow);
    Sweep sweep(table.Edges(), firstInRow, scratch.At<PVXEdge>(edgeSize), table.Top(), bounds, *array);
    sweep.Run(table.Bottom(), rule);
    return true;
}

// An upright rectangle drawn corner after corner.
bool IsUprightRectangle(const PVXSegment* s, int32_t count)
{
    if (count > 0 && s[count - 1].kind == kClosePath)
        --count;
    if (count == 5 && s[4].kind == kLineTo && s[4].Point() == s[0].Point())
        --count;
    if (count != 4 || s[0].kind != kMoveTo || s[1].kind != kLineTo || s[2].kind != kLineTo || s[3].kind != kLineTo)
        return false;
    return (s[0].x == s[1].x && s[1].y == s[2].y && s[2].x == s[3].x && s[3].y == s[0].y) ||
           (s[0].y == s[1].y && s[1].x == s[2].x && s[2].y == s[3].y && s[3].x == s[0].x);
}

PVXRect16 PixelsBetween(PVXPoint a, PVXPoint b, const PVXRect16& bounds)
{
    const auto column = [&](Fixed x) { return int16_t(std::clamp<int32_t>(FirstRowFrom(x), bounds.x0, bounds.x1)); };
    const auto row = [&](Fixed y) { return int16_t(std::clamp<int32_t>(FirstRowFrom(y), bounds.y0, bounds.y1)); };
    const PVXRect16 rect = {column(std::min(a.x, b.x)), row(std::min(a.y, b.y)), column(std::max(a.x, b.x)),
                            row(std::max(a.y, b.y))};
    return rect.IsEmpty() ? kNoPixels : rect;
}

// The border segments close the last subpath.
bool Convert(PVXRunSet& runs, const PVXSegment* segments, int32_t count, const PVXSegment* border, int32_t borderCount,
             PVXFillRule rule, const PVXRect16& bounds, void*& scratchSlot)
{
    ScratchBlock scratch(scratchSlot, runs.Memory());
    if (bounds.IsEmpty())
        return runs.SetRectangle(kNoPixels);
    if (rule == kThinLines)
        return ConvertThinLines(runs, segments, count, bounds, scratch);
    if (borderCount == 0 && IsUprightRectangle(segments, count))
        return runs.SetRectangle(PixelsBetween(segments[0].Point(), segments[2].Point(), bounds));
    EdgeTable table(scratch, bounds);
    return table.Add(segments, count) && table.Add(border, borderCount) && table.Close() &&
           SweepEdges(table, scratch, rule, bounds, runs);
}

} // namespace

bool ScanConvertSegments(PVXRunSet& runs, const PVXSegment* segments, int32_t count, PVXFillRule rule,
                         const PVXRect16& bounds, void*& scratch)
{
    const bool done = Convert(runs, segments, count, nullptr, 0, rule, bounds, scratch);
    if (!done)
        runs.Invalidate();
    return done;
}

bool ScanConvertPath(PVXRunSet& runs, const PVXPath& path, PVXFillRule rule, const PVXRect16& bounds, void*& scratch)
{
    PVXSegment border[PVXPath::kMostBorderSegments];
    const int32_t borderCount = path.BorderSegments(border);
    const bool done = Convert(runs, path.Segments(), path.SegmentCount(), border, borderCount, rule, bounds, scratch);
    if (!done)
        runs.Invalidate();
    return done;
}
