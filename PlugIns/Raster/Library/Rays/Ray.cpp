/*
 * Carries out the steps of ray tracing that do not depend on the class of primitive: scaling the
 * tolerance, passing on the intersection and preparing the shading context. NiIntersect leaves the
 * geometry to the class's Intersect, and NiFillContextFromHit sets the common fields before the
 * class's HitInfo adds its own, for which NiFaceRay turns the normal.
 */
#include "PlugIns/Raster/Library/Rays/Ray.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

NiStatus NiRayToleranceScale(const NiRenderer& renderer, const NiPrimitive& primitive, const NiRay& ray,
                             float& tolerance, uint32_t flags)
{
    // A ray from the eye takes the reflect factor, whatever its flags say.
    if (!ray.source) {
        tolerance *= renderer.interTolerances.reflect;
        return NI_OK;
    }
    if (!(flags & (RAY_REFLECTED | RAY_REFRACTED | RAY_SHADOW)))
        return UNKNOWN_RAY_TYPE;
    const NiRayTolerances& factors =
        ray.source->objectId == primitive.objectId ? renderer.intraTolerances : renderer.interTolerances;
    // With several flags set, reflected goes before refracted, and refracted before shadow.
    tolerance *= flags & RAY_REFLECTED ? factors.reflect : flags & RAY_REFRACTED ? factors.refract : factors.shadow;
    return NI_OK;
}

NiStatus NiIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit)
{
    // Cleared first, so that an error leaves no old hit behind.
    hit.reset();
    if (!primitive.primClass->Intersect)
        return NOT_SUPPORTED;
    if (NiStatus status = NiPrimEnsureActive(*environment.renderer, primitive))
        return status;
    return primitive.primClass->Intersect(environment, primitive, query, hit);
}

NiStatus NiFillContextFromHit(const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context)
{
    NiPrimitive& primitive = *hit.primitive;
    context.needs = primitive.variableMask;
    context.sampleCount = 1;
    context.lights = NiLightsOf(primitive);
    context.P[0] = hit.point;
    context.uvExtent[0] = {};
    return primitive.primClass->HitInfo(primitive, hit, ray, context);
}

bool NiFaceRay(const NiVector& normal, const NiRay& ray, NiShadeContext& context)
{
    const float along = NiVecDot(normal, ray.direction);
    const bool turned = along >= 0;
    context.N[0] = turned ? -normal : normal;
    // The unturned normal will do, as turning it would change two signs: direction (0, 0, 1) on
    // normal (0, 0, 1) has along 1 and gives (0, 0, -1).
    context.R[0] = ray.direction - normal * (2 * along);
    context.NdotV[0] = std::abs(along);
    return turned;
}
