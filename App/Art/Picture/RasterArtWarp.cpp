#include "App/Art/ArtSurface.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Saturate.h"

#include <memory>
#include <utility>

constexpr double kPointsPerInch = 72;

Art* RasterArt::WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                     ShadeContext*)
{
    if (surface.IsPatchMesh())
        return WarpWhole(surface, camera, attributes);

    ArtList parts;
    if (CutToSurface(surface, parts))
        return nullptr;
    std::unique_ptr<ArtGroup> warped(new ArtGroup);
    if (!warped)
        return nullptr;
    for (Art* const part : parts)
        if (warped->AppendNew(static_cast<RasterArt*>(part)->WarpWhole(surface, camera, attributes)))
            return nullptr;
    return UnwrapSingleChild(warped.release());
}

// Collects copies with the parts of the outline that lie in the rectangle of artwork that the surface shows.
int RasterArt::CutToSurface(const ArtSurface& surface, ArtList& parts)
{
    const Point2D offset = surface.GetMapOffset();
    const Point2D scale = surface.GetMapScale();
    if (scale.x == 0 || scale.y == 0)
        return 1;
    ArtPath shown;
    if (shown.SetRectangle(-offset.x, -offset.y, 1 / scale.x - offset.x, 1 / scale.y - offset.y))
        return 1;

    const std::unique_ptr<Art> inside(ClipToRegion(shown.path, nullptr, nullptr, false));
    int failure = 0;
    const auto copyPart = [&](Art& art) {
        if (art.GetType() != kTypeRasterArt || failure)
            return 0;
        std::unique_ptr<RasterArt> part(static_cast<RasterArt*>(Clone()));
        failure = !part || part->SetPath(static_cast<RasterArt&>(art).path) || parts.AppendNew(part.release());
        return 0;
    };
    if (inside)
        inside->ForEachOfType(copyPart, kTypeArtPath);
    return failure;
}

// A group that shows the picture only within the outline; null without memory.
static Art* ClipPicture(std::unique_ptr<Art> picture, const Path2D& outline)
{
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    std::unique_ptr<ArtPath> mask(new ArtPath);
    if (!group || !mask || mask->SetPath(outline))
        return nullptr;
    group->SetFlags(kArtMask);
    mask->SetFlags(kArtMask);
    if (group->AppendNew(mask.release()) || group->AppendNew(picture.release()))
        return nullptr;
    return group.release();
}

Art* RasterArt::WarpWhole(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes)
{
    std::unique_ptr<Art> shown(ArtPath::WarpThroughPatchMesh(surface, camera, attributes, nullptr));
    Scene3D* const scene = surface.GetScene();
    if (!shown || shown->GetType() != kTypeRasterArt || !scene || !raster)
        return nullptr;
    RasterArt& warped = static_cast<RasterArt&>(*shown);
    warped.resolution = resolution;
    if (!warped.MakeBlankPixels())
        return nullptr;
    if (RasterMapProc)
        RasterMapProc(*this, warped, surface, camera, *scene);
    if (raster->colourMode == kRasterCMYK) // gray comes back as RGB
        warped.raster->colourMode = kRasterCMYK;
    return ClipPicture(std::move(shown), warped.path);
}

// As many as the resolution asks for where the outline lies.
bool RasterArt::MakeBlankPixels()
{
    const Rect2D& place = path.GetBounds();
    const int32_t width = SaturatingInt(static_cast<double>(place.x1) - place.x0);
    const int32_t height = SaturatingInt(static_cast<double>(place.y1) - place.y0);
    const auto pixels = [this](int32_t length) {
        return SaturatingInt(static_cast<double>(length) * resolution / kPointsPerInch + 0.5);
    };
    std::unique_ptr<RasterData> blank(new RasterData);
    if (!blank || !blank->AllocateRGB(pixels(width), pixels(height)))
        return false;
    ReplaceRaster(blank.release());
    imageMatrix.SetIdentity();
    imageMatrix.Scale(width, height, 1);
    imageMatrix.Translate(place.x0, place.y1, 0);
    return true;
}
