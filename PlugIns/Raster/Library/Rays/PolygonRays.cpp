/*
 * Finds where a ray meets a polygon or a mesh triangle, and later supplies the shading values at
 * that place. The two Intersect functions share the plane and triangle tests and leave the
 * weights, with the fan index or element number, in a NiHitRecord. The HitInfo functions rely on
 * that record and on the same world vertices still being there, and blend the three corners with
 * its weights. Planes of a mesh and texture densities of a polygon are worked out on first use and
 * kept with the world geometry.
 */
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Geometry/TriangleMesh.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"

#include <numbers>

// Rays against what is flat: polygons, as fans of triangles, and the triangles of meshes.

namespace {

constexpr float kGrazing = 0.00025f;  // the cosine below which a ray runs along a plane
constexpr float kOwnStart = 0.00025f; // of the tolerance
// Compared with a determinant that is twice the triangle's area as projected on two axes.
constexpr double kNoArea = 1e-10;
// Keeps the footprint of a grazing ray finite: the slant can widen the radius 1000 times at most.
constexpr float kLeastConeCosine = 0.001f;

std::optional<float> MeetPlane(const NiPlane& plane, const NiRayQuery& query, float nearest)
{
    const NiRay& ray = query.ray;
    const float cosine = NiVecDot(plane.normal, ray.direction);
    // The negated comparison also turns away a cosine that is no number.
    if (!(std::abs(cosine) >= kGrazing))
        return std::nullopt;
    // For the plane z = 10, a ray from z = 4 straight along z has t = 6.
    const float t = (plane.d - NiVecDot(plane.normal, ray.origin)) / cosine;
    // The lower limit keeps a ray from meeting the surface on which it starts: a tolerance of 2
    // rules out t below 0.0005. A limit of 0 means none. A hit exactly at `nearest` loses to the
    // earlier one, while one exactly at the ray's own maximum still counts.
    if (!(t >= query.tolerance * kOwnStart) || (nearest != 0 && t >= nearest) ||
        (ray.maxDistance != 0 && t > ray.maxDistance))
        return std::nullopt;
    return t;
}

enum class Placing { Outside, Inside, NoArea };

// Inside, the weights are stored in the record, whose point lies in the plane.
Placing PlaceInTriangle(const NiPlane& plane, const float* first, const float* second, const float* third,
                        NiHitRecord& record)
{
    // The triangle is flattened onto two axes and the point is written as the first corner plus
    // shares of two edges. With corners (0, 0), (4, 0), (0, 4) and the point (1, 2), the
    // determinant is 16, the second weight 0.25 and the third 0.5, which leaves 0.25 for the
    // first.
    const int a = plane.axisA, b = plane.axisB;
    const double e1a = second[a] - first[a], e1b = second[b] - first[b];
    const double e2a = third[a] - first[a], e2b = third[b] - first[b];
    const double pa = record.point[a] - first[a], pb = record.point[b] - first[b];
    const double determinant = e1a * e2b - e1b * e2a;
    if (std::abs(determinant) < kNoArea)
        return Placing::NoArea;
    const double ofThird = (e1a * pb - e1b * pa) / determinant, ofSecond = (pa * e2b - pb * e2a) / determinant;
    // Points on an edge count as inside, so a ray through an edge shared by two triangles is not
    // lost between them.
    if (!(ofThird >= 0 && ofSecond >= 0 && ofThird + ofSecond <= 1))
        return Placing::Outside;
    record.secondWeight = float(ofSecond);
    record.thirdWeight = float(ofThird);
    return Placing::Inside;
}

// A place that two sides reach with different values is there twice.
bool EndsInTip(const NiWorldPolygon& world, int fanIndex)
{
    // Such a fan triangle has no area by design, so the caller does not report it.
    const NiVector first = world.Position(0), second = world.Position(fanIndex - 1), third = world.Position(fanIndex);
    return first == second || second == third || third == first;
}

bool MakePlanes(const NiTriMeshData& mesh, NiWorldMesh& world)
{
    if (!world.planes.Resize(mesh.triangles.size()))
        return false;
    // Planes share the index of their triangle, and the normal's side follows the order of the
    // corners.
    std::ranges::transform(mesh.triangles, world.planes.begin(), [&](const NiTriangle& triangle) {
        const auto corner = [&](int i) { return NiVectorAt(world.Vertex(triangle[i])); };
        return NiPlane::Through(corner(0), NiVecUnit(NiVecCross(corner(1) - corner(0), corner(2) - corner(0))));
    });
    return true;
}

// The values of three world vertices at a hit between them. `turned` says whether the ray came from behind.
NiStatus InterpolateHit(const float* const (&corners)[3], NiNeeds mask, const NiHitRecord& hit, const NiRay& ray,
                        NiShadeContext& context, bool& turned)
{
    float values[kNiMaxVertexSize];
    const float firstWeight = 1 - hit.secondWeight - hit.thirdWeight;
    // Positions are left out, since the record already holds the point.
    for (int i = kNiPositionSize, end = NiVarOffset(mask); i < end; ++i)
        values[i] = corners[0][i] * firstWeight + corners[1][i] * hit.secondWeight + corners[2][i] * hit.thirdWeight;
    const auto group = [&](NiNeeds need) { return mask & need ? values + NiVarOffset(mask, need) : nullptr; };

    // Set before anything can fail, because NiMeshHitInfo reads it before it looks at the status.
    // Without normals it stays false.
    turned = false;
    if (const float* given = group(NEED_NORMAL)) {
        NiVector normal;
        // A blend of unit normals is shorter than 1, and opposite ones can cancel out, so this
        // step may fail.
        if (NiStatus status = NiVecNormalize(NiVectorAt(given), normal))
            return status;
        turned = NiFaceRay(normal, ray, context);
    }
    if (const float* uv = group(NEED_UV))
        context.uv[0] = {uv[0], uv[1]};
    if (const float* point = group(NEED_OBJECT_POINT))
        context.Pobj[0] = NiVectorAt(point);
    if (const float* tangents = group(NEED_TANGENTS)) {
        context.dPdu[0] = NiVecUnit(NiVectorAt(tangents));
        context.dPdv[0] = NiVecUnit(NiVectorAt(tangents + 3));
    }
    if (const float* color = group(NEED_VERTEX_COLOR))
        context.vertexColor[0] = {color[0], color[1], color[2], color[3]};
    return NI_OK;
}

NiVector2 TextureDensities(NiWorldPolygon& world)
{
    if (world.flags & WORLD_HAS_DENSITIES)
        return world.densities;
    // The axis numbers add up to 3, so this is the one the plane's two axes leave over: axes 0 and
    // 1 give 2.
    const int dominant = 3 - world.plane.axisA - world.plane.axisB;
    const double area = std::abs(NiNewellSums(world.Vertices())[dominant]) / 2;
    const auto density = [&](int offset) {
        float least = world.Vertex(0)[offset], greatest = least;
        for (int i = 1; i < world.vertexCount; ++i) {
            least = std::min(least, world.Vertex(i)[offset]);
            greatest = std::max(greatest, world.Vertex(i)[offset]);
        }
        // A coordinate that runs from 0 to 1 over an area of 4 has a density of 0.25. Without area
        // the density is 0, which avoids a division by zero.
        return area > 0 ? float((greatest - least) / area) : 0;
    };
    const int uv = NiVarOffset(world.format.mask, NEED_UV);
    world.flags |= WORLD_HAS_DENSITIES;
    return world.densities = {density(uv), density(uv + 1)};
}

// From the area on which the ray's cone meets the polygon.
NiVector2 ConeFootprint(NiWorldPolygon& world, const NiRay& ray, float coneAngle)
{
    const float cosine = std::max(kLeastConeCosine, std::abs(NiVecDot(world.plane.normal, ray.direction)));
    // With a tangent of 0.01, a way of 100 and a cosine of 0.5 the radius is 2 and the area about
    // 12.6; a density of 0.25 then gives an extent of about 3.1.
    const float radius = std::tan(coneAngle) * ray.travelled / cosine;
    const float area = std::numbers::pi_v<float> * radius * radius;
    const NiVector2 densities = TextureDensities(world);
    return {densities.u * area, densities.v * area};
}

} // namespace

