/*
 * Carries out what the pen does to a path: starting it, adding or taking back its last anchor,
 * changing the handles there, taking it up again and closing it. Single anchors and handles are
 * changed in the path itself, where the command keeps whatever the path has not got and swaps it
 * in. Taking up and closing work on a copy that replaces the path through artEdit. After most
 * steps GoOnDrawing selects the last anchor and tells the tracker which path to continue.
 */
#include "App/Commands/Paths/EditPathCommands.h"

#include "App/Art/Artwork.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Commands/Paths/CommandTracker.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/System/Flags.h"

#include <utility>

EditPathCommand::EditPathCommand(CommandTracker& tracker, Artwork& artwork, ArtPath* path, const AnchorPoints& points,
                                 CommandName name)
    : ArtEditCommand(name, artwork),
      tracker(tracker),
      path(path),
      points(points)
{
}

int EditPathCommand::MakeSegment(const Path2D& contour, std::unique_ptr<Segment2D>& segment) const
{
    const Point2D end = contour.GetEndPoint();
    // The end handle is an offset, while the given points lie on the page, so only the former is
    // added to the end.
    const Bezier2D shape(end, end + contour.endHandle, points.incoming, points.anchor);
    // All four points in one place would make a segment without length.
    if (shape == Bezier2D(end, end, end, end))
        return kCommandRefused;
    segment.reset(NewSegment(shape, points.incoming == points.anchor));
    return segment ? 0 : 1;
}

void EditPathCommand::GoOnDrawing(ArtPath& drawn)
{
    artwork.Select(0, 0);
    SelectOnlyAnchor(drawn, LastAnchor(drawn.path));
    tracker.SetCurrentPath(drawn);
}

// --- The first anchor

int NewPathCommand::Do()
{
    std::unique_ptr<ArtPath> made(new ArtPath(points.anchor));
    if (!made || GiveFreeName(*made, artwork, kNameOfPath))
        return 1;
    // Redo and GoOnDrawing need the path after artEdit has taken it over.
    path = made.get();
    path->SetAttrIndex(&attributes, attributes.currentIndex, false);
    path->path.startHandle = points.incoming - points.anchor;
    path->path.endHandle = points.outgoing - points.anchor;
    SetCorner(path->path, kStartAnchor, points.outgoing == points.anchor);
    artEdit.Add(artwork, made.release());
    return Redo();
}

int NewPathCommand::Undo()
{
    // The pen lets go of the path before it leaves the artwork.
    tracker.ClearCurrentPath();
    return artEdit.Revert();
}

int NewPathCommand::Redo()
{
    const int failure = artEdit.Apply();
    if (!failure)
        GoOnDrawing(*path);
    return failure;
}

// --- Further anchors

int DrawPathPointsCommand::Do()
{
    // Append swaps this handle into the path, and the member then holds the former one.
    endHandle = points.outgoing - points.anchor;
    const int failure = MakeSegment(path->path, segment);
    return failure ? failure : Append();
}

// The path goes on as it did when the last anchor was placed.
int TakeBackPointCommand::Do()
{
    // Read before TakeOff removes the segment: the handle with which it left the anchor before
    // becomes the end handle of the path.
    endHandle = LeavingHandle(path->path, LastAnchor(path->path));
    return TakeOff();
}

int LastPointCommand::TakeOff()
{
    Path2D& contour = path->path;
    contour.segments.SetCursor(LastAnchor(contour));
    // The command owns the segment while it is out of the path.
    segment.reset(contour.segments.RemoveAtCursor());
    ExchangeEnd();
    return 0;
}

int LastPointCommand::Append()
{
    Path2D& contour = path->path;
    contour.segments.SetCursor(LastAnchor(contour));
    // Ownership passes only on success, so a failed insertion leaves the segment with the command.
    if (contour.InsertAfterCursor(segment.get()))
        return 1;
    segment.release();
    ExchangeEnd();
    return 0;
}

