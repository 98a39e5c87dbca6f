// Every format that an image can have, as samples.

#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Devices/PixelLayout.h"
#include "Graphics/Images/SampleSteps.h"

#include <algorithm>
#include <bit>

namespace {

// A component of 1, 2, 4 or 5 bits over the whole range of a byte.
template<int Bits>
uint8_t Widen(uint32_t value)
{
    // The top three bits are repeated below, so that 0 stays 0 and 31 becomes 248 | 7 = 255; 16
    // becomes 128 | 4 = 132.
    if (Bits == 5)
        return uint8_t(value << 3 | value >> 2);
    // The factor is 255, 85 or 17 for 1, 2 or 4 bits and divides evenly: the 2-bit value 2 becomes
    // 170.
    return uint8_t(value * (255 / ((1 << Bits) - 1)));
}

// The first byte goes lowest, which puts it first in memory on a little-endian machine. The fourth
// is widened to unsigned before its shift, as it would otherwise run into the sign bit of an int.
uint32_t Sample(uint8_t first, uint8_t second, uint8_t third, uint8_t fourth)
{
    return first | second << 8 | third << 16 | uint32_t(fourth) << 24;
}

template<int Bits>
void UnpackGray(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples, uint8_t*, int32_t count)
{
    ForSamples(steps, count,
               [&](const uint8_t* row, int32_t column) { *samples++ = Widen<Bits>(BitsOfPixel<Bits>(row, column)); });
}

PVX_FOR_WIDE_VECTORS void UnpackGray8(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples, uint8_t*,
                                      int32_t count)
{
    ForPixels<1>(steps, count, [&](const uint8_t* pixel) { *samples++ = *pixel; });
}

// Components of a few bits side by side, which may begin in one byte and end in the next: R, G, B or C, M, Y, K.
template<int Components, int Bits>
void UnpackFewBits(const PVXSampleSteps& steps, const PVXImageRecord&, uint8_t* samples, uint8_t*, int32_t count)
{
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        // Pixels follow each other without padding. With three components of 4 bits, column 1
        // begins at bit 12: its red is the low half of byte 1, and byte 2 holds green and blue.
        int32_t bit = column * Components * Bits;
        uint8_t sample[4] = {};
        // Three components begin at index 1, so the pad byte stays 0; four fill the whole sample.
        for (int i = 4 - Components; i < 4; ++i) {
            uint32_t value = 0;
            for (const int32_t end = bit + Bits; bit < end; ++bit)
                value = value << 1 | (row[bit >> 3] >> (7 - (bit & 7)) & 1);
            sample[i] = Widen<Bits>(value);
        }
        std::memcpy(samples, sample, 4);
        samples += 4;
    });
}

void UnpackRGB16(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t*, int32_t count)
{
    // The load takes the low byte first, so pixels stored with the high byte first, which is the
    // case without the flag, have to be swapped.
    const bool swapped = !(image.colorSpace & kPVXLittleEndian);
    const bool sixGreenBits = image.colorSpace & kPVX565;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        const auto stored = LoadWord<uint16_t>(row + column * 2);
        const uint32_t pixel = swapped ? __builtin_bswap16(stored) : stored;
        const uint8_t red = Widen<5>(pixel >> (sixGreenBits ? 11 : 10) & 31);
        // Six bits of green move to the top of the byte, and their upper two are repeated below:
        // 63 becomes 252 | 3 = 255, and 32 becomes 128 | 2 = 130. With 5-5-5, red and green both
        // sit one bit lower than red and the top of green do in 5-6-5.
        const uint8_t green =
            sixGreenBits ? uint8_t((pixel >> 3 & 0xFC) | (pixel >> 9 & 3)) : Widen<5>(pixel >> 5 & 31);
        StoreWord(samples, Sample(0, red, green, Widen<5>(pixel & 31)));
        samples += 4;
    });
}

// ---- With alpha

