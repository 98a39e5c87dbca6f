/*
 * Turns a click on a path into an edited copy that takes the path's place. Do finds what was hit,
 * has the virtual EditPath change the copy, and applies the exchange through artEdit, together
 * with the piece that EditPath may have left in cutOff. The path clicked is not altered itself, so
 * Undo and Redo only exchange the two and hand the pen the one that is now in the artwork. Adding,
 * deleting and cutting differ in EditPath alone.
 */
#include "App/Commands/Paths/AnchorPointCommands.h"

#include "App/Art/Artwork.h"
#include "App/Art/ObjectNames.h"
#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Paths/CommandTracker.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Geometry/View/ViewMapping.h"

#include <cmath>

AddAnchorPointCommand::AddAnchorPointCommand(CommandName name, CommandTracker* tracker, const ViewMapping& mapping,
                                             Artwork& artwork, const Point2D& point)
    : ArtEditCommand(name, artwork, kCmdDeselectFirst | kCmdRedrawView), // no selection tells where the path has been
      tracker(tracker),
      mapping(mapping),
      point(point)
{
}

bool AddAnchorPointCommand::IsPenDrawing() const
{
    return tracker && tracker->HasCurrentPath();
}

int AddAnchorPointCommand::Do()
{
    // Asked before the exchange, while the pen still has the path it was drawing.
    const bool isPenDrawing = IsPenDrawing();
    artwork.Select(0, 0); // so that no handle is hit
    BaseObject* hit = nullptr;
    const int hitKind = artwork.HitTestTopmost(mapping, point, &hit);
    Click click{hitKind == kHitAnchor, 0};
    // Other kinds of hit leave `clicked` null, which refuses the command below.
    if (hitKind == kHitAnchor || hitKind == kHitStroke)
        clicked = ArtSelection::FindEntry(hit, hitKind, click.index);
    if (!clicked || !clicked->parent)
        return kCommandRefused;

    auto copy = CopyPath(*clicked);
    // Kept as a plain pointer for Redo, since the copy itself is released to artEdit.
    edited = copy.get();
    if (const int failure = copy ? EditPath(*copy, click) : 1)
        return failure;
    Reshaped(copy->path);
    artEdit.Replace(*clicked, copy.release());
    if (cutOff)
        artEdit.Add(*clicked->parent, cutOff.release());
    if (const int failure = artEdit.Apply())
        return failure;
    if (isPenDrawing)
        tracker->SetCurrentPath(*edited);
    return 0;
}

int AddAnchorPointCommand::Undo()
{
    const bool isPenDrawing = IsPenDrawing();
    const int failure = artEdit.Revert();
    if (!failure && isPenDrawing)
        tracker->SetCurrentPath(*clicked);
    return failure;
}

int AddAnchorPointCommand::Redo()
{
    const bool isPenDrawing = IsPenDrawing();
    const int failure = artEdit.Apply();
    if (!failure && isPenDrawing)
        tracker->SetCurrentPath(*edited);
    return failure;
}

// --- Adding

static bool IsApart(const Point2D& a, const Point2D& b)
{
    // One axis is enough: points 0.01 apart in x count as apart, points 0.003 apart in both do
    // not. It keeps a split from making a piece of almost no length.
    constexpr float kShortestPiece = 1.0f / 256;
    return std::fabs(a.x - b.x) > kShortestPiece || std::fabs(a.y - b.y) > kShortestPiece;
}

