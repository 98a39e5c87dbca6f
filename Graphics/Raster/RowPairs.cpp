/*
 * Takes the span of each row straight from its two crossings, with no sorting or sweep. Every edge
 * leaves its columns in a small record per row, in scratch memory that Fill clears first, and only
 * when all edges are in does a writer turn the records into runs. A third crossing in a row ends
 * the attempt before that.
 */
#include "Graphics/Raster/RowPairs.h"

#include "Graphics/Raster/SpanWriter.h"

// Above so many rows for an edge the two are soon in order, and a sweep costs less.
constexpr int32_t kTallEdge = 8;

RowPairs::RowPairs(const EdgeTable& table, const PVXRect16& bounds)
    : table(table),
      bounds(bounds),
      rowCount(table.Bottom() - table.Top())
{
}

bool RowPairs::Suits() const
{
    return table.CrossingCount() <= 2 * int64_t(rowCount) &&
           table.CrossingCount() <= int64_t(table.Count()) * kTallEdge;
}

bool RowPairs::Fill(void* room, PVXRunArray& runs) const
{
    Row* const rows = static_cast<Row*>(std::memset(room, 0, Room()));
    for (const PVXEdge* edge = table.Edges(); edge < table.Edges() + table.Count(); ++edge) {
        if (!Mark(*edge, rows + edge->first - table.Top()))
            return false;
    }
    SpanWriter writer(runs, table.Top());
    for (const Row* row = rows; row < rows + rowCount; ++row)
        writer.AddRow(std::min(row->columns[0], row->columns[1]), std::max(row->columns[0], row->columns[1]));
    writer.Finish();
    return true;
}

bool RowPairs::Mark(const PVXEdge& edge, Row* row) const
{
    int64_t x = edge.x;
    for (int32_t left = edge.last - edge.first; left > 0; --left, ++row) {
        if (row->crossings == 2)
            return false;
        // The clamp makes the column fit int16_t; two crossings left of the bounds both become
        // bounds.x0, a span of width 0.
        row->columns[row->crossings++] = int16_t(std::clamp<int32_t>(WholeColumn(x), bounds.x0, bounds.x1));
        x = Stepped(x, edge.step);
    }
    return true;
}
