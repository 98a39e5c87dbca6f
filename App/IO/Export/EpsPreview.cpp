/*
 * Draws the art into a small picture in memory and hands it, with a mask of the places that were
 * painted, to WriteTiffPreview. A bitmap preview uses one 1-bit picture for both parts, while a
 * colour preview derives its mask from the finished 8-bit picture. MakeBlank must come before
 * Draw, so that untouched pixels stay white, and Draw before MaskAllButWhite.
 */
#include "App/IO/Export/EpsPreview.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/ModalUpdate.h"
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Saturate.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int32_t kLongestSide = INT16_MAX; // that a port can draw on

// A white picture whose rows are whole words: of 1 bit, or of the colour cube's 8.
void MakeBlank(RasterData& image, const Rect2D& bounds, int16_t bitsPerPixel)
{
    // Bounds turned inside out give 0 rather than a negative side, and Draw then skips the
    // picture.
    const auto side = [](double length) { return std::clamp(SaturatingInt(length), 0, kLongestSide); };
    const int32_t width = side(static_cast<double>(bounds.x1) - bounds.x0);
    const int32_t height = side(static_cast<double>(bounds.y1) - bounds.y0);
    image.bounds = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    image.bitsPerPixel = bitsPerPixel;
    image.colourMode = bitsPerPixel == 1 ? kRasterGray : kRasterRGB;
    // 33 pixels of 1 bit need (33 + 31) / 32 * 4 = 8 bytes.
    image.rowBytes = (width * bitsPerPixel + 31) / 32 * 4;
    const std::size_t size = static_cast<std::size_t>(image.rowBytes) * height;
    image.pixels = static_cast<uint8_t*>(AllocateBlock(std::max<std::size_t>(size, 1)));
    std::memset(image.pixels, bitsPerPixel == 1 ? 0 : kCubeWhite, size);
}

void Draw(RasterData& image, ArtList& art, PaintAttributeTable& attributes, const Rect2D& bounds)
{
    if (image.Width() == 0 || image.Height() == 0)
        return;
    const std::unique_ptr<GfxPort> port(NewGfxPortForRaster ? NewGfxPortForRaster(image) : nullptr);
    if (!port)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    // The corner (x0, y1) lands on pixel (0, 0), and y is flipped because rows count downwards: y1
    // - 10 becomes row 10.
    Matrix4 toPixels;
    toPixels.Translate(-bounds.x0, -bounds.y1, 0);
    toPixels.Scale(1, -1, 1);
    const ModalUpdate update(*port);
    port->SetMatrix(toPixels);
    art.DrawAll(*port, attributes, nullptr);
    if (port->HasLackedMemory())
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
}

void MaskAllButWhite(RasterData& mask, const RasterData& image)
{
    for (int32_t y = 0; y < image.Height(); ++y) {
        const uint8_t* const colors = image.Row(y);
        uint8_t* const bits = mask.Row(y);
        // The leftmost pixel is the highest bit: x = 10 sets 0x80 >> 2 = 0x20 in byte 1.
        for (int32_t x = 0, width = image.Width(); x < width; ++x)
            if (colors[x] != kCubeWhite)
                bits[x / 8] |= 0x80 >> x % 8;
    }
}

} // namespace

void WriteEpsPreview(std::ostream& stream, PreviewKind kind, ArtList& art, PaintAttributeTable& attributes,
                     const Rect2D& bounds)
{
    RasterData image;
    MakeBlank(image, bounds, kind == kColorPreview ? 8 : 1);
    Draw(image, art, attributes, bounds);
    if (kind != kColorPreview)
        return WriteTiffPreview(stream, image, image);
    RasterData mask;
    MakeBlank(mask, bounds, 1);
    MaskAllButWhite(mask, image);
    WriteTiffPreview(stream, image, mask);
}
