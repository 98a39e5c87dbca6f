#include "App/PlanarMap/Engine/Tracing.h"

#include "App/PlanarMap/Engine/HalfEdge.h"
#include "App/PlanarMap/Engine/Map.h"
#include "App/PlanarMap/Engine/Overlay.h"
#include "App/PlanarMap/Engine/Surgery.h"
#include "App/PlanarMap/Exact/Arc.h"
#include "App/PlanarMap/Exact/Curve.h"
#include "App/PlanarMap/Exact/Direction.h"
#include "App/PlanarMap/Support/SpatialBins.h"

#include <algorithm>

namespace {

// Turns an overlay into edges of the map. The vertices cut every run into pieces; pieces that leave a
// vertex in the same direction run along one edge, for where curves part they have a vertex.
//
// Everything is worked out and allocated before the map changes, and the changes cannot fail.
class Insertion {
public:
    Insertion(ipm* m, Overlay& o) : map(m), overlay(o) {}
    Insertion(const Insertion&) = delete;
    Insertion& operator=(const Insertion&) = delete;
    ~Insertion();

    void Run();

private:
    // One end of a piece, with the direction in which the piece leaves it. The number is twice that of the
    // piece, plus 1 for the end towards the curve's end.
    struct End {
        iplpnt direction;
        int32_t id;
    };
    struct LaidArc {
        ipmarc* a;
        ipmedg* e;
    };

    bool IsNew(int32_t piece) const { return piece < firstPiece[overlay.NewRuns()]; }
    int32_t PieceCount() const { return firstPiece[overlay.RunCount()]; }
    template<class Visit>
    void ForEachPiece(Visit&& visit) const;

    iplpvl Leave(int32_t run, int32_t k, int32_t side) const;
    static iplpnt Direction(const Overlay::Run& run, const iplpvl& q, int32_t side);
    void GatherEnds();
    void MatchPieces();

    void CreateEdges();
    void CreateArcs(int32_t run);
    bool HasArc(int32_t run, int32_t k) const;

    void LinkCuts(const Overlay::MapEdge& edge);
    void LinkVertex(const End* first, const End* end);
    void LinkCurves();

    // The end of the edge's leading piece that lies where this end lies.
    int32_t Leading(int32_t end) const { return leads[end / 2] ^ (end & 1); }
    ipmedg* HalfAt(int32_t end) const { return halves[Leading(end)]; }

    ipm* map;
    Overlay& overlay;
    bool linked = false;

