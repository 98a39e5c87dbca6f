/*
 * Draws a window by way of two kept worlds. CommandDone works out which area a command damages,
 * adds it to the stale contents or the stale marks and invalidates the window there; Draw later
 * updates the contents, then the marks layer, and copies the result to the screen. In a drag
 * TrackCommand doesn't wait for Draw, but composes and shows each step at once. Calls come as
 * BeginTracking, TrackCommand for each step, EndTracking, and it is the first step that sets
 * trackingStarted.
 */
#include "App/PlugIn/Views/ViewHandler.h"

#include "App/Art/Artwork.h"
#include "App/Art/Command.h"
#include "App/Geometry/CountedSelection.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "Platform/User/User.h"

#include <utility>

// These masks sort commands by their damage. A flag of kChangesView damages the whole port, one of
// kMovesOutlines the places of the selection before and after, and kCmdMappingChanged alone just
// the place after.
constexpr uint32_t kMovesOutlines = kCmdObjectsChanged | kCmdTransformed;
constexpr uint32_t kChangesContents = kMovesOutlines | kCmdMappingChanged;
constexpr uint32_t kChangesView = kCmdRedrawView | kCmdDocumentChanged | kCmdViewChanged;

// Asked for every path. To look takes longer than to draw one.
static bool IsEscPressed()
{
    constexpr uint32_t kPathsBetweenLooks = 256;
    static uint32_t paths = 0;
    // The count goes on from one drawing to the next. Paths 256, 512 and so on look at the
    // keyboard; for the others the && stops before TakeKeyPresses.
    return ++paths % kPathsBetweenLooks == 0 && TakeKeyPresses(VK_ESCAPE);
}

// --- Painting

bool ViewHandler::Draw(const IntRect& rect)
{
    if (!FollowPort())
        return true;
    UpdateContents();
    // While text is edited the contents are shown without the marks layer. staleMarks isn't
    // emptied here, so the layer catches up in a later Draw.
    if (window.IsEditingText()) {
        Show(Contents(), kBlitCopy, rect);
    } else {
        RedrawMarksLayer(std::exchange(staleMarks, {}));
        Show(Composite(), kBlitCopy, rect);
    }
    return true;
}

// All that is stale, painted now or not: what other windows cover is shown later without being drawn.
void ViewHandler::UpdateContents()
{
    IntRect stale = std::exchange(staleContents, {});
    if (IntRect invalid; port.TakeInvalidRect(invalid))
        stale = IntRectCover(stale, invalid);
    if (std::exchange(sceneDirty, false))
        stale = port.PortRect();

    // In a drag the selected objects are left out of the contents, because ComposeStep draws them
    // on top, unless they are also to stay in place. Outside a drag the window's flag decides.
    const bool showsSelection = trackingStarted ? TrackInPlace() : window.drawFlagB;
    const WatchedDrawing untilEsc(IsEscPressed);
    const int answer = DrawContents(stale, showsSelection ? kDrawAll : kDrawNotSelected);
    // An interrupted drawing may have gaps anywhere, so more than `stale` has to be drawn again.
    if (answer == kDrawingInterrupted)
        port.InvalidateAll();
    sceneDirty = answer == kTimeIsUp; // what is missing comes with the next change
    // The marks layer begins as a copy of the contents, so it is out of date wherever they were
    // redrawn.
    staleMarks = IntRectCover(staleMarks, stale);
}

int ViewHandler::DrawContents(const IntRect& rect, uint32_t drawFlags)
{
    const IntRect area = VisiblePart(rect);
    if (area.IsEmpty())
        return 0;
    const WorldDrawing into(port, Contents(), area);
    int answer = 0;
    // This feedback lies under the artwork, which fixes the order: erase, feedback, artwork.
    if (preDrawFeedback && !document) {
        port.EraseRect(area);
        preDrawFeedback();
        answer = window.GetArtwork()->Draw(*window.viewMapping, drawFlags);
    } else {
        answer = window.DrawObjectsInRect(area, drawFlags);
    }
    // In a drag this feedback belongs to the step and is drawn by ComposeStep. Drawn here, it
    // would stay in the contents after the step has moved on.
    if (postDrawFeedback && drawFlags != kDrawNotSelected && !trackingStarted)
        postDrawFeedback();
    DrawFrame(area);
    return answer;
}

