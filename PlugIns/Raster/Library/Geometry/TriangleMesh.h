/*
 * Holds a triangle mesh in two forms, the application's vertices and indices as given and the
 * world vertices made from them on activation, along with the class that works on both.
 */
#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Geometry/Polygon.h"

#include <array>

struct NiTriMeshRequest {
    uint32_t vertexCount;
    uint32_t triangleCount;
    int floatsPerVertex;
};

using NiTriangle = std::array<uint32_t, 3>; // numbers of vertices

// Its vertices must have normals.
struct NiTriMeshData {
    // Leftover floats do not count: 20 floats at 6 per vertex make 3 vertices.
    size_t VertexCount() const { return vertices.size() / floatsPerVertex; }
    // Only a view, which no longer holds once `vertices` is resized.
    NiVertexArray Vertices() const { return {vertices.data(), VertexCount(), floatsPerVertex, layout}; }

    // Starts without LAYOUT_NORMAL, and Activate refuses the mesh until that is set.
    uint16_t layout = 0;
    uint16_t flags = 0;
    uint16_t floatsPerVertex = kNiPositionSize;
    uint16_t attribute = 0;
    NiArray<NiTriangle> triangles;
    NiArray<float> vertices;
};

struct NiWorldMesh {
    // The stride is that of `format`, which can differ from the application's floatsPerVertex.
    float* Vertex(size_t index) const { return vertices.data() + index * format.size; }

    NiVertexFormat format;
    NiArray<float> vertices;
    NiArray<NiPlane> planes; // of the triangles, from the first ray on
};

extern const NiPrimClass kNiTriangleMeshClass;

// Rays/PolygonRays.cpp
NiStatus NiMeshIntersect(NiShadeEnv& environment, NiPrimitive& primitive, const NiRayQuery& query, NiHit& hit);
NiStatus NiMeshHitInfo(NiPrimitive& primitive, const NiHitRecord& hit, const NiRay& ray, NiShadeContext& context);
