#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/ScanConvert.h"
#include "Graphics/Raster/SpanWriter.h"

// Fills small and intricate shapes: every edge marks the cells where it crosses the rows, in any order, and the marks
// of a row, read from left to right, are the borders of its spans. There is no order of edges to keep up.
class BorderGrid {
public:
    // Whether this way is the quicker one.
    static bool Suits(const EdgeTable& table, PVXFillRule rule);
    // What it needs in scratch memory.
    static size_t RoomFor(const EdgeTable& table, PVXFillRule rule);

    BorderGrid(const EdgeTable& table, void* room, PVXRunArray& runs);
    void Run(PVXFillRule rule);

private:
    template<PVXFillRule rule>
    void Fill();
    template<PVXFillRule rule>
    void Mark(const PVXEdge& edge);
    template<PVXFillRule rule>
    int16_t* ReadRow(int32_t row, int16_t* out) const;

    const EdgeTable& table;
    const int32_t rows;
    const int32_t cells;    // in a row
    const int32_t words;    // in a row
    uint64_t* const marked; // a bit for each cell
    int16_t* const changes; // of the winding number in each cell
    SpanWriter writer;
};
