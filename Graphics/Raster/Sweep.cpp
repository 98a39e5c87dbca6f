#include "Graphics/Raster/Sweep.h"

#include "Graphics/Raster/StepColumns.h"

namespace {

// Rows of two edges that are looked at together.
constexpr int32_t kRowsAtOnce = 32;
// When more edges do not keep their order until the next one begins or ends, they may do so for a few rows. Many edges
// soon change places.
constexpr int32_t kFewRows = 8;
constexpr int32_t kMostSteadyEdges = 24;
// After that has failed it is not worth another try at once.
constexpr int32_t kUnsteadyRows = 4;
// Edges looked at in a row for each that crosses it, to find those that go on where others end. Where thousands end and
// begin at once, sorting is cheaper.
constexpr int32_t kTriesForEdge = 16;

// Whether the edge bounds a span: the winding to its left, or to its right, is 0.
bool IsBorder(int32_t& winding, int32_t change)
{
    const int32_t before = winding;
    winding += change;
    return before == 0 || winding == 0;
}

// A border that meets the one before it joins two spans or leaves nothing of one. Returns the new end.
int16_t* JoinSpans(int16_t* pairs, const int16_t* end)
{
    constexpr int16_t kNowhere = INT16_MIN;
    int16_t* out = pairs;
    out[-1] = kNowhere;
    for (const int16_t* border = pairs; border < end; ++border) {
        const int16_t column = *border;
        if (out[-1] == column)
            --out;
        else
            *out++ = column;
    }
    return out;
}

} // namespace

size_t Sweep::RoomFor(const EdgeTable& table)
{
    return (size_t(table.Count()) + kStepPadding) * kRoomForEdge +
           size_t(table.Bottom() - table.Top() + 1) * sizeof(int32_t);
}

int64_t Sweep::MostRunBytes(const EdgeTable& table, const PVXRect16& bounds)
{
    // A row has its count and at most one border for each crossing, or for each column. Before those that meet are
    // joined there may be as many as edges.
    const int64_t rows = table.Bottom() - table.Top();
    const int64_t borders = std::min(table.CrossingCount(), rows * (bounds.Width() + 1)) + table.Count();
    return int64_t(sizeof(PVXRunArray)) + (rows + borders + kStepPadding) * int64_t(sizeof(int16_t));
}

Sweep::Sweep(const EdgeTable& table, void* room, const PVXRect16& bounds, PVXRunArray& runs)
    : edges(table.Edges()),
      edgeCount(table.Count()),
      bottom(table.Bottom()),
      bounds(bounds),
      writer(runs, table.Top()),
      row(table.Top())
{
    const int32_t active = edgeCount + kStepPadding;
    x = static_cast<int64_t*>(room);
    step = x + active;
    last = reinterpret_cast<int32_t*>(step + active);
    winding = last + active;
    firstInRow = winding + active - row;
    columns = reinterpret_cast<int16_t*>(firstInRow + bottom + 1);
}

void Sweep::Run(PVXFillRule rule)
{
    ListByFirstRow();
    while (row < bottom) {
        TakeIn();
        const int32_t stop = FindNextChange();
        if (count == 0)
            writer.SkipRows(stop - row);
        else if (count == 2)
            WritePairRows(stop);
        else if (rule == kEvenOdd)
            WriteRows<kEvenOdd>(stop);
        else
            WriteRows<kNonZero>(stop);
        row = stop;
        if (row == firstEnd)
            DropEnded();
    }
    writer.Finish();
}

void Sweep::ListByFirstRow()
{
    std::fill(firstInRow + row, firstInRow + bottom, -1);
    for (int32_t i = 0; i < edgeCount; ++i) {
        int32_t& first = firstInRow[edges[i].first];
        edges[i].next = first;
        first = i;
    }
}

void Sweep::TakeIn()
{
    for (int32_t i = firstInRow[row]; i >= 0; i = edges[i].next)
        Put(edges[i], count++);
}

inline void Sweep::Put(const PVXEdge& edge, int32_t at)
{
    x[at] = edge.x;
    step[at] = edge.step;
    last[at] = edge.last;
    winding[at] = edge.winding;
    firstEnd = std::min(firstEnd, edge.last);
}

