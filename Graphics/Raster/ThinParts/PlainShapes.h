#pragma once

#include "Graphics/Raster/Segment.h"

#include <span>

// Whether the outline of a shape tells at a glance that a fill leaves no gap in it: it is convex, and a pixel from each
// of its ends it is at least a pixel wide, so it is everywhere between. Most simple shapes are so.
bool IsPlainlyWide(std::span<const PVXSegment> path);
