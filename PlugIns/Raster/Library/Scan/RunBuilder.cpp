/*
 * Turns the runs and samples of a sample row, given from left to right, into pixels. Cover gathers
 * the shares of a pixel in `partial`; Emit writes colours straight to the output if the filter has
 * one tap, or else adds them, weighted, to the sums of up to two output rows. BeginRow must come
 * first and NiFillRowEnd last, which writes out a sum that is complete.
 */
#include "PlugIns/Raster/Library/Scan/RunBuilder.h"

#include <bit>

namespace {

constexpr int kNearestFilter = 1, kFirstBlendingFilter = 3;
constexpr int kCoverageSteps = 16;
constexpr int kMostTaps = 7;

// The weights of a filter add up to 1, so an even colour keeps its value.
constexpr float kRowWeights[][kMostTaps] = {
    {1 / 4.f, 2 / 4.f, 1 / 4.f},
    {1 / 8.f, 3 / 8.f, 3 / 8.f, 1 / 8.f},
    {1 / 16.f, 2 / 16.f, 3 / 16.f, 4 / 16.f, 3 / 16.f, 2 / 16.f, 1 / 16.f},
};

// The share of its pixel that lies left of x.
float CoveredBefore(NiFixed x)
{
    // Rounded down to a sixteenth: 5.3 gives 4/16.
    return float(x % kNiFixedOne / (kNiFixedOne / kCoverageSteps)) / kCoverageSteps;
}

} // namespace

bool NiRunBuilder::Init()
{
    return grid.taps == 1 || (sums[0].colors.Resize(grid.width) && sums[1].colors.Resize(grid.width));
}

void NiRunBuilder::BeginFrame()
{
    for (Sum& sum : sums)
        Finish(sum, nullptr);
}

void NiRunBuilder::BeginRow(int row)
{
    sampleRow = row;
    pixels = NiRowBufferOf(output);
    lastX = 0;
    partial = NiColorLanes{};
    if (grid.taps == 1)
        return;
    // A sample row can serve two output rows, whose parity differs, so they never share a sum.
    // With 3 taps and a step of 2, sample row 4 is the last tap of output row 1 and the first of
    // row 2.
    const int later = row / grid.step;
    for (int outputRow : {later - 1, later}) {
        const int tap = row - outputRow * grid.step;
        const bool takes = tap < grid.taps && grid.Wants(outputRow);
        sums[outputRow & 1].weight = takes ? kRowWeights[grid.filterType - kFirstBlendingFilter][tap] : 0;
    }
}

inline void NiRunBuilder::Sum::Add(int column, int count, NiColorLanes color)
{
    first = std::min(first, column);
    end = std::max(end, column + count);
    color *= weight;
    for (NiColor& sum : std::span(&colors[column], count))
        sum = std::bit_cast<NiColor>(NiLanesOf(sum) + color);
}

inline void NiRunBuilder::Sum::AddEach(int column, std::span<const NiColorSample> samples)
{
    first = std::min(first, column);
    end = std::max(end, column + int(samples.size()));
    const float share = weight;
    for (NiColor* sum = &colors[column]; const NiColorSample& sample : samples) {
        *sum = std::bit_cast<NiColor>(NiLanesOf(*sum) + NiLanesOf(sample.color) * share);
        ++sum;
    }
}

inline void NiRunBuilder::Emit(int column, int count, NiColorLanes color)
{
    if (grid.taps == 1) {
        if (pixels)
            NiOutputRun(pixels + column, color, count);
        return;
    }
    for (Sum& sum : sums)
        if (sum.weight != 0)
            sum.Add(column, count, color);
}

void NiRunBuilder::Cover(NiColorLanes color, NiFixed x0, NiFixed x1)
{
    int column = x0 / kNiFixedOne;
    const int endColumn = x1 / kNiFixedOne;
    const float before = CoveredBefore(x0), after = CoveredBefore(x1);
    if (endColumn == column) {
        partial += color * (after - before);
        return;
    }
    // A run from 2.25 to 4.5 completes pixel 2 with three quarters of its colour, fills pixel 3
    // and leaves half for pixel 4. The nearest filter doesn't blend: a pixel takes the colour of
    // the run that covers its right end.
    if (before > 0 && grid.filterType != kNearestFilter)
        Emit(column++, 1, partial + color * (1 - before));
    if (endColumn > column && !NiIsBlank(color))
        Emit(column, endColumn - column, color);
    partial = color * after;
}

void NiRunBuilder::SkipTo(NiFixed x)
{
    // The gap is covered with blank, so that a pixel the last run left partly covered is still
    // emitted.
    if (x > lastX)
        Cover(NiColorLanes{}, lastX, x);
}

void NiRunBuilder::Run(const NiColor& color, NiFixed x0, NiFixed x1)
{
    SkipTo(x0);
    Cover(NiLanesOf(color), x0, x1);
    lastX = x1;
}

void NiRunBuilder::WholePixels(const NiColorSample* samples, int column, int count)
{
    SkipTo(column * kNiFixedOne);
    if (grid.taps == 1) {
        for (int i = 0; i < count; ++i)
            Emit(column + i, 1, NiLanesOf(samples[i].color));
    } else {
        for (Sum& sum : sums)
            if (sum.weight != 0)
                sum.AddEach(column, {samples, size_t(count)});
    }
    lastX = (column + count) * kNiFixedOne;
    partial = NiColorLanes{};
}

void NiRunBuilder::NiFillRowEnd()
{
    SkipTo(grid.width * kNiFixedOne);
    if (const int completed = grid.Completes(sampleRow); completed >= 0)
        Finish(sums[completed & 1], pixels);
}

void NiRunBuilder::Finish(Sum& sum, NiPixel* destination)
{
    for (int column = sum.first; column < sum.end; ++column) {
        // Cleared while read, so that the next output row of the same parity starts from nothing;
        // without a destination the sum is only emptied.
        const NiColorLanes color = NiLanesOf(std::exchange(sum.colors[column], {}));
        if (destination)
            NiOutputRun(destination + column, color, 1);
    }
    sum.first = INT32_MAX;
    sum.end = 0;
}
