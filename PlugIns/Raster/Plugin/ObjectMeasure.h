#pragma once

#include "PlugIns/Raster/Plugin/CurveCuts.h"

#include <array>

// How finely an object is cut and textured, by its size in the picture and by how much it bends.

struct TextureSize {
    bool operator==(const TextureSize&) const = default;

    int32_t width, height; // texels
};

constexpr int32_t kFewestDivisions = 4;
constexpr int32_t kMostDivisions = 25;

class ObjectMeasure {
public:
    ObjectMeasure(const ZVCamera* camera, float pageWidth, float pageHeight); // the page in pixels

    void AddCutsOf(ZVObject* solid, CurveCuts& cuts) const; // throws without memory
    TextureSize TextureSizeOf(ZVObject* surface, const ZVMatrix& transform) const;
    TextureSize TextureSizeOfArt(ZVObject* flatArt) const;

private:
    ZVPoint2D ExtentInOutput(const ZVBox3D& inWorld) const;
    TextureSize TextureSizeFor(const ZVPoint2D& sizeInWorld, const ZVBox3D& boundsInWorld) const;
    void AddMesh(CurveCuts& cuts, ZVObject* mesh, const ZVMatrix& transform) const;

    const ZVCamera* camera;
    ZVPoint2D pixelsPerPoint;
};

// 0 for a straight curve, up to 4 for one that turns back.
float BezierBend(const std::array<ZVPoint3D, 4>& curve);
// `diagonal` in pixels. A density of 1 asks for the finest cut.
float PatchDensity(float diagonal, float bend);
int32_t DivisionsForDensity(float density);
TextureSize TextureSizeForPixels(const ZVPoint2D& size);
