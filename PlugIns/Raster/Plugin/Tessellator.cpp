/*
 * Cuts patch meshes, regions, polygons and flat art into polygons, and gives each to the renderer
 * as soon as it is made. A patch becomes a grid of vertices and then smooth polygons, cell by
 * cell; contours and flat art become flat ones without normals. Each way ends in NewPolygon, which
 * copies the vertices. Since grids and contours share one scratch array, each must be passed on
 * before the next is evaluated.
 */
#include "PlugIns/Raster/Plugin/Tessellator.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"
#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

namespace {

constexpr size_t kFewestVertices = 3;

// How a patch is cut in one direction. Where it is straight, one step crosses it, with the normals of its middle.
struct Cut {
    float At(int32_t step) const { return float(step) / float(Steps()); }
    // Both ends of a straight cut get the same normal. The halving is of integers: 8 divisions
    // give 4/8 = 0.5, but 5 give 2/5 = 0.4.
    float NormalAt(int32_t step) const { return isStraight ? float(divisions / 2) / float(divisions) : At(step); }
    int32_t Steps() const { return isStraight ? 1 : divisions; }

    int32_t divisions;
    bool isStraight;
};

// Row by row of constant v.
void EvalPatchGrid(const MeshPatches& mesh, const MeshTexture& texture, const MeshPatches::Place& place, Cut alongU,
                   Cut alongV, Tessellator::Vertex* out)
{
    const PatchPoints patch(mesh.At(place));
    for (int32_t b = 0; b <= alongV.Steps(); ++b) {
        const float v = alongV.At(b);
        const std::array<ZVPoint3D, 4> curve = patch.CurveAt(v);
        for (int32_t a = 0; a <= alongU.Steps(); ++a) {
            const ZVPoint3D normal = mesh.NormalAt(place, alongU.NormalAt(a), alongV.NormalAt(b));
            *out++ = {EvalBezier3D(curve, alongU.At(a)), Normalized(normal), texture.At(place, alongU.At(a), v)};
        }
    }
}

} // namespace

std::span<Tessellator::Vertex> DropCoincidentVertex(std::span<Tessellator::Vertex> vertices)
{
    constexpr float kSamePoint = 0.001f; // squared distance
    for (auto vertex = vertices.begin(); vertex != vertices.end(); ++vertex) {
        const auto coincides = [&](const Tessellator::Vertex& other) {
            return Dot(other.point - vertex->point, other.point - vertex->point) < kSamePoint;
        };
        // Later vertices move down one place in the caller's own array, so just the returned span
        // is valid afterwards.
        if (std::any_of(vertex + 1, vertices.end(), coincides))
            return {vertices.begin(), std::shift_left(vertex, vertices.end(), 1)};
    }
    return vertices;
}

NiStatus Tessellator::ExportPatchMesh(ZVObject* surface, uint16_t attribute, const SolidCuts& cuts)
{
    const MeshPatches mesh(surface);
    const MeshTexture texture(surface);
    // One count for the whole mesh, so that neighbouring patches cut a shared curved edge into
    // equally many steps.
    const int32_t divisions = cuts.DivisionsAt(PatchPoints(mesh.At({0, 0})).rows[0][0]);
    for (int32_t column = 0; column < mesh.counts[0]; ++column) {
        for (int32_t row = 0; row < mesh.counts[1]; ++row) {
            if (const NiStatus status = TessellatePatch(mesh, texture, {column, row}, attribute, divisions))
                return status;
        }
    }
    return NI_OK;
}

NiStatus Tessellator::TessellatePatch(const MeshPatches& mesh, const MeshTexture& texture,
                                      const MeshPatches::Place& place, uint16_t attribute, int32_t divisions)
{
    // At most one direction counts as straight, and v goes first. With 8 divisions and v straight,
    // there are 8 by 1 cells and 9 * 2 = 18 vertices.
    const Cut alongV = {divisions, Host<ZVPatchSuite>().HasFlag2(mesh.At(place)) != 0};
    const Cut alongU = {divisions, !alongV.isStraight && Host<ZVPatchSuite>().HasFlag10000(mesh.At(place))};
    const int32_t stride = alongU.Steps() + 1;
    if (!scratch.Resize(stride * (alongV.Steps() + 1)))
        return NO_MEMORY;
    EvalPatchGrid(mesh, texture, place, alongU, alongV, scratch.data());

    for (int32_t b = 0; b < alongV.Steps(); ++b) {
        for (int32_t a = 0; a < alongU.Steps(); ++a) {
            const Vertex* const first = &scratch[b * stride + a];
            // The corners go round the cell: with a stride of 5, the cell at a = 2, b = 1 has
            // vertices 7, 12, 13 and 8. They are copies, as dropping one must not disturb the grid
            // that neighbouring cells read.
            Vertex corners[] = {first[0], first[stride], first[stride + 1], first[1]};
            std::span<Vertex> cell = corners;
            if (!alongU.isStraight && !alongV.isStraight) {
                // Where a patch narrows to a point, two corners of a cell meet and a triangle is
                // left. If the second pass drops another, the two that remain make no polygon in
                // NewPolygon.
                cell = DropCoincidentVertex(corners);
                if (cell.size() < std::size(corners))
                    cell = DropCoincidentVertex(cell);
            }
            if (const NiStatus status = NewPolygon(cell, Kind::Smooth, attribute))
                return status;
        }
    }
    return NI_OK;
}

