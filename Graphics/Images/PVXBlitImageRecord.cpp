// Copies of pixels that are stored alike.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Images/ImageServer.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <cstring>

namespace {

// Copies bits from one row to another. The rows may be the same: nothing is overwritten before it was read.
void CopyBits(const uint8_t* from, int64_t fromBit, uint8_t* to, int64_t toBit, int64_t count)
{
    // From here both pointers stand on the byte that holds the first bit, and only a phase of 0 to
    // 7 bits remains. The count must be at least 1; PVXBlitImageRecord returns before it copies an
    // empty part.
    from += fromBit >> 3;
    to += toBit >> 3;
    const int fromPhase = fromBit & 7, toPhase = toBit & 7;
    // The masks keep the neighbours' bits in the first and the last byte. With toPhase 3 and count
    // 10, lastByte is 1, head is 0x1F and tail is 0xF8: five bits in each byte.
    const int64_t lastByte = (toPhase + count - 1) >> 3;
    const int head = 0xFF >> toPhase, tail = 0xFF << (7 - ((toPhase + count - 1) & 7)) & 0xFF;
    if (fromPhase == 0 && toPhase == 0 && tail == 0xFF) {
        std::memmove(to, from, size_t(lastByte + 1));
        return;
    }
    // The source's bits for a byte of the destination lie in up to two bytes, of which none outside the row is read.
    const int64_t fromEnd = (fromPhase + count + 7) >> 3;
    // From -7 to 7. At 2, a destination byte takes the low six bits of source byte i and the top
    // two of byte i + 1; at -2, the low two bits of byte i - 1 and the top six of byte i.
    const int shift = fromPhase - toPhase;
    const auto sourceByte = [&](int64_t i) { return i >= 0 && i < fromEnd ? from[i] : 0; };
    const auto copyByte = [&](int64_t i) {
        const int bits = shift >= 0 ? (sourceByte(i) << 8 | sourceByte(i + 1)) >> (8 - shift)
                                    : (sourceByte(i - 1) << 8 | sourceByte(i)) >> -shift;
        const int mask = (i == 0 ? head : 0xFF) & (i == lastByte ? tail : 0xFF);
        to[i] = uint8_t((to[i] & ~mask) | (bits & mask));
    };
    // A write must not reach source bytes that a later step reads. With equal pointers and a
    // negative shift, byte i still needs byte i - 1, so the loop has to run from the end.
    if (to > from || (to == from && shift < 0))
        for (int64_t i = lastByte; i >= 0; --i)
            copyByte(i);
    else
        for (int64_t i = 0; i <= lastByte; ++i)
            copyByte(i);
}

// ---- Whether an image is stored like the device's

bool SameColors(const PVXImageRecord& a, const PVXImageRecord& b)
{
    const size_t entrySize = (a.colorSpace & kPVXModelMask) == kPVXGray ? 1 : 4;
    if (a.colorCount != b.colorCount)
        return false;
    return a.colorCount == 0 || a.colorTable == b.colorTable ||
           (a.colorTable && b.colorTable && std::memcmp(a.colorTable, b.colorTable, a.colorCount * entrySize) == 0);
}

// A null array stands for 0 to 1 in each component, so an RGB image with 0, 1, 0, 1, 0, 1 matches
// one without an array.
bool SameDecode(const PVXImageRecord& a, const PVXImageRecord& b)
{
    if (a.decode == b.decode)
        return true;
    const uint32_t model = a.colorSpace & kPVXFormatMask;
    const int values = model == kPVXGray ? 2 : model == kPVXRGB ? 6 : model == kPVXCMYK ? 8 : 0;
    const auto valueOf = [](const PVXImageRecord& image, int i) {
        return image.decode ? image.decode[i] : i % 2 * kFixedOne;
    };
    for (int i = 0; i < values; ++i)
        if (valueOf(a, i) != valueOf(b, i))
            return false;
    // For Lab and the formats with alpha no values are compared, so they match only through the
    // same pointer, or null in both.
    return values > 0;
}

} // namespace

// Clips the rectangle to the source, moves it so that its corner falls on (x, y), and clips it
// again to the destination. Formats are not compared here: the caller must know that they agree.
// True also when nothing is left to copy.
bool PVXBlitImageRecord(const PVXImageRecord* source, const PVXImageRecord* destination, const PVXRect16* rectangle,
                        int32_t x, int32_t y)
{
    PVXRect16 part;
    if (!IntersectRects(*rectangle, source->bounds, part))
        return true;
    const PVXRect16& to = destination->bounds;
    // With rectangle->x0 = 10 and x = 3, dx is -7. Source columns 12 to 20 then become 5 to 13,
    // and a destination that begins at 6 makes the copy start one pixel into the source.
    const int64_t dx = int64_t(x) - rectangle->x0, dy = int64_t(y) - rectangle->y0;
    const int64_t x0 = std::max<int64_t>(part.x0 + dx, to.x0), x1 = std::min<int64_t>(part.x1 + dx, to.x1);
    const int64_t y0 = std::max<int64_t>(part.y0 + dy, to.y0), y1 = std::min<int64_t>(part.y1 + dy, to.y1);
    if (x0 >= x1 || y0 >= y1)
        return true;

    // One depth serves both sides, as bit offsets are only right when the pixels are equally wide.
    const int64_t bits = destination->bitsPerPixel;
    const int64_t fromBit = (x0 - dx - source->bounds.x0) * bits, toBit = (x0 - to.x0) * bits;
    const auto copyRow = [&](int64_t row) {
        CopyBits(source->base + (row - dy - source->bounds.y0) * source->rowBytes, fromBit,
                 destination->base + (row - to.y0) * destination->rowBytes, toBit, (x1 - x0) * bits);
    };
    // Within one image, rows that move down are copied from below.
    if (source->base == destination->base && y0 - to.y0 > y0 - dy - source->bounds.y0)
        for (int64_t row = y1 - 1; row >= y0; --row)
            copyRow(row);
    else
        for (int64_t row = y0; row < y1; ++row)
            copyRow(row);
    return true;
}

// False means that no pixel was touched. The matrix is only tested here; the place comes from x
// and y. The whole colorSpace is compared, since a different order of bytes or place of alpha also
// rules out a plain copy.
bool DirectBlitImage(PVXRasterDevice* device, const PVXImageRecord* image, const PVXRect16* rectangle, int32_t x,
                     int32_t y, const PVXMatrix* matrix)
{
    const PVXImageRecord& own = *device->image;
    if (image->rowBytes % 4 != 0 || !IsTranslation(*matrix) || image->colorSpace != own.colorSpace ||
        image->bitsPerPixel != own.bitsPerPixel || !SameColors(*image, own) || !SameDecode(*image, own))
        return false;
    return PVXBlitImageRecord(image, &own, rectangle, x, y);
}
