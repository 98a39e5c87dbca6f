#pragma once

#include "Fonts/Type1/Raster/EdgePool.h"

#include <array>
#include <vector>

// Pixels of a row, between two records that follow one another there. False for none.
struct Span {
    EdgeRecord *start = nullptr, *end = nullptr;

    int32_t First() const { return start->pixel; }
    int32_t End() const { return end->pixel; } // behind the last
    int32_t Row() const { return start->Row(); }
    bool IsEmpty() const { return First() >= End(); }
    bool Covers(int32_t column) const { return column >= First() && column < End(); }
    explicit operator bool() const { return start; }
    bool operator==(const Span& other) const { return start == other.start; }
};

// Whole pixels; the upper bounds are exclusive.
struct PixelBounds {
    int32_t xMin = 0, xMax = 0, yMin = 0, yMax = 0;

    bool IsEmpty() const { return xMin >= xMax || yMin >= yMax; }
    bool operator==(const PixelBounds&) const = default;
};

// By the slope class of an edge, how far the end of a span moves outwards there.
using SlopeAdjustments = std::array<Fixed, 6>;

// The crossings of a glyph sorted into their rows, where each two of them make a span. Rows count upwards.
class SpanRows {
public:
    explicit SpanRows(EdgePool& pool) : pool(pool) {}

    // For crossings between these rows. False when there are none at all. Raises kEdgeMemoryExhausted.
    bool BucketCrossings(int32_t lowestRow, int32_t highestRow);
    void ComputeSpanPixels(const SlopeAdjustments& adjustments);

    bool HasRow(int32_t row) const { return static_cast<size_t>(row - firstBucket) < buckets.size(); }
    Span FirstSpan(int32_t row) const { return SpanFrom(HasRow(row) ? buckets[row - firstBucket] : 0); }
    Span NextSpan(const Span& span) const { return SpanFrom(span.end->next); }
    Span SpanOf(const EdgeRecord* crossing) const;
    bool IsSet(int32_t column, int32_t row) const;

    void InsertGapPixel(int32_t column, int32_t row); // as a span of its own; raises kEdgeMemoryExhausted
    void ExtendBounds(int32_t column, int32_t row);

    EdgePool& pool;
    PixelBounds bounds; // around every pixel that was ever set

private:
    Span SpanFrom(uint32_t offset) const
    {
        EdgeRecord* const start = pool.At(offset);
        return {start, start ? pool.At(start->next) : nullptr};
    }
    void InsertIntoBuckets(EdgeRecord& crossing);

    std::vector<uint32_t> buckets; // the first record of each row
    int32_t firstBucket = 0;
};
