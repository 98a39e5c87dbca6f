/*
 * Converts the host's surfaces into geometry records with a uv and a normal for each vertex.
 * Regions are flattened to outlines, polygons are taken over, patches are sampled on a grid and
 * art objects become rectangles. Points go to the geometry and attributes to a parallel list, and
 * both must grow in the same order, because the file matches them by position. A shape that ends
 * up without vertices is the sign that there is nothing to write.
 */
#include "PlugIns/Metafile/Export/MetafileShapes.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"

constexpr uint32_t kChords = 8; // of a curve, and of a patch along each curved direction
constexpr std::size_t kFewestVertices = 3;

using Outline = std::vector<ZVPoint3D>;

void MetafileShape::AddVertex(const ZVPoint3D& point, const Vertex& attributes)
{
    // Both lists are extended together, so that the attributes at an index belong to the point at
    // that index.
    geometry.Add(point);
    vertices.push_back(attributes);
}

static void AddOutline(MetafileShape& shape, const MapSpace& space, const Outline& outline, const ZVPoint3D& normal)
{
    shape.geometry.AddCounted(outline);
    for (const ZVPoint3D& point : outline)
        shape.vertices.push_back({space.InTexture(point), normal});
}

// A hole without area is left out; a region without area has no outlines at all.
static std::vector<Outline> OutlinesOf(ZVObject* region)
{
    std::vector<Outline> outlines;
    for (int32_t index = 0; index < Objects().region->RegionCountContours(region); ++index) {
        ZVPath3D* const contour = Objects().region->RegionGetContour(region, index);
        Outline outline = FlattenContour(contour, kChords);
        // Puts the contour's starting point in front of the flattened ones: emplace makes room at
        // the beginning, and the host fills it in.
        Host<ZVPath3DSuite>().GetPoint(contour, 0, &*outline.emplace(outline.begin()));
        if (outline.size() >= kFewestVertices)
            outlines.push_back(std::move(outline));
        else if (index == 0)
            break;
    }
    return outlines;
}

MetafileShape ShapeOfRegion(ZVObject* region)
{
    const std::vector<Outline> outlines = OutlinesOf(region);
    ZVPoint3D normal;
    Objects().region->RegionGetNormal(region, &normal);

    MetafileShape shape = {MetafileObject(MetafileType::kGeneralPolygon), {}};
    // The number of outlines precedes them. It may be 0; the vertices are then empty too, and the
    // shape isn't written.
    shape.geometry.Add(static_cast<uint32_t>(outlines.size()));
    const MapSpace space(region);
    for (const Outline& outline : outlines)
        AddOutline(shape, space, outline, normal);
    return shape;
}

MetafileShape ShapeOfPolygon(ZVObject* polygon)
{
    const Outline outline = VerticesOfPolygon(polygon);
    ZVPoint3D normal;
    Objects().polygon->PolygonGetNormal(polygon, &normal);

    MetafileShape shape = {MetafileObject(MetafileType::kPolygon), {}};
    // With fewer than three vertices the shape stays without any, and the output passes over it.
    if (outline.size() >= kFewestVertices)
        AddOutline(shape, MapSpace(polygon), outline, normal);
    return shape;
}

MetafileShape ShapeOfPatch(const MeshPatches& mesh, const MeshPatches::Place& place)
{
    ZVPatch* const patch = mesh.At(place);
    const PatchPoints points(patch);
    // A direction flagged by the host takes a single chord, the others eight. A patch curved both
    // ways has 9 by 9, or 81 vertices; one curved in a single direction has 18.
    const uint32_t alongU = Host<ZVPatchSuite>().HasFlag10000(patch) ? 1 : kChords;
    const uint32_t alongV = Host<ZVPatchSuite>().HasFlag2(patch) ? 1 : kChords;

    MetafileShape shape = {MetafileObject(MetafileType::kTriGrid), {}};
    // Rows come first, then columns, as in the loops below, where u runs fastest.
    shape.geometry.Add(alongV + 1, alongU + 1);
    for (uint32_t row = 0; row <= alongV; ++row) {
        for (uint32_t column = 0; column <= alongU; ++column) {
            // The last column divides to exactly 1, so the grid reaches the patch's edge. With
            // eight chords, column 4 is at 0.5.
            const float u = static_cast<float>(column) / static_cast<float>(alongU);
            const float v = static_cast<float>(row) / static_cast<float>(alongV);
            // The uv is asked of the mesh, not of the patch, because all patches share the mesh's
            // texture.
            shape.AddVertex(points.At(u, v), {mesh.InMesh(place, u, v), Normalized(mesh.NormalAt(place, u, v))});
        }
    }
    return shape;
}

MetafileShape ShapeOfArt(ZVObject* artObject)
{
    // Serves both as uv and as choice of corner: {0, 1} picks x0 and y1. In this order, in a box
    // with x0 below x1 and y0 below y1, the outline turns about negative z, in agreement with
    // kFront.
    constexpr ZVPoint2D kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    constexpr ZVPoint3D kFront = {0, 0, -1};
    ZVBox2D box;
    Objects().artObject->ArtObjectGetBounds(artObject, &box);

    MetafileShape shape = {MetafileObject(MetafileType::kPolygon), {}};
    shape.geometry.Add(static_cast<uint32_t>(std::size(kCorners)));
    for (const ZVPoint2D& uv : kCorners)
        shape.AddVertex({uv.x ? box.x1 : box.x0, uv.y ? box.y1 : box.y0, 0}, {uv, kFront});
    return shape;
}
