/*
 * Walks the map and hands its geometry to client functions: rings of visible faces, chains of
 * visible edges, single curves and vertices. Rings and chains are cut where ipmcpxjoi says that
 * two half-edges don't join, and RunWriter turns each stretch between cuts into one polyline or
 * cubic. Without an order the traversal feeds the writers directly; with one, half-edges and keys
 * are collected, sorted and then written through the same two functions. An Output carries the
 * client's functions and the running identity from one ring or chain to the next.
 */
#include "App/PlanarMap/Engine/Emission.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Engine/Traversal.h"
#include "App/PlanarMap/Engine/Visibility.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/IntegerCubic.h"
#include "App/PlanarMap/Support/EngineArray.h"
#include "App/PlanarMap/Support/EngineSort.h"

#include <algorithm>

namespace {

// One Output serves a whole call, so identity counts on: when the faces of ipmtvsgeofacedg have 3
// rings in all, these take 1 to 3 and the first chain gets 4.
struct Output {
    ipmgeoipl ipl;
    ipmgeobc3 bc3;
    void* x;
    int32_t identity = 1;
};

// Hands one ring or chain to the writers, run by run.
class RunWriter {
public:
    RunWriter(const Output& output, int32_t identity, int32_t ring, int32_t closed, int32_t face) : output(output)
    {
        run.identity = identity;
        run.ring = ring;
        run.closed = closed;
        run.face = face;
    }

    // From the origin of e0, or where the run before ended, to that of e1. False when the writer ends it.
    bool Write(ipmedg* e0, ipmedg* e1)
    {
        ENGINE_CHECK_TEXT("ipmgeo::ipmtvsvisedgs",
                          "ipmedgvis(e0) && ipmedgvis(e1) && IPMARCCRV(IPMEDGARC(e0)) == IPMARCCRV(IPMEDGARC(e1))",
                          ipmedgvis(e0) && ipmedgvis(e1) && e0->a->c == e1->a->c);
        // Taking over the end of the run before makes neighbouring runs share the very same point,
        // without a gap.
        if (first)
            ipmedgpnt(e0, &start);
        else
            start = end;
        ipmedgpnt(e1, &end);
        first = false;

        run.a = ipmedgrf(e0);
        run.b = ipmedgrf(e1);
        run.c = ipmedgre(e0);
        run.e0 = e0;
        run.e1 = e1;
        iplpvl q0{}, q1{};
        ipmarcpvl(e0->a, e0, &q0);
        ipmarcpvl(e1->a, e1, &q1);
        return ipmcrvtyp(e0->a->c) ? WriteCubic(q0, q1) : WritePolyline(q0, q1);
    }

private:
    // Both ends and the curve's own points strictly between them.
    bool WritePolyline(const iplpvl& q0, const iplpvl& q1)
    {
        // Negative when the run follows the curve's own direction; otherwise the points are copied
        // backwards. From 1.5 to 4.25, begin is 2 and behind is 5: points 2, 3 and 4 go between
        // the ends, n is 5 and the writer is told 4 segments.
        const int32_t order = iplpvlcmp(&q0, &q1);
        ENGINE_CHECK_TEXT("ipmgeo::ipmtvsvisedgsipl", "0", order != 0);
        const int32_t begin = iplpvlflr(order < 0 ? &q0 : &q1) + 1;
        const int32_t behind = std::max(iplpvlcel(order < 0 ? &q1 : &q0), begin);
        const int32_t n = behind - begin + 2;
        const iplpnt* curve = ipmcrviplp(run.e0->a->c);
        points.Resize(n);
        points[0] = start;
        if (order < 0)
            std::copy(curve + begin, curve + behind, &points[1]);
        else
            std::reverse_copy(curve + begin, curve + behind, &points[1]);
        points[n - 1] = end;
        return output.ipl(points.begin(), n - 1, &run, output.x) != 0;
    }

