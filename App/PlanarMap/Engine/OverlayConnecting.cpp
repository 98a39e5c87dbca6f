#include "App/PlanarMap/Engine/Overlay.h"

#include "App/PlanarMap/Exact/ConnectingLine.h"
#include "App/PlanarMap/Exact/Curve.h"

#include <algorithm>

// How the parts of an overlay are tied together.

namespace {

// The end of the segment that passes over the unit between x and x + 1. Ends are integers, so there is one.
const iplpnt* SegmentEndOver(const Overlay::Run& run, int32_t x)
{
    const bool forward = run.GoesForward();
    return std::partition_point(run.p + 1, run.p + run.n,
                                [=](const iplpnt& end) { return forward ? end.x <= x : end.x > x; });
}

} // namespace

void Overlay::ConnectParts(const BoxTree& tree)
{
    EngineArray<int32_t> leftmost; // for each part the run that reaches furthest to the left
    leftmost.Fill(newRuns, -1);
    const int32_t mapPart = parts.Root(newRuns);
    for (int32_t r = 0; r < newRuns; ++r) {
        const int32_t part = parts.Root(r);
        if (part == mapPart || runs[r].twin >= 0)
            continue;
        int32_t& first = leftmost[part];
        if (first < 0 || IsForward(runs[r].Leftmost(), runs[first].Leftmost()))
            first = r;
    }
    for (const int32_t r : leftmost)
        if (r >= 0)
            Connect(tree, runs[r]);
}

// Ties the leftmost point of a run to what lies below it.
void Overlay::Connect(const BoxTree& tree, const Run& run)
{
    const int32_t vertex = run.GoesForward() ? run.v0 : run.v1;
    lines.Reserve(lines.Count() + 1);
    iplpnt line[3];
    lines.Append(ipmcrviplcre(ipmiptcaiplcre(line, &run.Leftmost()), 2, 0, 0, -IPLPNTMAXCD, IPLPNTMAXCD));
    ipmcrv* const c = lines[lines.Count() - 1];

    iplpvl end;
    iplpvlset(&end, 0, 1);
    spans.Append({FindBelow(tree, line), end});
    const int32_t below = vertices.Add();
    for (const Hit& hit : hits)
        vertices.Join(below, NameVertex(hit.run, hit.q));
    runs.Append({c, ipmcrviplp(c), 0, 1, below, vertex, ipminccaarctyp, -1, spans.Count() - 1});
}

// Where the lower segment of a connecting line, seen from its point, meets the first curves: the answer is
// the position on the line, `hits` holds those on the curves.
iplpvl Overlay::FindBelow(const BoxTree& tree, const iplpnt* line)
{
    iplpvl nearest;
    iplpvlset(&nearest, 0, 0);
    hits.Resize(0);
    tree.ForEachBelow(line[1], [&](int32_t r) {
        const Run& run = runs[r];
        const iplpnt* const p = SegmentEndOver(run, line[1].x);
        iplintpvl at[2];
        const int32_t segment = run.i + static_cast<int32_t>(p - 1 - run.p);
        if (!iplintseg(&line[0], &line[1], 0, p - 1, p, segment, at) || at[0].a.num == at[0].a.den ||
            !Holds(run, at[0].b))
            return -IPLPNTMAXCD;
        const int32_t order = iplpvlcmp(&at[0].a, &nearest);
        if (order < 0)
            return -IPLPNTMAXCD;
        if (order > 0)
            hits.Resize(0);
        nearest = at[0].a;
        hits.Append({r, at[0].b});
        iplpnt hit;
        return iplpvlpnt(&nearest, &line[0], &line[1], &hit)->y - 1; // it may have been rounded up
    });
    return nearest;
}
