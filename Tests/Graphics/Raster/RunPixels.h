#pragma once

#include "Graphics/Raster/RunArray.h"
#include "Tests/Graphics/Raster/PngWriter.h"

// Whether the set has the pixel.
bool HasPixel(const PVXRunArray& runs, int32_t x, int32_t y);

// What is wrong with the rows of a set: order, gaps, bounds or counts. Empty when all is well.
std::string RowFault(const PVXRunArray& runs);

// The set's part of the rectangle as text: a line for each row, '#' for a pixel and '.' for none.
std::string PixelsOf(const PVXRunArray& runs, const PVXRect16& part);

// How many pieces such a text shows; pixels that meet at a corner are together.
int CountPieces(std::string pixels);

// Paints the set into the picture, which shows the plane from (0, 0).
void PaintRuns(PngImage& image, const PVXRunArray& runs, uint32_t color);