int AddAnchorPointCommand::EditPath(ArtPath& copy, const Click& click)
{
    // The start anchor is index -1, which names no segment to split.
    if (click.isOnAnchor || click.index == kStartAnchor)
        return kCommandRefused;
    Path2D& contour = copy.path;
    const Segment2D& segment = *contour.segments[click.index];
    const Point2D start = contour.GetAnchor(click.index);
    float parameter = 0;
    const bool isHit = segment.flags & kSegStraight
                           ? mapping.HitSegmentParam(point, start, segment.GetEndPoint(), parameter)
                           : mapping.HitBezier(point, segment.Curve(start), parameter);
    if (!isHit || !IsApart(point, start) || !IsApart(point, segment.GetEndPoint()))
        return kCommandRefused;

    Segment2D* first = nullptr;
    Segment2D* second = nullptr;
    // The two insertions below go unchecked and rely on the room reserved here.
    if (contour.segments.Reserve(2) || segment.SplitAt(start, parameter, first, second))
        return 1;
    // For index 2 the pieces go in at 3 and 4. Deleting the old segment moves them to 2 and 3, so
    // the new anchor, the end of the first piece, has the index that was clicked. `segment` must
    // not be used after that.
    contour.segments.SetCursor(click.index);
    contour.InsertAfterCursor(first);
    contour.InsertAfterCursor(second);
    DeleteSegment(contour, click.index);
    SelectOnlyAnchor(copy, click.index);
    return 0;
}

// --- Deleting. Each of these answers the anchor that is to be selected.

static int32_t DeleteStart(Path2D& contour)
{
    // The end of the first segment becomes the start of the path, with its handle and its corner.
    // All of this is read before the segment is deleted.
    const Segment2D& first = *contour.segments[0];
    contour.startHandle = ArrivingHandle(contour, 0);
    contour.start = first.GetEndPoint();
    contour.flags &= ~kPathClosed; // it was a loop of one segment, if anything
    SetCorner(contour, kStartAnchor, first.flags & kSegCorner);
    DeleteSegment(contour, 0);
    return kStartAnchor;
}

static int32_t DeleteEnd(Path2D& contour)
{
    // The handle with which the last segment left its anchor becomes the handle of the new end.
    // When the only segment goes, LastAnchor is -1, which is kStartAnchor.
    contour.endHandle = LeavingHandle(contour, LastAnchor(contour));
    DeleteSegment(contour, LastAnchor(contour));
    return LastAnchor(contour);
}

// A curve stays rather than a line, and keeps the handles at the outer anchors.
static int32_t DeleteInner(Path2D& contour, int32_t anchor)
{
    Segment2D& before = *contour.segments[anchor];
    Segment2D& after = *contour.segments[anchor + 1];
    // A curve before a line: the curve is stretched to the end of the line. Its second control
    // point lies on that end, so no handle arrives there, and the corner flag comes from the line.
    if (before.IsCurve() && !after.IsCurve()) {
        before.GetPoint(1) = before.GetEndPoint() = after.GetEndPoint();
        SetCorner(contour, anchor, after.flags & kSegCorner);
        DeleteSegment(contour, anchor + 1);
        return anchor;
    }
    // Otherwise the segment behind the anchor stays. If it is a curve, it takes over the first
    // control point of the one before, or has it on that one's starting anchor if that was a line.
    if (after.IsCurve())
        after.GetPoint(0) = before.IsCurve() ? before.GetPoint(0) : contour.GetAnchor(anchor);
    // The segment that stays moves down to this index, so the same number now names its end.
    DeleteSegment(contour, anchor);
    return anchor;
}

// The one anchor left keeps both handles: that of the last segment arriving at it and that of the
// first one leaving it. They are read before the segments go.
static int32_t ShrinkToStart(Path2D& contour)
{
    contour.startHandle = ArrivingHandle(contour, LastAnchor(contour));
    contour.endHandle = LeavingHandle(contour, 0);
    while (!contour.segments.IsEmpty())
        DeleteSegment(contour, 0);
    contour.flags &= ~kPathClosed;
    return kStartAnchor;
}

