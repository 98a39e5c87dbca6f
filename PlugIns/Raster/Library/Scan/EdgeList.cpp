/*
 * Makes polygon sides and wireframe lines into edges, and keeps those that cross the current row
 * sorted by x. The scan goes from high rows to low ones: a new edge waits in the y-sort for its
 * first row, Enter then puts its tracker into `entered`, NiTrackersMerge moves it into `active`,
 * and NiTrackersAdvance steps or removes it in later rows. Advance must run before the edges of
 * its row enter, since it fills `ended`, which JoinSurfaceAbove searches. An edge holds a count
 * and a ray use of its polygon until Free.
 */
#include "PlugIns/Raster/Library/Scan/EdgeList.h"

#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

#include <bit>

namespace {

constexpr double kStepOfALine = -std::numeric_limits<double>::infinity();

// What a procedure for all surfaces does to them is not known.
float LetsThrough(const NiPrimitive& polygon, const NiRenderer& renderer)
{
    const NiProcInstance& surface = *polygon.surface;
    if (polygon.Has(PRIM_OVERLAY))
        return 1;
    if (!(surface.needs & PROC_TRANSPARENT))
        return 0;
    // A least opacity of 0.25 gives 0.75, while 1.5 is cut to 1 and gives 0. The negated
    // comparison also sends a value that is no number to 1.
    return renderer.globalProc || !(surface.leastOpacity > 0) ? 1 : 1 - std::min(surface.leastOpacity, 1.0f);
}

NiEdge EdgeOf(const NiRenderer& renderer, NiPrimitive& polygon, const NiEdgeEnds& ends, uint16_t flags)
{
    if (ends.rising)
        flags |= EDGE_RISING;
    if (polygon.WorldAs<NiWorldPolygon>()->IsBackFacing())
        flags |= EDGE_BACK_FACING;
    if (polygon.Has(PRIM_OVERLAY))
        flags |= EDGE_OVERLAY;
    if (polygon.surface->needs & PROC_TRANSPARENT)
        flags |= EDGE_SEE_THROUGH;
    ++polygon.rayUseCount;
    const auto point = [](const NiFixed* values) { return NiFixedPoint{values[0], values[1], values[2]}; };
    // Rounds up to the last row that is not below the lower end: 2.5 gives row 3, exactly 2 gives
    // row 2. The sum has 64 bits because a large y would overflow.
    const int lastRow = int((int64_t(ends.bottom[1]) + kNiFixedOne - 1) >> 16);
    return {NiRetain(&polygon), flags, lastRow, LetsThrough(polygon, renderer), point(ends.top), point(ends.bottom)};
}

NiEdgeTracker TrackerOf(NiEdge& edge, int32_t entry)
{
    if (edge.Has(EDGE_IS_LINE)) {
        const auto& line = static_cast<LEN&>(edge);
        return {&edge, double(line.LeftX(line.firstRow)), kStepOfALine, line.lastRow, entry};
    }
    const auto& side = static_cast<PEN&>(edge);
    return {&edge, side.X(side.firstRow), side.Step(&NiFixedPoint::x), side.lastRow, entry};
}

bool Meet(NiFixed a, NiFixed b)
{
    return std::abs(int64_t(a) - b) <= kNiSamePlace;
}

} // namespace

NiBlockPool* NiEdgeList::NiPENPoolSelect(int vertexSize)
{
    NiRef<NiBlockPool>& pool = polygonPools[vertexSize];
    if (!pool)
        pool = NiBlockPoolNew(PEN::BlockSize(vertexSize), kChunk, kChunk);
    return pool;
}

NiStatus NiEdgeList::NiMakePEN(NiPrimitive& polygon, const NiFixed* from, const NiFixed* to)
{
    // An edge whose first row has already been scanned begins at the current row: with its top at
    // 10.5 and the scan at row 7, it starts in row 7. If it ends above that row, or the row is
    // negative, there is nothing to make, which is no error.
    const int row = std::min(NiFirstRowBelow(std::max(from[1], to[1])), skeleton.ySort.CurrentRow());
    if (row < 0 || std::min(from[1], to[1]) > row * kNiFixedOne)
        return NI_OK;

    const NiVertexFormat format = polygon.WorldAs<NiWorldPolygon>()->format;
    NiBlockPool* const pool = NiPENPoolSelect(format.size);
    void* block = pool ? pool->NiBlockGet() : nullptr;
    if (!block)
        return NO_PASSIVE_EDGES;
    const NiEdgeEnds ends(from, to, format.size);
    PEN* edge = new (block) PEN{EdgeOf(skeleton.renderer, polygon, ends, 0), polygon.id, format, row};
    ends.NiInterpAtRow(row, edge->Values(), edge->Deltas());
    return Wait(*edge, row);
}

