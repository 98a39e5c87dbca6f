#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

#include <limits>

// Where a box is needed, a sphere answers NOT_SUPPORTED and any other finite kind UNKNOWN_BOUND_TYPE.

// Corner i has the least x where bit 0 of i is set, and likewise y by bit 1 and z by bit 2.
constexpr int kNiBoxCorners = 8;
constexpr NiVector NiBoxCorner(const NiBox& box, int i)
{
    return {i & 1 ? box.min.x : box.max.x, i & 2 ? box.min.y : box.max.y, i & 4 ? box.min.z : box.max.z};
}

// Touching counts.
constexpr bool NiBoxesOverlap(const NiBox& a, const NiBox& b)
{
    return (a.min.x <= b.max.x) & (b.min.x <= a.max.x) & (a.min.y <= b.max.y) & (b.min.y <= a.max.y) &
           (a.min.z <= b.max.z) & (b.min.z <= a.max.z);
}

constexpr NiBox NiBoxGrown(const NiBox& box, const NiVector& margin)
{
    return {box.min - margin, box.max + margin};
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

// Classifies a convex body or a polygon by its edges, given in the camera's space.
class NiExtentBuilder {
public:
    // `window` is the view box's range or its crop window.
    NiExtentBuilder(const NiViewBox& viewBox, const NiBox& window) : viewBox(viewBox), window(window) {}

    void AddCorner(const NiVector& corner);
    // Needed only when CrossesNearPlane, after all corners.
    bool CrossesNearPlane() const { return nearest < window.min.z && farthest >= window.min.z; }
    void AddEdge(const NiVector& from, const NiVector& to);
    NiScreenExtent Extent() const;

private:
    static constexpr float kFar = std::numeric_limits<float>::infinity();

    void AddProjected(const NiVector& point);

    const NiViewBox& viewBox;
    const NiBox& window;
    float nearest = kFar, farthest = -kFar;
    NiBox screen = {{kFar, kFar, kFar}, {-kFar, -kFar, -kFar}}; // of what lies behind the near plane
};

// For a box that lies wholly inside the view.
NiStatus NiBoundYRange(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound, NiScreenExtent& extent);
// Against the crop window. An infinite bound is partly inside, from above the top row to below the bottom one.
NiStatus NiBoundClassify(const NiViewBox& viewBox, const NiMatrix& matrix, const NiBound& bound,
                         NiScreenExtent& extent);
