/*
 * Moves the real selection on screen during a drag and puts it back when the drag object goes.
 * PrepareDrag saves the geometry and then calls Begin, which starts the feedback and the tracking
 * by the view type. Each step restores the saved geometry and applies the whole offset anew.
 * Commit destroys the drag before it makes the lasting command, so that the command starts from
 * the original positions.
 */
#include "App/Document/Dragging/InWindowDrag.h"

#include "App/Art/Groups/ShownBounds.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Views/Feedback/DragReadout.h"

InWindowDrag::InWindowDrag(ViewWindow& window, CommandTarget target, bool depthOnly)
    : window(window),
      target(target),
      feedback(depthOnly),
      carrier(target, Matrix4(), false, false)
{
}

std::unique_ptr<InWindowDrag> InWindowDrag::PrepareDrag(ViewWindow& window, const IntPoint& press, float pressDepth,
                                                        bool depthOnly)
{
    std::unique_ptr<InWindowDrag> drag(new InWindowDrag(window, window.GetCommandTarget(), depthOnly));
    // A scene and artwork are saved in different members, and `objects` later tells which of them
    // to restore. If saving the art fails, the return comes before Begin, `selection` is still
    // null and the destructor has nothing to undo.
    if (drag->target.scene) {
        drag->objects.emplace(*drag->target.scene);
    } else if (drag->art.Save(*drag->target.artwork)) {
        userInterface->NoMemoryAlert();
        return nullptr;
    }
    drag->Begin(press, pressDepth);
    return drag;
}

void InWindowDrag::Begin(const IntPoint& press, float pressDepth)
{
    feedback.window = &window;
    if (target.scene) {
        target.scene->GetBounds(feedback.box, true);
        feedback.StartInScene(*window.GetDocument()->cameraMapping, press, pressDepth, feedback.box.GetCenter());
    } else {
        feedback.StartOnPage(*window.viewMapping, press, CentreOfMovable(*target.artwork));
    }
    window.commandProcessor->SetCommandState(carrier, CommandProcessor::kStampCurrent, CommandProcessor::kStampCurrent);
    // From here on the destructor has work to do: a selection that isn't null marks a drag that
    // has begun.
    selection = window.commandProcessor->GetState();
    dragReadout->UseDropOffsets();
    window.GetViewHandlers()->BeginTracking();
    window.GetViewHandlers()->Track(carrier);
}

InWindowDrag::~InWindowDrag()
{
    if (!selection)
        return;
    ViewHandlerAdapter& handlers = *window.GetViewHandlers();
    // Going back still reports a movement through Track, so it must come before EndTracking. The
    // selection state is applied once the geometry is in its old place.
    GoBack();
    handlers.EndTracking();
    window.commandProcessor->ApplyState(selection);

    ViewChangeNotice notice;
    window.commandProcessor->SetCommandState(notice, CommandProcessor::kStampCurrent, CommandProcessor::kStampCurrent);
    handlers.Notify(notice);
    dragReadout->EndDropOffsets();
    application->ShowToolName(Application::kCurrentToolName);
}

void InWindowDrag::TrackDragStep(const IntPoint& onScreen)
{
    const IntPoint point = window.ScreenToView(onScreen);
    const IntRect pasteboard = window.GetContentRect();
    // On the edge or beyond it the step is ignored, and the selection stays where the last step
    // inside showed it.
    if (point.x <= pasteboard.left || point.x >= pasteboard.right || point.y <= pasteboard.top ||
        point.y >= pasteboard.bottom)
        return;
    feedback.TrackStep(point, window);
    ShowMovedBy(feedback.offset);
}

// The offset counts from the press, not from the last step, hence the restoring before each move.
// Offsets of 5 and then 8 leave the selection at 8, not at 13.
void InWindowDrag::ShowMovedBy(const Vector3& offset)
{
    CommandProcessor& processor = *window.commandProcessor;
    // The carrier's first stamp is taken before anything moves, and its second after the move,
    // each leaving the other alone. Track then has both the place shown last and the new one.
    processor.SetCommandState(carrier, CommandProcessor::kStampCurrent, CommandProcessor::kLeaveStamp);
    if (objects)
        objects->PutBack();
    else
        art.Restore(*target.artwork);
    if (offset != Vector3() && objects)
        target.scene->Transform(Translation(offset), true);
    else if (offset != Vector3())
        target.artwork->Translate({offset.x, offset.y}, true);
    processor.SetCommandState(carrier, CommandProcessor::kLeaveStamp, CommandProcessor::kStampCurrent);
    window.GetViewHandlers()->Track(carrier);
}

Command* InWindowDrag::Commit(std::unique_ptr<InWindowDrag> drag, bool copies)
{
    // What the command needs is copied out first, since the reset destroys the drag and its
    // destructor puts the selection back. A command made earlier would find the selection already
    // moved.
    auto& window = static_cast<EditorWindow&>(drag->window);
    const CommandTarget target = drag->target;
    const Vector3 offset = drag->feedback.offset;
    drag.reset();
    if (offset == Vector3())
        return nullptr;
    if (copies)
        return window.NewTransformCommand(Translation(offset), true, true);
    return target.scene ? window.NewCommand<MoveCommand>(*target.scene, offset)
                        : window.NewCommand<MoveCommand>(*target.artwork, Point2D(offset.x, offset.y));
}
