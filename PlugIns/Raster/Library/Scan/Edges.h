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
    EDGE_RISING = 0x4, // in the polygon's order; a span lies between a rising edge and one that is not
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
    int32_t lastRow;   // that it crosses
    float letsThrough; // what the polygon does at most, of what lies behind it
    NiFixedPoint top, bottom;
    NiEdge* nextPassed = nullptr;
};

// The values of an edge in one row.
struct NiRowValues {
    // Truncated deltas never carry a value past its end, so only rubbish can wrap around.
    NiFixed operator[](int i) const { return NiFixed(uint32_t(start[i]) + rows * uint32_t(deltas[i])); }

    const NiFixed* start;
    const NiFixed* deltas;
    uint32_t rows; // since the start
};

// A side of a polygon. Its values in its first row and their deltas follow it in the same block. Nothing in it changes,
// so that several rows can be painted at once.
struct PEN : NiEdge {
    static constexpr size_t BlockSize(int variables) { return sizeof(PEN) + 2 * variables * sizeof(NiFixed); }

    NiFixed* Values() { return reinterpret_cast<NiFixed*>(this + 1); }
    NiFixed* Deltas() { return Values() + format.size; }
    NiRowValues InRow(int row) { return {Values(), Deltas(), uint32_t(firstRow - row)}; }

    // Place and depth come from the ends, as truncated deltas add up: over thousands of rows, a long edge would get in
    // front of a short one that is nearer.
    double X(int row) const { return top.x + RowsBelowTop(row) * Step(&NiFixedPoint::x); }
    double Step(NiFixed NiFixedPoint::*axis) const // from one row to the next
    {
        return (double(bottom.*axis) - top.*axis) / (double(top.y) - bottom.y) * kNiFixedOne;
    }
    // Stays just short of the lower end: a face that ends in a row does not hide the one that it meets there.
    NiFixed Depth(int row) const
    {
        constexpr double kJustShort = 1 - 1e-9;
        return NiFixed(top.z + int64_t(RowsBelowTop(row) * Step(&NiFixedPoint::z) * kJustShort));
    }
    double RowsBelowTop(int row) const { return double(top.y) / kNiFixedOne - row; }

    uint32_t polygonId; // shared by an outline and its holes
    NiVertexFormat format;
    int32_t firstRow;
};

// A line, which in each row covers the way from its place in the row before.
struct LEN : NiEdge {
    void Start(const NiEdgeEnds& ends, int row);
    NiRowValues InRow(int row) const;
    NiRowValues Before(int row) const;
    NiFixed LeftX(int row) const { return std::min(InRow(row)[0], Before(row)[0]); }

    int32_t firstRow;
    NiFixed above[kNiPositionSize], start[kNiPositionSize], end[kNiPositionSize], deltas[kNiPositionSize];
};
