#pragma once

#include "Fonts/Type1/Raster/SpanRows.h"

class RasterTransform;

// Where two strokes of a small glyph touch only because of the grid, takes a pixel from one of them or moves it.
void CorrectPatterns(SpanRows& rows, const RasterTransform& transform);
