#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Geometry/Vertex.h"
#include "PlugIns/Raster/Library/Geometry/ViewBox.h"

#include <array>

// The one class that the scan turns into edges; all others are drawn by breaking into polygons.

struct NiPolyRequest {
    int vertexCount;
    int floatsPerVertex;
};

enum NiPolyFlag : uint32_t {
    POLY_HOLE = 0x1,
    POLY_NEVER_HIT = 0x10, // by rays
};

struct NiPolyData {
    NiVertexArray Vertices() const { return {vertices, vertexCount, floatsPerVertex, layout}; }

    uint16_t vertexCount = 0;
    uint16_t layout = 0;
    uint16_t floatsPerVertex = 0;
    uint16_t attribute = 0;
    uint32_t flags = 0;
    float* vertices = nullptr; // in the record's own block
};

// The points p with normal . p = d, and the two axes in which the plane looks largest.
struct NiPlane {
    static NiPlane Through(const NiVector& point, const NiVector& normal);

    NiVector normal = {};
    float d = 0;
    uint8_t axisA = 0;
    uint8_t axisB = 1;
};

enum NiWorldPolygonFlag : uint16_t {
    WORLD_CULLED = 0x1,      // it has no vertices
    WORLD_BACK_FACING = 0x2, // its normals were turned towards the eye
    WORLD_RAYS_ONLY = 0x4,
    WORLD_HAS_DENSITIES = 0x8,
};

// The change of a value from one sample of the screen to the next.
struct NiGradient {
    float perColumn = 0;
    float perRow = 0;
};

// An active polygon, in the camera's space. Its vertices follow it in the same block.
struct NiWorldPolygon {
    float* Vertex(int index) { return reinterpret_cast<float*>(this + 1) + index * format.size; }
    const float* Vertex(int index) const { return reinterpret_cast<const float*>(this + 1) + index * format.size; }
    NiVector Position(int index) const { return NiVectorAt(Vertex(index)); }
    NiVertexArray Vertices() const { return {Vertex(0), vertexCount, format.size, 0}; }
    bool IsBackFacing() const { return flags & WORLD_BACK_FACING; }

    uint16_t flags = 0;
    uint16_t vertexCount = 0;
    NiVertexFormat format;
    NiPlane plane;
    NiGradient depth, u, v;   // of the projected vertices, where depth maps or footprints need them
    NiVector2 densities = {}; // of u and v per area
    int32_t surfaceId = 0;    // shared by polygons that join smoothly; 0 until the scan gives one
};

extern const NiPrimClass kNiPolygonClass;

// Twice the polygon's area as seen along each axis.
std::array<double, 3> NiNewellSums(const NiVertexArray& vertices);

// DEGENERATE_GEOMETRY for what has no area.
NiStatus NiFacetNormal(const NiVertexArray& vertices, NiVector& normal);

// The plane's normal, turned towards the eye; nothing for a primitive that is not an active polygon.
std::optional<NiVector> NiGeometricNormal(const NiPrimitive& primitive);

// Makes a polygon of these vertices that the library frees.
NiStatus NiMakePolygon(NiContext& context, const NiVertexArray& vertices, uint16_t attribute,
                       NiRef<NiPrimitive>& polygon);

// Hands the renderer a polygon that is a piece of `whole`, in the camera's space.
NiStatus NiAddFacet(NiRenderer& renderer, const NiPrimitive& whole, const NiVertexArray& vertices, uint16_t attribute);

// The greatest y on the screen: the GetYMax of polygons and meshes.
template<class Data>
NiStatus NiVerticesYMax(NiPrimitive& primitive, const NiViewBox& viewBox, NiStateMatrices matrices, float& yMax)
{
    const NiVertexArray vertices = primitive.DataAs<Data>().Vertices();
    float highest = 0;
    for (size_t i = 0; i < vertices.count; ++i)
        highest = std::max(highest, viewBox.Project(NiXformPoint(matrices.transform, vertices.Position(i))).y);
    yMax = highest;
    return NI_OK;
}

// The operations on rays (Rays/PolygonRays.cpp) and on the scan (Scan/PolygonEdges.cpp).
NiStatus NiPolygonIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit);
NiStatus NiPolygonHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context);
NiStatus NiPolygonScanConvert(NiRenderer& renderer, NiPrimitive& primitive);
