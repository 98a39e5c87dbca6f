#include "App/Art/ArtSurface.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"

#include <algorithm>
#include <cmath>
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

static double AreaOf(const Path2D& outline)
{
    return std::fabs(SignedAreaWithinCurves(outline));
}

static double AreaOf(const Rect2D& r)
{
    return (static_cast<double>(r.x1) - r.x0) * (static_cast<double>(r.y1) - r.y0);
}

// A picture that was scaled down has more pixels to the inch than it came with. They count as far as print shows them,
// but not where it is seen edge-on, and nearly all of its bounds are empty.
static int32_t ShownResolution(const RasterArt& picture, const Path2D& onPage)
{
    constexpr double kSeenInPrint = 300, kMostForBounds = 4;
    const float* const m = picture.imageMatrix.m;
    const double pixelArea = std::fabs(Cross({m[0], m[1]}, {m[4], m[5]})) /
                             (static_cast<double>(picture.raster->Width()) * picture.raster->Height());
    const double shrinkage = std::min(AreaOf(picture.path) / AreaOf(onPage),
                                      kMostForBounds * AreaOf(picture.path.GetBounds()) / AreaOf(onPage.GetBounds()));
    const double perInch = kPointsPerInch * std::sqrt(shrinkage / pixelArea);
    return std::max(picture.resolution, static_cast<int32_t>(std::min(kSeenInPrint, perInch)));
}

// A picture that is blown up to many pages, or to a strip across them, gains nothing from many more pixels than it has.
static int32_t UsefulResolution(int32_t wanted, const RasterData& source, const Rect2D& place)
{
    constexpr double kAlwaysAllowed = 16 << 20, kAlwaysAllowedInRow = 1 << 16; // pixels
    constexpr double kMostForEachInRow = 2, kMostForEach = kMostForEachInRow * kMostForEachInRow;
    const double all = std::max(kAlwaysAllowed, kMostForEach * source.Width() * source.Height());
    const double inRow = std::max(kAlwaysAllowedInRow, kMostForEachInRow * std::max(source.Width(), source.Height()));
    const double width = static_cast<double>(place.x1) - place.x0, height = static_cast<double>(place.y1) - place.y0;
    const double perPoint = std::min(std::sqrt(all / (width * height)), inRow / std::max(width, height));
    const double most = kPointsPerInch * perPoint;
    return most < wanted ? std::max(static_cast<int32_t>(most), 1) : wanted;
}

Art* RasterArt::WarpWhole(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes)
{
    std::unique_ptr<Art> shown(ArtPath::WarpThroughPatchMesh(surface, camera, attributes, nullptr));
    Scene3D* const scene = surface.GetScene();
    if (!shown || shown->GetType() != kTypeRasterArt || !scene || !raster)
        return nullptr;
    RasterArt& warped = static_cast<RasterArt&>(*shown);
    warped.resolution = UsefulResolution(ShownResolution(*this, warped.path), *raster, warped.path.GetBounds());
    if (!warped.MakeBlankPixels())
        return nullptr;
    if (RasterMapProc)
        RasterMapProc(*this, warped, surface, camera, *scene);
    if (raster->colourMode == kRasterCMYK) // gray comes back as RGB
        warped.raster->colourMode = kRasterCMYK;
    return ClipPicture(std::move(shown), warped.path);
}

// As many as the resolution asks for to cover all of the outline: any that were missing would leave a gap between the
// pieces of a picture. The renderer counts them from the lower left corner.
bool RasterArt::MakeBlankPixels()
{
    const Rect2D& place = path.GetBounds();
    const double pixelSide = kPointsPerInch / resolution;
    const int32_t width = RoundAwayFromZero((static_cast<double>(place.x1) - place.x0) / pixelSide);
    const int32_t height = RoundAwayFromZero((static_cast<double>(place.y1) - place.y0) / pixelSide);
    std::unique_ptr<RasterData> blank(new RasterData);
    if (!blank || !blank->AllocateRGB(width, height))
        return false;
    blank->isRendered = true;
    ReplaceRaster(blank.release());
    imageMatrix.SetIdentity();
    imageMatrix.Scale(width * pixelSide, height * pixelSide, 1);
    imageMatrix.Translate(place.x0, place.y0 + height * pixelSide, 0);
    return true;
}
