/*
 * Builds, cuts, joins and walks half-edges by two links: v goes around the origin, f along the
 * face, and f followed by v leads to the other half of an edge. The splices change links alone and
 * leave arcs to the caller. When an edge has been cut into pieces, f then v passes through the
 * pieces of one side before it turns back, which is why ipmedgrfl and ipmedgvisfv compare
 * directions. Place, slope and area are worked out through the first arc.
 */
#include "App/PlanarMap/Engine/HalfEdge.h"

#include "App/PlanarMap/Engine/Winding.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <utility>

namespace {

ipmedg* NewHalfEdge(uint32_t t)
{
    ipmedg* e = TakeRecord<ipmedg>();
    *e = {};
    e->ts0 = t;
    return e;
}

// Walks `step` from e until its next step would be e.
template<class Step>
ipmedg* Before(ipmedg* e, Step step)
{
    // The links lead one way, so the inverse is found by going around the cycle from e. A
    // half-edge linked to itself is its own answer; a null link on the way gives null, which fails
    // the callers' checks.
    for (ipmedg* x = e; x; x = step(x))
        if (step(x) == e)
            return x;
    return nullptr;
}

iplpnt Slope(ipmedg* e)
{
    iplpnt s = e->a->slp;
    if (s.x == 0 && s.y == 0)
        ipmarcslp(e->a, ipmedgfv(e)->a, &s);
    return s;
}

// Where a direction falls on the way around: 0 for the positive x axis, 1 above it, 2 for the negative
// x axis, 3 below it.
int32_t Sector(const iplpnt& s)
{
    if (s.y != 0)
        return s.y > 0 ? 1 : 3;
    ENGINE_CHECK_TEXT("ipmedgvocmp", "0", s.x != 0);
    return s.x > 0 ? 0 : 2;
}

} // namespace

ipmedg* ipmedgcre(uint32_t t)
{
    ENGINE_CHECK("ipmedgcre", 0 <= int32_t(t) && t <= 1);
    ipmedg* e0 = NewHalfEdge(t);
    ipmedg* e1 = try1([&] { return NewHalfEdge(t); }, [&] { GiveRecord(e0); });
    e0->v = e0;
    e0->f = e1;
    e1->v = e1;
    e1->f = e0;
    return e0;
}

void ipmedgdes(ipmedg* e0)
{
    ipmedg* e1 = e0 ? e0->f : nullptr;
    ENGINE_CHECK("ipmedgdes",
                 e0 && !e0->a && e1 && !e1->a && e0 != e1 && e0->v == e0 && e0->f == e1 && e1->v == e1 && e1->f == e0);
    ipmedgdes1(e1);
    ipmedgdes1(e0);
}

void ipmedgdes1(ipmedg* e0)
{
    ENGINE_CHECK("ipmedgdes1", e0);
    e0->v = e0->f = nullptr;
    e0->a = nullptr;
    GiveRecord(e0);
}

ipmedg* ipmedgcutsta(ipmedg* e0, uint32_t t)
{
    ENGINE_CHECK("ipmedgcutsta", e0 && e0->f);
    ipmedg* c = NewHalfEdge(t);
    c->v = c;
    // Nothing leads to c until ipmedgcutfin, so the old links stay whole if something fails in
    // between. Afterwards f then v goes from e0 to c and from c to the old twin.
    c->f = e0->f;
    return c;
}

void ipmedgcutfin(ipmedg* e0, ipmedg* e1)
{
    ENGINE_CHECK("ipmedgcutfin", e0 && e1);
    e0->f = e1;
}

void ipmedguncut(ipmedg* e0)
{
    ipmedg* e1 = e0 ? e0->f : nullptr;
    // The piece must be alone at its vertex, for other half-edges there would keep a link to a
    // record that has been given back.
    ENGINE_CHECK("ipmedguncut", e0 && e1 && e1->v == e1 && e1->f);
    e0->f = e1->f;
    ipmedgdes1(e1);
}

void ipmedgsplf(ipmedg* e0, ipmedg* e1)
{
    ENGINE_CHECK("ipmedgsplf", e0 && e1 && e0->f && e1->f);
    std::swap(e0->f, e1->f);
}

void ipmedgsplv(ipmedg* e0, ipmedg* e1)
{
    ENGINE_CHECK("ipmedgsplv", e0 && e1 && e0->f && e1->f);
    std::swap(e0->f->v, e1->f->v);
}

void ipmedgsplfv(ipmedg* e0, ipmedg* e1)
{
    // Say e0 has the face link F0, e1 has F1, and F0->v is T0. Afterwards e0->f is F1 and F1->v is
    // T0: the face links have changed places, the twin is the same.
    ENGINE_CHECK("ipmedgsplfv", e0 && e1 && e0->f && e1->f);
    std::swap(e0->f->v, e1->f->v);
    std::swap(e0->f, e1->f);
}

