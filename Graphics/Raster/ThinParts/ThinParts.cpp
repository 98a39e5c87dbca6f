#include "Graphics/Raster/ThinParts/ThinParts.h"

#include "Graphics/Raster/ThinParts/GapPixels.h"
#include "Graphics/Raster/ThinParts/OutlineCount.h"
#include "Graphics/Raster/ThinParts/Slices.h"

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

bool AddRowPixels(ThinPixels& found, const Outline& outline, PVXFillRule rule, ScratchBlock& scratch,
                  const PVXMemRecord* memory)
{
    EdgeTable table(scratch, kWholePlane);
    Slices rows(scratch, table);
    return table.Add(outline.path.data(), int32_t(outline.path.size())) &&
           table.Add(outline.border.data(), int32_t(outline.border.size())) && table.Close() && rows.Cut(rule) &&
           GapPixels(memory, rows, GapPixels::kRows).AddTo(found);
}

bool AddColumnPixels(ThinPixels& found, const Outline& outline, PVXFillRule rule, ScratchBlock& scratch,
                     const PVXMemRecord* memory)
{
    EdgeTable table(scratch, kWholePlane);
    Slices columns(scratch, table);
    return AddExchanged(table, outline.path) && AddExchanged(table, outline.border) && table.Close() &&
           columns.Cut(rule) && GapPixels(memory, columns, GapPixels::kColumns).AddTo(found);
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

bool CrossesNothing(std::span<const PVXSegment> subpath)
{
    OutlineCount count(kWholePlane);
    count.Add(subpath.data(), int32_t(subpath.size()));
    count.Close();
    return count.MayHaveDots() && count.Crossings().IsZero();
}

// A subpath between the middles of four pixels gets the one that has its own middle.
bool AddDots(PixelSet& pixels, std::span<const PVXSegment> path)
{
    for (size_t first = 0, end; first < path.size(); first = end) {
        end = first + 1;
        while (end < path.size() && path[end].kind != kMoveTo)
            ++end;
        const std::span<const PVXSegment> subpath = path.subspan(first, end - first);
        if (!CrossesNothing(subpath) || !HasArea(subpath))
            continue;
        if (!pixels.Reserve(1))
            return false;
        const auto [left, right] = std::ranges::minmax(subpath, {}, &PVXSegment::x);
        const auto [top, bottom] = std::ranges::minmax(subpath, {}, &PVXSegment::y);
        pixels.Add(FixedFloor(left.x / 2 + right.x / 2), FixedFloor(top.y / 2 + bottom.y / 2));
    }
    return true;
}

} // namespace

bool AddThinParts(PVXRunSet& runs, const Outline& outline, PVXFillRule rule, const PVXRect16& window,
                  void*& scratchSlot)
{
    OutlineCount count(window);
    count.Add(outline.path.data(), int32_t(outline.path.size()));
    count.Add(outline.border.data(), int32_t(outline.border.size()));
    count.Close();
    const SideCounts gaps = count.Crossings() - count.SidesOf(runs.Runs());
    if (gaps.IsZero() && !count.MayHaveDots())
        return true;
    ScratchBlock scratch(scratchSlot, runs.Memory());
    ThinPixels found(runs.Memory());
    return (gaps.inRows == 0 || AddRowPixels(found, outline, rule, scratch, runs.Memory())) &&
           (gaps.inColumns == 0 || AddColumnPixels(found, outline, rule, scratch, runs.Memory())) &&
           (!count.MayHaveDots() || AddDots(found.pixels, outline.path)) && found.AddEndGaps() &&
           found.pixels.AddTo(runs, window);
}
