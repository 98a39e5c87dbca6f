/*
 * Tells whether a contour runs smoothly through the joints at the two ends of a piece, within 15
 * degrees. The caller leaves the segment list's cursor at the last segment of the piece; nothing
 * here moves it.
 */
#include "App/Geometry/Contour/Path2D.h"

namespace {

constexpr float kSmoothCosine = 0.9659258127212524f; // of 15 degrees

// Straight segments meet in a corner whatever their angle, unless one of them is marked.
bool IsSmoothJoint(const Path2D& contour, int32_t beforeIndex, int32_t afterIndex)
{
    const Segment2D& before = *contour.segments[beforeIndex];
    const Segment2D& after = *contour.segments[afterIndex];
    const bool counts = before.IsCurve() || after.IsCurve() || ((before.flags | after.flags) & kSegJointCounts);
    return counts && Segment2D::IsSmoothJoin(&before, &after, contour.GetAnchor(beforeIndex), kSmoothCosine);
}

} // namespace

int Path2D::NextIndexWrapped() const
{
    const int32_t cursor = segments.Cursor();
    if (cursor != segments.Count() - 1)
        return cursor + 1;
    // Goes by the coordinates and not by kPathClosed, so an open contour that returns to its start
    // wraps round too.
    return EndsAtStart() ? 0 : -1;
}

int Path2D::IsSmoothAt(int previousIndex) const
{
    int smooth = 0;
    const int nextIndex = NextIndexWrapped();
    if (nextIndex >= 0 && IsSmoothJoint(*this, segments.Cursor(), nextIndex))
        smooth |= kSmoothEnd;
    // A piece that follows the last segment starts at segment 0. For -1 the index is 0 as well,
    // but then the start is not tested.
    const int firstIndex = previousIndex == segments.Count() - 1 ? 0 : previousIndex + 1;
    if (previousIndex >= 0 && IsSmoothJoint(*this, previousIndex, firstIndex))
        smooth |= kSmoothStart;
    return smooth;
}