ipmedg* ipmedgfinv(ipmedg* e)
{
    ipmedg* f = Before(e, [](ipmedg* x) { return x->f; });
    ENGINE_CHECK("ipmedgfinv", f);
    return f;
}

ipmedg* ipmedgvinv(ipmedg* e)
{
    ipmedg* v = Before(e, [](ipmedg* x) { return x->v; });
    ENGINE_CHECK("ipmedgvinv", v);
    return v;
}

ipmedg* ipmedgfvinv(ipmedg* e)
{
    ipmedg* fv = Before(e, [](ipmedg* x) { return x->f ? x->f->v : nullptr; });
    ENGINE_CHECK("ipmedgfvinv", fv);
    return fv;
}

bool ipmedgers(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgers", e);
    for (const ipmarc* a = e->a; a; a = a->a)
        if (!a->ers)
            return false;
    return true;
}

void ipmedgersset(ipmedg* e, uint32_t bit)
{
    ENGINE_CHECK("ipmedgersset", e);
    for (ipmarc* a = e->a; a; a = a->a)
        a->ers = bit;
}

ipmedg* ipmedgvisf(ipmedg* e)
{
    ENGINE_CHECK("ipmedgvisf", ipmedgvis(e));
    ipmedg* x = e->f;
    // For y = ipmedgfvinv(x), y->f->v is x, so each step goes to the half-edge just before x
    // around the same origin, until a visible one comes.
    while (!ipmedgvis(x))
        x = ipmedgfvinv(x)->f;
    return x;
}

ipmedg* ipmedgext(ipmedg* e0)
{
    ENGINE_CHECK("ipmedgext", e0);
    ipmedg* other = nullptr;
    for (ipmedg* x = e0->v; x != e0; x = x->v) {
        if (!ipmedgvis(x))
            continue;
        if (other)
            return e0;
        other = x;
    }
    // A lone half-edge, a junction of three or more and a change of winding records all give e0
    // itself, by which callers recognise the end of a chain.
    return other && ipmwndedgeq(e0, other) ? other : e0;
}

ipmedg* ipmedgvisfv(ipmedg* e)
{
    ENGINE_CHECK("ipmedgvisfv", ipmedgvis(e));
    ipmedg* twin = ipmedgfv(e);
    return ipmarcdir(twin->a) == ipmarcdir(e->a) ? twin : ipmedgext(twin);
}

ipmedg* ipmedgrfl(ipmedg* e0)
{
    ENGINE_CHECK("ipmedgrfl", e0);
    const uint32_t d = ipmarcdir(e0->a);
    ipmedg* e1 = e0;
    do
        e1 = ipmedgfv(e1);
    while (ipmarcdir(e1->a) == d);
    ENGINE_CHECK_TEXT("ipmedgrfl", "IPMARCCRV(IPMEDGARC(e0)) == IPMARCCRV(IPMEDGARC(e1))", e0->a->c == e1->a->c);
    return e1;
}

ipmedg* ipmedgca(ipmedg* e)
{
    ENGINE_CHECK("ipmedgca", e);
    ipmedg* x = e;
    while (!ipmarctypca(x->a)) {
        x = x->v;
        ENGINE_CHECK_TEXT("ipmedgca", "0", x != e);
    }
    return x;
}

ipmedg* ipmedgcrvedg(ipmedg* e, const ipmcrv* c, const iplpvl* q, uint32_t d)
{
    ENGINE_CHECK("ipmedgcrvedg", e && c && q && 0 <= int32_t(d) && d <= 1);
    ipmedg* x = e;
    do {
        for (const ipmarc* a = x->a; a; a = a->a) {
            if (a->c != c || a->d != d)
                continue;
            iplpvl p;
            if (iplpvlcmp(ipmarcpvl(a, x, &p), q) == 0)
                return x;
        }
        x = x->v;
    } while (x != e);
    return nullptr;
}

ipmarc* ipmedgcrvarc(const ipmedg* e, const ipmcrv* c, const iplpvl* q)
{
    ENGINE_CHECK("ipmedgcrvarc", e && c);
    ipmarc* a = e->a;
    for (; a; a = a->a) {
        iplpvl p;
        if (a->c == c && (!q || iplpvlcmp(q, ipmarcpvl(a, e, &p)) <= 0))
            break;
    }
    ENGINE_CHECK("ipmedgcrvarc", a);
    return a;
}

