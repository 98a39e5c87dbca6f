// Blends of pixels that hold their colour, eight at a time. Colours mix with 6 bits of precision.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PartFactors.h"
#include "Graphics/Devices/PixelFill.h"

#include <algorithm>

namespace {

using Pixels = PVXVector; // four bytes each
using Halves = uint16_t __attribute__((vector_size(sizeof(Pixels))));
// Eight in effect: Gather lists eight values and RowBlend reads coverage as one 64-bit word, so a
// vector of another size would break both.
constexpr int kPixels = sizeof(Pixels) / 4;

// The alpha of each pixel, and what it leaves of the pixel and takes of the paint.
struct Weights {
    Halves alpha;
    Halves stays;
    Halves comes;

    // The factor 0x10001 copies a value into both 16-bit halves of a pixel: 128 becomes
    // 0x00800080. Alpha 128 uses entry 32 for the paint and entry 31 for the pixel; the two
    // entries add up to 63 for any alpha.
    PVX_INLINE void SetAll(uint8_t value)
    {
        alpha = (Halves)(Pixels{} + value * 0x10001u);
        stays = (Halves)(Pixels{} + kPartFactors.twice[63 - (value >> 2)]);
        comes = (Halves)(Pixels{} + kPartFactors.twice[value >> 2]);
    }
    PVX_INLINE void Set(const uint8_t* coverage)
    {
        using Bytes = uint8_t __attribute__((vector_size(kPixels)));
        Bytes alphas;
        std::memcpy(&alphas, coverage, sizeof alphas);
        alpha = (Halves)(__builtin_convertvector(alphas, Pixels) * 0x10001);
        Gather([&](int i) { return kPartFactors.twice[63 - (coverage[i] >> 2)]; }, stays);
        Gather([&](int i) { return kPartFactors.twice[coverage[i] >> 2]; }, comes);
    }

private:
    template<class ValueOf>
    PVX_INLINE void Gather(ValueOf valueOf, Halves& out)
    {
        out = (Halves)Pixels{valueOf(0), valueOf(1), valueOf(2), valueOf(3),
                             valueOf(4), valueOf(5), valueOf(6), valueOf(7)};
    }
};

// ---- Formats
//
// Each loads and stores eight pixels, four bytes for each. Samples come with the pad or C first.

struct ColorLayout {
    uint32_t sampleOrder; // a PVXByteOrder: how samples are turned into pixels
    uint32_t colorMask;   // the bytes that are colour
    uint32_t white;
};

// A sample of RGB lies in memory as pad, red, green, blue. Reversing the bytes gives blue, green,
// red, pad; the rotation by 8 bits gives red, green, blue, pad. Any other order leaves the samples
// as they came.
PVX_INLINE void OrderSamples(Pixels& samples, uint32_t byteOrder)
{
    if (byteOrder == kPVXLowByteFirst)
        SwapBytes(samples);
    else if (byteOrder == kPVXAlphaBehind)
        samples = samples >> 8 | samples << 24;
}

struct Pixels32 : ColorLayout {
    static constexpr int kSize = 4;

    PVX_INLINE void Load(const uint8_t* at, Pixels& out) const { std::memcpy(&out, at, sizeof out); }
    PVX_INLINE void Store(const Pixels& pixels, uint8_t* at) const { std::memcpy(at, &pixels, sizeof pixels); }
};

// Pixels of three bytes, or of five with the alpha on either side.
template<int PixelBytes>
struct OddPixels : ColorLayout {
    static constexpr int kSize = PixelBytes;
    static constexpr int kColors = PixelBytes == 3 ? 3 : 4;

    // Offset of the colour within a pixel: 1 where the alpha byte comes first.
    int firstColor;

