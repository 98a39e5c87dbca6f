/*
 * Draws an art list into a new RGB picture. The area, given or measured from the art, is scaled to
 * a size in pixels; the raster is filled with white, and the art is drawn through a port whose
 * matrix turns y round. Null is the answer to a negative size or a lack of memory or of a port,
 * while a size of zero gives a picture without pixels.
 */
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Groups/TightDrawing.h"
#include "App/Art/ModalUpdate.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Saturate.h"
#include "App/Render/RenderDriver.h"

#include <memory>

namespace {

constexpr int32_t kBytesPerPixel = 4;

Rect2D AreaToDraw(const ArtList& art, const PaintAttributeTable& attributes, const Rect2D* given)
{
    constexpr float kMargin = 1;
    Rect2D area;
    if (given) {
        // Built up from both corners, so that a rectangle given with its corners swapped is put
        // right.
        area.SetPoint(given->MinCorner());
        area.Extend(given->MaxCorner());
    } else {
        area = ShownBoundsOf(art, attributes);
        area.Inset(-kMargin, -kMargin);
    }
    return area;
}

// A picture without area has its form, and no pixels.
void SetEmpty(RasterData& raster, int32_t width, int32_t height)
{
    raster.bounds = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    raster.rowBytes = SaturatingInt(static_cast<double>(width) * kBytesPerPixel);
    raster.colourMode = kRasterRGB;
    raster.bitsPerPixel = 8 * kBytesPerPixel;
}

} // namespace

RasterArt* RasterizeArtList(ArtList& art, PaintAttributeTable& attributes, float scaleX, float scaleY,
                            const Rect2D* givenArea)
{
    const Rect2D area = AreaToDraw(art, attributes, givenArea);
    // Subtracted and scaled as double, then saturated, since a large area at a high scale can
    // exceed an int32_t.
    const int32_t width = SaturatingInt((static_cast<double>(area.x1) - area.x0) * scaleX);
    const int32_t height = SaturatingInt((static_cast<double>(area.y1) - area.y0) * scaleY);

    std::unique_ptr<RasterArt> picture(new RasterArt);
    if (width < 0 || height < 0 || !picture || !(picture->raster = new RasterData))
        return nullptr;
    RasterData& raster = *picture->raster;
    if (width == 0 || height == 0) {
        SetEmpty(raster, width, height);
        return picture.release();
    }
    if (!raster.AllocateRGB(width, height))
        return nullptr;
    raster.Fill({0, 255, 255, 255}); // white

    const std::unique_ptr<GfxPort> port(NewGfxPortForRaster ? NewGfxPortForRaster(raster) : nullptr);
    if (!port)
        return nullptr;
    Matrix4 toPixels;
    // The top left corner goes to the origin, and rows count downward. With y1 at 100 and a scaleY
    // of 2, y = 100 falls on row 0 and y = 90 on row 20.
    toPixels.Translate(-area.x0, -area.y1, 0);
    toPixels.Scale(scaleX, -scaleY, scaleX);
    port->pixelSize = 1 / scaleX;
    const ModalUpdate update(*port);
    TightDrawing(*port, attributes, toPixels, area, nullptr).Draw(art);
    // A lack of memory while drawing shows only in the port, so it is asked at the end, and an
    // incomplete picture is dropped.
    return port->HasLackedMemory() ? nullptr : picture.release();
}
