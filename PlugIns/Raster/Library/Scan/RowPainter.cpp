/*
 * Builds the spans of one row from the edges that cross it. Paint copies the trackers,
 * FindPartners links the left and right edges of each polygon, and MakeSpans goes from left to
 * right and hands the span of each pair or line to the visibility stage. The trackers must come
 * sorted by x, as nothing here sorts them. A failure leaves the row unfinished, and Clear must
 * then come before the next one.
 */
#include "PlugIns/Raster/Library/Scan/RowPainter.h"

#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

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

NiStatus NiRowPainter::Paint(int frameRow, std::span<const NiEdgeTracker> trackers)
{
    row = frameRow;
    layeredWidth = 0;
    if (!crossings.Resize(trackers.size()))
        return NO_MEMORY;
    std::ranges::transform(trackers, crossings.begin(), [](const NiEdgeTracker& each) {
        return Crossing{each.edge, each.X(), each.X()};
    });
    output->BeginRow(row);
    NiStatus status = MakeSpans();
    if (!status)
        status = visibility.NiVisEndRow();
    return status ? status : output->EndRow();
}

bool NiRowPainter::Reserve(size_t edgeCount)
{
    return crossings.Reserve(edgeCount) && visibility.Reserve(edgeCount / 2 + 1) &&
           (openEdges.size() >= 2 * edgeCount || openEdges.Resize(std::bit_ceil(2 * edgeCount)));
}

NiStatus NiRowPainter::Report(NiStatus status) const
{
    return mayReport ? NiReport(renderer, status) : status;
}

NiRowPainter::OpenEdges& NiRowPainter::OpenEdgesOf(uint32_t polygonId)
{
    // The product wraps to 32 bits, and scaling it by the table size gives a slot: with 8 slots,
    // polygon 1 starts at slot 4. Slots with an older stamp count as free, so rows need no
    // clearing between them.
    size_t slot = uint64_t(polygonId * kGoldenRatio) * openEdges.size() >> 32;
    while (openEdges[slot].stamp == stamp && openEdges[slot].polygonId != polygonId)
        slot = (slot + 1) & (openEdges.size() - 1);
    if (openEdges[slot].stamp != stamp)
        openEdges[slot] = {stamp, polygonId};
    return openEdges[slot];
}

// In one pass, however many polygons overlap. Afterwards a left edge's link is its partner.
bool NiRowPainter::FindPartners()
{
    // Twice as many slots as edges, so that a probe meets a free one, and a power of two, because
    // OpenEdgesOf wraps with a mask.
    if (openEdges.size() < 2 * crossings.size() && !openEdges.Resize(std::bit_ceil(2 * crossings.size())))
        return false;
    ++stamp;
    size_t unpaired = 0;
    for (int32_t i = 0; i < int32_t(crossings.size()); ++i) {
        Crossing& crossing = crossings[i];
        if (crossing.edge->Has(EDGE_IS_LINE))
            continue;
        OpenEdges& open = OpenEdgesOf(static_cast<PEN*>(crossing.edge)->polygonId);
        // The leftmost waiting edge is paired first, and its link changes from the next in the
        // queue to its partner. If edges 0 and 1 rise and 2 and 3 fall, 0 pairs with 2 and 1 with
        // 3.
        if (open.first != kNone && crossings[open.first].edge->Has(EDGE_RISING) != crossing.edge->Has(EDGE_RISING)) {
            open.first = std::exchange(crossings[open.first].link, i);
            crossing.link = kTaken;
            --unpaired;
        } else {
            (open.first == kNone ? open.first : crossings[open.last].link) = i;
            open.last = i;
            ++unpaired;
        }
    }
    // Edges still waiting link to one another, which would look like partners. A true partner is
    // marked kTaken, so the other links are cut and NiReconsPEN finds the mismatch.
    if (unpaired > 0)
        for (Crossing& crossing : crossings)
            if (crossing.link >= 0 && crossings[crossing.link].link != kTaken)
                crossing.link = kNone;
    return true;
}