NiStatus NiEdgeList::NiMakeLEN(NiPrimitive& polygon, const NiFixed* from, const NiFixed* to)
{
    const NiEdgeEnds ends(from, to, kNiPositionSize);
    const int row = std::min(std::max(0, NiFirstRowBelow(ends.top[1])), skeleton.ySort.CurrentRow());
    if (row < 0 || ends.top[1] < 0 || NiFirstRowBelow(ends.bottom[1]) > row)
        return NI_OK;
    LEN* line = linePool.New();
    if (!line)
        return NO_PASSIVE_EDGES;
    static_cast<NiEdge&>(*line) = EdgeOf(skeleton.renderer, polygon, ends, EDGE_IS_LINE);
    line->Start(ends, row);
    return Wait(*line, row);
}

NiStatus NiEdgeList::Wait(NiEdge& edge, int row)
{
    const auto free = [](NiSkeleton& owner, void* data) { owner.edges.Free(*static_cast<NiEdge*>(data)); };
    return skeleton.ySort.NiYSortAdd({Enter, free, &edge, &edge}, row);
}

NiStatus NiEdgeList::Enter(NiSkeleton& skeleton, void* data)
{
    NiEdgeList& list = skeleton.edges;
    NiEdge& edge = *static_cast<NiEdge*>(data);
    // Also numbers the newcomer: with 5 active edges the first to enter gets 6 and the second 7,
    // the order that NiTrackersMerge falls back on when x is equal.
    const size_t count = list.active.size() + list.entered.size() + 1;
    // The room for the merge is taken now, when it is one edge that is lost for want of it.
    if (!list.active.Reserve(std::bit_ceil(count)) || !list.entered.Append(TrackerOf(edge, int32_t(count)))) {
        list.Free(edge);
        return NiReport(skeleton.renderer, NO_EDGE_TRACKERS);
    }
    if (!list.ended.empty() && !edge.Has(EDGE_IS_LINE) && edge.Has(EDGE_RISING))
        list.JoinSurfaceAbove(static_cast<PEN&>(edge));
    return NI_OK;
}

void NiEdgeList::Pass(NiEdge& edge)
{
    if (!keepsPassed)
        return Free(edge);
    (lastPassed ? lastPassed->nextPassed : firstPassed) = &edge;
    lastPassed = &edge;
}

void NiEdgeList::DropPassedAbove(int row)
{
    // Edges are appended as the scan goes down, so the first one that reaches the row ends the
    // search. The exchange unlinks an edge before Free takes its memory.
    while (firstPassed && firstPassed->lastRow > row)
        Free(*std::exchange(firstPassed, firstPassed->nextPassed));
    // Otherwise Pass would append to an edge that has been freed.
    if (!firstPassed)
        lastPassed = nullptr;
}

void NiEdgeList::Free(NiEdge& edge)
{
    NiPrimitive* primitive = edge.primitive;
    if (edge.Has(EDGE_IS_LINE))
        linePool.Delete(static_cast<LEN*>(&edge));
    else
        polygonPools[static_cast<PEN&>(edge).format.size]->Put(&edge);
    if (--primitive->rayUseCount == 0 && (skeleton.renderer.options & OPTION_RAY_TRACING))
        NiPrimDeactivate(*primitive); // until a ray comes
    NiRelease(primitive);
}