void UnpackGrayAlpha(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                     int32_t count)
{
    // Either flag puts alpha in the second byte, as with two bytes a reversed order and alpha at
    // the end are the same thing.
    const int alphaByte = image.colorSpace & (kPVXLittleEndian | kPVXAlphaLast) ? 1 : 0;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        const uint8_t* const pixel = row + column * 2;
        *samples++ = pixel[1 - alphaByte];
        if (alpha)
            *alpha++ = pixel[alphaByte];
    });
}

// Writes words of alpha, R, G, B in memory.
struct AlphaWriter {
    uint8_t* samples;
    uint8_t* alpha; // or null

    // Expects alpha in the lowest byte of the word. That byte becomes the pad of the sample and is
    // cleared there, so alpha reaches the caller only through its own row, or is dropped when
    // there is none.
    PVX_INLINE void Put(uint32_t word)
    {
        StoreWord(samples, word & 0xFFFFFF00);
        samples += 4;
        if (alpha)
            *alpha++ = uint8_t(word);
    }
};

// Each branch brings the pixel to the order that AlphaWriter takes: B, G, R, alpha is reversed; R,
// G, B, alpha is rotated by one byte; alpha, R, G, B is used as loaded. Little-endian is tested
// first and so decides when both flags are set. The tests stay outside the loops, which run once
// per pixel.
PVX_FOR_WIDE_VECTORS void UnpackRGBAlpha(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples,
                                         uint8_t* alpha, int32_t count)
{
    AlphaWriter out = {samples, alpha};
    if (image.colorSpace & kPVXLittleEndian)
        ForPixels<4>(steps, count,
                     [&](const uint8_t* pixel) { out.Put(__builtin_bswap32(LoadWord<uint32_t>(pixel))); });
    else if (image.colorSpace & kPVXAlphaLast)
        ForPixels<4>(steps, count, [&](const uint8_t* pixel) { out.Put(std::rotl(LoadWord<uint32_t>(pixel), 8)); });
    else
        ForPixels<4>(steps, count, [&](const uint8_t* pixel) { out.Put(LoadWord<uint32_t>(pixel)); });
}

template<int Bits>
void UnpackIndexedRGBAlpha(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                           int32_t count)
{
    AlphaWriter out = {samples, alpha};
    // Does not wrap, because PickImageUnpackProc chooses this proc only for a table with entries.
    // With three entries, a 4-bit index of 9 reads entry 2.
    const uint32_t last = image.colorCount - 1;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        out.Put(LoadWord<uint32_t>(image.colorTable + std::min(BitsOfPixel<Bits>(row, column), last) * 4));
    });
}

void UnpackInksAlpha(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                     int32_t count)
{
    // The places of the four inks and of alpha within the five bytes are looked up once for the
    // row, so that the loop needs no test of the flags.
    const PVXPixelLayout layout = LayoutOfPixel(image.colorSpace);
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        const uint8_t* const pixel = row + column * 5;
        for (int i = 0; i < 4; ++i)
            *samples++ = pixel[layout.component[i]];
        if (alpha)
            *alpha++ = pixel[layout.alpha];
    });
}

template<int Bits>
void UnpackIndexedInksAlpha(const PVXSampleSteps& steps, const PVXImageRecord& image, uint8_t* samples, uint8_t* alpha,
                            int32_t count)
{
    const uint32_t last = image.colorCount - 1;
    ForSamples(steps, count, [&](const uint8_t* row, int32_t column) {
        // An entry is five bytes, the four inks and then alpha, so the first four can be copied as
        // a sample.
        const uint8_t* const entry = image.colorTable + std::min(BitsOfPixel<Bits>(row, column), last) * 5;
        std::memcpy(samples, entry, 4);
        samples += 4;
        if (alpha)
            *alpha++ = entry[4];
    });
}

// ---- The choice

struct IndexedFormat {
    // One proc for each depth at which a pixel is at most a byte; Pick gives null for other
    // depths.
    PVXUnpackSamplesProc bits1, bits2, bits4, bits8;

    PVXUnpackSamplesProc Pick(int32_t bits) const
    {
        return bits == 1 ? bits1 : bits == 2 ? bits2 : bits == 4 ? bits4 : bits == 8 ? bits8 : nullptr;
    }
};

