#pragma once

#include "PlugIns/Raster/Library/Scan/Span.h"

// What becomes of the visible spans: pixels by one of the filters, or a depth map. It sees only the rows that are
// drawn.
class NiOutputDesc {
public:
    virtual ~NiOutputDesc() = default;

    // Forgets what a frame that was stopped has left.
    virtual void BeginFrame() {}
    virtual void BeginRow(int row) = 0;
    // From left to right, within the crop window: a stretch in which the spans from `front` on keep their order.
    virtual NiStatus Segment(NiSpan& front, NiPiece piece) = 0;
    virtual NiStatus EndRow() { return NI_OK; }
};
