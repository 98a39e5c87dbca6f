#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Exact/ParameterValue.h"

// Curves: polylines of up to 65535 segments and cubics. The map works on segments only; a cubic's are
// computed when they are first asked for and stay cached while there is room.

// The points must lie within [min, max]; those equal to their predecessor are dropped.
ipmcrv* ipmcrviplcre(const iplpnt* points, int32_t n, int32_t g, int32_t gc, int32_t min, int32_t max);
ipmcrv* ipmcrvbc3cre(const iplpnt* b, int32_t f, int32_t g, int32_t gc, int32_t min, int32_t max);
void ipmcrvdes(ipmcrv* c); // no arc may lie on it

int32_t ipmcrvarcs(const ipmcrv* c);
void ipmcrvarcins(ipmcrv* c);
void ipmcrvarcdel(ipmcrv* c);

int32_t ipmcrvlen(ipmcrv* c); // segments
ipmedg* ipmcrvedg(const ipmcrv* c);
void ipmcrvedgset(ipmcrv* c, ipmedg* e);
int32_t ipmcrvtyp(const ipmcrv* c); // 0: polyline, 1: cubic
const iplpnt* ipmcrviplp(const ipmcrv* c);
const iplpnt* ipmcrvbc3b(const ipmcrv* c);
int32_t ipmcrvbc3d(const ipmcrv* c);
int32_t ipmcrvg(const ipmcrv* c);
int32_t ipmcrvgc(const ipmcrv* c);
int32_t ipmcrvh(const ipmcrv* c);

ipmmonipl* ipmmoniplset(ipmmonipl* d, const iplpnt* p, int32_t i, int32_t j);

// Hands out the points i to j of the curve until ipmcrvrel. A j beyond the last point asks for the
// monotone run that starts at i; at the curve's end nothing is handed out and j becomes 0.
ipmmonipl* ipmcrvacq(ipmcrv* c, ipmmonipl* d);
void ipmcrvrel(ipmcrv* c, const ipmmonipl* d);

// Turns a position on a cubic's stored segments into one on its 2^depth steps.
iplpvl* ipmcrvbc3dup(const ipmcrv* c, iplpvl* q);

iplpnt* ipmcrvpnt(const ipmcrv* c, iplpnt* p, int32_t t); // t = 0: the start, 1: the end
// Of the segments from i to j, which must be monotone.
iplbox* ipmcrvbox(const ipmcrv* c, iplbox* b, int32_t i, int32_t j);

// Frees every cached approximation that nobody holds.
void ipmcrvfre();
// Frees those that somebody holds too, before the records of the curves are dropped.
void ipmcrvfreall();
// Up to a tenth of `cch` points of cubics, and no less than 3276, may then be held at the same time.
void ipmcrvcchset(int32_t cch);
