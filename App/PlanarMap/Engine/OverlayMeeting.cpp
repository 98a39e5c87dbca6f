#include "App/PlanarMap/Engine/Overlay.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <algorithm>
#include <bit>
#include <iterator>

// Where the runs of an overlay meet.

namespace {

// Thousands of curves through one spot cross millions of times, which would take all memory. Nobody sees them.
constexpr int32_t kMostCuts = 4'000'000;

// The same for both directions, and different for lines that have only their middle in common.
uint32_t HashOfEnds(const Overlay::Run& run)
{
    const auto hash = [](const iplpnt& p) {
        constexpr uint64_t kFactor = 0x9E3779B97F4A7C15;
        const uint64_t bits = (uint64_t(uint32_t(p.x)) << 32 | uint32_t(p.y)) * kFactor;
        return (bits ^ bits >> 32) * kFactor;
    };
    return static_cast<uint32_t>((hash(run.Start()) + hash(run.End())) >> 32);
}

bool HaveSamePoints(const Overlay::Run& a, const Overlay::Run& b)
{
    const auto equal = [](const iplpnt& p, const iplpnt& q) { return iplpnteq(&p, &q); };
    if (a.n != b.n)
        return false;
    if (equal(a.p[0], b.p[0]))
        return std::equal(a.p, a.p + a.n + 1, b.p, equal);
    return std::equal(a.p, a.p + a.n + 1, std::make_reverse_iterator(b.p + b.n + 1), equal);
}

} // namespace

// Faces that border on each other bring the same line twice, and a drawing may repeat a shape often. To
// compare each with each would take the square of their number.
void Overlay::FindTwins()
{
    const uint32_t size = std::bit_ceil(2 * uint32_t(newRuns));
    EngineArray<int32_t> known; // by their ends; a place that is taken passes on to the next
    known.Fill(size, -1);
    for (int32_t r = 0; r < newRuns; ++r) {
        uint32_t at = HashOfEnds(runs[r]) % size;
        while (known[at] >= 0 && !HaveSamePoints(runs[known[at]], runs[r]))
            at = (at + 1) % size;
        if (known[at] < 0)
            known[at] = r;
        else
            runs[r].twin = known[at];
    }
}

void Overlay::BuildTree(BoxTree& tree)
{
    tree.Reserve(runs.Count());
    for (int32_t r = 0; r < runs.Count(); ++r) {
        parts.Add();
        if (runs[r].twin >= 0)
            continue;
        if (runs[r].n == 1)
            tree.AddLine(runs[r].Start(), runs[r].End(), r);
        else
            tree.Add(runs[r].Box(), r);
    }
    for (int32_t r = newRuns + 1; r < runs.Count(); ++r)
        parts.Join(newRuns, r); // the map is connected
    tree.Build(newRuns);
}

void Overlay::Meet(int32_t a, int32_t b)
{
    const Run &runA = runs[a], &runB = runs[b];
    if (runA.IsSegment() && runB.IsSegment()) {
        const bool areParallel = iplpntcrs(&runA.p[0], &runA.p[1], &runB.p[0], &runB.p[1]) == 0;
        if (areParallel && iplpntcrs(&runA.p[0], &runA.p[1], &runA.p[0], &runB.p[0]) != 0)
            return;
        if (!areParallel && MeetWhereKnown(runA, runB))
            return parts.Join(a, b);
    }
    common.n = 0;
    iplint(runA.p, runA.n, runA.i, runB.p, runB.n, runB.i, &common);
    for (int32_t k = 0; k < common.n; ++k) {
        const iplintpvl& at = common.v[k];
        if (!Holds(runA, at.a) || !Holds(runB, at.b))
            continue;
        vertices.Join(NameVertex(a, at.a), NameVertex(b, at.b));
        parts.Join(a, b);
    }
}

// Segments in different directions have one common point at most. True when that is an end of both or was
// found on both of them just before, as where many lines meet in one point.
bool Overlay::MeetWhereKnown(const Run& a, const Run& b)
{
    for (int32_t endA = 0; endA < 2; ++endA)
        for (int32_t endB = 0; endB < 2; ++endB)
            if (iplpnteq(&a.p[endA], &b.p[endB])) {
                vertices.Join(endA ? a.v1 : a.v0, endB ? b.v1 : b.v0);
                return true;
            }
    return a.last >= 0 && b.last >= 0 && vertices.Root(found[a.last].vertex) == vertices.Root(found[b.last].vertex);
}

// An edge of the map may use only a piece of its segments.
bool Overlay::Holds(const Run& run, const iplpvl& q) const
{
    return run.limits < 0 || (iplpvlcmp(&spans[run.limits].from, &q) <= 0 && iplpvlcmp(&q, &spans[run.limits].to) <= 0);
}

int32_t Overlay::NameVertex(int32_t r, const iplpvl& q)
{
    Run& run = runs[r];
    if (run.limits >= 0) {
        if (iplpvlcmp(&spans[run.limits].from, &q) == 0)
            return run.v0;
        if (iplpvlcmp(&spans[run.limits].to, &q) == 0)
            return run.v1;
    } else {
        if (q.i == run.i && q.num == 0)
            return run.v0;
        if (q.i == run.i + run.n - 1 && q.num == q.den)
            return run.v1;
    }
    if (run.last >= 0 && iplpvlcmp(&found[run.last].q, &q) == 0)
        return found[run.last].vertex;
    if (found.Count() == kMostCuts)
        raise1(kEngineExhausted, ENGINE_MESSAGE("ipmtrcins", "found.Count() < kMostCuts"));
    const int32_t vertex = vertices.Add();
    run.last = found.Count();
    found.Append({q, vertex, r});
    return vertex;
}
