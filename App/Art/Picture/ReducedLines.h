#pragma once

struct RasterData;

// `reduced` has the mean of all pixels that lie in the place of each of its own, and so of a thin line only a part.
// Makes lines, and the strokes of small letters, about as dark or as light again as they are in `pixels`. What is wide
// stays as it is, and so does what lies too close to be told apart. Both are RGB pictures of 32 bits.
void RestoreLines(const RasterData& pixels, RasterData& reduced);
