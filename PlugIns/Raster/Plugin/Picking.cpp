/*
 * Finds the object under a click by intersecting the scene's geometry with it. HitScene walks the
 * shown objects from last to first; for each one Picker sets the world matrix, passes over
 * surfaces whose box on the screen misses the click, and breaks the others into flat faces. Each
 * face goes from object to view space, is clipped in front of the eye, and only then projected and
 * given to RasterHitFace. Offer collects the depths and keeps the nearest, so the order of the
 * walk decides between equal ones.
 */
#include "PlugIns/Raster/Plugin/Picking.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/Facets/MeshPatches.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Raster/Plugin/FaceHit.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

#include <ranges>

namespace {

constexpr int kPatchCells = 4;      // along each side
constexpr int kContourChords = 8;   // for each curve
constexpr float kSameDepth = 1e-5f; // as a share: rounding keeps planes that are one just apart

// As a distance from the eye. Without a lens nothing is too near.
float NearestSeenBy(const ZVCamera* camera)
{
    int32_t projection = 0;
    float near = 0;
    Host<ZVCameraSuite>().GetProjection(camera, &projection);
    Host<ZVCameraSuite>().GetHither(camera, &near);
    // Minus infinity lets every finite depth pass, so nothing is clipped without perspective.
    return projection == kZVPerspective ? near : -HUGE_VALF;
}

class Picker {
public:
    Picker(const ZVCamera* camera, const ZVPoint2D& click, float scale)
        : camera(camera),
          click(click),
          scale(scale),
          nearestSeen(NearestSeenBy(camera))
    {
    }

    void HitObject(ZVObject* object)
    {
        // InView reads this matrix, so it must be set before any part of the object is tested.
        worldMatrix = TransformOf(object);
        if (IsFlatArt(object))
            return HitArtObject(object);
        ForEachSurface(object, [&](ZVObject* surface) {
            HitSurface(surface);
            return NI_OK;
        });
    }

    SceneHit nearest;

private:
    ZVPoint3D InView(const ZVPoint3D& point) const
    {
        ZVPoint3D inWorld, inView;
        Host<ZVMatrix4Suite>().TransformPoint(&inWorld, &point, &worldMatrix);
        Host<ZVCameraSuite>().WorldToCamera(camera, &inWorld, &inView);
        return inView;
    }

    ZVPoint3D InPicture(const ZVPoint3D& inView) const
    {
        ZVPoint3D onPage;
        Host<ZVCameraSuite>().ProjectPoint(camera, &inView, &onPage);
        // The depth is scaled along with x and y, so a face keeps its slope at any zoom; Offer
        // divides the scale out again.
        return onPage * scale;
    }

    // Of an outline in view space, the part that is seen: what lies behind the eye would be upside down.
    std::vector<ZVPoint3D> SeenPart(std::span<const ZVPoint3D> outline) const
    {
        std::vector<ZVPoint3D> seen;
        for (size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
            const ZVPoint3D &from = outline[before], &to = outline[i];
            // An edge that crosses the limit adds its crossing point before its own end, which
            // keeps the outline in order. From z 2 to z 10 with the limit at 4, the crossing lies
            // at (4 - 2) / (10 - 2), a quarter of the way. The divisor cannot be 0, as the ends
            // lie on different sides.
            if ((from.z > nearestSeen) != (to.z > nearestSeen))
                seen.push_back(InPicture(Between(from, to, (nearestSeen - from.z) / (to.z - from.z))));
            if (to.z > nearestSeen)
                seen.push_back(InPicture(to));
        }
        return seen;
    }

    template<class Points>
    std::vector<ZVPoint3D> Projected(Points points) const
    {
        // The points come by value, so only this copy is moved into view space.
        for (ZVPoint3D& point : points)
            point = InView(point);
        return SeenPart(points);
    }

    void Offer(ZVObject* object, std::optional<float> scaledDepth)
    {
        if (!scaledDepth)
            return;
        const float depth = *scaledDepth / scale;
        // A later offer must be nearer by more than the tolerance. With the nearest at 1000 that
        // is 0.01, so 999.995 changes nothing and the object offered first stays.
        if (!nearest.object || depth < nearest.depth - kSameDepth * std::abs(nearest.depth))
            nearest = {object, depth};
    }

    void HitArtObject(ZVObject* flatArt) { Offer(flatArt, RasterHitFace(Projected(CornersOfFlatArt(flatArt)), click)); }

    // Then its picture may end anywhere.
    bool ReachesBehindEye(const ZVBox3D& inWorld) const
    {
        for (int32_t index = 0; index < std::ssize(inWorld.corners); ++index) {
            ZVPoint3D corner, inView;
            Host<ZVBBox3DSuite>().GetCorner(&inWorld, index, &corner);
            Host<ZVCameraSuite>().WorldToCamera(camera, &corner, &inView);
            if (inView.z <= nearestSeen)
                return true;
        }
        return false;
    }

