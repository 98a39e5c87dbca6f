// A solid colour becomes eight pattern words, one for each row modulo 8, which the fills only repeat.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Devices/PixelLayout.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr Fixed kWhite = kFixedOne - 1; // the highest value that a pattern is made of

// The colour of a paint in the device's components, a byte each, and its alpha: what a blend takes as constant.
struct PaintBytes {
    uint8_t value[5];

    bool IsGray() const { return value[0] == value[1] && value[1] == value[2]; }
};

// One itself would give 256, which wraps to 0 in a byte; the clamp makes it 255. A half, 0x8000,
// gives 128, and negative values give 0.
uint8_t ToByte(Fixed value)
{
    return uint8_t(std::clamp(value, 0, kWhite) >> 8);
}

// The fifth byte is the alpha, opaque when there is no colour to take it from.
PVX_INLINE PaintBytes SolidBytes(const Fixed (&components)[4], const PVXColor* color)
{
    return {{ToByte(components[0]), ToByte(components[1]), ToByte(components[2]), ToByte(components[3]),
             color ? ToByte(color->alpha) : uint8_t(0xFF)}};
}

// Patterns are put together with the leftmost pixel in the highest bits, but the processor stores
// the lowest byte first. After the swap 0x11223344 lies in memory as 11 22 33 44.
uint32_t FromHighByteFirst(uint32_t word)
{
    return __builtin_bswap32(word);
}

// For colours that look the same on each row.
void FillPattern(PVXDeviceWork& work, uint32_t word)
{
    std::fill_n(work.pattern, 8, word);
}

// Reads isXOR, which must be set before. Pixels of 24 and 40 bits do not fit evenly into a pattern
// word and take the fill that copies whole pixels.
void PickRunFill(PVXRasterDevice* device, bool oneRun)
{
    const PVXDeviceWork& work = *device->work;
    if (work.bitsPerPixel == 24 || work.bitsPerPixel == 40)
        device->runFillProc = RunFill24;
    else
        device->runFillProc = oneRun && !work.isXOR ? RunFillOneRun : RunFillPacked;
}

// Every paint begins here. False without memory for its mask rows.
PVX_INLINE bool BeginPaint(PVXRasterDevice* device, uint32_t mode, bool oneRun, uint32_t flags, const PVXRect16& bounds,
                           const PVXPoint16& origin)
{
    PVXDeviceWork& work = *device->work;
    // A blend ignores the XOR flag.
    work.isXOR = (flags & kPVXPaintXOR) && mode != kPVXPaintBlend;
    work.imageX0 = work.image->bounds.x0;
    work.rowPointer = work.RowAddress(bounds.y0);
    work.currentRow = bounds.y0;
    work.origin = origin;
    // The matrix column under the left edge of the image, counted from the origin so that the
    // dither stays with the origin. With imageX0 10 and origin.x 3 it is 7 & 3 = 3; the mask also
    // brings negative differences into 0 to 3.
    work.ditherColumn = (work.imageX0 - origin.x) & 3;
    if (mode == kPVXPaintMaskRows)
        return SetUpMaskRows(device, bounds);
    PickRunFill(device, oneRun);
    return true;
}

// ---- Dithered patterns

// The words of four pixels that repeat, for each row modulo 8. `pixelOf` makes a pixel from the row and the column
// of a dither matrix.
template<class PixelOf>
void DitherPattern(PVXDeviceWork& work, PixelOf pixelOf)
{
    // Each step pushes the earlier pixels up, so the first ends in the highest bits, where
    // FromHighByteFirst expects it. The matrix is four columns wide, and a word of 4, 8 or more
    // pixels holds it a whole number of times, so words join without a seam. With origin.y 3, row
    // 0 takes matrix row (0 - 3) & 7 = 5.
    for (int row = 0; row < 8; ++row) {
        uint32_t word = 0;
        for (int pixel = 0; pixel < work.pixelsPerWord; ++pixel)
            word = word << work.bitsPerPixel | pixelOf((row - work.origin.y) & 7, (pixel + work.ditherColumn) & 3);
        work.pattern[row] = FromHighByteFirst(word);
    }
}

// The gray is halved to 0 to 127 before the threshold is added, and the sum is the index into
// grayMap. A gray of 200 looks up 100 plus the threshold.
void GrayPattern(PVXDeviceWork& work, uint8_t gray, bool dither)
{
    const PVXDeviceColorTables& colors = work.colors;
    DitherPattern(work, [&](int row, int column) {
        return colors.grayMap[(gray >> 1) + (dither ? (*colors.grayDither)[row][column] : 0)];
    });
}

