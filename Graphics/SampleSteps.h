#pragma once

#include "Graphics/PVXImageRecord.h"

#include <cstddef>

// Walks through an image while a row of device pixels is filled from it: the nearest pixel for each, at steps that
// were worked out before the row.
struct PVXSampleSteps {
    // From a point inside the image's bounds, moving by (dx, dy) for each device pixel.
    PVXSampleSteps(const PVXImageRecord& image, PVXPoint from, Fixed dx, Fixed dy);

    int32_t Column() const { return int32_t(x >> 16); }
    void Next()
    {
        x += stepX;
        fractionY += stepFractionY;
        row += stepRow + (-ptrdiff_t(fractionY >> 16) & rowBytes); // one row more at every carry
        fractionY &= 0xFFFF;
    }

    const uint8_t* row; // of the pixel at hand
    int64_t x;          // its column, with 16 bits of fraction
    int64_t stepX;
    uint32_t fractionY;
    uint32_t stepFractionY;
    ptrdiff_t stepRow; // whole rows, in bytes
    ptrdiff_t rowBytes;
};

// Calls read(row, column) for each device pixel.
template<class Read>
void ForSamples(PVXSampleSteps steps, int32_t count, Read read)
{
    if (steps.stepRow == 0 && steps.stepFractionY == 0) {
        for (; count > 0; --count, steps.x += steps.stepX)
            read(steps.row, steps.Column());
        return;
    }
    for (; count > 0; --count, steps.Next())
        read(steps.row, steps.Column());
}

// What unpacks the pixels of an image into samples: pad and three components, or the entry of a colour table. Those
// for images with alpha also write a row of it, unless it is null.
using PVXUnpackSamplesProc = void (*)(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples,
                                      uint8_t* alpha, int32_t count);

// Indices of 1, 2, 4 or 8 bits; one behind the table counts as its last.
template<int Bits>
void UnpackIndexedSamples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                          int32_t count);
void UnpackRGB24Samples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                        int32_t count);
void UnpackRGB32Samples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                        int32_t count);
void UnpackRGB32SamplesReversed(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples,
                                uint8_t* alpha, int32_t count);

// A 1-bit image as pixels of a 1-bit device: whole words, of which the first `padCount` bits are 0.
void SampleBits1(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count);
void SampleBits1Inverted(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count);
