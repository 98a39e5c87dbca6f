#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"

#include <optional>

struct NiPrimitive;
struct NiRenderer;
struct NiShadeContext;
struct NiShadeEnv;

constexpr uint32_t kNiShadowRayMark = 0x80000000; // in a ray's depth

// In the camera's space.
struct NiRay {
    NiVector At(float t) const { return origin + direction * t; }

    NiVector origin = {};
    NiVector direction = {};       // of unit length
    uint32_t depth = 0;            // in the ray tree
    float maxDistance = 0;         // 0: unbounded
    NiPrimitive* source = nullptr; // what it leaves; null for a ray from the eye
    uint32_t id = 0;               // a grid tests nothing twice for one id, so every ray takes a new one
    float travelled = 0;           // by the rays before it
    float weight = 1;
};

enum NiRayFlag : uint32_t {
    RAY_NEAREST = 0x1, // grids answer no other question
    RAY_SHADOW = 0x4,
    RAY_REFLECTED = 0x8,
    RAY_REFRACTED = 0x10,
};

struct NiHitRecord {
    NiVector point = {};
    NiPrimitive* primitive = nullptr;
    float t = 0;

    // Of polygons and meshes.
    uint32_t element = 0;   // a mesh's triangle, from 1
    float secondWeight = 0; // of the vertices of the triangle that was hit
    float thirdWeight = 0;
    int32_t fanIndex = 0; // that triangle is the polygon's vertices 0, fanIndex - 1 and fanIndex
};

using NiHit = std::optional<NiHitRecord>;

// What a class's Intersect is asked.
struct NiRayQuery {
    const NiRay& ray;
    uint32_t flags;
    float tolerance = 1;   // hits closer to the origin than a small part of this are the ray's own start
    float maxDistance = 0; // of the nearest hit so far; 0 before the first
    uint32_t element = 0;  // from 1; 0 for the whole primitive
};

// Multiplies `tolerance` by the renderer's option for this kind of ray, and for whether it left the same object.
NiStatus NiRayToleranceScale(const NiRenderer& renderer, const NiPrimitive& primitive, const NiRay& ray,
                             float& tolerance, uint32_t flags);

// The nearest hit in `primitive`, the scene's root or anything that was hit before, which is activated if need be.
NiStatus NiIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit);

// Fills sample 0 of the context with what the surface of the hit primitive needs, and gives it that one's lights.
NiStatus NiFillContextFromHit(const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context);

// For the classes: gives sample 0 the normal turned against the ray, and what follows from it. True if it was turned.
bool NiFaceRay(const NiVector& normal, const NiRay& ray, NiShadeContext& context);
