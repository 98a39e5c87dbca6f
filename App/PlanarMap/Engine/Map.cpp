/*
 * Creates a planar map with a frame around it, takes in and removes curves, erases chains, locates
 * points and passes requests for geometry on. New curves first wait in rdc and enter the map in
 * batches; Complete brings in the rest before the map is looked at. ipminc has to be called once
 * after ipmcre and before deleting, erasing or locating, since until then Complete leaves the
 * curves waiting.
 */
#include "App/PlanarMap/Engine/Map.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Engine/Tracing.h"
#include "App/PlanarMap/Engine/Visibility.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/ReducedCurve.h"
#include "App/PlanarMap/Support/EngineArray.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/PlanarMap/Support/RecordMemory.h"
#include "App/PlanarMap/Support/SpatialBins.h"

namespace {

// Runs counter-clockwise and repeats its first point at the end, hence 5 points for the 4 segments
// that ipmcre passes.
constexpr iplpnt kFrame[] = {
    {-IPLPNTMAXCD, -IPLPNTMAXCD}, {IPLPNTMAXCD, -IPLPNTMAXCD},  {IPLPNTMAXCD, IPLPNTMAXCD},
    {-IPLPNTMAXCD, IPLPNTMAXCD},  {-IPLPNTMAXCD, -IPLPNTMAXCD},
};

int32_t maps = 0; // there are

iplbin* NewBins(ipmedg* e)
{
    return iplbincre(
        e, [](void* item, iplpnt* point) { ipmedgpnt(static_cast<ipmedg*>(item), point); },
        [](void* item) -> void* { return ipmedgbinget(static_cast<ipmedg*>(item)); },
        [](void* item, void* next) { ipmedgbinset(static_cast<ipmedg*>(item), static_cast<ipmedg*>(next)); });
}

// When this fails the curves go on waiting.
void InsertWaiting(ipm* m)
{
    const int32_t n = vtrlen(m->rdc);
    if (n == 0)
        return;
    EngineArray<ipmcrv*> curves;
    curves.Reserve(n);
    for (int32_t i = 0; i < n; ++i)
        curves.Append(ipmrdccrv(ipmrdcndx(m->rdc, i)));
    // With the list empty, a Complete during the insertion can't take the same curves again. The
    // entries themselves stay in place, so setting the length back to n after a failure restores
    // them.
    vtrlenset(m->rdc, 0); // the map is looked at meanwhile
    try1([&] { ipmtrcins(m, curves.begin(), n); }, [&] { vtrlenset(m->rdc, n); });
    iplbinrebld(m->bin);
}

// Whoever looks at a built map must find every curve.
void Complete(ipm* m)
{
    if (m->mod == ipmincmod)
        InsertWaiting(m);
}

// Every insertion looks at the whole map, so curves come in together: when as many wait as are in.
ipmcrv* Insert(ipm* m, ipmcrv* c)
{
    const int32_t segments = try1(
        [&] {
            // crvs counts the waiting curves too: with 10 in the map and 11 waiting it is 21, half
            // of which is 10, so the 11 go in before c joins the list.
            if (m->mod == ipmincmod && vtrlen(m->rdc) > m->crvs / 2)
                InsertWaiting(m);
            const int32_t length = ipmcrvlen(c);
            ipmrdcins(m->rdc, c);
            return length;
        },
        [&] { ipmcrvdes(c); });
    // Both totals grow once c is in the list; after a failure above, c is destroyed and they stay
    // as they were.
    ++m->crvs;
    m->chds += segments;
    return c;
}

} // namespace

ipm* ipmcre(int32_t cch, int32_t flt, void (*callback)(void*), void* data)
{
    ENGINE_CHECK("ipmcre", cch >= 0 && 1 <= flt && flt <= IPMPNTMAXCD);
    ipm* const m = create1<ipm>();
    *m = {};
    // Counted before anything can fail, since ipmdes cleans up after a failure and counts down
    // again. It tests the members for null, so a half-built map will do.
    ++maps;
    try1(
        [&] {
            ipmcrvcchset(cch);
            m->flt = flt;
            m->cbk = callback;
            m->cbkdat = data;
            m->rdc = vtrcre(sizeof(ipmrdc));
            m->e = ipmcpxringcre(m->ts, ipminfg, 0, ipmnmlarctyp, ipmnmlarctyp, ipmnmlarctyp, kFrame, 4);
            m->bin = NewBins(m->e);
        },
        [&] { ipmdes(m); });
    return m;
}

void ipmdes(ipm* m)
{
    ENGINE_CHECK("ipmdes", m);
    for (vtr* list : {m->rdc, m->facs, m->edgs})
        if (list)
            vtrdes(list);
    if (m->bin)
        iplbindes(m->bin);
    destroy1(m);
    // To free the records one by one would take a good part of the time in which they came together. There
    // is one map at a time, so they all go with it.
    if (--maps == 0) {
        ipmcrvfreall();
        DropRecords();
    }
}

