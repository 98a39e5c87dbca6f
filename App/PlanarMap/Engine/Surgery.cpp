/*
 * Builds, cuts, joins and takes apart edges made of two half-edges, linked by f along a face and
 * by v around a vertex, each half with its own list of arcs. Building and cutting create the arcs
 * first, with a cleanup in case that fails, and only then link the new edges. Taking apart unlinks
 * an edge before freeing it. ipmcpxjoivtx reverses the relinking that ipmcpxcut does.
 */
#include "App/PlanarMap/Engine/Surgery.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/CommonPoints.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Support/EngineArray.h"

namespace {

// Where the crossing lies on the curve between two arcs: found on that curve's own segments, so that every
// curve along an edge names the same point exactly.
iplpvl PositionOn(const ipmarc* a0, const ipmarc* a1, const ipmmonipl& crossing, const iplpvl& at)
{
    ipmmonipl run;
    ipmarcacq(a0, a1, &run);
    CommonPoints common;
    // Only the segment of the crossing that holds `at` is intersected. It keeps its number at.i,
    // so the points found can be compared with `at`.
    iplint(crossing.p + (at.i - crossing.i), 1, at.i, run.p, run.j - run.i, run.i, &common);
    ipmarcrel(a0, a1, &run);
    int32_t k = 0;
    while (k < common.n && iplpvlcmp(&common.v[k].a, &at) != 0)
        ++k;
    ENGINE_CHECK_TEXT("ipmcpxcut", "k < n", k < common.n);
    return common.v[k].b;
}

} // namespace

ipmedg* ipmcpxringcre(uint32_t stamp, int32_t g, int32_t gc, uint32_t middleType, uint32_t firstType, uint32_t lastType,
                      const iplpnt* points, int32_t n)
{
    ipmcrv* const c = ipmcrviplcre(points, n, g, gc, -IPLPNTMAXCD, IPLPNTMAXCD);
    EngineArray<ipmedg*> edges;
    try1(
        [&] {
            // Room is made first, so that Append needn't allocate while a new edge is not yet in
            // the list.
            edges.Reserve(c->n);
            for (int32_t k = 0; k < c->n; ++k) {
                ipmedg* const e = ipmedgcre(stamp);
                edges.Append(e);
                const uint32_t type = k == 0 ? firstType : k == c->n - 1 ? lastType : middleType;
                iplpvl q;
                // An arc holds the position where its half-edge starts: 0 on segment k for e, 1
                // for the twin, which runs backwards.
                ipmarccre(e, c, type, 0, 1, iplpvlset(&q, k, 0));
                ipmarccre(e->f, c, type, 0, 0, iplpvlset(&q, k, 1));
            }
        },
        [&] {
            // The arcs go without the curve, which is freed once below; with true it would already
            // go with its last arc.
            for (ipmedg* e : edges)
                ipmcpxedgdes(e, false);
            ipmcrvdes(c);
        });
    // Taken before the joins, which change the f of the first edge.
    ipmedg* const outer = edges[0]->f;
    // Edge k is still loose at its end, so its f is its twin. The join after the loop closes the
    // ring.
    for (int32_t k = 1; k < edges.Count(); ++k)
        ipmedgsplfv(edges[k - 1], edges[k]->f);
    ipmedgsplfv(edges[edges.Count() - 1], outer);
    return outer;
}

void ipmcpxringdes(ipmedg* e)
{
    ipmedgsplfv(ipmedgfv(e), ipmedgfinv(e)); // opens the ring at e's origin
    // Each round detaches the next edge before e is freed. At the last edge f leads to its own
    // twin.
    while (e->f != ipmedgfv(e)) {
        ipmedg* const next = e->f;
        ipmedgsplfv(ipmedgfv(next), e);
        ipmcpxedgdes(e, true);
        e = next;
    }
    ipmcpxedgdes(e, true);
}

