/*
 * Creates bitmap records and hands them out as handles. MakeBitmap checks the size and allocates,
 * and AddBitmap passes its null on, so the creating functions need no failure path of their own. A
 * record owns its memory, and its pixel block points into it.
 */
#include "Platform/Gdi/Pictures/Bitmaps.h"

#include "Platform/Gdi/ContextRecord.h"

#include <cstring>

namespace {

constexpr int64_t kMostPixels = 1 << 28;

// Both depths give a multiple of 4: at 1 bit a width of 33 takes 64 / 32 * 4 = 8 bytes.
int32_t RowBytes(int32_t width, int32_t depth)
{
    return depth == 1 ? (width + 31) / 32 * 4 : width * 4;
}

// Null for a size that is negative or too large. What has no size gets one pixel of one bit.
std::shared_ptr<BitmapRecord> MakeBitmap(int32_t width, int32_t height, int32_t depth)
{
    // The product is taken in 64 bits, so it cannot wrap before the comparison. The limit on the
    // width alone, 2^23, also holds when the height is 0.
    if (width < 0 || height < 0 || int64_t(width) * height > kMostPixels || width > kMostPixels / 32)
        return nullptr;
    if (width == 0 || height == 0)
        return std::make_shared<BitmapRecord>(PixelSize{1, 1}, 1);
    return std::make_shared<BitmapRecord>(PixelSize{width, height}, depth);
}

BitmapHandle AddBitmap(std::shared_ptr<BitmapRecord> bitmap)
{
    return bitmap ? AddObject(std::move(bitmap)) : nullptr;
}

} // namespace

// `pixels` takes its address from `memory`, which must therefore be initialised first.
BitmapRecord::BitmapRecord(PixelSize size, int32_t depth)
    : memory(static_cast<size_t>(RowBytes(size.width, depth)) / 4 * size.height),
      pixels{reinterpret_cast<uint8_t*>(memory.Data()), RowBytes(size.width, depth), depth, size}
{
}

const std::shared_ptr<BitmapRecord>& EmptyBitmap()
{
    // Allocated and never freed, so the bitmap stays usable while other static objects are
    // destroyed at exit.
    static const std::shared_ptr<BitmapRecord>& bitmap = *new std::shared_ptr<BitmapRecord>([] {
        auto record = std::make_shared<BitmapRecord>(PixelSize{1, 1}, 1);
        AddStockObject(record);
        return record;
    }());
    return bitmap;
}

bool GetObjectA(BitmapHandle bitmap, BitmapDescription* description)
{
    const auto record = FindObject<BitmapRecord>(bitmap);
    if (!record || !description)
        return false;
    const PixelBlock& pixels = record->pixels;
    *description = {pixels.size.width,
                    pixels.size.height,
                    pixels.rowBytes,
                    1,
                    static_cast<uint16_t>(pixels.depth),
                    record->isSection ? pixels.base : nullptr};
    return true;
}

BitmapHandle CreateCompatibleBitmap(DeviceContext dc, int32_t width, int32_t height)
{
    const ContextRecord* context = ContextRecord::Of(dc);
    return context ? AddBitmap(MakeBitmap(width, height, context->Depth())) : nullptr;
}

BitmapHandle CreateBitmap(int32_t width, int32_t height, uint32_t planes, uint32_t bitsPerPixel, const void* pixels)
{
    const int32_t depth = planes == 1 && bitsPerPixel == 1 ? 1 : 32;
    const std::shared_ptr<BitmapRecord> bitmap = MakeBitmap(width, height, depth);
    if (bitmap && pixels) {
        // The caller's 1-bit rows end on 2 bytes, the bitmap's on 4: a width of 10 gives 2 against
        // 4, hence a copy row by row.
        const int32_t rowBytes = depth == 1 ? (width + 15) / 16 * 2 : width * 4;
        for (int32_t y = 0; y < height; ++y)
            std::memcpy(bitmap->pixels.Bits(y), static_cast<const uint8_t*>(pixels) + size_t(y) * rowBytes, rowBytes);
    }
    return AddBitmap(bitmap);
}