int32_t ipmedgvocmp(ipmedg* e0, ipmedg* e1)
{
    ENGINE_CHECK("ipmedgvocmp", e0 && e1);
    const iplpnt s0 = Slope(e0), s1 = Slope(e1);
    const int32_t sector0 = Sector(s0), sector1 = Sector(s1);
    if (sector0 != sector1)
        return sector0 < sector1 ? -1 : 1;
    // Slopes in one sector are less than half a turn apart, so the sign decides: (2, 1) against
    // (1, 2) gives 2 * 2 - 1 * 1 = 3, and e0 comes first.
    const int64_t cross = int64_t(s0.x) * s1.y - int64_t(s0.y) * s1.x;
    return cross > 0 ? -1 : cross < 0 ? 1 : 0;
}

ipmedg* ipmedgvopre(ipmedg* e0, ipmedg* e1)
{
    ENGINE_CHECK("ipmedgvopre", e0 && e1);
    ipmedg* x = e1;
    // Equal directions count as behind, so e0 goes after those that run its way. Among half-edges
    // at 10, 100 and 200 degrees, one at 150 belongs behind that at 100; one at 300 or at 5 goes
    // behind that at 200, where the order wraps.
    bool behind = ipmedgvocmp(e0, x) != -1;
    do {
        ipmedg* next = x->v;
        const bool behindNext = ipmedgvocmp(e0, next) != -1;
        // Behind the largest comes the smallest: there e0 belongs when it is larger or smaller than both.
        const bool wraps = behind == behindNext && ipmedgvocmp(next, x) == -1;
        if (wraps || (behind && !behindNext))
            return x;
        x = next;
        behind = behindNext;
    } while (x != e1);
    return e1; // all run in one direction
}

iplpnt* ipmedgpnt(const ipmedg* e, iplpnt* p)
{
    return ipmarcpnt(ipmedgarc(e), e, p);
}

bool ipmedgpnteq(const ipmedg* e0, const ipmedg* e1)
{
    iplpnt p0, p1;
    return iplpnteq(ipmedgpnt(e0, &p0), ipmedgpnt(e1, &p1));
}

iplbox* ipmedgbox(const ipmedg* e, iplbox* box)
{
    ENGINE_CHECK("ipmedgbox", e);
    return ipmarcbox(e->a, ipmedgfv(e)->a, box);
}

bool ipmedgpvlendchd(const ipmedg* e)
{
    ENGINE_CHECK("ipmedgpvlendchd", e);
    for (const ipmarc* a = e->a; a; a = a->a)
        if (ipmarcpvlend(a, e))
            return true;
    return false;
}

int64_t ipmedgare(const ipmedg* e)
{
    ENGINE_CHECK_TEXT("ipmedgare", "e && d", e);
    const ipmedg* twin = ipmedgfv(e);
    iplpnt p0, p1;
    ipmedgpnt(e, &p0);
    ipmedgpnt(twin, &p1);
    ipmmonipl p;
    ipmarcacq(e->a, twin->a, &p);
    const int32_t k = p.j - p.i;
    int64_t area = 0;
    if (k == 1) {
        area = iplare1chd(&p0, &p1);
    } else if (k > 1) {
        // Chords from and to the vertices replace the first and last segment, as a vertex may lie
        // beside the curve's own points. With k = 4, inner covers the 2 segments from point 1 to
        // point 3. Against the curve's direction inner is subtracted and the chords change places.
        const iplpnt *first = &p.p[1], *last = &p.p[k - 1];
        const int64_t inner = k > 2 ? iplare1ipl(first, k - 2) : 0;
        area = e->a->d ? iplare1chd(&p0, first) + inner + iplare1chd(last, &p1)
                       : iplare1chd(&p0, last) - inner + iplare1chd(first, &p1);
    }
    ipmarcrel(e->a, twin->a, &p);
    ENGINE_CHECK_TEXT("ipmedgare", "0", k >= 1);
    return area;
}

ipmedg* ipmedgbinget(const ipmedg* e0)
{
    ENGINE_CHECK_TEXT("ipmedgbinget", "e0 && IPMARCTYP(e0->a) == ipminccaarctyp",
                      e0 && ipmarctyp(e0->a) == ipminccaarctyp);
    // The bin link is kept in the edge field of the connecting curve, so that field can't serve
    // another purpose there.
    return ipmcrvedg(e0->a->c);
}

void ipmedgbinset(ipmedg* e0, ipmedg* next)
{
    ENGINE_CHECK_TEXT("ipmedgbinset", "e0 && IPMARCTYP(e0->a) == ipminccaarctyp",
                      e0 && ipmarctyp(e0->a) == ipminccaarctyp);
    ipmcrvedgset(e0->a->c, next);
}
