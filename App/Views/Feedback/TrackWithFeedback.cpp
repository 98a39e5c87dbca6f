/*
 * Runs a drag from the click to the release in one of two ways. With a view type's handlers in
 * normal draw mode, the objects really move and the handlers draw them; otherwise the feedback is
 * drawn in the window's port over a picture that stays. Both loops poll the tracker, let the
 * feedback's Step set its matrix, and apply GetMatrix before it. Pauses of the mouse are used for
 * the slower readouts. The entry function fills in the window, mapping and click that the steps
 * depend on.
 */
#include "App/Views/Feedback/TrackFeedback.h"

#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Views/Feedback/MovedSelection.h"

namespace {

constexpr uint32_t kRestTicks = 15; // after which the readouts catch up, and the box gives way to the objects
constexpr uint32_t kNoTimeLimit = 0;

// The objects themselves move, and the window's view type draws them.
bool TrackWithFeedbackLive(TrackFeedback& feedback, Scene3D& scene, ViewHandlerAdapter& handlers)
{
    ViewWindow& window = *feedback.window;
    CommandProcessor& processor = *window.commandProcessor;
    // Wraps each change of the scene in two state calls, one before and one after, so that the
    // objects never move outside a command's stamps.
    const auto stampAround = [&](Command& command, auto change) {
        processor.SetCommandState(command, CommandProcessor::kStampCurrent, CommandProcessor::kLeaveStamp);
        change();
        processor.SetCommandState(command, CommandProcessor::kLeaveStamp, CommandProcessor::kStampCurrent);
    };

    MouseTracker tracker(*window.viewPort, feedback.start.x, feedback.start.y);
    const Matrix4 first = feedback.GetMatrix();
    TransformCommand carrier(scene, feedback.matrix, false, false);
    feedback.liveCommand.reset(new TransformCommand(scene, first, false, false));
    MovedSelection selection(scene);
    // Kept so that the processor returns to it after the objects are put back, and the drag leaves
    // no state of its own.
    CountedSelection* const stateBefore = processor.GetState();

    bool hasMoved = false;
    handlers.BeginTracking();
    tracker.SetDelay(kRestTicks);
    while (tracker.Poll()) {
        if (tracker.LastEvent() == kTrackTimeout) {
            feedback.ShowSlowReadouts();
            continue;
        }
        stampAround(carrier, [&] {
            // `|=` still calls Step once `hasMoved` is true; a short-circuiting `||` would stop
            // the drag at the first movement.
            hasMoved |= feedback.Step(tracker);
            selection.MoveBy(first * feedback.matrix);
        });
        handlers.Track(carrier);
    }
    handlers.EndTracking();

    // `liveCommand` can be null by now, as it is open to others during the drag; `carrier` then
    // takes its place.
    stampAround(feedback.liveCommand ? *feedback.liveCommand : carrier, [&] { selection.PutBack(); });
    processor.ApplyState(stateBefore);
    return hasMoved;
}

// The objects stay. The feedback is drawn over their outlines, which stand in for the view type's picture meanwhile.
bool TrackWithFeedbackInPort(TrackFeedback& feedback, Scene3D& scene)
{
    CameraMapping& mapping = *feedback.mapping;
    ViewWindow& window = *feedback.window;
    DrawingPort& port = *window.viewPort;
    const Matrix4 first = feedback.GetMatrix();
    Matrix4 current = feedback.matrix;
    const auto showFrame = [&](const IntRect& alsoThere) {
        // Covers the old place as well as the new one, so that the last frame's drawing is erased.
        const IntRect frame = IntRectCover(feedback.area, alsoThere);
        port.CopyAlphaToBeta(frame);
        feedback.DrawFeedback(mapping, &scene, current);
        port.CopyBetaToScreen(frame);
    };

    MouseTracker tracker(port, feedback.start.x, feedback.start.y);
    feedback.ProjectBox(mapping, current);
    IntRect pasteboard;
    IntRectIntersect(window.GetContentRect(), window.GetClientRect(), pasteboard);
    window.DrawHighlight(pasteboard);
    showFrame(pasteboard);

    // `hasRested` starts as true, so a pause before the first step does nothing.
    bool hasMoved = false, hasRested = true;
    tracker.SetDelay(kRestTicks);
    while (tracker.Poll()) {
        // While the box is clipped, a timeout counts as an ordinary step and not as a rest.
        const bool rests = tracker.LastEvent() == kTrackTimeout && !feedback.boxClipped;
        if (!rests) {
            hasMoved |= feedback.Step(tracker);
            current = first * feedback.matrix;
            const IntRect areaBefore = feedback.area;
            feedback.ProjectBox(mapping, current);
            showFrame(areaBefore);
        } else if (!hasRested) {
            // Done once for each rest, since `hasRested` holds off the timeouts that follow.
            feedback.ShowSlowReadouts();
            if (feedback.boxOnly)
                feedback.DrawObjects(mapping, scene, current, kNoTimeLimit);
            port.CopyBetaToScreen(feedback.area);
        }
        hasRested = rests;
    }

    port.InvalidateWindow();
    return hasMoved;
}

} // namespace

bool TrackWithFeedback(TrackFeedback& feedback, ViewWindow& window, const IntPoint& click)
{
    feedback.window = &window;
    feedback.mapping = static_cast<CameraMapping*>(window.viewMapping);
    feedback.start = click;
    feedback.copies = false;

    ViewHandlerAdapter* const handlers = window.GetViewHandlers();
    const bool hasMoved = handlers && window.drawMode == kNormalDrawMode
                              ? TrackWithFeedbackLive(feedback, *window.GetScene(), *handlers)
                              : TrackWithFeedbackInPort(feedback, *window.GetScene());
    if (hasMoved)
        feedback.ShowSlowReadouts(); // of the last step, which may have come too soon after another
    // A mouse that moved and came back to where it changes nothing leaves the identity, and the
    // caller has no command to make.
    return hasMoved && feedback.matrix != Matrix4();
}
