/*
 * Draws paths with the pen and takes up, closes or joins existing ones. CursorAt decides what a
 * press would do, and MouseDown acts on that same answer, so the cursor and the action agree. Each
 * action sets up a HandleDrag, lets it track the mouse and returns a command built from the
 * points. currentPath counts only while HasCurrentPath confirms it, and the actions that use it
 * rely on that having been asked.
 */
#include "App/Views/Drawing/PenTool.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Paths/EditPathCommands.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Framework/Application/Tools.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Drawing/HandleDrag.h"

// --- The path that is being drawn

// The one leaf that is selected; null when there are several.
static const Art* SoleSelectedIn(const ArtComplex& container)
{
    if (container.children.SelectedCount() != 1)
        return nullptr;
    // The count of one ensures that a child is found; the search then goes on inside it if it is a
    // container.
    const Art* const child = container.children.FirstAnswer([](Art& art) { return art.IsSelected() ? &art : nullptr; });
    const ArtComplex* const inner = AsInnerContainer(child);
    return inner ? SoleSelectedIn(*inner) : child;
}

bool PenTool::IsSoleSelectedPath(const Art& art)
{
    // Walks up from the art, so that a second selected child at any level rules it out.
    for (const ArtComplex* container = art.parent; container; container = container->parent)
        if (container->children.SelectedCount() != 1)
            return false;
    return art.GetType() == kTypeArtPath && (static_cast<const ArtPath&>(art).path.flags & kPathOneSelected);
}

void PenTool::SetCurrentPath(ArtPath& path)
{
    currentPath = &path;
    // HasCurrentPath asks for just this selection: selecting something else ends the drawing
    // without clearing the pointer.
    SelectOnlyAnchor(path, LastAnchor(path.path));
}

bool PenTool::HasCurrentPath()
{
    // The pointer is only compared until it has been found in the artwork; following it earlier
    // could reach a path that is gone.
    if (!currentPath || ChosenTool() != kPenTool || SoleSelectedIn(*window.artwork) != currentPath) // so it exists
        return false;
    const Path2D& contour = currentPath->path;
    // Counted from the start point here, so the index of the end equals the number of segments: 3
    // segments have anchors 0 to 3.
    return !currentPath->IsLocked() && !(currentPath->flags & kArtGuide) && !contour.IsClosed() &&
           (contour.flags & kPathOneSelected) && contour.IsAnchorSelected(contour.segments.Count());
}

// --- What a press would do

PenTool::Hit PenTool::HitAt(const IntPoint& point) const
{
    BaseObject* object = nullptr;
    Hit hit;
    hit.kind = window.HitArt(window.DeviceToPage(point), object);
    hit.path = ArtSelection::FindEntry(object, hit.kind, hit.anchor);
    // Locked art counts as no hit, so over it the pen starts a path or adds a point as on empty
    // ground.
    return hit.path && !hit.path->IsLocked() ? hit : Hit();
}

bool PenTool::Hit::IsAtOpenEnd() const
{
    return kind == kHitAnchor && !path->path.IsClosed() && (anchor == kStartAnchor || anchor == LastAnchor(path->path));
}

PenCursorId PenTool::CursorAt(const IntPoint& point)
{
    const Hit hit = HitAt(point);
    // Guides and lone points without a segment are not continued, joined or closed.
    const bool isAtEnd = hit.IsAtOpenEnd() && !(hit.path->flags & kArtGuide) && !hit.path->path.segments.IsEmpty();
    if (!HasCurrentPath())
        return isAtEnd ? kPenContinuesPath : kPenStartsPath;
    if (!isAtEnd)
        return kPenAddsPoint;
    if (hit.path != currentPath)
        return kPenJoinsPaths;
    return hit.anchor == kStartAnchor ? kPenClosesPath : kPenAdjustsLastPoint;
}

// --- Presses

Command* PenTool::MouseDown(const IntPoint& point, uint16_t modifiers)
{
    const bool breaksHandles = modifiers & kAltKey;
    switch (CursorAt(point)) {
    case kPenStartsPath:
        return StartPath(point);
    case kPenAddsPoint:
        return AddPoint(point, modifiers & kShiftKey);
    case kPenClosesPath:
        return ClosePath(point, breaksHandles);
    case kPenJoinsPaths:
        return JoinPaths(point, breaksHandles);
    case kPenContinuesPath:
    case kPenAdjustsLastPoint:
        return TakeUpEnd(point, breaksHandles);
    }
    return nullptr;
}

