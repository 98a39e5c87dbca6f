#include "App/PlanarMap/Engine/Visibility.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Traversal.h"
#include "App/PlanarMap/Exact/Arc.h"

#include <algorithm>

namespace {

constexpr int32_t kTooFar = 1073741822; // no two points of the map are that far apart

// A walk over visible faces. An element waits in one of three queues: visible half-edges met around
// vertices, invisible ones behind which the face goes on, and visible ones found from inside it.
class VisibleFaceWalk {
public:
    VisibleFaceWalk(ipm* m, ipmviscbk app, void* data, int32_t side, uint32_t t)
        : m(m),
          app(app),
          data(data),
          side(side),
          t(t)
    {
    }

    // From the visible half-edge q; without `all` it ends after the rings of q's face.
    void Run(ipmedg* q, bool all)
    {
        ENGINE_CHECK("ipmvis::ipmtvsvisfactvs", m && ipmedgvis(q));
        around = ipmtvsquecre(q, side);
        TakeRing(around, 0);
        while ((all && around) || rings || invisible) {
            if (m->cbk)
                failure.Try([&] { ipmcbkcal(m); });
            if (invisible)
                Flood();
            else if (rings)
                TakeRing(rings, 1);
            else
                TakeRing(around, 0);
        }
        while (around)
            around = ipmtvsquedel(around, side);
        failure.Raise();
    }

private:
    void Insert(ipmedg*& queue, ipmedg* e) { queue = ipmtvsqueins(queue, side, t, e); }

    // Queues the next visible half-edge around the vertex of e; that one will queue the next in its turn.
    void InsertNeighbour(ipmedg* e)
    {
        ipmedg* x = e->v;
        while (!ipmedgvis(x))
            x = x->v;
        Insert(around, x);
    }

    void TakeRing(ipmedg*& queue, int32_t ring)
    {
        ipmedg* const e = queue;
        queue = ipmtvsquedel(queue, side);
        ENGINE_CHECK("ipmvis::ipmtvsvisfactvspq", ipmedgvis(e));
        if (ipmedgtm(e, side) == t)
            return;
        failure.Try([&] { app(m, e, ring, data); });
        ipmedg* x = e;
        do {
            ipmedgtmset(x, side, t);
            InsertNeighbour(x);
            x = x->f;
            while (!ipmedgvis(x)) {
                Insert(invisible, x);
                x = ipmedgfvinv(x)->f;
            }
        } while (x != e);
    }

    // Goes over the base face behind an invisible half-edge.
    void Flood()
    {
        ipmedg* const e = invisible;
        invisible = ipmtvsquedel(invisible, side);
        ENGINE_CHECK("ipmvis::ipmtvsvisfactvso", !ipmedgvis(e));
        if (ipmedgtm(e, side) == t)
            return;
        ipmedg* x = e;
        do {
            if (ipmedgvis(x)) {
                Insert(rings, x);
            } else {
                ipmedgtmset(x, side, t);
                Insert(invisible, ipmedgfv(x));
            }
            x = x->f;
        } while (x != e);
    }

