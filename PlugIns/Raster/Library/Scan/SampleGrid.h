#pragma once

#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Library/Core/Status.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

// How the samples of a filter type lie in the picture, and which of them the application wants. Rows are counted from
// the top here: output row k is made of the `taps` sample rows from k * step on.
struct NiSampleGrid {
    static constexpr int kLeastFilterType = 1, kGreatestFilterType = 8;

    // Also fills in the output's window in samples. INVALID_CROP_WINDOW, INVALID_FILTER_TYPE, or INVALID_ARGUMENT
    // for a side whose samples cannot be numbered in fixed point.
    NiStatus NiOutputDescInit(RasterOutputDesc& output);

    int FromTop(int frameRow) const { return height - 1 - frameRow; } // and back
    bool InField(int outputRow) const;
    bool Wants(int outputRow) const { return outputRow >= firstRow && outputRow < endRow && InField(outputRow); }
    // Whether a wanted output row takes from it.
    bool Draws(int sampleRow) const;
    // The output row of which it is the last, or a negative number.
    int Completes(int sampleRow) const;

    int filterType = 1;
    int step = 1;
    int columnStep = 1;
    int taps = 1;
    bool supersampled = false; // along the rows too
    int width = 0, height = 0; // samples
    uint16_t flags = 0;

    // The crop window, or the whole picture.
    int firstRow = 0, endRow = 0;
    int firstPixel = 0, endPixel = 0;
    NiFixed left = 0, right = 0; // samples
};