void LastPointCommand::ExchangeEnd()
{
    Path2D& contour = path->path;
    std::swap(contour.endHandle, endHandle);
    // The contour gets the state held in isClosed, which in turn keeps the contour's. Running this
    // twice restores both.
    SetFlag(contour.flags, kPathClosed, std::exchange(isClosed, contour.IsClosed()));
    Reshaped(contour);
    GoOnDrawing(*path);
}

// --- The handles of the last anchor

LastHandlesCommand::LastHandlesCommand(CommandTracker& tracker, Artwork& artwork, ArtPath& path,
                                       const AnchorPoints& points, bool isCorner)
    : EditPathCommand(tracker, artwork, &path, points),
      incoming(points.incoming),
      endHandle(points.outgoing - points.anchor),
      isCorner(isCorner)
{
}

int LastHandlesCommand::Do()
{
    ExchangeHandles(path->path);
    return 0;
}

void LastHandlesCommand::ExchangeHandles(Path2D& contour)
{
    Segment2D* const last = contour.segments.IsEmpty() ? nullptr : contour.segments[LastAnchor(contour)];
    // Only a curve can hold the arriving handle, so for a line or a lone start just the end handle
    // is swapped. `incoming` is a point on the page, `endHandle` an offset.
    if (last && last->IsCurve()) {
        std::swap(last->GetPoint(1), incoming);
        SetFlag(last->flags, kSegCorner, std::exchange(isCorner, (last->flags & kSegCorner) != 0));
    }
    std::swap(contour.endHandle, endHandle);
    contour.SelectPoints(0, nullptr);
    Reshaped(contour);
}

// --- Taking up and closing

int TakeUpPathCommand::Do()
{
    // Only a path that has a place among its siblings can be replaced.
    if (ArtEdit::IndexOf(*path) < 0)
        return kCommandRefused;
    // The pen goes on at the end of a path, hence the other copy for one taken up at its start.
    auto copy = isAtStart ? CopyPathReversed(*path) : CopyPath(*path);
    if (const int failure = copy ? EditCopy(copy->path) : 1)
        return failure;
    edited = copy.get();
    artEdit.Replace(*path, copy.release());
    return Redo();
}

int TakeUpPathCommand::Undo()
{
    const int failure = artEdit.Revert();
    if (!failure)
        GoOnDrawing(*path);
    return failure;
}

int TakeUpPathCommand::Redo()
{
    const int failure = artEdit.Apply();
    if (!failure)
        TellTracker(*edited);
    return failure;
}

int TakeUpPathCommand::EditCopy(Path2D& contour)
{
    ExchangeHandles(contour);
    return 0;
}

int ClosePathCommand::EditCopy(Path2D& contour)
{
    std::unique_ptr<Segment2D> closing;
    if (const int failure = MakeSegment(contour, closing))
        return failure;
    // Read before the segment is handed over in the next step.
    const bool closesInCorner = isCorner || (closing->flags & kSegCorner);
    if (contour.AppendNew(closing.release()))
        return 1;

    contour.segments.SetCursor(0);
    contour.SetOutHandleAtCursor(points.outgoing);
    // A first segment that was a line must have become a curve if a handle is to leave the start.
    if (points.outgoing != contour.start && !contour.segments[0]->IsCurve()) // there was no memory for the curve
        return 1;
    // The flag comes before SetCorner, which only in a closed contour marks both the start and the
    // last segment. The loose handles are cleared, as the segments at the joint now hold them.
    contour.flags |= kPathClosed;
    contour.startHandle = contour.endHandle = Point2D();
    SetCorner(contour, kStartAnchor, closesInCorner);
    Reshaped(contour);
    return 0;
}

void ClosePathCommand::TellTracker(ArtPath& copy)
{
    // A closed path has no end to draw on from, so the pen is left without one.
    tracker.ClearCurrentPath();
    artwork.Select(0, 0);
    SelectOnlyAnchor(copy, LastAnchor(copy.path));
}