    PVX_INLINE void Load(const uint8_t* at, Pixels& out) const
    {
        uint32_t words[kPixels] = {};
        // Copies only the colour bytes, so nothing behind the last pixel is read. With three bytes
        // the top byte of each word stays 0.
        for (int i = 0; i < kPixels; ++i)
            std::memcpy(&words[i], at + i * PixelBytes + firstColor, kColors);
        std::memcpy(&out, words, sizeof out);
    }
    PVX_INLINE void Store(const Pixels& pixels, uint8_t* at) const
    {
        uint32_t words[kPixels];
        std::memcpy(words, &pixels, sizeof words);
        for (int i = 0; i < kPixels; ++i)
            std::memcpy(at + i * PixelBytes + firstColor, &words[i], kColors);
    }
};

// R, G and B as the top six bits of three bytes; a field of five bits takes the bit below it along. The fourth byte
// keeps the bit of 5-5-5 that is no colour.
template<bool SixGreenBits>
struct Pixels16 : ColorLayout {
    static constexpr int kSize = 2;
    static constexpr int kToRed = SixGreenBits ? 8 : 7;
    static constexpr int kToGreen = SixGreenBits ? 5 : 6;
    static constexpr uint32_t kGreen = SixGreenBits ? 0x7E0 : 0x3E0;
    static constexpr uint32_t kNoColor = SixGreenBits ? 0 : 0x8000;
    using Words = uint16_t __attribute__((vector_size(2 * kPixels)));

    bool swapped;

    // Spreads a pixel over a word: red in the low byte, green next, blue third. White in 5-6-5 is
    // 0xFFFF and comes out as 0xF8FCFC: blue has no bit below it to take along, so its byte ends
    // at 0xF8.
    PVX_INLINE void Load(const uint8_t* at, Pixels& out) const
    {
        Words words;
        std::memcpy(&words, at, sizeof words);
        if (swapped)
            words = words << 8 | words >> 8;
        // Widened first, since blue moves up by 19 bits and would leave a 16-bit word.
        const Pixels pixel = __builtin_convertvector(words, Pixels);
        out = (pixel >> kToRed & 0xFC) | (pixel << kToGreen & 0xFC00) | (pixel << 19 & 0xFC0000) |
              (pixel & kNoColor) << 16;
    }
    // Undoes Load and drops the bits that were taken along. Red 0xF8 goes back to 0xF800 in 5-6-5
    // and to 0x7C00 in 5-5-5.
    PVX_INLINE void Store(const Pixels& color, uint8_t* at) const
    {
        const Pixels pixel =
            (color & 0xF8) << kToRed | (color >> kToGreen & kGreen) | (color >> 19 & 0x1F) | (color >> 16 & kNoColor);
        Words words = __builtin_convertvector(pixel, Words);
        if (swapped)
            words = words << 8 | words >> 8;
        std::memcpy(at, &words, sizeof words);
    }
};

// ---- Rows

struct RowPaint {
    const uint8_t* colorRow; // samples, or null: `color` for all
    const uint8_t* coverage; // or null: `alpha` for all
    uint32_t color;          // a sample
    uint8_t alpha;
};

// A row at work. Whatever is constant along it is worked out once.
template<bool SolidGray, class Format>
struct RowBlend {
    const Format format;
    const uint8_t* colorRow;
    const uint8_t* coverage;
    Halves fromWhite; // 256 - gray
    Weights weights;
    Pixels source, coming;

    // The source is put in pixel order before its share is taken, so that coming can be added to
    // loaded pixels as it is. Without colorRow and coverage, both hold for the whole row.
    PVX_INLINE RowBlend(const Format& format, const RowPaint& paint)
        : format(format),
          colorRow(paint.colorRow),
          coverage(paint.coverage)
    {
        fromWhite = (Halves)(Pixels{} + (256 - (paint.color >> 24)) * 0x10001u);
        weights.SetAll(paint.alpha);
        source = Pixels{} + paint.color;
        OrderSamples(source, format.sampleOrder);
        coming = source;
        TakeParts(coming, weights.comes);
    }