    // The piece of the cubic, its ends moved onto the vertices along with their handles.
    bool WriteCubic(iplpvl q0, iplpvl q1)
    {
        ipmcrv* c = run.e0->a->c;
        ipmmonipl steps; // held, because the positions refer to them
        // Both positions must be converted before ipmcrvrel takes back the steps they refer to.
        ipmcrvacq(c, ipmmoniplset(&steps, nullptr, 0, 1));
        ipmcrvbc3dup(c, &q0);
        ipmcrvbc3dup(c, &q1);
        ipmcrvrel(c, &steps);

        iplpnt b[4];
        iplbc3sub(ipmcrvbc3b(c), ipmcrvbc3d(c), &q0, &q1, b);
        // Each handle moves by as much as its end: with b[0] at (10, 10) and start at (11, 10),
        // b[1] moves by 1 in x. The ends are replaced last, since the offsets need their old
        // values.
        b[1] = {b[1].x + start.x - b[0].x, b[1].y + start.y - b[0].y};
        b[2] = {b[2].x + end.x - b[3].x, b[2].y + end.y - b[3].y};
        b[0] = start;
        b[3] = end;
        return output.bc3(b, &run, output.x) != 0;
    }

    const Output& output;
    ipmgeorun run{};
    bool first = true;
    iplpnt start{};
    iplpnt end{};
    EngineArray<iplpnt> points;
};

// The last half-edge of the run that e lies on, going along its face.
ipmedg* RunEnd(ipmedg* e)
{
    ipmedg* x = e;
    for (;;) {
        ipmedg* next = ipmedgvisf(x);
        if (!ipmcpxjoi(x, next, false))
            return x;
        x = next;
        ENGINE_CHECK_TEXT("ipmgeo::ipmtvsgeofacapp", "e != e0", x != e);
    }
}

void ipmtvsgeofacapp(ipm*, ipmedg* e, int32_t ring, void* data)
{
    Output& output = *static_cast<Output*>(data);
    RunWriter writer(output, output.identity++, ring, 1, 1);
    // As e may lie in the middle of a run, the walk begins behind the end of that run. With runs A
    // B and C D and e at A, it starts at C and writes C D, then A B, each in one piece.
    ipmedg* const start = ipmedgvisf(RunEnd(e));
    ipmedg* r = start;
    ipmedg* cur = start;
    do {
        ipmedg* next = ipmedgvisf(cur);
        if (!ipmcpxjoi(cur, next, false)) {
            if (!writer.Write(r, ipmedgfv(cur)))
                return;
            r = next;
        }
        cur = next;
    } while (cur != start);
    ENGINE_CHECK_TEXT("ipmgeo::ipmtvsgeofacapp", "e2 == e0", r == start);
}

void ipmtvsgeoedgapp(ipm*, ipmedg* e, int32_t ring, void* data)
{
    Output& output = *static_cast<Output*>(data);
    // From e to both ends of the chain; a loop ends where it comes around.
    ipmedg* a = ipmedgrfl(e);
    // Both a and b become half-edges that lead inward from the ends of the chain. ipmedgext gives
    // back its argument where nothing continues, and the opposite one when a loop has come around;
    // either ends the walk.
    ipmedg* b = ipmedgrfl(a);
    for (ipmedg* c = ipmedgext(a); c != a && c != b; c = ipmedgext(a))
        a = ipmedgrfl(c);
    for (ipmedg* c = ipmedgext(b); c != a && c != b; c = ipmedgext(b))
        b = ipmedgrfl(c);
    // A loop starts where two runs meet, if they meet anywhere.
    ipmedg* const turn = a;
    // While the place where the loop closes lies inside a run, it moves on by one edge. The test
    // against turn stops this after a full round, when no cut exists.
    while (ipmedgext(b) == a && ipmcpxjoi(ipmedgfvinv(b), a, false)) {
        b = ipmedgrfl(a);
        a = ipmedgext(b);
        if (a == turn)
            break;
    }

    RunWriter writer(output, output.identity++, ring, ipmedgext(b) == a, 0);
    ipmedg* r = a;
    ipmedg* cur = a;
    do {
        ipmedg* next = ipmedgvisfv(cur);
        if (!ipmcpxjoi(cur, next, false)) {
            if (!writer.Write(r, ipmedgfv(cur)))
                return;
            r = next;
        }
        cur = next;
    } while (cur != a && cur != b);
    ENGINE_CHECK_TEXT("ipmgeo::ipmtvsgeoedgapp", "e2 == e0 || e2 == e1", r == a || r == b);
}

// Faces and chains collected for sorting. The further rings of a face are those from `first` to `end`.
struct Element {
    ipmedg* e;
    ipmgeoelm key;
    int32_t first;
    int32_t end;
};

struct Collection {
    EngineArray<Element> elements;
    EngineArray<ipmedg*> rings;
    int32_t kind = 0;
};

// Further rings must follow directly after ring 0 of their face, because they extend the element
// appended last. With 3 entries already in rings, a face with two further rings gets first = 3 and
// end = 5.
void ipmtvsgeocol(ipm*, ipmedg* e, int32_t ring, void* data)
{
    Collection& collection = *static_cast<Collection*>(data);
    if (ring == 0) {
        const int32_t rings = collection.rings.Count();
        const ipmgeoelm key{collection.kind, ipmedgrf(e), ipmedgrf(ipmedgrfl(e)), ipmedgre(e)};
        collection.elements.Append({e, key, rings, rings});
    } else {
        collection.rings.Append(e);
        collection.elements[collection.elements.Count() - 1].end = collection.rings.Count();
    }
}

void ipmtvsgeoout(ipm* m, const Collection& collection, Output& output)
{
    for (const Element& element : collection.elements) {
        ipmcbkcal(m);
        const auto emit = element.key.kind ? ipmtvsgeofacapp : ipmtvsgeoedgapp;
        emit(m, element.e, 0, &output);
        for (int32_t k = element.first; k < element.end; ++k)
            emit(m, collection.rings[k], 1, &output);
    }
}

// Sorting needs all keys beforehand. Just half-edges and records are kept, not points, so the map
// must stay unchanged until ipmtvsgeoout has walked from them.
void EmitSorted(ipm* m, ipmedg* e, bool faces, bool edges, Output& output, ipmgeocmp cmp, void* data)
{
    Collection collection;
    if (faces) {
        collection.kind = 1;
        ipmtvsvisfac(m, e, ipmtvsgeocol, &collection);
    }
    if (edges) {
        collection.kind = 0;
        ipmtvsvisedg(m, e, ipmtvsgeocol, &collection);
    }
    srtran(collection.elements.begin(), collection.elements.Count(),
           [&](const Element& a, const Element& b) { return cmp(&a.key, &b.key, data); });
    ipmtvsgeoout(m, collection, output);
}

struct VertexOutput {
    ipmgeovtx vtx;
    void* x;
};

// Hands a vertex with `count` visible half-edges, of which x is one, to the writer.
void ipmtvsgeovtxapp(ipmedg* x, int32_t count, const VertexOutput& output)
{
    EngineArray<WindingRecord*> records;
    EngineArray<ipmedg*> edges;
    records.Reserve(count);
    edges.Reserve(count);
    ipmedg* e = x;
    do {
        if (ipmedgvis(e)) {
            records.Append(ipmedgre(e));
            edges.Append(e);
        }
        e = e->v;
    } while (e != x);
    iplpnt p;
    output.vtx(ipmedgpnt(x, &p), records.begin(), edges.begin(), count, output.x);
}

void WriteSignificantVertex(ipm*, ipmedg* e, void* data)
{
    int32_t count;
    if (ipmedg* x = ipmtvsgeovtx1(e, &count))
        ipmtvsgeovtxapp(x, count, *static_cast<VertexOutput*>(data));
}

void WriteVertexOfPlainRing(ipm*, ipmedg* e, int32_t ring, void* data)
{
    // Rings with a significant vertex are left to WriteSignificantVertex. For a plain one
    // ipmtvsgeovtx1 answers null, so below it is asked for the count alone and e stands for the
    // vertex.
    if (ring != 0 || ipmtvsgeovtxfac(e))
        return;
    int32_t count;
    ipmtvsgeovtx1(e, &count);
    ipmtvsgeovtxapp(e, count, *static_cast<VertexOutput*>(data));
}

} // namespace