// An edge that begins where another has ended takes its place, and so is in order already.
void Sweep::DropEnded()
{
    int32_t kept = 0;
    const int64_t mostTries = tries + int64_t(count) * kTriesForEdge;
    firstEnd = INT32_MAX;
    for (int32_t i = 0; i < count; ++i) {
        if (last[i] == row) {
            const int32_t successor = TakeSuccessor(x[i], mostTries);
            if (successor >= 0)
                Put(edges[successor], kept++);
            continue;
        }
        x[kept] = x[i];
        step[kept] = step[i];
        last[kept] = last[i];
        winding[kept] = winding[i];
        firstEnd = std::min(firstEnd, last[i]);
        ++kept;
    }
    count = kept;
}

// Takes an edge that begins near there in this row from the list, if it is found before the tries are used up.
int32_t Sweep::TakeSuccessor(int64_t endX, int64_t mostTries)
{
    constexpr int32_t kNear = 4; // columns; the end is a row further on than the line goes
    if (row == bottom)
        return -1;
    for (int32_t* link = &firstInRow[row]; *link >= 0 && tries < mostTries; link = &edges[*link].next) {
        ++tries;
        const int32_t edge = *link;
        if (std::abs(WholeColumn(edges[edge].x) - WholeColumn(endX)) < kNear) {
            *link = edges[edge].next;
            return edge;
        }
    }
    return -1;
}

// The row where an edge begins or ends next.
int32_t Sweep::FindNextChange() const
{
    const int32_t stop = std::min(firstEnd, bottom);
    int32_t next = row + 1;
    while (next < stop && firstInRow[next] < 0)
        ++next;
    return next;
}

// Two edges leave one span in a row whatever the rule.
void Sweep::WritePairRows(int32_t stop)
{
    SpanWriter rows = writer; // a copy stays in registers
    int64_t x0 = x[0], x1 = x[1];
    const int64_t step0 = step[0], step1 = step[1];
    for (int32_t left = stop - row; left > 0; left -= kRowsAtOnce) {
        const int32_t n = std::min(left, kRowsAtOnce);
        const int64_t end0 = x0 + step0 * (n - 1), end1 = x1 + step1 * (n - 1);
        if (AreApart(x0, x1) && AreApart(end0, end1))
            rows.AddRows(n, x0, step0, x1, step1);
        else if (AreApart(x1, x0) && AreApart(end1, end0))
            rows.AddRows(n, x1, step1, x0, step0);
        else
            AddRowByRow(rows, n, x0, step0, x1, step1);
        x0 = Stepped(end0, step0);
        x1 = Stepped(end1, step1);
    }
    x[0] = x0;
    x[1] = x1;
    writer = rows;
}

// Edges that are so in two rows are so in all between.
bool Sweep::AreApart(int64_t x0, int64_t x1) const
{
    return x1 - x0 >= kColumn && WholeColumn(x0) >= bounds.x0 && WholeColumn(x1) <= bounds.x1;
}

void Sweep::AddRowByRow(SpanWriter& rows, int32_t n, int64_t x0, int64_t step0, int64_t x1, int64_t step1) const
{
    for (; n > 0; --n) {
        const int32_t a = std::clamp<int32_t>(WholeColumn(x0), bounds.x0, bounds.x1);
        const int32_t b = std::clamp<int32_t>(WholeColumn(x1), bounds.x0, bounds.x1);
        rows.AddRow(std::min(a, b), std::max(a, b));
        x0 = Stepped(x0, step0);
        x1 = Stepped(x1, step1);
    }
}

// Once the edges are in order they often stay so for a while, or even until the next change.
template<PVXFillRule rule>
void Sweep::WriteRows(int32_t stop)
{
    SpanWriter rows = writer;
    for (int32_t left = stop - row, n = 0; left > 0; left -= n) {
        n = SteadyRows(left);
        if (n > 0) {
            WriteSteadyRows<rule>(rows, n);
            continue;
        }
        n = std::min(left, kUnsteadyRows);
        for (int32_t i = 0; i < n; ++i)
            WriteRow<rule>(rows);
    }
    writer = rows;
}

template<PVXFillRule rule>
inline void Sweep::WriteRow(SpanWriter& rows)
{
    int16_t* const pairs = rows.Pairs();
    // Under the even-odd rule the columns are the spans, when no two are the same.
    int16_t* const place = rule == kEvenOdd ? pairs : columns;
    const ColumnOrder order = StepColumns(x, step, count, bounds.x0, bounds.x1, place);
    if (order == ColumnOrder::mixed)
        Sort(place);
    int16_t* const end = WriteSpans<rule>(place, pairs);
    rows.EndRow(order == ColumnOrder::apart ? end : JoinSpans(pairs, end));
}

