// Rows of device samples as pixels, and pixels as samples. Packed rows are whole words and begin with the word that
// holds their first pixel.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Devices/PixelLayout.h"

#include <algorithm>

namespace {

// ---- Levels and indices of 1 to 8 bits

// The pixels before the first sample repeat it, those behind the last one repeat that. `pixelOf` makes a pixel from
// a sample and a column of the dither.
template<int Bits, int SampleBytes, class PixelOf>
void PackWords(const PVXDeviceWork& work, const uint8_t* source, uint8_t* destination, int32_t count, PixelOf pixelOf)
{
    // Without this, `last` would point before the source and padding alone could still write a
    // word.
    if (count <= 0)
        return;
    const uint8_t* const last = source + (count - 1) * SampleBytes;
    // With Bits = 4, a pad of 3 and 6 samples there are 36 bits, so two words. The first holds
    // sample 0 four times, three of them padding, then samples 1 to 4; the second repeats sample 5
    // eight times.
    int32_t pad = work.padCount;
    for (int32_t bits = (pad + count) * Bits; bits > 0; bits -= 32, destination += 4) {
        uint32_t word = 0;
        for (int pixel = 0; pixel < 32 / Bits; ++pixel) {
            // The first pixel ends up in the highest bits. A word holds a multiple of four pixels,
            // so the dither column runs on unbroken from one word to the next.
            word = word << Bits | pixelOf(source, (pixel + work.ditherColumn) & 3);
            if (pad > 0)
                --pad;
            else if (source < last)
                source += SampleBytes;
        }
        // The swap puts the first pixel into the first byte in memory on a little-endian machine.
        StoreWord(destination, __builtin_bswap32(word));
    }
}

const uint8_t* DitherRow(const PVXDeviceWork& work, const PVXDitherMatrix& matrix)
{
    // The matrix repeats after eight rows. The mask also works above the origin, where a
    // difference of -1 gives row 7.
    return matrix[(work.currentRow - work.origin.y) & 7];
}

template<int Bits>
void PackGrayRowDithered(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count)
{
    const PVXDeviceWork& work = *device->work;
    const uint8_t* const threshold = DitherRow(work, *work.colors.grayDither);
    PackWords<Bits, 1>(work, source, destination, count, [&](const uint8_t* gray, int column) {
        // Halving brings the gray to 0 to 127, which leaves room for the threshold in the table
        // index.
        return work.colors.grayMap[(*gray >> 1) + threshold[column]];
    });
}

void PackGrayRow8(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count)
{
    const PVXDeviceWork& work = *device->work;
    // Here the whole gray is the index, while the dithered rows use half of it plus a threshold,
    // so the contents of grayMap have to suit the packer in use.
    PackWords<8, 1>(work, source, destination, count,
                    [&](const uint8_t* gray, int) { return work.colors.grayMap[*gray]; });
}

template<int Bits>
void PackRGBRowToIndex(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count)
{
    const PVXDeviceWork& work = *device->work;
    const uint8_t* const thresholds = DitherRow(work, *work.colors.colorDither);
    // One threshold serves all three components of a pixel; color[0] is the pad and is left out.
    PackWords<Bits, 4>(work, source, destination, count, [&](const uint8_t* color, int column) {
        const int threshold = thresholds[column];
        return work.colors.IndexOfHalved((color[1] >> 1) + threshold, (color[2] >> 1) + threshold,
                                         (color[3] >> 1) + threshold);
    });
}

// ---- Direct colour, from samples of 4 bytes: pad, R, G, B

template<bool LittleEndian, bool SixGreenBits>
void PackRGBRow16(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count)
{
    // Pixels before the first sample are only place holders up to the word's start; PutRowPacked
    // begins its copy behind them.
    for (int32_t pad = device->work->padCount; pad > 0; --pad, destination += 2)
        StoreWord<uint16_t>(destination, 0);
    for (; count > 0; --count, source += 4, destination += 2) {
        const int red = source[1], green = source[2], blue = source[3];
        // Red 255, green 128 and blue 8 give 0xF800 | 0x400 | 1 = 0xFC01 with six green bits, and
        // 0x7C00 | 0x200 | 1 = 0x7E01 with five.
        const int pixel = SixGreenBits ? (red & 0xF8) << 8 | (green & 0xFC) << 3 | blue >> 3
                                       : (red & 0xF8) << 7 | (green & 0xF8) << 2 | blue >> 3;
        StoreWord(destination, LittleEndian ? uint16_t(pixel) : __builtin_bswap16(uint16_t(pixel)));
    }
}

template<bool LittleEndian>
void PackRGBRow24(PVXRasterDevice*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    // There is no padding here: the row starts with its first pixel, as PutRow24 expects.
    for (; count > 0; --count, source += 4, destination += 3) {
        destination[0] = source[LittleEndian ? 3 : 1];
        destination[1] = source[2];
        destination[2] = source[LittleEndian ? 1 : 3];
    }
}

// Also for inks, and the way back.
PVX_FOR_WIDE_VECTORS void SwapRow32(const uint8_t* source, uint8_t* destination, int32_t count)
{
    constexpr int32_t kPixels = sizeof(PVXVector) / 4;
    // memcpy lets both rows lie at any address. Pixels that do not fill a vector are left to the
    // loop below.
    for (; count >= kPixels; count -= kPixels, source += sizeof(PVXVector), destination += sizeof(PVXVector)) {
        PVXVector pixels;
        std::memcpy(&pixels, source, sizeof pixels);
        SwapBytes(pixels);
        std::memcpy(destination, &pixels, sizeof pixels);
    }
    for (; count > 0; --count, source += 4, destination += 4)
        StoreWord(destination, __builtin_bswap32(LoadWord<uint32_t>(source)));
}

void PackRGBRow32Swapped(PVXRasterDevice*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    SwapRow32(source, destination, count);
}

// Pixels whose alpha comes last: the pad before a sample's colours goes behind them.
void PackRGBRow32AlphaLast(PVXRasterDevice*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    // On a little-endian machine the pad is the lowest byte of the word; rotating right by 8 moves
    // it to the top, so pad, R, G, B becomes R, G, B, pad in memory.
    for (; count > 0; --count, source += 4, destination += 4)
        StoreWord(destination, std::rotr(LoadWord<uint32_t>(source), 8));
}

void CopyRow32(PVXRasterDevice*, const uint8_t* source, uint8_t* destination, int32_t count)
{
    // A negative count would become a huge size_t, so it is raised to 0 first.
    std::memcpy(destination, source, size_t(std::max(count, 0)) * 4);
}

// ---- Pixels as samples

// The place of a pixel's bits in a row of 1 to 8 bits a pixel.
uint32_t PixelBits(const uint8_t* row, int32_t x, int32_t bits)
{
    // Pixel 5 at 2 bits begins at bit 10, so byte 1 is shifted right by 8 - 2 - 2 = 4 and masked
    // with 3. The leftmost pixel of a byte is in its highest bits.
    const int32_t first = x * bits;
    return row[first >> 3] >> (8 - bits - (first & 7)) & ((1 << bits) - 1);
}

void UnpackGrayRow(PVXRasterDevice*, const PVXImageRecord* image, const uint8_t* pixels, uint8_t* samples,
                   int32_t first, int32_t count)
{
    const int32_t bits = image->bitsPerPixel;
    // XOR with all ones turns a level into the greatest level minus itself: at 2 bits, 1 becomes
    // 2.
    const uint32_t inversion = IsGrayReversed(*image) ? (1 << bits) - 1 : 0;
    const uint8_t* const grays = GrayOfLevels(bits);
    for (int32_t x = first; x < first + count; ++x) {
        const uint32_t level = PixelBits(pixels, x, bits) ^ inversion;
        *samples++ = bits == 8 ? uint8_t(level) : grays[level];
    }
}

void UnpackIndexedRow(PVXRasterDevice*, const PVXImageRecord* image, const uint8_t* pixels, uint8_t* samples,
                      int32_t first, int32_t count)
{
    for (int32_t x = first; x < first + count; ++x, samples += 4) {
        const uint32_t index = PixelBits(pixels, x, image->bitsPerPixel);
        // An empty table has no entry to fall back on, and colorCount - 1 would wrap around, so
        // the sample becomes zeros.
        if (image->colorCount == 0 || !image->colorTable)
            std::memset(samples, 0, 4);
        else
            std::memcpy(samples, image->colorTable + std::min(index, image->colorCount - 1) * 4, 4);
    }
}

template<bool LittleEndian>
void UnpackRow16(PVXRasterDevice*, const PVXImageRecord* image, const uint8_t* pixels, uint8_t* samples, int32_t first,
                 int32_t count)
{
    const bool sixGreenBits = image->colorSpace & kPVX565;
    // The top bits are repeated at the bottom so that the full range is reached: 31 becomes 255
    // and 16 becomes 132. Bits above the low five are dropped, so callers need not mask.
    const auto widen5 = [](int value) { return uint8_t((value & 31) << 3 | (value & 31) >> 2); };
    pixels += first * 2;
    for (; count > 0; --count, pixels += 2, samples += 4) {
        // Putting the pixel together from single bytes makes the result independent of alignment
        // and of the machine's byte order.
        const int pixel = pixels[LittleEndian ? 1 : 0] << 8 | pixels[LittleEndian ? 0 : 1];
        samples[0] = 0;
        samples[1] = widen5(pixel >> (sixGreenBits ? 11 : 10));
        // Six bits get their top two repeated below them, so 63 becomes 255.
        samples[2] = sixGreenBits ? uint8_t((pixel >> 5 & 63) << 2 | (pixel >> 9 & 3)) : widen5(pixel >> 5);
        samples[3] = widen5(pixel);
    }
}

template<bool LittleEndian>
void UnpackRow24(PVXRasterDevice*, const PVXImageRecord*, const uint8_t* pixels, uint8_t* samples, int32_t first,
                 int32_t count)
{
    pixels += first * 3;
    for (; count > 0; --count, pixels += 3, samples += 4) {
        samples[0] = 0;
        samples[1] = pixels[LittleEndian ? 2 : 0];
        samples[2] = pixels[1];
        samples[3] = pixels[LittleEndian ? 0 : 2];
    }
}

void UnpackRow32Swapped(PVXRasterDevice*, const PVXImageRecord*, const uint8_t* pixels, uint8_t* samples, int32_t first,
                        int32_t count)
{
    // Reversing the bytes is its own inverse, so the routine that packs also unpacks.
    SwapRow32(pixels + first * 4, samples, count);
}

void UnpackRow32AlphaLast(PVXRasterDevice*, const PVXImageRecord*, const uint8_t* pixels, uint8_t* samples,
                          int32_t first, int32_t count)
{
    pixels += first * 4;
    // The counterpart of PackRGBRow32AlphaLast: rotating left by 8 brings the last byte to the
    // front, from R, G, B, alpha to alpha, R, G, B.
    for (; count > 0; --count, pixels += 4, samples += 4)
        StoreWord(samples, std::rotl(LoadWord<uint32_t>(pixels), 8));
}

bool IsAlphaLast(const PVXImageRecord& image)
{
    // Without kPVXHasAlpha the position flag has no effect, and the pixel is taken to have its
    // spare byte first.
    return (image.colorSpace & kPVXHasAlpha) && (image.colorSpace & kPVXAlphaLast);
}

decltype(PVXRasterDevice::packRowProc) PickPackRGBRowProc(const PVXImageRecord& image)
{
    const bool littleEndian = image.colorSpace & kPVXLittleEndian;
    switch (image.bitsPerPixel) {
    case 4:
        return PackRGBRowToIndex<4>;
    case 8:
        return PackRGBRowToIndex<8>;
    case 16:
        if (image.colorSpace & kPVX565)
            return littleEndian ? PackRGBRow16<true, true> : PackRGBRow16<false, true>;
        return littleEndian ? PackRGBRow16<true, false> : PackRGBRow16<false, false>;
    case 24:
        return littleEndian ? PackRGBRow24<true> : PackRGBRow24<false>;
    }
    // Little-endian order is tested first and so wins over alpha last. Null means that the samples
    // already have the layout of the pixels.
    return littleEndian ? PackRGBRow32Swapped : IsAlphaLast(image) ? PackRGBRow32AlphaLast : nullptr;
}

} // namespace

