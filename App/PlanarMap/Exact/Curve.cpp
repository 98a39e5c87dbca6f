/*
 * Keeps the map's curves and hands out their points. A polyline's points lie right behind its
 * record, while a cubic's are computed by ipmcrvacq when missing and then enter a cache list
 * shared by all cubics. The count l tells how many runs of a curve are handed out, and ipmcrvfre
 * passes over a cubic while it is above zero. So each ipmcrvacq that yields points needs its
 * ipmcrvrel, and pointers into a cubic's run are good only between the two. A cubic is in the list
 * exactly while its p is set, which also decides how ipmcrvdes disposes of it.
 */
#include "App/PlanarMap/Exact/Curve.h"

#include "App/PlanarMap/Exact/IntegerCubic.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <algorithm>

namespace {

// The record behind an ipmcrv whose typ is not 0; AsCubic may be used on no other. The field
// cached links to the next older entry of the cache list.
struct Cubic : ipmcrv {
    iplpnt b[4];
    iplpnt* p;   // the n + 1 points of the approximation, null while there is none
    uint16_t* r; // for each of them the step it came from
    Cubic* cached;
};

// Approximations stay cached until this many points have come together, although no more than
// ipmcrvbc3cchmax may be held at the same time: computing them anew for every look at a curve is what
// costs the time of a run.
constexpr int64_t kCachedPoints = 1 << 20;

int32_t lastSerial = 0;
Cubic* cache = nullptr; // newest first
int64_t cachedPoints = 0;
int64_t heldPoints = 0; // those of the cached cubics with runs handed out
// Integer division makes this 3276, the same floor that ipmcrvcchset keeps.
int64_t ipmcrvbc3cchmax = 32768 / 10;

Cubic* AsCubic(ipmcrv* c)
{
    return static_cast<Cubic*>(c);
}

const Cubic* AsCubic(const ipmcrv* c)
{
    return static_cast<const Cubic*>(c);
}

iplpnt* PolylinePoints(ipmcrv* c)
{
    return reinterpret_cast<iplpnt*>(c + 1);
}

const iplpnt* PolylinePoints(const ipmcrv* c)
{
    return reinterpret_cast<const iplpnt*>(c + 1);
}

// Null for a cubic without an approximation.
const iplpnt* Points(const ipmcrv* c)
{
    return c->typ ? AsCubic(c)->p : PolylinePoints(c);
}

std::size_t PolylineSize(int32_t n)
{
    return sizeof(ipmcrv) + (n + 1) * sizeof(iplpnt);
}

// The size depends on n alone, so the block must be freed with the n it was last sized for. The
// minimum of two entries matters only for n = 0, when all steps fell on one point.
std::size_t StepsSize(int32_t n)
{
    return std::max(n + 1, 2) * sizeof(uint16_t);
}

void CheckBounds(const iplpnt* p, int32_t n, int32_t min, int32_t max)
{
    for (int32_t i = 0; i < n; ++i)
        ENGINE_CHECK("ipmcrv::ipmcrvbnd", min <= p[i].x && p[i].x <= max && min <= p[i].y && p[i].y <= max);
}

// Clears only the ipmcrv part, even when c is a Cubic; ipmcrvbc3cre fills in the remaining fields
// itself.
void Initialise(ipmcrv* c, uint32_t typ, int32_t g, int32_t gc)
{
    *c = {};
    c->g = g;
    c->gc = gc;
    c->h = ++lastSerial;
    c->typ = typ;
}

void FreeApproximation(Cubic* c)
{
    if (c->p)
        destroy1(c->p, c->n + 1);
    if (c->r)
        free1(c->r, StepsSize(c->n));
    c->p = nullptr;
    c->r = nullptr;
}

// All 2^d steps of the cubic. Deep ones are cut into pieces that the differencer can step.
void Evaluate(const Cubic* c, iplpnt* out)
{
    iplbc3fd state;
    if (c->d <= IPLBC3DEPTH1) {
        iplbc3pnts(iplbc3set(&state, c->d, c->b), (1 << c->d) + 1, out);
        return;
    }
    // With d = 12 there are 4 pieces of 1024 steps. Each writes 1025 points, and the last one is
    // overwritten by the first point of the next piece, so out receives 4097 points in all.
    const int32_t pieces = 1 << (c->d - IPLBC3DEPTH1);
    for (int32_t k = 0; k < pieces; ++k) {
        iplpnt piece[4];
        iplbc3rep1(c->b, k, pieces, k + 1, pieces, piece);
        iplbc3pnts(iplbc3set(&state, IPLBC3DEPTH1, piece), (1 << IPLBC3DEPTH1) + 1, out + (k << IPLBC3DEPTH1));
    }
}

void DropRepeatedSteps(Cubic* c)
{
    // The points are compacted in place, which works because ipldup never writes ahead of where it
    // reads. Meanwhile r notes the step of each point kept.
    const int32_t steps = c->n;
    const int32_t n = ipldup(c->p, steps, c->p, c->r);
    if (n == steps)
        return;
    c->p = static_cast<iplpnt*>(realloc1(c->p, (steps + 1) * sizeof(iplpnt), (n + 1) * sizeof(iplpnt)));
    // Both blocks are freed by the curve's count, so they shrink together or not at all.
    c->r = try1([&] { return static_cast<uint16_t*>(realloc1(c->r, StepsSize(steps), StepsSize(n))); },
                [&] {
                    destroy1(c->p, n + 1);
                    c->p = nullptr;
                });
    c->n = n;
}

void Approximate(Cubic* c)
{
    ENGINE_CHECK("ipmcrv::ipmcrvbc3acq", c->l == 0);
    // One step more and neither the count nor a parameter value could name it.
    ENGINE_CHECK_TEXT("ipmcrv::ipmcrvbc3acq", "1 << c->crv.d <= IPLMAX", (1 << c->d) <= IPLMAX);
    // Set before anything is allocated, because FreeApproximation takes both block sizes from n if
    // a later step fails.
    c->n = 1 << c->d;
    try1(
        [&] {
            c->p = create1<iplpnt>(c->n + 1);
            c->r = static_cast<uint16_t*>(malloc1(StepsSize(c->n)));
            Evaluate(c, c->p);
            DropRepeatedSteps(c);
            // ipmcrvpnt answers a cubic's ends from its control points, so the stepped points must
            // meet them exactly.
            ENGINE_CHECK_TEXT("ipmcrv::ipmcrvbc3acq",
                              "iplpnteq(&c->p[0], &c->b[0]) && iplpnteq(&c->p[c->crv.n], &c->b[3])",
                              iplpnteq(&c->p[0], &c->b[0]) && iplpnteq(&c->p[c->n], &c->b[3]));
        },
        [&] {
            FreeApproximation(c);
            c->n = 0;
        });
}

void CacheApproximation(Cubic* c)
{
    // The new cubic is not in the list yet, so this sweep cannot free it. The test comes before
    // its points are added, so the total may pass the threshold by one approximation.
    if (cachedPoints >= std::max(kCachedPoints, ipmcrvbc3cchmax))
        ipmcrvfre();
    try1(
        [&] {
            ENGINE_CHECK_TEXT("ipmcrv::ipmcrvbc3cchins", "ipmcrvbc3cchsiz < ipmcrvbc3cchmax",
                              heldPoints < ipmcrvbc3cchmax);
        },
        [&] {
            FreeApproximation(c);
            c->n = 0;
        });
    c->cached = cache;
    cache = c;
    cachedPoints += c->n + 1;
}

// Counts a cubic's points once, however many runs of it are out: two runs of a cubic with 1025
// points add 1025, and only the release of the last one takes them off. This needs n to stay fixed
// while l is above zero.
void Hold(ipmcrv* c)
{
    if (c->l++ == 0 && c->typ)
        heldPoints += c->n + 1;
}

void LetGo(ipmcrv* c)
{
    if (--c->l == 0 && c->typ)
        heldPoints -= c->n + 1;
}

} // namespace

