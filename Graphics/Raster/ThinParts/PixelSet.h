#pragma once

#include "Graphics/Raster/ClientArray.h"
#include "Graphics/Raster/RunSet.h"

// Single pixels.
class PixelSet {
public:
    explicit PixelSet(const PVXMemRecord* memory) : pixels(memory) {}

    // Room for more; Add needs it.
    bool Reserve(int32_t more) { return pixels.Reserve(more); }
    void Add(int32_t x, int32_t y) { pixels.Add({int16_t(x), int16_t(y)}); }
    // By rows, and from left to right. What is added later is not found, and stands at the end, until the next time.
    void Sort();
    bool Has(int32_t x, int32_t y) const;

    // Adds those inside the bounds to the runs. False, and the runs invalid, when memory is exhausted.
    bool AddTo(PVXRunSet& runs, const PVXRect16& bounds);

private:
    ClientArray<PVXPoint16> pixels;
    int32_t sorted = 0;
};
