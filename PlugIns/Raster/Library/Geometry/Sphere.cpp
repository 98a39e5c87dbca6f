/*
 * Implements the sphere class: its bounds, its place in the view, its form in camera space and its
 * breaking into polygons. Activate resolves the surface and stores center, axes and radius in
 * camera space as world data. Traverse needs that world data and lets Tessellator cut the sphere
 * into facets, which go to the renderer one by one. Classify derives the camera-space form anew,
 * so it also works before activation.
 */
#include "PlugIns/Raster/Library/Geometry/Sphere.h"

#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"

#include <numbers>

namespace {

// One band would be both the first and the last, and AddFacet would make only its northern cap.
constexpr int kLeastResolution = 2;
constexpr uint16_t kFacetGroups = LAYOUT_NORMAL | LAYOUT_UV | LAYOUT_OBJECT_POINT;

// A sphere stays one under any transform: it keeps the volume that the transform gives it.
NiWorldSphere InCameraSpace(const NiSphereData& sphere, NiStateMatrices matrices)
{
    const NiMatrix& m = matrices.transform;
    // The determinant is the factor by which the volume grows, and its cube root scales the
    // radius. Scaling by 2, 1 and 4 gives 8, so a radius of 3 becomes 6. The absolute value keeps
    // the radius positive under a mirroring transform.
    const float determinant = NiVecDot(NiVectorAt(m[0]), NiVecCross(NiVectorAt(m[1]), NiVectorAt(m[2])));
    const NiVector pole = NiVecUnit(NiXformDir(matrices.normalMatrix, sphere.pole));
    const NiVector meridian = NiVecUnit(NiXformDir(matrices.normalMatrix, sphere.meridian));
    return {NiXformPoint(m, sphere.center), pole, meridian, NiVecUnit(NiVecCross(meridian, pole)),
            sphere.radius * std::cbrt(std::abs(determinant))};
}

NiStatus GetBounds(NiPrimitive& primitive, NiBoundKind wanted, NiBound& bound)
{
    const auto& sphere = primitive.DataAs<NiSphereData>();
    if (wanted == NiBoundKind::Infinite)
        return UNKNOWN_BOUND_TYPE;
    return NiBoundConvert(NiBound::OfSphere(sphere.center, sphere.radius), bound,
                          wanted == NiBoundKind::Own ? NiBoundKind::Sphere : wanted);
}

NiStatus Classify(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices, NiScreenExtent& extent)
{
    const NiWorldSphere world = InCameraSpace(primitive.DataAs<NiSphereData>(), matrices);
    const NiBox box = NiBoxGrown({world.center, world.center}, {world.radius, world.radius, world.radius});
    // The box is already in camera space; the identity keeps the transform from being applied
    // twice.
    return NiBoundClassify(viewBox, NiMatIdentity(), NiBound::OfBox(box), extent);
}

NiStatus Activate(NiRenderer& renderer, NiPrimitive& primitive, NiStateMatrices matrices)
{
    // World data from an earlier activation must be released first, or it would be lost here.
    if (primitive.worldData)
        return FAILURE;
    const auto& sphere = primitive.DataAs<NiSphereData>();
    if (NiStatus status = NiPrimVarMask(renderer, primitive, sphere.attribute))
        return status;
    // A sphere computes its variables instead of reading them from vertices, so the format claims
    // all that are needed. The check can then fail only on the result type.
    NiVertexFormat computable = {primitive.variableMask};
    if (NiStatus status = NiPrimCheckProcVars(renderer, primitive, computable))
        return status;
    primitive.worldData = NiNew<NiWorldSphere>(InCameraSpace(sphere, matrices));
    return primitive.worldData ? NI_OK : NO_MEMORY;
}

// Cuts a sphere along circles of latitude, counted from the north pole, and twice as many meridians.
class Tessellator {
public:
    // Circles run from 0 at the north pole to `bands` at the south pole. A meridian may equal
    // `meridians`, which is the seam reached from the other side.
    struct Place {
        int circle, meridian;
    };

    Tessellator(NiRenderer& renderer, NiPrimitive& primitive)
        : renderer(renderer),
          primitive(primitive),
          sphere(primitive.DataAs<NiSphereData>()),
          world(*primitive.WorldAs<NiWorldSphere>()),
          bands(sphere.resolution),
          meridians(2 * bands)
    {
    }

