#pragma once

#include "PlugIns/Common/RasterMemory.h"
#include "PlugIns/Mixed/KeptPictures.h"
#include "PlugIns/Mixed/MixedLighting.h"

#include <string>
#include <vector>

struct MixedCorner {
    ZVPoint3D point, normal; // in view space
    ZVPoint2D texel;         // in the pixels of the source
};

// Draws lit triangles of one picture into another, as the camera sees them. They are collected first, and then drawn by
// several threads. Throws std::bad_alloc.
class MixedRenderContext {
public:
    MixedRenderContext(ZVObject* sourceArt, ZVObject* destinationArt, ZVObject* surface, const ZVCamera* camera,
                       ZVObject* scene);

    void MixedDrawTriangle(const MixedCorner& first, const MixedCorner& second, const MixedCorner& third);
    std::string SourceRecipe() const; // of the source alone
    std::string ViewRecipe() const;   // of all else that the pixels depend on
    // Where many pixels of the source fall on each of the destination, they are averaged first: the four nearest would
    // pass over the rest, and break thin lines and small print.
    void ReduceSource(KeptPictures& kept, std::string sourceRecipe, const ZVObject* scene);
    bool DrawAll() const; // false when the user has cancelled

    MixedPicture source;
    MixedPicture destination;
    // Lent: 1 / z of each pixel of the destination, which is cleared with them. Without them the last triangle wins.
    float* depths = nullptr;

private:
    // What is linear in the pixels of the destination.
    enum Attribute { kUTimesW, kVTimesW, kW, kNormalX, kNormalY, kNormalZ, kDepth, kAttributeCount };
    using Attributes = std::array<float, kAttributeCount>;
    using LaneAttributes = std::array<MixedLanes, kAttributeCount>;

    struct MixedVertex {
        double x, y;
        Attributes attributes;
    };

    using Triangle = std::array<MixedVertex, 3>; // from the top down

    struct Slopes {
        std::array<double, kAttributeCount> perColumn, perRow;
    };

    MixedVertex MixedProjectPoint(const MixedCorner& corner) const;
    MixedVertex MixedClipVertex(const MixedCorner& a, const MixedCorner& b) const; // on the near plane
    void AddTriangle(Triangle vertices);
    static bool FindSlopes(const Triangle& vertices, Slopes& slopes); // false when it has no area
    MixedReduction HowMuchSmaller() const;
    void ClearRows(int32_t first, int32_t end) const;
    void MixedScanTriangle(const Triangle& vertices, int32_t firstRow, int32_t endRow) const;
    void ScanSpan(int32_t y, int32_t left, int32_t right, const Attributes& atLeft, const Attributes& perColumn) const;
    bool TakesDepth(int32_t x, int32_t y, float nearness) const;
    void ShadeLanes(int32_t x, int32_t y, int32_t count, const LaneAttributes& attributes) const;
    MixedPixel MixedShadePixel(float u, float v, float light, float specular) const;

    const MixedLighting lighting;
    const ZVCamera* const camera;
    bool isPerspective;
    float hither = 0;
    ZVPoint2D bottomLeft; // of the destination, on the page
    double pixelsPerPoint;
    std::vector<Triangle> triangles;
    RasterArray<MixedPixel> reducedPixels = {nullptr, RasterMemFree}; // of the source, once it is reduced
};
