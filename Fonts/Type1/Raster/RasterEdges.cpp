/*
 * Follows the segments of a contour and writes, in contour order, a vertex record where the
 * direction changes and a crossing where a row's centre line is passed. FlushContourPoints opens a
 * contour and feeds it in portions, the pen carrying over between them; CloseContourRing links the
 * records into a ring and sets the neighbour flags. Until then nothing else may take records from
 * the pool, since neighbours are found by stepping through memory. Extrema in x are filed on the
 * way.
 */
#include "Fonts/Type1/Raster/Type1Rasterizer.h"

namespace {

int Sign(Fixed value)
{
    return (value > 0) - (value < 0);
}

// From 0 for an upright edge to 5 for a flat one; the slope is in columns for each row.
uint16_t SlopeClass(int64_t slope)
{
    // A limit itself belongs to the flatter class: a slope of one column for each row gives 3.
    constexpr std::array<int64_t, 5> kFlatterFrom = {kFixedOne / 8, kFixedHalf, kFixedOne, 2 * kFixedOne,
                                                     4 * kFixedOne};
    return static_cast<uint16_t>(std::ranges::upper_bound(kFlatterFrom, Magnitude(slope)) - kFlatterFrom.begin());
}

void MarkNeighbours(EdgeRecord& crossing, EdgeRecord& next)
{
    if (next.y < crossing.y) {
        crossing.flags |= kNextIsLower;
        next.flags |= kNeighbourIsHigher;
    } else if (next.y > crossing.y) {
        crossing.flags |= kNeighbourIsHigher;
        next.flags |= kPreviousIsLower;
    } else if (crossing.x < next.x || (crossing.x == next.x && &crossing < &next)) {
        // Just the left record of the two is marked; at equal x the earlier in the pool counts as
        // the left.
        crossing.flags |= kNextIsToTheRight;
    } else {
        next.flags |= kPreviousIsToTheRight;
    }
}

// False when the ring has no crossings.
bool SetNeighbourFlags(std::span<EdgeRecord> ring)
{
    EdgeRecord *first = nullptr, *previous = nullptr;
    for (EdgeRecord& record : ring) {
        if (record.flags & kIsNoCrossing)
            continue;
        if (previous)
            MarkNeighbours(*previous, record);
        else
            first = &record;
        previous = &record;
    }
    if (first)
        MarkNeighbours(*previous, *first);
    return first;
}

} // namespace

void Type1Rasterizer::FlushContourPoints()
{
    // The sizes let CloseContourRing take back the extrema of a contour without crossings.
    if (!contour.head)
        contour = {pool.Take(1), points[0], points[0], {}, {}, extrema.minima.size(), extrema.maxima.size()};
    SegmentsToCrossings({points.data(), pointCount});
    pointCount = 0;
}

void Type1Rasterizer::SegmentsToCrossings(std::span<const PVXPoint> ends)
{
    for (const PVXPoint end : ends) {
        const Heading heading = {Sign(end.x - contour.pen.x), Sign(end.y - contour.pen.y)};
        if (heading == Heading())
            continue;
        // Between two turns the contour is monotone, so one vertex for the whole run is enough to
        // tell which way it leaves a crossing.
        if (isSmall || heading != contour.heading)
            AddVertex(heading);
        AddCrossings(contour.pen, end);
        contour.pen = end;
        lowestY = std::min(lowestY, end.y);
        highestY = std::max(highestY, end.y);
    }
}

void Type1Rasterizer::AddVertex(Heading onward)
{
    EdgeRecord* const vertex = pool.Take(1);
    *vertex = {kIsNoCrossing, 0, 0, contour.pen.x, contour.pen.y};
    if (contour.heading == Heading())
        contour.firstHeading = onward;
    FileExtremum(vertex, contour.heading, onward);
    contour.heading = onward;
}

void Type1Rasterizer::FileExtremum(EdgeRecord* vertex, Heading before, Heading after)
{
    // A turn from leftwards to upright files a minimum; the later turn from upright to rightwards
    // files nothing, so an upright side counts once.
    if (before.x != 0 && before.x != after.x)
        (before.x < 0 ? extrema.minima : extrema.maxima).push_back(vertex);
}

// In the rows of the clip, and in one more on either side for the repairs to look at.
void Type1Rasterizer::AddCrossings(PVXPoint from, PVXPoint to)
{
    // From 1.2 to 3.7 the rows are 1, 2 and 3, with centres 1.5 to 3.5. A contour that runs on
    // through a vertex on a centre line crosses it once.
    const int32_t lowRow = std::max(RoundToInteger(std::min(from.y, to.y)), request.rowClip.yMin - 1);
    const int32_t endRow = std::min(RoundToInteger(std::max(from.y, to.y)), request.rowClip.yMax + 1);
    if (lowRow >= endRow)
        return;
    const int64_t slope = to.x == from.x ? 0 : int64_t{to.x - from.x} * kFixedOne / (to.y - from.y);
    const uint16_t flags = request.adjustmentWeight ? SlopeClass(slope) << kSlopeClassShift : 0;
    const int step = to.y > from.y ? 1 : -1;
    // A downward segment starts at its top row, so the records keep contour order.
    Fixed y = (step > 0 ? lowRow : endRow - 1) * kFixedOne + kFixedHalf;
    int64_t x = from.x + slope * (y - from.y) / kFixedOne;
    for (EdgeRecord& crossing : std::span(pool.Take(endRow - lowRow), endRow - lowRow)) {
        crossing = {flags, 0, 0, static_cast<Fixed>(x), y};
        x += step * slope;
        y += step * kFixedOne;
    }
}

void Type1Rasterizer::CloseContourRing()
{
    EdgeRecord *const head = contour.head, *const tail = pool.Take(1);
    *head = *tail = {kIsLink | kIsNoCrossing, 0, 0, Fixed(pool.OffsetOf(head + 1)), Fixed(pool.OffsetOf(tail - 1))};
    // The first vertex could not be judged until the last heading was known.
    FileExtremum(head + 1, contour.heading, contour.firstHeading);
    if (!SetNeighbourFlags({head, tail})) {
        extrema.minima.resize(contour.earlierMinima);
        extrema.maxima.resize(contour.earlierMaxima);
    }
    contour = {};
}