NiStatus NiPolygonIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
{
    const auto* world = primitive.WorldAs<NiWorldPolygon>();
    if (!world)
        return FAILURE;
    const std::optional<float> t = MeetPlane(world->plane, query, query.maxDistance);
    // A polygon is flat, so a ray that starts on it cannot meet it again.
    if (!t || query.ray.source == &primitive)
        return NI_OK;

    NiHitRecord record = {query.ray.At(*t), &primitive, *t};
    // The fan index names the triangle's last corner. A pentagon is tried as 0 1 2, 0 2 3 and 0 3
    // 4, and the index of the one that holds the point stays in the record for NiPolygonHitInfo.
    for (record.fanIndex = 2; record.fanIndex < world->vertexCount; ++record.fanIndex) {
        const Placing placing = PlaceInTriangle(world->plane, world->Vertex(0), world->Vertex(record.fanIndex - 1),
                                                world->Vertex(record.fanIndex), record);
        if (placing == Placing::Inside) {
            // The flag drops the hit but still ends the search, as the place has been found.
            if (!(primitive.DataAs<NiPolyData>().flags & POLY_NEVER_HIT))
                hit = record;
            break;
        }
        if (placing == Placing::NoArea && !EndsInTip(*world, record.fanIndex))
            if (NiStatus stop = NiReport(*environment.renderer, NON_PLANAR_GEOMETRY))
                return stop;
    }
    return NI_OK;
}

