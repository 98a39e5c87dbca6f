#pragma once

#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Kernel/GlobalMemory.h"

#include <memory>
#include <optional>
#include <span>

class RasterArt;

// Pictures of the platform as raster art, and back. Results are the caller's; null is a picture that can't be read, or
// a lack of memory, and nobody is told.

// --- In

// A picture without compression, of 1, 8, 24 or 32 bits, whose rows run from the bottom up and are all there.
struct Dib {
    // `info` is the header with its colours. Neither is trusted; both outlive the answer.
    static std::optional<Dib> Check(std::span<const uint8_t> info, std::span<const uint8_t> pixels);

    BITMAPINFOHEADER header;
    std::span<const uint8_t> colors; // blue, green, red and an unused byte each
    const uint8_t* rows = nullptr;
};

std::optional<BITMAPINFOHEADER> ReadDibHeader(std::span<const uint8_t> info);

// It hangs from the origin, as large in points as its resolution says.
std::unique_ptr<RasterArt> DibToRasterArt(const Dib& dib);
std::unique_ptr<RasterArt> GlobalDibToRasterArt(GlobalHandle packedDib);
std::unique_ptr<RasterArt> BitmapToRasterArt(BitmapHandle bitmap);
std::unique_ptr<RasterArt> MetafileToRasterArt(GlobalHandle picture);
// By the format: CF_DIB, CF_BITMAP or CF_METAFILEPICT.
std::unique_ptr<RasterArt> TakeData(void* handle, uint32_t format);

// --- Out (DibPicturesOut.cpp): a picture of 32 bits as one of 24

GlobalHandle DibToPackedDib(const RasterArt& art);
GlobalHandle DibToMetafilePict(GlobalHandle packedDib); // both of what DibToPackedDib has made
BitmapHandle DibToBitmap(GlobalHandle packedDib);
void* OfferData(const RasterArt& art, uint32_t format);

// From (0, red, green, blue) to (blue, green, red).
void PackDibRow(const uint8_t* pixels, int32_t width, uint8_t* packed);

constexpr uint64_t DibRowBytes(int32_t width, uint16_t bitsPerPixel)
{
    return (static_cast<uint64_t>(width) * bitsPerPixel + 31) / 32 * 4;
}

constexpr int32_t kScreenPixelsPerInch = 96; // by which the extents of metafile pictures count
