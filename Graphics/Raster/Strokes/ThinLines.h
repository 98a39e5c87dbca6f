#pragma once

#include "Graphics/Raster/RunSet.h"
#include "Graphics/Raster/ScratchBlock.h"
#include "Graphics/Raster/Segment.h"

// The pixels of the path's lines, each as thin as it can be without a gap: one pixel for every step along the longer
// way of a line, both ends included. False when memory is exhausted.
bool ConvertThinLines(PVXRunSet& runs, const PVXSegment* segments, int32_t count, const PVXRect16& bounds,
                      ScratchBlock& scratch);
