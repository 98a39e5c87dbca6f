/*
 * Draws a raster picture as it lies on a polygon, region or patch mesh into another raster. The
 * surface becomes triangles whose corners carry a point, a normal and a place in the picture: two
 * for a flat surface, a grid for a mesh. They go to a context first, and DrawCollected has them
 * drawn later, if no kept picture has the same recipe. The kept pictures are shared by the scenes,
 * and MixedForgetProc lets go of those that a scene alone was using.
 */
#include "PlugIns/Mixed/MixedSurfaces.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Common/RasterMemory.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"
#include "PlugIns/Mixed/KeptPictures.h"
#include "PlugIns/Mixed/MixedTriangles.h"

#include <algorithm>

namespace {

// From the map space of a surface to the pixels of a picture on it.
class MapToPixels {
public:
    // Undoes the scale and offset of the surface's map and the art's own matrix, then scales to
    // the pixel bounds, with y negated because rows run downward. Neither part of the map scale
    // may be zero, and the art's matrix must have an inverse.
    MapToPixels(ZVObject* surface, ZVObject* art)
    {
        ZVPoint2D offset, scale;
        ZVMatrix fromArt;
        ZVBox2D pixels;
        Objects().surface->SurfaceGetMapOffset(surface, &offset);
        Objects().surface->SurfaceGetMapScale(surface, &scale);
        Objects().raster->RasterGetMatrix(art, &fromArt);
        Objects().raster->RasterGetBounds(art, &pixels);

        const auto& matrices = Host<ZVMatrix4Suite>();
        matrices.Invert(&fromArt);
        matrices.Scale(&matrix, 1 / scale.x, 1 / scale.y, 1);
        matrices.Translate(&matrix, -offset.x, -offset.y, 0);
        matrices.MultiplyInPlace(&matrix, &fromArt);
        matrices.Scale(&matrix, pixels.x1, -pixels.y1, 1);
    }

