/*
 * Turns outlines in device coordinates into runs. Upright rectangles go straight to pixel bounds;
 * other fills become edges in the caller's scratch block, from which one of three fillers writes
 * the runs. Unbroken fills do this in a window one pixel wider, add the thin parts and cut the
 * result back. Two tests tell a caller that a path or its stroke is a plain rectangle or frame,
 * and SetFrame writes such a frame without edges.
 */
#include "Graphics/Raster/ScanConvert.h"

#include "Graphics/Raster/BorderGrid.h"
#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/RowPairs.h"
#include "Graphics/Raster/SpanWriter.h"
#include "Graphics/Raster/Strokes/Pen.h"
#include "Graphics/Raster/Strokes/Stroker.h"
#include "Graphics/Raster/Strokes/ThinLines.h"
#include "Graphics/Raster/Sweep.h"
#include "Graphics/Raster/ThinParts/ThinParts.h"

namespace {

// Both spans are views: path into the source, border into this object's own array. So the source
// must outlive it unchanged, and a copy would still point at the array of the first.
struct ClosedOutline : Outline {
    explicit ClosedOutline(const PVXPath& source)
    {
        path = {source.Segments(), size_t(source.SegmentCount())};
        border = {segments, size_t(source.BorderSegments(segments))};
    }

    PVXSegment segments[PVXPath::kMostBorderSegments];
};

// An outline that is huge gets its room at once, or is refused before its edges are made: growing would copy them again
// and again. So many edges are always swept.
bool ReserveForMany(const EdgeTable& table, ScratchBlock& scratch, std::span<const PVXSegment> path)
{
    constexpr int32_t kMany = 1 << 16;
    if (path.size() < size_t(kMany))
        return true;
    const int32_t lines = table.CountLines(path);
    return lines < kMany || scratch.Reserve(size_t(lines) * (sizeof(PVXEdge) + Sweep::kRoomForEdge));
}

bool FillOutline(const Outline& outline, EdgeTable& table, ScratchBlock& scratch, PVXFillRule rule,
                 const PVXRect16& bounds, PVXRunSet& runs)
{
    if (!ReserveForMany(table, scratch, outline.path) || !table.Add(outline))
        return false;
    if (table.Count() == 0)
        return runs.SetRectangle(kNoPixels);
    const RowPairs pairs(table, bounds);
    BorderGrid grid(table, bounds, rule);
    const bool paired = pairs.Suits(), intricate = grid.Suits();
    const size_t edgeSize = size_t(table.Count()) * sizeof(PVXEdge);
    const size_t otherRoom = intricate ? grid.RoomFor(rule) : Sweep::RoomFor(table);
    // The edges stay at the start of the scratch and a filler works behind them. Only one uses
    // that room at a time, so the larger demand is enough: 600 and 1000 bytes need 1000. Reserve
    // may move the block, so the room is located afterwards.
    if (!scratch.Reserve(edgeSize + std::max(paired ? pairs.Room() : 0, otherRoom)))
        return false;
    PVXRunArray* array = runs.Prepare(Sweep::MostRunBytes(table, bounds));
    if (!array)
        return false;
    void* room = scratch.At<void>(edgeSize);
    // A false answer is no failure here: the grid or the sweep then starts over from the edges, in
    // the same room and array.
    if (paired && pairs.Fill(room, *array))
        return true;
    if (intricate)
        grid.Fill(rule, room, *array);
    else
        Sweep(table, room, bounds, *array).Run(rule);
    return true;
}

// An upright rectangle drawn corner after corner.
inline bool IsUprightRectangle(const PVXSegment* s, int32_t count)
{
    // The close goes first, then a fifth point that repeats the start, so six segments ending in
    // both shrink to the four corners.
    if (count > 0 && s[count - 1].kind == kClosePath)
        --count;
    if (count == 5 && s[4].kind == kLineTo && s[4].Point() == s[0].Point())
        --count;
    if (count != 4 || s[0].kind != kMoveTo || s[1].kind != kLineTo || s[2].kind != kLineTo || s[3].kind != kLineTo)
        return false;
    return (s[0].x == s[1].x && s[1].y == s[2].y && s[2].x == s[3].x && s[3].y == s[0].y) ||
           (s[0].y == s[1].y && s[1].x == s[2].x && s[2].y == s[3].y && s[3].x == s[0].x);
}

// Half-open on centres: an extent from 0.25 to 2.5 gives pixels 0 and 1, as the centre of pixel 2
// lies on the right edge. The clamp needs bounds that are not empty, which the callers see to.
inline PVXRect16 PixelsBetween(PVXPoint a, PVXPoint b, const PVXRect16& bounds)
{
    const auto column = [&](Fixed x) { return int16_t(std::clamp<int32_t>(FirstCentreFrom(x), bounds.x0, bounds.x1)); };
    const auto row = [&](Fixed y) { return int16_t(std::clamp<int32_t>(FirstCentreFrom(y), bounds.y0, bounds.y1)); };
    const PVXRect16 rect = {column(std::min(a.x, b.x)), row(std::min(a.y, b.y)), column(std::max(a.x, b.x)),
                            row(std::max(a.y, b.y))};
    return rect.IsEmpty() ? kNoPixels : rect;
}

PVXRect16 WithNeighbours(const PVXRect16& pixels)
{
    const auto within = [](int32_t value) { return int16_t(std::clamp(value, -kDeviceLimit, kDeviceLimit)); };
    return {within(pixels.x0 - 1), within(pixels.y0 - 1), within(pixels.x1 + 1), within(pixels.y1 + 1)};
}

// At least one in both directions.
PVXRect16 UnbrokenPixelsBetween(PVXPoint a, PVXPoint b, const PVXRect16& bounds)
{
    // No width or no height means no area, and that gets no pixel even here.
    if (a.x == b.x || a.y == b.y)
        return kNoPixels;
    // An extent without a centre becomes the pixel that holds its middle: 2.6 to 2.9 has its
    // middle at 2.75 and gives pixel 2. Halving before adding keeps the sum in range.
    const auto widen = [](Fixed& from, Fixed& to) {
        if (FirstCentreFrom(from) != FirstCentreFrom(to))
            return;
        from = FixedFloor(from / 2 + to / 2) * kFixedOne;
        to = from + kFixedOne;
    };
    widen(a.x, b.x);
    widen(a.y, b.y);
    return PixelsBetween(a, b, bounds);
}

bool Convert(PVXRunSet& runs, const Outline& outline, PVXFillRule rule, const PVXRect16& bounds, void*& scratchSlot)
{
    const PVXSegment* const segments = outline.path.data();
    const int32_t count = int32_t(outline.path.size());
    ScratchBlock scratch(scratchSlot, runs.Memory());
    if (bounds.IsEmpty())
        return runs.SetRectangle(kNoPixels);
    if (rule == kThinLines)
        return ConvertThinLines(runs, segments, count, bounds, scratch);
    // With border segments the four corners are not the whole outline, so it has to go through the
    // edges.
    if (outline.border.empty() && IsUprightRectangle(segments, count))
        return runs.SetRectangle(PixelsBetween(segments[0].Point(), segments[2].Point(), bounds));
    EdgeTable table(scratch, bounds);
    return FillOutline(outline, table, scratch, rule, bounds, runs);
}

} // namespace

