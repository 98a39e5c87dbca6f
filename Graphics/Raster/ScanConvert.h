#pragma once

#include "Graphics/Raster/Path.h"
#include "Graphics/Raster/RunSet.h"

struct PVXStrokeBlock;

enum PVXFillRule : int32_t {
    kEvenOdd = 0,
    kNonZero = 1,
    kThinLines = 2, // no fill: lines of one pixel, both ends included
};

// The pixels inside `bounds` whose centre lies in the path; a centre on a left or top edge is in, on a right or bottom
// edge out. Open subpaths are closed for a fill. `scratch` is null or a PVXNewPtr block of the set's memory; it is used
// and grown, and stays the caller's. False, and the set invalid, when memory is exhausted.
bool ScanConvertSegments(PVXRunSet& runs, const PVXSegment* segments, int32_t count, PVXFillRule rule,
                         const PVXRect16& bounds, void*& scratch);
bool ScanConvertPath(PVXRunSet& runs, const PVXPath& path, PVXFillRule rule, const PVXRect16& bounds, void*& scratch);
// The same for a fill that has no gaps: where the shape is thinner than a pixel, it gets one all the same. Without
// memory for that, the gaps stay.
bool ScanConvertUnbroken(PVXRunSet& runs, const PVXPath& path, PVXFillRule rule, const PVXRect16& bounds,
                         void*& scratch);

// The pixels that a fill of the path covers, when it is an upright rectangle drawn corner after corner.
bool IsRectangleOfPixels(const PVXPath& path, bool unbroken, PVXRect16& pixels);
// The same for a stroke without dashes, when that is an upright frame with sharp corners: its outer edge and its hole.
bool IsFrameOfPixels(const PVXPath& path, const PVXStrokeBlock& stroke, PVXRect16& outer, PVXRect16& hole);
// False, and the set invalid, when memory is exhausted.
bool SetFrame(PVXRunSet& runs, PVXRect16 outer, PVXRect16 hole, const PVXRect16& bounds);