    ZVPoint2D operator()(const ZVPoint2D& inMap) const
    {
        ZVPoint2D inPixels;
        Host<ZVMatrix4Suite>().TransformPoint2D(&inPixels, &inMap, &matrix);
        return inPixels;
    }

private:
    ZVMatrix matrix;
};

// Its corners go round from the one with the least u and v, first along v.
void DrawQuad(MixedRenderContext& context, const std::array<MixedCorner, 4>& corners)
{
    // Both triangles share the edge from corner 0 to corner 2 and go round the same way.
    context.MixedDrawTriangle(corners[0], corners[1], corners[2]);
    context.MixedDrawTriangle(corners[0], corners[2], corners[3]);
}

// --- Flat surfaces. They are drawn too large by a margin: the host clips the picture to its outline.

// The corners of the unit square of map space, in the order of DrawQuad.
void DrawFlat(MixedRenderContext& context, const MapToPixels& toPixels, const std::array<ZVPoint3D, 4>& points,
              const ZVPoint3D& normal, float margin)
{
    constexpr ZVPoint2D kOutward[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    const ZVPoint3D up = points[1] - points[0], across = points[3] - points[0];
    std::array<MixedCorner, 4> corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        const auto [u, v] = kOutward[i];
        // The point and its place in the map move outward by the same share, so the picture keeps
        // its size and position on the surface. A margin of 0.5 makes the map run from -0.5 to
        // 1.5, one of 0.05 from -0.05 to 1.05.
        corners[i] = {points[i] + (across * u + up * v) * margin, normal,
                      toPixels({0.5f + u * (0.5f + margin), 0.5f + v * (0.5f + margin)})};
    }
    Host<ZVProgressSuite>().SpinBusyCursor();
    DrawQuad(context, corners);
}

void MixedRenderPolygon(MixedRenderContext& context, const MapToPixels& toPixels, ZVObject* polygon)
{
    const ZVPolygonTable& table = *Objects().polygon;
    const int32_t count = table.PolygonCountVertices(polygon);
    if (count < 3)
        return;
    std::array<ZVPoint3D, 4> points;
    for (int32_t i = 0; i < 4; ++i)
        table.PolygonGetVertex(polygon, std::min(i, count - 1), &points[i]);
    // For a triangle points[3] repeats vertex 2, and the corner still missing completes a
    // parallelogram: (0, 0), (0, 1) and (1, 0) give (1, 1). With five vertices or more, vertices
    // 0, 1 and 3 are used in the same way.
    if (count != 4)
        points[2] = points[1] + points[3] - points[0];
    ZVPoint3D normal;
    table.PolygonGetNormal(polygon, &normal);
    DrawFlat(context, toPixels, points, normal, 0.5f);
}

void MixedRenderRegion(MixedRenderContext& context, const MapToPixels& toPixels, ZVObject* region)
{
    ZVPoint3D origin, up, across, normal;
    Objects().region->RegionGetFrame(region, &origin, &up, &across);
    Objects().region->RegionGetNormal(region, &normal);
    // The frame's up and across are end points, not directions, so the corner opposite the origin
    // has to take the origin off once.
    DrawFlat(context, toPixels, {origin, up, up + across - origin, across}, normal, 0.05f);
}

// --- Meshes

// Beyond the mesh its last patch goes on, with the normals of its edge.
MixedCorner MixedEvaluatePatchMesh(ZVObject* mesh, const ZVPoint2D& inMap)
{
    const ZVPatchMeshTable& table = *Objects().patchMesh;
    const auto patchOf = [](float place, int32_t count) {
        // In a mesh three patches wide, place 3 is the far edge of patch 2, not a patch of its
        // own. Place 3.2 also gives patch 2, with u = 1.2, and -0.2 gives patch 0, with u = -0.2.
        return place > 0 ? std::min(std::floor(place), static_cast<float>(count - 1)) : 0;
    };
    // The two words serve as the numbers of patches along x and y.
    const float column = patchOf(inMap.x, table.PatchMeshGetWord19(mesh));
    const float row = patchOf(inMap.y, table.PatchMeshGetWord20(mesh));
    const float u = inMap.x - column, v = inMap.y - row;
    ZVPatch* patch = nullptr;
    table.PatchMeshGetPatch(mesh, static_cast<int32_t>(column), static_cast<int32_t>(row), &patch);

    MixedCorner corner = {PatchPoints(patch).At(u, v), {}, {}};
    // The point may lie past the edge of the patch, but the normal is taken at the nearest place
    // within it.
    Host<ZVPatchSuite>().GetNormal(patch, std::clamp(u, 0.f, 1.f), std::clamp(v, 0.f, 1.f), &corner.normal);
    return corner;
}

// As a grid over the part of the map that the picture covers.
void MixedRenderPatchMesh(MixedRenderContext& context, const MapToPixels& toPixels, ZVObject* mesh, ZVObject* sourceArt)
{
    constexpr int kCells = 32;
    ZVPath2D* outline = nullptr;
    ZVPoint2D min, max;
    Objects().raster->RasterGetOutline(sourceArt, &outline);
    Host<ZVPath2DSuite>().GetControlBounds(outline, &min, &max);

    std::array<MixedCorner, kCells + 1> below, above;
    // Keeps the row before, so that a corner shared by several cells is evaluated once. Row 0 and
    // column 0 just supply corners; the 33 by 33 of them make 32 by 32 cells, or 2048 triangles.
    for (int row = 0; row <= kCells; ++row, below = above) {
        for (int column = 0; column <= kCells; ++column) {
            const ZVPoint2D inMap = {std::lerp(min.x, max.x, static_cast<float>(column) / kCells),
                                     std::lerp(min.y, max.y, static_cast<float>(row) / kCells)};
            above[column] = MixedEvaluatePatchMesh(mesh, inMap);
            above[column].texel = toPixels(inMap);
            if (row > 0 && column > 0)
                DrawQuad(context, {below[column - 1], above[column - 1], above[column], below[column]});
        }
        Host<ZVProgressSuite>().SpinBusyCursor();
    }
}

void MixedRenderSurface(MixedRenderContext& context, ZVObject* sourceArt, ZVObject* surface)
{
    const MapToPixels toPixels(surface, sourceArt);
    // A surface of another type adds no triangles.
    switch (Objects().any->GetType(surface)) {
    case kZVPolygon:
        MixedRenderPolygon(context, toPixels, surface);
        break;
    case kZVRegion:
        MixedRenderRegion(context, toPixels, surface);
        break;
    case kZVPatchMesh:
        MixedRenderPatchMesh(context, toPixels, surface, sourceArt);
        break;
    }
}

// False without memory, or when the user has cancelled.
bool DrawCollected(MixedRenderContext& context, bool isCurved)
{
    // A flat surface cannot hide parts of itself, and it is drawn beyond its outline, so it needs
    // neither depths nor hole filling.
    if (!isCurved)
        return context.DrawAll();
    const RasterArray<float> depths(static_cast<float*>(RasterMemAlloc(context.destination.Count() * sizeof(float))),
                                    RasterMemFree);
    if (!depths)
        return false;
    // The context borrows the depths, which are freed on return, so drawing that uses them must
    // end within this function.
    context.depths = depths.get();
    return context.DrawAll() && MixedFillHoles(context.destination);
}

// Outlives the single calls, so a scene can be served with a picture that was drawn for another.
KeptPictures kept;

} // namespace

void MixedForgetProc(ZVObject* scene)
{
    kept.Forget(scene);
}

int32_t MixedRenderProc(ZVObject* sourceArt, ZVObject* destinationArt, ZVObject* surface, const ZVCamera* camera,
                        ZVObject* scene)
{
    try {
        MixedRenderContext context(sourceArt, destinationArt, surface, camera, scene);
        // A raster in a format that MixedPicture does not take is left alone, without an error.
        if (!context.source.bytes || !context.destination.bytes)
            return 0;
        MixedRenderSurface(context, sourceArt, surface);
        const bool isCurved = Objects().any->GetType(surface) == kZVPatchMesh;
        std::string sourceRecipe = context.SourceRecipe();
        // The ending keeps curved drawings, which go through hole filling, apart from flat ones.
        // The source's recipe is copied here, since it is needed by itself for ReduceSource.
        std::string recipe = sourceRecipe + context.ViewRecipe() + (isCurved ? "curved" : "flat");
        // Asked before ReduceSource, so that a hit saves the reducing as well as the drawing.
        if (kept.CopyTo(context.destination, recipe, scene))
            return 0;
        context.ReduceSource(kept, std::move(sourceRecipe), scene);
        if (!DrawCollected(context, isCurved))
            return 1;
        // Reached after complete drawing alone: a cancelled picture must not be kept, or it would
        // be shown again half done.
        kept.Keep(context.destination, std::move(recipe), scene);
        return 0;
    } catch (const std::bad_alloc&) {
        // Recipes and containers may run out of memory too; this turns it into the same result as
        // a failed drawing.
        return 1;
    }
}
