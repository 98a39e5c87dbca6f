#include "App/PlanarMap/Overlay.h"

#include "App/PlanarMap/Arc.h"
#include "App/PlanarMap/ConnectingLine.h"
#include "App/PlanarMap/Curve.h"
#include "App/PlanarMap/HalfEdge.h"
#include "App/PlanarMap/Traversal.h"

#include <algorithm>
#include <bit>
#include <iterator>

namespace {

// From left to right, or upwards.
bool IsForward(const iplpnt& from, const iplpnt& to)
{
    return from.x < to.x || (from.x == to.x && from.y < to.y);
}

iplpvl Position(const ipmarc* a)
{
    return {0, 0, uint16_t(a->i), a->num, a->den};
}

// A monotone run of a curve, held from its first segment `i` on.
class HeldRun {
public:
    HeldRun(ipmcrv* c, int32_t i) : curve(c) { ipmcrvacq(c, ipmmoniplset(&run, nullptr, i, IPLMAX + 1)); }
    HeldRun(ipmcrv* c, const ipmarc* a0, const ipmarc* a1) : curve(c) { ipmarcacq(a0, a1, &run); }
    HeldRun(const HeldRun&) = delete;
    HeldRun& operator=(const HeldRun&) = delete;
    ~HeldRun() { ipmcrvrel(curve, &run); }

    bool IsEmpty() const { return run.j == 0; }

