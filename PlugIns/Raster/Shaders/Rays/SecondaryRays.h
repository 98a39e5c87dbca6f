#pragma once

#include "PlugIns/Raster/Library/Rays/Ray.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

// What a surface sees in its mirror image, or through itself.

enum class NiRayEnd {
    Nothing = 0,
    Pruned = 1, // too faint to matter: it counts as black
    Surface = 2,
    Environment = 4,
    TooDeep = 8,
};

struct NiTraced {
    bool HasColor() const { return end != NiRayEnd::Nothing && end != NiRayEnd::TooDeep; }

    NiRayEnd end = NiRayEnd::Nothing;
    NiColorSample sample = {};
};

// From one sample of the context; `weight` is the ray's share in that sample's colour.
NiStatus NiTraceReflection(const NiShadeContext& context, int sample, float weight, NiTraced& traced);
NiStatus NiTraceRefraction(const NiShadeContext& context, int sample, float weight, float ior, NiTraced& traced);

// `kind` is RAY_REFLECTED or RAY_REFRACTED. Where no rays are traced, every one misses.
NiStatus NiTraceRay(NiShadeEnv& environment, NiRay ray, NiRayFlag kind, NiTraced& traced);
// Asks the global environment, if there is one.
NiStatus NiTraceMiss(NiShadeEnv& environment, const NiRay& ray, NiTraced& traced);

// The parameters of a surface that reflects and refracts.
struct NiSecondaryRays {
    NiNeeds Needs(const NiShadeEnv& environment) const;
    // Adds what the rays see to the surface's own colours.
    NiStatus AddTo(const NiShadeContext& context, NiColorSample* out, int count) const;

    float kr = 0; // the reflection's share
    float kt = 0; // that of what lies behind
    float ior = 1;
};
