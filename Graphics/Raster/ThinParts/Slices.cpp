/*
 * Cuts a shape into slices, the stretches of a line that lie inside it. Cut reserves room behind
 * the edges for a range per line and for the crossings, and ListByLine puts the crossings of the
 * edges under their lines. Each line is then sorted, and JoinSlices keeps those crossings that
 * bound a slice under the fill rule. Line gives slices only after Cut has returned true.
 */
#include "Graphics/Raster/ThinParts/Slices.h"

#include "Graphics/Raster/SortLine.h"

namespace {

// What is thinner, or farther apart, comes from rounding: in units of 16.16.
constexpr int32_t kNothing = 16;
constexpr int kToFixedBits = kColumnBits - 16;

// How its crossings go on.
int32_t StepOf(const PVXEdge& edge)
{
    constexpr int64_t kFlat = 8000 * kColumn; // such edges hardly cross the next line
    const int32_t step = int32_t(std::clamp(edge.step, -kFlat, kFlat) >> kToFixedBits);
    return (step & ~1) | (edge.winding > 0);
}

} // namespace

bool Slices::Cut(PVXFillRule rule)
{
    if (table.Count() == 0)
        return true;
    // One range more than there are lines, since an edge that ends at Bottom() is taken off at
    // that index.
    const size_t lines = size_t(Bottom() - Top()) + 1;
    if (!scratch.Reserve(size_t(table.Count()) * sizeof(PVXEdge) + lines * sizeof(Range) +
                         size_t(table.CrossingCount()) * sizeof(Crossing)))
        return false;
    ListByLine();
    for (Range* range = Ranges(); range < Ranges() + lines - 1; ++range) {
        Crossing* const first = Crossings() + range->first;
        SortLine(first, Crossings() + range->end, [](const Crossing& a, const Crossing& b) { return a.at < b.at; });
        range->end = int32_t(JoinSlices(first, Crossings() + range->end, rule) - Crossings());
    }
    return true;
}

void Slices::ListByLine()
{
    Range* const ranges = Ranges();
    const int32_t lines = Bottom() - Top();
    std::fill_n(ranges, lines + 1, Range{0, 0});
    for (const PVXEdge* edge = table.Edges(); edge < table.Edges() + table.Count(); ++edge) {
        ++ranges[edge->first - Top()].end;
        --ranges[edge->last - Top()].end;
    }
    for (int32_t line = 0, crossing = 0, before = 0; line < lines; ++line) {
        crossing += ranges[line].end;
        ranges[line].first = ranges[line].end = before;
        before += crossing;
    }
    Crossing* const crossings = Crossings();
    for (const PVXEdge* edge = table.Edges(); edge < table.Edges() + table.Count(); ++edge) {
        int64_t x = edge->x;
        const int32_t step = StepOf(*edge);
        for (Range* range = ranges + edge->first - Top(); range < ranges + edge->last - Top(); ++range) {
            crossings[range->end++] = {int32_t(x >> kToFixedBits), step};
            x = Stepped(x, edge->step);
        }
    }
}

// Leaves the crossings where slices begin and end, in turn. Returns their end.
Crossing* Slices::JoinSlices(Crossing* first, Crossing* end, PVXFillRule rule) const
{
    Crossing* out = first;
    int32_t winding = 0;
    for (Crossing* next = first; next < end; ++next) {
        const bool wasOutside = winding == 0;
        winding = rule == kEvenOdd ? !winding : winding + (next->step & 1 ? 1 : -1);
        if (wasOutside == (winding == 0))
            continue;
        // Under even-odd, crossings at 0, 65536, 65546 and 131072 leave one slice from 0 to
        // 131072: the third lies 10 behind the second, so both go. Kept crossings thus still
        // alternate between begin and end, which Line needs to read them in pairs.
        if (out > first && int64_t(next->at) - out[-1].at <= kNothing)
            --out; // no slice, or no space between two
        else
            *out++ = *next;
    }
    return out;
}