ipmcrv* ipmcrviplcre(const iplpnt* points, int32_t n, int32_t g, int32_t gc, int32_t min, int32_t max)
{
    ENGINE_CHECK("ipmcrviplcre", points && 0 < n && n <= IPLMAX && g >= 0 && gc >= 0);
    CheckBounds(points, n + 1, min, max);
    // Room is taken for all n + 1 points, then cut down to those that ipldup kept. If all points
    // are equal, kept is 0 and the curve has one point and no segment.
    ipmcrv* c = static_cast<ipmcrv*>(TakeRecord(PolylineSize(n)));
    Initialise(c, 0, g, gc);
    const int32_t kept = ipldup(points, n, PolylinePoints(c), nullptr);
    if (kept < n)
        c = try1([&] { return static_cast<ipmcrv*>(ShrinkRecord(c, PolylineSize(n), PolylineSize(kept))); },
                 [&] { GiveRecord(c, PolylineSize(n)); });
    // GiveRecord later derives the record's size from n, so n must match the shrunken record.
    c->n = kept;
    return c;
}

ipmcrv* ipmcrvbc3cre(const iplpnt* b, int32_t f, int32_t g, int32_t gc, int32_t min, int32_t max)
{
    ENGINE_CHECK("ipmcrvbc3cre", b && 1 <= f && f <= IPLPNTMAXCD && g >= 0 && gc >= 0);
    CheckBounds(b, 4, min, max);
    Cubic* c = TakeRecord<Cubic>();
    Initialise(c, 1, g, gc);
    std::copy(b, b + 4, c->b);
    // Only the depth is settled here; the points wait for the first ipmcrvacq.
    c->d = iplbc3dph(b, f);
    c->p = nullptr;
    c->r = nullptr;
    c->cached = nullptr;
    return c;
}

