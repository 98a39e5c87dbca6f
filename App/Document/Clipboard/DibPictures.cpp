/*
 * Turns the platform's pictures into RasterArt. Packed DIBs and bitmaps both end in
 * DibToRasterArt, which relies on the sizes in its Dib: Dib::Check establishes them for a packed
 * block, while BitmapToRasterArt builds a Dib from rows it has just asked the platform for.
 * Metafiles go another way and are played into an offscreen bitmap of a size worked out from their
 * extents. TakeData chooses among these by format.
 */
#include "App/Document/Clipboard/DibPictures.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Clipboard/GlobalBlocks.h"
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Geometry/Saturate.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Metafiles.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace {

constexpr std::size_t kColorBytes = 4;
constexpr uint16_t kDeepestIndex = 8, kFullDepth = 32; // bits a pixel
constexpr double kMetresPerInch = 0.0254, kPointsPerInch = 72;

using Pixel = std::array<uint8_t, 4>; // 0, red, green, blue
using Palette = std::array<Pixel, 1 << kDeepestIndex>;

std::size_t ColorCount(const BITMAPINFOHEADER& header)
{
    if (header.bitsPerPixel > kDeepestIndex)
        return header.colorsUsed; // a hint for displays, which stands before the pixels all the same
    // For 8 bits the most is 256: a colorsUsed of 16 gives 16, 1000 gives 256, and 0 means the
    // full table.
    const uint32_t most = 1u << header.bitsPerPixel;
    return header.colorsUsed ? std::min(header.colorsUsed, most) : most;
}

// An index without a colour is a level of gray. Pictures of one bit are black and white, or gray.
Palette PaletteOf(const Dib& dib)
{
    Palette palette;
    for (std::size_t index = 0; index < palette.size(); ++index) {
        const auto level = static_cast<uint8_t>(index);
        palette[index] = {0, level, level, level};
        // All four bytes must be there. With 40 bytes of colours, index 9 is the last one read and
        // index 10 stays gray. The table is filled to 256 either way, so no pixel byte can point
        // outside it.
        if ((index + 1) * kColorBytes > dib.colors.size())
            continue;
        const uint8_t blue = dib.colors[index * kColorBytes], green = dib.colors[index * kColorBytes + 1],
                      red = dib.colors[index * kColorBytes + 2];
        palette[index] = dib.header.bitsPerPixel == 1 ? Pixel{0, blue, blue, blue} : Pixel{0, red, green, blue};
    }
    return palette;
}

template<class PixelAt>
void ConvertRows(const Dib& dib, RasterData& raster, PixelAt pixelAt)
{
    const std::ptrdiff_t width = dib.header.width;
    const uint8_t* row = dib.rows;
    // The first stored row is the picture's lowest, so it goes to the highest y.
    for (std::ptrdiff_t y = dib.header.height - 1; y >= 0; --y) {
        uint8_t* const out = raster.Row(y);
        for (std::ptrdiff_t x = 0; x < width; ++x)
            std::memcpy(out + x * sizeof(Pixel), pixelAt(row, x).data(), sizeof(Pixel));
        // Rows are padded to four bytes: three pixels of 24 bits use 9 bytes, but the next row
        // starts after 12.
        row += DibRowBytes(dib.header.width, dib.header.bitsPerPixel);
        userInterface->SpinBusyCursor();
    }
}

void ConvertPixels(const Dib& dib, RasterData& raster)
{
    const Palette palette = PaletteOf(dib);
    const uint16_t depth = dib.header.bitsPerPixel;
    if (depth == 1) {
        // The leftmost pixel is the highest bit: x = 10 is in byte 1, shifted down by 5.
        ConvertRows(dib, raster, [&](auto* row, auto x) { return palette[row[x / 8] >> (7 - x % 8) & 1]; });
    } else if (depth == kDeepestIndex) {
        ConvertRows(dib, raster, [&](auto* row, auto x) { return palette[row[x]]; });
    } else {
        // Check lets only 24 and 32 bits come here, so the step is 3 or 4. The fourth byte is
        // ignored.
        ConvertRows(dib, raster, [step = depth / 8](auto* row, auto x) {
            const uint8_t* const blue = row + x * step;
            return Pixel{0, blue[2], blue[1], blue[0]};
        });
    }
}

IntPoint SizeInPixels(const METAFILEPICT& picture)
{
    constexpr int32_t kUsualSide = 100;
    constexpr std::pair<int32_t, int64_t> kUnitsPerInch[] = {{MM_LOMETRIC, 254},   {MM_HIMETRIC, 2540},
                                                             {MM_ISOTROPIC, 2540}, {MM_ANISOTROPIC, 2540},
                                                             {MM_LOENGLISH, 100},  {MM_HIENGLISH, 1000}};
    for (const auto& [mode, units] : kUnitsPerInch) {
        // An extent of 5080 in MM_HIMETRIC is two inches, so 192 pixels. The product is made in 64
        // bits, where a large extent can't overflow.
        const auto pixels = [&](int64_t extent) { return static_cast<int32_t>(extent * kScreenPixelsPerInch / units); };
        // Other modes, or an extent of zero, get the usual side. A negative extent gives a
        // negative size, which MetafileToRasterArt refuses.
        if (mode == picture.mappingMode && picture.xExtent && picture.yExtent)
            return {pixels(picture.xExtent), pixels(picture.yExtent)};
    }
    return {kUsualSide, kUsualSide};
}

} // namespace

