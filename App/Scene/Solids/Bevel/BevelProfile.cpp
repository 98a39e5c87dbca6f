#include "App/Scene/Solids/Bevel/BevelProfile.h"

#include "App/Geometry/Matrix4.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>
#include <memory>

BevelProfile::BevelProfile(const Art& art, BevelSide side) : isCompound(art.GetType() == kTypeArtCompound)
{
    const std::unique_ptr<Art> copy(art.Clone());
    const std::vector<ArtPath*> paths = PathsOf(*copy);
    if (paths.empty())
        return;
    contours.Reserve(static_cast<int32_t>(paths.size()));
    for (const ArtPath* path : paths)
        contours.Append(path->path.Clone());

    const Rect2D bounds = art.ExactBounds();
    width = bounds.x1 - bounds.x0;
    OrientProfile(side);
    referenceX = contours[0]->GetExactBounds().x1;

    // A closed contour by itself is double-sided, and may run as it likes. The tube of a compound is not: its
    // outermost wall must run upward, and the walls of its holes the other way.
    for (Path2D* contour : contours) {
        const bool wantedClockwise = (side == BevelSide::kOutward) == (contour == contours[0]);
        if (!contour->EndsAtStart() || (isCompound && contour->IsClockwise() != wantedClockwise))
            contour->Reverse();
    }
}

// Afterwards the first contour starts at its upper end, and bulges away from the solid.
void BevelProfile::OrientProfile(BevelSide side)
{
    const Path2D& first = *contours[0];
    const Point2D start = first.start, end = first.GetEndPoint();
    if (end.y > start.y)
        Mirror({1, -1}, Interpolate(start, end, 0.5));

    const Rect2D bounds = first.GetExactBounds();
    const bool bulgesIntoSolid =
        side == BevelSide::kOutward ? bounds.x1 > std::max(start.x, end.x) : bounds.x0 < std::min(start.x, end.x);
    if (bulgesIntoSolid)
        Mirror({-1, 1}, start);
}

void BevelProfile::Mirror(const Point2D& factors, const Point2D& about)
{
    Matrix4 mirror;
    mirror.Translate(-about.x, -about.y, 0);
    mirror.Scale(factors.x, factors.y, 1);
    mirror.Translate(about.x, about.y, 0);
    for (Path2D* contour : contours)
        contour->Transform(mirror, 0);
}
