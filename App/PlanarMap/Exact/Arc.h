#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Exact/ParameterValue.h"
#include "App/PlanarMap/Support/EngineFailure.h"

// Arcs: which curve runs along a half-edge, from where on it and in which direction.

ipmarc* ipmarccre(ipmedg* e, ipmcrv* c, uint32_t type, uint32_t mec, uint32_t d, const iplpvl* q);
ipmarc* ipmarccre1(ipmedg* e, ipmcrv* c, uint32_t type, uint32_t mec, uint32_t d, uint32_t i, uint32_t cls, int64_t num,
                   int64_t den);
void ipmarcdes(ipmarc* a, ipmedg* e); // the curve stays, even without arcs
ipmarc* ipmarccpy(const ipmarc* a, ipmedg* e);

inline ipmarc* ipmarcarc(const ipmarc* a)
{
    ENGINE_CHECK("ipmarcarc", a);
    return a->a;
}
inline ipmcrv* ipmarccrv(const ipmarc* a)
{
    ENGINE_CHECK("ipmarccrv", a);
    return a->c;
}
inline uint32_t ipmarcdir(const ipmarc* a)
{
    ENGINE_CHECK("ipmarcdir", a);
    return a->d;
}
inline uint32_t ipmarctyp(const ipmarc* a)
{
    ENGINE_CHECK("ipmarctyp", a);
    return a->typ;
}
inline bool ipmarctypca(const ipmarc* a) // a connecting arc
{
    ENGINE_CHECK("ipmarctypca", a);
    return a->typ != ipmnmlarctyp;
}
inline uint32_t ipmarcmec(const ipmarc* a)
{
    ENGINE_CHECK("ipmarcmec", a);
    return a->mec;
}
inline uint32_t ipmarcers(const ipmarc* a)
{
    ENGINE_CHECK("ipmarcers", a);
    return a->ers;
}
inline uint32_t ipmarcersset(ipmarc* a, uint32_t bit)
{
    ENGINE_CHECK("ipmarcersset", a);
    return a->ers = bit;
}

inline iplpvl PositionOf(const ipmarc* a) // on its curve
{
    return {0, 0, uint16_t(a->i), a->num, a->den};
}
iplpvl* ipmarcpvl(const ipmarc* a, const ipmedg* e, iplpvl* q); // leaves q's s and o
bool ipmarcend(const ipmarc* a, const ipmedg* e);               // at either end of the curve
bool ipmarcpvlend(const ipmarc* a, const ipmedg* e);            // at a point of the polyline
// q lies strictly between the arcs, of which a0 comes first in its own direction.
bool ipmarcpvlin(const ipmarc* a0, const ipmedg* e0, const ipmarc* a1, const ipmedg* e1, const iplpvl* q);

// For an arc a0 of a half-edge and the same curve's arc a1 of its twin: the direction of the half-edge
// at its origin, and the points of the curve that span the edge.
iplpnt* ipmarcslp(ipmarc* a0, const ipmarc* a1, iplpnt* s);
ipmmonipl* ipmarcacq(const ipmarc* a0, const ipmarc* a1, ipmmonipl* p);
void ipmarcrel(const ipmarc* a0, const ipmarc* a1, ipmmonipl* p);
iplbox* ipmarcbox(const ipmarc* a0, const ipmarc* a1, iplbox* box);

iplpnt* ipmarcpvlchd(const ipmarc* a, const ipmedg* e, iplpnt* d); // both ends of the arc's segment
iplpnt* ipmarcpnt(const ipmarc* a, const ipmedg* e, iplpnt* p);
