/*
 * Copies a face's contours, bounds them and looks for a point of the face by testing candidates
 * from the outline against the holes.
 */
#include "App/PlanarMap/FaceRecord.h"

#include "App/System/Random.h"

#include <algorithm>
#include <memory>

constexpr int kInteriorAttempts = 10;
constexpr Point2D kNoInteriorPoint(-1, -1); // the answer of a contour that finds none

FaceRecord* FaceRecord::CloneContours() const
{
    std::unique_ptr<FaceRecord> copy(new FaceRecord);
    // Room for all holes is reserved up front, since the answer of AddHole below is not looked at.
    if (!copy || copy->holes.Reserve(holes.Count()))
        return nullptr;
    if (outline && !(copy->outline = outline->Clone()))
        return nullptr;
    for (const Path2D* hole : holes) {
        Path2D* const holeCopy = hole->Clone();
        if (!holeCopy)
            return nullptr;
        copy->AddHole(holeCopy);
    }
    return copy.release();
}

Rect2D FaceRecord::GetBounds() const
{
    // Needs an outline, unlike CloneContours, which accepts a record without one.
    Rect2D bounds = outline->GetBounds();
    for (const Path2D* hole : holes)
        bounds.Union(hole->GetBounds());
    return bounds;
}

bool FaceRecord::FindInteriorPoint(Point2D& point) const
{
    // Sees the current candidate by reference. A point on a hole's border counts as held and is
    // rejected.
    const auto holds = [&point](const Path2D* hole) { return hole->Contains(point) != kPointOutside; };
    const Rect2D& bounds = outline->GetBounds(); // contours marked as rectangles answer later candidates untested
    uint32_t seed = 1;
    for (int attempt = 0; attempt < kInteriorAttempts; ++attempt) {
        point = outline->FindInteriorPoint(seed);
        // An outline that yields no point ends the search at once; only candidates that were
        // turned down lead to another seed.
        if (point == kNoInteriorPoint)
            return false;
        if (bounds.Contains(point) && std::none_of(holes.begin(), holes.end(), holds))
            return true;
        seed = static_cast<uint32_t>(NextRandom()); // goes on where the search for the point has ended
    }
    return false;
}
