#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <array>

// How finely an object is cut and textured, by its size in the picture and by how much it bends.

struct ObjectDetail {
    int32_t gridDivisions = 0; // of every curve and of every side of a patch
    int32_t textureSize = 0;   // texels along a side
};

constexpr int32_t kFewestDivisions = 4;
constexpr int32_t kMostDivisions = 25;

class ObjectMeasure {
public:
    ObjectMeasure(const ZVCamera* camera, int32_t outputWidth, int32_t outputHeight);

    ObjectDetail MeasureObject(ZVObject* solid) const;
    ObjectDetail MeasureArtObject(ZVObject* flatArt) const;

private:
    ZVPoint2D ExtentInOutput(const ZVBox3D& inWorld) const;
    float MeshBend(ZVObject* mesh, const ZVMatrix& transform) const;

    const ZVCamera* camera;
    ZVPoint2D pixelsPerPoint;
};

// 0 for a straight curve, up to 4 for one that turns back.
float BezierBend(const std::array<ZVPoint3D, 4>& curve);
// `diagonal` in pixels. A mean of 1 over an object's meshes asks for the finest cut.
float PatchDensity(float diagonal, float bend);
int32_t DivisionsForDensity(float density);
int32_t TextureSizeForBox(const ZVPoint2D& extentInPixels);