    EngineArray<int32_t> firstPiece; // of each run
    EngineArray<End> ends;           // by vertex, counter-clockwise
    EngineArray<int32_t> firstEnd;   // of each vertex
    EngineArray<int32_t> leads;      // for each piece, the end of its leading piece at which it starts
    EngineArray<ipmedg*> halves;     // that start at the ends of leading pieces
    EngineArray<ipmedg*> made;       // of each new pair the first
    EngineArray<LaidArc> laid;       // on half-edges that were there before
};

Insertion::~Insertion()
{
    if (linked)
        return;
    for (const LaidArc& arc : laid)
        ipmarcdes(arc.a, arc.e);
    for (ipmedg* e : made)
        ipmcpxedgdes(e, false);
}

void Insertion::Run()
{
    firstPiece.Resize(overlay.RunCount() + 1);
    firstPiece[0] = 0;
    for (int32_t run = 0; run < overlay.RunCount(); ++run)
        firstPiece[run + 1] = firstPiece[run] + overlay.CutCount(run) + 1;
    GatherEnds();
    MatchPieces();
    CreateEdges();

    linked = true;
    for (const Overlay::MapEdge& edge : overlay.MapEdges())
        LinkCuts(edge);
    for (int32_t vertex = 0; vertex < overlay.VertexNames(); ++vertex)
        LinkVertex(ends.begin() + firstEnd[vertex], ends.begin() + firstEnd[vertex + 1]);
    LinkCurves();
}

// Calls visit(run, k, piece), the piece being the one from position k of the run to the next.
template<class Visit>
void Insertion::ForEachPiece(Visit&& visit) const
{
    for (int32_t run = 0; run < overlay.RunCount(); ++run)
        for (int32_t piece = firstPiece[run]; piece < firstPiece[run + 1]; ++piece)
            visit(run, piece - firstPiece[run], piece);
}

// The position of a piece's end, told by the segment along which the piece leaves it.
iplpvl Insertion::Leave(int32_t run, int32_t k, int32_t side) const
{
    iplpvl q = overlay.PositionAt(run, k + side);
    if (side == 0 && q.num == q.den)
        iplpvlset(&q, q.i + 1, 0);
    else if (side == 1 && q.num == 0)
        iplpvlset(&q, q.i - 1, 1);
    return q;
}

iplpnt Insertion::Direction(const Overlay::Run& run, const iplpvl& q, int32_t side)
{
    const iplpnt* from = run.p + (q.i - run.i) + side;
    const iplpnt* to = run.p + (q.i - run.i) + 1 - side;
    return {to->x - from->x, to->y - from->y};
}

void Insertion::GatherEnds()
{
    EngineArray<int32_t> vertexOf;
    vertexOf.Resize(2 * PieceCount());
    firstEnd.Fill(overlay.VertexNames() + 1, 0);
    ForEachPiece([&](int32_t run, int32_t k, int32_t piece) {
        for (int32_t side = 0; side < 2; ++side)
            ++firstEnd[vertexOf[2 * piece + side] = overlay.VertexAt(run, k + side)];
    });
    // Sums give where each vertex ends; filling from the back moves that to where it starts.
    for (int32_t vertex = 0; vertex < overlay.VertexNames(); ++vertex)
        firstEnd[vertex + 1] += firstEnd[vertex];
    ends.Resize(2 * PieceCount());
    ForEachPiece([&](int32_t run, int32_t k, int32_t piece) {
        for (int32_t side = 0; side < 2; ++side) {
            const iplpnt direction = Direction(overlay.RunAt(run), Leave(run, k, side), side);
            ends[--firstEnd[vertexOf[2 * piece + side]]] = {direction, 2 * piece + side};
        }
    });
}

// Of the pieces along one edge the last one leads. It is the same at both ends, and where the edge is one
// of the map's it is the one that stands for it.
void Insertion::MatchPieces()
{
    const auto isBefore = [](const End& a, const End& b) {
        if (IsDirectionBefore(a.direction, b.direction))
            return true;
        return !IsDirectionBefore(b.direction, a.direction) && a.id > b.id;
    };
    leads.Resize(PieceCount());
    for (int32_t vertex = 0; vertex < overlay.VertexNames(); ++vertex) {
        End* const first = ends.begin() + firstEnd[vertex];
        End* const last = ends.begin() + firstEnd[vertex + 1];
        std::sort(first, last, isBefore);
        const End* leading = first;
        for (const End* end = first; end != last; ++end) {
            if (IsDirectionBefore(leading->direction, end->direction))
                leading = end;
            leads[end->id / 2] = leading->id ^ (end->id & 1);
        }
    }
}

void Insertion::CreateEdges()
{
    halves.Fill(2 * PieceCount(), nullptr);
    made.Reserve(PieceCount());
    const auto create = [this] {
        ipmcbkcal(map);
        made.Append(ipmedgcre(map->ts));
        return made[made.Count() - 1];
    };
    // A cut makes two half-edges, one for each side of the edge. Those that start at its ends stay.
    for (const Overlay::MapEdge& edge : overlay.MapEdges()) {
        const int32_t first = firstPiece[edge.run], last = firstPiece[edge.run + 1] - 1;
        halves[2 * first] = edge.along;
        for (int32_t piece = first; piece < last; ++piece) {
            halves[2 * piece + 1] = create();
            halves[2 * piece + 2] = halves[2 * piece + 1]->f;
        }
        halves[2 * last + 1] = edge.against;
    }
    for (int32_t piece = 0; piece < PieceCount(); ++piece) {
        if (leads[piece] != 2 * piece || halves[2 * piece])
            continue;
        halves[2 * piece] = create();
        halves[2 * piece + 1] = halves[2 * piece]->f;
    }
    // Younger curves come later in the lists of arcs, so going backwards every arc is the first of its list.
    for (int32_t run = overlay.RunCount(); run-- > 0;) {
        ipmcbkcal(map);
        CreateArcs(run);
    }
}

void Insertion::CreateArcs(int32_t r)
{
    const Overlay::Run& run = overlay.RunAt(r);
    for (int32_t piece = firstPiece[r + 1]; piece-- > firstPiece[r];) {
        for (int32_t side = 0; side < 2; ++side) {
            const int32_t k = piece - firstPiece[r];
            if (HasArc(r, k + side))
                continue;
            const int32_t end = 2 * piece + side;
            const bool isLaid = IsNew(piece) && !IsNew(leads[piece] / 2);
            if (isLaid)
                laid.Reserve(laid.Count() + 1);
            const iplpvl q = Leave(r, k, side);
            ipmarc* const a = ipmarccre(HalfAt(end), run.c, run.type, 0, 1 - side, &q);
            a->slp = Direction(run, q, side);
            if (isLaid)
                laid.Append({a, HalfAt(end)});
        }
    }
}

// The half-edges at the ends of an edge of the map have their arcs.
bool Insertion::HasArc(int32_t run, int32_t k) const
{
    return overlay.IsOfMap(run) && (k == 0 || k == overlay.CutCount(run) + 1);
}

void Insertion::LinkCuts(const Overlay::MapEdge& edge)
{
    ipmedg *const after = edge.along->f, *const before = edge.against->f;
    const int32_t first = firstPiece[edge.run], last = firstPiece[edge.run + 1] - 1;
    if (first == last)
        return;
    for (int32_t piece = first; piece < last; ++piece) {
        ipmedg *const along = halves[2 * piece + 2], *const against = halves[2 * piece + 1];
        along->v = against;
        against->v = along;
        halves[2 * piece]->f = along;
        halves[2 * piece + 3]->f = against;
    }
    halves[2 * last]->f = after;
    halves[2 * first + 1]->f = before;
}

// Puts the half-edges of a vertex into their order. Where nothing new ends they are, or are not all here.
void Insertion::LinkVertex(const End* first, const End* last)
{
    const int32_t oldFirst = firstPiece[overlay.NewRuns()], oldEnd = firstPiece[overlay.NewRuns() + overlay.MapRuns()];
    if (std::all_of(first, last, [=](const End& end) { return oldFirst <= end.id / 2 && end.id / 2 < oldEnd; }))
        return;
    ipmedg* previous = HalfAt(last[-1].id);
    for (const End* end = first; end != last; ++end) {
        ipmedg* const e = HalfAt(end->id);
        if (e == previous)
            continue;
        previous->v = e;
        HalfAt(end->id ^ 1)->f = previous;
        previous = e;
    }
}

void Insertion::LinkCurves()
{
    for (int32_t r = 0; r < overlay.RunCount(); ++r) {
        const Overlay::Run& run = overlay.RunAt(r);
        if (overlay.IsConnectingLine(r))
            iplbinins(map->bin, HalfAt(2 * firstPiece[r] + 1));
        else if (!overlay.IsOfMap(r) && run.i == 0)
            ipmcrvedgset(run.c, HalfAt(2 * firstPiece[r]));
    }
    // An ordinary curve takes over from what only held the map together.
    for (const LaidArc& arc : laid)
        while (ipmarctypca(arc.e->a)) {
            ipmcrv* const c = arc.e->a->c;
            ipmarcdes(arc.e->a, arc.e);
            if (ipmcrvarcs(c) == 0)
                ipmcrvdes(c);
        }
}

} // namespace

void ipmtrcins(ipm* m, ipmcrv* const* curves, int32_t n)
{
    Overlay overlay;
    overlay.Reserve(n);
    for (int32_t i = 0; i < n; ++i) {
        ipmcbkcal(m);
        overlay.AddCurve(curves[i]);
    }
    if (overlay.RunCount() == 0)
        return;
    overlay.AddMap(m);
    overlay.Resolve(m);
    Insertion(m, overlay).Run();
}
