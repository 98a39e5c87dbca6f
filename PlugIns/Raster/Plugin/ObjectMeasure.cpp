/*
 * Measures objects as they appear in the picture, to decide how finely curves are cut and how many
 * texels a surface gets. For cuts, the patches of a mesh are projected and weighed by their bend,
 * and the greatest density goes into CurveCuts with the corners of the mesh; contours go in
 * without a density. For textures, the size of the surface in the world is multiplied by the scale
 * at which its bounds appear, then limited and rounded to whole sheet units. Both ways work in
 * world space, so each solid's transform is applied before anything is projected.
 */
#include "PlugIns/Raster/Plugin/ObjectMeasure.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/Facets/MeshTexture.h"
#include "PlugIns/Common/Facets/TextureSheet.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

#include <numeric>

// A Bezier patch lies within the hull of its control points, so their box holds all of it, though
// it may be larger than the patch.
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
    // These are the two edges that run across the rows, through the first and the last point of
    // each. A direction that is left out does not count in the mean either, so it cannot thin out
    // the bend of the other one.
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
    // Four equal points have no direction to compare.
    if (std::ranges::count(curve, curve[0]) == std::ssize(curve))
        return 0;
    const ZVPoint3D chord = Normalized(curve[3] - curve[0], kShortest);
    const ZVPoint3D start = Normalized(EvalBezier3D(curve, kFirstThird) - curve[0], kShortest);
    const ZVPoint3D end = Normalized(curve[3] - EvalBezier3D(curve, kSecondThird), kShortest);
    // Each end's direction is compared with the chord, and the worse one counts. One at a right
    // angle to it has a cosine of 0 and gives 2; one that points backwards has -1 and gives 4.
    return 2 * std::max({1 - Dot(start, chord), 1 - Dot(end, chord), 0.f}); // rounding may make a cosine exceed 1
}

// From 0 to 1. What is tiny counts for less than its share.
static float NormalizeScreenSize(float diagonal)
{
    constexpr float kFullSize = 700; // pixels
    constexpr float kSmall = 0.05f, kSmallWeight = 10;
    // Anything from 700 pixels up counts as 1. Below 35 pixels the share is squared: 28 pixels are
    // 0.04 and count as 0.016.
    const float size = std::min(diagonal / kFullSize, 1.f);
    return size < kSmall ? kSmallWeight * size * size : size;
}

float PatchDensity(float diagonal, float bend)
{
    constexpr float kBendPower = 0.333f, kGain = 4;
    // The power, about a cube root, lets even a slight bend count for much. A bend of 1 over 175
    // pixels, a quarter of the full size, already gives a density of 1.
    return kGain * std::pow(bend, kBendPower) * NormalizeScreenSize(diagonal);
}

int32_t DivisionsForDensity(float density)
{
    // Adding 0.5 before truncating rounds to the nearest: a density of 0.5 gives 11 more, so 15
    // divisions. Densities above 1 do occur, and the clamp holds them at the most.
    const int32_t more = NiTruncate<int32_t>(density * double(kMostDivisions - kFewestDivisions) + 0.5);
    return kFewestDivisions + std::clamp(more, 0, kMostDivisions - kFewestDivisions);
}

TextureSize TextureSizeForPixels(const ZVPoint2D& size)
{
    constexpr int32_t kLongestSide = 4096;
    constexpr double kTexelsPerPixel = 2, kMostTexels = 1024 * 1024;
    const double width = kTexelsPerPixel * size.x, height = kTexelsPerPixel * size.y;
    // Both sides are divided by the same number, so the proportions hold, and small sizes are not
    // enlarged. 2000 by 500 pixels ask for 4000 by 1000 texels; the surplus is 1.953125, which
    // leaves 2048 by 512.
    const double surplus = std::sqrt(std::max(width * height / kMostTexels, 1.0));
    const auto limited = [&](double side) {
        // Rounding up to whole units comes after the limit on texels, so the product may end
        // slightly above it. A side is at least one unit long, even for a size of 0.
        const int32_t units = NiTruncate<int32_t>(std::ceil(side / surplus / SheetAxis::kUnit));
        return SheetAxis::kUnit * std::clamp(units, 1, kLongestSide / SheetAxis::kUnit);
    };
    return {limited(width), limited(height)};
}

static float DistanceInWorld(const ZVPoint3D& a, const ZVPoint3D& b, const ZVMatrix& transform)
{
    ZVPoint3D from, to;
    Host<ZVMatrix4Suite>().TransformPoint(&from, &a, &transform);
    Host<ZVMatrix4Suite>().TransformPoint(&to, &b, &transform);
    return std::sqrt(Dot(to - from, to - from));
}

