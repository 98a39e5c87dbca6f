/*
 * Paints a colour or pattern through a one-bit mask into rows of pixels, or inverts the pixels
 * under it. SetUpMaskRows first clips the paint's columns to the image and leaves maskX, maskSkip
 * and maskCount in the device's work area, where the fill procs read them for each row. Formats
 * below 16 bits widen the mask to pixel size in a row buffer and mix whole bytes; wider ones walk
 * the set bits and paint one or eight pixels at a time. EndDevicePaint gives back a row buffer
 * that had to be allocated.
 */
#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"

#include <algorithm>

namespace {

// Eight mask bits from bit `first` on; those before 0 and from `end` on are 0.
uint8_t MaskByte(const uint8_t* mask, int32_t first, int32_t end)
{
    // With first = 5 the low three bits of byte 0 move to the top and byte 1, shifted right by 3,
    // supplies the other five. For first = -3 byte is -1, which is not read, and mask[0] fills the
    // low five bits.
    const int32_t byte = first >> 3;
    const int shift = first & 7;
    int bits = first < 0 ? 0 : mask[byte] << shift;
    // The second byte is read only if it begins before `end`, so the read stays within the mask
    // row.
    if (shift != 0 && (byte + 1) * 8 < end)
        bits |= mask[byte + 1] >> (8 - shift);
    // With first = 8 and end = 11 the low byte of 0xFF00 >> 3 is 0xE0, which keeps three bits.
    if (first + 8 > end)
        bits &= 0xFF00 >> (end - first);
    return uint8_t(bits);
}

// Mask pixels begin at a byte of the image row, `LeadingPixels` before the first one asked for.
int32_t LeadingPixels(const PVXDeviceWork& work)
{
    // A byte holds 8 >> pixelShift pixels. At 2 bits a pixel that is 4, so maskX = 7 has 3 leading
    // pixels.
    return work.maskX & ((8 >> work.pixelShift) - 1);
}

int32_t MaskRowPixelBytes(const PVXDeviceWork& work)
{
    // Rounded up to whole bytes: one leading pixel and four masked ones at 4 bits are 20 bits, so
    // 3 bytes.
    return ((LeadingPixels(work) + work.maskCount) * work.bitsPerPixel + 7) / 8;
}

void CopyMaskBits1(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels)
{
    const int32_t whole = work.maskCount / 8;
    std::memcpy(pixels, mask + work.maskSkip / 8, whole);
    // The last partial byte goes through MaskByte, which clears the bits behind the mask; a plain
    // copy would paint them.
    if (work.maskCount & 7)
        pixels[whole] = MaskByte(mask, work.maskSkip + whole * 8, work.maskSkip + work.maskCount);
}

// Makes pixels of eight mask bits at a time.
template<class Expand>
void ExpandMaskBits(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels, Expand expand)
{
    const int32_t end = work.maskSkip + work.maskCount;
    const int32_t lead = LeadingPixels(work);
    int keep = 0xFF >> lead; // not the bits that the mask holds before the paint
    // Starting `lead` bits early lines the output up with a byte of the image. At 4 bits and maskX
    // = 1, lead is 1 and keep is 0x7F, so the pixel to the left gets a zero mask; later rounds
    // keep all eight bits.
    for (int32_t bit = work.maskSkip - lead; bit < end; bit += 8, keep = 0xFF) {
        const auto eight = expand(uint8_t(MaskByte(mask, bit, end) & keep));
        // A full group of eight pixels is stored even when fewer are left, so the buffer needs the
        // rounding up done in SetUpMaskRows.
        StoreWord(pixels, eight);
        pixels += sizeof eight;
    }
}

void ExpandMaskBits1(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels)
{
    ExpandMaskBits(work, mask, pixels, [](uint8_t bits) { return bits; });
}

void ExpandMaskBits2(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels)
{
    ExpandMaskBits(work, mask, pixels, [table = GetByteExpansionTable2()](uint8_t bits) { return table[bits]; });
}

void ExpandMaskBits4(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels)
{
    ExpandMaskBits(work, mask, pixels, [table = GetByteExpansionTable4()](uint8_t bits) { return table[bits]; });
}

void ExpandMaskBits8(const PVXDeviceWork& work, const uint8_t* mask, uint8_t* pixels)
{
    ExpandMaskBits(work, mask, pixels, [table = GetByteExpansionTable()](uint8_t bits) { return table[bits]; });
}

decltype(PVXDeviceWork::expandMaskProc) PickExpandMaskProc(const PVXDeviceWork& work)
{
    switch (work.bitsPerPixel) {
    case 1:
        // A straight copy works only when the image column and the mask bit both start on a byte
        // boundary.
        return (work.maskX & 7) == 0 && (work.maskSkip & 7) == 0 ? CopyMaskBits1 : ExpandMaskBits1;
    case 2:
        return ExpandMaskBits2;
    case 4:
        return ExpandMaskBits4;
    default:
        return ExpandMaskBits8;
    }
}

// Paints the pixels whose bits are set in `mask`, which like the pattern is in the order of memory.
template<class Operation>
void PaintThroughMask(uint8_t* at, const uint8_t* mask, int32_t bytes, uint32_t pattern)
{
    // The pattern repeats after four bytes, so it needs no shifting between steps of eight; only
    // the byte loop moves it on.
    const uint64_t pattern8 = uint64_t(pattern) << 32 | pattern;
    for (; bytes >= 8; bytes -= 8, at += 8, mask += 8) {
        // Where the mask word is zero the image is neither read nor written.
        if (const auto bits = LoadWord<uint64_t>(mask))
            StoreWord(at, Operation::Mix(LoadWord<uint64_t>(at), pattern8, bits));
    }
    for (; bytes > 0; --bytes, ++at, ++mask, pattern = ContinuePattern(pattern, 1))
        *at = Operation::template Mix<uint8_t>(*at, uint8_t(pattern), *mask);
}

// Calls paint(first pixel, count) for the pixels under the mask: whole bytes at once, the others one by one.
template<class Paint>
void ForMaskedPixels(const PVXDeviceWork& work, const uint8_t* mask, Paint paint)
{
    const int32_t end = work.maskSkip + work.maskCount;
    for (int32_t bit = work.maskSkip, x = work.maskX; bit < end; bit += 8, x += 8) {
        uint8_t bits = MaskByte(mask, bit, end);
        if (bits == 0xFF) {
            paint(x, 8);
            continue;
        }
        while (bits != 0) {
            // For bits = 0x50 this paints x + 1, then 0x3F leaves 0x10 and x + 3 is painted, after
            // which nothing is left.
            const int pixel = std::countl_zero(bits);
            paint(x + pixel, 1);
            bits &= uint8_t(0x7F >> pixel);
        }
    }
}

template<class PaintRow>
bool ForMaskRows(PVXDeviceWork& work, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes, PaintRow paintRow)
{
    // NextRow has to go along with the mask, because paintRow finds its image row through the work
    // area. A maskCount of 0 paints nothing and still counts as success.
    for (; rowCount > 0 && work.maskCount > 0; --rowCount, mask += maskRowBytes, work.NextRow())
        paintRow(mask);
    return true;
}

template<class Pixel>
bool MaskFillWords(PVXRasterDevice* device, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes)
{
    PVXDeviceWork& work = *device->work;
    const uint32_t pattern = work.pattern[0]; // a solid colour has the same word in every row
    // The operation is a type, so XOR or replace is chosen once for the whole fill and not for
    // each pixel.
    const auto fill = [&](auto operation) {
        return ForMaskRows(work, rowCount, mask, maskRowBytes, [&](const uint8_t* maskRow) {
            ForMaskedPixels(work, maskRow, [&](int32_t x, int32_t count) {
                decltype(operation)::Bytes(work.rowPointer + x * sizeof(Pixel), count * sizeof(Pixel), pattern);
            });
        });
    };
    return work.isXOR ? fill(InvertPixels()) : fill(ReplacePixels());
}

} // namespace

