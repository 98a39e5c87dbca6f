#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Raster/Segment.h"

// What is done with a path.
enum PVXPaintKind : uint32_t {
    kPVXClipPath = 0,
    kPVXEOClipPath = 1,
    kPVXFillPath = 2,
    kPVXEOFillPath = 3,
    kPVXStrokePath = 4,
    kPVXClipToStroke = 5,
    kPVXStrokeAndClip = 6,
};

// The head of a client's record that sees the objects of a PostScript port before they are written.
struct PVXObjectFilter {
    // The segments are in device space; a clip has no colour.
    bool (*paint)(PVXObjectFilter* filter, uint32_t kind, const PVXSegment* segments, int32_t count,
                  const PVXColor* color, uint32_t overPrint);
    void (*image)(PVXObjectFilter* filter, const PVXImageRecord* image, const void* matrix, uint32_t flags);
    void (*release)(PVXObjectFilter* filter); // with the graphics state that it was installed in
};
