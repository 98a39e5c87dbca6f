#include "Graphics/Raster/ThinParts/ThinParts.h"

#include "Graphics/Raster/ThinParts/GapPixels.h"
#include "Graphics/Raster/ThinParts/OutlineCount.h"
#include "Graphics/Raster/ThinParts/Slices.h"
#include "Graphics/Raster/ThinParts/TipCount.h"

namespace {

// The outline with x and y exchanged, in pieces that no curve is cut by.
bool AddExchanged(EdgeTable& table, std::span<const PVXSegment> segments)
{
    constexpr size_t kPiece = 96;
    PVXSegment piece[kPiece + 2];
    size_t count = 0;
    for (size_t i = 0; i < segments.size(); ++i) {
        const size_t together = segments[i].kind == kCurveTo && i + 2 < segments.size() ? 3 : 1;
        for (size_t last = i + together - 1;; ++i) {
            piece[count++] = {segments[i].y, segments[i].x, segments[i].kind};
            if (i == last)
                break;
        }
        if (count >= kPiece || i + 1 == segments.size()) {
            if (!table.Add(piece, int32_t(count)))
                return false;
            count = 0;
        }
    }
    return true;
}

bool AddRowPixels(PixelSet& pixels, const Outline& outline, PVXFillRule rule, ScratchBlock& scratch,
                  const PVXMemRecord* memory)
{
    EdgeTable table(scratch, kWholePlane);
    Slices rows(scratch, table);
    return table.Add(outline.path.data(), int32_t(outline.path.size())) &&
           table.Add(outline.border.data(), int32_t(outline.border.size())) && table.Close() && rows.Cut(rule) &&
           GapPixels(memory, rows, GapPixels::kRows).AddTo(pixels);
}

bool AddColumnPixels(PixelSet& pixels, const Outline& outline, PVXFillRule rule, ScratchBlock& scratch,
                     const PVXMemRecord* memory)
{
    EdgeTable table(scratch, kWholePlane);
    Slices columns(scratch, table);
    return AddExchanged(table, outline.path) && AddExchanged(table, outline.border) && table.Close() &&
           columns.Cut(rule) && GapPixels(memory, columns, GapPixels::kColumns).AddTo(pixels);
}

bool LiesWithin(const PVXRect& shape, const PVXRect16& bounds)
{
    return FirstCentreFrom(shape.x0) >= bounds.x0 && FirstCentreFrom(shape.x1) <= bounds.x1 &&
           FirstCentreFrom(shape.y0) >= bounds.y0 && FirstCentreFrom(shape.y1) <= bounds.y1;
}

// Its pixels are not farther than a pixel away from it.
bool MayReach(const PVXRect& shape, const PVXRect16& bounds)
{
    return FixedFloor(shape.x0) <= bounds.x1 && FixedCeil(shape.x1) >= bounds.x0 && FixedFloor(shape.y0) <= bounds.y1 &&
           FixedCeil(shape.y1) >= bounds.y0;
}

bool HasArea(std::span<const PVXSegment> subpath)
{
    const PVXSegment& first = subpath.front();
    int64_t area = 0;
    for (size_t i = 2; i < subpath.size(); ++i) {
        const PVXSegment &a = subpath[i - 1], &b = subpath[i];
        area +=
            (int64_t(a.x) - first.x) * (int64_t(b.y) - first.y) - (int64_t(a.y) - first.y) * (int64_t(b.x) - first.x);
    }
    return area != 0;
}

// A shape between the middles of four pixels has no slice at all.
bool AddDots(PixelSet& pixels, std::span<const PVXSegment> path)
{
    for (size_t first = 0, end; first < path.size(); first = end) {
        end = first + 1;
        while (end < path.size() && path[end].kind != kMoveTo)
            ++end;
        OutlineCount count;
        count.Add(&path[first], int32_t(end - first));
        count.Close();
        if (!count.HasDots() || !HasArea(path.subspan(first, end - first)))
            continue;
        if (!pixels.Reserve(1))
            return false;
        const PVXRect& bounds = count.Bounds();
        pixels.Add(FixedFloor(bounds.x0 / 2 + bounds.x1 / 2), FixedFloor(bounds.y0 / 2 + bounds.y1 / 2));
    }
    return true;
}

} // namespace

bool AddThinParts(PVXRunSet& runs, const Outline& outline, PVXFillRule rule, const PVXRect16& bounds,
                  ScratchBlock& scratch)
{
    OutlineCount count;
    count.Add(outline.path.data(), int32_t(outline.path.size()));
    count.Add(outline.border.data(), int32_t(outline.border.size()));
    count.Close();
    if (!MayReach(count.Bounds(), bounds))
        return true;
    OutlineCount::Counts crossings = count.Crossings();
    if (LiesWithin(count.Bounds(), bounds)) {
        crossings -= OutlineCount::SidesOf(runs.Runs());
        if (!crossings.IsZero()) {
            TipCount tips(crossings);
            tips.Add(outline.path.data(), int32_t(outline.path.size()));
            tips.Close();
            crossings -= tips.Crossings();
        }
    }
    if (crossings.IsZero() && !count.HasDots())
        return true;
    PixelSet pixels(runs.Memory());
    return (crossings.inRows == 0 || AddRowPixels(pixels, outline, rule, scratch, runs.Memory())) &&
           (crossings.inColumns == 0 || AddColumnPixels(pixels, outline, rule, scratch, runs.Memory())) &&
           (!count.HasDots() || AddDots(pixels, outline.path)) && pixels.AddTo(runs, bounds);
}