// False for an edge that has ended above the row.
bool NiEdgeList::Bump(NiEdgeTracker& tracker, int row)
{
    const bool isLine = tracker.step == kStepOfALine;
    if (row < tracker.lastRow) {
        if (skeleton.grid.supersampled && !isLine && tracker.edge->Has(EDGE_RISING))
            NoteEnd(static_cast<PEN&>(*tracker.edge));
        return false;
    }
    // A side moves by its step and is kept within the width of the grid. A line looks its place up
    // anew, since its x is the left end of the stretch it covers in the row.
    tracker.x = isLine ? static_cast<LEN*>(tracker.edge)->LeftX(row)
                       : std::clamp<double>(tracker.x + tracker.step, 0, skeleton.grid.width * kNiFixedOne);
    return true;
}

// Edges seldom cross, so sorting by insertion costs next to nothing.
void NiEdgeList::NiTrackersAdvance(int row)
{
    ended.Clear();
    size_t kept = 0;
    // The tracker is a copy because the loop writes into `active` while reading it. `kept` does
    // not pass the index being read, so no unread tracker is lost: 3, 5, 4 becomes 3, 4, 5 by
    // moving 5 up one place.
    for (NiEdgeTracker tracker : active) {
        if (!Bump(tracker, row)) {
            Pass(*tracker.edge);
            continue;
        }
        size_t place = kept++;
        for (; place > 0 && active[place - 1].X() > tracker.X(); --place)
            active[place] = active[place - 1];
        active[place] = tracker;
    }
    while (active.size() > kept)
        active.RemoveLast();
    std::ranges::sort(ended, {}, [](const EndedEdge& each) { return std::pair(each.end.x, each.surfaceId); });
}

// New edges come before old ones with the same x, and among themselves keep the order in which they entered.
NiStatus NiEdgeList::NiTrackersMerge()
{
    std::ranges::sort(entered, {},
                      [](const NiEdgeTracker& each) { return int64_t(each.X()) << 32 | uint32_t(each.entry); });
    size_t old = active.size();
    if (!active.Resize(old + entered.size()))
        return NO_MEMORY;
    // Fills `active` from the right end, so that old trackers move up before their places are
    // overwritten. Old 10, 30 and new 10, 20 are placed as 30, 20, the old 10 and last the new 10.
    for (; !entered.empty(); entered.RemoveLast()) {
        for (; old > 0 && active[old - 1].X() >= entered.back().X(); --old)
            active[old + entered.size() - 1] = active[old - 1];
        active[old + entered.size() - 1] = entered.back();
    }
    return NI_OK;
}

// Without memory for the note a few more samples are shaded.
void NiEdgeList::NoteEnd(const PEN& edge)
{
    const NiWorldPolygon& polygon = *edge.primitive->WorldAs<NiWorldPolygon>();
    if (polygon.surfaceId != 0)
        (void)ended.Append({edge.bottom, polygon.plane.normal, polygon.surfaceId});
}

// A polygon that begins where others have ended belongs to the surface of the one that lies most like it.
void NiEdgeList::JoinSurfaceAbove(const PEN& edge)
{
    NiWorldPolygon& polygon = *edge.primitive->WorldAs<NiWorldPolygon>();
    if (polygon.surfaceId != 0)
        return;
    // Below any absolute value, so that even a polygon at right angles to the ended one can join
    // it.
    float bestLikeness = -1;
    const EndedEdge* above = std::ranges::lower_bound(ended, int64_t(edge.top.x) - kNiSamePlace, {},
                                                      [](const EndedEdge& each) { return int64_t(each.end.x); });
    for (; above != ended.end() && Meet(above->end.x, edge.top.x); ++above) {
        const float likeness = std::abs(NiVecDot(above->normal, polygon.plane.normal));
        if (Meet(above->end.y, edge.top.y) && Meet(above->end.z, edge.top.z) &&
            NiIsBackSurface(above->surfaceId) == polygon.IsBackFacing() && likeness > bestLikeness) {
            bestLikeness = likeness;
            polygon.surfaceId = above->surfaceId;
        }
    }
}

void NiEdgeList::Clear()
{
    DropPassedAbove(INT32_MIN);
    keepsPassed = false;
    // Edges that have entered but are not yet merged are found only in `entered`. Those still
    // waiting belong to the y-sort, which has a callback to free them.
    for (NiArray<NiEdgeTracker>* trackers : {&active, &entered}) {
        for (const NiEdgeTracker& tracker : *trackers)
            Free(*tracker.edge);
        trackers->Clear();
    }
}
