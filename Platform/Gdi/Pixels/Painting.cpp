/*
 * Fills rectangles, run sets and paths with ink inside a context's clip and reports the touched
 * area through AddChanged. PaintPath turns a path into runs and passes them to PaintRuns, which
 * hands a plain rectangle to PaintRect and otherwise writes row by row. SetRegionRuns turns a
 * region into runs, so that a clip can be intersected with a shape. The run sets made here take
 * their memory from rasterMemory.
 */
#include "Platform/Gdi/Pixels/Painting.h"

#include "Graphics/Raster/SpanWriter.h"

#include <cstdlib>

const PVXMemRecord rasterMemory = {
    .alloc = [](uint32_t size, void*) { return std::malloc(size); },
    .free = [](void* block, void*) { std::free(block); },
    .clientData = nullptr,
};

namespace {

PVXRect16 ToRect16(const PixelRect& rect)
{
    const PixelRect inside = Intersection(rect, kDeviceRange);
    if (inside.IsEmpty())
        return kNoPixels;
    return {static_cast<int16_t>(inside.left), static_cast<int16_t>(inside.top), static_cast<int16_t>(inside.right),
            static_cast<int16_t>(inside.bottom)};
}

PixelRect ToPixelRect(const PVXRect16& rect)
{
    return {rect.x0, rect.y0, rect.x1, rect.y1};
}

// Writes one band of a region after the other, each row of a band like the next.
class BandWriter {
public:
    BandWriter(PVXRunArray& runs, int32_t top) : writer(runs, top), bottom(top) {}

    void Add(const PixelRect& rect)
    {
        // A new top begins a new band, so rectangles must come band by band from the top, and from
        // left to right within one. After a band of rows 0 to 3, a rectangle at top 6 first has
        // the four equal rows written and then rows 4 and 5 skipped.
        if (rect.top != top) {
            WriteBand();
            writer.SkipRows(rect.top - bottom);
            top = rect.top;
            bottom = rect.bottom;
        }
        pairs.push_back(static_cast<int16_t>(rect.left));
        pairs.push_back(static_cast<int16_t>(rect.right));
    }
    void Finish()
    {
        WriteBand();
        writer.Finish();
    }

private:
    void WriteBand()
    {
        if (pairs.empty())
            return;
        for (int32_t y = top; y < bottom; ++y)
            writer.EndRow(std::copy(pairs.begin(), pairs.end(), writer.Pairs()));
        pairs.clear();
    }

    SpanWriter writer;
    int32_t top = INT32_MIN, bottom;
    std::vector<int16_t> pairs;
};

} // namespace

void PaintRect(ContextRecord& context, const PixelRect& rect, const Ink& ink)
{
    PaintRect(context, rect, context.Clip(), ink);
}

void PaintRect(ContextRecord& context, const PixelRect& rect, const PixelRegion& allowed, const Ink& ink)
{
    if (!allowed.Bounds().Meets(rect))
        return;
    context.AddChanged(rect);
    // FillRows does not check against the block; the pieces stay inside it only if `allowed` does.
    allowed.ForEach([&](const PixelRect& piece) { FillRows(context.Pixels(), Intersection(piece, rect), ink); });
}

void PaintRuns(ContextRecord& context, const PVXRunSet& runs, const PixelRegion& allowed, const Ink& ink)
{
    if (!runs.IsValid() || runs.IsEmpty())
        return;
    const PixelRect bounds = ToPixelRect(runs.Bounds());
    if (runs.Runs().IsRectangle())
        return PaintRect(context, bounds, allowed, ink);
    if (!allowed.Covers(bounds)) {
        PixelRegion near = allowed; // its runs cost as many rows as it has
        near.Intersect(bounds);
        PVXRunSet common(&rasterMemory);
        // The common runs are painted with their own bounds as the allowed part, which covers
        // them, so the call goes no deeper than once.
        if (SetRegionRuns(common, near, {}) && common.Intersect(runs))
            PaintRuns(context, common, PixelRegion(ToPixelRect(common.Bounds())), ink);
        return;
    }
    context.AddChanged(bounds);
    const int16_t* row = runs.Runs().SpanRows();
    for (int32_t y = bounds.top; y < bounds.bottom; ++y, row = NextRunRow(row)) {
        // A row holds its number of pairs and then the pairs: {2, 3, 5, 9, 12} fills x 3 to 4 and
        // 9 to 11.
        for (int32_t i = 0; i < row[0]; ++i)
            FillRow(context.Pixels(), row[1 + 2 * i], row[2 + 2 * i], y, ink);
    }
}

void PaintPath(ContextRecord& context, const PVXPath& path, PVXFillRule rule, const Ink& ink)
{
    PVXRunSet runs(&rasterMemory);
    void* scratch = nullptr;
    if (ScanConvertPath(runs, path, rule, PaintableBounds(context), scratch))
        PaintRuns(context, runs, context.Clip(), ink);
    PVXDeletePtr(&rasterMemory, scratch);
}

bool SetRegionRuns(PVXRunSet& runs, const PixelRegion& region, PixelPoint by)
{
    PixelRegion inside = region;
    inside.Move(by);
    // The move comes before the cut, since the range applies to the coordinates that end up in
    // int16_t.
    inside.Intersect(kDeviceRange);
    if (inside.IsEmpty() || inside.IsRectangle())
        return runs.SetRectangle(ToRect16(inside.Bounds()));

    // Room for the header, a count for each row and two edges for each rectangle in each of its
    // rows: two rectangles side by side, 10 rows high, need 20 + 80 bytes beyond the header.
    int64_t size = sizeof(PVXRunArray) + inside.Bounds().Height() * sizeof(int16_t);
    inside.ForEach([&](const PixelRect& rect) { size += rect.Height() * 2 * sizeof(int16_t); });
    PVXRunArray* array = runs.Prepare(size);
    if (!array)
        return false;
    BandWriter writer(*array, inside.Bounds().top);
    inside.ForEach([&](const PixelRect& rect) { writer.Add(rect); });
    writer.Finish();
    return true;
}

PVXRect16 PaintableBounds(ContextRecord& context)
{
    return ToRect16(context.Clip().Bounds());
}
