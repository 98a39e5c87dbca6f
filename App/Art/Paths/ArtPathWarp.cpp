#include "App/Art/ArtSurface.h"
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"

#include <memory>
#include <vector>

namespace {

constexpr int kStepsOnSurface = 20;    // in which curves follow the surface
constexpr float kTolerance = 0.1f;     // of the smoothing, in points
constexpr float kToleranceOfBands = 0; // it chooses one; there are many, and nobody knows their exact shape

// A band's marked segments are to be fitted closely. Their marks then stand for the joints that stay: those where a
// stretch of them begins and ends.
void MarkJointsOfStretches(Path2D& contour)
{
    const int32_t count = contour.segments.Count();
    std::vector<bool> isMarked;
    for (const Segment2D* segment : contour.segments)
        isMarked.push_back(segment->flags & kSegBuilder);
    for (int32_t i = 0; i < count; i++) {
        if (!isMarked[i])
            continue;
        Segment2D& segment = *contour.segments[i];
        segment.flags |= kSegSmallTolerance;
        if (isMarked[(i + count - 1) % count] && isMarked[(i + 1) % count])
            segment.flags &= ~kSegBuilder;
    }
}

} // namespace

Art* ArtPath::WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                   ShadeContext* shading)
{
    ClipProgress.PollCancel(__FILE__, __LINE__);
    ClipProgress.CountStep(1);
    userInterface->SpinBusyCursor();

    const bool isBand = (flags & kArtShading) && !(flags & kArtTakesRegion);
    std::unique_ptr<ArtPath> warped(
        static_cast<ArtPath*>(surface.ProjectMappedPath(camera, isBand, kStepsOnSurface, path)));
    if (!warped)
        return nullptr;
    warped->attrIndex = attrIndex;
    if (shading && (flags & kArtPainted) && surface.ShadeMappedArt(*warped, *shading, attributes))
        return nullptr;
    warped->TakeFlags(flags);

    Path2D& contour = warped->path;
    if (surface.IsPatchMesh() && !(flags & kArtNoRefit)) {
        if (flags & kArtShading) {
            contour.flags |= kPathShaded;
            MarkJointsOfStretches(contour);
        }
        contour.flags |= kPathWarped;
        if (!contour.segments.IsEmpty())
            contour.RebuildByFitting(isBand ? kToleranceOfBands : kTolerance);
    }
    contour.flags &= ~kPathAnyBoundsValid;
    return warped.release();
}