// These give the stored values spread over a byte; a colour table that comes with a gray image is
// not looked at.
constexpr IndexedFormat kGray = {UnpackGray<1>, UnpackGray<2>, UnpackGray<4>, UnpackGray8};
// Shared by RGB, Lab and CMYK: an entry is copied as four bytes, whatever they mean.
constexpr IndexedFormat kIndexed = {UnpackIndexedSamples<1>, UnpackIndexedSamples<2>, UnpackIndexedSamples<4>,
                                    UnpackIndexedSamples<8>};
constexpr IndexedFormat kIndexedRGBAlpha = {UnpackIndexedRGBAlpha<1>, UnpackIndexedRGBAlpha<2>,
                                            UnpackIndexedRGBAlpha<4>, UnpackIndexedRGBAlpha<8>};
constexpr IndexedFormat kIndexedInksAlpha = {UnpackIndexedInksAlpha<1>, UnpackIndexedInksAlpha<2>,
                                             UnpackIndexedInksAlpha<4>, UnpackIndexedInksAlpha<8>};

// Four bytes a pixel are already laid out like a sample, so RGB with a pad and CMYK differ only in
// whether they must be reversed.
PVXUnpackSamplesProc PickWords(const PVXImageRecord& image)
{
    return image.colorSpace & kPVXLittleEndian ? UnpackRGB32SamplesReversed : UnpackRGB32Samples;
}

// For Lab as well, whose three components are stored in the same ways.
PVXUnpackSamplesProc PickRGB(const PVXImageRecord& image)
{
    switch (image.bitsPerPixel) {
    case 3:
        return UnpackFewBits<3, 1>;
    case 6:
        return UnpackFewBits<3, 2>;
    case 12:
        return UnpackFewBits<3, 4>;
    case 16:
        return UnpackRGB16;
    case 24:
        return UnpackRGB24Samples;
    case 32:
        return PickWords(image);
    }
    return nullptr;
}

// Here 8 bits are four inks of 2 bits each. An image with 8-bit indices does not come this far, as
// its table is found first.
PVXUnpackSamplesProc PickInks(const PVXImageRecord& image)
{
    switch (image.bitsPerPixel) {
    case 4:
        return UnpackFewBits<4, 1>;
    case 8:
        return UnpackFewBits<4, 2>;
    case 16:
        return UnpackFewBits<4, 4>;
    case 32:
        return PickWords(image);
    }
    return nullptr;
}

} // namespace

PVXUnpackSamplesProc PickImageUnpackProc(const PVXImageRecord& image)
{
    const int32_t bits = image.bitsPerPixel;
    // A table without entries, or one at more than 8 bits, is ignored, and the pixel is read as
    // direct colour.
    const bool isIndexed = image.colorCount > 0 && image.colorTable && bits <= 8;
    // Only model and alpha decide here. Byte order, the place of alpha and 5-6-5 are left to
    // PickWords or to the unpackers, which read the flags from the image again, so a proc must be
    // called with an image of the same format as the one it was picked for.
    switch (image.colorSpace & kPVXFormatMask) {
    case kPVXGray:
        return kGray.Pick(bits);
    case kPVXRGB:
    case kPVXLab:
        return isIndexed ? kIndexed.Pick(bits) : PickRGB(image);
    case kPVXCMYK:
        return isIndexed ? kIndexed.Pick(bits) : PickInks(image);
    case kPVXGray | kPVXHasAlpha:
        return bits == 16 ? UnpackGrayAlpha : nullptr;
    case kPVXRGB | kPVXHasAlpha:
    case kPVXLab | kPVXHasAlpha:
        // Without a table alpha takes a whole byte, which leaves a single depth for each model: 16
        // bits for gray, 32 for RGB and Lab, 40 for CMYK.
        return isIndexed ? kIndexedRGBAlpha.Pick(bits) : bits == 32 ? UnpackRGBAlpha : nullptr;
    case kPVXCMYK | kPVXHasAlpha:
        return isIndexed ? kIndexedInksAlpha.Pick(bits) : bits == 40 ? UnpackInksAlpha : nullptr;
    }
    return nullptr;
}