decltype(PVXRasterDevice::packRowProc) PickPackRowProc(const PVXImageRecord& image, uint32_t deviceFlags)
{
    switch (image.colorSpace & kPVXModelMask) {
    case kPVXGray:
        // Null lets 8-bit gray samples stand as pixels; a decode or a packed device sends them
        // through grayMap instead.
        if (image.bitsPerPixel == 8)
            return image.decode || (deviceFlags & kPVXDevicePacked) ? PackGrayRow8 : nullptr;
        return image.bitsPerPixel == 1   ? PackGrayRowDithered<1>
               : image.bitsPerPixel == 2 ? PackGrayRowDithered<2>
                                         : PackGrayRowDithered<4>;
    case kPVXRGB:
        return PickPackRGBRowProc(image);
    }
    // For the other colour models a change of byte order at 32 bits is the one conversion offered.
    return image.bitsPerPixel == 32 && (image.colorSpace & kPVXLittleEndian) ? PackRGBRow32Swapped : nullptr;
}

decltype(PVXRasterDevice::unpackRowProc) PickUnpackRowProc(const PVXImageRecord& image)
{
    const bool littleEndian = image.colorSpace & kPVXLittleEndian;
    // 8-bit gray without a decode gets null, its pixels being samples already; fewer bits have to
    // be widened to a byte.
    if ((image.colorSpace & kPVXModelMask) == kPVXGray)
        return image.bitsPerPixel < 8 || image.decode ? UnpackGrayRow : nullptr;
    switch (image.bitsPerPixel) {
    case 4:
    case 8:
        return UnpackIndexedRow;
    case 16:
        return littleEndian ? UnpackRow16<true> : UnpackRow16<false>;
    case 24:
        return littleEndian ? UnpackRow24<true> : UnpackRow24<false>;
    case 32:
        return littleEndian ? UnpackRow32Swapped : IsAlphaLast(image) ? UnpackRow32AlphaLast : nullptr;
    }
    return nullptr;
}

