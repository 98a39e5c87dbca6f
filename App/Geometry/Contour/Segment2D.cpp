/*
 * Links a segment to its contour and answers the geometric questions that need the anchor before
 * it. Changes and selections go up through `owner`, and stop here while it is null. `flags` holds
 * the selection and also decides between the line and the cubic test.
 */
#include "App/Geometry/Contour/Segment2D.h"

#include "App/Geometry/Contour/Path2D.h"

namespace {

constexpr uint32_t kBothSelected = kSegSelected | kSegEndSelected;

} // namespace

void Segment2D::Changed(int code)
{
    if (owner)
        owner->NotifyChanged(code);
}

int Segment2D::ChildSelectionChanged(int mode, BaseObject*)
{
    return owner ? owner->SelectPoints(mode, this) : 0;
}

void Segment2D::Select(int mode, int toggle)
{
    switch (mode) {
    case kSelectNone:
        flags &= ~kBothSelected;
        break;
    case kSelectAll:
        if (toggle && IsFullySelected())
            flags &= ~kBothSelected;
        else
            flags |= kBothSelected;
        break;
    case kSelectSegment:
        // Selecting again without `toggle` leaves both bits alone; with it, the end anchor is
        // deselected along with the segment.
        if (!(flags & kSegSelected))
            flags |= kSegSelected;
        else if (toggle)
            flags &= ~kBothSelected;
        break;
    case kSelectEndAnchor:
        if (toggle && IsFullySelected())
            flags &= ~kSegSelected;
        else
            flags |= kBothSelected;
        break;
    default:
        // An unknown mode must leave here, or it would hide the handles below.
        return;
    }
    flags &= ~(kSegHandle1Shown | kSegHandle2Shown);
}

bool Segment2D::HitsRect(const Point2D& start, const Rect2D& rect) const
{
    return flags & kSegStraight ? rect.SegmentHits(start, GetEndPoint()) : rect.BezierHits(Curve(start));
}

bool Segment2D::IsSmoothJoin(const Segment2D* before, const Segment2D* after, const Point2D& start, float cosLimit)
{
    if (!before || !after)
        return true;
    const Point2D arriving = Normalized(before->EndTangent(start));
    // `after` does not store its start, so the end of `before` is passed. A limit of 0.5 accepts
    // turns of up to 60 degrees.
    const Point2D leaving = Normalized(after->StartTangent(before->GetEndPoint()));
    return Dot(arriving, leaving) >= cosLimit;
}

int Segment2D::HandOutPieces(Segment2D* piece1, Segment2D* piece2, Segment2D*& first, Segment2D*& second)
{
    if (!piece1 || !piece2) {
        // Deleting null does nothing, so this frees whichever piece was made.
        delete piece1;
        delete piece2;
        first = second = nullptr;
        return 1;
    }
    first = piece1;
    second = piece2;
    return 0;
}
