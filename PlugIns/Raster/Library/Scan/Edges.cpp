#include "PlugIns/Raster/Library/Scan/Edges.h"

#include "PlugIns/Raster/Library/Scan/YSortList.h"

namespace {

constexpr int kY = 1;
constexpr double kSteepestSlope = 32767; // per row; anything steeper lasts no longer than a row or two
constexpr NiFixed kShortLine = kNiFixedOne / 4;

// Truncated deltas never carry a value past its end, so only rubbish can wrap around.
NiFixed Sum(NiFixed a, NiFixed b)
{
    return NiFixed(uint32_t(a) + uint32_t(b));
}

} // namespace

NiEdgeEnds::NiEdgeEnds(const float* from, const float* to, int size) : size(size), rising(to[kY] > from[kY])
{
    if (rising)
        std::swap(from, to);
    std::transform(from, from + size, top, NiToFixed);
    std::transform(to, to + size, bottom, NiToFixed);
}

void NiEdgeEnds::NiInterpAtRow(int row, NiFixed* values, NiFixed* deltas) const
{
    const double perUnit = 1 / (double(top[kY]) - bottom[kY]);
    const double below = double(top[kY]) - row * kNiFixedOne;
    for (int i = 0; i < size; ++i) {
        const double slope = (double(bottom[i]) - top[i]) * perUnit;
        values[i] = NiTruncate<NiFixed>(top[i] + below * slope);
        deltas[i] = std::abs(slope) <= kSteepestSlope ? NiFixed(slope * kNiFixedOne) : 0;
    }
    values[kY] = row * kNiFixedOne;
    deltas[kY] = -kNiFixedOne;
}

void PEN::Bump(NiFixed width)
{
    NiFixed* values = Values();
    const NiFixed* deltas = Deltas();
    values[0] = NiFixed(std::clamp<int64_t>(int64_t(values[0]) + deltas[0], 0, width));
    for (int i = 1, size = format.size; i < size; ++i)
        values[i] = Sum(values[i], deltas[i]);
    flags &= ~EDGE_OVERRIDDEN;
}

void LEN::Start(const NiEdgeEnds& ends, int row)
{
    std::copy_n(ends.top, kNiPositionSize, previous);
    if (NiFirstRowBelow(top.y) > row)
        ends.NiInterpAtRow(row + 1, previous, deltas);
    if (bottom.y > row * kNiFixedOne || int64_t(top.y) - bottom.y <= kShortLine) {
        std::copy_n(ends.bottom, kNiPositionSize, current);
        flags |= EDGE_FINISHED;
    } else {
        ends.NiInterpAtRow(row, current, deltas);
    }
}

void LEN::Bump(int row)
{
    std::copy_n(current, kNiPositionSize, previous);
    if (bottom.y > row * kNiFixedOne) {
        std::ranges::copy(std::initializer_list<NiFixed>{bottom.x, bottom.y, bottom.z}, current);
        flags |= EDGE_FINISHED;
    } else {
        std::ranges::transform(current, deltas, current, Sum);
    }
}
