#pragma once

#include "Fonts/Type1/Raster/Type1Rasterizer.h"

// Adds the pixels that keep the thin parts of a glyph connected, at least by their corners, and that let its tips
// reach their columns. Raises kEdgeMemoryExhausted.
void RepairConnectivity(SpanRows& rows, const Extrema& extrema);
