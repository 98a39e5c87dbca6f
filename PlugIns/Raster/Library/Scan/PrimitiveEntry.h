#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// Nothing is activated, expanded or turned into edges before the scan, or a ray, gets to it.

// A primitive of a state, which lies where its bound does. What is outside the view is kept only for rays.
NiStatus NiMarkPrimitive(NiRenderer& renderer, NiPrimitive& primitive, const NiScreenExtent& extent);

// The state leaves the tree once the scan is below `yMin`.
NiStatus NiMarkStateEnd(NiRenderer& renderer, NiState& state, float yMin);

// Has it hand over its parts, which are culled and placed in turn; only once.
NiStatus NiExpandPrimitive(NiRenderer& renderer, NiPrimitive& primitive);
