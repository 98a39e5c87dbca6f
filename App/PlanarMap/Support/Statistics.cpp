/*
 * Measures a map by running traversals over it with a small callback for each thing counted. The
 * traversal hands the callback a void pointer, which has to point to the type that callback casts
 * it to: int32_t for plain counts, Rings for ring counts, Intersections for curve points. The
 * totals build up there, and ipmvisvtxs and ipmints take off the share of the frame at the end.
 */
#include "App/PlanarMap/Support/Statistics.h"

#include "App/PlanarMap/Engine/Emission.h"
#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Traversal.h"
#include "App/PlanarMap/Engine/Visibility.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Support/EngineArray.h"

namespace {

void Count(ipm*, ipmedg*, void* data)
{
    ++*static_cast<int32_t*>(data);
}

// A cut that stands on one side only makes the cycle of an edge longer by one.
void CountEdges(ipm*, ipmedg* e, void* data)
{
    // The walk starts behind e, so it adds the length of the cycle less one: 1 for two half-edges,
    // 2 for three.
    for (ipmedg* x = ipmedgfv(e); x != e; x = ipmedgfv(x))
        ++*static_cast<int32_t*>(data);
}

struct Rings {
    int32_t count[2] = {0, 0}; // by ring flag
    int32_t plain = 0;         // first rings of a face without a significant vertex
};

void CountRing(ipm*, ipmedg*, int32_t ring, void* data)
{
    // The flag serves as the index, so it must be 0 or 1.
    ++static_cast<Rings*>(data)->count[ring];
}

void CountPlainRing(ipm*, ipmedg* e, int32_t ring, void* data)
{
    if (ring == 0 && !ipmtvsgeovtxfac(e))
        ++static_cast<Rings*>(data)->plain;
}

void CountSignificantVertex(ipm*, ipmedg* e, void* data)
{
    int32_t edges;
    if (ipmtvsgeovtx1(e, &edges))
        ++*static_cast<int32_t*>(data);
}

Rings VisibleRings(ipm* m)
{
    Rings rings;
    ipmtvsvisfac(m, nullptr, CountRing, &rings);
    return rings;
}

struct CurvePoint {
    const ipmcrv* c;
    iplpvl q;
    bool end; // of the curve
};

struct Intersections {
    EngineArray<CurvePoint> points; // of one vertex
    int32_t count = 0;
};

// Counts the pairs of curve points that meet in the vertex.
void CountIntersections(ipm*, ipmedg* e, void* data)
{
    auto& found = *static_cast<Intersections*>(data);
    // Emptied for each vertex, so that only points of the same one are paired.
    found.points.Resize(0);
    ipmedg* x = e;
    do {
        for (const ipmarc* a = x->a; a; a = a->a) {
            if (ipmarctypca(a))
                continue;
            CurvePoint point{a->c, {}, ipmarcend(a, x)};
            ipmarcpvl(a, x, &point.q);
            bool known = false;
            int32_t pairs = 0;
            for (const CurvePoint& other : found.points) {
                // A point is known when curve and q both agree with an earlier one. Its pairs were
                // counted then, so the scan has to finish before the sum may be added.
                known |= other.c == point.c && iplpvlcmp(&other.q, &point.q) == 0;
                // Two points of one curve pair only when both are ends, as where a curve closes on
                // itself. Three different curves in a vertex add 0, 1 and 2, which makes 3 pairs.
                pairs += other.c != point.c || (other.end && point.end);
            }
            if (known)
                continue;
            found.count += pairs;
            found.points.Append(point);
        }
        x = x->v;
    } while (x != e);
}

} // namespace

int32_t ipmbascmps(ipm*)
{
    return 1;
}

int32_t ipmbasfacs(ipm* m)
{
    ENGINE_CHECK("ipmbasfacs", m);
    int32_t count = 0;
    ipmtvsfac(m, Count, &count);
    return count;
}

int32_t ipmbasedgs(ipm* m)
{
    ENGINE_CHECK("ipmbasedgs", m);
    int32_t count = 0;
    ipmtvsedg(m, CountEdges, &count);
    return count;
}

int32_t ipmbasvtxs(ipm* m)
{
    ENGINE_CHECK("ipmbasvtxs", m);
    int32_t count = 0;
    ipmtvsvtx(m, Count, &count);
    return count;
}

int32_t ipmviscmps(ipm* m)
{
    ENGINE_CHECK("ipmviscmps", m);
    return VisibleRings(m).count[1];
}

int32_t ipmvisfacs(ipm* m)
{
    ENGINE_CHECK("ipmvisfacs", m);
    return VisibleRings(m).count[0] - 1;
}

int32_t ipmvisedgs(ipm* m)
{
    ENGINE_CHECK("ipmvisedgs", m);
    Rings chains;
    ipmtvsvisedg(m, nullptr, CountRing, &chains);
    return chains.count[0] - 1;
}

int32_t ipmvisvtxs(ipm* m)
{
    ENGINE_CHECK("ipmvisvtxs", m);
    // Rings without a significant vertex add nothing in this pass, so the second traversal counts
    // one for each of them that has flag 0.
    int32_t significant = 0;
    ipmtvsvtx(m, CountSignificantVertex, &significant);
    Rings rings;
    ipmtvsvisfac(m, nullptr, CountPlainRing, &rings);
    return significant + rings.plain - 2; // the frame is a plain ring on both of its sides
}

int32_t ipmints(ipm* m)
{
    ENGINE_CHECK("ipmints", m);
    Intersections found;
    ipmtvsvtx(m, CountIntersections, &found);
    return found.count - 1; // the frame meets itself
}