bool SetUpMaskRows(PVXRasterDevice* device, const PVXRect16& bounds)
{
    PVXDeviceWork& work = *device->work;
    // With x0 = 10, x1 = 30, imageX0 = 13 and a width of 100, maskX is 0, maskSkip is 3 and
    // maskCount is 17: the three mask bits left of the image are passed over.
    work.maskX = std::max(bounds.x0 - work.imageX0, 0);
    work.maskSkip = work.maskX - (bounds.x0 - work.imageX0);
    work.maskCount = std::max(std::min(bounds.x1 - work.imageX0, work.width) - work.maskX, 0);
    if (work.bitsPerPixel >= 16)
        return true;

    // Gives back the row of an earlier paint, which would be lost when maskRow is set below, and
    // leaves maskRow at the built-in words for a short row.
    EndDevicePaint(device);
    work.expandMaskProc = PickExpandMaskProc(work);
    constexpr int32_t kBuiltIn = sizeof work.maskWords;
    const int32_t bytes = (MaskRowPixelBytes(work) + 7) & ~7; // a mask byte gives up to 8 bytes of pixels
    if (bytes <= kBuiltIn)
        return true;
    auto* row = static_cast<uint8_t*>(device->memory.alloc(bytes, device->memory.clientData));
    if (!row)
        return false;
    work.maskRow = row;
    return true;
}

