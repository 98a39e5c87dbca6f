#pragma once

#include <cstdint>

// The edges of a patch, and the borders of a mesh, clockwise around the parameter cell. Edge k runs from
// corner k to the next; the corners are (0, 0), (0, 1), (1, 1) and (1, 0).
enum PatchEdge { kEdgeU0, kEdgeV1, kEdgeU1, kEdgeV0 };

constexpr int kPatchEdgeCount = 4;
constexpr PatchEdge kPatchEdges[kPatchEdgeCount] = {kEdgeU0, kEdgeV1, kEdgeU1, kEdgeV0};

// The same edge as the neighbour across it calls it.
constexpr PatchEdge OppositeEdge(PatchEdge edge)
{
    return kPatchEdges[(edge + 2) % kPatchEdgeCount];
}

// The order of the borders in a mesh's smooth-edge flags.
constexpr PatchEdge kEdgesOfSurfaceFlags[kPatchEdgeCount] = {kEdgeU0, kEdgeV0, kEdgeU1, kEdgeV1};

// Which parameter is constant along an iso-curve.
enum IsoDirection { kConstantU = 0, kConstantV = 1 };
