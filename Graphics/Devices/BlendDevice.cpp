// How a device mixes a paint into its pixels, row by row.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PartFactors.h"
#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Devices/PixelLayout.h"

#include <algorithm>
#include <utility>

namespace {

// The order of the tests matters: an image with its low byte first gets kPVXLowByteFirst even if
// it also has its alpha last.
PVXByteOrder ByteOrderOf(const PVXImageRecord& image)
{
    if (image.bitsPerPixel < 16)
        return kPVXWholeBytes;
    if (image.colorSpace & kPVXLittleEndian)
        return kPVXLowByteFirst;
    return (image.colorSpace & kPVXHasAlpha) && (image.colorSpace & kPVXAlphaLast) ? kPVXAlphaBehind
                                                                                   : kPVXHighByteFirst;
}

// What blends a solid gray better than the proc of all colours; null for most.
decltype(PVXRasterDevice::blendIndexedRowProc) GrayProcOf(decltype(PVXRasterDevice::blendRowProc) proc)
{
    return proc == Blend32Row    ? Blend32GrayRow
           : proc == Blend555Row ? Blend555GrayRow
           : proc == Blend565Row ? Blend565GrayRow
                                 : nullptr;
}

// The pattern is tied to work.origin, not to the image. The & 7 also wraps rows above the origin:
// a distance of -1 takes row 7. Null when the device has no matrix or does not dither.
const uint8_t* DitherRowOf(const PVXDeviceWork& work, int32_t y)
{
    const PVXDeviceColorTables& colors = work.colors;
    const PVXDitherMatrix* const matrix = colors.colorDither ? colors.colorDither : colors.grayDither;
    return matrix && work.isDithered ? (*matrix)[(y - work.origin.y) & 7] : nullptr;
}

uint8_t ByteOfFixed(uint32_t value)
{
    // Taking off a 256th first keeps one itself within a byte: 65536 - 256 = 65280, whose high
    // byte is 255. A plain shift would give 256, which a byte cuts to 0.
    return uint8_t((value - (value >> 8)) >> 8);
}

// A pixel of 32 bits without its fourth byte.
uint32_t WordOf(const PVXPixelLayout& layout, const uint8_t (&rgb)[3])
{
    uint32_t word = 0;
    for (int i = 0; i < 3; ++i)
        word |= uint32_t(rgb[i]) << 8 * layout.component[i];
    return word;
}

} // namespace

void SetUpBlendPaint(PVXRasterDevice* device, const uint8_t* constant, bool solid)
{
    PVXDeviceWork& work = *device->work;
    PVXBlendState& blend = work.blend;
    std::copy_n(constant, sizeof blend.constant, blend.constant);
    blend.rowProc = device->blendRowProc;
    blend.indexedRowProc = device->blendIndexedRowProc;
    blend.rowAlphaProc = device->blendRowAlphaProc;
    blend.byteOrder = ByteOrderOf(*work.image);
    const bool isGray = constant[0] == constant[1] && constant[1] == constant[2];
    // BlendDeviceRow prefers indexedRowProc, so setting it here sends the rows past rowProc.
    // Pixels with alpha stay with rowProc.
    if (solid && isGray && !blend.indexedRowProc && !(work.image->colorSpace & kPVXHasAlpha))
        blend.indexedRowProc = GrayProcOf(blend.rowProc);
}

// Swaps the device's run fill for a blending one and prepares blend.solid, from which that one
// works. Reads blend.constant, so SetUpBlendPaint has to come first. On false nothing has been
// changed.
bool BlendRunsFromNowOn(PVXRasterDevice* device, uint8_t alpha)
{
    PVXBlendState& blend = device->work->blend;
    if (device->blendRowProc != Blend32Row || (device->image->colorSpace & kPVXHasAlpha))
        return false;
    const PVXPixelLayout layout = LayoutOfPixel(device->image->colorSpace);
    const PVXProductTable& products = GetProductTable();
    const auto [red, green, blue, unused, colorAlpha] = blend.constant;
    const int weight = alpha >> 2;
    const uint8_t parts[] = {products[red >> 2][weight], products[green >> 2][weight], products[blue >> 2][weight]};
    const uint8_t all[] = {255, 255, 255};
    uint8_t onWhite[3];
    // Alpha 128 gives weight 32, so white paint on white adds up to 125 + 129 = 254. The formula
    // for grays below gives (65535 - 128) >> 8 = 255 instead.
    for (int i = 0; i < 3; ++i)
        onWhite[i] = uint8_t(products[63][63 - weight] + parts[i]);
    if (red == green && green == blue) // a gray keeps all its levels
        std::fill_n(onWhite, 3, uint8_t((65535 - alpha * (256 - red)) >> 8));
    // The last entry is a row of 64 products: at index n, what stays of a part whose upper six
    // bits are n.
    blend.solid = {kPartFactors.twice[63 - weight], WordOf(layout, parts), WordOf(layout, all), WordOf(layout, onWhite),
                   products[63 - weight]};
    device->runFillProc = PickBlendedRunFill();
    return true;
}

bool BeginDeviceBlend(PVXRasterDevice*)
{
    return true;
}

bool BlendDeviceRow(PVXRasterDevice* device, int32_t y, int32_t x, int32_t count, const uint8_t* colorRow,
                    uint8_t* coverage)
{
    PVXDeviceWork& work = *device->work;
    PVXBlendState& blend = work.blend;
    uint8_t* const imageRow = work.RowAddress(y);
    x -= work.imageX0;
    // Alpha goes first, because BlendRowAlpha rewrites coverage into the share that the paint has
    // in the mixed colour, and the colour procs below need that share. The caller's coverage is
    // changed by this.
    if (blend.rowAlphaProc && coverage) {
        const int32_t alphaByte = LayoutOfPixel(work.image->colorSpace).alpha;
        blend.rowAlphaProc(coverage, imageRow + x * work.bytesPerPixel + alphaByte, work.bytesPerPixel, count);
    }
    if (blend.indexedRowProc) {
        blend.ditherRow = DitherRowOf(work, y);
        blend.indexedRowProc(&work, colorRow, coverage, imageRow, x, count);
    } else {
        blend.rowProc(colorRow, coverage, blend.constant, imageRow + x * work.bytesPerPixel, count, blend.byteOrder);
    }
    return true;
}

// Raises each alpha to that of paint and pixel together, and turns coverage into the paint's share
// of it. With both at about a half, alpha becomes three quarters and coverage 0.5 / 0.75, two
// thirds.
void BlendRowAlpha(uint8_t* coverage, uint8_t* firstAlpha, int32_t stride, int32_t count)
{
    for (uint8_t* alpha = firstAlpha; count > 0; --count, ++coverage, alpha += stride) {
        if (*coverage == 0 || *alpha == 255)
            continue;
        // The old coverage becomes the alpha, and coverage becomes 255 so that the colour is
        // replaced outright: nothing of the pixel's own colour is to remain.
        if (*coverage == 255 || *alpha == 0) {
            *alpha = std::exchange(*coverage, 255);
            continue;
        }
        const uint32_t source = uint32_t(FixedOfByte(*coverage));
        const uint64_t unpainted = uint64_t(kFixedOne - FixedOfByte(*alpha)) * (kFixedOne - source) >> 16;
        // Not zero, as a coverage of 0 was passed over above; the division relies on that.
        const uint32_t both = kFixedOne - uint32_t(unpainted);
        *alpha = ByteOfFixed(both);
        *coverage = ByteOfFixed((source << 16) / both);
    }
}