void PackGrayRowToIndexedRGB(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count)
{
    // The gray packers write whatever grayMap holds as the pixel, so for an indexed image its
    // entries have to be colour indices.
    if (device->work->bitsPerPixel == 4)
        PackGrayRowDithered<4>(device, source, destination, count);
    else
        PackGrayRowDithered<8>(device, source, destination, count);
}

bool RowConverterSetup(PVXRasterDevice* device, const PVXPoint16* spanOrigin, const PVXPoint16* ditherOrigin)
{
    PVXDeviceWork& work = *device->work;
    work.origin = *ditherOrigin;
    // Columns repeat after four. A span at 10 with the dither origin at 3 starts in column 3, and
    // a span left of the origin also gets a column from 0 to 3.
    work.ditherColumn = (spanOrigin->x - ditherOrigin->x) & 3;
    const uint32_t format = work.image->colorSpace & kPVXFormatMask;
    device->ditherRowProc = nullptr;
    // Other formats succeed too, but with ditherRowProc null, so the result alone does not tell
    // that there is a converter.
    if (format != kPVXGray && format != kPVXRGB)
        return true;
    device->ditherRowProc = PickPackRowProc(*work.image, device->flags);
    // A null pick means no conversion, but the dither needs a proc to call. Gray goes through the
    // table and RGB is copied.
    if (!device->ditherRowProc)
        device->ditherRowProc = format == kPVXGray ? PackGrayRow8 : CopyRow32;
    return true;
}

