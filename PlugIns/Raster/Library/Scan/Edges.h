#pragma once

#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Library/Geometry/Vertex.h"

struct NiPrimitive;

// On the screen, where x and y count samples.
struct NiFixedPoint {
    NiFixed x, y, z;
};

enum NiEdgeFlag : uint16_t {
    EDGE_IS_LINE = 0x1,
    EDGE_FINISHED = 0x2,   // a line in its last row
    EDGE_RISING = 0x4,     // in the polygon's order; a span lies between a rising edge and one that is not
    EDGE_OVERRIDDEN = 0x8, // its span in this row begins at `overrideX`
    EDGE_BACK_FACING = 0x10,
    EDGE_OVERLAY = 0x20,
    EDGE_SEE_THROUGH = 0x40,
};

// Two projected vertices, the higher one first. They stay where they are.
struct NiEdgeEnds {
    NiEdgeEnds(const NiFixed* from, const NiFixed* to, int size);

    // The values at a row between the two, and their change from one row to the next.
    void NiInterpAtRow(int row, NiFixed* values, NiFixed* deltas) const;

    int size;
    bool rising;
    const NiFixed *top, *bottom;
};

struct NiEdge {
    bool Has(uint16_t anyOf) const { return (flags & anyOf) != 0; }

    NiPrimitive* primitive; // counted, also in its rayUseCount
    uint16_t flags;
    NiFixedPoint top, bottom;
};

// A side of a polygon. Its values in the current row and their deltas follow it in the same block.
struct PEN : NiEdge {
    static constexpr size_t BlockSize(int variables) { return sizeof(PEN) + 2 * variables * sizeof(NiFixed); }

    NiFixed* Values() { return reinterpret_cast<NiFixed*>(this + 1); }
    NiFixed* Deltas() { return Values() + format.size; }
    // One row down; x stays within 0 and `width`.
    void Bump(NiFixed width);

    uint32_t polygonId; // shared by an outline and its holes
    NiVertexFormat format;
    NiFixed overrideX;
};

// A line, which in each row covers the way from its place in the row before.
struct LEN : NiEdge {
    void Start(const NiEdgeEnds& ends, int row);
    void Bump(int row);
    NiFixed LeftX() const { return std::min(current[0], previous[0]); }

    NiFixed current[kNiPositionSize], previous[kNiPositionSize], deltas[kNiPositionSize];
};
