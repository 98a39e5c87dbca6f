#include "Graphics/Images/SampleSteps.h"

#include "Graphics/Devices/PixelFill.h"

#include <algorithm>

namespace {

// The place of a coordinate along one side of the image. The least is a little inside the first pixel, where it stays
// when it loses half its fraction.
int64_t Place(double coordinate, int32_t from, int32_t to)
{
    const double place = (coordinate - from) * PVXSampleSteps::kOnePixel;
    const int64_t end = int64_t(to - from) * PVXSampleSteps::kOnePixel;
    return place >= double(end) ? end - 1 : place > kFixedOne ? int64_t(place) : kFixedOne;
}

} // namespace

PVXSampleSteps::PVXSampleSteps(const PVXImageRecord& image, PVXExactPoint first, PVXExactPoint last, int32_t count)
    : base(image.base),
      rowBytes(image.rowBytes),
      x(Place(first.x, image.bounds.x0, image.bounds.x1)),
      y(Place(first.y, image.bounds.y0, image.bounds.y1))
{
    const int32_t steps = std::max(count - 1, 1);
    const int64_t lastY = Place(last.y, image.bounds.y0, image.bounds.y1);
    stepX = (Place(last.x, image.bounds.x0, image.bounds.x1) - x) / steps;
    stepY = (lastY - y) / steps;
    endsInLastRow = std::max(y, lastY) >> 32 == image.bounds.Height() - 1;
}

namespace {

// Fills words with pixels, the first on top.
template<int Bits, class PixelOf>
void SampleWords(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count, PixelOf pixelOf)
{
    uint32_t word = 0;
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
    const uint32_t last = std::max(image.colorCount, 1u) - 1;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        StoreWord(samples, LoadWord<uint32_t>(colors + std::min(BitsOfPixel<Bits>(row, column), last) * 4));
        samples += 4;
    });
}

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
    if (steps.endsInLastRow) { // behind its last pixel there may be nothing
        const int first = blueFirst ? 2 : 0;
        ForPixels<3>(steps, count, [&](const uint8_t* pixel) {
            put(uint32_t(pixel[first]) << 8 | pixel[1] << 16 | uint32_t(pixel[2 - first]) << 24);
        });
    } else if (blueFirst) {
        ForPixels<3>(steps, count,
                     [&](const uint8_t* pixel) { put(__builtin_bswap32(LoadWord<uint32_t>(pixel)) & 0xFFFFFF00); });
    } else {
        ForPixels<3>(steps, count, [&](const uint8_t* pixel) { put(LoadWord<uint32_t>(pixel) << 8); });
    }
}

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

template<int Bits>
void SampleTwoColors(const PVXSampleSteps& steps, uint8_t clear, uint8_t set, uint8_t* words, int32_t padCount,
                     int32_t count)
{
    SampleWords<Bits>(steps, words, padCount, count, [&](uint32_t bit) { return bit ? set : clear; });
}

template void SampleTwoColors<4>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
template void SampleTwoColors<8>(const PVXSampleSteps&, uint8_t, uint8_t, uint8_t*, int32_t, int32_t);
