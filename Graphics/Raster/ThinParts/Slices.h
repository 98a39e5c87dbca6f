#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/ScanConvert.h"

#include <span>

// Where an edge crosses a line of pixel middles: a row, or a column.
struct Crossing {
    int32_t at;   // 16.16, moved by kToFirstPixel
    int32_t step; // from there to the next line; its lowest bit tells which way the edge goes
};

// What such a line has of a shape.
struct Slice {
    Crossing begin, end;

    // The pixels whose middle it covers.
    int32_t FirstPixel() const { return begin.at >> 16; }
    int32_t EndPixel() const { return end.at >> 16; }
    bool IsBetweenMiddles() const { return FirstPixel() == EndPixel(); }
    int64_t Width() const { return int64_t(end.at) - begin.at; }
};

// The slices of a shape, line by line and in order. They lie in scratch memory, behind the edges.
class Slices {
public:
    Slices(ScratchBlock& scratch, const EdgeTable& table) : scratch(scratch), table(table) {}

    // False when there is no memory.
    bool Cut(PVXFillRule rule);

    int32_t Top() const { return table.Top(); }
    int32_t Bottom() const { return table.Bottom(); }
    std::span<const PVXEdge> Edges() const { return {table.Edges(), size_t(table.Count())}; }
    std::span<const Slice> Line(int32_t line) const
    {
        if (line < Top() || line >= Bottom())
            return {};
        const Range& range = Ranges()[line - Top()];
        return {reinterpret_cast<const Slice*>(Crossings() + range.first), size_t(range.end - range.first) / 2};
    }

private:
    struct Range {
        int32_t first, end; // of the line's crossings
    };

    Range* Ranges() const { return scratch.At<Range>(size_t(table.Count()) * sizeof(PVXEdge)); }
    Crossing* Crossings() const { return reinterpret_cast<Crossing*>(Ranges() + (table.Bottom() - table.Top()) + 1); }
    void ListByLine();
    Crossing* JoinSlices(Crossing* first, Crossing* end, PVXFillRule rule) const;

    ScratchBlock& scratch;
    const EdgeTable& table;
};