void ipmcrvdes(ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvdes", c && c->a == 0);
    // Runs still out are written off first, so that heldPoints does not keep counting them.
    while (c->l > 0)
        LetGo(c);
    // A cubic with an approximation is still linked in the cache, so its record is only marked
    // here and given back by ipmcrvfre once it has unlinked it.
    if (!c->typ)
        GiveRecord(c, PolylineSize(c->n));
    else if (AsCubic(c)->p)
        c->des = 1;
    else
        GiveRecord(AsCubic(c));
}

int32_t ipmcrvarcs(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvarcs", c);
    return c->a;
}

void ipmcrvarcins(ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvarcins", c);
    ++c->a;
}

void ipmcrvarcdel(ipmcrv* c)
{
    ENGINE_CHECK_TEXT("ipmcrvarcdel", "c && a && c->a > 0", c && c->a > 0);
    --c->a;
}

int32_t ipmcrvlen(ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvlen", c);
    // For a cubic, 0 means not yet computed or shrunk to a single point. A brief acquire settles
    // which; in the second case it hands out nothing and the answer stays 0. ipmcrvfre leaves n
    // alone, so the length remains known after the points are gone.
    if (c->n == 0 && c->typ) {
        ipmmonipl run;
        ipmcrvacq(c, ipmmoniplset(&run, nullptr, 0, 1));
        ipmcrvrel(c, &run);
    }
    return c->n;
}

ipmedg* ipmcrvedg(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvedg", c);
    return c->edg;
}

void ipmcrvedgset(ipmcrv* c, ipmedg* e)
{
    ENGINE_CHECK("ipmcrvedgset", c);
    c->edg = e;
}

int32_t ipmcrvtyp(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvtyp", c);
    return c->typ;
}

const iplpnt* ipmcrviplp(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrviplp", c && !c->typ);
    return PolylinePoints(c);
}

const iplpnt* ipmcrvbc3b(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvbc3b", c && c->typ);
    return AsCubic(c)->b;
}

int32_t ipmcrvbc3d(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvbc3d", c && c->typ);
    return c->d;
}

int32_t ipmcrvg(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvg", c);
    return c->g;
}

int32_t ipmcrvgc(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvgc", c);
    return c->gc;
}

int32_t ipmcrvh(const ipmcrv* c)
{
    ENGINE_CHECK("ipmcrvh", c);
    return c->h;
}

ipmmonipl* ipmmoniplset(ipmmonipl* d, const iplpnt* p, int32_t i, int32_t j)
{
    ENGINE_CHECK("ipmmoniplset", d && 0 <= i && i < j && j <= IPLMAX + 1);
    *d = {p, i, j};
    return d;
}

