#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Scan/Span.h"

#include <span>

// Where a piece of a span is shaded, and how the results become one for each pixel. With the ray filter types 2 and 3,
// what rays colour is shaded at every half or quarter of a pixel.
class NiSubSamples {
public:
    explicit NiSubSamples(int rayFilterType) : steps(1 << (rayFilterType - 1)) {}

    // The most pixels whose samples fit into a batch.
    int ChunkSize() const;

    // Answers their number.
    int Place(NiNeeds mask, NiPiece piece, NiFixed* places) const;

    // In place. A span that does not vary has one result for all its pixels.
    void NiFilterSubSamples(NiNeeds mask, NiPiece piece, NiColorSample* samples) const;

private:
    bool AppliesTo(NiNeeds mask) const
    {
        return steps > 1 && (mask & PROC_ACTIVE) && (mask & (NEED_TRACE | NEED_TRACE_POINT));
    }

    int steps; // in a pixel
};
