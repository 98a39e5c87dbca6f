#include "PlugIns/Raster/Plugin/ObjectMeasure.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/Facets/MeshPatches.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

static ZVBox3D PatchBounds(const PatchPoints& patch)
{
    ZVBox3D box;
    Host<ZVBBox3DSuite>().SetToPoint(&box, &patch.rows[0][0]);
    for (const auto& row : patch.rows) {
        for (const ZVPoint3D& point : row)
            Host<ZVBBox3DSuite>().AddPoint(&box, &point);
    }
    return box;
}

// The mean over the edges of the directions in which the patch is not straight.
static float BendOfEdges(ZVPatch* patch, const PatchPoints& points)
{
    const auto& [first, second, third, last] = points.rows;
    float sum = 0;
    int count = 0;
    if (!Host<ZVPatchSuite>().HasFlag10000(patch)) {
        for (const int end : {0, 3})
            sum += BezierBend({first[end], second[end], third[end], last[end]});
        count += 2;
    }
    if (!Host<ZVPatchSuite>().HasFlag2(patch)) {
        sum += BezierBend(first) + BezierBend(last);
        count += 2;
    }
    return count > 0 ? sum / float(count) : 0;
}

float BezierBend(const std::array<ZVPoint3D, 4>& curve)
{
    constexpr float kShortest = 0.001f, kFirstThird = 0.333f, kSecondThird = 0.666f;
    if (std::ranges::count(curve, curve[0]) == std::ssize(curve))
        return 0;
    const ZVPoint3D chord = Normalized(curve[3] - curve[0], kShortest);
    const ZVPoint3D start = Normalized(EvalBezier3D(curve, kFirstThird) - curve[0], kShortest);
    const ZVPoint3D end = Normalized(curve[3] - EvalBezier3D(curve, kSecondThird), kShortest);
    return 2 * std::max({1 - Dot(start, chord), 1 - Dot(end, chord), 0.f}); // rounding may make a cosine exceed 1
}

// From 0 to 1. What is tiny counts for less than its share.
static float NormalizeScreenSize(float diagonal)
{
    constexpr float kFullSize = 700; // pixels
    constexpr float kSmall = 0.05f, kSmallWeight = 10;
    const float size = std::min(diagonal / kFullSize, 1.f);
    return size < kSmall ? kSmallWeight * size * size : size;
}

float PatchDensity(float diagonal, float bend)
{
    constexpr float kBendPower = 0.333f, kGain = 4;
    return kGain * std::pow(bend, kBendPower) * NormalizeScreenSize(diagonal);
}

int32_t DivisionsForDensity(float density)
{
    const int32_t more = NiTruncate<int32_t>(density * double(kMostDivisions - kFewestDivisions) + 0.5);
    return kFewestDivisions + std::clamp(more, 0, kMostDivisions - kFewestDivisions);
}

int32_t TextureSizeForBox(const ZVPoint2D& extent)
{
    constexpr int32_t kLargest = 512;
    constexpr double kTexelsPerPixel = 2;
    return std::clamp(NiTruncate<int32_t>(kTexelsPerPixel * std::sqrt(double(extent.x) * extent.y)), 1, kLargest);
}

ObjectMeasure::ObjectMeasure(const ZVCamera* camera, int32_t outputWidth, int32_t outputHeight)
    : camera(camera),
      pixelsPerPoint{float(outputWidth) / kPageSide, float(outputHeight) / kPageSide}
{
}

ZVPoint2D ObjectMeasure::ExtentInOutput(const ZVBox3D& inWorld) const
{
    const ZVBox2D box = ScreenBox(camera, inWorld);
    return {(box.x1 - box.x0) * pixelsPerPoint.x, (box.y1 - box.y0) * pixelsPerPoint.y};
}

float ObjectMeasure::MeshBend(ZVObject* mesh, const ZVMatrix& transform) const
{
    const MeshPatches patches(mesh);
    float most = 0;
    for (int32_t column = 0; column < patches.counts[0]; ++column) {
        for (int32_t row = 0; row < patches.counts[1]; ++row) {
            ZVPatch* const patch = patches.At({column, row});
            const PatchPoints points(patch);
            ZVBox3D box = PatchBounds(points);
            Host<ZVBBox3DSuite>().Transform(&box, &transform);
            const ZVPoint2D extent = ExtentInOutput(box);
            most = std::max(most, PatchDensity(std::hypot(extent.x, extent.y), BendOfEdges(patch, points)));
        }
    }
    return most;
}

ObjectDetail ObjectMeasure::MeasureObject(ZVObject* solid) const
{
    const ZVMatrix transform = TransformOf(solid);
    int32_t textureSize = 0, meshes = 0;
    float densities = 0;
    ForEachSurface(solid, [&](ZVObject* surface) {
        if (HasMappedArt(surface))
            textureSize = std::max(textureSize, TextureSizeForBox(ExtentInOutput(BoundsOfSurface(surface, transform))));
        if (Objects().any->GetType(surface) == kZVPatchMesh) {
            densities += MeshBend(surface, transform);
            ++meshes;
        }
        return NI_OK;
    });
    return {DivisionsForDensity(densities / float(std::max(meshes, 1))), textureSize};
}

ObjectDetail ObjectMeasure::MeasureArtObject(ZVObject* flatArt) const
{
    ZVBox3D box;
    Objects().object3D->Object3DGetBounds(flatArt, &box);
    return {.textureSize = TextureSizeForBox(ExtentInOutput(box))};
}
