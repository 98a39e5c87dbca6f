#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// Where a box is needed, a sphere answers NOT_SUPPORTED and any other finite kind UNKNOWN_BOUND_TYPE.

// Corner i has the least x where bit 0 of i is set, and likewise y by bit 1 and z by bit 2.
constexpr int kNiBoxCorners = 8;
constexpr NiVector NiBoxCorner(const NiBox& box, int i)
{
    return {i & 1 ? box.min.x : box.max.x, i & 2 ? box.min.y : box.max.y, i & 4 ? box.min.z : box.max.z};
}

NiBox NiXformBox(const NiMatrix& matrix, const NiBox& box);
float NiBoxExtent(const NiBox& box); // its longest side
bool NiBoxContains(const NiBox& box, const NiVector& point);

NiStatus NiXformBounds(const NiMatrix& matrix, NiBound& bound);
NiStatus NiBoundExtent(const NiBound& bound, float& extent); // 1 for an infinite one
NiStatus NiBoundToBox(const NiBound& bound, NiBox& box);     // FAILURE for an infinite one
bool NiBoundContains(const NiBound& outer, const NiBound& inner);

// The GetBounds of a class that has only a box.
NiStatus NiAnswerBox(const NiBox& box, NiBoundKind wanted, NiBound& bound);

// For a box that lies wholly inside the view.
NiStatus NiBoundYRange(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound, NiScreenExtent& extent);
// Against the crop window. An infinite bound is partly inside, from above the top row to below the bottom one.
NiStatus NiBoundClassify(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound,
                         NiScreenExtent& extent);
