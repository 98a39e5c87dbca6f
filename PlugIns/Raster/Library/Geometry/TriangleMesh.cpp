/*
 * Implements the primitive class for meshes of triangles that share vertices. NewData makes room
 * for the application's vertices and indices, and Activate turns the vertices into world vertices,
 * once for each vertex and not for each corner. Traverse then needs that world data, and hands the
 * triangles one by one to NiAddFacet as small vertex arrays. GetBounds and NextElement work from
 * the application's data alone, so they do not depend on Activate.
 */
#include "PlugIns/Raster/Library/Geometry/TriangleMesh.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr int kCorners = 3;

NiStatus NewData(NiContext&, void*& data, const void* argument)
{
    // The upper limit is there because the count is stored in 16 bits; the lower one guarantees a
    // position in each vertex, and a divisor other than zero in VertexCount.
    const auto* request = static_cast<const NiTriMeshRequest*>(argument);
    if (!request || request->floatsPerVertex < kNiPositionSize || request->floatsPerVertex > UINT16_MAX)
        return INVALID_ARGUMENT;
    NiOwned<NiTriMeshData> mesh(NiNew<NiTriMeshData>());
    // The vertex product is taken in size_t, as 2^30 vertices of 8 floats would overflow 32 bits.
    // Until the release below, `mesh` owns everything, so a failed Resize leaks nothing.
    if (!mesh || !mesh->triangles.Resize(request->triangleCount) ||
        !mesh->vertices.Resize(size_t(request->vertexCount) * request->floatsPerVertex))
        return NO_MEMORY;
    mesh->floatsPerVertex = uint16_t(request->floatsPerVertex);
    data = mesh.release();
    return NI_OK;
}

NiStatus CheckTriangles(const NiTriMeshData& mesh)
{
    // A box needs at least one vertex. A mesh with vertices but no triangles does pass.
    if (mesh.vertices.empty())
        return DEGENERATE_GEOMETRY;
    // Indices count from 0: with 4 vertices, 3 is the largest allowed.
    const auto inRange = [count = mesh.VertexCount()](const NiTriangle& t) { return std::ranges::max(t) < count; };
    return std::ranges::all_of(mesh.triangles, inRange) ? NI_OK : PRIM_BAD_PRIMITIVE;
}

NiStatus GetBounds(NiPrimitive& primitive, NiBoundKind wanted, NiBound& bound)
{
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    if (NiStatus status = CheckTriangles(mesh))
        return status;
    // The box is in the object's space and covers all the vertices, including those that no
    // triangle uses.
    return NiAnswerBox(mesh.Vertices().Box(), wanted, bound);
}

bool NextElement(NiPrimitive& primitive, uint32_t index, NiBox& box)
{
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    // An element is one triangle, and false tells the caller that there are no more. The indices
    // are used as they stand, so they must already be in range.
    if (index >= mesh.triangles.size())
        return false;
    box = NiBoxAround(kCorners, [&](size_t i) { return mesh.Vertices().Position(mesh.triangles[index][i]); });
    return true;
}

NiStatus Activate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices)
{
    if (primitive.worldData)
        return PRIM_MULTIPLE_CALLS_TO_ACTIVATE;
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    const NiVertexArray input = mesh.Vertices();
    NiVertexFormat format;
    if (NiStatus status = NiPrimVertexFormat(renderer, primitive, mesh.attribute, input, format))
        return status;
    if (!(mesh.layout & LAYOUT_NORMAL))
        return SURFACE_NORMALS_REQUIRED;
    // Must come before the tangents are computed, which look up vertices by these indices.
    if (NiStatus status = CheckTriangles(mesh))
        return status;
    NiOwned<NiWorldMesh> world(NiNew<NiWorldMesh>());
    if (!world || !world->vertices.Resize(input.count * format.size))
        return NO_MEMORY;
    world->format = format;

    const NiVertexConversion conversion = {input, format, matrices.transform, matrices.normalMatrix,
                                           renderer.environment.perspective};
    for (size_t i = 0; i < input.count; ++i)
        conversion.Preshade(i, input.Normal(i), world->Vertex(i));
    // A second pass, because ComputeTangents reads the position and normal that Preshade has
    // written. A vertex shared by several triangles keeps the tangents from the last of them. For
    // corner 0 the previous corner is 2 and the next is 1.
    if (conversion.MustComputeTangents())
        for (const NiTriangle& t : mesh.triangles)
            for (int i = 0; i < kCorners; ++i)
                conversion.ComputeTangents(t[(i + 2) % kCorners], t[i], t[(i + 1) % kCorners], world->Vertex(t[i]));
    // Set only once everything has succeeded, so after a failure the primitive still counts as not
    // activated.
    primitive.worldData = world.release();
    return NI_OK;
}

// The groups that an application's vertex can have; the facet computes the others anew.
float* CopyGivenGroups(const float* vertex, NiNeeds mask, float* out)
{
    // Groups are packed without gaps. With a normal, a reflection and UV in the mask, the UV is
    // read from offset 9 but written at 6, right behind the normal. Extra values are not copied.
    out = std::copy_n(vertex, kNiPositionSize, out);
    for (const NiVertexGroup& group : kNiVertexGroups)
        if (group.layout && (mask & group.need))
            out = std::copy_n(vertex + NiVarOffset(mask, group.need), group.size, out);
    return out;
}

NiStatus Traverse(NiRenderer& renderer, NiPrimitive& primitive)
{
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    const auto* world = primitive.WorldAs<NiWorldMesh>();
    if (!world)
        return FAILURE;
    // Large enough: a position and all the groups that can be given come to 21 floats, below
    // kNiMaxVertexSize.
    float values[kCorners * kNiMaxVertexSize];
    NiVertexArray facet = {values, kCorners, 0, 0};
    // The layout follows the mask of the world vertices and not the mesh's own, since it has to
    // describe exactly what CopyGivenGroups writes.
    for (const NiVertexGroup& group : kNiVertexGroups)
        facet.layout |= world->format.mask & group.need ? group.layout : 0;
    facet.size = facet.Offset();

    for (const NiTriangle& triangle : mesh.triangles) {
        // Starts over for each triangle, so the three corners lie in a row, facet.size apart, as
        // `facet` expects.
        float* out = values;
        for (uint32_t index : triangle)
            out = CopyGivenGroups(world->Vertex(index), world->format.mask, out);
        if (NiStatus status = NiAddFacet(renderer, primitive, facet, mesh.attribute))
            return status;
    }
    return NI_OK;
}

NiStatus Print(NiPrimitive& primitive)
{
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    fprintf(stderr, "Triangle Mesh: #verts %d #vars %d flags %d attr %d\n", int(mesh.VertexCount()),
            mesh.floatsPerVertex, mesh.flags, mesh.attribute);
    return NI_OK;
}

} // namespace

// FreeData is for what NewData made, Release for the world data that Activate made.
constinit const NiPrimClass kNiTriangleMeshClass = {
    .id = CLASS_TRIANGLE_MESH,
    .Intersect = NiMeshIntersect,
    .GetBounds = GetBounds,
    .HitInfo = NiMeshHitInfo,
    .Traverse = Traverse,
    .NewData = NewData,
    .FreeData = NiFreeData<NiTriMeshData>,
    .Release = NiFreeWorldData<NiWorldMesh>,
    .Print = Print,
    .Activate = Activate,
    .GetYMax = NiVerticesYMax<NiTriMeshData>,
    .NextElement = NextElement,
};