    void HitSurface(ZVObject* surface)
    {
        const ZVBox3D bounds = BoundsOfSurface(surface, worldMatrix);
        const ZVBox2D box = ScreenBox(camera, bounds);
        const bool isWithin = box.x0 * scale < click.x && click.x < box.x1 * scale && box.y0 * scale < click.y &&
                              click.y < box.y1 * scale;
        // The box on the screen rules a surface out only if all of it lies in front of the eye;
        // otherwise its projected corners say nothing about where the picture ends.
        if (!isWithin && !ReachesBehindEye(bounds))
            return;
        switch (Objects().any->GetType(surface)) {
        case kZVPatchMesh:
            return HitPatchMesh(surface);
        case kZVRegion:
            return HitRegion(surface);
        case kZVPolygon:
            return HitPolygon(surface);
        }
    }

    void HitPolygon(ZVObject* polygon) { Offer(polygon, RasterHitFace(Projected(VerticesOfPolygon(polygon)), click)); }

    void HitRegion(ZVObject* region)
    {
        ZVPoint3D origin, up, across;
        Objects().region->RegionGetFrame(region, &origin, &up, &across);
        // The frame's three points and the fourth corner they imply make one flat face, which
        // gives the depth. The contours only decide whether the click is on the region, so they
        // are left until the frame is hit.
        const std::optional<float> depth =
            RasterHitFace(Projected(std::array{origin, up, up + across - origin, across}), click);
        if (depth && HitContours(region))
            Offer(region, depth);
    }

    // Within the outline and in none of the holes.
    bool HitContours(ZVObject* region) const
    {
        for (int32_t index = 0; index < Objects().region->RegionCountContours(region); ++index) {
            // The first contour must hold the click and the others must not. A region without
            // contours passes.
            if (HitContour(Objects().region->RegionGetContour(region, index)) != (index == 0))
                return false;
        }
        return true;
    }

    bool HitContour(ZVPath3D* contour) const
    {
        return RasterPointInPolygon(Projected(FlattenContour(contour, kContourChords)), click);
    }

    void HitPatchMesh(ZVObject* surface)
    {
        const MeshPatches mesh(surface);
        for (int32_t row = 0; row < mesh.counts[1]; ++row) {
            for (int32_t column = 0; column < mesh.counts[0]; ++column)
                HitPatch(surface, PatchPoints(mesh.At({column, row})));
        }
    }

    void HitPatch(ZVObject* surface, const PatchPoints& patch)
    {
        // The grid stays in view space, because clipping has to come before projection.
        // Neighbouring cells share its points, so their edges meet exactly.
        ZVPoint3D grid[kPatchCells + 1][kPatchCells + 1];
        for (int i = 0; i <= kPatchCells; ++i) {
            for (int j = 0; j <= kPatchCells; ++j) {
                grid[i][j] = InView(patch.At(float(i) / kPatchCells, float(j) / kPatchCells));
                // By now the other three corners of the cell are filled in, from the row before
                // and the column before.
                if (i > 0 && j > 0)
                    HitCell(surface, {grid[i - 1][j - 1], grid[i - 1][j], grid[i][j], grid[i][j - 1]});
            }
        }
    }

    // A cell is not quite flat: as two triangles it leaves no gaps to its neighbours.
    void HitCell(ZVObject* surface, const std::array<ZVPoint3D, 4>& corners)
    {
        // Each triangle is clipped by itself and may come out with four corners; it stays convex,
        // so the fan in RasterHitFace still covers it.
        Offer(surface, RasterHitFace(SeenPart(std::array{corners[0], corners[1], corners[2]}), click));
        Offer(surface, RasterHitFace(SeenPart(std::array{corners[0], corners[2], corners[3]}), click));
    }

    const ZVCamera* const camera;
    const ZVPoint2D click;
    const float scale;
    const float nearestSeen; // as a distance from the eye
    ZVMatrix worldMatrix;    // of the object being tested
};

} // namespace

SceneHit HitScene(ZVObject* scene, const ZVCamera* camera, const ZVPoint2D& click, float pixelsPerPoint)
{
    NiArray<ZVObject*> objects;
    // If the list cannot be made, the answer is the same as for a click on nothing: a null object.
    if (!ListShownObjects(scene, false, objects))
        return {};
    Picker picker(camera, click, pixelsPerPoint);
    // Last to first, since Offer keeps the earlier offer of two at the same depth and the later
    // object is the one that shows.
    for (ZVObject* const object : std::views::reverse(objects))
        picker.HitObject(object);
    return picker.nearest;
}