static int32_t DeleteAnchor(ArtPath& path, int32_t anchor)
{
    Path2D& contour = path.path;
    // The joint of a closed path is turned away from the anchor, to make it an inner one. With
    // four segments, anchor 3 is also the start; after the turn it is anchor 2. With a single
    // segment the result is -1, which goes to DeleteStart.
    if (contour.IsClosed() && (anchor == kStartAnchor || anchor == LastAnchor(contour))) {
        path.RotateStartAfter(0);
        anchor = LastAnchor(contour) - 1;
    }
    if (anchor == kStartAnchor)
        return DeleteStart(contour);
    // Two segments would leave a loop of one, so the other anchor stays alone instead.
    if (contour.IsClosed() && contour.segments.Count() <= 2)
        return ShrinkToStart(contour);
    return anchor == LastAnchor(contour) ? DeleteEnd(contour) : DeleteInner(contour, anchor);
}

int DeleteAnchorPointCommand::EditPath(ArtPath& copy, const Click& click)
{
    if (copy.path.segments.IsEmpty())
        return kCommandRefused;
    if (click.isOnAnchor) {
        SelectOnlyAnchor(copy, DeleteAnchor(copy, click.index));
    } else if (click.index != kStartAnchor) {
        // A click beside the anchors deletes nothing, but selects the segment in the copy.
        Segment2D& segment = *copy.path.segments[click.index];
        segment.Select(kSelectSegment, 0);
        segment.ChildSelectionChanged(0, nullptr);
    }
    return 0;
}

// --- Cutting

static void Open(ArtPath& path, int32_t anchor)
{
    // The turn puts the joint at the anchor to be cut, so that dropping kPathClosed opens the path
    // there. Start and end then lie on the same point.
    Path2D& contour = path.path;
    path.RotateStartAfter(anchor);
    contour.flags &= ~(kPathClosed | kPathStartCorner);
    contour.UpdateCornerFlags(0);
    SelectOnlyAnchor(path, LastAnchor(contour));
    path.Select(kSelectEndAnchor, 0); // the start too
    contour.SelectPoints(0, nullptr);
}

int SplitPathCommand3::EditPath(ArtPath& copy, const Click& click)
{
    const Path2D& contour = copy.path;
    // The end of an open path has nothing beyond it to cut off.
    const bool isAtAnEnd = click.isOnAnchor && (click.index == kStartAnchor || click.index == LastAnchor(contour));
    if (contour.segments.IsEmpty() || (isAtAnEnd && !contour.IsClosed()))
        return kCommandRefused;
    // A click within a segment first puts an anchor there. It gets the index of the segment, so
    // both cases go on with an anchor at click.index.
    if (const int failure = click.isOnAnchor ? 0 : AddAnchorPointCommand::EditPath(copy, click))
        return failure;
    if (!contour.IsClosed())
        return CutInTwo(copy, click.index);
    Open(copy, click.index);
    return 0;
}

int SplitPathCommand3::CutInTwo(ArtPath& path, int32_t anchor)
{
    Path2D& head = path.path;
    // GetAnchor counts the start as 0, hence the 1 added. Cutting four segments at anchor 1 leaves
    // 0 and 1 in the head, while 2 and 3 are cloned into the tail.
    cutOff.reset(new ArtPath(head.GetAnchor(anchor + 1)));
    if (!cutOff || GiveFreeName(*cutOff, artwork, kNameOfPath))
        return 1;
    cutOff->attrIndex = path.attrIndex;
    cutOff->flags = path.flags;

    Path2D& tail = cutOff->path;
    tail.flags = head.flags & ~kPathStartCorner;
    for (int32_t i = anchor + 1; i < head.segments.Count(); i++)
        if (tail.AppendNew(head.segments[i]->Clone()))
            return 1;
    // The order matters: the tail takes the head's end handle before that is overwritten, and both
    // handles at the cut are read while the head still has its segments on either side.
    tail.startHandle = ArrivingHandle(head, anchor);
    tail.endHandle = head.endHandle;
    head.endHandle = LeavingHandle(head, anchor + 1);
    while (LastAnchor(head) > anchor)
        DeleteSegment(head, LastAnchor(head));

    head.UpdateCornerFlags(0);
    tail.UpdateCornerFlags(0);
    Reshaped(tail);
    SelectOnlyAnchor(path, anchor);
    SelectOnlyAnchor(*cutOff, kStartAnchor);
    return 0;
}
