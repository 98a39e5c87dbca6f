#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

namespace {

constexpr int kMostLineCopies = 3;

// Of one value of the projected vertices, from the plane that fits them best.
NiGradient NiSpanPlaneFit(const NiVertexArray& projected, int variable)
{
    const auto [a, b, c] = NiNewellSums(projected, variable);
    return std::isnormal(c) ? NiGradient{float(-a / c), float(-b / c)} : NiGradient();
}

void FitGradients(const NiRenderer& renderer, const NiClipper& clipper, NiWorldPolygon& world)
{
    const NiNeeds mask = world.format.mask;
    const bool hasFootprints = (mask & NEED_UV) && (mask & NEED_UV_EXTENT);
    const NiVertexArray projected = {clipper.Vertex(0), size_t(clipper.Count()), world.format.size, 0};
    if (hasFootprints || renderer.kind == NiRendererKind::Depth)
        world.depth = NiSpanPlaneFit(projected, 2);
    if (hasFootprints) {
        world.u = NiSpanPlaneFit(projected, NiVarOffset(mask, NEED_UV));
        world.v = NiSpanPlaneFit(projected, NiVarOffset(mask, NEED_UV) + 1);
    }
}

NiStatus MakePolygonEdges(NiSkeleton& skeleton, NiPrimitive& primitive, NiWorldPolygon& world)
{
    if (world.format.size > kNiMaxVertexSize)
        return BAD_NUM_VARS;
    NiClipper& clipper = skeleton.clipper;
    if (NiStatus status = primitive.Has(PRIM_INSIDE)
                              ? clipper.Project(world.Vertex(0), world.vertexCount, world.format)
                              : clipper.NiClipPolygon(world.Vertex(0), world.vertexCount, world.format))
        return status;
    const int count = clipper.Count();
    if (count > 0)
        FitGradients(skeleton.renderer, clipper, world);
    for (int i = 0; i < count; ++i) {
        const NiStatus status = skeleton.edges.NiMakePEN(primitive, clipper.InFixedPoint(i),
                                                         clipper.InFixedPoint(i + 1 < count ? i + 1 : 0));
        if (NiStatus stop = status ? NiReport(skeleton.renderer, status) : NI_OK)
            return stop;
    }
    return NI_OK;
}

// Where a pixel has several sample rows, a line is drawn in several.
NiStatus MakeLines(NiSkeleton& skeleton, NiPrimitive& primitive, const NiWorldPolygon& world)
{
    const int copies = std::clamp(skeleton.grid.filterType - 2, 0, kMostLineCopies);
    NiClipper& clipper = skeleton.clipper;
    for (int i = 0, before = world.vertexCount - 1; i < world.vertexCount; before = i++) {
        if (NiStatus status = clipper.NiClipLine(world.Position(before), world.Position(i)))
            return status;
        for (int lowered = 0; clipper.Count() > 0 && lowered <= copies; ++lowered) {
            const auto end = [&](int k) {
                const float* vertex = clipper.Vertex(k);
                return std::array{NiToFixed(vertex[0]), NiToFixed(vertex[1] - lowered), NiToFixed(vertex[2])};
            };
            if (NiStatus status = skeleton.edges.NiMakeLEN(primitive, end(0).data(), end(1).data()))
                return status;
        }
    }
    return NI_OK;
}

} // namespace

NiStatus NiPolygonScanConvert(NiRenderer& renderer, NiPrimitive& primitive)
{
    auto* world = primitive.WorldAs<NiWorldPolygon>();
    if (!world)
        return FAILURE;
    if (world->flags & (WORLD_CULLED | WORLD_RAYS_ONLY))
        return NI_OK;
    NiSkeleton& skeleton = *NiScanRendererOf(renderer).skeleton;
    if (const NiStatus status = skeleton.ahead.Meet(primitive))
        return status;
    return world->format.mask & PROC_WIREFRAME ? MakeLines(skeleton, primitive, *world)
                                               : MakePolygonEdges(skeleton, primitive, *world);
}