bool PutRowPacked(PVXRasterDevice* device, const uint8_t* row, int32_t x, int32_t count, int32_t, uint8_t* imageRow)
{
    const PVXDeviceWork& work = *device->work;
    // Positions are in bits from here on. At 4 bits, x = 9 and count = 3 give first = 36, end = 48
    // and rowStart = 4: the low half of byte 4 comes from row[0] and byte 5 from row[1].
    const int32_t first = x << work.pixelShift;
    const int32_t end = (x + count) << work.pixelShift;
    const int32_t rowStart = (first >> 5) * 4; // where the packed row begins in that of the image
    const int32_t firstByte = first >> 3, endByte = end >> 3;
    const int head = 0xFF >> (first & 7);
    // When the run ends on a byte boundary tail is 0, and the byte at endByte, which may lie
    // behind the image row, is left alone.
    const int tail = 0xFF00 >> (end & 7) & 0xFF;
    const auto putPart = [&](int32_t byte, int mask) {
        imageRow[byte] = ReplacePixels::Mix<uint8_t>(imageRow[byte], row[byte - rowStart], uint8_t(mask));
    };
    // A run inside one byte needs both masks at once. At 1 bit, x = 2 and count = 3 give 0x3F &
    // 0xF8 = 0x38, the pixels 2 to 4; an empty run gives 0 and writes nothing.
    if (firstByte == endByte) {
        if (head & tail)
            putPart(firstByte, head & tail);
        return true;
    }
    // The first byte that belongs wholly to the run; a partial one before it is mixed so that
    // neighbouring pixels survive.
    const int32_t wholeBytes = (first + 7) >> 3;
    if (first & 7)
        putPart(firstByte, head);
    std::memcpy(imageRow + wholeBytes, row + wholeBytes - rowStart, endByte - wholeBytes);
    if (tail)
        putPart(endByte, tail);
    return true;
}

bool PutRow24(PVXRasterDevice* device, const uint8_t* row, int32_t x, int32_t count, int32_t, uint8_t* imageRow)
{
    const int32_t bytes = device->work->bytesPerPixel;
    // `x` moves only the destination, because the row begins with the run's first pixel.
    std::memcpy(imageRow + x * bytes, row, size_t(count) * bytes);
    return true;
}
