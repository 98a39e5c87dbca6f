#pragma once

#include "App/PlanarMap/Exact/ParameterValue.h"

// Cubic Bezier curves, each an array of four points. The map sees a cubic as the polyline of its 2^k
// equal parameter steps; parameter values refer to that polyline.

constexpr int32_t IPLBC3DEPTH1 = 10; // the largest k that can be stepped at once

int32_t iplbc3dph(const iplpnt* cubic, int32_t eps); // the k that keeps the polyline within about eps

// The value and its three differences, x before y, with 32 fraction bits.
struct iplbc3fd {
    uint64_t f[4][2];
};
iplbc3fd* iplbc3set(iplbc3fd* state, int32_t k, const iplpnt* cubic);
iplbc3fd* iplbc3pnts(iplbc3fd* state, int32_t n, iplpnt* out); // the next n points

// The piece between two positions, which runs backwards when q0 lies after q1, and between the
// parameters n0 / d0 and n1 / d1. `out` has room for four points and is not the cubic itself.
void iplbc3sub(const iplpnt* cubic, int32_t k, const iplpvl* q0, const iplpvl* q1, iplpnt* out);
void iplbc3rep1(const iplpnt* cubic, int32_t n0, int32_t d0, int32_t n1, int32_t d1, iplpnt* out);
void iplbc3hlv(const iplpnt* cubic, iplpnt* left, iplpnt* right);
