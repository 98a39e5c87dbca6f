#pragma once

#include "Graphics/Raster/LineStepper.h"
#include "Graphics/Raster/RunArray.h"
#include "Graphics/Raster/Segment.h"

#include <span>

// A shape without gaps has as many crossings as its pixels have sides: between two pixels of which a fill has just one,
// the outline crosses the way from middle to middle. Where it does so more often, a thin part may have slipped through.
// Counting both tells that quickly.
struct SideCounts {
    int64_t inRows = 0; // between pixels that are beside each other in a row
    int64_t inColumns = 0;

    bool operator==(const SideCounts&) const = default;
    SideCounts operator-(const SideCounts& other) const { return {inRows - other.inRows, inColumns - other.inColumns}; }
    bool IsZero() const { return inRows == 0 && inColumns == 0; }
};

// How often an outline crosses the columns of pixel middles, or the rows.
struct Crossings {
    int64_t count = 0;
    bool missesAll = false; // one of its subpaths crosses none
};

Crossings CrossColumns(std::span<const PVXSegment> path);
Crossings CrossRows(std::span<const PVXSegment> path);

// The sides around pixels that are one span in each row, beside that of the next row, as those of simple shapes are.
// Others have none here.
SideCounts SidesOfBlock(const PVXRunArray& pixels);
// Those at the border of the window don't count.
SideCounts SidesOf(const PVXRunArray& pixels, const PVXRect16& window);

// How often a coordinate passes a middle on its way along a curve.
int32_t MiddlesAlong(Fixed p0, Fixed p1, Fixed p2, Fixed p3);
