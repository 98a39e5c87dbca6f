#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Rays/Ray.h"

struct NiShadowTrace {
    NiColor color;                 // the light's on the way in, what is left of it on the way out
    bool hit = false;              // met any surface
    NiPrimitive* opaque = nullptr; // the one that stopped it
};

// Filters a light by all that the ray meets in `object`: the scene's root, something that was hit before, or null.
NiStatus NiTraceShadow(NiShadeEnv& environment, NiPrimitive* object, NiRay ray, NiShadowTrace& trace);

// The shadow rays of one light. What stopped the last is likely to stop the next, and is tried first.
class NiShadowRays {
public:
    // From a sample to a light that is infinitely far away, or at a point.
    NiStatus TraceAlong(const NiShadeContext& context, int sample, const NiVector& direction, NiShadowTrace& trace);
    NiStatus TraceTo(const NiShadeContext& context, int sample, const NiVector& point, NiShadowTrace& trace);

private:
    NiStatus Trace(const NiShadeContext& context, int sample, NiRay ray, NiShadowTrace& trace);

    NiPrimitive* lastOccluder = nullptr; // the scene's, which lasts until the light is prepared again
};
