#pragma once

#include "App/PlanarMap/Exact/IntegerGeometry.h"

#include <cstdint>

// An exact position on a polyline: the fraction num / den of the segment from point i to point i + 1.
// The end of one segment and the start of the next are the same position and compare equal.
struct iplpvl {
    int8_t s;  // which way an intersection crosses, 0 everywhere else
    uint8_t o; // 1 at the closing end of an overlap
    uint16_t i;
    int64_t num;
    int64_t den;
};

iplpvl* iplpvlset(iplpvl* q, int32_t i, int32_t t); // the start (t = 0) or the end (t = 1) of segment i

// 0: at point i, 1: at point i + 1, 2: between them.
inline int32_t iplpvltyp(const iplpvl* q)
{
    return q->num == 0 ? 0 : q->num == q->den ? 1 : 2;
}

// The last point of the polyline at or before q and the first one at or after it.
inline int32_t iplpvlflr(const iplpvl* q)
{
    return q->i + (q->num == q->den);
}
inline int32_t iplpvlcel(const iplpvl* q)
{
    return q->i + (q->num != 0);
}

int32_t iplpvlcmp(const iplpvl* q0, const iplpvl* q1); // -1, 0 or 1, in the order along the polyline

// The integer point nearest to the fraction num / den, or (i + num / den) / k, of the way from a to b.
iplpnt* iplpvlpnt(const iplpvl* q, const iplpnt* a, const iplpnt* b, iplpnt* out);
iplpnt* iplpvlpnt1(const iplpvl* q, const iplpnt* a, const iplpnt* b, int32_t k, iplpnt* out);