void ipmtvsgeofac(ipm* m, ipmedg* e, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data)
{
    Output output{ipl, bc3, x};
    if (cmp)
        EmitSorted(m, e, true, false, output, cmp, data);
    else
        ipmtvsvisfac(m, e, ipmtvsgeofacapp, &output);
}

void ipmtvsgeoedg(ipm* m, ipmedg* e, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data)
{
    Output output{ipl, bc3, x};
    if (cmp)
        EmitSorted(m, e, false, true, output, cmp, data);
    else
        ipmtvsvisedg(m, e, ipmtvsgeoedgapp, &output);
}

void ipmtvsgeofacedg(ipm* m, ipmgeoipl ipl, ipmgeobc3 bc3, void* x, ipmgeocmp cmp, void* data)
{
    Output output{ipl, bc3, x};
    if (cmp) {
        EmitSorted(m, nullptr, true, true, output, cmp, data);
    } else {
        ipmtvsvisfac(m, nullptr, ipmtvsgeofacapp, &output);
        ipmtvsvisedg(m, nullptr, ipmtvsgeoedgapp, &output);
    }
}

// Follows the curve by positions rather than points, so a closed curve doesn't start over where it
// ends. The geometry written is that of the first arc on each edge, which may belong to another
// curve along the same stretch.
void ipmtvsgeocrv(ipm*, ipmcrv* c, int32_t identity, int32_t ring, int32_t closed, int32_t face, ipmgeoipl ipl,
                  ipmgeobc3 bc3, void* x)
{
    if (ipmcrvarcs(c) == 0)
        return;
    const Output output{ipl, bc3, x};
    RunWriter writer(output, identity, ring, closed, face);
    iplpvl q, end;
    iplpvlset(&q, 0, 0);
    iplpvlset(&end, ipmcrvlen(c) - 1, 1);
    ipmedg* e = ipmedgcrvedg(ipmcrvedg(c), c, &q, 1);
    ipmedg* r = e;
    ipmedg* last = e;
    while (e) {
        ipmedg* const reverse = ipmedgrfl(e);
        do {
            if (e != last && !ipmcpxjoi(last, e, false)) {
                if (!writer.Write(r, ipmedgfv(last)))
                    return;
                r = e;
            }
            last = e;
            e = ipmedgfv(e);
        } while (e != reverse);
        // The reverse half starts where this edge ends, so its arc of c gives the position to go
        // on from. When no half-edge leaves there in direction 1, e becomes null and the curve is
        // done.
        ipmarcpvl(ipmedgcrvarc(reverse, c, &q), reverse, &q);
        e = ipmedgcrvedg(reverse, c, &q, 1);
    }
    // The loop writes a run when the next one begins, so the last is still to be written.
    writer.Write(r, ipmedgfv(last));
    ENGINE_CHECK_TEXT("ipmtvsgeocrv", "!iplpvlcmp(&q0, &q1)", iplpvlcmp(&q, &end) == 0);
}

