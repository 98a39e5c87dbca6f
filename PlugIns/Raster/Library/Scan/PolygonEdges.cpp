/*
 * Sends the outline of a polygon through the clipper and makes edges from what is left: sides for
 * a filled polygon, lines for a wireframe. NiPolygonScanConvert chooses between the two after
 * dropping polygons that are culled or meant for rays only. Both ways share the skeleton's
 * clipper, so its vertices must be used before the next outline or line goes through it. Filled
 * polygons may also get screen gradients of depth and texture coordinates, which are fitted before
 * their sides are made.
 */
#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

namespace {

constexpr int kMostLineCopies = 3;

// The plane that fits one or more values of the projected vertices best.
template<class Values>
struct NiSpanPlaneFit {
    void AddEdge(const float* a, const float* b, const Values& from, const Values& to)
    {
        // A sum around the outline stands for an integral over its inside. These sums and `area`
        // in FitGradients are all doubled and change sign together with the direction of the
        // outline, so both cancel in the division. On a unit square whose values equal x, alongX
        // is -2 and the area 2, which gives a slope of 1.
        alongX += (from + to) * (double(a[1]) - b[1]);
        alongY += (double(a[0]) + b[0]) * (from - to);
    }

    Values alongX = {}, alongY = {};
};

void FitGradients(const NiRenderer& renderer, const NiClipper& clipper, NiWorldPolygon& world)
{
    using Pair = double __attribute__((vector_size(2 * sizeof(double)))); // u and v
    constexpr int kDepth = 2;
    const NiNeeds mask = world.format.mask;
    const bool hasFootprints = (mask & NEED_UV) && (mask & NEED_UV_EXTENT);
    if (!hasFootprints && renderer.kind != NiRendererKind::Depth)
        return;

    const int u = hasFootprints ? NiVarOffset(mask, NEED_UV) : 0;
    NiSpanPlaneFit<double> depth;
    NiSpanPlaneFit<Pair> uv;
    double area = 0;
    // Starting with the last vertex counts the side that closes the outline. There must be at
    // least one vertex, which the caller checks.
    const float* a = clipper.Vertex(clipper.Count() - 1);
    for (int i = 0; i < clipper.Count(); ++i) {
        const float* const b = clipper.Vertex(i);
        depth.AddEdge(a, b, a[kDepth], b[kDepth]);
        uv.AddEdge(a, b, Pair{a[u], a[u + 1]}, Pair{b[u], b[u + 1]});
        area += (double(a[1]) + b[1]) * (double(a[0]) - b[0]);
        a = b;
    }
    // An area of zero, or one that is no finite number, gives no plane, and the gradients stay as
    // they were.
    if (!std::isnormal(area))
        return;
    world.depth = {float(-depth.alongX / area), float(-depth.alongY / area)};
    const Pair perColumn = -uv.alongX / area, perRow = -uv.alongY / area;
    world.u = {float(perColumn[0]), float(perRow[0])};
    world.v = {float(perColumn[1]), float(perRow[1])};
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
        // NiReport decides: if it turns the failure into NI_OK, the loop goes on with the next
        // side.
        if (NiStatus stop = status ? NiReport(skeleton.renderer, status) : NI_OK)
            return stop;
    }
    return NI_OK;
}

// Where a pixel has several sample rows, a line is drawn in several.
NiStatus MakeLines(NiSkeleton& skeleton, NiPrimitive& primitive, const NiWorldPolygon& world)
{
    // Filter type 4 gives two copies, so a line is made three times, each one sample row lower
    // than the last. Types up to 2 give a single line.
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
            // The arrays last until the call returns, which is enough because the edge copies the
            // positions it keeps.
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
