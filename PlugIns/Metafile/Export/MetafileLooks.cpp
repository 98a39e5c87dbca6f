/*
 * Turns the paint of surfaces and art objects into file records: a plain fill colour, or a picture
 * of the artwork as a pixmap. For a picture the host renders a raster, whose pixels are copied row
 * by row while those without artwork are replaced by a background colour. The raster is owned here
 * only until the copy is done. A missing picture isn't an error to the callers, which then write
 * the shape without a texture.
 */
#include "PlugIns/Metafile/Export/MetafileLooks.h"

#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <memory>

namespace {

constexpr int32_t kSide = 256, kLongestSide = 512; // pixels: for a patch or a flat surface, and for a whole mesh

using Pixel = std::array<uint8_t, 4>; // 0 where there is artwork, red, green, blue

// Goes into the record as it stands, so the order of the fields is the order in the file.
struct PixmapLayout {
    static constexpr uint32_t kRGB32 = 3, kBigEndian = 0;

    uint32_t width, height, rowBytes;
    uint32_t pixelSize = 32, pixelType = kRGB32, bitOrder = kBigEndian, byteOrder = kBigEndian;
};

Pixel BackgroundOf(ZVObject* surface)
{
    // Limits the level before the cast, as a float outside the byte's range must not be converted.
    // 0.5 gives 127, 1.5 gives 255, and a negative level or NaN gives 0, since neither is greater
    // than 0.
    const auto byteOf = [](float level) { return static_cast<uint8_t>(level > 0 ? std::min(level, 1.f) * 255 : 0); };
    const std::optional<MetafileColor> fill = FillColorOf(surface);
    return fill ? Pixel{1, byteOf(fill->red), byteOf(fill->green), byteOf(fill->blue)} : Pixel{};
}

// Takes the picture, which may be null.
std::optional<MetafileObject> PixmapOf(ZVObject* raster, const Pixel& background)
{
    const ZVRasterTable& rasters = *Objects().raster;
    // Disposes of the raster on every way out, and does nothing for a null one.
    const std::unique_ptr<ZVObject, void (*)(ZVObject*)> picture(raster, rasters.RasterDispose);
    uint8_t* pixels = nullptr;
    int32_t rowBytes = 0;
    ZVBox2D bounds;
    rasters.RasterGetPixels(raster, &pixels);
    rasters.RasterGetRowBytes(raster, &rowBytes);
    rasters.RasterGetBounds(raster, &bounds);
    // Pixels starts as null, so a raster that yields no pixels shows up here.
    if (!pixels) {
        Host<ZVProgressSuite>().ReportFailure();
        return std::nullopt;
    }

    const PixmapLayout layout = {static_cast<uint32_t>(bounds.x1 - bounds.x0),
                                 static_cast<uint32_t>(bounds.y1 - bounds.y0), static_cast<uint32_t>(rowBytes)};
    MetafileObject pixmap(MetafileType::kPixmapTexture);
    // The size is computed in size_t, as the product could exceed 32 bits. Bytes behind the last
    // pixel of a row stay zero: with 3 pixels and 16 bytes to a row, these are bytes 12 to 15.
    pixmap.Add(layout).bytes.resize(std::size_t{layout.height} * layout.rowBytes);
    for (std::size_t row = 0; row < pixmap.bytes.size(); row += layout.rowBytes) {
        // The first byte of a pixel decides: anything but 0 means no artwork, and the whole pixel
        // is taken from the background.
        for (std::size_t at = row; at < row + layout.width * sizeof(Pixel); at += sizeof(Pixel))
            std::memcpy(&pixmap.bytes[at], pixels[at] ? background.data() : &pixels[at], sizeof(Pixel));
    }
    return pixmap;
}

} // namespace

std::optional<MetafileColor> FillColorOf(ZVObject* surface)
{
    const auto& entries = Host<ZVAttrDictEntrySuite>();
    ZVAttrDictEntry* const entry = MaterialOf(surface);
    // No fill is told apart from a black one by returning nothing.
    if (!entries.IsFilled(entry))
        return std::nullopt;
    MetafileColor color;
    Host<ZVLnmColorSuite>().GetRGB(entries.GetFillColor(entry), &color.red, &color.green, &color.blue);
    return color;
}

std::optional<MetafileObject> MetafileSurfaceTexture(ZVObject* surface)
{
    if (!HasMappedArt(surface))
        return std::nullopt;
    const ZVBox2D area = MapSpace(surface).area;
    // An extent of 1 gives 256 pixels, 2 gives 512, and 3 still 512. The limit is applied to the
    // float, so a huge extent can't overflow the integer.
    const auto sideFor = [](float units) { return static_cast<int32_t>(std::min<float>(kSide * units, kLongestSide)); };
    return PixmapOf(Objects().surface->SurfaceRenderArtPreview(surface, &area, sideFor(area.x1 - area.x0),
                                                               sideFor(area.y1 - area.y0)),
                    BackgroundOf(surface));
}

std::optional<MetafileObject> MetafileArtTexture(ZVObject* artObject)
{
    constexpr ZVBox2D kAll = {0, 0, 1, 1};
    // An art object has no fill to show through, so the gaps in its picture become white.
    constexpr Pixel kWhite = {0xFF, 0xFF, 0xFF, 0xFF};
    return PixmapOf(Objects().artObject->ArtObjectRenderPreview(artObject, &kAll, kSide, kSide), kWhite);
}
