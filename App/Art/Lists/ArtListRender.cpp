/*
 * Draws a list into a new picture, and skips the work if the same drawing was made lately. The
 * objects are first drawn to a port that only feeds a hash, with the same matrix as the real one.
 * If `latestPictures` has pixels under that hash they are copied, otherwise the list is drawn a
 * second time, onto the raster.
 */
#include "App/Art/Lists/ArtList.h"
#include "App/Art/ModalUpdate.h"
#include "App/Art/Paint/Hasher.h"
#include "App/Art/Picture/LatestPictures.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"

#include <memory>

// Takes the rectangle `page` of the mapping to the whole picture, y down.
static Matrix4 MapPageToPixels(const Rect2D& page, const RasterData& pixels, const Point2D& scale,
                               const Point2D& origin)
{
    // Coordinates arrive as page values divided by `scale`, less `origin`. For a page from x 100
    // to 300, a scale of 2, an origin of 0 and 50 pixels, the shift is -50 and the factor 0.5, so
    // 50 goes to 0 and 150 to 50. In y the negative factor takes the top edge to row 0.
    const double width = (static_cast<double>(page.x1) - page.x0) / scale.x;
    const double height = (static_cast<double>(page.y1) - page.y0) / scale.y;
    Matrix4 matrix;
    matrix.Translate(origin.x - page.x0 / static_cast<double>(scale.x),
                     origin.y - page.y1 / static_cast<double>(scale.y), 0);
    matrix.Scale(pixels.Width() / width, -pixels.Height() / height, 1);
    return matrix;
}

static RasterArt* NewBlankPicture(const Rect2D& page, int16_t width, int16_t height)
{
    std::unique_ptr<RasterArt> picture(new RasterArt);
    if (!picture)
        return nullptr;
    RasterData* const pixels = picture->raster = new RasterData;
    if (!pixels || !pixels->AllocateRGB(width, height))
        return nullptr;
    pixels->Fill({255, 0, 0, 0}); // black
    return picture->SetRectangle(page.x0, page.y0, page.x1, page.y1) ? nullptr : picture.release();
}

RasterArt* ArtList::RenderToRaster(const Rect2D& page, int16_t width, int16_t height, PaintAttributeTable& attributes,
                                   const Point2D& scale, const Point2D& origin)
{
    std::unique_ptr<RasterArt> picture(NewBlankPicture(page, width, height));
    if (!picture || !NewGfxPortForRaster)
        return nullptr;
    const Matrix4 toPixels = MapPageToPixels(page, *picture->raster, scale, origin);
    const auto drawAllOn = [&](const std::unique_ptr<GfxPort>& port) {
        if (!port)
            return false;
        port->SetMatrix(toPixels);
        // The size of one pixel in the units being drawn: 2 for a factor of 0.5.
        port->pixelSize = 1 / toPixels.m[0];
        const ModalUpdate update(*port);
        return DrawAll(*port, attributes, nullptr) == 0 && !port->HasLackedMemory();
    };

    Hasher drawing;
    drawing.Add(width); // where the rows end; all else shows in what is drawn
    const std::unique_ptr<GfxPort> listing(NewGfxPortForHash ? NewGfxPortForHash(drawing) : nullptr);
    const bool isListed = drawAllOn(listing);
    if (isListed && latestPictures.CopyTo(*picture->raster, drawing.GetLong()))
        return picture.release();

    const std::unique_ptr<GfxPort> port(NewGfxPortForRaster(*picture->raster));
    const bool isWhole = drawAllOn(port);
    // Both drawings must be complete: the hash would otherwise stand for only part of the list, or
    // the kept pixels would lack something.
    if (isListed && isWhole)
        latestPictures.Keep(*picture->raster, drawing.GetLong());
    // A drawing that an object broke off is still returned, though not kept; only a missing port
    // or a lack of memory gives null.
    return port && !port->HasLackedMemory() ? picture.release() : nullptr;
}
