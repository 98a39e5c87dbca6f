#pragma once

#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Kernel/PixelRect.h"

// Whole bitmaps, with their top left at (x, y). Those that the resources lack are passed over.

void BlitBitmap(DeviceContext dc, BitmapHandle bitmap, int32_t x, int32_t y);
void DrawBitmapResource(DeviceContext dc, int id, int32_t x, int32_t y);
// Only where the mask is black, when it is used. An id may be 0.
void DrawMaskedBitmap(DeviceContext dc, int imageId, int maskId, int32_t x, int32_t y, bool useMask);

PixelSize BitmapResourceSize(int id);
