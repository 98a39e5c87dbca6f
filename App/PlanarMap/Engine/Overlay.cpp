/*
 * Gathers curves and nearby map edges as runs in one list, then turns the meetings found between
 * them into cuts sorted along each run. AddCurve comes first, then AddMap, which fixes where the
 * new runs end, then Resolve; PositionAt and VertexAt need the sorted cuts that Resolve leaves
 * behind. Vertices are names that get joined once they prove to be one point, so a name means
 * something only through its root. A run that repeats an earlier one gets no cuts of its own:
 * questions about it are translated to that earlier run.
 */
#include "App/PlanarMap/Engine/Overlay.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Traversal.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"

#include <algorithm>

namespace {

// A monotone run of a curve, held from its first segment `i` on.
class HeldRun {
public:
    HeldRun(ipmcrv* c, int32_t i) : curve(c) { ipmcrvacq(c, ipmmoniplset(&run, nullptr, i, IPLMAX + 1)); }
    HeldRun(ipmcrv* c, const ipmarc* a0, const ipmarc* a1) : curve(c) { ipmarcacq(a0, a1, &run); }
    // A copy would give the same run back twice and upset the curve's count of runs handed out.
    HeldRun(const HeldRun&) = delete;
    HeldRun& operator=(const HeldRun&) = delete;
    ~HeldRun() { ipmcrvrel(curve, &run); }

    bool IsEmpty() const { return run.j == 0; }

    ipmmonipl run;

private:
    ipmcrv* curve;
};

} // namespace

Overlay::~Overlay()
{
    for (ipmcrv* line : lines)
        if (ipmcrvarcs(line) == 0)
            ipmcrvdes(line);
}

void Overlay::Reserve(int32_t curves)
{
    const int32_t lines = curves / 2; // a guess that spares copying what is large
    runs.Reserve(curves + lines);
    vertices.Reserve(2 * (curves + lines));
    parts.Reserve(curves + lines);
}

void Overlay::AddCurve(ipmcrv* c)
{
    for (int32_t i = 0;;) {
        const HeldRun held(c, i);
        if (held.IsEmpty())
            return;
        const ipmmonipl& run = held.run;
        const int32_t copied = CopyPoints(c, run);
        // A monotone run can still change between forward and backward where x stops moving:
        // (0,5), (2,3), (2,0) goes right, then straight down, which counts as backward, so it
        // becomes two runs.
        for (int32_t end; i < run.j; i = end) {
            const iplpnt* p = run.p + (i - run.i);
            const bool forward = IsForward(p[0], p[1]);
            for (end = i + 1; end < run.j && IsForward(p[end - i], p[end - i + 1]) == forward;)
                ++end;
            AddRun(c, p, i, end - i, copied < 0 ? copied : copied + i - run.i);
        }
    }
}

// The points of a polyline stay where they are, -1 says so; a cubic's are copied.
int32_t Overlay::CopyPoints(const ipmcrv* c, const ipmmonipl& run)
{
    if (!c->typ)
        return -1;
    // The answer is an index, since the array may move as it grows.
    points.Append(run.p, run.j - run.i + 1);
    return points.Count() - (run.j - run.i + 1);
}

void Overlay::AddRun(ipmcrv* c, const iplpnt* p, int32_t i, int32_t n, int32_t copied)
{
    // Only the points are compared, so a curve that starts where the previous one ended shares its
    // vertex too.
    const bool continues = runs.Count() > 0 && iplpnteq(&p[0], &lastEnd);
    const int32_t v0 = continues ? runs[runs.Count() - 1].v1 : vertices.Add();
    runs.Append({c, p, i, n, v0, vertices.Add(), ipmnmlarctyp, copied});
    lastEnd = p[n];
}