void IndexedPattern(PVXDeviceWork& work, const PaintBytes& color, bool dither)
{
    // Equal components go through the gray map instead of the colour tables.
    if (color.IsGray()) {
        GrayPattern(work, color.value[0], dither);
        return;
    }
    // All three components get the same threshold at a given place.
    const PVXDeviceColorTables& colors = work.colors;
    DitherPattern(work, [&](int row, int column) {
        const int threshold = dither ? (*colors.colorDither)[row][column] : 0;
        return colors.IndexOfHalved((color.value[0] >> 1) + threshold, (color.value[1] >> 1) + threshold,
                                    (color.value[2] >> 1) + threshold);
    });
}

// ---- Patterns of one pixel

uint32_t RepeatWord16(uint32_t pixel, const PVXImageRecord& image)
{
    // The swap puts the high byte first in memory: 0xF800 becomes 0x00F8, and the word 0x00F800F8
    // lies there as F8 00 F8 00.
    if (!(image.colorSpace & kPVXLittleEndian))
        pixel = __builtin_bswap16(uint16_t(pixel));
    return pixel << 16 | pixel;
}

// A pixel of 24 to 40 bits, also as the row of pixels that the fills of odd sizes copy from. Its alpha is opaque.
void BytePattern(PVXDeviceWork& work, const uint8_t* pixel)
{
    // Four bytes are read whatever the size of the pixel, so a caller with 24 bits must supply a
    // fourth.
    uint32_t word;
    std::memcpy(&word, pixel, sizeof word);
    FillPattern(work, word);
    if (work.bitsPerPixel == 32)
        return;
    // RepeatSolidPixels copies up to sixteen pixels at once from here.
    for (int i = 0; i < 16; ++i)
        std::memcpy(work.solidPixels + i * work.bytesPerPixel, pixel, work.bytesPerPixel);
}

void DirectPattern(PVXDeviceWork& work, const PaintBytes& color)
{
    const PVXImageRecord& image = *work.image;
    const auto [red, green, blue, unused, alpha] = color.value;
    if (work.bitsPerPixel == 16) {
        // With 565 green keeps six bits, otherwise five: full green is 0x07E0 in the first case
        // and 0x03E0 in the second, and full red is 0xF800 or 0x7C00.
        const uint32_t pixel = image.colorSpace & kPVX565 ? (red & 0xF8) << 8 | (green & 0xFC) << 3 | blue >> 3
                                                          : (red & 0xF8) << 7 | (green & 0xF8) << 2 | blue >> 3;
        FillPattern(work, RepeatWord16(pixel, image));
    } else if (work.bitsPerPixel == 24) {
        // The last byte is there for BytePattern, which reads four.
        const uint8_t forward[] = {red, green, blue, 0};
        const uint8_t backward[] = {blue, green, red, 0};
        BytePattern(work, image.colorSpace & kPVXLittleEndian ? backward : forward);
    } else {
        const PVXPixelLayout layout = LayoutOfPixel(image.colorSpace);
        uint8_t pixel[4];
        for (int i = 0; i < 3; ++i)
            pixel[layout.component[i]] = color.value[i];
        // An image without alpha gets 0 in its spare byte.
        pixel[layout.alpha] = image.colorSpace & kPVXHasAlpha ? 0xFF : 0;
        BytePattern(work, pixel);
    }
}

// The colour bits of every pixel, and no others.
uint32_t InvertingWord(const PVXImageRecord& image)
{
    // The top bit of a 15-bit colour belongs to no component and stays as it is.
    if (image.bitsPerPixel == 16 && !(image.colorSpace & kPVX565))
        return RepeatWord16(0x7FFF, image);
    // The byte number becomes a shift: an alpha in byte 3 gives 0x00FFFFFF, one in byte 0 gives
    // 0xFFFFFF00. Inverting with these words leaves the alpha alone.
    if (image.bitsPerPixel == 32 && (image.colorSpace & kPVXModelMask) == kPVXRGB)
        return ~(0xFFu << (LayoutOfPixel(image.colorSpace).alpha * 8));
    return ~0u;
}

// ---- White that overprints leaves what is there.

bool PaintNoRuns(PVXRasterDevice*, const int16_t*, int32_t)
{
    // Reports success like a fill that has drawn, since leaving the pixels alone is the wanted
    // result.
    return true;
}

bool PaintNoMask(PVXRasterDevice*, int32_t, int32_t, const uint8_t*, int32_t)
{
    return true;
}

bool BlendNoRow(PVXRasterDevice*, int32_t, int32_t, int32_t, const uint8_t*, uint8_t*)
{
    return true;
}

} // namespace

