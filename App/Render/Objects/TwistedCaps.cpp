/*
 * Finds the caps of a solid whose front looks at the solid itself, and makes them double-sided. A
 * cap is one of these when no corner or control point of the solid lies behind its plane and at
 * least one lies clearly in front. The changed flags are the only record, and IsTwistedCap reads
 * them back.
 */
#include "App/Render/Objects/TwistedCaps.h"

#include "App/Geometry/Plane.h"
#include "App/Render/Cutters.h"
#include "App/Render/Sides.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <span>

namespace {

// Whether the test holds for all corners and control points of the surface.
template<class Test>
bool HoldsForAllPoints(const Surface3D& surface, const Test& test)
{
    if (surface.GetType() == kTypePolygon3D)
        return std::ranges::all_of(static_cast<const Polygon3D&>(surface).Vertices(), test);
    // Surfaces that are neither polygons nor patch meshes, such as the caps themselves, pass
    // untested.
    return !surface.IsPatchMesh() ||
           std::ranges::all_of(static_cast<const PatMesh&>(surface).Patches(), [&test](const BezierPatch* patch) {
               // A Bezier patch stays within the hull of its control points, so testing these
               // covers the whole patch.
               return std::ranges::all_of(patch->controlPoints, test);
           });
}

// Of a solid that lies on one side of a cap, the cap shows the other.
bool FacesItsSolid(const Region3D& cap, const GObject& solid)
{
    const Plane plane(OuterNormalOf(cap), cap.outline.start);
    bool isAnyInFront = false;
    const auto isNotBehind = [&](const Vector3& point) {
        const double distance = plane.SignedDistance(point);
        isAnyInFront |= distance > kInPlane;
        return distance > -kInPlane;
    };
    // The flag must be read after all_of, which sets it. It keeps out a solid that lies entirely
    // in the cap's plane.
    return std::ranges::all_of(solid.surfaces,
                               [&](const Surface3D* surface) { return HoldsForAllPoints(*surface, isNotBehind); }) &&
           isAnyInFront;
}

} // namespace

void ShowTwistedCaps(GObject& copy)
{
    // Both bits are required, so the exclusive or below surely clears kSurfaceSingleSided. A cap
    // once changed no longer qualifies, and a second call leaves it alone.
    constexpr uint32_t kUsualCap = kSurfaceCap | kSurfaceSingleSided;
    for (Surface3D* surface : copy.surfaces)
        if (surface->GetType() == kTypeRegion3D && (surface->flags & kUsualCap) == kUsualCap &&
            FacesItsSolid(static_cast<Region3D&>(*surface), copy))
            surface->flags ^= kSurfaceSingleSided | kSurfaceDoubleSided;
}

bool IsTwistedCap(const Surface3D& surface)
{
    constexpr uint32_t kCapOfBothSides = kSurfaceCap | kSurfaceDoubleSided;
    return (surface.flags & kCapOfBothSides) == kCapOfBothSides;
}