    ipm* m;
    ipmviscbk app;
    void* data;
    int32_t side;
    uint32_t t;
    ipmedg* around = nullptr;
    ipmedg* invisible = nullptr;
    ipmedg* rings = nullptr;
    WalkFailure failure;
};

struct Largest {
    ipmedg* e;
    iplpnt p;
};

// Keeps the half-edge of the ring whose origin has the largest x, and of these the largest y.
void ipmtvsvisfacmax(ipm*, ipmedg* e, int32_t, void* data)
{
    auto& best = *static_cast<Largest*>(data);
    ipmedg* x = e;
    do {
        iplpnt p;
        ipmedgpnt(x, &p);
        if (p.x > best.p.x || (p.x == best.p.x && p.y > best.p.y))
            best = {x, p};
        x = ipmedgvisf(x);
    } while (x != e);
}

// Marks the chain of x and queues a neighbour of each of its half-edges.
ipmedg* ipmtvsvisedgque(ipmedg* head, ipmedg* x, uint32_t t)
{
    ipmedg* s = x;
    do {
        ipmedgtmset(s, 0, t);
        head = ipmtvsqueins(head, 0, t, s->v);
        s = ipmedgvis(s) ? ipmedgvisfv(s) : ipmedgfv(s);
    } while (s != x);
    return head;
}

void ipmtvsvisedgtvs(ipm* m, ipmviscbk app, void* data, ipmedg* q, uint32_t t)
{
    ENGINE_CHECK("ipmvis::ipmtvsvisedgtvs", m && ipmedgvis(q));
    WalkFailure failure;
    q = ipmtvsquecre(q, 0);
    while (q) {
        ipmedg* const x = q;
        q = ipmtvsquedel(q, 0);
        if (ipmedgtm(x, 0) != t) {
            if (ipmedgvis(x))
                failure.Try([&] { app(m, x, 0, data); });
            q = ipmtvsvisedgque(q, x, t);
        }
        ipmedg* const r = ipmedgrfl(x);
        if (ipmedgtm(r, 0) != t)
            q = ipmtvsvisedgque(q, r, t);
    }
    failure.Raise();
}

// Goes over the base faces that can be reached from q through invisible edges.
void ipmtvsvisfacbasfactvs(ipm* m, ipmvisbascbk app, void* data, ipmedg* q, uint32_t t)
{
    ENGINE_CHECK("ipmvis::ipmtvsvisfacbasfactvs", m && q);
    WalkFailure failure;
    q = ipmtvsquecre(q, 0);
    while (q) {
        ipmedg* const e = q;
        q = ipmtvsquedel(q, 0);
        if (ipmedgtm(e, 0) == t)
            continue;
        if (app)
            failure.Try([&] { app(m, e, data); });
        ipmedg* x = e;
        do {
            ipmedgtmset(x, 0, t);
            if (!ipmedgvis(x))
                q = ipmtvsqueins(q, 0, t, ipmedgfv(x));
            x = x->f;
        } while (x != e);
    }
    failure.Raise();
}

struct Nearest {
    int32_t distance;
    ipmedg* e;
    iplpnt p;
};

int32_t DistanceFromEdge(const ipmedg* e, const iplpnt& p)
{
    const ipmedg* const twin = ipmedgfv(e);
    iplpnt p0, p1;
    ipmedgpnt(e, &p0);
    ipmedgpnt(twin, &p1);
    ipmmonipl run;
    ipmarcacq(e->a, twin->a, &run);
    const int32_t k = run.j - run.i;
    int32_t distance;
    if (k == 1) {
        distance = ipldis1chd(&p0, &p1, &p);
    } else {
        const iplpnt *first = &run.p[1], *last = &run.p[k - 1];
        const bool forward = e->a->d == 1;
        distance = std::min(ipldis1chd(&p0, forward ? first : last, &p), ipldis1chd(forward ? last : first, &p1, &p));
        if (k > 2)
            distance = std::min(distance, ipldis1ipl(first, k - 2, &p));
    }
    ipmarcrel(e->a, twin->a, &run);
    return distance;
}

void ipmtvslocedgs(ipmedg* e, Nearest& nearest)
{
    ENGINE_CHECK("ipmtvslocedgs", ipmedgvis(e));
    iplbox box;
    if (ipldis1box(ipmedgbox(e, &box), &nearest.p) > nearest.distance)
        return;
    const int32_t distance = DistanceFromEdge(e, nearest.p);
    if (distance < nearest.distance) {
        nearest.distance = distance;
        nearest.e = e;
    }
}

void ipmtvslocfac(ipm*, ipmedg* e, void* data)
{
    ipmedg* x = e;
    do {
        if (ipmedgvis(x))
            ipmtvslocedgs(x, *static_cast<Nearest*>(data));
        x = x->f;
    } while (x != e);
}

} // namespace

ipm* ipmtvsvisfac(ipm* m, ipmedg* e, ipmviscbk app, void* data)
{
    ENGINE_CHECK("ipmtvsvisfac", m && app);
    if (!e) {
        const uint32_t t = ipmtsflp(m);
        VisibleFaceWalk(m, app, data, 0, t).Run(ipmstaedg(m), true);
        return m;
    }
    // The second walk takes back the marks of the first: on this side they are 0 between walks.
    Largest best{e, {-IPLPNTMAXCD - 1, -IPLPNTMAXCD - 1}};
    VisibleFaceWalk(m, ipmtvsvisfacmax, &best, 1, 1).Run(e, false);
    VisibleFaceWalk(m, app, data, 1, 0).Run(best.e, false);
    return m;
}

ipm* ipmtvsvisedg(ipm* m, ipmedg* e, ipmviscbk app, void* data)
{
    ENGINE_CHECK("ipmtvsvisedg", m && app);
    if (e) {
        ENGINE_CHECK("ipmtvsvisedg", ipmedgvis(e));
        app(m, e, 0, data);
    } else {
        const uint32_t t = ipmtsflp(m);
        ipmtvsvisedgtvs(m, app, data, ipmstaedg(m), t);
    }
    return m;
}

ipm* ipmtvsvisfacbasfac(ipm* m, ipmedg* e, ipmvisbascbk app, void* data)
{
    ENGINE_CHECK("ipmvis::ipmtvsvisfacbasfac", m && e && app);
    // Twice, so that the marks of this region agree with those of the rest of the map again.
    ipmtvsvisfacbasfactvs(m, nullptr, nullptr, e, ipmtsflp(m));
    ipmtvsvisfacbasfactvs(m, app, data, e, ipmtsflp(m));
    return m;
}

void ipmtvsvisedgbasedg(ipm* m, ipmedg* e, ipmvisbascbk app)
{
    ENGINE_CHECK("ipmvis::ipmtvsvisedgbasedg", m && e && app);
    raise1(kEngineCheck, ENGINE_MESSAGE("ipmvis::ipmtvsvisedgbasedg: not implemented", "0"));
}

ipmedg* ipmtvsloc(ipm* m, ipmedg* e, const iplpnt* p)
{
    Nearest nearest{kTooFar, nullptr, *p};
    ipmtvsvisfacbasfac(m, e, ipmtvslocfac, &nearest);
    return nearest.e;
}