// Sets up a paint on a gray device. BeginPaint has to come before the patterns, because it decides
// isXOR and the dither column, and before the overprint case, which replaces the run fill that it
// picked.
bool SetPaintGray(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                  uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin)
{
    PVXDeviceWork& work = *device->work;
    work.isDithered = true;
    // Set again for each paint, as overprinting white may have replaced both the last time.
    device->maskFillProc = MaskFillPacked;
    device->blendRowsProc = BlendDeviceRow;
    if (!BeginPaint(device, mode, oneRun, flags, *bounds, *origin))
        return false;

    const bool solid = flags & kPVXPaintSolid;
    Fixed gray[4] = {};
    if (solid)
        device->spotColorProc(device, color, calibration, gray);
    const PaintBytes bytes = SolidBytes(gray, color);
    // Comes before the return below because a blend also needs its setup when the paint is not
    // solid.
    if (mode == kPVXPaintBlend)
        SetUpBlendPaint(device, bytes.value, solid);
    if (!solid)
        return true;

    // Below 8 bits there are too few grays, so a solid one is dithered whatever the flags say.
    if (!work.isXOR && work.bitsPerPixel < 8) {
        // An inverting paint takes the last branch instead and needs no gray.
        GrayPattern(work, bytes.value[0], true);
    } else if (work.overPrint && (flags & kPVXPaintOverPrint) && gray[0] >= kWhite) {
        // The test above looks at the full value, not the byte: 0xFF00 also becomes 255 but still
        // paints. All three procedures are replaced so that runs, masks and blends alike leave the
        // pixels.
        device->runFillProc = PaintNoRuns;
        device->maskFillProc = PaintNoMask;
        device->blendRowsProc = BlendNoRow;
    } else {
        // The multiplication repeats the byte: 0x80 becomes 0x80808080.
        FillPattern(work, work.isXOR ? ~0u : work.colors.grayMap[bytes.value[0]] * 0x01010101u);
    }
    return true;
}

// Sets up a paint on an RGB device, direct or indexed, and builds the pattern words again if
// something that shapes them has changed.
bool SetPaintRGB(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                 uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin)
{
    PVXDeviceWork& work = *device->work;
    work.isDithered = flags & kPVXPaintDither;
    if (!BeginPaint(device, mode, oneRun, flags, *bounds, *origin))
        return false;

    const bool solid = flags & kPVXPaintSolid;
    Fixed components[4] = {};
    if (solid)
        device->spotColorProc(device, color, calibration, components);
    if (mode == kPVXPaintBlend)
        SetUpBlendPaint(device, SolidBytes(components, color).value, solid);
    // An inversion needs its words even without a solid colour, since they depend on the image and
    // not on the paint.
    if (!solid && !work.isXOR)
        return true;

    // The patterns stay while they are those of the last paint.
    const uint32_t kind = flags & (work.isXOR ? kPVXPaintXOR : kPVXPaintDither);
    // The origin and imageX0 are in the key because the dither shifts with them. The alpha is left
    // out, since no pattern here takes it from the colour.
    const PVXDeviceWork::PaintKey key = {kind, components[0], components[1], components[2], *origin, work.imageX0};
    if (key == work.paintKey)
        return true;
    work.paintKey = key;
    if (work.isXOR)
        FillPattern(work, InvertingWord(*work.image));
    else if (work.bitsPerPixel >= 16)
        DirectPattern(work, SolidBytes(components, color));
    else
        IndexedPattern(work, SolidBytes(components, color), work.isDithered);
    return true;
}

// Sets up a paint on a CMYK device. There is no dither and no inversion: the XOR flag is taken out
// before BeginPaint sees it, so isXOR is false.
bool SetPaintCMYK(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                  uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin)
{
    PVXDeviceWork& work = *device->work;
    work.isDithered = false;
    if (!BeginPaint(device, mode, oneRun, flags & ~kPVXPaintXOR, *bounds, *origin))
        return false;

    const bool solid = flags & kPVXPaintSolid;
    Fixed inks[4] = {};
    if (solid)
        device->spotColorProc(device, color, calibration, inks);
    const PaintBytes bytes = SolidBytes(inks, color);
    if (mode == kPVXPaintBlend)
        SetUpBlendPaint(device, bytes.value, solid);
    if (!solid)
        return true;

    const PVXPixelLayout layout = LayoutOfPixel(work.image->colorSpace);
    // Five bytes even for a pixel of 32 bits: without alpha the layout puts that byte at 4, behind
    // the four inks, where BytePattern does not copy it.
    uint8_t pixel[5];
    pixel[layout.alpha] = 0xFF;
    for (int i = 0; i < 4; ++i)
        pixel[layout.component[i]] = bytes.value[i];
    BytePattern(work, pixel);
    return true;
}
