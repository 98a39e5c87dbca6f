/*
 * Keeps the last sample rows in a ring and weighs a square of their cells into an output pixel.
 * BeginRow empties the slot of the new row and lines up the ring from the oldest row to the
 * newest; colours are then added by their share of a cell. EndRow must follow before Filter or the
 * next row reads them, as it turns these weighed sums into plain colours. NiAAToBytes finally lays
 * the pixel over the row buffer.
 */
#include "PlugIns/Raster/Library/Scan/SampleBlock.h"

namespace {

constexpr int kFewestTaps = 3;
constexpr float kDarkest = 1e-5f; // below this sum two values have no contrast

constexpr float kKernels[][5][5] = {
    {{1, 1, 1}, {1, 2, 1}, {1, 1, 1}},
    {{1, 1, 1, 1}, {1, 3, 3, 1}, {1, 3, 3, 1}, {1, 1, 1, 1}},
    {{1, 1, 1, 1, 1}, {1, 2, 2, 2, 1}, {1, 2, 3, 2, 1}, {1, 2, 2, 2, 1}, {1, 1, 1, 1, 1}},
};

NiColorLanes Least(NiColorLanes a, NiColorLanes b)
{
    return a < b ? a : b;
}

NiColorLanes Greatest(NiColorLanes a, NiColorLanes b)
{
    return a > b ? a : b;
}

} // namespace

bool NiSampleBlock::Init()
{
    return std::all_of(rows, rows + grid.taps, [&](Row& row) { return row.cells.Resize(grid.width); });
}

void NiSampleBlock::BeginRow(int row)
{
    // After BeginFrame sampleRow is -2, so row 0 doesn't count as following it and has no row
    // above.
    above = row == sampleRow + 1 ? current : nullptr;
    sampleRow = row;
    current = &rows[row % grid.taps];
    for (int column = current->first; column < current->end; ++column)
        current->cells[column] = {};
    current->first = INT32_MAX;
    current->end = 0;
    // With 3 taps and row 7, this picks slots 2, 0 and 1, which are those of rows 5, 6 and 7.
    for (int tap = 0; tap < grid.taps; ++tap)
        block[tap] = rows[(row + 1 + tap) % grid.taps].cells.data();
}

bool NiSampleBlock::IsCalmAround(int column, float tolerance) const
{
    if (!above || column < 1 || column >= grid.width - 1)
        return false;
    const Cell* over = &above->cells[column];
    const Cell& left = current->cells[column - 1];
    if (over[-1].weight == 0 || over[0].weight == 0 || left.weight == 0)
        return false;
    // The left cell is in the current row, which EndRow has yet to divide by its weights.
    const NiColorLanes beside = left.weight < 1 ? left.color / left.weight : left.color;
    const NiColorLanes least = Least(Least(over[-1].color, over[0].color), Least(over[1].color, beside));
    const NiColorLanes greatest = Greatest(Greatest(over[-1].color, over[0].color), Greatest(over[1].color, beside));
    // The contrast is relative: at a tolerance of 0.01, 0.5 and 0.505 are calm, 0.5 and 0.52 are
    // not. Alpha is left out below.
    auto calm = (greatest - least <= (greatest + least) * tolerance) | (greatest + least < kDarkest);
    calm[kNiAlpha] = -1;
    return NiAll(calm);
}

void NiSampleBlock::EndRow()
{
    for (int column = current->first; column < current->end; ++column)
        if (Cell& cell = current->cells[column]; cell.weight > 0 && cell.weight < 1)
            cell.color /= cell.weight;
}

std::pair<int, int> NiSampleBlock::TouchedPixels() const
{
    int first = grid.width, end = 0;
    for (const Row& row : std::span(rows, grid.taps)) {
        // With step 2 and 3 taps, cell 4 alone gives pixels 1 and 2. If nothing was touched, end
        // stays 0 and the range is empty.
        first = std::min(first, row.first);
        end = std::max(end, row.end);
    }
    // A cell on the border between two pixels counts in both.
    return {std::max(grid.firstPixel, (first - 1) / grid.step),
            std::min(grid.endPixel, (end + grid.step - 1) / grid.step)};
}

NiSampleBlock::Pixel NiSampleBlock::Filter(int pixel) const
{
    const int taps = grid.taps;
    const auto& kernel = kKernels[taps - kFewestTaps];
    NiColorLanes color = {};
    float weights = 0, covered = 0;
    for (int row = 0; row < taps; ++row) {
        const Cell* cells = block[row] + pixel * grid.step;
        for (int i = 0; i < taps; ++i) {
            // Blank cells don't darken the colour; they lower the coverage, which is divided by
            // the full number of cells.
            if (NiIsBlank(cells[i].color))
                continue;
            color += cells[i].color * kernel[row][i];
            weights += kernel[row][i];
            covered += cells[i].weight;
        }
    }
    return {weights > 0 ? color / weights : color, covered / (taps * taps)};
}

void NiAAToBytes(const NiSampleBlock::Pixel& pixel, NiPixel& destination)
{
    constexpr float kAgainstRounding = 0.0001f;
    const NiColorLanes color = NiSaturate(pixel.color);
    // An opaque colour at coverage 0.25 leaves three quarters of the old value.
    const float coverage = std::min(pixel.coverage, 1.0f);
    const NiColorLanes old = {float(destination.r), float(destination.g), float(destination.b), float(destination.a)};
    const NiColorLanes sum =
        old * (1 - color[kNiAlpha] * coverage) + color * (kNiFullByte * coverage) + kAgainstRounding;
    destination = NiPixelOf(Least(sum, NiColorLanes{} + kNiFullByte));
}