void ViewHandler::RedrawMarksLayer(const IntRect& rect)
{
    const IntRect area = VisiblePart(rect);
    if (area.IsEmpty())
        return;
    const WorldDrawing into(port, Composite(), area);
    // The copy also wipes out the old marks, so it must come before the new ones are drawn.
    Show(Contents(), kBlitCopy, area);
    if (window.drawFlagA && window.drawFlagB)
        window.DrawSelectionMarks(false);
}

void ViewHandler::RefreshMarksIn(const IntRect& changed)
{
    staleMarks = IntRectCover(staleMarks, changed);
    Draw(changed);
}

// --- Commands

IntRect ViewHandler::ComputeDamage(const Command& command) const
{
    if (command.TestFlags(kChangesView))
        return port.PortRect();
    if (command.TestFlags(kMovesOutlines) || command.SelectionChanged())
        return IntRectCover(view.GetSelectionRect(command.GetBefore()), view.GetSelectionRect(command.GetAfter()));
    return command.TestFlags(kCmdMappingChanged) ? view.GetSelectionRect(command.GetAfter()) : IntRect();
}

void ViewHandler::CommandDone(const Command& command)
{
    const IntRect damage = ComputeDamage(command);
    if (damage.IsEmpty())
        return;
    // A change of the selection alone leaves the contents valid, and only the marks are drawn
    // again.
    IntRect& stale = command.TestFlags(kChangesContents | kChangesView) ? staleContents : staleMarks;
    stale = IntRectCover(stale, damage);
    // With a dirty scene the next update redraws the whole port, so all of it has to reach the
    // screen.
    port.InvalidateWindowRect(sceneDirty ? port.PortRect() : damage);
}

int ViewHandler::HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint)
{
    return HitOutlines(point, hit, hitPoint);
}

// --- Drags

void ViewHandler::BeginTracking()
{
    trackingStarted = false;
}

// The first step takes the dragged objects out of the contents. From then on only they are drawn.
void ViewHandler::TrackCommand(const Command& command)
{
    if (!FollowPort())
        return;
    const IntRect step = IntRectCover(ComputeDamage(command), feedbackRect);
    // The flag has to be set before UpdateContents runs, which then redraws this stale area
    // without the dragged objects.
    if (!std::exchange(trackingStarted, true)) {
        firstStep = step;
        staleContents = IntRectCover(staleContents, step);
    }
    UpdateContents();

    // Besides the step itself this covers the feedback that the previous step left on the screen,
    // and whatever UpdateContents has just made stale. ComposeStep rebuilds all of that, so
    // staleMarks can be emptied.
    const IntRect damage = VisiblePart(IntRectCover(IntRectCover(step, shownFeedback), std::exchange(staleMarks, {})));
    lastStep = step;
    shownFeedback = feedbackRect;
    if (damage.IsEmpty())
        return;
    ComposeStep(command, damage);
    Show(Composite(), kBlitCopy, damage);
}

void ViewHandler::ComposeStep(const Command& command, const IntRect& damage)
{
    const WorldDrawing into(port, Composite(), damage);
    // When the whole view changes the kept contents are of no use for this step, so everything is
    // drawn straight into the composite world.
    if (ChangesWholeView(command)) {
        window.DrawObjectsInRect(damage, kDrawAll);
        DrawFrame(damage);
        return;
    }
    Show(Contents(), kBlitCopy, damage);
    DrawDraggedObjects(command);
    if (postDrawFeedback)
        postDrawFeedback();
}

// The objects come back into the contents, and the last step leaves the screen, even if no command follows.
void ViewHandler::EndTracking()
{
    shownFeedback = {};
    // The first step's area is where the contents lack the objects, the last one's is where they
    // are shown now. A drag without a step has changed neither.
    if (std::exchange(trackingStarted, false))
        port.InvalidateContent(IntRectCover(firstStep, lastStep));
}
