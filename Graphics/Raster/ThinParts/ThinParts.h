#pragma once

#include "Graphics/Raster/RunSet.h"
#include "Graphics/Raster/ScanConvert.h"
#include "Graphics/Raster/ScratchBlock.h"

#include <span>

// An outline in two pieces: a path, and what closes it beyond the device range.
struct Outline {
    std::span<const PVXSegment> path, border;
};

// To the pixels of a filled outline inside the bounds, adds those that keep it in one piece, and one pixel wide, where
// it is thinner than a pixel. Its other pixels stay as they are. False when memory is exhausted.
bool AddThinParts(PVXRunSet& runs, const Outline& outline, PVXFillRule rule, const PVXRect16& bounds,
                  ScratchBlock& scratch);
