#pragma once

#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Raster/Matrix.h"

#include <algorithm>
#include <cstddef>
#include <cstdlib>

// The way through an image while a row of device pixels is filled from it: the nearest pixel for each, at steps that
// are worked out before the row. Positions have 32 bits of fraction and count from the image's first pixel.
struct PVXSampleSteps {
    PVXSampleSteps() = default;
    // For `count` device pixels from the column `first` on. `origin` is the point of column 0, so that a pixel has the
    // same position wherever its row begins. A position outside the image counts as the nearest inside.
    PVXSampleSteps(const PVXImageRecord& image, PVXExactPoint origin, PVXExactPoint step, int32_t first, int32_t count);

    static constexpr int64_t kOnePixel = int64_t(1) << 32;

    // Whether two ways without a step down visit the same pixels.
    bool SamePixels(const PVXSampleSteps& other) const
    {
        return stepY == 0 && other.stepY == 0 && Row() == other.Row() && x == other.x && stepX == other.stepX;
    }

    int32_t Column() const { return int32_t(std::clamp<int64_t>(x >> 32, 0, lastColumn)); }
    const uint8_t* Row() const { return base + std::clamp<int64_t>(y >> 32, 0, lastRow) * rowBytes; }
    bool IsInsideAfter(int32_t count) const
    {
        return uint64_t((x + stepX * count) >> 32) <= uint64_t(lastColumn) &&
               uint64_t((y + stepY * count) >> 32) <= uint64_t(lastRow);
    }
    void Skip(int32_t count)
    {
        x += stepX * count;
        y += stepY * count;
    }

    const uint8_t* base;
    ptrdiff_t rowBytes;
    int32_t lastColumn, lastRow;
    int64_t x, y;
    int64_t stepX, stepY;
    bool endsInLastRow; // or begins there
};

// Calls read(row, column) for each device pixel.
template<class Read>
PVX_INLINE void ForSamples(PVXSampleSteps steps, int32_t count, Read read)
{
    const uint8_t* row = steps.Row();
    for (; count > 0; --count) {
        read(row, steps.Column());
        steps.x += steps.stepX;
        if (steps.stepY != 0) {
            steps.y += steps.stepY;
            row = steps.Row();
        }
    }
}

// The part of ForPixels that does not leave the image. The places of sixteen are found at once, in numbers of half the
// size.
template<int PixelBytes, class Read>
PVX_INLINE void ForPixelsInside(PVXSampleSteps steps, int32_t count, Read read)
{
    constexpr int kBlock = 16;
    if (steps.stepX == PVXSampleSteps::kOnePixel && steps.stepY == 0) {
        const uint8_t* pixel = steps.Row() + ptrdiff_t(steps.Column()) * PixelBytes;
        for (; count > 0; --count, pixel += PixelBytes)
            read(pixel);
        return;
    }
    const int32_t rowBytes = int32_t(steps.rowBytes);
    int32_t whole[kBlock], offset[kBlock];
    uint32_t roomAcross[kBlock], roomDown[kBlock]; // a greater fraction carries into the next pixel
    for (int i = 0; i < kBlock; ++i) {
        whole[i] = int32_t(steps.stepY * i >> 32) * rowBytes + int32_t(steps.stepX * i >> 32) * PixelBytes;
        roomAcross[i] = ~uint32_t(steps.stepX * i);
        roomDown[i] = ~uint32_t(steps.stepY * i);
    }
    for (; count > 0; count -= kBlock, steps.Skip(kBlock)) {
        const uint8_t* const first = steps.base + (steps.y >> 32) * steps.rowBytes + (steps.x >> 32) * PixelBytes;
        const uint32_t x = uint32_t(steps.x), y = uint32_t(steps.y);
        for (int i = 0; i < kBlock; ++i)
            offset[i] = whole[i] + (-(y > roomDown[i]) & rowBytes) + (-(x > roomAcross[i]) & PixelBytes);
        if (count >= kBlock) {
#pragma GCC unroll 16
            for (int i = 0; i < kBlock; ++i)
                read(first + offset[i]);
        } else {
            for (int i = 0; i < count; ++i)
                read(first + offset[i]);
        }
    }
}

// Calls read(pixel) for each device pixel, for pixels of whole bytes.
template<int PixelBytes, class Read>
PVX_INLINE void ForPixels(PVXSampleSteps steps, int32_t count, Read read)
{
    const auto readAt = [&](const uint8_t* row, int32_t column) { read(row + ptrdiff_t(column) * PixelBytes); };
    for (; count > 0 && !steps.IsInsideAfter(0); --count, steps.Skip(1))
        readAt(steps.Row(), steps.Column());

    const int64_t rowsOfStep = std::abs(steps.stepY) / PVXSampleSteps::kOnePixel + 1;
    int32_t inside = rowsOfStep * steps.rowBytes < INT32_MAX / 32 ? count : 0; // or the numbers are too small
    while (inside > 0 && !steps.IsInsideAfter(inside - 1))
        --inside;
    if (inside > 0)
        ForPixelsInside<PixelBytes>(steps, inside, read);
    steps.Skip(inside);
    ForSamples(steps, count - inside, readAt);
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