void ipminc(ipm* m)
{
    ENGINE_CHECK("ipminc", m->mod == ipmranmod);
    // Insertion comes before the change of mode, so when it fails the map stays in ipmranmod with
    // its curves still waiting.
    InsertWaiting(m);
    m->mod = ipmincmod;
}

ipmedg* ipmstaedg(ipm* m)
{
    Complete(m);
    return m->e;
}

uint32_t ipmtsflp(ipm* m)
{
    Complete(m);
    return m->ts ^= 1;
}

ipmcrv* ipminsipl(ipm* m, const iplpnt* points, int32_t n, int32_t g, int32_t gc)
{
    ENGINE_CHECK("ipminsipl", (g == 0 || g > ipminfg) && gc >= 0);
    return Insert(m, ipmcrviplcre(points, n, g, gc, IPMPNTMINCD, IPMPNTMAXCD));
}

ipmcrv* ipminsbc3(ipm* m, const iplpnt* points, int32_t g, int32_t gc)
{
    ENGINE_CHECK("ipminsbc3", (g == 0 || g > ipminfg) && gc >= 0);
    return Insert(m, ipmcrvbc3cre(points, m->flt, g, gc, IPMPNTMINCD, IPMPNTMAXCD));
}

void ipmdelcrv(ipm* m, ipmcrv* c)
{
    ENGINE_CHECK("ipmdelcrv", m->mod == ipmincmod && c);
    // A curve that still waits has no arcs and would be passed over below as one that isn't in the
    // map.
    Complete(m);
    if (ipmcrvarcs(c) == 0)
        return;
    const int32_t segments = ipmcrvlen(c);
    ipmtrcdel(m, c);
    --m->crvs;
    m->chds -= segments;
}

void ipmers(ipm* m, ipmedg* e, uint32_t flag)
{
    ENGINE_CHECK("ipmers", m->mod == ipmincmod && e);
    // To one end of the chain, or once around a closed one; then back, marking each edge when the way on
    // from it is known, for marks change that.
    ipmedg* const other = ipmedgrfl(e);
    ipmedg* last = e;
    for (ipmedg* x = ipmedgext(e); x != last && x != other; x = ipmedgext(last))
        last = ipmedgrfl(x);
    for (ipmedg* x = last;;) {
        ipmedg* const far = ipmedgrfl(x);
        ipmedg* const next = ipmedgext(far);
        ipmedgersset(x, flag);
        ipmedgersset(far, flag);
        // An open end gives far itself. On a loop of several edges marked with flag 1, the first
        // edge is no longer visible by now, so ipmedgext gives far there too; on a loop of one
        // edge it gives last.
        if (next == far || next == last)
            break;
        x = next;
    }
}

ipmedg* ipmloc(ipm* m, const iplpnt* p)
{
    ENGINE_CHECK("ipmloc", m->mod == ipmincmod && p && IPMPNTMINCD <= p->x && p->x <= IPMPNTMAXCD &&
                               IPMPNTMINCD <= p->y && p->y <= IPMPNTMAXCD);
    // Insertion rebuilds the bins, so it has to happen before they are searched.
    Complete(m);
    return ipmtvsloc(m, ipmtrcloc(static_cast<ipmedg*>(iplbinfin(m->bin, p)), p), p);
}

void ipmfacgeo(ipm* m, ipmedg* start, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData)
{
    ENGINE_CHECK("ipmfacgeo", ipl && bc3);
    ipmtvsgeofac(m, start, ipl, bc3, client, sort, sortData);
}

void ipmedggeo(ipm* m, ipmedg* start, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData)
{
    ENGINE_CHECK("ipmedggeo", ipl && bc3);
    ipmtvsgeoedg(m, start, ipl, bc3, client, sort, sortData);
}

void ipmfacedggeo(ipm* m, ipmgeoipl ipl, ipmgeobc3 bc3, void* client, ipmgeocmp sort, void* sortData)
{
    ENGINE_CHECK("ipmfacedggeo", ipl && bc3);
    ipmtvsgeofacedg(m, ipl, bc3, client, sort, sortData);
}

void ipmvtxgeo(ipm* m, ipmgeovtx pnt, void* client)
{
    ENGINE_CHECK("ipmvtxgeo", pnt);
    ipmtvsgeovtx(m, pnt, client);
}

void ipmcrvgeo(ipm* m, ipmcrv* crv, int32_t identity, int32_t ring, int32_t closed, int32_t face, ipmgeoipl ipl,
               ipmgeobc3 bc3, void* client)
{
    ENGINE_CHECK("ipmcrvgeo", crv && ipl && bc3);
    // Without this, ipmtvsgeocrv would find no arcs on a waiting curve and return with nothing
    // written.
    Complete(m);
    ipmtvsgeocrv(m, crv, identity, ring, closed, face, ipl, bc3, client);
}
