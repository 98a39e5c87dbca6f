/*
 * Works out which image pixel falls on each device pixel of a row, and unpacks those pixels into
 * samples or packs them into device words. The constructor turns a point and a step into 32.32
 * positions, one pair for each axis. The procs below only read these steps: ForSamples and
 * ForPixels walk on a copy, so the same steps can serve several calls. Unpackers write four bytes
 * a pixel, while SampleWords gathers 1-bit pixels into words of 32 bits.
 */
#include "Graphics/Images/SampleSteps.h"

#include "Graphics/Devices/PixelFill.h"

#include <algorithm>
#include <cmath>

namespace {

// Beyond the largest image, and far from overflowing in a row. No number counts as the least.
int64_t Limited(double position)
{
    constexpr double kFarthest = 65536.0 * PVXSampleSteps::kOnePixel;
    // The comparison fails for NaN, which therefore never reaches the conversion, where it would
    // be undefined.
    return int64_t(position > -kFarthest ? std::min(position, kFarthest) : -kFarthest);
}

// Along one side of the image. The sums are of whole numbers, and so exact.
void FindWay(double origin, double step, int32_t first, int32_t last, int64_t& position, int64_t& wholeStep)
{
    constexpr double kOntoTheNext = kFixedOne; // between two pixels; more than the rounded steps lose in a row
    // The step is rounded before it is multiplied by `first`, so a row that begins at column 3
    // finds the positions that a row from column 0 reaches there. A step of 1/3 becomes
    // 1431655765; three of them are one unit short of a whole pixel, and kOntoTheNext carries them
    // over the edge.
    const double rounded = std::nearbyint(step * PVXSampleSteps::kOnePixel);
    position = Limited(std::floor(origin * PVXSampleSteps::kOnePixel) + kOntoTheNext + rounded * first);
    wholeStep = Limited(rounded);
    // Without a step the whole row stays on one row or column, so it can be moved inside at once.
    // ForPixels then need not treat it as outside the image. The image must have at least one row
    // and one column, or the limits of the clamp would be reversed.
    if (wholeStep == 0)
        position = std::clamp<int64_t>(position, 0, last * PVXSampleSteps::kOnePixel);
}

} // namespace

PVXSampleSteps::PVXSampleSteps(const PVXImageRecord& image, PVXExactPoint origin, PVXExactPoint step, int32_t first,
                               int32_t count)
    : base(image.base),
      rowBytes(image.rowBytes),
      lastColumn(image.bounds.Width() - 1),
      lastRow(image.bounds.Height() - 1)
{
    FindWay(origin.x - image.bounds.x0, step.x, first, lastColumn, x, stepX);
    FindWay(origin.y - image.bounds.y0, step.y, first, lastRow, y, stepY);
    // The larger of the first and last positions covers steps both up and down. In an image of one
    // row, positions above it are also read from its last row.
    endsInLastRow = std::max(y, y + stepY * (count - 1)) >> 32 >= lastRow || lastRow == 0;
}

namespace {

// Fills words with pixels, the first on top.
template<int Bits, class PixelOf>
void SampleWords(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count, PixelOf pixelOf)
{
    // Bits is the width of a pixel written; the image always has 1 bit. The padding must take less
    // than 32 bits, since a word is stored when `filled` is exactly 32. With 4 bits and a padCount
    // of 3, `filled` starts at 12 and five pixels complete the first word.
    uint32_t word = 0;
    int32_t filled = padCount * Bits;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        word = word << Bits | pixelOf(BitsOfPixel<1>(row, column));
        filled += Bits;
        if (filled == 32) {
            // The first pixel is in the top bits and has to become the first byte in memory.
            StoreWord(words, __builtin_bswap32(word));
            words += 4;
            filled = 0;
        }
    });
    // Moves the last pixels to the top, and with them pushes out what is left of the word before:
    // `word` is not cleared after a store. The test also avoids a shift by 32.
    if (filled > 0)
        StoreWord(words, __builtin_bswap32(word << (32 - filled)));
}

} // namespace

template<int Bits>
void UnpackIndexedSamples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t*,
                          int32_t count)
{
    static constexpr uint8_t kBlack[4] = {};
    // An image without entries reads as black: `last` is then 0, so no index leads past the single
    // entry.
    const uint8_t* const colors = image.colorCount ? image.colorTable : kBlack;
    const uint32_t last = std::max(image.colorCount, 1u) - 1;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        StoreWord(samples, LoadWord<uint32_t>(colors + std::min(BitsOfPixel<Bits>(row, column), last) * 4));
        samples += 4;
    });
}

// The bodies are in this file, so each depth that PickImageUnpackProc names has to be instantiated
// here.
template void UnpackIndexedSamples<1>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<2>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<4>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<8>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);

PVX_FOR_WIDE_VECTORS void UnpackRGB24Samples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples,
                                             uint8_t*, int32_t count)
{
    const bool blueFirst = image.colorSpace & kPVXLittleEndian;
    const auto put = [&](uint32_t word) {
        StoreWord(samples, word);
        samples += 4;
    };
    // The other branches load four bytes for a pixel of three. In an earlier row the extra byte
    // belongs to the row or the next one; here the bytes are read singly.
    if (steps.endsInLastRow) { // behind its last pixel there may be nothing
        const int first = blueFirst ? 2 : 0;
        ForPixels<3>(steps, count, [&](const uint8_t* pixel) {
            put(uint32_t(pixel[first]) << 8 | pixel[1] << 16 | uint32_t(pixel[2 - first]) << 24);
        });
    } else if (blueFirst) {
        // Reversed, the extra byte comes to the bottom, where the mask turns it into a pad of 0.
        // In the other order the shift by 8 drops it from the top.
        ForPixels<3>(steps, count,
                     [&](const uint8_t* pixel) { put(__builtin_bswap32(LoadWord<uint32_t>(pixel)) & 0xFFFFFF00); });
    } else {
        ForPixels<3>(steps, count, [&](const uint8_t* pixel) { put(LoadWord<uint32_t>(pixel) << 8); });
    }
}

// The first byte is passed on as it is, because it is a pad for RGB but cyan for CMYK.
PVX_FOR_WIDE_VECTORS void UnpackRGB32Samples(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples,
                                             uint8_t*, int32_t count)
{
    ForPixels<4>(steps, count, [&](const uint8_t* pixel) {
        StoreWord(samples, LoadWord<uint32_t>(pixel));
        samples += 4;
    });
}

PVX_FOR_WIDE_VECTORS void UnpackRGB32SamplesReversed(const PVXSampleSteps& steps, const PVXImageRecord&,
                                                     uint8_t* samples, uint8_t*, int32_t count)
{
    ForPixels<4>(steps, count, [&](const uint8_t* pixel) {
        StoreWord(samples, __builtin_bswap32(LoadWord<uint32_t>(pixel)));
        samples += 4;
    });
}

void SampleBits1(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count)
{
    SampleWords<1>(steps, words, padCount, count, [](uint32_t bit) { return bit; });
}

void SampleBits1Inverted(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count)
{
    SampleWords<1>(steps, words, padCount, count, [](uint32_t bit) { return bit ^ 1; });
}

// Both values must fit in Bits: a 4-bit value above 15 would spill into the pixel before it.
template<int Bits>
void SampleTwoColors(const PVXSampleSteps& steps, uint8_t clear, uint8_t set, uint8_t* words, int32_t padCount,
                     int32_t count)
{
    SampleWords<Bits>(steps, words, padCount, count, [&](uint32_t bit) { return bit ? set : clear; });
}

template void SampleTwoColors<4>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
template void SampleTwoColors<8>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
