/*
 * Measures solids by integrating over their surfaces, without relying on the code that built them.
 * Encloses adds up each surface's area-weighted normals and its share of the volume in a Flux,
 * first requires the normals to cancel, and then compares the volume. SurfaceKinds and
 * CountSolidObjects give tests a short spelling of the surfaces and a count for finding leaks.
 */
#include "Tests/App/Scene/Solids/SolidMeasures.h"

#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Tests/App/Art/Shapes.h"

namespace {

// Integrates polynomials up to degree 9 from 0 to 1 exactly.
constexpr struct {
    double x, weight;
} kGauss[] = {{0.046910077030668, 0.118463442528095},
              {0.230765344947158, 0.239314335249683},
              {0.5, 0.284444444444444},
              {0.769234655052842, 0.239314335249683},
              {0.953089922969332, 0.118463442528095}};

constexpr Vector3 kOffCentre{-37, 53, -71}; // no face lies in a plane through it, so every one counts

// The sum of the normals of a closed surface is 0, and that of point . normal three times its volume.
struct Flux {
    void Add(const Vector3& point, const Vector3& normal)
    {
        sum += normal;
        area += normal.Length();
        // The normal's length is the area it stands for. Outward faces add volume and inward ones
        // subtract, so a solid turned inside out comes out negative.
        volume += Dot(point - kOffCentre, normal) / 3;
    }

    void Add(const BezierPatch& patch)
    {
        // In each parameter a bicubic patch has a normal of degree 5 and a position of degree 3.
        // Their product has degree 8, which five points integrate exactly.
        for (const auto& s : kGauss)
            for (const auto& t : kGauss)
                Add(patch.Evaluate(patch.paramOrigin.x + s.x, patch.paramOrigin.y + t.x),
                    patch.NormalAt(s.x, t.x) * (s.weight * t.weight));
    }

    void Add(const Path3D& path)
    {
        Vector3 normal;
        for (int32_t i = 0; i < path.knots.Count(); i++) {
            const Bezier3D curve = path.GetCurve(i);
            for (const auto& t : kGauss) {
                Vector3 tangent;
                for (int axis = 0; axis < 3; axis++)
                    tangent[axis] = static_cast<float>(curve.CoordinatePolynomial(axis).Derivative().Eval(t.x));
                // Half the integral of position x tangent around a closed path is its area as a
                // vector, whatever the path's shape. Measuring from the path's start keeps the
                // numbers small.
                normal += Cross(curve.PointAt(t.x) - path.start, tangent) * (t.weight / 2);
            }
        }
        // The region is flat, so any of its points gives the same product with the normal, and the
        // start can stand for the whole.
        Add(path.start, normal);
    }

    void Add(const Surface3D& surface)
    {
        if (surface.GetType() == kTypePatMesh) {
            for (const BezierPatch* patch : static_cast<const PatMesh&>(surface).Patches())
                Add(*patch);
        } else if (surface.GetType() == kTypeRegion3D) {
            Add(static_cast<const Region3D&>(surface).outline);
            // Holes run against the outline, so their normals subtract. Their area is still added,
            // but it serves merely as the scale for judging gaps.
            for (const Path3D* hole : static_cast<const Region3D&>(surface).holes)
                Add(*hole);
        } else {
            // Whatever is neither a mesh nor a region is taken to be a polygon. The fan of signed
            // triangles also suits polygons that aren't convex.
            const std::span<Vector3> v = static_cast<const Polygon3D&>(surface).Vertices();
            for (std::size_t i = 2; i < v.size(); i++)
                Add(v[0], Cross(v[i - 1] - v[0], v[i] - v[0]) * 0.5);
        }
    }

    Vector3 sum;
    double area = 0;
    double volume = 0;
};

} // namespace

testing::AssertionResult Encloses(const GObject* solid, double volume, double tolerance)
{
    if (!solid)
        return testing::AssertionFailure() << "there is no solid";
    Flux flux;
    for (const Surface3D* surface : solid->surfaces) {
        if ((surface->flags & (kSurfaceSingleSided | kSurfaceDoubleSided)) != kSurfaceSingleSided)
            return testing::AssertionFailure() << "a surface is double-sided";
        flux.Add(*surface);
    }
    // Written as a negation so that NaN fails. A solid without surfaces fails too, because 0 < 0
    // is false. The volume means something only once the surfaces are known to close.
    if (!(flux.sum.Length() < 1e-5 * flux.area))
        return testing::AssertionFailure() << "a gap of " << flux.sum.Length() << " in an area of " << flux.area;
    if (!(std::fabs(flux.volume - volume) <= tolerance * volume))
        return testing::AssertionFailure() << "the volume is " << flux.volume << ", not " << volume;
    return testing::AssertionSuccess();
}

std::string SurfaceKinds(const GObject& solid)
{
    std::string kinds;
    // The cap flag is tested first because a cap may itself be a region or a polygon.
    for (const Surface3D* surface : solid.surfaces)
        kinds += surface->flags & kSurfaceCap          ? 'C'
                 : surface->IsPatchMesh()              ? 'm'
                 : surface->GetType() == kTypeRegion3D ? 'r'
                                                       : 'p';
    return kinds;
}

unsigned CountSolidObjects()
{
    // Art made by the test counts as well, so compare with an earlier count rather than with 0.
    return CountArtObjects() + GObject::Pool().ElementsInUse() + PatMesh::Pool().ElementsInUse() +
           Polygon3D::Pool().ElementsInUse() + Region3D::Pool().ElementsInUse() + Path3D::Pool().ElementsInUse() +
           PathPoint3D::Pool().ElementsInUse() + PathCurve3D::Pool().ElementsInUse();
}
