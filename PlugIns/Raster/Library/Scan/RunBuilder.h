#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scan/Pixels.h"
#include "PlugIns/Raster/Library/Scan/SampleGrid.h"

// The filter types 1 to 5: turns runs of one colour into pixels. Type 1 gives a pixel the colour at its right border;
// the others weigh runs by the sixteenths that they cover, and types 3 to 5 blend several sample rows.
class NiRunBuilder {
public:
    NiRunBuilder(const NiSampleGrid& grid, const RasterOutputDesc& output) : grid(grid), output(output) {}

    bool Init();
    void BeginFrame();

    void BeginRow(int sampleRow); // from the top
    // From left to right; the colour is premultiplied. Between runs lies the background.
    void Run(const NiColor& color, NiFixed x0, NiFixed x1);
    // The same for whole pixels, each with a colour of its own.
    void WholePixels(const NiColorSample* samples, int column, int count);
    void NiFillRowEnd();

private:
    // An output row that is being added up.
    struct Sum {
        void Add(int column, int count, NiColorLanes color);
        void AddEach(int column, std::span<const NiColorSample> samples);

        NiArray<NiColor> colors;
        int first = INT32_MAX, end = 0; // what has been touched
        float weight = 0;               // of the current sample row
    };

    void SkipTo(NiFixed x);
    void Cover(NiColorLanes color, NiFixed x0, NiFixed x1);
    void Emit(int column, int count, NiColorLanes color);
    void Finish(Sum& sum, NiPixel* destination);

    const NiSampleGrid& grid;
    const RasterOutputDesc& output;
    NiPixel* pixels = nullptr;
    int sampleRow = 0;
    NiFixed lastX = 0;
    NiColorLanes partial = {}; // of the pixel in which the last run ended
    Sum sums[2];               // of even and odd output rows
};
