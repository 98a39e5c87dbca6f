#include "App/PlanarMap/Engine/Tracing.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/CommonPoints.h"
#include "App/PlanarMap/Exact/Direction.h"

namespace {

// Where a face's boundary crosses the way from the point to the start of the search, nearest to the point.
struct Crossing {
    ipmedg* e = nullptr; // on the face
    iplpvl onWay;
    iplpvl onCurve; // of e's first arc
    iplpnt ahead;   // the curve's directions away from the crossing, with and against its parameter
    iplpnt behind;
};

struct Way {
    iplpnt ends[2]; // from the point sought to where the search begins

    iplpnt Direction() const { return {ends[0].x - ends[1].x, ends[0].y - ends[1].y}; }
};

class Locator {
public:
    explicit Locator(const Way& w) : way(w) {}

    Crossing NearestOnFace(ipmedg* face)
    {
        Crossing nearest;
        ipmedg* e = face;
        do {
            Improve(nearest, e);
            e = e->f;
        } while (e != face);
        return nearest;
    }

private:
    void Improve(Crossing& nearest, ipmedg* e)
    {
        iplbox box;
        ipmedgbox(e, &box);
        if (iplpntsep(&way.ends[0], &way.ends[1], &box.p0, &box.p1))
            return;
        const ipmarc *a0 = e->a, *a1 = ipmedgfv(e)->a;
        iplpvl from, to;
        ipmarcpvl(a0->d ? a0 : a1, e, &from);
        ipmarcpvl(a0->d ? a1 : a0, e, &to);
        ipmmonipl run;
        ipmarcacq(a0, a1, &run);
        common.n = 0;
        iplint(way.ends, 1, 0, run.p, run.j - run.i, run.i, &common);
        for (int32_t k = 0; k < common.n; ++k) {
            const iplintpvl& at = common.v[k];
            if (iplpvlcmp(&at.b, &from) < 0 || iplpvlcmp(&to, &at.b) < 0)
                continue;
            if (!nearest.e || iplpvlcmp(&at.a, &nearest.onWay) < 0)
                nearest = {e, at.a, at.b, Towards(run, at.b, 1), Towards(run, at.b, -1)};
            break;
        }
        ipmarcrel(a0, a1, &run);
    }

    // The direction of the next segment forwards or backwards, or (0, 0) at the run's end.
    static iplpnt Towards(const ipmmonipl& run, const iplpvl& q, int32_t step)
    {
        const int32_t from = step > 0 ? iplpvlflr(&q) : iplpvlcel(&q), to = from + step;
        if (to < run.i || to > run.j)
            return {0, 0};
        return {run.p[to - run.i].x - run.p[from - run.i].x, run.p[to - run.i].y - run.p[from - run.i].y};
    }

    Way way;
    CommonPoints common;
};

// Around e's origin, the half-edge on whose left the direction leaves.
ipmedg* Facing(ipmedg* e, const iplpnt& direction)
{
    const auto slope = [](ipmedg* x) {
        iplpnt s;
        return *ipmarcslp(x->a, ipmedgfv(x)->a, &s);
    };
    while (!IsDirectionWithin(slope(e), direction, slope(e->v)))
        e = e->v;
    return e;
}

// The half of e's edge that starts where the crossing lies, or null inside the edge.
ipmedg* StartingAt(const Crossing& at)
{
    for (ipmedg* e : {at.e, ipmedgfv(at.e)}) {
        iplpvl q;
        if (iplpvlcmp(ipmarcpvl(e->a, e, &q), &at.onCurve) == 0)
            return e;
    }
    return nullptr;
}

} // namespace

// Goes from face to face: between the crossing nearest to p and p itself the face on that side of the
// crossing holds every point, unless its own boundary comes nearer still.
ipmedg* ipmtrcloc(ipmedg* e, const iplpnt* p)
{
    ENGINE_CHECK("ipmtrcloc", e && p);
    Way way = {{*p, {}}};
    ipmedgpnt(e, &way.ends[1]);
    if (iplpnteq(&way.ends[0], &way.ends[1]))
        return e;
    Locator locator(way);
    for (Crossing last;;) {
        const Crossing at = locator.NearestOnFace(e);
        ipmedg* const start = StartingAt(at);
        if (at.onWay.num == 0)
            return start ? start : at.e;
        if (last.e && iplpvlcmp(&at.onWay, &last.onWay) == 0)
            return e;
        last = at;
        if (start) {
            e = Facing(start, way.Direction());
        } else {
            ipmedg *const along = at.e->a->d ? at.e : ipmedgfv(at.e), *const against = ipmedgfv(along);
            e = IsDirectionWithin(at.ahead, way.Direction(), at.behind) ? along : against;
        }
    }
}
