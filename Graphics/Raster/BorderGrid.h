#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/ScanConvert.h"

// Fills small and intricate shapes: every edge marks the cells where it crosses the rows, in any order, and the marks
// of a row, read from left to right, are the borders of its spans. There is no order of edges to keep up.
class BorderGrid {
public:
    BorderGrid(const EdgeTable& table, const PVXRect16& bounds, PVXFillRule rule);

    // Whether this is the quicker way.
    bool Suits() const;
    // What it needs in scratch memory.
    size_t RoomFor(PVXFillRule rule) const;
    void Fill(PVXFillRule rule, void* room, PVXRunArray& runs);

private:
    void FindColumns(const PVXRect16& bounds);
    template<PVXFillRule rule>
    void MarkAndRead(PVXRunArray& runs);
    template<PVXFillRule rule>
    void Mark(const PVXEdge& edge);
    template<PVXFillRule rule>
    int16_t* ReadRow(int32_t row, int16_t* out) const;

    const EdgeTable& table;
    const int32_t rows;
    bool dense;       // with many short edges, and more than two in a row
    int32_t left = 0; // columns, the last one for borders only
    int32_t right = 0;
    int32_t cells = 0;          // in a row
    int32_t words = 0;          // in a row
    uint64_t* marked = nullptr; // a bit for each cell
    int16_t* changes = nullptr; // of the winding number in each cell
};
