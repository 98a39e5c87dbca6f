#include "PlugIns/Draft/DraftGeometry.h"

#include "PlugIns/Common/Facets/ArtPicture.h"
#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/Facets/MeshTexture.h"
#include "PlugIns/Common/Facets/RenderUnits.h"
#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kChords = 4;

// How often a patch is cut between two of its opposite edges. Where it is straight once will do, unless it narrows as
// the side of a cone does: there each triangle has the measures of one edge, which would tear artwork and light.
uint32_t ChordsBetween(const ZVPoint3D& edge, const ZVPoint3D& opposite, bool isStraight)
{
    constexpr float kAlike = 0.75f * 0.75f; // of squares
    const auto [shorter, longer] = std::minmax({Dot(edge, edge), Dot(opposite, opposite)});
    return isStraight && shorter >= kAlike * longer ? 1 : kChords;
}

// Where a patch is straight its normals are those of its middle: the tip of a cone has none that suits all its sides.
void AddPatch(KitSurface& faces, const MeshPatches& mesh, const MeshTexture& texture, const MeshPatches::Place& place)
{
    constexpr float kMiddle = 0.5f;
    ZVPatch* const patch = mesh.At(place);
    const PatchPoints points(patch);
    const bool isStraightInS = Host<ZVPatchSuite>().HasFlag10000(patch);
    const bool isStraightInT = Host<ZVPatchSuite>().HasFlag2(patch);
    const auto& first = points.rows.front();
    const auto& last = points.rows.back();
    const uint32_t alongS = ChordsBetween(first[3] - first[0], last[3] - last[0], isStraightInS);
    const uint32_t alongT = ChordsBetween(last[0] - first[0], last[3] - first[3], isStraightInT);
    for (uint32_t i = 0; i <= alongS; ++i) {
        for (uint32_t j = 0; j <= alongT; ++j) {
            const float s = static_cast<float>(i) / static_cast<float>(alongS);
            const float t = static_cast<float>(j) / static_cast<float>(alongT);
            const auto here = static_cast<uint32_t>(faces.vertices.size()), before = here - (alongT + 1);
            const ZVPoint3D normal = mesh.NormalAt(place, isStraightInS ? kMiddle : s, isStraightInT ? kMiddle : t);
            faces.vertices.push_back({points.At(s, t), normal, texture.At(place, s, t)});
            if (i > 0 && j > 0)
                faces.triangles.insert(faces.triangles.end(),
                                       {{before - 1, here - 1, here}, {before - 1, here, before}});
        }
    }
}

void DraftPatchMeshToFaces(KitSurface& faces, ZVObject* surface)
{
    const MeshPatches mesh(surface);
    const MeshTexture texture(surface);
    for (int32_t row = 0; row < mesh.counts[1]; ++row) {
        for (int32_t column = 0; column < mesh.counts[0]; ++column)
            AddPatch(faces, mesh, texture, {column, row});
    }
}

void DraftPolygonToFaces(KitSurface& faces, ZVObject* polygon)
{
    const MapSpace space(polygon);
    ZVPoint3D normal;
    Objects().polygon->PolygonGetNormal(polygon, &normal);
    for (const ZVPoint3D& point : VerticesOfPolygon(polygon))
        faces.vertices.push_back({point, normal, space.InTexture(point)});
}

// A bridge leads from the end of the outline to each hole and back. It has no width, so it may cross anything.
void DraftRegionToFaces(KitSurface& faces, ZVObject* region)
{
    const MapSpace space(region);
    ZVPoint3D normal;
    Objects().region->RegionGetNormal(region, &normal);
    for (int32_t i = 0; i < Objects().region->RegionCountContours(region); ++i) {
        std::vector<ZVPoint3D> points = FlattenContour(Objects().region->RegionGetContour(region, i), kChords);
        if (points.size() < 3 && i == 0)
            return;
        if (points.size() < 3)
            continue;
        if (i > 0)
            points.insert(points.end(), {points.front(), faces.vertices.back().point});
        for (const ZVPoint3D& point : points)
            faces.vertices.push_back({point, normal, space.InTexture(point)});
    }
}

// Half a pixel on the screen at a quarter of the size, or more: a texture sees lines in pixels of up to 16 texels.
// Where the art is wide enough, the margin consists of whole texels of each version, so that shapes end exactly where
// they do.
float MarginOfArt(float extent)
{
    constexpr float kNarrowest = 2, kLeastWhole = 64; // points
    constexpr float kUnits = KitTexture::kSide / SheetAxis::kUnit;
    const float margin = std::max(kNarrowest, (kLeastWhole - extent) / 2);
    const float units = std::ceil(kUnits * margin / (extent + 2 * margin));
    return units < kUnits / 2 ? extent * units / (kUnits - 2 * units) : margin;
}

void DraftArtQuad(KitSurface& faces, ZVObject* object)
{
    constexpr ZVPoint3D kFront = {0, 0, -1};
    const ZVBox2D box = DraftArtFrame(object);
    faces.vertices = {{{box.x0, box.y0, 0}, kFront, {0, 0}},
                      {{box.x0, box.y1, 0}, kFront, {0, 1}},
                      {{box.x1, box.y1, 0}, kFront, {1, 1}},
                      {{box.x1, box.y0, 0}, kFront, {1, 0}}};
}

// False after a cancel.
bool DraftSurfaceProc(KitSurface& faces, ZVObject* surface, DraftProgress progress)
{
    const int32_t type = Objects().any->GetType(surface);
    switch (type) {
    case kZVPatchMesh:
        DraftPatchMeshToFaces(faces, surface);
        break;
    case kZVPolygon:
        DraftPolygonToFaces(faces, surface);
        break;
    case kZVRegion:
        DraftRegionToFaces(faces, surface);
        break;
    case kZVArtObject:
        DraftArtQuad(faces, surface);
        break;
    }
    if (progress == kDraftSilently)
        return true;
    Host<ZVProgressSuite>().Increment(RenderUnitsOf(type));
    return !Host<ZVProgressSuite>().TestCancel();
}

} // namespace

ZVBox2D DraftArtFrame(ZVObject* object)
{
    return FrameAround(object, MarginOfArt);
}

bool DraftHasOtherFrame(const Clump& clump)
{
    constexpr float kMostChange = 1.25f;
    if (clump.surfaces.empty() || !IsFlatArt(clump.owner))
        return false;
    const std::vector<KitVertex>& corners = clump.surfaces.front().vertices;
    const ZVBox2D frame = DraftArtFrame(clump.owner);
    const auto isOther = [](float before, float now) {
        return std::max(before, now) > kMostChange * std::min(before, now);
    };
    return isOther(corners[2].point.x - corners[0].point.x, frame.x1 - frame.x0) ||
           isOther(corners[2].point.y - corners[0].point.y, frame.y1 - frame.y0);
}

// An artwork is its own one surface.
std::optional<Clump> DraftMakeClump(ZVObject* object, DraftProgress progress)
{
    const bool isArtwork = IsFlatArt(object);
    Clump clump;
    clump.owner = object;
    clump.surfaces.resize(isArtwork ? 1 : Objects().gObject->GObjectCountSurfaces(object));
    for (int32_t index = 0; KitSurface & faces : clump.surfaces) {
        if (!DraftSurfaceProc(faces, isArtwork ? object : Objects().gObject->GObjectGetSurface(object, index++),
                              progress))
            return std::nullopt;
    }
    return clump;
}