// The other handle turns with the dragged one, unless the anchor is a corner or becomes one.
static void TieHandles(HandleDrag& drag, bool isCorner)
{
    // Must come after the drag is constructed, which sets isCorner from the path.
    drag.isCorner = isCorner;
    drag.otherHandle = isCorner ? HandleDrag::kStays : HandleDrag::kOpposite;
}

Command* PenTool::StartPath(const IntPoint& point)
{
    window.DoCommand(window.NewDeselectCommand());
    // With the default options both handles mirror each other, and a press released before the
    // mouse leaves it keeps them at the anchor.
    HandleDrag drag(window.DeviceToPage(point));
    drag.Track(window, point);
    return window.NewCommand<NewPathCommand>(*this, *window.GetArtworkAttributes(), *window.artwork, drag.Points());
}

Command* PenTool::AddPoint(const IntPoint& point, bool isConstrained)
{
    ArtPath& path = *currentPath;
    const Point2D click = window.DeviceToPage(point);
    // Shift constrains the new anchor to the end of the path, while snapping still goes by the
    // real click.
    HandleDrag drag(isConstrained ? ConstrainedAbout(path.path.GetEndPoint(), click) : click);
    drag.ComeFromEndOf(path.path);
    drag.Track(window, point);
    return window.NewCommand<DrawPathPointsCommand>(*this, *window.artwork, path, drag.Points());
}

bool PenTool::CanTakeBackPoint()
{
    return HasCurrentPath() && !currentPath->path.segments.IsEmpty();
}

Command* PenTool::TakeBackPoint()
{
    // Needs CanTakeBackPoint to have answered true: the path is used unchecked here.
    return window.NewCommand<TakeBackPointCommand>(*this, *window.artwork, *currentPath);
}

Command* PenTool::ClosePath(const IntPoint& point, bool breaksHandles)
{
    ArtPath& path = *currentPath;
    HandleDrag drag(path.path, kStartAnchor);
    // The path is still open, so its own end is put in as the neighbour before the start, and the
    // drag shows the closing segment.
    drag.ComeFromEndOf(path.path);
    TieHandles(drag, breaksHandles);
    drag.pullsBackwards = true;
    drag.Track(window, point);
    return window.NewCommand<ClosePathCommand>(*this, *window.artwork, path, drag.Points(), drag.isCorner);
}

// Of the path that is being drawn, or of one that is from now on. The handle that leads on is pulled out anew.
Command* PenTool::TakeUpEnd(const IntPoint& point, bool breaksHandles)
{
    const Hit hit = HitAt(point);
    // Has to be asked before the deselection below, after which no path would be current.
    const bool isCurrent = HasCurrentPath(), isAtStart = hit.anchor == kStartAnchor;
    if (!isCurrent)
        window.DoCommand(window.NewDeselectCommand());
    HandleDrag drag(hit.path->path, hit.anchor);
    // Drawing goes on from the start, so the first segment has to become the one that leads in.
    if (isAtStart)
        drag.TurnRound();
    // A mere click thus leaves the end without a handle that leads on, and the other handle stays
    // as it was.
    drag.outgoing.p1 = drag.outgoing.p0;
    TieHandles(drag, drag.isCorner || breaksHandles);
    drag.snap = HandleDrag::kNearAnchor;
    drag.Track(window, point);

    Artwork& artwork = *window.artwork;
    if (isCurrent)
        return window.NewCommand<LastHandlesCommand>(*this, artwork, *hit.path, drag.Points(), drag.isCorner);
    return window.NewCommand<TakeUpPathCommand>(*this, artwork, *hit.path, drag.Points(), isAtStart, drag.isCorner);
}

Command* PenTool::JoinPaths(const IntPoint& point, bool breaksHandles)
{
    ArtPath* const path = currentPath;
    const Hit hit = HitAt(point);
    const bool isAtStart = hit.anchor == kStartAnchor;
    HandleDrag drag(hit.path->path, hit.anchor);
    // A path joined at its start already leads away from the joint; joined at its end it has to be
    // turned.
    if (!isAtStart)
        drag.TurnRound();
    // Only after the turning, which would otherwise carry this neighbour over to the outgoing
    // side.
    drag.ComeFromEndOf(path->path);
    TieHandles(drag, drag.isCorner || breaksHandles);
    drag.pullsBackwards = true;
    drag.Track(window, point);

    // The anchor itself is left out, as the joined path already has it.
    const DragJoinPathsCommand::Joint joint = {drag.incoming.p2, drag.outgoing.p1, isAtStart, drag.isCorner};
    return window.NewCommand<DragJoinPathsCommand>(*window.artwork, *this, path, hit.path, joint);
}
