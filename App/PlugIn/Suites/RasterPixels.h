#pragma once

#include "App/Art/Picture/RasterData.h"

class RasterArt;

// Plug-ins set a picture's size, form and pixels one by one, and take the numbers from files. Nothing is touched but
// what has really been allocated.

// Gives the picture data of its own, without pixels. False without memory.
bool ResetRasterData(RasterArt& art);

// Allocates the pixels, all bytes `fill`, unless there are some. False without memory, and for sizes no picture has.
bool EnsurePixels(RasterData& data, uint8_t fill);

// How many rows lie wholly within its bounds and its block.
int32_t AllocatedRows(const RasterData& data);