    // Blends eight pixels and moves the row pointers on by eight, also where it returns early;
    // otherwise the next call would pair pixels with the wrong paint.
    PVX_INLINE void Blend(uint8_t* at)
    {
        if (colorRow) {
            std::memcpy(&source, colorRow, sizeof source);
            OrderSamples(source, format.sampleOrder);
            colorRow += sizeof source;
        }
        if (coverage) {
            // Looks at eight alphas at once: uncovered pixels are not touched, and fully covered
            // ones need no mixing.
            const auto alphas = LoadWord<uint64_t>(coverage);
            const uint8_t* const row = coverage;
            coverage += kPixels;
            if (alphas == 0)
                return;
            if (alphas == ~uint64_t(0)) {
                Replace(at);
                return;
            }
            weights.Set(row);
        }
        if (colorRow || coverage) {
            coming = source;
            TakeParts(coming, weights.comes);
        }
        Pixels under;
        format.Load(at, under);
        Pixels mixed = under;
        TakeParts(mixed, weights.stays);
        mixed += coming;
        if (SolidGray)
            PutOverWhite(under, mixed);
        // Alpha 255 takes the source itself, as the mix uses only six bits of the alpha. Both
        // halves of a pixel hold the same alpha, so the comparison gives 32 set or 32 clear bits.
        const Pixels opaque = (Pixels)(weights.alpha == 255);
        const Pixels painted = (Pixels)(weights.alpha != 0) & format.colorMask;
        mixed = (source & opaque) | (mixed & ~opaque);
        // Comes last: it puts back the pixels with alpha 0 and the bits outside colorMask, which
        // the steps above may have overwritten.
        mixed = (mixed & painted) | (under & ~painted);
        format.Store(mixed, at);
    }

    PVX_INLINE void Replace(uint8_t* at) const
    {
        Pixels under;
        format.Load(at, under);
        format.Store((source & format.colorMask) | (under & ~format.colorMask), at);
    }

    // On white, of which most pages consist, a gray keeps all its levels.
    PVX_INLINE void PutOverWhite(const Pixels& under, Pixels& mixed) const
    {
        // Fits in 16 bits, as the product is at most 255 * 256 = 65280. Black at alpha 128 gives
        // (65535 - 128 * 256) >> 8 = 127.
        const Halves value = (65535 - weights.alpha * fromWhite) >> 8;
        const Pixels white = (Pixels)((under & format.colorMask) == format.white);
        mixed = ((Pixels)(value << 8 | value) & white) | (mixed & ~white);
    }
};

template<bool SolidGray = false, class Format>
PVX_INLINE void BlendRow(const Format& format, const RowPaint& paint, uint8_t* at, int32_t count)
{
    RowBlend<SolidGray, Format> row(format, paint);
    for (; count >= kPixels; count -= kPixels, at += kPixels * Format::kSize)
        row.Blend(at);
    if (count <= 0)
        return;
    // The last pixels are blended where there is room for eight.
    uint8_t pixels[kPixels * Format::kSize] = {}, colors[sizeof(Pixels)] = {}, alphas[kPixels] = {};
    // Blend reads and writes eight of everything, so the rest goes through padded copies. Coverage
    // is padded with 0, and only count pixels are copied back, so whatever lies behind the row is
    // left alone.
    std::memcpy(pixels, at, count * Format::kSize);
    // These are the row's own pointers, not those in paint, because the loop has moved them on.
    if (row.colorRow)
        row.colorRow = static_cast<uint8_t*>(std::memcpy(colors, row.colorRow, count * 4));
    if (row.coverage)
        row.coverage = static_cast<uint8_t*>(std::memcpy(alphas, row.coverage, count));
    row.Blend(pixels);
    std::memcpy(at, pixels, count * Format::kSize);
}

// The constant has red first and no pad in front. Shifting its word by 8 bits puts an empty pad
// there, which makes it a sample like those in colorRow.
RowPaint PaintOfRGB(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant)
{
    return {colorRow, coverage, LoadWord<uint32_t>(constant) << 8, constant[4]};
}

RowPaint PaintOfInks(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant)
{
    return {colorRow, coverage, LoadWord<uint32_t>(constant), constant[4]};
}

// kPVXAlphaBehind fits the words that Load makes, whatever the order in memory; that order only
// decides whether bytes are swapped. The last value is white as Load spreads it.
template<bool SixGreenBits>
Pixels16<SixGreenBits> WordFormat(uint32_t byteOrder)
{
    return {{kPVXAlphaBehind, 0x00FFFFFF, 0x00F8FCFC}, byteOrder != kPVXLowByteFirst};
}

Pixels32 RGBFormat(uint32_t byteOrder)
{
    // Only kPVXHighByteFirst has the pad in front, which is the low byte of a word here. With all
    // parts at 255, white equals the mask.
    const uint32_t mask = byteOrder == kPVXHighByteFirst ? 0xFFFFFF00 : 0x00FFFFFF;
    return {{byteOrder, mask, mask}};
}

} // namespace

