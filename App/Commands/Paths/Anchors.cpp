/*
 * Index arithmetic, flags and copies for the commands that edit paths. Index i means segment i as
 * well as the anchor at its end, and -1 means the start. In a closed contour the start and the
 * last anchor are one point, so FindEntry answers the last index for it and SetCorner marks both
 * places. CopyPath keeps the number of segments, so that an index found on the path also fits its
 * copy.
 */
#include "App/Commands/Paths/Anchors.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/System/Flags.h"

#include <algorithm>

ArtPath* ArtSelection::FindEntry(BaseObject* hit, int hitKind, int32_t& index)
{
    if (!hit)
        return nullptr;
    const bool isOutgoing = hitKind == kHitOutgoingHandle; // it belongs to the anchor before the segment
    // A hit on the path itself is on its start, or on the outgoing handle of its end.
    if (hit->GetType() == kTypeArtPath) {
        ArtPath* const path = static_cast<ArtPath*>(hit);
        index = isOutgoing ? LastAnchor(path->path) : kStartAnchor;
        return path;
    }
    const Path2D* const contour =
        hit->GetTypeCategory() == kCategorySegment2D ? static_cast<Segment2D*>(hit)->owner : nullptr;
    if (!contour)
        return nullptr;
    const auto& segments = contour->segments;
    // The outgoing handle of segment 3 gives anchor 2. That of segment 0 gives -1, which a closed
    // contour turns into its last anchor.
    index = static_cast<int32_t>(std::find(segments.begin(), segments.end(), hit) - segments.begin()) - isOutgoing;
    if (index == kStartAnchor && contour->IsClosed())
        index = LastAnchor(*contour);
    return static_cast<ArtPath*>(contour->owner);
}

void Reshaped(Path2D& contour)
{
    // Moved points may no longer form a rectangle or a convex outline, so neither flag is kept.
    contour.flags &= ~(kPathRect | kPathConvex);
    contour.NotifyChanged(kBoundsChangedBack);
}

// The start of a closed contour is its last anchor too.
void SetCorner(Path2D& contour, int32_t anchor, bool isCorner)
{
    const int32_t last = LastAnchor(contour);
    // In a closed contour of four segments, -1 and 3 both set the flag of the start and that of
    // segment 3, while 1 sets only its own. Without segments nothing is shared, as there is no
    // last one to mark.
    const bool isShared = contour.IsClosed() && last >= 0 && (anchor == kStartAnchor || anchor == last);
    if (anchor == kStartAnchor || isShared)
        SetFlag(contour.flags, kPathStartCorner, isCorner);
    if (anchor != kStartAnchor || isShared)
        SetFlag(contour.segments[isShared ? last : anchor]->flags, kSegCorner, isCorner);
}

void SelectOnlyAnchor(ArtPath& path, int32_t anchor)
{
    path.Select(kSelectNone, 0);
    Segment2D* const segment = anchor == kStartAnchor ? nullptr : path.path.segments[anchor];
    if (segment)
        segment->Select(kSelectEndAnchor, 0);
    else
        path.Select(kSelectEndAnchor, 0);
    path.path.SelectPoints(0, segment);
}

void SelectOnlySegment(ArtPath& path, int32_t index)
{
    path.Select(kSelectNone, 0);
    Segment2D* const segment = path.path.segments[index];
    segment->Select(kSelectSegment, 0);
    path.path.SelectPoints(0, segment);
}

// Moves the cursor of the list, so a caller that inserts afterwards must set it anew.
void DeleteSegment(Path2D& contour, int32_t index)
{
    contour.segments.SetCursor(index);
    delete contour.segments.RemoveAtCursor();
}

Point2D LeavingHandle(const Path2D& contour, int32_t index)
{
    const Segment2D& segment = *contour.segments[index];
    // GetAnchor counts the start as 0, so this is the anchor where the segment begins.
    return segment.IsCurve() ? segment.GetPoint(0) - contour.GetAnchor(index) : Point2D();
}

Point2D ArrivingHandle(const Path2D& contour, int32_t index)
{
    const Segment2D& segment = *contour.segments[index];
    return segment.GetPoint(1) - segment.GetEndPoint();
}

Segment2D* NewSegment(const Bezier2D& shape, bool endsInCorner)
{
    if (shape.p1 == shape.p0 && shape.p2 == shape.p3)
        return new LineSegment2D(shape.p3, kSegCorner);
    return new BezierSegment2D(shape, endsInCorner ? kSegCorner : 0u);
}

// A clone leaves out segments without length, and the anchors behind them would have other indexes.
static int CopyEverySegment(const Path2D& source, Path2D& copy)
{
    Path2D segments;
    for (const Segment2D* segment : source.segments) {
        std::unique_ptr<Segment2D> clone(segment->Clone());
        // The clone is released only once the list has it; on failure it is deleted here, and
        // those before it go with the local contour.
        if (!clone || segments.segments.Append(clone.get()))
            return 1;
        clone.release();
    }
    copy.TakeSegments(segments);
    return 0;
}

std::unique_ptr<ArtPath> CopyPath(const ArtPath& path)
{
    std::unique_ptr<ArtPath> copy(static_cast<ArtPath*>(path.Clone()));
    // The segments are copied again only if the clone has fewer or more of them.
    if (copy && LastAnchor(copy->path) != LastAnchor(path.path) && CopyEverySegment(path.path, copy->path))
        return nullptr;
    return copy;
}

std::unique_ptr<ArtPath> CopyPathReversed(const ArtPath& path)
{
    std::unique_ptr<ArtPath> copy(static_cast<ArtPath*>(path.Duplicate()));
    if (!copy)
        return nullptr;
    copy->SetName(path.GetName());
    // A name that did not get across counts as failure.
    return path.GetName() && !copy->GetName() ? nullptr : std::move(copy);
}
