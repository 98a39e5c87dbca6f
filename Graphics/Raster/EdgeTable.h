#pragma once

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/ScratchBlock.h"
#include "Graphics/Raster/Segment.h"

#include <span>

// An outline in two pieces: a path, and what closes it beyond the device range.
struct Outline {
    std::span<const PVXSegment> path, border;
};

// A line between two rows of pixel centres, as the sweep needs it.
struct PVXEdge {
    int64_t x; // in its first row, moved by kToFirstPixel
    int64_t step;
    int32_t first;   // its first row
    int32_t next;    // the next edge that begins in the same row, or -1
    int32_t last;    // the row behind its last
    int32_t winding; // 1 for a line that goes down, -1 for one that goes up
};

// The edges of a path that meet the rows of the bounds.
class EdgeTable {
public:
    EdgeTable(ScratchBlock& scratch, const PVXRect16& bounds) : scratch(scratch), bounds(bounds) {}

    // False when memory is exhausted.
    bool Add(const Outline& outline);
    // With x and y exchanged, so that the rows are the columns of the outline.
    bool AddExchanged(const Outline& outline);

    // At least so many edges the path will become. Curves are not counted.
    int32_t CountLines(std::span<const PVXSegment> path) const;

    int32_t Count() const { return count; }
    int32_t Top() const { return top; }
    int32_t Bottom() const { return bottom; }
    // How many rows all edges cross together.
    int64_t CrossingCount() const { return crossings; }
    PVXEdge* Edges() const { return scratch.At<PVXEdge>(0); }

private:
    template<class PointOf>
    bool Add(std::span<const PVXSegment> segments, PointOf pointOf);
    bool Close() { return AddLine(current, start); }
    bool Reserve(int32_t more) { return scratch.Reserve((size_t(count) + size_t(more)) * sizeof(PVXEdge)); }
    bool AddLine(PVXPoint from, PVXPoint to);
    bool AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3);
    void PutLine(PVXPoint from, PVXPoint to);
    bool MissesBounds(const PVXPoint curve[4]) const;

    ScratchBlock& scratch;
    const PVXRect16 bounds;
    PVXPoint current = {0, 0};
    PVXPoint start = {0, 0};
    int32_t count = 0;
    int32_t top = INT32_MAX;
    int32_t bottom = INT32_MIN;
    int64_t crossings = 0;
};
