#include "Graphics/SampleSteps.h"

#include "Graphics/PixelFill.h"

#include <algorithm>

PVXSampleSteps::PVXSampleSteps(const PVXImageRecord& image, PVXPoint from, Fixed dx, Fixed dy)
    : row(image.base + (FixedFloor(from.y) - image.bounds.y0) * ptrdiff_t(image.rowBytes)),
      x(int64_t(from.x) - image.bounds.x0 * int64_t(kFixedOne)),
      stepX(dx),
      fractionY(from.y & 0xFFFF),
      stepFractionY(dy & 0xFFFF),
      stepRow(FixedFloor(dy) * ptrdiff_t(image.rowBytes)),
      rowBytes(image.rowBytes)
{
}

namespace {

template<int Bits>
uint32_t BitsOfPixel(const uint8_t* row, int32_t column)
{
    constexpr int kPerByte = 8 / Bits;
    const int shift = (kPerByte - 1 - column % kPerByte) * Bits;
    return row[column / kPerByte] >> shift & ((1 << Bits) - 1);
}

// Fills words with bits, the first on top.
void SampleBits(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count, uint32_t inversion)
{
    uint32_t word = 0;
    int32_t filled = padCount;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        word = word << 1 | (BitsOfPixel<1>(row, column) ^ inversion);
        if (++filled == 32) {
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

void UnpackRGB24Samples(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t*,
                        int32_t count)
{
    const int first = image.colorSpace & kPVXLittleEndian ? 2 : 0;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        const uint8_t* const pixel = row + column * 3;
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
    SampleBits(steps, words, padCount, count, 0);
}

void SampleBits1Inverted(const PVXSampleSteps& steps, uint8_t* words, int32_t padCount, int32_t count)
{
    SampleBits(steps, words, padCount, count, 1);
}
