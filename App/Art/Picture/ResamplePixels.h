#pragma once

#include "App/Geometry/Rect2D.h"

class Matrix4;
class PointMapping;
struct RasterData;

// Whether the picture that the matrix places has its rows along the page, the first one on top.
bool IsUpright(const Matrix4& matrix);
// The pixels of a picture that lies on its side, on its head or in a mirror, in the order in which the page shows them;
// then the matrix places them. Null without memory and for all other pictures.
RasterData* NewUprightPixels(const RasterData& pixels, Matrix4& matrix);

// For an upright picture whose bounds the mapping has moved: its pixels with every row and column taken from where the
// mapping has it from. The caller gets a reference to them; null without memory.
RasterData* ResamplePixels(RasterData& pixels, PointMapping& mapping, const Rect2D& before, const Rect2D& after);
