#pragma once

#include "PlugIns/Interface/ZVTypes.h"
#include "PlugIns/Mixed/MixedPixel.h"

#include <cstddef>

// The pixels of a raster art, from the top row down. They stay the host's.
struct MixedPicture {
    static MixedPicture Of(ZVObject* raster); // without bytes unless its pixels have 32 bits, or 8 of gray

    size_t Count() const { return static_cast<size_t>(width) * height; }
    MixedPixel* Row(int32_t y) const { return reinterpret_cast<MixedPixel*>(bytes + y * rowBytes); } // not of gray

    uint8_t* bytes = nullptr;
    ptrdiff_t rowBytes = 0;
    int32_t width = 0, height = 0;
    bool rgb = true; // or else inks
    bool isGray = false;
};

void MixedClearRows(const MixedPicture& picture, int32_t first, int32_t end); // to empty pixels

// Gives empty pixels the mean of the drawn ones around them: a mesh is drawn by chords, which fall short of the curve
// that the picture is clipped to. False without memory, or when the user has cancelled.
bool MixedFillHoles(const MixedPicture& picture);

// How many pixels of a picture fall on one of a smaller one.
struct MixedReduction {
    int32_t across = 1, down = 1;
};

// One row of a picture that is as many times smaller: each pixel is the mean of those in its place. Gray becomes RGB.
void MixedReduceRow(const MixedPicture& picture, const MixedReduction& by, const MixedPicture& reduced, int32_t y);

// Filtered between the four nearest; beyond its edges the picture goes on as it ends.
MixedWholeLevels MixedSample(const MixedPicture& picture, float u, float v);