void Overlay::AddMap(ipm* m)
{
    newRuns = runs.Count();
    struct Search {
        Overlay* overlay;
        iplbox area;
    } search = {this, {{IPLPNTMAXCD, -IPLPNTMAXCD}, {-IPLPNTMAXCD, -IPLPNTMAXCD}}};
    // Everything down to the frame's lower edge, and as far to the right as a connecting line goes.
    FindCopiedPoints();
    // Box reads the ends through `p`, which for cubics is valid only once the copies have been
    // found. Boxes with x 0..4, y 1..3 and x -2..1, y 5..9 give an area with x -2..5 and a top of
    // 9.
    for (const Run& run : runs) {
        const iplbox box = run.Box();
        search.area.p0.x = std::min(search.area.p0.x, box.p0.x);
        search.area.p1.x = std::max(search.area.p1.x, box.p1.x + 1);
        search.area.p1.y = std::max(search.area.p1.y, box.p1.y);
    }
    ipmtvsedg(
        m,
        [](ipm*, ipmedg* e, void* data) {
            const auto& wanted = *static_cast<Search*>(data);
            iplbox box;
            if (iplboxovl(ipmedgbox(e, &box), &wanted.area))
                wanted.overlay->AddMapEdge(e);
        },
        &search);
    mapRuns = runs.Count() - newRuns;
    JoinMapVertices();
}

void Overlay::AddMapEdge(ipmedg* e)
{
    ipmedg* const twin = ipmedgfv(e);
    const int32_t origin = vertices.Add(), end = vertices.Add();
    mapVertices.Append({e, origin});
    mapVertices.Append({twin, end});
    const ipmarc *a0 = e->a, *a1 = twin->a;
    // Both halves list their arcs in the same order of curves, so the two lists advance in step.
    for (; a0 && a1; a0 = a0->a, a1 = a1->a) {
        ENGINE_CHECK_TEXT("ipmtrc::ipmtrcsrh", "IPMARCCRV(sfa0) == IPMARCCRV(sfa1)", a0->c == a1->c);
        const HeldRun held(a0->c, a0, a1);
        const ipmmonipl& run = held.run;
        // A run follows its curve's increasing parameter. Where the arc of `e` goes against it,
        // the span starts at the twin's arc and the two vertices swap as well.
        spans.Append({PositionOf(a0->d ? a0 : a1), PositionOf(a0->d ? a1 : a0)});
        runs.Append({a0->c, run.p, run.i, run.j - run.i, a0->d ? origin : end, a0->d ? end : origin, a0->typ,
                     CopyPoints(a0->c, run), spans.Count() - 1});
        if (!a0->a)
            mapEdges.Append({runs.Count() - 1, a0->d ? e : twin, a0->d ? twin : e});
    }
}

// Where curves touch the map, all edges of the vertex are here.
void Overlay::JoinMapVertices()
{
    const auto byEdge = [](const MapVertex& a, const MapVertex& b) { return a.e < b.e; };
    std::sort(mapVertices.begin(), mapVertices.end(), byEdge);
    for (const MapVertex& at : mapVertices) {
        const MapVertex* next = std::lower_bound(mapVertices.begin(), mapVertices.end(), MapVertex{at.e->v, 0}, byEdge);
        // A neighbour outside the searched area has no entry and is passed over.
        if (next != mapVertices.end() && next->e == at.e->v)
            vertices.Join(at.vertex, next->vertex);
    }
}

// They move when more are copied.
void Overlay::FindCopiedPoints()
{
    for (Run& run : runs)
        if (run.copied >= 0)
            run.p = &points[run.copied];
}

void Overlay::Resolve(const ipm* m)
{
    FindCopiedPoints();
    // Twins must be known before the tree is built, which leaves them out. ConnectParts needs the
    // parts that Meet has joined, and it adds runs and cuts itself, so sorting comes last.
    FindTwins();
    {
        BoxTree tree;
        BuildTree(tree);
        tree.ForEachPair([&](int32_t a, int32_t b) {
            ipmcbkcal(m);
            Meet(a, b);
        });
        ConnectParts(tree);
    }
    SortCuts();
}

