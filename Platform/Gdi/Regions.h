#pragma once

#include "Platform/Gdi/GdiObjects.h"

// Sets of pixels: clips and what of a window waits to be painted.
RegionHandle CreateRectRgn(int32_t left, int32_t top, int32_t right, int32_t bottom);

bool OffsetRgn(RegionHandle region, int32_t dx, int32_t dy); // whether it has any pixels

// The clip becomes a copy of the region, measured from the context's top left whatever its origin; null: none.
bool SelectClipRgn(DeviceContext dc, RegionHandle region);
