/*
 * Implements the polygon primitive, from its creation to the world data that is scan converted or
 * hit by rays. NiMakePolygon copies the caller's vertices into one block with their header.
 * Activate then finds the facet normal, decides which way the polygon faces and whether it is
 * culled, and stores converted vertices and a plane in `worldData`, which Release and Deactivate
 * free. Classify works without world data, so it can come before Activate. NiAddFacet makes
 * polygons out of the parts of another primitive.
 */
#include "PlugIns/Raster/Library/Geometry/Polygon.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr int kLeastVertices = 3;

NiStatus NewData(NiContext&, void*& data, const void* argument)
{
    const auto* request = static_cast<const NiPolyRequest*>(argument);
    // The upper limits keep both counts within the 16-bit fields below. No vertices at all are
    // accepted here and refused later, by GetBounds and NiFacetNormal.
    if (!request || request->vertexCount < 0 || request->vertexCount > UINT16_MAX ||
        request->floatsPerVertex < kNiPositionSize || request->floatsPerVertex > UINT16_MAX)
        return INVALID_ARGUMENT;
    // Header and vertices share one block and are freed together. The product begins with sizeof
    // and so is computed as size_t, where int could overflow. Four vertices of 8 floats take 4 * 4
    // * 8 = 128 bytes after the header.
    data = NiAllocBytes(sizeof(NiPolyData) + sizeof(float) * request->vertexCount * request->floatsPerVertex);
    if (!data)
        return NO_MEMORY;
    auto* polygon = new (data) NiPolyData;
    polygon->vertexCount = uint16_t(request->vertexCount);
    polygon->floatsPerVertex = uint16_t(request->floatsPerVertex);
    polygon->vertices = reinterpret_cast<float*>(polygon + 1);
    return NI_OK;
}

NiStatus GetBounds(NiPrimitive& primitive, NiBoundKind wanted, NiBound& bound)
{
    const NiVertexArray vertices = primitive.DataAs<NiPolyData>().Vertices();
    return vertices.count ? NiAnswerBox(vertices.Box(), wanted, bound) : DEGENERATE_GEOMETRY;
}

NiStatus PrepareShading(NiRenderer& renderer, NiPrimitive& primitive)
{
    return NiPrimVarMask(renderer, primitive, primitive.DataAs<NiPolyData>().attribute);
}

NiStatus Print(NiPrimitive& primitive)
{
    const auto& data = primitive.DataAs<NiPolyData>();
    fprintf(stderr, "polygon: #verts %d #vars %d flags %d attr %d\n", data.vertexCount, data.floatsPerVertex,
            int(data.flags), data.attribute);
    return NI_OK;
}

// `normal` is that of the outline also for a hole, in the camera's space.
uint16_t FacingFlags(const NiRenderer& renderer, const NiPrimitive& primitive, const NiVector& point,
                     const NiVector& normal)
{
    if (renderer.kind != NiRendererKind::Scanline)
        return 0;
    // In perspective the eye is at the origin, so `point` is also the direction of view; otherwise
    // the view runs along z. With the point at (0, 0, 5) and normal (0, 0, -1) the product is -5,
    // a front face. A polygon seen edge-on gives 0 and counts as a back face.
    const bool backFacing = (renderer.environment.perspective ? NiVecDot(normal, point) : normal.z) >= 0;
    const bool culled = backFacing ? primitive.Has(PRIM_CULL_BACK) || (primitive.variableMask & PROC_ONE_SIDED)
                                   : primitive.Has(PRIM_CULL_FRONT);
    // With ray tracing a culled polygon must remain for the rays, so Activate still makes its
    // vertices; WORLD_CULLED would leave them out.
    const uint16_t whenCulled = renderer.options & OPTION_RAY_TRACING ? WORLD_RAYS_ONLY : WORLD_CULLED;
    return (backFacing ? WORLD_BACK_FACING : 0) | (culled ? whenCulled : 0);
}

// The nearest vertex in that direction that lies elsewhere.
size_t DistinctNeighbor(const NiVertexArray& input, size_t index, size_t step)
{
    // A step of count - 1 goes backwards: with 5 vertices, from index 0 to 4 and then 3. If all
    // positions coincide, the walk ends at `index` itself.
    size_t other = (index + step) % input.count;
    while (other != index && input.Position(other) == input.Position(index))
        other = (other + step) % input.count;
    return other;
}

bool AreEqual(const NiVertexArray& input, size_t a, size_t b)
{
    return std::equal(input[a], input[a] + input.size, input[b]);
}

