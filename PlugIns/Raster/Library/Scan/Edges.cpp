/*
 * Computes what edges hold in a row by interpolating between their two ends. NiInterpAtRow gives
 * the values at one row and their change per row, in lanes of four where everything fits and one
 * by one otherwise. LEN::Start stores such results, and InRow and Before read them. Rows count
 * downwards, from a high firstRow to a lastRow that is no higher.
 */
#include "PlugIns/Raster/Library/Scan/Edges.h"

#include "PlugIns/Raster/Library/Scan/YSortList.h"

#include <cstring>

namespace {

constexpr int kY = 1;
constexpr double kSteepestSlope = 32767; // per row; anything steeper lasts no longer than a row or two
constexpr NiFixed kShortLine = kNiFixedOne / 4;

// Four values at a time; the last four may overlap those before. False, with rubbish written, when one does not fit.
constexpr int kLanes = 4;

#ifdef __x86_64__
__attribute__((target_clones("avx2", "default")))
#endif
bool
InterpolateLanes(const NiEdgeEnds& ends, double perUnit, double below, NiFixed* values, NiFixed* deltas)
{
    using Fixeds = NiFixed __attribute__((vector_size(kLanes * sizeof(NiFixed))));
    using Doubles = double __attribute__((vector_size(kLanes * sizeof(double))));
    using Mask = int64_t __attribute__((vector_size(kLanes * sizeof(int64_t))));
    Mask fits = {-1, -1, -1, -1};
    for (int i = 0, last = ends.size - kLanes; i < ends.size; i += kLanes) {
        // With six values the second round starts at 2 rather than 4 and does two of them again. A
        // size below four would lead before the arrays, so the caller checks it.
        i = std::min(i, last);
        Fixeds top, bottom;
        std::memcpy(&top, ends.top + i, sizeof top);
        std::memcpy(&bottom, ends.bottom + i, sizeof bottom);
        const Doubles start = __builtin_convertvector(top, Doubles);
        const Doubles slope = (__builtin_convertvector(bottom, Doubles) - start) * perUnit;
        const Doubles here = start + below * slope;
        // Comparisons with what is no number fail too, and one failure makes the caller redo all
        // values singly. A slope of 32767 times kNiFixedOne still fits into 32 bits.
        fits &= (slope <= kSteepestSlope) & (slope >= -kSteepestSlope) & (here <= INT32_MAX) & (here >= INT32_MIN);
        const Fixeds value = __builtin_convertvector(here, Fixeds);
        const Fixeds delta = __builtin_convertvector(slope * kNiFixedOne, Fixeds);
        std::memcpy(values + i, &value, sizeof value);
        std::memcpy(deltas + i, &delta, sizeof delta);
    }
    return (fits[0] & fits[1]) & (fits[2] & fits[3]);
}

} // namespace

NiEdgeEnds::NiEdgeEnds(const NiFixed* from, const NiFixed* to, int size)
    : size(size),
      rising(to[kY] > from[kY]),
      top(rising ? to : from),
      bottom(rising ? from : to)
{
}

void NiEdgeEnds::NiInterpAtRow(int row, NiFixed* values, NiFixed* deltas) const
{
    const double perUnit = 1 / (double(top[kY]) - bottom[kY]);
    // For a side from y 4.5 down to 0.5 that runs from x 0 to 2, x at row 4 is a quarter of a
    // sample and its delta half a sample.
    const double below = double(top[kY]) - row * kNiFixedOne;
    const bool isDone = size >= kLanes && InterpolateLanes(*this, perUnit, below, values, deltas);
    for (int i = 0; !isDone && i < size; ++i) {
        const double slope = (double(bottom[i]) - top[i]) * perUnit;
        values[i] = NiTruncate<NiFixed>(top[i] + below * slope);
        deltas[i] = std::abs(slope) <= kSteepestSlope ? NiFixed(slope * kNiFixedOne) : 0;
    }
    values[kY] = row * kNiFixedOne;
    deltas[kY] = -kNiFixedOne;
}

void LEN::Start(const NiEdgeEnds& ends, int row)
{
    firstRow = row;
    std::copy_n(ends.top, kNiPositionSize, above);
    std::copy_n(ends.bottom, kNiPositionSize, end);
    // The line began above its first row, so its place in the row before is interpolated instead
    // of being the top itself.
    if (NiFirstRowBelow(top.y) > row)
        ends.NiInterpAtRow(row + 1, above, deltas);
    lastRow = int64_t(top.y) - bottom.y <= kShortLine ? row : NiFirstRowBelow(bottom.y);
    // A line that ends in its first row leaves `start` unset, as InRow then returns `end`.
    if (lastRow < row)
        ends.NiInterpAtRow(row, start, deltas);
}

NiRowValues LEN::InRow(int row) const
{
    return row == lastRow ? NiRowValues{end, deltas, 0} : NiRowValues{start, deltas, uint32_t(firstRow - row)};
}

NiRowValues LEN::Before(int row) const
{
    return row == firstRow ? NiRowValues{above, deltas, 0} : InRow(row + 1);
}
