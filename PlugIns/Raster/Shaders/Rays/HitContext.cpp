/*
 * Builds a one-sample shading context where a ray met a surface. Open has to succeed before
 * shading, since it fills the context and saves the lights' values for their return.
 */
#include "PlugIns/Raster/Shaders/Rays/HitContext.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

NiHitContext::NiHitContext(NiShadeEnv& environment, const NiRay& incoming, const NiHitRecord& met)
    : NiRayContext(&environment),
      ray(incoming),
      hit(met)
{
    sampleCount = 1;
    rays = &ray;
    hits = &hit;
}

NiStatus NiHitContext::Open()
{
    NiStatus status = NiFillContextFromHit(hit, ray, *this);
    if (!status && CanShade())
        status = NiProcPrepare(Surface(), hit.primitive->variableMask);
    // CanShade is asked again because preparing may have marked the surface as failed.
    return status || !CanShade() ? status : interrupted.SaveViewState(lights, Surface());
}

bool NiHitContext::CanShade() const
{
    const NiProcInstance* const surface = hit.primitive->surface;
    return surface && !surface->HasFailed() && surface->slots.Shade;
}

NiProcInstance& NiHitContext::Surface() const
{
    return *hit.primitive->surface;
}