// How many of the next rows, if any, can be written alike.
int32_t Sweep::SteadyRows(int32_t left) const
{
    if (StayInOrder(left))
        return left;
    return left > kFewRows && StayInOrder(kFewRows) ? kFewRows : 0;
}

// Whether the next rows have all edges in the order of now, each in a column of its own and inside the bounds.
bool Sweep::StayInOrder(int32_t rowCount) const
{
    if (count > kMostSteadyEdges)
        return false;
    const int64_t steps = rowCount - 1;
    const auto lastX = [&](int32_t i) { return x[i] + step[i] * steps; };
    if (WholeColumn(std::min(x[0], lastX(0))) < bounds.x0 ||
        WholeColumn(std::max(x[count - 1], lastX(count - 1))) > bounds.x1)
        return false;
    for (int32_t i = 1; i < count; ++i)
        if (x[i] - x[i - 1] < kColumn || lastX(i) - lastX(i - 1) < kColumn)
            return false;
    return true;
}

// The same edges bound the spans in each of these rows.
template<PVXFillRule rule>
void Sweep::WriteSteadyRows(SpanWriter& rows, int32_t rowCount)
{
    int64_t borderX[kMostSteadyEdges + kStepPadding], borderStep[kMostSteadyEdges + kStepPadding];
    int32_t borders = 0, sum = 0;
    for (int32_t i = 0; i < count; ++i) {
        if (rule == kEvenOdd || IsBorder(sum, winding[i])) {
            borderX[borders] = x[i];
            borderStep[borders++] = step[i];
        }
        x[i] = Stepped(x[i], int64_t(uint64_t(step[i]) * uint64_t(rowCount)));
    }
    const auto writeRow = [&](int16_t* pairs) {
        StepColumns(borderX, borderStep, borders, bounds.x0, bounds.x1, pairs);
    };
    if (std::all_of(borderStep, borderStep + borders, [](int64_t way) { return way == 0; }))
        rows.AddSameRows(rowCount, borders / 2, writeRow);
    else
        rows.AddRowsOfPairs(rowCount, borders / 2, writeRow);
}

template<PVXFillRule rule>
int16_t* Sweep::WriteSpans(const int16_t* from, int16_t* out) const
{
    if (rule == kEvenOdd)
        return out + count;
    int32_t sum = 0;
    for (int32_t i = 0; i < count; ++i) {
        *out = from[i];
        out += IsBorder(sum, winding[i]);
    }
    return out;
}

// From row to row little changes, so each edge that is out of place looks for it among its neighbours.
void Sweep::Sort(int16_t* place)
{
    const int32_t n = count;
    int64_t moves = int64_t(n) * 16;
    for (int32_t i = 1; i < n && moves >= 0; ++i) {
        if (place[i] < place[i - 1])
            moves -= i - MoveLeft(place, i);
    }
    if (moves < 0)
        SortMany(place);
}

// Returns where the edge came to stand.
int32_t Sweep::MoveLeft(int16_t* place, int32_t at)
{
    const int16_t column = place[at];
    const int64_t edgeX = x[at], edgeStep = step[at];
    const int32_t edgeLast = last[at], edgeWinding = winding[at];
    do {
        place[at] = place[at - 1];
        x[at] = x[at - 1];
        step[at] = step[at - 1];
        last[at] = last[at - 1];
        winding[at] = winding[at - 1];
        --at;
    } while (at > 0 && column < place[at - 1]);
    place[at] = column;
    x[at] = edgeX;
    step[at] = edgeStep;
    last[at] = edgeLast;
    winding[at] = edgeWinding;
    return at;
}

// For when thousands of edges begin or cross at once: exchanges over a distance that shrinks.
void Sweep::SortMany(int16_t* place)
{
    for (int32_t gap = count / 2; gap > 0; gap = gap == 2 ? 1 : int32_t(gap / 2.2)) {
        for (int32_t i = gap; i < count; ++i) {
            for (int32_t at = i; at >= gap && place[at] < place[at - gap]; at -= gap) {
                std::swap(place[at], place[at - gap]);
                std::swap(x[at], x[at - gap]);
                std::swap(step[at], step[at - gap]);
                std::swap(last[at], last[at - gap]);
                std::swap(winding[at], winding[at - gap]);
            }
        }
    }
}
