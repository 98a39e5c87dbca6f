#include "Graphics/Raster/ThinParts/GapPixels.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>
#include <utility>

namespace {

constexpr int32_t kWide = kFixedOne + kFixedOne / 4; // slices that are longer belong to a wide part
constexpr int32_t kNear = kFixedOne;                 // so far apart, slices of two lines can still be one part

// Where a crossing goes on, on the next line to this side.
int64_t Next(const Crossing& crossing, int side)
{
    return int64_t(crossing.at) + side * int64_t(crossing.step);
}

// The slices of a line that reach into this range.
std::span<const Slice> SlicesWithin(std::span<const Slice> line, int64_t left, int64_t right)
{
    const auto first = std::ranges::partition_point(line, [=](const Slice& s) { return s.end.at < left; });
    const auto end = std::find_if(first, line.end(), [=](const Slice& s) { return s.begin.at > right; });
    return {first, end};
}

// Whether the slice is the tip of a part that is a pixel wider on the next line to this side, and filled there: not two
// thin parts that meet in a corner.
bool IsTipOf(const Slice& slice, std::span<const Slice> next, int side)
{
    constexpr int64_t kWideAnyway = 2 * kFixedOne;
    const int64_t left = Next(slice.begin, side), right = Next(slice.end, side);
    const int64_t filled = std::min((right - left) / 2, kWideAnyway);
    return right - left >= 2 * slice.Width() &&
           std::ranges::any_of(SlicesWithin(next, left, right), [=](const Slice& s) { return s.Width() > filled; });
}

} // namespace

bool ThinPixels::AddEndGaps()
{
    tipCells.Sort();
    if (!pixels.Reserve(endGaps.Count()))
        return false;
    for (const auto& [pixel, cells] : std::span(endGaps.Data(), size_t(endGaps.Count()))) {
        if (!tipCells.Has(cells[0].x, cells[0].y) && !tipCells.Has(cells[1].x, cells[1].y))
            pixels.Add(pixel.x, pixel.y);
    }
    return true;
}

bool GapPixels::AddTo(ThinPixels& found)
{
    const auto mayBeGap = [this](const Slice& slice) { return MayBeGap(slice); };
    int32_t thinCount = 0;
    for (int32_t line = slices.Top(); line < slices.Bottom(); ++line)
        thinCount += int32_t(std::ranges::count_if(slices.Line(line), mayBeGap));
    if (!gaps.Reserve(thinCount) || !found.tipCells.Reserve(thinCount))
        return false;
    for (int32_t line = slices.Top(); line < slices.Bottom(); ++line)
        FindOn(line, found);
    if (gaps.IsEmpty())
        return true;
    if (!FindEnds() || !Prepare(found))
        return false;
    PixelSet& pixels = found.pixels;
    pixels.Sort();
    Gap* const end = gaps.Data() + gaps.Count();
    for (Gap *first = gaps.Data(), *next; first < end; first = next) {
        next = first + 1;
        while (next < end && next[-1].GoesOnIn(*next))
            ++next;
        const std::span run(first, next);
        ChooseForRun(run);
        LeaveSpaceBefore(run);
        if (run.size() == 1 && (first->above.isEmpty || first->below.isEmpty)) {
            found.endGaps.Add(AsEnd(*first));
            continue;
        }
        PutRun(run, pixels);
        CloseCorner(run.front(), -1, pixels);
        CloseCorner(run.back(), 1, pixels);
    }
    return true;
}

// Brings the gaps in order: those that follow one another between the same middles are beside each other. Where parts
// cross, a line may have two there.
bool GapPixels::Prepare(ThinPixels& found)
{
    constexpr int32_t kMostForGap = 3; // its own, and one at each end
    const int32_t lineCount = slices.Bottom() - slices.Top();
    if (!found.pixels.Reserve(gaps.Count() * kMostForGap) || !found.endGaps.Reserve(gaps.Count()) ||
        !thinEnds.Reserve(lineCount))
        return false;
    std::fill_n(thinEnds.Data(), lineCount, kNone);
    std::sort(gaps.Data(), gaps.Data() + gaps.Count(), [](const Gap& a, const Gap& b) {
        return std::tie(a.pixel, a.line, a.middle) < std::tie(b.pixel, b.line, b.middle);
    });
    return true;
}

