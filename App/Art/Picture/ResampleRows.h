#pragma once

#include "App/Geometry/Rect2D.h"

class PointMapping;
struct RasterData;

// For a picture whose bounds the mapping has moved: its pixels with every row taken from where the mapping has it
// from. The caller gets a reference to them; null without memory.
RasterData* ResampleRows(RasterData& pixels, PointMapping& mapping, const Rect2D& before, const Rect2D& after);