// Leaves out those that repeat the one before in all their values: at the tip of a cone, each side of a polygon has its
// own normal. Answers how many places there are.
int MakeWorldVertices(NiWorldPolygon& world, const NiVertexConversion& conversion, const NiVector& facetNormal)
{
    const NiVertexArray& input = conversion.input;
    int kept = 0, places = 0;
    for (size_t i = 0, before = input.count - 1; i < input.count; before = i++) {
        // Places count changes of position around the outline, kept vertices count changes of any
        // value. Corners A, A, B, C with two different normals at A give 3 places but 4 vertices.
        places += input.Position(i) != input.Position(before);
        if (i > 0 && AreEqual(input, i, before))
            continue;
        // Vertices without normals of their own get the facet's. On a back face either is turned
        // round, so that it points to the viewer's side.
        const NiVector normal = input.layout & LAYOUT_NORMAL ? input.Normal(i) : facetNormal;
        float* const vertex = world.Vertex(kept++);
        conversion.Preshade(i, world.IsBackFacing() ? -normal : normal, vertex);
        if (conversion.MustComputeTangents())
            conversion.ComputeTangents(DistinctNeighbor(input, i, input.count - 1), i, DistinctNeighbor(input, i, 1),
                                       vertex);
    }
    // The loop always keeps vertex 0, so an outline that closes by repeating it is shortened at
    // the end.
    world.vertexCount = uint16_t(AreEqual(input, input.count - 1, 0) ? kept - 1 : kept);
    return places;
}

NiStatus Activate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices)
{
    // Existing world data would be lost if it were replaced, so it must be freed before another
    // activation.
    if (primitive.worldData)
        return PRIM_MULTIPLE_CALLS_TO_ACTIVATE;
    const auto& data = primitive.DataAs<NiPolyData>();
    const NiVertexArray input = data.Vertices();
    NiVertexFormat format;
    if (NiStatus status = NiPrimVertexFormat(renderer, primitive, data.attribute, input, format))
        return status;
    NiVector facetNormal;
    if (NiStatus status = NiFacetNormal(input, facetNormal))
        return status;
    // The order of a hole's vertices gives the opposite normal to its outline's, and both must
    // face the same way.
    if (primitive.Has(PRIM_HOLE))
        facetNormal = -facetNormal;

    const NiVector point = NiXformPoint(matrices.transform, input.Position(0));
    const NiVector normal = NiXformNormal(matrices.normalMatrix, facetNormal);
    const uint16_t flags = FacingFlags(renderer, primitive, point, normal);
    const bool culled = flags & WORLD_CULLED;
    // A culled polygon needs just its flags and format. Otherwise there is room for all input
    // vertices, though MakeWorldVertices may keep fewer.
    void* block = NiAllocBytes(sizeof(NiWorldPolygon) + (culled ? 0 : sizeof(float) * input.count * format.size));
    if (!block)
        return NO_MEMORY;
    NiOwned<NiWorldPolygon> world(new (block) NiWorldPolygon);
    world->flags = flags;
    world->format = format;
    if (!culled) {
        const int places = MakeWorldVertices(
            *world, {input, format, matrices.transform, matrices.normalMatrix, renderer.environment.perspective},
            facetNormal);
        // Checked by places, since vertices that differ only in other values span no area. `world`
        // still owns the block and frees it on this return.
        if (places < kLeastVertices)
            return DEGENERATE_GEOMETRY;
        // Turned like the vertex normals, so the plane of a back face also points to the viewer's
        // side.
        world->plane = NiPlane::Through(point, world->IsBackFacing() ? -normal : normal);
    }
    // Set last, so a failed activation leaves the primitive inactive.
    primitive.worldData = world.release();
    return NI_OK;
}

// Never against the crop window: a hole and its outline must both be there wherever one is.
NiStatus Classify(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices, NiScreenExtent& extent)
{
    const NiVertexArray vertices = primitive.DataAs<NiPolyData>().Vertices();
    const auto corner = [&](size_t i) { return NiXformPoint(matrices.transform, vertices.Position(i)); };
    NiExtentBuilder builder(viewBox, viewBox.range);
    for (size_t i = 0; i < vertices.count; ++i)
        builder.AddCorner(corner(i));
    if (builder.CrossesNearPlane())
        for (size_t i = 0; i < vertices.count; ++i)
            builder.AddEdge(corner(i), corner((i + 1) % vertices.count));
    extent = builder.Extent();
    return NI_OK;
}

// Depth maps hold slopes as the change towards the sample before.
NiStatus GetDepthSlopes(const NiPrimitive& primitive, float& perColumn, float& perRow)
{
    const auto* world = primitive.WorldAs<NiWorldPolygon>();
    // Without activation there are no slopes to answer.
    if (!world)
        return FAILURE;
    perColumn = -world->depth.perColumn;
    perRow = -world->depth.perRow;
    return NI_OK;
}

} // namespace