void ipmtvsgeovtx(ipm* m, ipmgeovtx vtx, void* x)
{
    VertexOutput output{vtx, x};
    ipmtvsvtx(m, WriteSignificantVertex, &output);
    ipmtvsvisfac(m, nullptr, WriteVertexOfPlainRing, &output);
}

ipmedg* ipmtvsgeovtx1(ipmedg* e, int32_t* count)
{
    ipmedg* last = nullptr;
    *count = 0;
    ipmedg* x = e;
    do {
        if (ipmedgvis(x)) {
            ++*count;
            last = x;
        }
        x = x->v;
    } while (x != e);
    // Two half-edges count when ipmedgext finds no continuation from one to the other. A single
    // one is a free end if the half-edge leading to it runs in the other direction; the same
    // direction means a cut within an edge, which is no vertex to report.
    const bool significant = *count >= 3 || (*count == 2 && ipmedgext(last) == last) ||
                             (*count == 1 && ipmarcdir(ipmedgfvinv(last)->a) != ipmarcdir(last->a));
    return significant ? last : nullptr;
}

bool ipmtvsgeovtxfac(ipmedg* e)
{
    ipmedg* x = e;
    do {
        int32_t count;
        if (ipmtvsgeovtx1(x, &count))
            return true;
        x = ipmedgvisf(x);
    } while (x != e);
    return false;
}
