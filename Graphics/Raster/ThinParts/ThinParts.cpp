/*
 * Finds where a filled outline is too thin to have got its pixels, and adds some there.
 * AddThinParts compares how often the outline crosses the middles of rows and columns with the
 * sides of the pixels that the fill has made. A direction in which the two differ is cut into
 * slices, and GapPixels adds what it finds in them to a common collection. Subpaths that cross no
 * middle can get a single dot. The collection goes into the runs at the very end.
 */
#include "Graphics/Raster/ThinParts/ThinParts.h"

#include "Graphics/Raster/ThinParts/GapPixels.h"
#include "Graphics/Raster/ThinParts/OutlineCount.h"
#include "Graphics/Raster/ThinParts/Slices.h"

#include <algorithm>

namespace {

// Sums the cross products of a fan around the first point, which gives twice the signed area. The
// control points of curves count as corners, and fewer than three points give 0.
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
    return CrossColumns(subpath).count == 0 && CrossRows(subpath).count == 0;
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
        // Halved before they are added, so that the sum of two far coordinates still fits.
        pixels.Add(FixedFloor(left.x / 2 + right.x / 2), FixedFloor(top.y / 2 + bottom.y / 2));
    }
    return true;
}

// Testing the control points is enough for curves too, as a Bézier curve stays within the hull of
// its points.
bool IsWithin(const Outline& outline, const PVXRect16& window)
{
    const OutlineCount count(window);
    return outline.border.empty() && std::ranges::all_of(outline.path, [&](const PVXSegment& segment) {
               return count.IsInside(segment.Point());
           });
}

SideCounts CrossingsWithin(const Outline& outline, const PVXRect16& window)
{
    OutlineCount count(window);
    count.Add(outline.path);
    count.Add(outline.border);
    count.Close();
    return count.Crossings();
}

// Adds to `found` what the rows of the table have.
bool FindIn(const EdgeTable& table, GapPixels::Lines lines, const FilledOutline& filled, ScratchBlock& scratch,
            ThinPixels& found)
{
    Slices slices(scratch, table);
    return slices.Cut(filled.rule) && GapPixels(found.memory, slices, lines, filled.window).AddTo(found);
}

// An outline that lies wholly in the window can use the edges of the fill again. For others a new
// table is made over the whole plane.
bool FindInRows(const FilledOutline& filled, bool isWhole, ScratchBlock& scratch, ThinPixels& found)
{
    if (isWhole)
        return FindIn(filled.table, GapPixels::kRows, filled, scratch, found);
    EdgeTable table(scratch, kWholePlane);
    return table.Add(filled.outline) && FindIn(table, GapPixels::kRows, filled, scratch, found);
}

bool FindInColumns(const FilledOutline& filled, ScratchBlock& scratch, ThinPixels& found)
{
    EdgeTable table(scratch, kWholePlane);
    return table.AddExchanged(filled.outline) && FindIn(table, GapPixels::kColumns, filled, scratch, found);
}

} // namespace

bool AddThinParts(PVXRunSet& runs, const FilledOutline& filled, ScratchBlock& scratch)
{
    const auto& [outline, table, rule, window] = filled;
    const Crossings columns = CrossColumns(outline.path);
    const SideCounts crossings = {table.CrossingCount(), columns.count};
    if (outline.border.empty() && !columns.missesAll && crossings == SidesOfBlock(runs.Runs()))
        return true;
    const bool isWhole = IsWithin(outline, window);
    // A sliver that runs down between two columns of middles over 10 rows crosses those rows 20
    // times but gets no pixel from the fill, so it leaves 20 in inRows.
    const SideCounts gaps = (isWhole ? crossings : CrossingsWithin(outline, window)) - SidesOf(runs.Runs(), window);
    if (gaps.IsZero() && !columns.missesAll)
        return true;
    ThinPixels found(runs.Memory());
    // Rows come before columns, because they may still read the table of the fill, while the one
    // for columns is built in the scratch memory. The runs take the pixels last, after the steps
    // before have succeeded.
    return (gaps.inRows == 0 || FindInRows(filled, isWhole, scratch, found)) &&
           (gaps.inColumns == 0 || FindInColumns(filled, scratch, found)) &&
           (!columns.missesAll || AddDots(found.pixels, outline.path)) && found.AddEndGaps() &&
           found.pixels.AddTo(runs, window);
}