void EndDevicePaint(PVXRasterDevice* device)
{
    PVXDeviceWork& work = *device->work;
    auto* const builtIn = reinterpret_cast<uint8_t*>(work.maskWords);
    if (work.maskRow != builtIn)
        device->memory.free(work.maskRow, device->memory.clientData);
    // Back at the built-in words, a second call finds nothing to free.
    work.maskRow = builtIn;
}

bool MaskFillPacked(PVXRasterDevice* device, int32_t, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes)
{
    PVXDeviceWork& work = *device->work;
    const int32_t firstByte = (work.maskX * work.bitsPerPixel) / 8;
    const int32_t bytes = MaskRowPixelBytes(work);
    return ForMaskRows(work, rowCount, mask, maskRowBytes, [&](const uint8_t* maskRow) {
        work.expandMaskProc(work, maskRow, work.maskRow);
        // The pattern belongs to the image row, not to the paint, so it is moved on to the first
        // byte touched; neighbouring paints then join without a seam.
        const uint32_t pattern = ContinuePattern(work.RowPattern(), firstByte);
        if (work.isXOR)
            PaintThroughMask<InvertPixels>(work.rowPointer + firstByte, work.maskRow, bytes, pattern);
        else
            PaintThroughMask<ReplacePixels>(work.rowPointer + firstByte, work.maskRow, bytes, pattern);
    });
}

bool MaskFill16(PVXRasterDevice* device, int32_t, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes)
{
    return MaskFillWords<uint16_t>(device, rowCount, mask, maskRowBytes);
}

bool MaskFill24(PVXRasterDevice* device, int32_t, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes)
{
    PVXDeviceWork& work = *device->work;
    return ForMaskRows(work, rowCount, mask, maskRowBytes, [&](const uint8_t* maskRow) {
        ForMaskedPixels(work, maskRow, [&](int32_t x, int32_t count) {
            // ForMaskedPixels asks for one or eight pixels, so solidPixels must hold eight of
            // them, 24 bytes at 3 bytes each.
            uint8_t* const at = work.rowPointer + x * work.bytesPerPixel;
            if (work.isXOR)
                InvertPixels::Bytes(at, count * work.bytesPerPixel, ~0u);
            else
                std::memcpy(at, work.solidPixels, count * work.bytesPerPixel);
        });
    });
}

bool MaskFill32(PVXRasterDevice* device, int32_t, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes)
{
    return MaskFillWords<uint32_t>(device, rowCount, mask, maskRowBytes);
}