bool ScanConvertSegments(PVXRunSet& runs, const PVXSegment* segments, int32_t count, PVXFillRule rule,
                         const PVXRect16& bounds, void*& scratch)
{
    const bool done = Convert(runs, {{segments, size_t(count)}, {}}, rule, bounds, scratch);
    // The scratch can fail before the set is touched, when it still holds its old value and counts
    // as valid.
    if (!done)
        runs.Invalidate();
    return done;
}

bool ScanConvertPath(PVXRunSet& runs, const PVXPath& path, PVXFillRule rule, const PVXRect16& bounds, void*& scratch)
{
    const ClosedOutline outline(path);
    const bool done = Convert(runs, outline, rule, bounds, scratch);
    if (!done)
        runs.Invalidate();
    return done;
}

bool ScanConvertUnbroken(PVXRunSet& runs, const PVXPath& path, PVXFillRule rule, const PVXRect16& bounds,
                         void*& scratchSlot)
{
    const ClosedOutline outline(path);
    if (bounds.IsEmpty())
        return runs.SetRectangle(kNoPixels);
    if (outline.border.empty() && IsUprightRectangle(path.Segments(), path.SegmentCount()))
        return runs.SetRectangle(UnbrokenPixelsBetween(path.Segments()[0].Point(), path.Segments()[2].Point(), bounds));
    const PVXRect16 window = WithNeighbours(bounds);
    ScratchBlock scratch(scratchSlot, runs.Memory());
    EdgeTable table(scratch, window);
    PVXRunArray inside;
    inside.SetRectangle(bounds);
    const bool done = FillOutline(outline, table, scratch, rule, window, runs) &&
                      AddThinParts(runs, {outline, table, rule, window}, scratch) &&
                      (runs.IsEmpty() || bounds.Contains(runs.Bounds()) || runs.Intersect(inside));
    // After a failure the set may be half done, so the plain conversion replaces it, or
    // invalidates it if memory is short again.
    return done || ScanConvertPath(runs, path, rule, bounds, scratchSlot);
}