bool Overlay::IsMirrored(const Run& twin) const
{
    return !iplpnteq(&twin.p[0], &runs[twin.twin].p[0]);
}

void Overlay::SortCuts()
{
    // First by run, counting; then each run's by position.
    const int32_t count = runs.Count();
    EngineArray<int32_t> next;
    next.Fill(count + 1, 0);
    for (const Cut& cut : found)
        ++next[cut.run + 1];
    // Cuts of runs 0, 2, 0 among three runs give the counts 0, 2, 0, 1 and then the starts 0, 2,
    // 2, 3: run 1 has none.
    for (int32_t run = 0; run < count; ++run)
        next[run + 1] += next[run];
    cuts.Resize(found.Count());
    firstCut.Resize(count + 1);
    std::copy(next.begin(), next.end(), firstCut.begin());
    for (const Cut& cut : found)
        cuts[next[cut.run]++] = cut;
    found.Release();

    int32_t kept = 0;
    for (int32_t run = 0; run < count; ++run) {
        Cut *const from = cuts.begin() + firstCut[run], *const to = cuts.begin() + firstCut[run + 1];
        std::sort(from, to, [](const Cut& a, const Cut& b) { return iplpvlcmp(&a.q, &b.q) < 0; });
        // Safe to overwrite only now that `from` and `to` are read; the next run still finds its
        // old start in the following entry.
        firstCut[run] = kept;
        for (const Cut* cut = from; cut != to; ++cut) {
            // NameVertex remembers just the last cut of a run, so one position may have several
            // names. The first cut stays and the names are joined.
            if (cut != from && iplpvlcmp(&cuts[kept - 1].q, &cut->q) == 0)
                vertices.Join(cuts[kept - 1].vertex, cut->vertex);
            else
                cuts[kept++] = *cut;
        }
    }
    firstCut[count] = kept;
    cuts.Resize(kept);
}

// A vertex inside a run as a position on its twin.
iplpvl Overlay::PositionOnTwin(const Run& run, int32_t k) const
{
    const Run& twin = runs[run.twin];
    if (!IsMirrored(run)) {
        iplpvl q = cuts[firstCut[run.twin] + k - 1].q;
        q.i += run.i - twin.i;
        return q;
    }
    // Counted from the other end: with three segments, twin.i = 0 and run.i = 10, a cut at 1/4 of
    // segment 0 becomes 3/4 of segment 12.
    iplpvl q = cuts[firstCut[run.twin + 1] - k].q;
    q.i = run.i + run.n - 1 - (q.i - twin.i);
    q.num = q.den - q.num;
    return q;
}

iplpvl Overlay::PositionAt(int32_t r, int32_t k) const
{
    const Run& run = runs[r];
    if (k > 0 && k <= CutCount(r)) {
        if (run.twin >= 0)
            return PositionOnTwin(run, k);
        return cuts[firstCut[r] + k - 1].q;
    }
    if (run.limits >= 0)
        return k == 0 ? spans[run.limits].from : spans[run.limits].to;
    iplpvl q;
    return *(k == 0 ? iplpvlset(&q, run.i, 0) : iplpvlset(&q, run.i + run.n - 1, 1));
}

int32_t Overlay::VertexAt(int32_t r, int32_t k)
{
    // The ends count as places here: with two cuts, a mirrored run maps 0 to 3 and 1 to 2. The
    // recursion stops after one step, because a twin is a run that has none itself.
    if (runs[r].twin >= 0)
        return VertexAt(runs[r].twin, IsMirrored(runs[r]) ? CutCount(r) + 1 - k : k);
    const bool inside = k > 0 && k <= CutCount(r);
    return vertices.Root(inside ? cuts[firstCut[r] + k - 1].vertex : k == 0 ? runs[r].v0 : runs[r].v1);
}