NiStatus NiRowPainter::MakeSpans()
{
    if (!FindPartners())
        return NO_MEMORY;
    for (size_t i = 0; i < crossings.size(); ++i) {
        if (crossings[i].link == kTaken)
            continue;
        NiEdge& edge = *crossings[i].edge;
        if (NiStatus status = edge.Has(EDGE_IS_LINE) ? NiReconsLEN(static_cast<LEN&>(edge)) : NiReconsPEN(i))
            return status;
    }
    return NI_OK;
}

NiStatus NiRowPainter::NiReconsPEN(size_t index)
{
    const Crossing& crossing = crossings[index];
    if (crossing.link == kNone)
        return Report(EDGE_MISMATCH);
    PEN& left = *static_cast<PEN*>(crossing.edge);
    PEN& right = *static_cast<PEN*>(crossings[crossing.link].edge);
    const NiFixed rightX = crossings[crossing.link].x;
    const int64_t width = int64_t(rightX) - crossing.leftX;
    // Of two adjoining slivers of 1/512 pixel, the first is dropped and hands its start to the
    // second, which is then 1/256 wide and gets its span.
    if (width < kNarrowestSpan) {
        if (width > 0)
            CarryOver(index, right, crossing.leftX);
        return NI_OK;
    }

    NiSpan* span = visibility.NewSpan();
    if (!span)
        return Report(NO_SPANS);
    // A hole need not have the variables of its outline; then the span keeps the left edge's all along.
    span->Set(*left.primitive, left.format, left.InRow(row), (right.format == left.format ? right : left).InRow(row));
    span->flags = SpanFlagsOf(left);
    span->letsThrough = left.letsThrough;
    span->edgeX = crossing.x;
    span->leftX = crossing.leftX;
    span->rightX = rightX;
    span->leftZ = left.Depth(row);
    span->rightZ = right.Depth(row);
    if (span->letsThrough > 0)
        layeredWidth += width;
    return visibility.NiVisAddSpan(*span);
}

// A span too narrow to draw leaves no crack: the one that begins at its right end takes its place.
void NiRowPainter::CarryOver(size_t index, const PEN& right, NiFixed leftX)
{
    const NiFixed rightX = crossings[crossings[index].link].x;
    for (size_t i = index + 1; i < crossings.size() && crossings[i].x <= rightX; ++i) {
        Crossing& crossing = crossings[i];
        // The heir must have a partner, be of the same overlay kind and not have inherited a start
        // already. It comes later in the row, so MakeSpans has yet to reach it.
        if (crossing.x == rightX && crossing.link >= 0 && crossing.edge->Has(EDGE_OVERLAY) == right.Has(EDGE_OVERLAY) &&
            crossing.leftX == crossing.x) {
            crossing.leftX = leftX;
            return;
        }
    }
}

NiStatus NiRowPainter::NiReconsLEN(LEN& line)
{
    const NiRowValues here = line.InRow(row), before = line.Before(row);
    const bool rightwards = before[0] < here[0];
    const NiRowValues &left = rightwards ? before : here, &right = rightwards ? here : before;
    // A steep line still gets a pixel of width: 10.2 to 10.4 becomes 10.2 to 11.2. The sum is 64
    // bits wide so that it can't overflow, and a line that starts at or beyond the row's right
    // border yields no span.
    const int64_t atLeastAPixel = std::max<int64_t>(right[0], int64_t(left[0]) + kNiFixedOne);
    const NiFixed rightX = NiFixed(std::min<int64_t>(atLeastAPixel, width));
    if (rightX <= left[0])
        return NI_OK;
    NiSpan* span = visibility.NewSpan();
    if (!span)
        return Report(NO_SPANS);
    span->Set(*line.primitive, {NEED_POINT}, left, right);
    span->flags = SpanFlagsOf(line);
    span->letsThrough = line.letsThrough;
    span->rightX = rightX;
    return visibility.NiVisAddSpan(*span);
}
