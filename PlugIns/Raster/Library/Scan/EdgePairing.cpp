/*
 * Turns the active edges of a row into spans and hands them to the visibility stage. FindPartners
 * first links each left edge to its right one; MakeSpans then walks `active` from left to right,
 * skips the right edges and builds spans from the other sides and the lines. Both rely on `active`
 * being sorted by x. CarryOver changes only edges further right, which the walk has yet to reach.
 */
#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"

#include <bit>

// Each edge of a polygon that is not yet taken pairs with the next one to its right that runs the other way.

namespace {

constexpr NiFixed kNarrowestSpan = kNiFixedOne / 256;
constexpr int32_t kTaken = -2; // the link of a right edge
constexpr uint32_t kGoldenRatio = 0x9E3779B9;

uint16_t SpanFlagsOf(const NiEdge& edge)
{
    return (edge.Has(EDGE_BACK_FACING) ? SPAN_BACK_FACING : 0) | (edge.Has(EDGE_OVERLAY) ? SPAN_OVERLAY : 0) |
           (edge.Has(EDGE_SEE_THROUGH) ? SPAN_SEE_THROUGH : 0);
}

} // namespace

NiEdgeList::OpenEdges& NiEdgeList::OpenEdgesOf(uint32_t polygonId)
{
    // The product wraps at 32 bits and is then scaled to the size of the table. With 8 slots, ids
    // 1, 2 and 3 start at slots 4, 1 and 6.
    size_t slot = uint64_t(polygonId * kGoldenRatio) * openEdges.size() >> 32;
    // A slot with another stamp counts as empty, so the table need not be cleared for each row.
    // The search ends because FindPartners keeps at least twice as many slots as edges; the mask
    // needs their number to be a power of two.
    while (openEdges[slot].stamp == stamp && openEdges[slot].polygonId != polygonId)
        slot = (slot + 1) & (openEdges.size() - 1);
    if (openEdges[slot].stamp != stamp)
        openEdges[slot] = {stamp, polygonId};
    return openEdges[slot];
}

// In one pass, however many polygons overlap. Afterwards a left edge's link is its partner.
bool NiEdgeList::FindPartners()
{
    if (openEdges.size() < 2 * active.size() && !openEdges.Resize(std::bit_ceil(2 * active.size())))
        return false;
    ++stamp;
    size_t unpaired = 0;
    for (int32_t i = 0; i < int32_t(active.size()); ++i) {
        NiEdgeTracker& tracker = active[i];
        tracker.link = kNone;
        if (tracker.edge->Has(EDGE_IS_LINE))
            continue;
        OpenEdges& open = OpenEdgesOf(static_cast<PEN*>(tracker.edge)->polygonId);
        // The open edges of a polygon form a queue through `link` and all run the same way. An
        // edge that runs the other way takes the first: rising 0 and 1 followed by falling 2 and 3
        // give the pairs 0, 2 and 1, 3.
        if (open.first != kNone && active[open.first].edge->Has(EDGE_RISING) != tracker.edge->Has(EDGE_RISING)) {
            open.first = std::exchange(active[open.first].link, i);
            tracker.link = kTaken;
            --unpaired;
        } else {
            (open.first == kNone ? open.first : active[open.last].link) = i;
            open.last = i;
            ++unpaired;
        }
    }
    // An edge still queued may hold the index of the next queued edge, not of a partner. Such a
    // link leads to an edge that is not taken, and must go before NiReconsPEN follows it.
    if (unpaired > 0)
        for (NiEdgeTracker& tracker : active)
            if (tracker.link >= 0 && active[tracker.link].link != kTaken)
                tracker.link = kNone;
    return true;
}

NiStatus NiEdgeList::MakeSpans(NiVisibilityStage& visibility)
{
    if (!FindPartners())
        return NO_MEMORY;
    for (size_t i = 0; i < active.size(); ++i) {
        if (active[i].link == kTaken)
            continue;
        NiEdge& edge = *active[i].edge;
        if (NiStatus status =
                edge.Has(EDGE_IS_LINE) ? NiReconsLEN(static_cast<LEN&>(edge), visibility) : NiReconsPEN(i, visibility))
            return status;
    }
    return NI_OK;
}

NiStatus NiEdgeList::NiReconsPEN(size_t index, NiVisibilityStage& visibility)
{
    if (active[index].link == kNone)
        return NiReport(skeleton.renderer, EDGE_MISMATCH);
    PEN& left = *static_cast<PEN*>(active[index].edge);
    PEN& right = *static_cast<PEN*>(active[active[index].link].edge);
    const NiFixed leftX = left.Has(EDGE_OVERRIDDEN) ? left.overrideX : left.Values()[0];
    const int64_t width = int64_t(right.Values()[0]) - leftX;
    if (width < kNarrowestSpan) {
        if (width > 0)
            CarryOver(index, right, leftX);
        return NI_OK;
    }

    NiSpan* span = visibility.NewSpan();
    if (!span)
        return NiReport(skeleton.renderer, NO_SPANS);
    // A hole need not have the variables of its outline; then the span keeps the left edge's all along.
    span->Set(*left.primitive, left.format, left.Values(),
              right.format == left.format ? right.Values() : left.Values());
    span->flags = SpanFlagsOf(left);
    span->leftX = leftX;
    span->rightX = right.Values()[0];
    span->rightZ = right.Values()[2];
    return visibility.NiVisAddSpan(*span);
}

// A span too narrow to draw leaves no crack: the one that begins at its right end takes its place.
void NiEdgeList::CarryOver(size_t index, const PEN& right, NiFixed leftX)
{
    const NiFixed rightX = active[active[index].link].x;
    for (size_t i = index + 1; i < active.size() && active[i].x <= rightX; ++i) {
        NiEdge& edge = *active[i].edge;
        if (active[i].x == rightX && active[i].link >= 0 && edge.Has(EDGE_OVERLAY) == right.Has(EDGE_OVERLAY) &&
            !edge.Has(EDGE_OVERRIDDEN)) {
            // A sliver from 1000 to 1100 makes the side that begins at 1100 start at 1000. If that
            // one ends at 1300, it counts as 300 wide and is drawn.
            edge.flags |= EDGE_OVERRIDDEN;
            static_cast<PEN&>(edge).overrideX = leftX;
            return;
        }
    }
}

NiStatus NiEdgeList::NiReconsLEN(LEN& line, NiVisibilityStage& visibility)
{
    const bool rightwards = line.previous[0] < line.current[0];
    const NiFixed* left = rightwards ? line.previous : line.current;
    const NiFixed* right = rightwards ? line.current : line.previous;
    // At least one sample wide, so that a steep line does not vanish: from 2.25 to 2.5 it covers
    // up to 3.25. The sum has 64 bits, and the result stops at the width of the grid.
    const int64_t atLeastAPixel = std::max<int64_t>(right[0], int64_t(left[0]) + kNiFixedOne);
    const NiFixed rightX = NiFixed(std::min<int64_t>(atLeastAPixel, skeleton.grid.width * kNiFixedOne));
    if (rightX <= left[0])
        return NI_OK;
    NiSpan* span = visibility.NewSpan();
    if (!span)
        return NiReport(skeleton.renderer, NO_SPANS);
    span->Set(*line.primitive, {NEED_POINT}, left, right);
    span->flags = SpanFlagsOf(line);
    span->rightX = rightX;
    return visibility.NiVisAddSpan(*span);
}