std::optional<BITMAPINFOHEADER> ReadDibHeader(std::span<const uint8_t> info)
{
    BITMAPINFOHEADER header;
    if (info.size() < sizeof header)
        return std::nullopt;
    std::memcpy(&header, info.data(), sizeof header);
    // A longer header is accepted as long as it lies within the bytes, which lets Check cut the
    // colours off behind it.
    if (header.size < sizeof header || header.size > info.size())
        return std::nullopt;
    return header;
}

std::optional<Dib> Dib::Check(std::span<const uint8_t> info, std::span<const uint8_t> pixels)
{
    const std::optional<BITMAPINFOHEADER> header = ReadDibHeader(info);
    // A negative height marks rows that run from the top down, which ConvertRows would turn upside
    // down.
    if (!header || header->compression != 0 || header->width <= 0 || header->height <= 0)
        return std::nullopt;
    std::span<const uint8_t> colors = info.subspan(header->size);
    colors = colors.first(std::min(colors.size(), ColorCount(*header) * kColorBytes));

    const uint16_t depth = header->bitsPerPixel;
    // Pictures of one bit need both their colours; for 8 bits PaletteOf fills in what is missing.
    const bool isKnown =
        depth == 1 ? colors.size() == 2 * kColorBytes : depth == kDeepestIndex || depth == 24 || depth == kFullDepth;
    // The depth is tested first because a depth of 0 would make the divisor 0. Dividing counts
    // whole rows without an overflow: 100 bytes at 12 a row are 8 rows.
    if (!isKnown || pixels.size() / DibRowBytes(header->width, depth) < static_cast<uint64_t>(header->height))
        return std::nullopt;
    return Dib{*header, colors, pixels.data()};
}

std::unique_ptr<RasterArt> DibToRasterArt(const Dib& dib)
{
    std::unique_ptr<RasterArt> art(new RasterArt);
    RasterData* const raster = art ? art->raster = new RasterData : nullptr;
    if (!raster || !raster->AllocateRGB(dib.header.width, dib.header.height) || art->SetRectangle(0, -1, 1, 0) != 0)
        return nullptr;
    ConvertPixels(dib, *raster);

    constexpr int32_t kUnknown = 1; // pixel per inch, as programs write it that know of none
    // 3780 pixels a metre give 96.012, and with the half added, 96. A value of 0 gives 0 and
    // leaves the art's own resolution in place.
    if (const int32_t resolution = SaturatingInt(dib.header.pixelsPerMetreX * kMetresPerInch + 0.5);
        resolution > kUnknown)
        art->resolution = resolution;
    // At a resolution of 96, 192 pixels become 144 points. The scale stretches the unit square set
    // above to that size.
    const double pointsPerPixel = kPointsPerInch / art->resolution;
    Matrix4 toSize;
    toSize.Scale(dib.header.width * pointsPerPixel, dib.header.height * pointsPerPixel, 1);
    art->Transform(toSize, false);
    return art;
}

