#pragma once

struct RasterData;

// Gives each pixel the mean of what lies in its place in another picture, where that is at least a pixel long and wide;
// else it is mixed of the nearest. The places are those of the edges of all columns, and of all rows, in order. Both
// pictures have 32 bits.
void FillWithMeans(RasterData& pixels, const RasterData& source, const float* columns, const float* rows);
