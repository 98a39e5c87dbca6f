/*
 * Sorts the crossings of a glyph into a linked list for each row, pairs them as spans and rounds
 * those to pixels. BucketCrossings has to come first, then ComputeSpanPixels, which sets the
 * pixels and the kStartsSpan marks that later lookups and insertions rely on. The lists run
 * through the pool's own records, so a changed pixel is seen wherever a span is held.
 */
#include "Fonts/Type1/Raster/SpanRows.h"

namespace {

// Rows 10 to 12 get buckets for 7 to 15, so pixels can be added beside the glyph.
constexpr int32_t kSpareRows = 3;

Fixed AdjustmentAt(const EdgeRecord& crossing, const SlopeAdjustments& adjustments)
{
    return adjustments[(crossing.flags & kSlopeClassBits) >> kSlopeClassShift];
}

// Every span has a pixel, however thin it is.
void PlaceSpan(EdgeRecord& start, EdgeRecord& end, Fixed previousEnd, const SlopeAdjustments& adjustments)
{
    start.flags |= kStartsSpan;
    start.x -= AdjustmentAt(start, adjustments);
    end.x += AdjustmentAt(end, adjustments);
    // Negative adjustments can make the ends pass one another; they then meet halfway.
    if (start.x > end.x)
        start.x = end.x = (start.x + end.x) >> 1;
    // Keeps the spans of a row in order and at least one unit long.
    start.x = std::max(start.x, previousEnd + 1);
    end.x = std::max(end.x, start.x + 1);

    start.pixel = static_cast<int16_t>(RoundToInteger(start.x));
    end.pixel = static_cast<int16_t>(RoundToInteger(end.x));
    if (start.pixel == end.pixel) {
        // From 3.6 to 4.3 both ends round to 4, so the pixel that holds the middle, 3.95, is set:
        // column 3.
        start.pixel = static_cast<int16_t>(FixedFloor((start.x + end.x) >> 1));
        end.pixel = start.pixel + 1;
    }
}

} // namespace

bool SpanRows::BucketCrossings(int32_t lowestRow, int32_t highestRow)
{
    firstBucket = lowestRow - kSpareRows;
    const size_t count = std::max(highestRow + kSpareRows + 1 - firstBucket, 0);
    // The buckets are in a vector of their own, yet they count against the client's buffer.
    pool.SetAside(count * sizeof(uint32_t));
    buckets.assign(count, 0);
    for (EdgeRecord& record : pool.InUse()) {
        if (!(record.flags & kIsNoCrossing))
            InsertIntoBuckets(record);
    }
    const auto isFilled = [](uint32_t first) { return first != 0; };
    // Without crossings yMin comes out no lower than yMax, which gives false. The x bounds start
    // inverted and are filled in by ComputeSpanPixels.
    bounds = {INT32_MAX, INT32_MIN, firstBucket + int32_t(std::ranges::find_if(buckets, isFilled) - buckets.begin()),
              firstBucket + int32_t(buckets.rend() - std::find_if(buckets.rbegin(), buckets.rend(), isFilled))};
    return bounds.yMin < bounds.yMax;
}

void SpanRows::InsertIntoBuckets(EdgeRecord& crossing)
{
    uint32_t* link = &buckets[crossing.Row() - firstBucket];
    while (*link && pool.At(*link)->x <= crossing.x)
        link = &pool.At(*link)->next;
    crossing.next = *link;
    *link = pool.OffsetOf(&crossing);
}

void SpanRows::ComputeSpanPixels(const SlopeAdjustments& adjustments)
{
    for (int32_t row = bounds.yMin; row < bounds.yMax; ++row) {
        Fixed previousEnd = INT32_MIN;
        for (Span span = FirstSpan(row); span; span = NextSpan(span)) {
            PlaceSpan(*span.start, *span.end, previousEnd, adjustments);
            previousEnd = span.end->x;
            bounds.xMin = std::min(bounds.xMin, span.First());
            bounds.xMax = std::max(bounds.xMax, span.End());
        }
    }
}

Span SpanRows::SpanOf(const EdgeRecord* crossing) const
{
    if (crossing->flags & kStartsSpan)
        return SpanFrom(pool.OffsetOf(crossing));
    // An end has no way back to its start, so the row is searched for it.
    Span span = FirstSpan(crossing->Row());
    while (span.end != crossing)
        span = NextSpan(span);
    return span;
}

bool SpanRows::IsSet(int32_t column, int32_t row) const
{
    Span span = FirstSpan(row);
    while (span && !span.Covers(column))
        span = NextSpan(span);
    return bool(span);
}

void SpanRows::InsertGapPixel(int32_t column, int32_t row)
{
    uint32_t* link = &buckets[row - firstBucket];
    // Goes from span to span, so the new pair does not come between the two records of an old one.
    while (*link && SpanFrom(*link).First() < column)
        link = &SpanFrom(*link).end->next;
    EdgeRecord* const pair = pool.Take(2);
    const Fixed x = column * kFixedOne, y = row * kFixedOne + kFixedHalf;
    pair[0] = {kWasInserted | kStartsSpan, int16_t(column), pool.OffsetOf(pair + 1), x, y};
    pair[1] = {kWasInserted, int16_t(column + 1), *link, x + kFixedOne, y};
    *link = pool.OffsetOf(pair);
    ExtendBounds(column, row);
}

void SpanRows::ExtendBounds(int32_t column, int32_t row)
{
    bounds = {std::min(bounds.xMin, column), std::max(bounds.xMax, column + 1), std::min(bounds.yMin, row),
              std::max(bounds.yMax, row + 1)};
}
