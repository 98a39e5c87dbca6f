#include "Graphics/Raster/BorderGrid.h"

#include <bit>
#include <cstring>

namespace {

// More cells for each crossing would take longer to clear than they save.
constexpr int32_t kMostCellsForCrossing = 32;
// Above so many rows for an edge it pays to keep the edges in order instead.
constexpr int32_t kTallEdge = 16;
// The change in a cell must fit, even if all edges met there.
constexpr int32_t kMostEdges = INT16_MAX;

int32_t RowCount(const EdgeTable& table)
{
    return table.Bottom() - table.Top();
}

// One more than columns, for borders behind the last.
int32_t CellCount(const EdgeTable& table)
{
    return table.Right() - table.Left() + 1;
}

int32_t WordCount(const EdgeTable& table)
{
    return (CellCount(table) + 63) / 64;
}

} // namespace

bool BorderGrid::Suits(const EdgeTable& table, PVXFillRule)
{
    return table.Count() <= kMostEdges &&
           int64_t(RowCount(table)) * CellCount(table) <= table.CrossingCount() * kMostCellsForCrossing &&
           table.CrossingCount() <= int64_t(table.Count()) * kTallEdge &&
           table.CrossingCount() > 2 * int64_t(RowCount(table));
}

size_t BorderGrid::RoomFor(const EdgeTable& table, PVXFillRule rule)
{
    const size_t bits = size_t(RowCount(table)) * size_t(WordCount(table)) * sizeof(uint64_t);
    return bits + (rule == kNonZero ? size_t(RowCount(table)) * size_t(CellCount(table)) * sizeof(int16_t) : 0);
}

BorderGrid::BorderGrid(const EdgeTable& table, void* room, PVXRunArray& runs)
    : table(table),
      rows(RowCount(table)),
      cells(CellCount(table)),
      words(WordCount(table)),
      marked(static_cast<uint64_t*>(room)),
      changes(reinterpret_cast<int16_t*>(marked + size_t(rows) * size_t(words))),
      writer(runs, table.Top())
{
}

void BorderGrid::Run(PVXFillRule rule)
{
    std::memset(marked, 0, RoomFor(table, rule));
    if (rule == kEvenOdd)
        Fill<kEvenOdd>();
    else
        Fill<kNonZero>();
}

template<PVXFillRule rule>
void BorderGrid::Fill()
{
    const PVXEdge* edges = table.Edges();
    for (int32_t i = 0; i < table.Count(); ++i)
        Mark<rule>(edges[i]);
    SpanWriter out = writer; // a copy stays in registers
    for (int32_t row = 0; row < rows; ++row)
        out.EndRow(ReadRow<rule>(row, out.Pairs()));
    out.Finish();
}

template<PVXFillRule rule>
void BorderGrid::Mark(const PVXEdge& edge)
{
    const int32_t left = table.Left(), right = table.Right();
    uint64_t* bits = marked + size_t(edge.first - table.Top()) * size_t(words);
    int16_t* change = changes + size_t(edge.first - table.Top()) * size_t(cells);
    int64_t x = edge.x;
    for (int32_t n = edge.last - edge.first; n > 0; --n) {
        const int32_t cell = std::clamp(WholeColumn(x), left, right) - left;
        const uint64_t bit = uint64_t(1) << (cell & 63);
        if (rule == kEvenOdd) {
            bits[cell >> 6] ^= bit;
        } else {
            bits[cell >> 6] |= bit;
            change[cell] = int16_t(change[cell] + edge.winding);
            change += cells;
        }
        bits += words;
        x = Stepped(x, edge.step);
    }
}

template<PVXFillRule rule>
int16_t* BorderGrid::ReadRow(int32_t row, int16_t* out) const
{
    const uint64_t* bits = marked + size_t(row) * size_t(words);
    const int16_t* change = changes + size_t(row) * size_t(cells);
    int32_t winding = 0;
    for (int32_t word = 0; word < words; ++word) {
        for (uint64_t left = bits[word]; left != 0; left &= left - 1) {
            const int32_t cell = word * 64 + std::countr_zero(left);
            *out = int16_t(table.Left() + cell);
            if (rule == kEvenOdd) {
                ++out;
                continue;
            }
            const bool outside = winding == 0;
            winding += change[cell];
            out += outside != (winding == 0);
        }
    }
    return out;
}
