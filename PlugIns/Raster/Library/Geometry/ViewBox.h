#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Camera.h"
#include "PlugIns/Raster/Library/Scene/Needs.h"

struct RasterOutputDesc;

// From the camera's space to the screen, where x and y count samples from the bottom left and the depth runs from 1 at
// the near plane to 32767 at the far one.
struct NiViewBox {
    bool IsPerspective() const { return projection != NiProjection::Parallel; }
    // In perspective a point in the eye's plane stays as it is.
    NiVector Project(const NiVector& p) const
    {
        if (!IsPerspective())
            return {p.x * scale.x + offset.x, p.y * scale.y + offset.y, p.z * scale.z + offset.z};
        if (p.z == 0)
            return p;
        const double inverse = 1.0 / p.z;
        return {float(p.x * inverse * scale.x + offset.x), float(p.y * inverse * scale.y + offset.y),
                float(inverse * scale.z + offset.z)};
    }

    NiProjection projection = NiProjection::Perspective;
    NiBox range = {}; // x and y on the screen, z in the camera's space
    float aspectFactor = 1;
    float aspectX = 1;
    float aspectY = 1;
    NiVector scale = {};
    NiVector offset = {};
    NiBox crop = {}; // `range`, narrowed to the crop window if there is one
    bool cropped = false;
};

// The output's width and height count samples here.
void NiViewPortSetup(NiViewBox& viewBox, const RasterOutputDesc& output, const NiCamera& camera);

// Projects a world vertex in place. Its coordinates on the surface and its object point become values that are linear
// on the screen and keep their digits in fixed point.
void NiDivideByW(float* vertex, NiNeeds mask, const NiViewBox& viewBox);

// The way back from the screen.
class NiClipInfo {
public:
    NiClipInfo() = default;
    explicit NiClipInfo(const NiViewBox& viewBox);

    float Distance(float depth) const
    {
        return perspective ? depthScale / (depth - offset.z) : (depth - offset.z) * inverseScale.z;
    }
    NiVector Unproject(const NiVector& screen) const
    {
        const float z = Distance(screen.z);
        const float spread = perspective ? z : 1;
        return {(screen.x - offset.x) * inverseScale.x * spread, (screen.y - offset.y) * inverseScale.y * spread, z};
    }
    // Undoes what NiDivideByW did to the attributes of a point at that distance.
    float AttributeFactor(float distance) const { return perspective ? distance * attributeScale : attributeScale; }

private:
    bool perspective = false;
    NiVector inverseScale = {};
    NiVector offset = {};
    float depthScale = 0;
    float attributeScale = 0;
};