// The serifs of an n are apart: where two parts end at each other, the first is a pixel shorter, if that leaves some.
void GapPixels::PutRun(std::span<const Gap> run, PixelSet& pixels) const
{
    bool hasMore = run.front().above.isWide;
    for (const Gap& gap : run) {
        const bool isBeforeSlot =
            &gap != &run.back() && ends.Has(gap.pixel, gap.line + 1) && beginnings.Has(gap.pixel, gap.line + 1);
        if (!isBeforeSlot || !hasMore)
            Put(pixels, gap.line, gap.Pixel());
        hasMore = !isBeforeSlot;
    }
}

// The cells that it comes from.
EndGap GapPixels::AsEnd(const Gap& gap) const
{
    const PVXPoint16 above = At(gap.line, gap.pixel), below = At(gap.line + 1, gap.pixel);
    return {At(gap.line, gap.Pixel()),
            {gap.above.isEmpty && !gap.below.isEmpty ? below : above,
             gap.below.isEmpty && !gap.above.isEmpty ? above : below}};
}

// There the outline turns back between the same two middles. Where one subpath ends and the next begins it may seem to,
// but hardly ever both ways at one place.
bool GapPixels::FindEnds()
{
    const std::span<const PVXEdge> edges = slices.Edges();
    for (size_t i = 1; i < edges.size(); ++i) {
        const PVXEdge &there = edges[i - 1], &back = edges[i];
        const bool isEnd = there.winding > back.winding;
        const auto lineOf = [isEnd](const PVXEdge& edge) { return isEnd ? edge.last : edge.first; };
        const auto pixelOf = [isEnd](const PVXEdge& edge) {
            return WholeColumn(isEnd ? edge.x + edge.step * (edge.last - 1 - edge.first) : edge.x);
        };
        if (there.winding == back.winding || lineOf(there) != lineOf(back) || pixelOf(there) != pixelOf(back))
            continue;
        PixelSet& turns = isEnd ? ends : beginnings;
        if (!turns.Reserve(1))
            return false;
        turns.Add(pixelOf(there), lineOf(there));
    }
    ends.Sort();
    beginnings.Sort();
    return true;
}

void GapPixels::FindOn(int32_t line, ThinPixels& found)
{
    const std::span<const Slice> all = slices.Line(line);
    for (const Slice& slice : all) {
        if (!MayBeGap(slice))
            continue;
        const int32_t pixel = slice.FirstPixel();
        const Slice* const before = &slice > &all.front() ? &slice - 1 : nullptr;
        const Slice* const behind = &slice < &all.back() ? &slice + 1 : nullptr;
        if ((before && before->EndPixel() == pixel && !before->IsBetweenMiddles()) ||
            (behind && behind->FirstPixel() == pixel && !behind->IsBetweenMiddles()))
            continue;
        constexpr int32_t kToPixel = kFixedHalf - 1; // takes the move by kToFirstPixel back
        const int32_t middle = int32_t((int64_t(slice.begin.at) + slice.end.at) / 2) - kToPixel;
        const View above = Look(slice, line, -1), below = Look(slice, line, 1);
        const bool endsAbove = above.isEmpty && IsTipOf(slice, slices.Line(line + 1), 1);
        const bool endsBelow = below.isEmpty && IsTipOf(slice, slices.Line(line - 1), -1);
        if (endsAbove || endsBelow) {
            Put(found.tipCells, endsAbove ? line : line + 1, pixel);
            continue;
        }
        const bool isInside = before && behind;
        gaps.Add({line, pixel, middle, slice.begin.step / 2 + slice.end.step / 2, above, below, isInside,
                  isInside && before->EndPixel() >= pixel - 1, isInside && behind->FirstPixel() == pixel + 1, false});
    }
}

GapPixels::View GapPixels::Look(const Slice& gap, int32_t line, int side) const
{
    const int64_t left = std::min<int64_t>(gap.begin.at, Next(gap.begin, side)) - kNear;
    const int64_t right = std::max<int64_t>(gap.end.at, Next(gap.end, side)) + kNear;
    const int32_t pixel = gap.FirstPixel();
    View view;
    for (const Slice& slice : SlicesWithin(slices.Line(line + side), left, right)) {
        view.isEmpty = false;
        view.isWide = view.isWide || slice.Width() > kWide;
        view.before = view.before || slice.FirstPixel() < pixel;
        view.behind = view.behind || slice.EndPixel() > pixel;
    }
    return view;
}

