/*
 * Applies small corrections to points or control values: deltas that act at one size only, and
 * stems that must cover a given number of pixel centres. The delta instructions share one search
 * through the pairs on the stack, and differ in their range of sizes and in what they change. The
 * stem instruction measures two points, picks the end to move, and drags that end's neighbours
 * with it.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

// ---- Exceptions for single sizes

constexpr int kSizesOfADelta = 16;

// On the stack lie pairs of an argument and what it is for, sorted by the size in the argument's upper four bits.
template<class Apply>
void ApplyDeltas(State& s, int firstSize, Apply apply)
{
    // The pairs leave the stack even when the size is out of range, so that the next instruction
    // finds its own operands.
    const size_t pairs = static_cast<uint32_t>(s.Pop());
    const std::span<const int32_t> entries(s.Drop(2 * pairs), 2 * pairs);
    // With a delta base of 9 and 12 pixels per em, the size is 3 for the first range and -13 for
    // the second, which then does nothing.
    const int32_t size = s.PixelsPerEm() - s.parameters.deltaBase - firstSize;
    if (size < 0 || size >= kSizesOfADelta)
        return;

    const auto sizeAt = [&](size_t at) { return entries[at] >> 4 & 15; };
    const auto even = [](size_t count) { return count & ~size_t{1}; };
    size_t at = 0;
    // The stride counts entries, not pairs, and stays even so that `at` keeps to arguments. A jump
    // needs a strictly smaller size there, so no entry of the wanted size is skipped.
    for (size_t stride = even(pairs); stride > 2; stride = even(stride / 2)) {
        if (sizeAt(at + stride) < size)
            at += stride;
    }
    for (; at < entries.size() && sizeAt(at) <= size; at += 2) {
        // Codes 0 to 7 give -8 to -1, and codes 8 to 15 give 1 to 8. At a delta shift of 3, code 8
        // is an eighth of a pixel and code 0 a whole pixel back.
        const int32_t code = entries[at] & 15, steps = code < 8 ? code - 8 : code - 7; // there is no step of 0
        if (sizeAt(at) == size)
            apply(entries[at + 1], steps * kPixel >> s.parameters.deltaShift);
    }
}

template<int range>
void DeltaOfPoints(State& s)
{
    ApplyDeltas(s, range * kSizesOfADelta,
                [&](int32_t point, F26Dot6 change) { s.Move(CheckedAt(s.zp0->points, point), change); });
}

template<int range>
void DeltaOfControlValues(State& s)
{
    // The change is made in the global table, so it outlives this program.
    ApplyDeltas(s, range * kSizesOfADelta,
                [&](int32_t index, F26Dot6 change) { CheckedAt(s.global.controlValues, index) += change; });
}

// ---- A stem one pixel wider or narrower

struct StemAxis {
    int32_t ScalerVector::*coordinate;
    TouchFlag touch;
};

// The neighbours along the contour that the point would pass go with it.
void DragAlongContour(State& s, int32_t index, F26Dot6 move, const StemAxis& axis)
{
    const Zone& zone = *s.zp0;
    const auto contour =
        std::ranges::find_if(zone.contours, [&](const ZoneContour& each) { return index <= each.end; });
    // A point beyond the last contour counts as a contour of its own and moves alone.
    const ZoneContour around = contour == zone.contours.end() ? ZoneContour{index, index} : *contour;
    const std::span<ZonePoint> points = zone.PointsOf(around);
    s.Spend(zone.contours.size() + points.size());

    const F26Dot6 from = zone.points[index].current.*axis.coordinate, to = from + move;
    const auto drag = [&](size_t at) {
        ZonePoint& point = points[at % points.size()];
        F26Dot6& place = point.current.*axis.coordinate;
        // For a move from 100 to 130, a neighbour at 110 is taken to 130, while one at 140 ends
        // the drag. Neighbours at 100 go too, which keeps a straight edge straight.
        if (place < std::min(from, to) || place > std::max(from, to))
            return false;
        place = to;
        point.touched |= axis.touch;
        return true;
    };
    const size_t count = points.size(), own = index - around.start;
    drag(own);
    // This walk stops short of the point just before the start, which the walk backwards takes
    // first.
    for (size_t step = 1; step + 1 < count && drag(own + step);)
        ++step;
    for (size_t step = 1; step < count && drag(own + count - step);)
        ++step;
}

// One end is moved just past the nearest centre of a pixel.
void AdjustOneStem(State& s, int32_t wantedPixels, const StemAxis& axis)
{
    const int32_t first = s.Pop(), second = s.Pop();
    const auto placeOf = [&](int32_t index) { return CheckedAt(s.zp0->points, index).current.*axis.coordinate; };
    const bool firstIsLow = placeOf(first) <= placeOf(second);
    const int32_t lowPoint = firstIsLow ? first : second, highPoint = firstIsLow ? second : first;
    const F26Dot6 low = placeOf(lowPoint), high = placeOf(highPoint);

    // The first pixel has its centre at or above the low end, the last one at or below the high
    // end. For a stem from 20 to 150 they begin at 0 and 64, so 2 centres are covered.
    const F26Dot6 firstPixel = FloorToPixel(low + kHalfPixel - 1), lastPixel = FloorToPixel(high - kHalfPixel);
    const int32_t pixels = RoundToPixel(high - firstPixel) / kPixel;
    if (pixels == wantedPixels)
        return;
    const bool isTooWide = pixels > wantedPixels;
    // In that example, one wanted pixel means moving 20 to 33 or 150 to 95, just past a centre;
    // three mean -32 or 160, right on one. A greater difference is still changed by one pixel
    // only.
    const F26Dot6 lowMove = (isTooWide ? firstPixel + kHalfPixel + 1 : firstPixel - kHalfPixel) - low;
    const F26Dot6 highMove = (isTooWide ? lastPixel + kHalfPixel - 1 : lastPixel + kPixel + kHalfPixel) - high;
    const bool movesLow = s.opcode == kAdjustFirstEnd ? firstIsLow : Magnitude(lowMove) <= Magnitude(highMove);
    DragAlongContour(s, movesLow ? lowPoint : highPoint, movesLow ? lowMove : highMove, axis);
}

void AdjustStemWidth(State& s)
{
    // An oblique freedom vector counts as x.
    const StemAxis axis =
        s.freedom.x ? StemAxis{&ScalerVector::x, kTouchedInX} : StemAxis{&ScalerVector::y, kTouchedInY};
    // A control value that rounds to 0 still asks for one pixel, so that the stem doesn't vanish.
    const int32_t wantedPixels = std::max(RoundToPixel(s.ReadControlValue(s.Pop())) / kPixel, 1);
    s.Loop([&] { AdjustOneStem(s, wantedPixels, axis); });
}

constexpr InstructionEntry kInstructions[] = {
    {kDELTAP1, DeltaOfPoints<0>},           {kDELTAP2, DeltaOfPoints<1>},        {kDELTAP3, DeltaOfPoints<2>},
    {kDELTAC1, DeltaOfControlValues<0>},    {kDELTAC2, DeltaOfControlValues<1>}, {kDELTAC3, DeltaOfControlValues<2>},
    {kAdjustNearerEnd, AdjustStemWidth, 2},
};

} // namespace

InstructionList ExceptionInstructions()
{
    return kInstructions;
}