ipmmonipl* ipmcrvacq(ipmcrv* c, ipmmonipl* p)
{
    ENGINE_CHECK("ipmcrvacq", c && p && 0 <= p->i && p->i < p->j);
    if (c->typ && !AsCubic(c)->p) {
        Approximate(AsCubic(c));
        CacheApproximation(AsCubic(c));
    }
    const int32_t n = c->n;
    if (c->typ)
        ENGINE_CHECK_TEXT("ipmcrv::ipmcrvbc3acq", "p->i <= c->crv.n", p->i <= n);
    else
        ENGINE_CHECK_TEXT("ipmcrv::ipmcrviplacq", "p->i <= c->crv.n", p->i <= n);
    // The end of the curve: no hold is taken, and j = 0 tells ipmcrvrel that there is nothing to
    // let go.
    if (p->i == n) {
        p->j = 0;
        return p;
    }
    Hold(c);
    p->p = Points(c) + p->i;
    // iplmon counts from point i, so i is added back: with n = 10, i = 4 and three monotone
    // segments, j becomes 7. It accepts at least one segment, so j ends up above i. A j within the
    // curve is taken as given, without a test for monotony.
    if (p->j > n)
        p->j = n < 2 ? n : p->i + iplmon(p->p, n - p->i);
    return p;
}

void ipmcrvrel(ipmcrv* c, const ipmmonipl* p)
{
    if (c && p && p->j == 0) // nothing was handed out
        return;
    ENGINE_CHECK("ipmcrvrel", c && p && c->l > 0);
    LetGo(c);
}

// Reads r, so the approximation must still be there; hold a run while calling this. With r = {0,
// 1, 3}, an i of 2 becomes 3.
iplpvl* ipmcrvbc3dup(const ipmcrv* c, iplpvl* q)
{
    ENGINE_CHECK_TEXT("ipmcrvbc3dup", "c && q && q->i <= c->crv.n && c->r",
                      c && c->typ && q && q->i <= c->n && AsCubic(c)->r);
    q->i = AsCubic(c)->r[q->i];
    return q;
}

iplpnt* ipmcrvpnt(const ipmcrv* c, iplpnt* p, int32_t t)
{
    ENGINE_CHECK("ipmcrvpnt", c && p && 0 <= t && t <= 1);
    *p = c->typ ? AsCubic(c)->b[t ? 3 : 0] : PolylinePoints(c)[t ? c->n : 0];
    return p;
}

iplbox* ipmcrvbox(const ipmcrv* c, iplbox* b, int32_t i, int32_t j)
{
    ENGINE_CHECK("ipmcrvbox", c && b && 0 <= i && i < j);
    // Monotone segments stay inside the box of their two end points, so points i and j are enough.
    if (const iplpnt* p = Points(c)) {
        ENGINE_CHECK_TEXT("ipmcrvbox", "j <= c->crv.n", j <= c->n);
        return iplpntbox(b, &p[i], &p[j]);
    }
    // Without an approximation the answer is the box of all four control points, whatever i and j
    // are. This spares computing the points just for a box.
    const iplpnt* control = AsCubic(c)->b;
    iplbox ends;
    return iplpntboxext(b, &control[0], &control[1], iplpntbox(&ends, &control[2], &control[3]));
}

void ipmcrvfre()
{
    // link points at whichever pointer leads to the current cubic, so the head and later entries
    // unlink alike. Unlinking comes before GiveRecord because the link to the next entry lives in
    // the record.
    for (Cubic** link = &cache; *link;) {
        Cubic* c = *link;
        ENGINE_CHECK("ipmcrvfre", c->p);
        if (c->l > 0) {
            link = &c->cached;
            continue;
        }
        *link = c->cached;
        cachedPoints -= c->n + 1;
        FreeApproximation(c);
        if (c->des)
            GiveRecord(c);
    }
}

void ipmcrvfreall()
{
    for (; cache; cache = cache->cached)
        FreeApproximation(cache);
    cachedPoints = heldPoints = 0;
}

void ipmcrvcchset(int32_t cch)
{
    // A cch of 100000 allows 10000 points; anything below 32768 counts as 32768.
    ipmcrvbc3cchmax = std::max(cch, 32768) / 10;
    if (ipmcrvbc3cchmax <= cachedPoints)
        ipmcrvfre();
}
