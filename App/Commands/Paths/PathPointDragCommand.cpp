/*
 * Gives one anchor of a path new handles by replacing the path with an edited copy. Do checks the
 * anchor, edits the copy, queues the replacement in artEdit and ends in Redo, so that the first
 * run and later ones share the same steps. SetHandles finds the segments that arrive at and leave
 * the anchor, and Reshape turns them into lines or curves as the handles require. Undo and Redo
 * point the tracker, if there is one, at the path that is then in the artwork.
 */
#include "App/Commands/Paths/PathPointDragCommand.h"

#include "App/Commands/Paths/CommandTracker.h"

#include <utility>

// A curve without handles becomes a line, and a line that gets one becomes a curve. The selection stays.
static int Reshape(Path2D& contour, int32_t index, const Point2D& control1, const Point2D& control2, bool endsInCorner)
{
    // A reference to the contour's own pointer, so that the exchange below puts the replacement
    // into the contour.
    Segment2D*& segment = contour.segments[index];
    const Bezier2D shape(contour.GetAnchor(index), control1, control2, segment->GetEndPoint());
    // From (0,0) to (10,0), controls equal to those ends make a line; a first control of (0,5)
    // makes a curve.
    const bool needsCurve = control1 != shape.p0 || control2 != shape.p3;
    if (needsCurve == segment->IsCurve()) {
        if (needsCurve) {
            segment->GetPoint(0) = control1;
            segment->GetPoint(1) = control2;
        }
        return 0;
    }
    // Made before the old segment is deleted, so a lack of memory leaves the contour whole.
    Segment2D* const replacement = NewSegment(shape, endsInCorner);
    if (!replacement)
        return 1;
    replacement->flags |= segment->flags & (kSegSelected | kSegEndSelected);
    replacement->owner = &contour;
    delete std::exchange(segment, replacement);
    return 0;
}

PathPointDragCommand::PathPointDragCommand(CommandName name, CommandTracker* tracker, Artwork& artwork, ArtPath& path,
                                           int32_t anchor, const AnchorPoints& points)
    : ArtEditCommand(name, artwork),
      tracker(tracker),
      path(path),
      anchor(anchor),
      points(points)
{
}

int PathPointDragCommand::Do()
{
    if (ArtEdit::IndexOf(path) < 0 || anchor < kStartAnchor || anchor > LastAnchor(path.path))
        return kCommandRefused;
    auto copy = CopyPath(path);
    if (!copy || SetHandles(copy->path))
        return 1;
    copy->path.SelectPoints(0, nullptr);
    Reshaped(copy->path);
    // Ownership goes to artEdit on the next line; this pointer stays for Redo to give to the
    // tracker.
    edited = copy.get();
    artEdit.Replace(path, copy.release());
    return Redo();
}

int PathPointDragCommand::Undo()
{
    const int failure = artEdit.Revert();
    if (!failure && tracker)
        tracker->SetCurrentPath(path);
    return failure;
}

int PathPointDragCommand::Redo()
{
    const int failure = artEdit.Apply();
    if (!failure && tracker)
        tracker->SetCurrentPath(*edited);
    return failure;
}

int PathPointDragCommand::SetHandles(Path2D& contour) const
{
    // Segment n ends at anchor n. In a closed path of four segments, the start and anchor 3 both
    // have segment 3 arriving and segment 0 leaving. In an open one, the missing segment's handle
    // is kept as an offset in startHandle or endHandle.
    const int32_t last = LastAnchor(contour);
    const bool wraps = contour.IsClosed() && last >= 0;
    const int32_t arriving = anchor == kStartAnchor && wraps ? last : anchor;
    const int32_t leaving = anchor == last && wraps ? 0 : anchor + 1;

    if (arriving == kStartAnchor)
        contour.startHandle = points.incoming - contour.start;
    else if (SetIncoming(contour, arriving))
        return 1;
    // Has to follow SetIncoming, which may replace the arriving segment by one without the corner
    // flag.
    if (isCorner)
        SetCorner(contour, anchor, *isCorner);
    if (leaving <= last)
        return SetOutgoing(contour, leaving);
    contour.endHandle = points.outgoing - contour.GetEndPoint();
    return 0;
}

int PathPointDragCommand::SetIncoming(Path2D& contour, int32_t index) const
{
    const Segment2D& segment = *contour.segments[index];
    const Point2D other = segment.IsCurve() ? segment.GetPoint(0) : contour.GetAnchor(index);
    const Point2D tip = points.incoming == points.anchor ? segment.GetEndPoint() : points.incoming;
    // Here !isCorner asks whether the optional is empty, not whether it holds false. Only then is
    // the old corner flag kept.
    return Reshape(contour, index, other, tip, !isCorner && (segment.flags & kSegCorner));
}

int PathPointDragCommand::SetOutgoing(Path2D& contour, int32_t index) const
{
    const Segment2D& segment = *contour.segments[index];
    const bool isRetracted = points.outgoing == points.anchor;
    if (isRetracted && segment.IsCurve())
        SetCorner(contour, anchor, true);
    // Copied by value, because Reshape may delete the segment.
    const Point2D other = segment.GetPoint(1);
    return Reshape(contour, index, isRetracted ? contour.GetAnchor(index) : points.outgoing, other, true);
}