bool IsRectangleOfPixels(const PVXPath& path, bool unbroken, PVXRect16& pixels)
{
    const PVXSegment* const segments = path.Segments();
    PVXSegment border[PVXPath::kMostBorderSegments];
    if (!IsUprightRectangle(segments, path.SegmentCount()) || path.BorderSegments(border) > 0)
        return false;
    const auto between = unbroken ? UnbrokenPixelsBetween : PixelsBetween;
    pixels = between(segments[0].Point(), segments[2].Point(), kWholePlane);
    return true;
}

bool IsFrameOfPixels(const PVXPath& path, const PVXStrokeBlock& stroke, PVXRect16& outer, PVXRect16& hole)
{
    constexpr Fixed kSquareMiter = kFixedOne * 3 / 2; // safely more than the root of 2
    const PVXSegment* const s = path.Segments();
    const int32_t count = path.SegmentCount();
    // An open path has two ends where the last corner should be. At a right angle the miter is the
    // root of 2 times the line width, so a limit below that would cut the corners off.
    if (!IsUprightRectangle(s, count) || s[count - 1].kind != kClosePath || stroke.join != kMiterJoin ||
        stroke.miterLimit < kSquareMiter)
        return false;
    const Pen pen(stroke);
    const int64_t x0 = std::min(s[0].x, s[2].x), y0 = std::min(s[0].y, s[2].y);
    const int64_t x1 = std::max(s[0].x, s[2].x), y1 = std::max(s[0].y, s[2].y);
    if ((pen.LongAxis().x != 0 && pen.LongAxis().y != 0) || std::min(x1 - x0, y1 - y0) < kFixedOne)
        return false;
    const PVXExactPoint reach = pen.ToDevice({1, 1}); // its axes are those of the device
    const int64_t dx = FixedFromUnits(std::fabs(reach.x)), dy = FixedFromUnits(std::fabs(reach.y));
    const auto at = [](int64_t x, int64_t y) { return PVXPoint{SaturateToFixed(x), SaturateToFixed(y)}; };
    outer = PixelsBetween(at(x0 - dx, y0 - dy), at(x1 + dx, y1 + dy), kWholePlane);
    // The stroke reaches dx inwards from both sides: between 10 and 20 with dx = 3 the hole goes
    // from 13 to 17, and with dx = 5 the sides meet and none is left.
    const bool isOpen = 2 * dx < x1 - x0 && 2 * dy < y1 - y0;
    hole = isOpen ? PixelsBetween(at(x0 + dx, y0 + dy), at(x1 - dx, y1 - dy), kWholePlane) : kNoPixels;
    return true;
}

bool SetFrame(PVXRunSet& runs, PVXRect16 outer, PVXRect16 hole, const PVXRect16& bounds)
{
    constexpr int64_t kRowSize = 5 * sizeof(int16_t); // with two spans
    IntersectRects(outer, bounds, outer);
    if (!IntersectRects(hole, outer, hole))
        return runs.SetRectangle(outer);
    PVXRunArray* const array = runs.Prepare(int64_t(sizeof(PVXRunArray)) + outer.Height() * kRowSize);
    if (!array)
        return false;
    SpanWriter writer(*array, outer.y0);
    // AddSameRows writes its first row before it looks at the count, so a count of zero must not
    // get there. Rows without pairs are skipped instead.
    const auto addRows = [&writer](int32_t count, const int16_t* first, const int16_t* end) {
        if (count == 0 || first == end)
            writer.SkipRows(count);
        else
            writer.AddSameRows(count, int32_t(end - first) / 2, [=](int16_t* pairs) { std::copy(first, end, pairs); });
    };
    // Beside the hole lie the spans from outer.x0 to hole.x0 and from hole.x1 to outer.x1. Where
    // clipping leaves one empty, its pair is left out: outer 5 to 10 with hole 5 to 7 keeps only 7
    // to 10.
    const int16_t whole[] = {outer.x0, outer.x1}, sides[] = {outer.x0, hole.x0, hole.x1, outer.x1};
    addRows(hole.y0 - outer.y0, whole, whole + 2);
    addRows(hole.Height(), sides + (outer.x0 < hole.x0 ? 0 : 2), sides + (hole.x1 < outer.x1 ? 4 : 2));
    addRows(outer.y1 - hole.y1, whole, whole + 2);
    writer.Finish();
    return true;
}
