#pragma once

#include "Graphics/PVXImageRecord.h"
#include "Graphics/Raster/Matrix.h"

#include <cstddef>

// Walks through an image while a row of device pixels is filled from it: the nearest pixel for each, at steps that
// were worked out before the row.
struct PVXSampleSteps {
    // From the point of the first device pixel to that of the last one; a point outside the image counts as the nearest
    // inside, so that no step can leave it.
    PVXSampleSteps(const PVXImageRecord& image, PVXExactPoint first, PVXExactPoint last, int32_t count);

    static constexpr int64_t kOnePixel = int64_t(1) << 32;

    int32_t Column() const { return int32_t(x >> 32); }
    bool StaysInRow() const { return stepRow == 0 && stepFractionY == 0; }
    void Next()
    {
        x += stepX;
        row += stepRow;
        row += __builtin_add_overflow(fractionY, stepFractionY, &fractionY) ? rowBytes : 0;
    }

    const uint8_t* row; // of the pixel at hand
    int64_t x;          // its column, with 32 bits of fraction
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
    if (!steps.StaysInRow()) {
        for (; count > 0; --count, steps.Next())
            read(steps.row, steps.Column());
    } else if (steps.stepX == PVXSampleSteps::kOnePixel) {
        for (int32_t column = steps.Column(); count > 0; --count, ++column)
            read(steps.row, column);
    } else {
        for (; count > 0; --count, steps.x += steps.stepX)
            read(steps.row, steps.Column());
    }
}

// What unpacks the pixels of an image into samples: gray 1 byte; pad and three components, or C, M, Y, K, or the entry
// of a colour table. Those for images with alpha also write a row of it, unless it is null.
using PVXUnpackSamplesProc = void (*)(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples,
                                      uint8_t* alpha, int32_t count);

// Null for a format that no image has.
PVXUnpackSamplesProc PickImageUnpackProc(const PVXImageRecord& image);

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

// The pixel of 1 to 8 bits at a column.
template<int Bits>
inline uint32_t BitsOfPixel(const uint8_t* row, int32_t column)
{
    constexpr int kPerByte = 8 / Bits;
    const int shift = (kPerByte - 1 - column % kPerByte) * Bits;
    return row[column / kPerByte] >> shift & ((1 << Bits) - 1);
}

// A 1-bit image as pixels of a 1-bit device: whole words, of which the first `padCount` bits are 0.
void SampleBits1(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count);
void SampleBits1Inverted(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count);
// The same as indices of 4 or 8 bits, one for clear and one for set bits.
template<int Bits>
void SampleTwoColors(const PVXSampleSteps& steps, uint8_t clear, uint8_t set, uint8_t* words, int32_t padCount,
                     int32_t count);
