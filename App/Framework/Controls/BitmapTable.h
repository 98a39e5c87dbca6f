#pragma once

#include "Platform/Gdi/GdiObjects.h"

// The pictures of the sliders' thumbs, each with its mask, by the numbers 1001 to 1029.

// Fills the table anew from records of six words: the entry, the mask, the images for 2, 16 and 256 colours, and flags.
// The best image that exists is taken. False, and the table is empty, without that data.
bool LoadBitmapTable(ModuleHandle module, int id);

PixelSize BitmapTableSize(int entry); // 0 by 0 for an empty one
void DrawTableBitmap(int entry, DeviceContext dc, int32_t x, int32_t y);
