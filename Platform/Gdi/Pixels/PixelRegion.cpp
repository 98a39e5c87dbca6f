/*
 * Answers questions about a set of pixels and combines two sets into one. Queries test the bounds
 * first, then find the first band and span that matter by binary search, which needs both sorted
 * and disjoint. Combine sweeps two regions from top to bottom, hands each stretch of rows to
 * AppendBand and lets UpdateBounds finish the result. A band names its spans by index, so bands
 * and spans have to change together.
 */
#include "Platform/Gdi/Pixels/PixelRegion.h"

#include <limits>

// Stands for an edge that never comes, once a row or region has no more; real coordinates must
// therefore stay below it.
static constexpr int32_t kBeyond = std::numeric_limits<int32_t>::max();

PixelRegion::PixelRegion(const PixelRect& rect)
{
    if (rect.IsEmpty())
        return;
    bounds = rect;
    bands.push_back({rect.top, rect.bottom, 0, 1});
    spans.push_back({rect.left, rect.right});
}

bool PixelRegion::Contains(PixelPoint point) const
{
    // Asks for the one-pixel rectangle at the point. The bounds are tested first, so x + 1 and y +
    // 1 are computed only for points within them.
    return bounds.Contains(point) && Meets({point.x, point.y, point.x + 1, point.y + 1});
}

bool PixelRegion::Meets(const PixelRect& rect) const
{
    if (!bounds.Meets(rect))
        return false;
    auto band = std::partition_point(bands.begin(), bands.end(), [&](const Band& b) { return b.bottom <= rect.top; });
    for (; band != bands.end() && band->top < rect.bottom; ++band) {
        const Span* first = &spans[band->firstSpan];
        const Span* last = first + band->spanCount;
        const Span* span = std::partition_point(first, last, [&](const Span& s) { return s.right <= rect.left; });
        if (span != last && span->left < rect.right)
            return true;
    }
    return false;
}

bool PixelRegion::Covers(const PixelRect& rect) const
{
    if (!bounds.Contains(rect))
        return false;
    auto band = std::partition_point(bands.begin(), bands.end(), [&](const Band& b) { return b.bottom <= rect.top; });
    // Rows of the rectangle above this one are known to be covered. With bands 0 to 10 and 12 to
    // 30, rows 5 to 25 fail: after the first band it is 10, and the next top, 12, lies past it.
    int32_t covered = rect.top;
    for (; band != bands.end() && band->top <= covered; ++band) {
        const Span* first = &spans[band->firstSpan];
        const Span* last = first + band->spanCount;
        const Span* span = std::partition_point(first, last, [&](const Span& s) { return s.right <= rect.left; });
        // Spans of a band never touch, so one span alone has to hold the whole width.
        if (span == last || span->left > rect.left || span->right < rect.right)
            return false;
        covered = band->bottom;
        if (covered >= rect.bottom)
            return true;
    }
    return false;
}

void PixelRegion::Clear()
{
    bounds = {};
    bands.clear();
    spans.clear();
}

void PixelRegion::Move(PixelPoint by)
{
    bounds = IsEmpty() ? bounds : bounds.Moved(by);
    // Moving everything alike keeps the order and the indices. The sums have to fit into an int32.
    for (Band& band : bands) {
        band.top += by.y;
        band.bottom += by.y;
    }
    for (Span& span : spans) {
        span.left += by.x;
        span.right += by.x;
    }
}

std::vector<PixelRect> PixelRegion::Rectangles() const
{
    std::vector<PixelRect> rectangles;
    rectangles.reserve(spans.size());
    ForEach([&](const PixelRect& rect) { rectangles.push_back(rect); });
    return rectangles;
}

bool PixelRegion::operator==(const PixelRegion& other) const
{
    const auto same = [](const Band& a, const Band& b) {
        return a.top == b.top && a.bottom == b.bottom && a.spanCount == b.spanCount;
    };
    return spans == other.spans && std::equal(bands.begin(), bands.end(), other.bands.begin(), other.bands.end(), same);
}

