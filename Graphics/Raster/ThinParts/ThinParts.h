#pragma once

#include "Graphics/Raster/RunSet.h"
#include "Graphics/Raster/ScanConvert.h"

#include <span>

// An outline in two pieces: a path, and what closes it beyond the device range.
struct Outline {
    std::span<const PVXSegment> path, border;
};

// To the pixels that a filled outline has in the window, adds those that keep it in one piece, and one pixel wide,
// where it is thinner than a pixel. Its other pixels stay as they are, and those at the border of the window may still
// be missing some. False when memory is exhausted.
bool AddThinParts(PVXRunSet& runs, const Outline& outline, PVXFillRule rule, const PVXRect16& window, void*& scratch);