    NiStatus AddFacets()
    {
        // A resolution of 4 gives 8 meridians: 8 triangles at each pole and 16 quadrilaterals
        // between them, 32 facets in all.
        for (int band = 0; band < bands; ++band)
            for (int m = 0; m < meridians; ++m)
                if (NiStatus status = AddFacet(band, m))
                    return status;
        return NI_OK;
    }

private:
    NiStatus AddFacet(int band, int m)
    {
        // At a pole two corners of a quadrilateral would coincide, so the first and last bands use
        // triangles. The three cases keep the same winding.
        if (band == 0)
            return Add({{0, m}, {1, m}, {1, m + 1}});
        if (band == bands - 1)
            return Add({{band, m + 1}, {band, m}, {bands, m}});
        return Add({{band, m + 1}, {band, m}, {band + 1, m}, {band + 1, m + 1}});
    }

    NiStatus Add(std::initializer_list<Place> places)
    {
        float values[4 * kNiMaxVertexSize];
        NiVertexArray facet = {values, places.size(), 0, uint16_t(sphere.layout & kFacetGroups)};
        // The vertex size follows from the layout, so it can be filled in only now.
        facet.size = facet.Offset();
        float* vertex = values;
        for (Place place : places)
            MakeVertex(place, facet, std::exchange(vertex, vertex + facet.size));
        return NiAddFacet(renderer, primitive, facet, sphere.attribute);
    }

    void MakeVertex(Place place, const NiVertexArray& facet, float* vertex) const
    {
        // The seam and the poles must be the same points from every side.
        const bool atPole = place.circle == 0 || place.circle == bands;
        const double step = std::numbers::pi / bands;
        // Meridian 8 of 8 wraps to longitude 0 and gives exactly the same point as meridian 0. The
        // ring is forced to 0 at the poles because the computed sine of pi is not exactly 0. One
        // step serves both angles, since there are twice as many meridians as bands.
        const double ring = atPole ? 0 : std::sin(place.circle * step), longitude = place.meridian % meridians * step;
        const NiVector q = {float(std::cos(longitude) * ring), float(std::cos(place.circle * step)),
                            float(-std::sin(longitude) * ring)};
        const NiVector outward = world.meridian * q.x + world.pole * q.y + world.third * q.z;

        NiStoreVector(world.center + outward * world.radius, vertex);
        if (facet.layout & LAYOUT_NORMAL)
            NiStoreVector(outward, vertex + facet.Offset(LAYOUT_NORMAL));
        if (facet.layout & LAYOUT_UV) {
            float* uv = vertex + facet.Offset(LAYOUT_UV);
            // The meridian is not wrapped here, so u runs from 1 down to 0 and the last facet does
            // not jump back. A pole takes the middle of its triangle: with 8 meridians the first
            // one spans 1 to 0.875 and its pole gets 0.9375.
            uv[0] = 1 - (place.meridian + (atPole ? 0.5f : 0)) / meridians;
            uv[1] = 1 - float(place.circle) / bands;
        }
        // Here q is still in the sphere's own axes, so the object point does not depend on the
        // camera.
        if (facet.layout & LAYOUT_OBJECT_POINT)
            NiStoreVector(NiSphereObjectPoint(q), vertex + facet.Offset(LAYOUT_OBJECT_POINT));
    }

    NiRenderer& renderer;
    NiPrimitive& primitive;
    const NiSphereData& sphere;
    const NiWorldSphere& world;
    int bands, meridians;
};

NiStatus Traverse(NiRenderer& renderer, NiPrimitive& primitive)
{
    if (!primitive.worldData)
        return FAILURE;
    if (primitive.DataAs<NiSphereData>().resolution < kLeastResolution)
        return DEGENERATE_GEOMETRY;
    return Tessellator(renderer, primitive).AddFacets();
}

NiStatus Print(NiPrimitive& primitive)
{
    const auto& sphere = primitive.DataAs<NiSphereData>();
    fprintf(stderr, "sphere: pos %.1f %.1f %.1f rad %.1f attr %d\n", sphere.center.x, sphere.center.y, sphere.center.z,
            sphere.radius, sphere.attribute);
    return NI_OK;
}

} // namespace

// There is no ScanConvert, so a sphere reaches the scan through Traverse. Release frees the
// NiWorldSphere that Activate made.
constinit const NiPrimClass kNiSphereClass = {
    .id = CLASS_SPHERE,
    .Intersect = NiSphereIntersect,
    .GetBounds = GetBounds,
    .HitInfo = NiSphereHitInfo,
    .Traverse = Traverse,
    .NewData = NiNewData<NiSphereData>,
    .FreeData = NiFreeData<NiSphereData>,
    .Release = NiFreeWorldData<NiWorldSphere>,
    .Print = Print,
    .Activate = Activate,
    .Classify = Classify,
};
