#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <optional>
#include <span>

// Faces as the view shows them: x and y in its pixels, z a depth.

// By the even-odd rule; an edge straight through the point counts as lying to its right.
bool RasterPointInPolygon(std::span<const ZVPoint3D> polygon, const ZVPoint2D& point);

// The depth at which the click meets the fan of triangles around the face's first point. Nothing for a face that is
// seen edge-on.
std::optional<float> RasterHitFace(std::span<const ZVPoint3D> face, const ZVPoint2D& click);