// What a texture covers. On a flat surface each coordinate of map space grows in a direction of its own.
static ZVPoint2D SizeOfMap(ZVObject* surface, const ZVMatrix& transform)
{
    if (Objects().any->GetType(surface) == kZVPatchMesh) {
        const auto lengths = LengthsOfPieces(MeshPatches(surface), transform);
        return {std::reduce(lengths[0].begin(), lengths[0].end()), std::reduce(lengths[1].begin(), lengths[1].end())};
    }
    // The mapping is probed at the origin and one step along each axis; the differences show how
    // fast a map coordinate grows in each direction.
    constexpr ZVPoint3D kPlaces[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    ZVPoint2D at[std::size(kPlaces)];
    for (size_t i = 0; i < std::size(kPlaces); ++i)
        Objects().surface->SurfaceGetMappingRect(surface, &kPlaces[i], &at[i]);
    const auto lengthOfUnit = [&](float ZVPoint2D::*part) {
        const ZVPoint3D growth = {at[1].*part - at[0].*part, at[2].*part - at[0].*part, at[3].*part - at[0].*part};
        // A step of growth / |growth|² raises the coordinate by exactly 1. If it grows by 0.5 per
        // unit along x, the step is (2, 0, 0). Measuring from the origin to that point cancels any
        // shift in the transform and keeps its scale.
        return DistanceInWorld({}, growth * (1 / Dot(growth, growth)), transform);
    };
    const ZVBox2D area = MapSpace(surface).area;
    return {(area.x1 - area.x0) * lengthOfUnit(&ZVPoint2D::x), (area.y1 - area.y0) * lengthOfUnit(&ZVPoint2D::y)};
}

ObjectMeasure::ObjectMeasure(const ZVCamera* camera, float pageWidth, float pageHeight)
    : camera(camera),
      pixelsPerPoint{pageWidth / kPageSide, pageHeight / kPageSide}
{
}

ZVPoint2D ObjectMeasure::ExtentInOutput(const ZVBox3D& inWorld) const
{
    const ZVBox2D box = ScreenBox(camera, inWorld);
    return {(box.x1 - box.x0) * pixelsPerPoint.x, (box.y1 - box.y0) * pixelsPerPoint.y};
}

static std::vector<ZVPoint3D> InWorld(std::vector<ZVPoint3D> points, const ZVMatrix& transform)
{
    for (ZVPoint3D& point : points) {
        // The point is both source and target here, so it is read from a copy.
        const ZVPoint3D own = point;
        Host<ZVMatrix4Suite>().TransformPoint(&point, &own, &transform);
    }
    return points;
}

void ObjectMeasure::AddMesh(CurveCuts& cuts, ZVObject* mesh, const ZVMatrix& transform) const
{
    const MeshPatches patches(mesh);
    std::vector<ZVPoint3D> corners;
    float most = 0;
    for (int32_t column = 0; column < patches.counts[0]; ++column) {
        for (int32_t row = 0; row < patches.counts[1]; ++row) {
            ZVPatch* const patch = patches.At({column, row});
            const PatchPoints points(patch);
            ZVBox3D box = PatchBounds(points);
            Host<ZVBBox3DSuite>().Transform(&box, &transform);
            const ZVPoint2D extent = ExtentInOutput(box);
            // The most demanding patch sets the density for the whole mesh, which is added as one
            // part, so its patches are cut alike.
            most = std::max(most, PatchDensity(std::hypot(extent.x, extent.y), BendOfEdges(patch, points)));
            for (const auto* const edge : {&points.rows.front(), &points.rows.back()})
                corners.insert(corners.end(), {edge->front(), edge->back()});
        }
    }
    cuts.Add(InWorld(std::move(corners), transform), most);
}

void ObjectMeasure::AddCutsOf(ZVObject* solid, CurveCuts& cuts) const
{
    const ZVMatrix transform = TransformOf(solid);
    ForEachSurface(solid, [&](ZVObject* surface) {
        const int32_t type = Objects().any->GetType(surface);
        if (type == kZVPatchMesh)
            AddMesh(cuts, surface, transform);
        // Each contour is a part of its own, so a hole is not tied to the outline unless they meet
        // in a corner or through other parts. One chord for each curve is enough, since only the
        // corners matter. Ask for divisions after all solids are added: a later neighbour can
        // still raise the density.
        for (int32_t i = 0; type == kZVRegion && i < Objects().region->RegionCountContours(surface); ++i)
            cuts.Add(InWorld(FlattenContour(Objects().region->RegionGetContour(surface, i), 1), transform), 0);
        return NI_OK;
    });
}

// A surface that bends away from the eye is larger than its picture, so its size is measured where it lies.
TextureSize ObjectMeasure::TextureSizeFor(const ZVPoint2D& sizeInWorld, const ZVBox3D& boundsInWorld) const
{
    const ZVPoint2D extent = ExtentInOutput(boundsInWorld);
    const ZVPoint3D diagonal = boundsInWorld.max - boundsInWorld.min;
    // Compares the diagonals of the box in the picture and in the world. If 10 units take up 200
    // pixels, a surface that measures 30 units along its bend is given 600.
    const float pixelsPerUnit = std::hypot(extent.x, extent.y) / std::sqrt(Dot(diagonal, diagonal));
    return TextureSizeForPixels({sizeInWorld.x * pixelsPerUnit, sizeInWorld.y * pixelsPerUnit});
}

TextureSize ObjectMeasure::TextureSizeOf(ZVObject* surface, const ZVMatrix& transform) const
{
    return TextureSizeFor(SizeOfMap(surface, transform), BoundsOfSurface(surface, transform));
}

TextureSize ObjectMeasure::TextureSizeOfArt(ZVObject* flatArt) const
{
    const ZVMatrix transform = TransformOf(flatArt);
    const auto corners = CornersOfFlatArt(flatArt);
    ZVBox3D box;
    Objects().object3D->Object3DGetBounds(flatArt, &box);
    // Corners 0 and 3 span the width, 0 and 1 the height. These lengths need the transform; the
    // box is passed on as it comes.
    return TextureSizeFor(
        {DistanceInWorld(corners[0], corners[3], transform), DistanceInWorld(corners[0], corners[1], transform)}, box);
}
