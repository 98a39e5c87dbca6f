/*
 * Intersects rays with a sphere and describes the point that was hit for shading.
 * NiSphereIntersect stores at most one hit with its distance; NiSphereHitInfo then rebuilds the
 * outward normal from that point and the centre, and derives from it the fields that the
 * primitive's mask asks for.
 */
#include "PlugIns/Raster/Library/Geometry/Sphere.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

#include <numbers>

namespace {

NiVector2 SurfaceCoordinates(const NiWorldSphere& sphere, const NiVector& outward)
{
    constexpr float kPi = std::numbers::pi_v<float>;
    // v runs from 0 opposite the pole to 1 at the pole; the clamp keeps rounding from handing acos
    // a value beyond 1.
    const float v = std::acos(std::clamp(-NiVecDot(outward, sphere.pole), -1.0f, 1.0f)) / kPi;
    if (v == 0 || v == 1)
        return {0, v};
    const float turn = std::atan2(NiVecDot(outward, sphere.third), NiVecDot(outward, sphere.meridian)) / (2 * kPi);
    // Moves the negative half up by one, so a turn of -0.25 becomes 0.75.
    return {turn < 0 ? turn + 1 : turn, v};
}

} // namespace

NiStatus NiSphereIntersect(NiShadeEnv&, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
{
    const auto* sphere = primitive.WorldAs<NiWorldSphere>();
    if (!sphere)
        return FAILURE;
    const NiRay& ray = query.ray;
    const NiVector toCenter = sphere->center - ray.origin;
    const float closest = NiVecDot(toCenter, ray.direction);
    const double squaredRadius = double(sphere->radius) * sphere->radius;
    const bool leavesIt = ray.source && (ray.source == &primitive || ray.source->sourceOwner == &primitive);
    const bool fromOutside = NiVecSquaredLength(toCenter) > squaredRadius;
    // A ray that leaves the sphere outwards cannot meet it again, and one from outside with the
    // centre behind it misses.
    if ((leavesIt && closest <= 0) || (fromOutside && closest < 0))
        return NI_OK;

    // By way of the closest point, which keeps its digits for a small sphere far away.
    const double squaredHalfChord = squaredRadius - NiVecSquaredLength(toCenter - ray.direction * closest);
    // The negated test makes NaN a miss as well.
    if (!(squaredHalfChord >= 0))
        return NI_OK;
    const float halfChord = float(std::sqrt(squaredHalfChord));
    // With radius 3 and the centre 5 straight ahead, a ray from outside enters at 5 - 3 = 2; one
    // that starts inside or leaves this sphere takes the far side.
    const float t = fromOutside && !leavesIt ? closest - halfChord : closest + halfChord;
    // A hit at the same distance does not replace the nearest one so far.
    if ((ray.maxDistance == 0 || t <= ray.maxDistance) && (query.maxDistance == 0 || t < query.maxDistance))
        hit = {ray.At(t), &primitive, t};
    return NI_OK;
}

NiStatus NiSphereHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context)
{
    const NiWorldSphere& sphere = *primitive.WorldAs<NiWorldSphere>();
    const NiNeeds mask = primitive.variableMask;
    const NiVector outward = NiVecUnit(hit.point - sphere.center);
    const bool turned = NiFaceRay(outward, ray, context);
    // The outward normal is turned when the ray travels outwards, which means it comes from
    // inside.
    context.inside[0] = turned;
    if (mask & NEED_UV)
        context.uv[0] = SurfaceCoordinates(sphere, outward);
    if (mask & NEED_OBJECT_POINT)
        context.Pobj[0] = NiSphereObjectPoint(
            {NiVecDot(outward, sphere.meridian), NiVecDot(outward, sphere.pole), NiVecDot(outward, sphere.third)});
    if (mask & NEED_TANGENTS) {
        NiVector along;
        // Where the normal lies along the pole the cross product has no length, so the meridian
        // takes its place.
        if (NiVecNormalize(NiVecCross(sphere.pole, context.N[0]), along))
            along = sphere.meridian;
        const NiVector across = NiVecCross(context.N[0], along);
        context.dPdu[0] = turned ? across : -across;
        context.dPdv[0] = -along;
    }
    return mask & (NEED_VERTEX_COLOR | NEED_EXTRAS) ? NOT_SUPPORTED : NI_OK;
}
