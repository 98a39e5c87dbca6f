/*
 * Finds the spans of a shape without sorting its edges. The constructor judges whether edges are
 * short and many, and only then works out the columns, so Suits has to agree before RoomFor and
 * Fill are used. Fill clears the caller's memory, lets every edge mark one cell in each row it
 * crosses, and then reads the rows from top to bottom into the runs.
 */
#include "Graphics/Raster/BorderGrid.h"

#include "Graphics/Raster/SpanWriter.h"

#include <bit>
#include <cstring>

namespace {

// More cells for each crossing would take longer to clear than they save.
constexpr int32_t kMostCellsForCrossing = 32;
// Above so many rows for an edge it pays to keep the edges in order instead. Marks without winding numbers are cheap.
constexpr int32_t kTallEdge = 24;
constexpr int32_t kTallEvenOddEdge = 48;
// The change in a cell must fit, even if all edges met there.
constexpr int32_t kMostEdges = INT16_MAX;

} // namespace

BorderGrid::BorderGrid(const EdgeTable& table, const PVXRect16& bounds, PVXFillRule rule)
    : table(table),
      rows(table.Bottom() - table.Top()),
      dense(table.Count() <= kMostEdges && table.CrossingCount() > 2 * int64_t(rows) &&
            table.CrossingCount() <= int64_t(table.Count()) * (rule == kEvenOdd ? kTallEvenOddEdge : kTallEdge))
{
    if (dense)
        FindColumns(bounds);
}

void BorderGrid::FindColumns(const PVXRect16& bounds)
{
    int64_t lowest = INT64_MAX, highest = INT64_MIN;
    const PVXEdge* edges = table.Edges();
    for (int32_t i = 0; i < table.Count(); ++i) {
        // An edge is straight, so its ends are its extremes. The last row is not part of it, which
        // makes last - first - 1 steps.
        const int64_t begin = edges[i].x, end = begin + edges[i].step * (edges[i].last - edges[i].first - 1);
        lowest = std::min(lowest, std::min(begin, end));
        highest = std::max(highest, std::max(begin, end));
    }
    left = std::clamp<int32_t>(WholeColumn(lowest), bounds.x0, bounds.x1);
    right = std::clamp<int32_t>(WholeColumn(highest), bounds.x0, bounds.x1);
    cells = right - left + 1;
    // Rounded up to whole words: 70 cells take two.
    words = (cells + 63) / 64;
}

bool BorderGrid::Suits() const
{
    // Twenty rows of 100 cells are 2000 to clear, which takes at least 63 crossings to be worth
    // it.
    return dense && int64_t(rows) * cells <= table.CrossingCount() * kMostCellsForCrossing;
}

size_t BorderGrid::RoomFor(PVXFillRule rule) const
{
    // For ten rows of 70 cells this is 160 bytes with even-odd, and 1560 with winding numbers, at
    // two bytes more for each cell.
    const size_t rowBytes = size_t(words) * sizeof(uint64_t) + (rule == kNonZero ? size_t(cells) * sizeof(int16_t) : 0);
    return size_t(rows) * rowBytes;
}

void BorderGrid::Fill(PVXFillRule rule, void* room, PVXRunArray& runs)
{
    std::memset(room, 0, RoomFor(rule));
    marked = static_cast<uint64_t*>(room);
    // The words come first as they need the stricter alignment. With even-odd this points to the
    // end of the room and is never read or written through.
    changes = reinterpret_cast<int16_t*>(marked + size_t(rows) * size_t(words));
    if (rule == kEvenOdd)
        MarkAndRead<kEvenOdd>(runs);
    else
        MarkAndRead<kNonZero>(runs);
}

template<PVXFillRule rule>
void BorderGrid::MarkAndRead(PVXRunArray& runs)
{
    const PVXEdge* edges = table.Edges();
    for (int32_t i = 0; i < table.Count(); ++i)
        Mark<rule>(edges[i]);
    SpanWriter writer(runs, table.Top());
    for (int32_t row = 0; row < rows; ++row)
        writer.EndRow(ReadRow<rule>(row, writer.Pairs()));
    writer.Finish();
}

template<PVXFillRule rule>
void BorderGrid::Mark(const PVXEdge& edge)
{
    uint64_t* bits = marked + size_t(edge.first - table.Top()) * size_t(words);
    int16_t* change = changes + size_t(edge.first - table.Top()) * size_t(cells);
    int64_t x = edge.x;
    for (int32_t n = edge.last - edge.first; n > 0; --n) {
        // Crossings beyond the sides are moved to the outermost cells, not dropped, because they
        // still decide what is inside further right.
        const int32_t cell = std::clamp(WholeColumn(x), left, right) - left;
        const uint64_t bit = uint64_t(1) << (cell & 63);
        if (rule == kEvenOdd) {
            // Two borders in one cell cancel out, as an even number changes nothing.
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
        // Takes the marks from the lowest bit up, which is from left to right, and removes each
        // one in turn.
        for (uint64_t rest = bits[word]; rest != 0; rest &= rest - 1) {
            const int32_t cell = word * 64 + std::countr_zero(rest);
            *out = int16_t(left + cell);
            if (rule == kEvenOdd) {
                ++out;
                continue;
            }
            // A cell is a border only where the winding number leaves zero or returns to it;
            // otherwise the next one overwrites it. Changes of +1, +1, -1 and -1 in cells 3, 5, 8
            // and 10 leave 3 and 10.
            const bool outside = winding == 0;
            winding += change[cell];
            out += outside != (winding == 0);
        }
    }
    return out;
}
