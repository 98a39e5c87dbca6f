/*
 * Derives from the filter type how many samples a pixel takes, how large the picture is in samples
 * and which part of it is wanted. NiOutputDescInit has to succeed first, as the other methods rely
 * on the steps, taps and window that it sets. Where taps exceed the step, neighbouring output rows
 * share sample rows, which Draws and Completes take into account.
 */
#include "PlugIns/Raster/Library/Scan/SampleGrid.h"

namespace {

struct FilterShape {
    int step, taps;
    bool supersampled;
};

// No shape has more taps than twice its step, so a sample row serves two output rows at most;
// Draws depends on that.
constexpr FilterShape kShapes[NiSampleGrid::kGreatestFilterType] = {
    {1, 1, false}, {1, 1, false}, {2, 3, false}, {3, 4, false}, {4, 7, false}, {2, 3, true}, {3, 4, true}, {4, 5, true},
};

constexpr int kMostSamples = INT16_MAX;

bool WindowFits(int start, int length, int side)
{
    return start >= 0 && length >= 1 && start + length <= side;
}

} // namespace

NiStatus NiSampleGrid::NiOutputDescInit(RasterOutputDesc& output)
{
    const bool cropped = output.flags & OUTPUT_CROPPED;
    if (cropped && !(WindowFits(output.windowX, output.windowWidth, output.width) &&
                     WindowFits(output.windowY, output.windowHeight, output.height)))
        return INVALID_CROP_WINDOW;
    if (output.filterType < kLeastFilterType || output.filterType > kGreatestFilterType)
        return INVALID_FILTER_TYPE;

    const FilterShape& shape = kShapes[output.filterType - kLeastFilterType];
    filterType = output.filterType;
    step = shape.step;
    taps = shape.taps;
    supersampled = shape.supersampled;
    flags = output.flags;
    const int rowOverlap = taps - step;
    const int columnOverlap = supersampled ? rowOverlap : 0;
    columnStep = supersampled ? step : 1;
    // A side of 100 pixels with step 2 and 3 taps needs 201 samples, the last one for the overlap.
    width = output.width * columnStep + columnOverlap;
    height = output.height * step + rowOverlap;
    if (output.width < 1 || output.height < 1 || width > kMostSamples || height > kMostSamples)
        return INVALID_ARGUMENT;

    firstRow = cropped ? output.windowY : 0;
    endRow = cropped ? firstRow + output.windowHeight : output.height;
    firstPixel = cropped ? output.windowX : 0;
    endPixel = cropped ? firstPixel + output.windowWidth : output.width;
    left = firstPixel * columnStep * kNiFixedOne;
    right = (endPixel * columnStep + columnOverlap) * kNiFixedOne;
    if (cropped) {
        // These rows count from the bottom. For a height of 21, step 2 and 3 taps, output rows 2
        // to 4 give 10 and 17.
        output.windowRows[0] = int16_t(height - (endRow * step + rowOverlap));
        output.windowRows[1] = int16_t(height - firstRow * step);
        output.windowColumns[0] = left / kNiFixedOne;
        output.windowColumns[1] = right / kNiFixedOne;
    }
    return NI_OK;
}

bool NiSampleGrid::InField(int outputRow) const
{
    // With neither field asked for, or both, every row is in.
    return !(flags & (OUTPUT_ODD_FIELD | OUTPUT_EVEN_FIELD)) ||
           (flags & (outputRow % 2 ? OUTPUT_ODD_FIELD : OUTPUT_EVEN_FIELD));
}

bool NiSampleGrid::Draws(int sampleRow) const
{
    const int later = sampleRow / step;
    // With step 2 and 3 taps, sample row 4 begins output row 2 and ends row 1, while row 5 belongs
    // to row 2 alone.
    return Wants(later) || (sampleRow % step + step < taps && Wants(later - 1));
}

int NiSampleGrid::Completes(int sampleRow) const
{
    // With step 2 and 3 taps, sample row 4 completes output row 1, and row 3 completes none. Row 0
    // gives -1 by the division itself.
    const int first = sampleRow - (taps - 1);
    return first % step == 0 ? first / step : -1;
}