// Gaps one below the other, that end in other parts of the shape, or nowhere.
void GapPixels::ChooseForRun(std::span<Gap> run) const
{
    const auto goTo = [run](bool isBehind) {
        for (Gap& gap : run)
            gap.isBehind = isBehind;
    };
    // A bar between two others leaves the space open that would vanish.
    const bool closesBefore = std::ranges::any_of(run, &Gap::closesBefore);
    if (closesBefore != std::ranges::any_of(run, &Gap::closesBehind))
        return goTo(closesBefore);

    const View &above = run.front().above, &below = run.back().below;
    const auto isPlain = [](const View& view) { return view.isEmpty || view.isWide; };
    const bool before = (above.before && !above.behind) || (below.before && !below.behind);
    const bool behind = (above.behind && !above.before) || (below.behind && !below.before);
    // Beside wide parts they keep to the side of these, as a serif does to the end of its stem. But the bar of an e,
    // which closes its eye or the space below, leaves the eye open.
    if (isPlain(above) && isPlain(below) && before != behind)
        return goTo(closesBefore ? before : behind);
    for (Gap& gap : run)
        gap.isBehind = IsMiddleBehind(gap);
    FlattenBumps(run);
}

// A bar leaves the space open to a thin part before it, too: to the pixel that this chose by itself. If it went by the
// one that this got in the end, pixels might depend on others far away.
void GapPixels::LeaveSpaceBefore(std::span<Gap> run)
{
    bool closes = false;
    for (const Gap& gap : run)
        closes |= std::exchange(thinEnds[gap.line - slices.Top()], gap.Pixel() + 1) == gap.pixel - 1 && gap.isInside;
    if (!closes || std::ranges::any_of(run, &Gap::closesBehind))
        return;
    for (Gap& gap : run)
        gap.isBehind = true;
}

// A middle on the border of both pixels counts as behind it. But on a line of 45 degrees, columns then have to choose
// the pixel that rows choose.
bool GapPixels::IsMiddleBehind(const Gap& gap) const
{
    constexpr int32_t kBorder = kFixedOne / 256;
    const bool isBeforeInRows = lines == kColumns && gap.step > kFixedOne - kBorder;
    return gap.middle - gap.pixel * kFixedOne > (isBeforeInRows ? kBorder : -kBorder);
}

// Where an arc only just reaches the next pixels, one or two of them would stand out like a dot.
void GapPixels::FlattenBumps(std::span<Gap> run)
{
    constexpr size_t kLongest = 2;
    constexpr int32_t kJust = kFixedOne / 8;
    const auto reachesFar = [](const Gap& gap) { return std::abs(gap.middle - gap.pixel * kFixedOne) > kJust; };
    const auto isOnlyOn = [](const View& view, bool behind) {
        return behind ? view.behind && !view.before : view.before && !view.behind;
    };
    for (size_t first = 0, next; first < run.size(); first = next) {
        const bool side = run[first].isBehind;
        next = first + 1;
        while (next < run.size() && run[next].isBehind == side)
            ++next;
        if (next - first > kLongest || reachesFar(run[first]) || reachesFar(run[next - 1]))
            continue;
        if ((first > 0 || isOnlyOn(run.front().above, !side)) &&
            (next < run.size() || isOnlyOn(run.back().below, !side)))
            for (size_t i = first; i < next; ++i)
                run[i].isBehind = !side;
    }
}

// Where a thin part ends at one that crosses it, their pixels may meet at a corner only.
void GapPixels::CloseCorner(const Gap& gap, int side, PixelSet& pixels) const
{
    if (!(side < 0 ? gap.above : gap.below).isEmpty)
        return;
    const int32_t pixel = gap.Pixel(), line = gap.line + side;
    const auto turns = [&](int way) { return Has(pixels, line, pixel + way) && !Has(pixels, gap.line, pixel + way); };
    if ((int64_t(gap.middle) + side * gap.step) >> 16 == pixel && (turns(-1) || turns(1)))
        Put(pixels, line, pixel);
}
