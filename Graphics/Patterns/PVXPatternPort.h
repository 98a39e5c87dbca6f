#pragma once

#include "Graphics/Lists/PVXDisplayListPort.h"
#include "Graphics/Patterns/CellGrid.h"

// The display list of one cell, which other ports repeat as their paint: from a tile (PVXPatternTile.h), or cell by
// cell.
class PVXPatternPort final : public PVXDisplayListPort {
public:
    PVXPatternPort(const PVXMemRecord& memory, const PVXRect& bounds, const PVXPoint& step, uint32_t flags);
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    // The pattern that the state paints with, or null; and from its space to the device.
    static PVXPatternPort* Of(const PVXGState& state);
    static PVXMatrix MatrixIn(const PVXGState& state);

    CellGrid GridUnder(const PVXMatrix& matrix) const { return {bounds, step, matrix}; }
    bool IsUncolored() const { return !recordsColors; }

    // Plays every cell that meets the device area; the target's clip gives them their shape. More cells than anybody
    // could wait for are an error of the target.
    void PaintCells(const PVXRect& area, const PVXMatrix& matrix, PVXPort& target);
    // Plays one cell, moved on the device.
    void PaintCell(const PVXMatrix& matrix, double dx, double dy, PVXPort& target);

private:
    void BeginCells(PVXGState& state) const;

    const PVXRect bounds; // both in pattern space
    const PVXPoint step;
};
