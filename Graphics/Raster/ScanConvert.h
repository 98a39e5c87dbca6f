#pragma once

#include "Graphics/Raster/Path.h"
#include "Graphics/Raster/RunSet.h"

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