    ipmmonipl run;

private:
    ipmcrv* curve;
};

// The end of the segment that passes over the unit between x and x + 1. Ends are integers, so there is one.
const iplpnt* SegmentEndOver(const Overlay::Run& run, int32_t x)
{
    const bool forward = run.p[0].x < run.p[run.n].x;
    return std::partition_point(run.p + 1, run.p + run.n,
                                [=](const iplpnt& end) { return forward ? end.x <= x : end.x > x; });
}

iplbox BoxOf(const Overlay::Run& run)
{
    iplbox box;
    return *iplpntbox(&box, &run.p[0], &run.p[run.n]);
}

// The same for both directions, and different for lines that have only their middle in common.
uint32_t HashOfEnds(const Overlay::Run& run)
{
    const auto hash = [](const iplpnt& p) {
        constexpr uint64_t kFactor = 0x9E3779B97F4A7C15;
        const uint64_t bits = (uint64_t(uint32_t(p.x)) << 32 | uint32_t(p.y)) * kFactor;
        return (bits ^ bits >> 32) * kFactor;
    };
    return static_cast<uint32_t>((hash(run.p[0]) + hash(run.p[run.n])) >> 32);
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
    points.Append(run.p, run.j - run.i + 1);
    return points.Count() - (run.j - run.i + 1);
}

void Overlay::AddRun(ipmcrv* c, const iplpnt* p, int32_t i, int32_t n, int32_t copied)
{
    const bool continues = runs.Count() > 0 && iplpnteq(&p[0], &lastEnd);
    const int32_t v0 = continues ? runs[runs.Count() - 1].v1 : vertices.Add();
    runs.Append({c, p, i, n, copied, -1, v0, vertices.Add(), ipmnmlarctyp, -1, -1});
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
    for (const Run& run : runs) {
        const iplbox box = BoxOf(run);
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
    for (; a0 && a1; a0 = a0->a, a1 = a1->a) {
        ENGINE_CHECK_TEXT("ipmtrc::ipmtrcsrh", "IPMARCCRV(sfa0) == IPMARCCRV(sfa1)", a0->c == a1->c);
        const HeldRun held(a0->c, a0, a1);
        const ipmmonipl& run = held.run;
        spans.Append({Position(a0->d ? a0 : a1), Position(a0->d ? a1 : a0)});
        runs.Append({a0->c, run.p, run.i, run.j - run.i, CopyPoints(a0->c, run), spans.Count() - 1,
                     a0->d ? origin : end, a0->d ? end : origin, a0->typ, -1, -1});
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

void Overlay::Resolve()
{
    FindCopiedPoints();
    FindTwins();
    {
        BoxTree tree;
        BuildTree(tree);
        tree.ForEachPair([this](int32_t a, int32_t b) { Meet(a, b); });
        ConnectParts(tree);
    }
    SortCuts();
}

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

bool Overlay::IsMirrored(const Run& twin) const
{
    return !iplpnteq(&twin.p[0], &runs[twin.twin].p[0]);
}

void Overlay::BuildTree(BoxTree& tree)
{
    tree.Reserve(runs.Count());
    for (int32_t r = 0; r < runs.Count(); ++r) {
        parts.Add();
        if (runs[r].twin < 0)
            tree.Add(BoxOf(runs[r]), r);
    }
    for (int32_t r = newRuns + 1; r < runs.Count(); ++r)
        parts.Join(newRuns, r); // the map is connected
    tree.Build(newRuns);
}

// Straight runs in different directions have one common point at most. True when that is an end of both or
// was found on both of them just before, as where many lines meet in one point.
bool Overlay::MeetWhereKnown(const Run& a, const Run& b)
{
    if (a.n != 1 || b.n != 1 || a.limits >= 0 || b.limits >= 0 || iplpntcrs(&a.p[0], &a.p[1], &b.p[0], &b.p[1]) == 0)
        return false;
    for (int32_t endA = 0; endA < 2; ++endA)
        for (int32_t endB = 0; endB < 2; ++endB)
            if (iplpnteq(&a.p[endA], &b.p[endB])) {
                vertices.Join(endA ? a.v1 : a.v0, endB ? b.v1 : b.v0);
                return true;
            }
    return a.last >= 0 && b.last >= 0 && vertices.Root(found[a.last].vertex) == vertices.Root(found[b.last].vertex);
}

void Overlay::Meet(int32_t a, int32_t b)
{
    const Run &runA = runs[a], &runB = runs[b];
    if (MeetWhereKnown(runA, runB))
        return parts.Join(a, b);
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
    const int32_t vertex = vertices.Add();
    run.last = found.Count();
    found.Append({q, vertex, r});
    return vertex;
}

void Overlay::ConnectParts(const BoxTree& tree)
{
    // For each part the run with its leftmost point.
    const auto leftmost = [this](int32_t r) {
        const Run& run = runs[r];
        return IsForward(run.p[0], run.p[run.n]) ? run.p[0] : run.p[run.n];
    };
    EngineArray<int32_t> first;
    first.Fill(newRuns, -1);
    const int32_t mapPart = parts.Root(newRuns);
    for (int32_t run = 0; run < newRuns; ++run) {
        const int32_t part = parts.Root(run);
        if (part != mapPart && runs[run].twin < 0 &&
            (first[part] < 0 || IsForward(leftmost(run), leftmost(first[part]))))
            first[part] = run;
    }
    for (const int32_t r : first) {
        if (r < 0)
            continue;
        const Run& run = runs[r];
        Connect(tree, leftmost(r), IsForward(run.p[0], run.p[run.n]) ? run.v0 : run.v1);
    }
}

void Overlay::Connect(const BoxTree& tree, const iplpnt& point, int32_t vertex)
{
    lines.Reserve(lines.Count() + 1);
    iplpnt line[3];
    lines.Append(ipmcrviplcre(ipmiptcaiplcre(line, &point), 2, 0, 0, -IPLPNTMAXCD, IPLPNTMAXCD));
    ipmcrv* const c = lines[lines.Count() - 1];

    iplpvl end;
    iplpvlset(&end, 0, 1);
    spans.Append({FindBelow(tree, line), end});
    const int32_t below = vertices.Add();
    for (const Hit& hit : hits)
        vertices.Join(below, NameVertex(hit.run, hit.q));
    runs.Append({c, ipmcrviplp(c), 0, 1, -1, spans.Count() - 1, below, vertex, ipminccaarctyp, -1, -1});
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
        return std::min(p[-1].y, p[0].y);
    });
    return nearest;
}

void Overlay::SortCuts()
{
    // First by run, counting; then each run's by position.
    const int32_t count = runs.Count();
    EngineArray<int32_t> next;
    next.Fill(count + 1, 0);
    for (const Cut& cut : found)
        ++next[cut.run + 1];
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
        firstCut[run] = kept;
        for (const Cut* cut = from; cut != to; ++cut) {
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
    if (runs[r].twin >= 0)
        return VertexAt(runs[r].twin, IsMirrored(runs[r]) ? CutCount(r) + 1 - k : k);
    const bool inside = k > 0 && k <= CutCount(r);
    return vertices.Root(inside ? cuts[firstCut[r] + k - 1].vertex : k == 0 ? runs[r].v0 : runs[r].v1);
}