PVX_FOR_WIDE_VECTORS void Blend555Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                      uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    BlendRow(WordFormat<false>(byteOrder), PaintOfRGB(colorRow, coverage, constant), firstPixel, count);
}

PVX_FOR_WIDE_VECTORS void Blend565Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                      uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    BlendRow(WordFormat<true>(byteOrder), PaintOfRGB(colorRow, coverage, constant), firstPixel, count);
}

PVX_FOR_WIDE_VECTORS void Blend24Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                     uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    // Three-byte pixels have no pad in front: red, green, blue in memory needs the sample's pad
    // moved behind the colour, into the byte that is not stored.
    const uint32_t order = byteOrder == kPVXLowByteFirst ? kPVXLowByteFirst : kPVXAlphaBehind;
    const OddPixels<3> format = {{order, 0x00FFFFFF, 0x00FFFFFF}, 0};
    BlendRow(format, PaintOfRGB(colorRow, coverage, constant), firstPixel, count);
}

PVX_FOR_WIDE_VECTORS void Blend32Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                     uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    BlendRow(RGBFormat(byteOrder), PaintOfRGB(colorRow, coverage, constant), firstPixel, count);
}

PVX_FOR_WIDE_VECTORS void BlendCMYKRow(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                       uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    // All four bytes are inks, so none is masked. White is not looked at, since BlendRow runs here
    // without SolidGray.
    const Pixels32 format = {{byteOrder, ~0u, 0}};
    BlendRow(format, PaintOfInks(colorRow, coverage, constant), firstPixel, count);
}

PVX_FOR_WIDE_VECTORS void BlendCMYK40Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant,
                                         uint8_t* firstPixel, int32_t count, uint32_t byteOrder)
{
    // The alpha lies outside the four bytes that are loaded, so alpha in front and alpha behind
    // share one order of inks and differ in firstColor alone.
    const uint32_t order = byteOrder == kPVXLowByteFirst ? kPVXLowByteFirst : kPVXHighByteFirst;
    const OddPixels<5> format = {{order, ~0u, 0}, byteOrder == kPVXHighByteFirst ? 1 : 0};
    BlendRow(format, PaintOfInks(colorRow, coverage, constant), firstPixel, count);
}

// Byte order and paint come from work->blend, so SetUpBlendPaint must have run. x counts from the
// image's left edge, and a pixel takes two bytes.
PVX_FOR_WIDE_VECTORS void Blend555GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage,
                                          uint8_t* imageRow, int32_t x, int32_t count)
{
    BlendRow<true>(WordFormat<false>(work->blend.byteOrder), PaintOfRGB(colorRow, coverage, work->blend.constant),
                   imageRow + x * 2, count);
}

PVX_FOR_WIDE_VECTORS void Blend565GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage,
                                          uint8_t* imageRow, int32_t x, int32_t count)
{
    BlendRow<true>(WordFormat<true>(work->blend.byteOrder), PaintOfRGB(colorRow, coverage, work->blend.constant),
                   imageRow + x * 2, count);
}

// The mix over white is worked out from the constant alone, so this suits one gray for the whole
// row; SetUpBlendPaint asks for it only then.
PVX_FOR_WIDE_VECTORS void Blend32GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage,
                                         uint8_t* imageRow, int32_t x, int32_t count)
{
    BlendRow<true>(RGBFormat(work->blend.byteOrder), PaintOfRGB(colorRow, coverage, work->blend.constant),
                   imageRow + x * 4, count);
}