constinit const NiPrimClass kNiPolygonClass = {
    .id = CLASS_POLYGON,
    .Intersect = NiPolygonIntersect,
    .GetBounds = GetBounds,
    .HitInfo = NiPolygonHitInfo,
    .NewData = NewData,
    .FreeData = NiFreeData<NiPolyData>,
    .Release = NiFreeWorldData<NiWorldPolygon>,
    .ScanConvert = NiPolygonScanConvert,
    .PrepareShading = PrepareShading,
    .Print = Print,
    .Activate = Activate,
    .GetYMax = NiVerticesYMax<NiPolyData>,
    .Classify = Classify,
    .Deactivate = NiFreeWorldData<NiWorldPolygon>,
    .GetDepthSlopes = GetDepthSlopes,
};

NiPlane NiPlane::Through(const NiVector& point, const NiVector& normal)
{
    const float x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    // The two axes kept are those other than the normal's largest, so the polygon never collapses
    // to a line when that one is dropped. Normal (0.1, -0.9, 0.3) drops y and keeps axes 0 and 2.
    // In a tie x goes before y, and y before z.
    const int dominant = x >= y && x >= z ? 0 : y >= z ? 1 : 2;
    return {normal, NiVecDot(normal, point), uint8_t(dominant == 0 ? 1 : 0), uint8_t(dominant == 2 ? 1 : 2)};
}

// Adds up one term per edge, so no single corner decides the normal and repeated vertices add
// nothing. Each sum is twice the area seen along its axis: the unit square (0,0), (1,0), (1,1),
// (0,1) at z = 0 gives 0, 0 and 2. With no vertices the loop is not entered and the sums are zero.
std::array<double, 3> NiNewellSums(const NiVertexArray& vertices)
{
    std::array<double, 3> sums = {};
    for (size_t i = 0, before = vertices.count - 1; i < vertices.count; before = i++) {
        const float *a = vertices[before], *b = vertices[i];
        sums[0] += (double(a[2]) + b[2]) * (double(a[1]) - b[1]);
        sums[1] += (double(a[0]) + b[0]) * (double(a[2]) - b[2]);
        sums[2] += (double(a[1]) + b[1]) * (double(a[0]) - b[0]);
    }
    return sums;
}

NiStatus NiFacetNormal(const NiVertexArray& vertices, NiVector& normal)
{
    const auto [x, y, z] = NiNewellSums(vertices);
    const double length = std::sqrt(x * x + y * y + z * z);
    // Not only zero is refused: a denormal, infinite or NaN length would not give a usable unit
    // vector either.
    if (vertices.count < kLeastVertices || !std::isnormal(length))
        return DEGENERATE_GEOMETRY;
    normal = {float(x / length), float(y / length), float(z / length)};
    return NI_OK;
}

std::optional<NiVector> NiGeometricNormal(const NiPrimitive& primitive)
{
    // Other classes keep different world data, so the class has to be checked before the cast
    // below.
    if (primitive.primClass->id != CLASS_POLYGON || !primitive.worldData)
        return std::nullopt;
    return primitive.WorldAs<NiWorldPolygon>()->plane.normal;
}

NiStatus NiMakePolygon(NiContext& context, const NiVertexArray& vertices, uint16_t attribute,
                       NiRef<NiPrimitive>& polygon)
{
    // Counts outside the limits are refused by NewData with INVALID_ARGUMENT.
    const NiPolyRequest request = {int(vertices.count), vertices.size};
    if (NiStatus status = NiPrimitiveMake(context, CLASS_POLYGON, polygon, &request))
        return status;
    auto& data = polygon->DataAs<NiPolyData>();
    data.layout = vertices.layout;
    data.attribute = attribute;
    std::copy_n(vertices.values, vertices.count * vertices.size, data.vertices);
    return NI_OK;
}

NiStatus NiAddFacet(NiRenderer& renderer, const NiPrimitive& whole, const NiVertexArray& vertices, uint16_t attribute)
{
    NiRef<NiPrimitive> facet;
    if (NiStatus status = NiMakePolygon(*renderer.environment.context, vertices, attribute, facet))
        return status;
    // Of the flags only PRIM_OVERLAY is handed down, so a hole or culling flag of the whole does
    // not reach its facets. State, surface and variable mask are shared, which makes the facets
    // shade like the whole.
    facet->flags |= whole.flags & PRIM_OVERLAY;
    facet->objectId = whole.objectId;
    facet->state = whole.state;
    facet->surface = whole.surface;
    facet->variableMask = whole.variableMask;
    return renderer.AddPrimitive(*facet, nullptr);
}
