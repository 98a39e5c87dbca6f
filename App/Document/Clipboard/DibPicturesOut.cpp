/*
 * Turns a raster picture into the handles that the system's picture formats call for. It first
 * packs the pixels into a 24-bit DIB in a global block, and the bitmap and the metafile picture
 * are both made from that block. OfferData picks the form and frees the DIB where it was only a
 * step on the way. The handle belongs to the caller, and null means that some step failed.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Document/Clipboard/GlobalBlocks.h"
#include "App/Geometry/Saturate.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Metafiles.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <cstring>

namespace {

constexpr uint16_t kOfferedDepth = 24;

// In hundredths of a millimetre.
int32_t ExtentOf(int64_t pixels)
{
    // The parameter has 64 bits because the product would leave 32 bits beyond some 845,000
    // pixels. At 96 pixels per inch, 192 pixels give 5080.
    constexpr int64_t kPerInch = 2540;
    return static_cast<int32_t>(pixels * kPerInch / kScreenPixelsPerInch);
}

// None for the resolution that pictures have which say nothing.
int32_t PixelsPerMetre(int32_t perInch)
{
    constexpr int32_t kUsualResolution = 72;
    constexpr double kMetresPerInch = 0.0254;
    return perInch == kUsualResolution ? 0 : SaturatingInt(perInch / kMetresPerInch + 0.5);
}

MetafileHandle RecordPicture(const BITMAPINFOHEADER& header, const uint8_t* rows)
{
    const DeviceContext dc = CreateMetaFileA();
    // Origin and extent are recorded with the picture, so that whoever plays it in MM_ANISOTROPIC
    // can stretch it to another size.
    SetWindowOrgEx(dc, 0, 0, nullptr);
    SetWindowExtEx(dc, header.width, header.height, nullptr);
    const bool isRecorded = StretchDIBits(dc, 0, 0, header.width, header.height, 0, 0, header.width, header.height,
                                          rows, &header, DIB_RGB_COLORS, SRCCOPY) != 0;
    // Closing comes before the test, because only this gives the handle that has to be deleted
    // after a failure.
    const MetafileHandle metafile = CloseMetaFile(dc);
    if (isRecorded)
        return metafile;
    DeleteMetaFile(metafile);
    return nullptr;
}

} // namespace

// A DIB stores blue, green, red, so each pixel's four bytes are read from the last to the second
// and the first is dropped: 0, 10, 20, 30 becomes 30, 20, 10. Padding is left to the caller.
void PackDibRow(const uint8_t* pixels, int32_t width, uint8_t* packed)
{
    for (int32_t x = 0; x < width; ++x, pixels += 4)
        for (int component = 3; component > 0; --component)
            *packed++ = pixels[component];
}

GlobalHandle DibToPackedDib(const RasterArt& art)
{
    const RasterData& raster = *art.raster;
    const int32_t perMetre = PixelsPerMetre(art.resolution);
    const BITMAPINFOHEADER header = {.width = raster.Width(),
                                     .height = raster.Height(),
                                     .bitsPerPixel = kOfferedDepth,
                                     .pixelsPerMetreX = perMetre,
                                     .pixelsPerMetreY = perMetre};
    const std::size_t rowBytes = DibRowBytes(header.width, kOfferedDepth);
    const std::size_t size = sizeof header + rowBytes * header.height;
    OwnedBlock block = IsMemoryLow(size) ? nullptr : NewSharedBlock(size);
    if (!block)
        return nullptr;

    const LockedBlock dib(block.get());
    std::memcpy(dib.bytes.data(), &header, sizeof header);
    uint8_t* row = dib.bytes.data() + sizeof header;
    // A positive height means that a DIB begins with its bottom row, hence the walk from the last
    // row up. The padding keeps the zeros of the new block: 5 pixels fill 15 of 16 bytes.
    for (std::ptrdiff_t y = header.height - 1; y >= 0; --y, row += rowBytes)
        PackDibRow(raster.Row(y), header.width, row);
    return block.release();
}

GlobalHandle DibToMetafilePict(GlobalHandle packedDib)
{
    const LockedBlock dib(packedDib);
    const std::optional<BITMAPINFOHEADER> header = ReadDibHeader(dib.bytes);
    // The block is allocated before the metafile is recorded, because the metafile has no owner
    // here that would delete it if the allocation failed afterwards.
    OwnedBlock block = header ? NewSharedBlock(sizeof(METAFILEPICT)) : nullptr;
    const MetafileHandle metafile = block ? RecordPicture(*header, dib.bytes.data() + header->size) : nullptr;
    if (!metafile)
        return nullptr;
    const METAFILEPICT record = {MM_ANISOTROPIC, ExtentOf(header->width), ExtentOf(header->height), metafile};
    std::memcpy(LockedBlock(block.get()).bytes.data(), &record, sizeof record);
    return block.release();
}

BitmapHandle DibToBitmap(GlobalHandle packedDib)
{
    const LockedBlock dib(packedDib);
    const std::optional<BITMAPINFOHEADER> header = ReadDibHeader(dib.bytes);
    if (!header)
        return nullptr;
    const DeviceContext screen = GetDC(nullptr);
    // The header is a copy with no colour table behind it, which is enough for 24-bit pixels such
    // as DibToPackedDib writes.
    const BitmapHandle bitmap =
        CreateDIBitmap(screen, &*header, CBM_INIT, dib.bytes.data() + header->size, &*header, DIB_RGB_COLORS);
    ReleaseDC(nullptr, screen);
    return bitmap;
}

// Any format but the two named here gets the DIB itself, so the caller has to rule out others
// first.
void* OfferData(const RasterArt& art, uint32_t format)
{
    OwnedBlock dib(DibToPackedDib(art));
    if (format == CF_BITMAP)
        return DibToBitmap(dib.get());
    return format == CF_METAFILEPICT ? DibToMetafilePict(dib.get()) : dib.release();
}
