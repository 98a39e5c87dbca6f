/*
 * Samples an image at evenly spaced points to fill one row of device pixels. The constructor turns
 * the first and last point into a start and steps in fixed point, and ForSamples walks a copy of
 * them, handing each row and column to a small function. The Unpack functions write a word of
 * components per pixel, while the Sample functions pack pixels of 1-bit images into words,
 * leftmost on top.
 */
#include "Graphics/SampleSteps.h"

#include "Graphics/PixelFill.h"

#include <algorithm>

namespace {

// The place of a coordinate along one side of the image, 0 to the last fraction of its last pixel.
int64_t Place(double coordinate, int32_t from, int32_t to)
{
    const double place = (coordinate - from) * PVXSampleSteps::kOnePixel;
    const int64_t end = int64_t(to - from) * PVXSampleSteps::kOnePixel;
    // In an image 10 pixels wide that begins at 0, a coordinate of 12 becomes the last fraction of
    // column 9, and one of -3 becomes 0. NaN fails both comparisons and also gives 0.
    return place >= double(end) ? end - 1 : place > 0 ? int64_t(place) : 0;
}

} // namespace

PVXSampleSteps::PVXSampleSteps(const PVXImageRecord& image, PVXExactPoint first, PVXExactPoint last, int32_t count)
    : x(Place(first.x, image.bounds.x0, image.bounds.x1)),
      rowBytes(image.rowBytes)
{
    // There is one step fewer than there are pixels, but at least 1, so that a single pixel does
    // not divide by zero. The steps are rounded towards zero, so the walk never passes the place
    // of the last point.
    const int32_t steps = std::max(count - 1, 1);
    const int64_t y = Place(first.y, image.bounds.y0, image.bounds.y1);
    const int64_t stepY = (Place(last.y, image.bounds.y0, image.bounds.y1) - y) / steps;
    stepX = (Place(last.x, image.bounds.x0, image.bounds.x1) - x) / steps;
    row = image.base + (y >> 32) * rowBytes;
    fractionY = uint32_t(y);
    // The shift rounds down and the fraction is never negative: a step of -0.25 rows is one row
    // back and 0.75 forward. From row 2.5 the fractions add up to 1.25, and Next() makes up for
    // the row with the carry, which gives 2.25.
    stepRow = (stepY >> 32) * rowBytes;
    stepFractionY = uint32_t(stepY);
}

namespace {

// Fills words with pixels, the first on top.
template<int Bits, class PixelOf>
void SampleWords(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count, PixelOf pixelOf)
{
    uint32_t word = 0;
    // The padding must be less than 32 bits, or the test for a full word would never be met.
    int32_t filled = padCount * Bits;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        word = word << Bits | pixelOf(BitsOfPixel<1>(row, column));
        filled += Bits;
        if (filled == 32) {
            StoreWord(words, __builtin_bswap32(word));
            words += 4;
            filled = 0;
        }
    });
    // Moves the pixels of a last, partly filled word to its top, with zeros behind them. With 3
    // bits of padding and 5 pixels of 1 bit, `filled` is 8 and the shift 24. A whole word is
    // written even then, so the row needs room for it.
    if (filled > 0)
        StoreWord(words, __builtin_bswap32(word << (32 - filled)));
}

} // namespace

template<int Bits>
void UnpackIndexedSamples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t*,
                          int32_t count)
{
    static constexpr uint8_t kBlack[4] = {};
    const uint8_t* const colors = image.colorCount ? image.colorTable : kBlack;
    // An empty table counts as one black entry, so `last` is 0 and does not wrap around. With 10
    // colours, index 12 reads entry 9.
    const uint32_t last = std::max(image.colorCount, 1u) - 1;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        StoreWord(samples, LoadWord<uint32_t>(colors + std::min(BitsOfPixel<Bits>(row, column), last) * 4));
        samples += 4;
    });
}

// The template is defined in a source file, so other files can link only to the widths listed
// here.
template void UnpackIndexedSamples<1>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<2>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<4>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);
template void UnpackIndexedSamples<8>(const PVXSampleSteps&, const PVXImageRecord&, uint8_t*, uint8_t*, int32_t);

void UnpackRGB24Samples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t*,
                        int32_t count)
{
    const int first = image.colorSpace & kPVXLittleEndian ? 2 : 0;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        const uint8_t* const pixel = row + column * 3;
        // The low byte is the pad and comes first in memory. The bytes 10, 20, 30 become 0, 10,
        // 20, 30, or 0, 30, 20, 10 when the image is little-endian.
        StoreWord(samples, uint32_t(pixel[first]) << 8 | pixel[1] << 16 | uint32_t(pixel[2 - first]) << 24);
        samples += 4;
    });
}

void UnpackRGB32Samples(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples, uint8_t*, int32_t count)
{
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        StoreWord(samples, LoadWord<uint32_t>(row + column * 4));
        samples += 4;
    });
}

void UnpackRGB32SamplesReversed(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples, uint8_t*,
                                int32_t count)
{
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        StoreWord(samples, __builtin_bswap32(LoadWord<uint32_t>(row + column * 4)));
        samples += 4;
    });
}

void SampleBits1(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count)
{
    SampleWords<1>(steps, words, padCount, count, [](uint32_t bit) { return bit; });
}

// Only the pixels are inverted; the padding in front stays 0.
void SampleBits1Inverted(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count)
{
    SampleWords<1>(steps, words, padCount, count, [](uint32_t bit) { return bit ^ 1; });
}

template<int Bits>
void SampleTwoColors(const PVXSampleSteps& steps, uint8_t clear, uint8_t set, uint8_t* words, int32_t padCount,
                     int32_t count)
{
    // The index is joined to its neighbours without a mask, so for 4 bits both colours must be
    // below 16.
    SampleWords<Bits>(steps, words, padCount, count, [&](uint32_t bit) { return bit ? set : clear; });
}

template void SampleTwoColors<4>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
template void SampleTwoColors<8>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
