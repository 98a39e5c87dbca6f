#pragma once

#include "App/PlanarMap/Engine/Records.h"
#include "App/PlanarMap/Exact/ParameterValue.h"
#include "App/PlanarMap/Support/EngineFailure.h"

// Half-edges: construction, splices, the walks that follow from the two links, and the geometry that
// the first arc gives.

ipmedg* ipmedgcre(uint32_t t); // an isolated edge without arcs
void ipmedgdes(ipmedg* e0);    // takes it back
void ipmedgdes1(ipmedg* e);    // one record alone

// Cutting an edge: a new record c that follows e0, linked in by the second call.
ipmedg* ipmedgcutsta(ipmedg* e0, uint32_t t);
void ipmedgcutfin(ipmedg* e0, ipmedg* c);
void ipmedguncut(ipmedg* e0);

void ipmedgsplf(ipmedg* e0, ipmedg* e1);  // exchanges the face links
void ipmedgsplv(ipmedg* e0, ipmedg* e1);  // exchanges the vertex links behind them
void ipmedgsplfv(ipmedg* e0, ipmedg* e1); // both, so that the twins stay

inline ipmarc* ipmedgarc(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgarc", e);
    return e->a;
}
inline void ipmedgarcset(ipmedg* e, ipmarc* a)
{
    ENGINE_CHECK("ipmedgarcset", e);
    e->a = a;
}
inline ipmedg* ipmedgv(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgv", e);
    return e->v;
}
inline ipmedg* ipmedgf(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgf", e);
    return e->f;
}
inline ipmedg* ipmedgfv(const ipmedg* e) // the twin
{
    ENGINE_CHECK("ipmedgfv", e);
    return e->f->v;
}
inline WindingRecord* ipmedgrf(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgrf", e);
    return e->rf;
}
inline void ipmedgrfset(ipmedg* e, WindingRecord* r)
{
    ENGINE_CHECK("ipmedgrfset", e);
    e->rf = r;
}
inline WindingRecord* ipmedgre(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgre", e);
    return e->re;
}
inline void ipmedgreset(ipmedg* e, WindingRecord* r)
{
    ENGINE_CHECK("ipmedgreset", e);
    e->re = r;
}

// The stamp word of a traversal side: the queue link without the mark, and the mark.
inline uintptr_t ipmedgts(const ipmedg* e, int32_t side)
{
    ENGINE_CHECK("ipmedgts", e);
    return (side ? e->ts1 : e->ts0) & ~uintptr_t(1);
}
inline void ipmedgtsset(ipmedg* e, int32_t side, uintptr_t link)
{
    ENGINE_CHECK("ipmedgtsset", e);
    uintptr_t& word = side ? e->ts1 : e->ts0;
    word = (word & 1) + link;
}
inline uint32_t ipmedgtm(const ipmedg* e, int32_t side)
{
    ENGINE_CHECK("ipmedgtm", e);
    return (side ? e->ts1 : e->ts0) & 1;
}
inline void ipmedgtmset(ipmedg* e, int32_t side, uint32_t mark)
{
    ENGINE_CHECK("ipmedgtmset", e);
    uintptr_t& word = side ? e->ts1 : e->ts0;
    word = (word & ~uintptr_t(1)) + mark;
}

ipmedg* ipmedgfinv(ipmedg* e);  // x with x->f = e
ipmedg* ipmedgvinv(ipmedg* e);  // x with x->v = e
ipmedg* ipmedgfvinv(ipmedg* e); // x with twin(x) = e

bool ipmedgers(const ipmedg* e);       // every arc is erased
inline bool ipmedgvis(const ipmedg* e) // an ordinary curve comes first and not every arc is erased
{
    ENGINE_CHECK("ipmedgvis", e);
    return e->a && e->a->typ == ipmnmlarctyp && (!e->a->ers || !ipmedgers(e));
}
void ipmedgersset(ipmedg* e, uint32_t bit);

ipmedg* ipmedgvisf(ipmedg* e);  // next visible half-edge along the visible face
ipmedg* ipmedgext(ipmedg* e);   // what continues e through its origin, or e
ipmedg* ipmedgvisfv(ipmedg* e); // next half-edge of a visible chain
ipmedg* ipmedgrfl(ipmedg* e0);  // the half on the other side
ipmedg* ipmedgca(ipmedg* e);    // first connecting half-edge around the origin
// Around the origin, the half-edge on which curve c starts at q in direction d; null when there is none.
ipmedg* ipmedgcrvedg(ipmedg* e, const ipmcrv* c, const iplpvl* q, uint32_t d);
// Among the arcs of e, the first of curve c at or after q; any of c for a null q.
ipmarc* ipmedgcrvarc(const ipmedg* e, const ipmcrv* c, const iplpvl* q);

// The order of two half-edges around their origin, counter-clockwise from the positive x direction.
int32_t ipmedgvocmp(ipmedg* e0, ipmedg* e1);
// The half-edge around e1's origin behind which e0 belongs.
ipmedg* ipmedgvopre(ipmedg* e0, ipmedg* e1);

iplpnt* ipmedgpnt(const ipmedg* e, iplpnt* p);
bool ipmedgpnteq(const ipmedg* e0, const ipmedg* e1);
iplbox* ipmedgbox(const ipmedg* e, iplbox* box);
bool ipmedgpvlendchd(const ipmedg* e); // some arc starts at a point of its polyline
int64_t ipmedgare(const ipmedg* e);    // twice the area swept from (0, 0)

// The link that threads connecting half-edges into bins.
ipmedg* ipmedgbinget(const ipmedg* e0);
void ipmedgbinset(ipmedg* e0, ipmedg* next);