// Walks down both regions; each stretch of rows in which neither changes becomes one band.
void PixelRegion::Combine(const PixelRegion& other, Operation operation)
{
    const bool apart = !bounds.Meets(other.bounds);
    if (operation == kIntersection && apart)
        return Clear();
    // An empty other has returned by the end of this test, so other.bands[0] exists below; this
    // region can still be empty, for kExclusive.
    if (other.IsEmpty() || (operation == kDifference && apart))
        return;
    if (operation == kIntersection && other.IsRectangle() && other.bounds.Contains(bounds))
        return;
    if (operation == kUnion && (IsEmpty() || (other.IsRectangle() && other.bounds.Contains(bounds)))) {
        *this = other;
        return;
    }
    if (operation == kUnion && IsRectangle() && bounds.Contains(other.bounds))
        return;

    // Built apart, because the rows handed to AppendBand point into the old spans.
    PixelRegion result;
    result.bands.reserve(bands.size() + other.bands.size() + 1);
    result.spans.reserve(spans.size() + other.spans.size() + 1);
    size_t i = 0, k = 0;
    int32_t y = std::min(IsEmpty() ? kBeyond : bands[0].top, other.bands[0].top);
    while (i < bands.size() || k < other.bands.size()) {
        int32_t next = kBeyond;
        // Gives the region's spans at row y and lowers next to the nearest row where the region
        // changes. Bands 0 to 10 and 5 to 20 yield the stretches 0 to 5, 5 to 10 and 10 to 20.
        const auto rowAt = [&](const PixelRegion& region, size_t index) {
            if (index == region.bands.size())
                return Row{};
            const Band& band = region.bands[index];
            const bool inside = band.top <= y;
            next = std::min(next, inside ? band.bottom : band.top);
            const Span* first = region.spans.data() + band.firstSpan;
            return inside ? Row{first, first + band.spanCount} : Row{};
        };
        const Row a = rowAt(*this, i), b = rowAt(other, k);
        result.AppendBand(y, next, a, b, operation);
        y = next;
        i += i < bands.size() && bands[i].bottom == y;
        k += k < other.bands.size() && other.bands[k].bottom == y;
    }
    result.UpdateBounds();
    *this = std::move(result);
}

// Walks along both rows; the result changes where one of them does.
void PixelRegion::AppendBand(int32_t top, int32_t bottom, Row a, Row b, Operation operation)
{
    const uint32_t first = static_cast<uint32_t>(spans.size());
    bool inA = false, inB = false, inside = false;
    const auto edge = [](const Row& row, bool in) {
        return row.begin == row.end ? kBeyond : in ? row.begin->right : row.begin->left;
    };
    const auto cross = [](Row& row, bool& in) {
        row.begin += in;
        in = !in;
    };
    for (;;) {
        const int32_t edgeA = edge(a, inA), edgeB = edge(b, inB), x = std::min(edgeA, edgeB);
        if (x == kBeyond)
            break;
        // Both rows cross an edge at the same x before the result is judged, so the union of 0 to
        // 5 and 5 to 9 is one span.
        if (edgeA == x)
            cross(a, inA);
        if (edgeB == x)
            cross(b, inB);
        const bool now = operation == kUnion          ? inA || inB
                         : operation == kIntersection ? inA && inB
                         : operation == kDifference   ? inA && !inB
                                                      : inA != inB;
        if (now == inside)
            continue;
        inside = now;
        // A span opens with its left edge and gets its right one when the result ends: 0 to 10
        // minus 5 to 15 opens at 0 and closes at 5.
        if (!inside)
            spans.back().right = x;
        else
            spans.push_back({x, x});
    }

    const uint32_t count = static_cast<uint32_t>(spans.size()) - first;
    if (count == 0)
        return;
    // Equal spans directly below extend the band above and are dropped again; operator== relies on
    // this to find equal sets equal.
    if (!bands.empty()) {
        Band& above = bands.back();
        if (above.bottom == top && above.spanCount == count &&
            std::equal(spans.begin() + first, spans.end(), spans.begin() + above.firstSpan)) {
            above.bottom = bottom;
            spans.resize(first);
            return;
        }
    }
    bands.push_back({top, bottom, first, count});
}

void PixelRegion::UpdateBounds()
{
    if (IsEmpty()) {
        bounds = {};
        return;
    }
    bounds = {kBeyond, bands.front().top, std::numeric_limits<int32_t>::min(), bands.back().bottom};
    for (const Band& band : bands) {
        bounds.left = std::min(bounds.left, spans[band.firstSpan].left);
        bounds.right = std::max(bounds.right, spans[band.firstSpan + band.spanCount - 1].right);
    }
}
