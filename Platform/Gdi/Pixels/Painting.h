#pragma once

#include "Graphics/Raster/ScanConvert.h"
#include "Platform/Gdi/ContextRecord.h"

// Puts ink on a context's pixels, wherever its clip lets it. Coordinates are those of the pixels.

extern const PVXMemRecord rasterMemory;

// What the raster library can tell apart.
constexpr PixelRect kDeviceRange = {-kDeviceLimit, -kDeviceLimit, kDeviceLimit, kDeviceLimit};

void PaintRect(ContextRecord& context, const PixelRect& rect, const Ink& ink);
// Only within the given part of the clip.
void PaintRect(ContextRecord& context, const PixelRect& rect, const PixelRegion& allowed, const Ink& ink);
void PaintRuns(ContextRecord& context, const PVXRunSet& runs, const PixelRegion& allowed, const Ink& ink);

// The inside of a path; nothing when memory is exhausted.
void PaintPath(ContextRecord& context, const PVXPath& path, PVXFillRule rule, const Ink& ink);

// The region as runs, moved; what leaves the device range is cut off.
bool SetRegionRuns(PVXRunSet& runs, const PixelRegion& region, PixelPoint by);

// The part of the device range that the context can paint.
PVXRect16 PaintableBounds(ContextRecord& context);
