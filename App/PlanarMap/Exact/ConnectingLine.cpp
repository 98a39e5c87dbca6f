/*
 * Draws connecting lines through the start points of sorted curve records and hooks them into the
 * frame. ipmiptcre gathers records with equal start x into a group and hands each to ipmiptcacre,
 * passing on the edge where the next group attaches. Within a group each distinct start point gets
 * a ring of two segments, which is spliced into the map and becomes the half-edge that its curves
 * remember.
 */
#include "App/PlanarMap/Exact/ConnectingLine.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/ReducedCurve.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/PlanarMap/Support/SpatialBins.h"

namespace {

iplpnt StartOf(const vtr* v, int32_t i)
{
    iplpnt p;
    return *ipmcrvpnt(ipmrdccrv(ipmrdcndx(v, i)), &p, 0);
}

bool AllContinueChains(const vtr* v, int32_t i, int32_t j)
{
    while (i <= j && ipmrdcchn(ipmrdcndx(v, i)))
        ++i;
    return i > j;
}

// Makes the ends of a line vertices of the frame.
void CutFrame(ipmedg* lower, ipmedg* upper, const iplpnt* line, uint32_t t)
{
    const ipmmonipl below = {&line[0], 0, 1}, above = {&line[1], 1, 2};
    iplpvl start, end;
    ipmcpxcut(lower, nullptr, nullptr, &below, iplpvlset(&start, 0, 0), t);
    ipmcpxcut(upper, nullptr, nullptr, &above, iplpvlset(&end, 1, 1), t);
}

} // namespace

iplpnt* ipmiptcaiplcre(iplpnt* p, const iplpnt* p0)
{
    ENGINE_CHECK("ipmiptcaiplcre", p && p0);
    p[0] = {p0->x + 1, -IPLPNTMAXCD};
    p[1] = *p0;
    p[2] = {p0->x - 1, IPLPNTMAXCD};
    return p;
}

vtr* ipmiptcre(vtr* v, iplbin* b, ipmedg* e, uint32_t t)
{
    const int32_t n = vtrlen(v);
    ENGINE_CHECK("ipmiptcre", n > 0 && e);
    for (int32_t i = 0, j; i < n; i = j + 1) {
        // Relies on the sorting: only neighbours are compared, so equal x values further apart
        // would form separate groups.
        for (j = i; j + 1 < n && StartOf(v, j + 1).x == StartOf(v, i).x;)
            ++j;
        e = ipmiptcacre(v, b, e, t, i, j);
    }
    return v;
}

ipmedg* ipmiptcacre(vtr* v, iplbin* b, ipmedg* e, uint32_t t, int32_t i, int32_t j)
{
    ENGINE_CHECK("ipmiptcacre", i <= j);
    if (AllContinueChains(v, i, j))
        return e;
    ipmedg* const top = e->f->f;
    for (int32_t k = i; k <= j;) {
        const iplpnt start = StartOf(v, k);
        iplpnt line[3];
        ipmiptcaiplcre(line, &start);
        // A ring, its last vertex being its first until the line is opened there.
        ipmedg* const lower = ipmcpxringcre(t, 0, 0, ipmnmlarctyp, ipminccaarctyp, ipmuprcaarctyp, line, 2);
        ipmedg* const upper = ipmedgfv(lower->f);
        iplbinins(b, lower);
        // Both outer points of a line depend on x alone: starts (10, 5) and (10, 8) share (11,
        // -IPLPNTMAXCD) and (9, IPLPNTMAXCD). So the first line cuts the frame for the whole
        // group.
        if (k == i)
            try1([&] { CutFrame(e, top, line, t); },
                 [&] {
                     iplbindel(b, lower);
                     ipmcpxringdes(lower);
                 });
        ipmedgsplfv(lower, upper);
        ipmedgsplfv(e, lower);
        ipmedgsplfv(top, upper);
        // Curves that start at the same point share one line; this loop also moves k on to the
        // next distinct y.
        for (; k <= j && StartOf(v, k).y == start.y; ++k)
            ipmcrvedgset(ipmrdccrv(ipmrdcndx(v, k)), upper);
        ENGINE_CHECK_TEXT("ipmiptcacre", "ae0 == IPMEDGFV(IPMEDGF(e0))", lower == ipmedgfv(e->f));
        e = lower;
    }
    return e->f;
}
