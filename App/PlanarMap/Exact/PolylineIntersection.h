#pragma once

#include "App/PlanarMap/Exact/ParameterValue.h"

// A point that two polylines share. An overlap is a pair of these, its closing end marked by o = 1.
struct iplintpvl {
    iplpvl a; // on the first polyline
    iplpvl b; // on the second
};

// What iplint found, in the order along the first polyline. The storage grows as needed; to use the
// list again set n to 0.
struct iplintlst {
    iplintpvl* v = nullptr;
    int32_t n = 0;
    int32_t capacity = 0;
};
void iplintfre(iplintlst* list);

// Adds every common point of two runs that are monotone in x and in y. `a` has `an` segments, the
// first of which has the index `ai` on its polyline; likewise b.
void iplint(const iplpnt* a, int32_t an, int32_t ai, const iplpnt* b, int32_t bn, int32_t bi, iplintlst* list);

// The common points of segment i from a0 to a1 and segment j from b0 to b1: 0, 1, or 2 for the ends of
// an overlap.
int32_t iplintseg(const iplpnt* a0, const iplpnt* a1, int32_t i, const iplpnt* b0, const iplpnt* b1, int32_t j,
                  iplintpvl* out);