NiStatus NiMeshIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
{
    const auto& mesh = primitive.DataAs<NiTriMeshData>();
    auto* world = primitive.WorldAs<NiWorldMesh>();
    if (!world || query.element > mesh.triangles.size())
        return FAILURE;
    if (world->planes.empty() && !MakePlanes(mesh, *world))
        return NO_MEMORY;

    // Element 0 stands for the whole mesh; element 5 tests only the triangle at index 4.
    const size_t end = query.element ? query.element : mesh.triangles.size();
    for (size_t i = query.element ? query.element - 1 : 0; i < end; ++i) {
        // Within the mesh each hit becomes the limit for the triangles after it. There is no test
        // of the ray's source as for polygons, since a mesh can meet its own rays elsewhere.
        const std::optional<float> t = MeetPlane(world->planes[i], query, hit ? hit->t : query.maxDistance);
        if (!t)
            continue;
        // The element is stored even when the whole mesh was asked for, because NiMeshHitInfo
        // finds the triangle by it.
        NiHitRecord record = {.point = query.ray.At(*t), .primitive = &primitive, .t = *t, .element = uint32_t(i + 1)};
        const auto corner = [&](int k) { return world->Vertex(mesh.triangles[i][k]); };
        const Placing placing = PlaceInTriangle(world->planes[i], corner(0), corner(1), corner(2), record);
        if (placing == Placing::Inside)
            hit = record;
        else if (placing == Placing::NoArea)
            if (NiStatus stop = NiReport(*environment.renderer, NON_PLANAR_GEOMETRY))
                return stop;
    }
    return NI_OK;
}

NiStatus NiPolygonHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context)
{
    NiWorldPolygon& world = *primitive.WorldAs<NiWorldPolygon>();
    const NiNeeds mask = world.format.mask;
    bool turned;
    if (NiStatus status = InterpolateHit({world.Vertex(0), world.Vertex(hit.fanIndex - 1), world.Vertex(hit.fanIndex)},
                                         mask, hit, ray, context, turned))
        return status;
    const NiRenderer& renderer = *primitive.state->renderer;
    // The densities read texture coordinates from the vertices, so NEED_UV is required beside the
    // extent.
    if ((mask & NEED_UV) && (mask & NEED_UV_EXTENT) && (renderer.options & OPTION_RAY_CONES))
        context.uvExtent[0] = ConeFootprint(world, ray, renderer.coneAngle);
    // True if just one of the two holds; a turned normal on a back-facing polygon cancels out.
    context.inside[0] = turned != world.IsBackFacing();
    // Extras are refused only after the rest of the context has been filled in.
    return mask & NEED_EXTRAS ? NOT_SUPPORTED : NI_OK;
}

NiStatus NiMeshHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context)
{
    const NiWorldMesh& world = *primitive.WorldAs<NiWorldMesh>();
    const NiTriangle& t = primitive.DataAs<NiTriMeshData>().triangles[hit.element - 1];
    bool turned;
    const NiStatus status = InterpolateHit({world.Vertex(t[0]), world.Vertex(t[1]), world.Vertex(t[2])},
                                           world.format.mask, hit, ray, context, turned);
    context.inside[0] = turned;
    return status;
}
