#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/RunSet.h"
#include "Graphics/Raster/ScanConvert.h"

// What a fill has made of an outline in the window, on its way to the pixels.
struct FilledOutline {
    const Outline& outline;
    const EdgeTable& table;
    const PVXFillRule rule;
    const PVXRect16& window;
};

// To these pixels, adds those that keep the outline in one piece, and one pixel wide, where it is thinner than a pixel.
// Its other pixels stay as they are, and those at the border of the window may still be missing some. False when memory
// is exhausted.
bool AddThinParts(PVXRunSet& runs, const FilledOutline& filled, ScratchBlock& scratch);
