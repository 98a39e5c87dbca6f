#pragma once

#include "Platform/Gdi/GdiObjects.h"

// Sets of pixels: clips and what of a window waits to be painted.
RegionHandle CreateRectRgn(int32_t left, int32_t top, int32_t right, int32_t bottom);

// These answer whether the region has any pixels now.
constexpr int32_t RGN_AND = 1, RGN_OR = 2, RGN_XOR = 3, RGN_DIFF = 4, RGN_COPY = 5;
bool CombineRgn(RegionHandle result, RegionHandle a, RegionHandle b, int32_t mode); // `b` is null for RGN_COPY
bool OffsetRgn(RegionHandle region, int32_t dx, int32_t dy);

// The clip becomes a copy of the region, measured from the context's top left whatever its origin; null: none.
bool SelectClipRgn(DeviceContext dc, RegionHandle region);
