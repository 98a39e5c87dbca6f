#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

// Rays meet the true sphere; the scan draws facets.
struct NiSphereData {
    NiVector center = {};
    float radius = 0;
    NiVector pole = {0, 1, 0};
    NiVector meridian = {1, 0, 0}; // towards longitude 0
    uint16_t attribute = 0;
    uint16_t layout = 0;    // of the facets: normals, coordinates on the surface, object points
    int16_t resolution = 0; // bands from pole to pole, at least 2
};

struct NiWorldSphere {
    NiVector center;
    NiVector pole, meridian, third; // of unit length
    float radius;
};

// Solid textures see a sphere fill the unit cube. `direction` is along its meridian, pole and third axis.
constexpr NiVector NiSphereObjectPoint(const NiVector& direction)
{
    return (direction + NiVector{1, 1, 1}) * 0.5f;
}

extern const NiPrimClass kNiSphereClass;

// Rays/SphereRays.cpp
NiStatus NiSphereIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit);
NiStatus NiSphereHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context);
