/*
 * Has the host paint artwork into rasters and gathers them in one picture with rows from the top
 * down. OfSurface and OfFlatArt each work out which boxes of the art to paint and where these go
 * in the texture, and hand Assemble a function that paints one box. Assemble turns the shares of
 * the texture into pixels, copies the rows and disposes of each raster. FrameAround gives a box
 * with margins, of the kind that OfFlatArt takes as its frame.
 */
#include "PlugIns/Common/Facets/ArtPicture.h"

#include "PlugIns/Common/Facets/MapSpace.h"
#include "PlugIns/Common/Facets/MeshTexture.h"
#include "PlugIns/Common/HostObjects.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <new>
#include <string_view>

ZVBox2D FrameAround(ZVObject* artObject, float (*marginOf)(float extent))
{
    constexpr float kSmallest = 1e-3f;
    ZVBox2D box;
    Objects().artObject->ArtObjectGetBounds(artObject, &box);
    const ZVMatrix transform = TransformOf(artObject);
    const auto marginFor = [&](float extent, const float* axis) {
        // The length of the transformed axis turns an extent of the art into one of the scene, and
        // the answer back. A box 100 wide at scale 2 asks for the margin of 200; an answer of 4
        // adds 2 on each side. The lower limit keeps an axis squeezed to nothing from dividing by
        // zero.
        const float scale = std::max(std::hypot(axis[0], axis[1], axis[2]), kSmallest);
        return marginOf(extent * scale) / scale;
    };
    const float across = marginFor(box.x1 - box.x0, transform.m), up = marginFor(box.y1 - box.y0, transform.m + 4);
    return {box.x0 - across, box.y0 - up, box.x1 + across, box.y1 + up};
}

static int32_t NearestTo(float share, int32_t size)
{
    return static_cast<int32_t>(std::lround(share * static_cast<float>(size)));
}

// Puts together what `paint` makes of each part; without memory that is null.
template<class Paint>
static ArtPicture Assemble(const std::vector<MeshTexture::Part>& parts, int32_t width, int32_t height, Paint paint)
try {
    ArtPicture picture = {width, height, {}};
    picture.pixels.reserve(static_cast<size_t>(width) * height);
    const std::vector<ArtPicture::Pixel> blankRow(width); // to copy, which is far quicker than pixel by pixel
    for (int32_t row = 0; row < height; ++row)
        picture.pixels.insert(picture.pixels.end(), blankRow.begin(), blankRow.end());
    for (const auto& [inMap, inTexture] : parts) {
        // Edges are rounded, not sizes, so parts that share an edge meet without gap or overlap:
        // at width 5 an edge at 0.5 is pixel 3 for both. Shares must lie from 0 to 1, as the copy
        // below relies on it.
        const int32_t left = NearestTo(inTexture.x0, width), right = NearestTo(inTexture.x1, width);
        // Texture y runs up and rows run down: at height 100, a part from 0.5 to 1 fills rows 0 to
        // 49.
        const int32_t top = height - NearestTo(inTexture.y1, height), bottom = height - NearestTo(inTexture.y0, height);
        if (left == right || top == bottom)
            continue;
        // Owned here, so the raster is disposed of on the early return and on an exception too.
        const std::unique_ptr<ZVObject, void (*)(ZVObject*)> painted(paint(&inMap, right - left, bottom - top),
                                                                     Objects().raster->RasterDispose);
        uint8_t* pixels = nullptr;
        int32_t rowBytes = 0;
        Objects().raster->RasterGetPixels(painted.get(), &pixels);
        Objects().raster->RasterGetRowBytes(painted.get(), &rowBytes);
        if (!pixels)
            return {};
        // The two strides differ: the raster advances by its own rowBytes, the picture by its full
        // width.
        for (int32_t row = top; row < bottom; ++row, pixels += rowBytes)
            std::memcpy(&picture.pixels[static_cast<size_t>(row) * width + left], pixels,
                        (right - left) * sizeof(ArtPicture::Pixel));
    }
    return picture;
} catch (const std::bad_alloc&) {
    return {};
}

constexpr ZVBox2D kAll = {0, 0, 1, 1};

ArtPicture ArtPicture::OfSurface(ZVObject* surface, int32_t width, int32_t height)
{
    const bool isMesh = Objects().any->GetType(surface) == kZVPatchMesh;
    return Assemble(isMesh ? MeshTexture(surface).Parts()
                           : std::vector<MeshTexture::Part>{{MapSpace(surface).area, kAll}},
                    width, height, [surface](const ZVBox2D* part, int32_t partWidth, int32_t partHeight) {
                        return Objects().surface->SurfaceRenderArtPreview(surface, part, partWidth, partHeight);
                    });
}

ArtPicture ArtPicture::OfFlatArt(ZVObject* artObject, const ZVBox2D& frame, int32_t width, int32_t height)
{
    ZVBox2D art; // the host takes it for the unit square
    Objects().artObject->ArtObjectGetBounds(artObject, &art);
    const auto across = [&](float x) { return (x - art.x0) / (art.x1 - art.x0); };
    const auto up = [&](float y) { return (y - art.y0) / (art.y1 - art.y0); };
    // The frame in units of the art's bounds: for art from x 10 to 30, a frame from 5 to 35
    // becomes -0.25 to 1.25.
    const ZVBox2D part = {across(frame.x0), up(frame.y0), across(frame.x1), up(frame.y1)};
    return Assemble({{part, kAll}}, width, height,
                    [artObject](const ZVBox2D* part, int32_t partWidth, int32_t partHeight) {
                        return Objects().artObject->ArtObjectRenderPreview(artObject, part, partWidth, partHeight);
                    });
}

size_t ArtPicture::Hash() const
{
    const std::string_view bytes(reinterpret_cast<const char*>(pixels.data()), pixels.size() * sizeof(Pixel));
    // Without the width, pictures of one colour sized 2 by 3 and 3 by 2 would have equal bytes and
    // so equal hashes.
    return std::hash<std::string_view>()(bytes) + width; // where the rows end
}