void ipmcpxarccrvdes(ipmedg* e, bool curves)
{
    while (ipmarc* a = e->a) {
        // Kept aside, since the arc is gone when the curve is looked at.
        ipmcrv* const c = a->c;
        ipmarcdes(a, e);
        if (curves && ipmcrvarcs(c) == 0)
            ipmcrvdes(c);
    }
}

void ipmcpxedgdes(ipmedg* e, bool curves)
{
    ipmcpxarccrvdes(ipmedgfv(e), curves);
    ipmcpxarccrvdes(e, curves);
    ipmedgdes(e);
}

ipmedg* ipmcpxcut(ipmedg* e, const ipmcrv* c, const iplpvl* q, const ipmmonipl* crossing, const iplpvl* at,
                  uint32_t stamp)
{
    ENGINE_CHECK_TEXT("ipmcpxcut", "q", at);
    ipmedg* const twin = ipmedgfv(e);
    // The halves of the new pair: one continues e, the other one continues its twin.
    ipmedg *const along = ipmedgcre(stamp), *const against = along->f;
    try1(
        [&] {
            const ipmarc *a0 = e->a, *a1 = twin->a;
            // Both lists are walked in step, so the new halves get the same curves in the same
            // order.
            for (; a0; a0 = a0->a, a1 = a1->a) {
                ENGINE_CHECK_TEXT("ipmcpxcut", "IPMARCCRV(a0) == IPMARCCRV(a1)", a1 && a0->c == a1->c);
                const iplpvl cut = a0->c == c && q ? *q : PositionOn(a0, a1, *crossing, *at);
                ipmarccre(along, a0->c, a0->typ, a0->mec, a0->d, &cut);
                ipmarccre(against, a1->c, a1->typ, a1->mec, a1->d, &cut);
            }
        },
        [&] { ipmcpxedgdes(along, false); });
    along->v = against;
    against->v = along;
    // The old links are read before they are overwritten. Afterwards e is paired with `against`,
    // and the old twin with `along`.
    along->f = e->f;
    against->f = twin->f;
    e->f = along;
    twin->f = against;
    return along;
}

ipmedg* ipmcpxjoi(ipmedg* e0, ipmedg* e1, bool strict)
{
    ipmedg* const back = ipmedgfvinv(e0); // along e0's edge, from the vertex in question
    // Goes once around the vertex. A strict answer lets connecting lines pass, so it does not
    // prove that only two edges meet here.
    for (const ipmedg* x = e1->v; x != e1; x = x->v)
        if (x != back && (strict ? !ipmarctypca(x->a) : ipmedgvis(x)))
            return nullptr;

    const ipmarc *a0 = back->a, *a1 = e1->a;
    for (; a0 && a1; a0 = a0->a, a1 = a1->a) {
        iplpvl q0, q1;
        // Both halves start at the vertex, so a curve that passes through has d set on one and
        // clear on the other. Equal positions rule out another visit of the same curve.
        if (a0->c != a1->c || a0->d == a1->d || iplpvlcmp(ipmarcpvl(a0, back, &q0), ipmarcpvl(a1, e1, &q1)) != 0 ||
            ipmarcend(a1, e1))
            return nullptr;
    }
    // Arcs left over on one side mean a curve that runs along only one of the edges.
    return a0 || a1 ? nullptr : e0;
}

ipmedg* ipmcpxjoivtx(ipmedg* e)
{
    // The two half-edges that start at the vertex go, those that end there take their place.
    ipmedg *const next = e->f, *const back = ipmedgfv(e);
    // Exactly two half-edges may start here, connecting lines included, or others would be left at
    // a vertex that is gone.
    if (next->v != back || back->v != next || ipmedgpvlendchd(next) || !ipmcpxjoi(e, next, true))
        return e;
    // Found before the links change; it becomes the new twin of e.
    ipmedg* const far = ipmedgfv(next);
    e->f = next->f;
    far->f = back->f;
    // One half of each old edge goes, hence ipmedgdes1. The curves stay, as e and `far` still
    // carry their arcs.
    for (ipmedg* half : {next, back}) {
        ipmcpxarccrvdes(half, false);
        ipmedgdes1(half);
    }
    return e;
}