NiStatus Tessellator::ExportRegion3D(ZVObject* region, uint16_t attribute, const SolidCuts& cuts)
{
    const MapSpace space(region);
    for (int32_t index = 0; index < Objects().region->RegionCountContours(region); ++index) {
        ZVPath3D* const contour = Objects().region->RegionGetContour(region, index);
        ZVPoint3D start;
        Host<ZVPath3DSuite>().GetPoint(contour, 0, &start);
        // Each contour is cut as finely as its own start asks for. The first is the outline and
        // must reach the renderer before its holes.
        const std::vector<ZVPoint3D> points = FlattenContour(contour, cuts.DivisionsAt(start));
        if (index == 0 && points.size() < kFewestVertices)
            break; // its holes would be cut into the polygon before it
        if (const NiStatus status = ExportContour(space, points, index == 0 ? Kind::Flat : Kind::Hole, attribute))
            return status;
    }
    return NI_OK;
}

NiStatus Tessellator::ExportPolygon3D(ZVObject* polygon, uint16_t attribute)
{
    return ExportContour(MapSpace(polygon), VerticesOfPolygon(polygon), Kind::Flat, attribute);
}

NiStatus Tessellator::ExportContour(const MapSpace& space, std::span<const ZVPoint3D> points, Kind kind,
                                    uint16_t attribute)
{
    if (!scratch.Resize(points.size()))
        return NO_MEMORY;
    for (size_t i = 0; i < points.size(); ++i) {
        // The normal is left as it was, perhaps from an earlier patch, since flat polygons and
        // holes don't copy it.
        scratch[i].point = points[i];
        scratch[i].inTexture = space.InTexture(points[i]);
    }
    return NewPolygon(scratch, kind, attribute);
}

NiStatus Tessellator::SupplyArtObject(ZVObject* flatArt, uint16_t attribute)
{
    const auto [a, b, c, d] = CornersOfFlatArt(flatArt);
    const Vertex corners[] = {{a, {}, {0, 0}}, {b, {}, {0, 1}}, {c, {}, {1, 1}}, {d, {}, {1, 0}}};
    return NewPolygon(corners, Kind::Flat, attribute);
}

NiStatus Tessellator::NewPolygon(std::span<const Vertex> vertices, Kind kind, uint16_t attribute)
{
    // Floats per vertex: three for the point and two for the texture, plus three for a normal. The
    // loop below must write exactly as many: a smooth quad takes 4 * 8 = 32.
    constexpr int kFlatVertexSize = 5, kSmoothVertexSize = 8;
    // Too few vertices count as success, so a collapsed cell or a tiny hole doesn't end the
    // export.
    if (vertices.size() < kFewestVertices)
        return NI_OK;
    const bool isSmooth = kind == Kind::Smooth;
    const NiPolyRequest request = {int(vertices.size()), isSmooth ? kSmoothVertexSize : kFlatVertexSize};
    NiContext& context = *renderer.environment.context;
    void* data = nullptr;
    if (const NiStatus status = NfPrimitiveNewData(context, CLASS_POLYGON, data, &request))
        return status;

    auto& polygon = *static_cast<NiPolyData*>(data);
    polygon.layout = LAYOUT_UV | (isSmooth ? LAYOUT_NORMAL : 0);
    polygon.attribute = attribute;
    polygon.flags = kind == Kind::Hole ? uint32_t(POLY_HOLE) : 0;
    for (float* out = polygon.vertices; const auto& [point, normal, inTexture] : vertices) {
        out = std::ranges::copy(std::array{point.x, point.y, point.z}, out).out;
        if (isSmooth)
            out = std::ranges::copy(std::array{normal.x, normal.y, normal.z}, out).out;
        out = std::ranges::copy(std::array{inTexture.x, inTexture.y}, out).out;
    }

    NiPrimitive* primitive = nullptr;
    if (const NiStatus status = NfPrimitiveNew(context, primitive, data, CLASS_POLYGON)) {
        // No primitive has taken the data over yet, so it must be freed here.
        NfPrimitiveFreeData(context, CLASS_POLYGON, data);
        return status;
    }
    if (kind == Kind::Hole)
        primitive->flags |= PRIM_HOLE;
    ++polygonCount;
    return renderer.AddPrimitive(*primitive, nullptr);
}