std::unique_ptr<RasterArt> GlobalDibToRasterArt(GlobalHandle packedDib)
{
    const LockedBlock block(packedDib);
    const std::optional<BITMAPINFOHEADER> header = ReadDibHeader(block.bytes);
    if (!header)
        return nullptr;
    // The pixels start right behind the colours. A block that ends sooner leaves none, and Check
    // refuses it.
    const std::size_t infoSize = std::min(header->size + ColorCount(*header) * kColorBytes, block.bytes.size());
    const std::optional<Dib> dib = Dib::Check(block.bytes.first(infoSize), block.bytes.subspan(infoSize));
    return dib ? DibToRasterArt(*dib) : nullptr;
}

// The platform gives the rows of any bitmap at full depth.
std::unique_ptr<RasterArt> BitmapToRasterArt(BitmapHandle bitmap)
{
    BitmapDescription size;
    if (!GetObjectA(bitmap, &size))
        return nullptr;
    BITMAPINFOHEADER header = {.width = size.width, .height = size.height, .bitsPerPixel = kFullDepth};
    const BlockArray<uint8_t> rows = AllocateArray<uint8_t>(DibRowBytes(size.width, kFullDepth) * size.height);
    if (!rows)
        return nullptr;
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    // The positive height in the header asks for rows from the bottom up, as Dib needs them.
    const int32_t given = GetDIBits(dc, bitmap, 0, size.height, rows.get(), &header, DIB_RGB_COLORS);
    DeleteDC(dc);
    // No Check is needed: 32 bits use no colours, and the rows were allocated for this very size.
    // They live until the conversion returns.
    return given == size.height ? DibToRasterArt({header, {}, rows.get()}) : nullptr;
}

std::unique_ptr<RasterArt> MetafileToRasterArt(GlobalHandle picture)
{
    const LockedBlock block(picture);
    METAFILEPICT record;
    if (block.bytes.size() < sizeof record)
        return nullptr;
    std::memcpy(&record, block.bytes.data(), sizeof record);
    const IntPoint size = SizeInPixels(record);
    // The upper limit keeps the casts to int16_t below from cutting off a side.
    if (std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > INT16_MAX)
        return nullptr;

    const std::unique_ptr<OffscreenBitmap> bitmap(NewOffscreenBitmap(
        kFullDepth, static_cast<int16_t>(size.x), static_cast<int16_t>(size.y), true, kDirectBitmap));
    if (!bitmap)
        return nullptr;
    bitmap->Clear();
    const auto dc = static_cast<DeviceContext>(bitmap->BeginDraw());
    // The mode has to be set first, since the viewport's extents count only in the isotropic and
    // anisotropic modes.
    SetMapMode(dc, record.mappingMode);
    SetViewportExtEx(dc, size.x, size.y, nullptr);
    const bool isDrawn = PlayMetaFile(dc, record.metafile);
    bitmap->EndDraw();
    return std::unique_ptr<RasterArt>(
        isDrawn ? bitmap->MakeRasterArt(static_cast<float>(size.x), static_cast<float>(size.y)) : nullptr);
}

std::unique_ptr<RasterArt> TakeData(void* handle, uint32_t format)
{
    if (format == CF_BITMAP)
        return BitmapToRasterArt(static_cast<BitmapHandle>(handle));
    const auto block = static_cast<GlobalHandle>(handle);
    // Any format other than the two named is read as a packed DIB.
    return format == CF_METAFILEPICT ? MetafileToRasterArt(block) : GlobalDibToRasterArt(block);
}
