/*
 * Wraps calls to the host's object suites so that callers get values instead of passing output
 * parameters. Every function goes through Objects(), which throws MissingSuite if the suite can't
 * be acquired.
 */
#pragma once

#include "PlugIns/Common/HostSuites.h"

#include <vector>

// What plug-ins ask about the objects of a scene and their surfaces.

inline bool IsFlatArt(ZVObject* object)
{
    return Objects().any->GetType(object) == kZVArtObject;
}

inline ZVMatrix TransformOf(ZVObject* object)
{
    ZVMatrix transform;
    Objects().object3D->Object3DGetTransform(object, &transform);
    return transform;
}

inline bool HasMappedArt(ZVObject* surface)
{
    // The bounds are dropped; only the call's answer counts.
    ZVBox2D bounds;
    return Objects().surface->SurfaceGetArtBounds(surface, &bounds);
}

inline ZVAttrDictEntry* MaterialOf(ZVObject* surface)
{
    // Stays null if the host sets no entry.
    ZVAttrDictEntry* entry = nullptr;
    Objects().surface->SurfaceGetAttributes(surface, &entry);
    return entry;
}

inline std::vector<ZVPoint3D> VerticesOfPolygon(ZVObject* polygon)
{
    std::vector<ZVPoint3D> vertices(Objects().polygon->PolygonCountVertices(polygon));
    // Vertices are asked for by index from 0, so the vector keeps the polygon's order.
    for (int32_t index = 0; ZVPoint3D & vertex : vertices)
        Objects().polygon->PolygonGetVertex(polygon, index++, &vertex);
    return vertices;
}
