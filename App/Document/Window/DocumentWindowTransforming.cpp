/*
 * Carries out dragging with the scale and rotate tools. BeginTransformDrag comes first: it checks
 * that something can be moved, fills selectionBox and transformOrigin, and tells a click from a
 * drag. A tracker then follows the mouse with these two, and its matrix goes into the command.
 * Nothing movable, a mere click or a tracker that reports failure gives null.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Tools.h"
#include "App/Geometry/StretchAndTurn.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Objects/MovableSelection.h"
#include "App/Views/Editor/Clicks.h"
#include "App/Views/Feedback/AxisRotateTracker.h"
#include "App/Views/Feedback/ScaleFeedback.h"
#include "App/Views/Feedback/TrackballRotateTracker.h"

namespace {

// The two forms of a tool differ in the origin: the plain one takes the centre of the selection,
// the other the point that was clicked. Without an axis the tool scales or turns freely.
struct TransformTool {
    int32_t plain, withOrigin;
    std::optional<RotationAxis> axis = std::nullopt;
};

constexpr TransformTool kTransformTools[] = {
    {kScaleTool, kScaleDragTool},
    {kTrackballTool, kTrackballDragTool},
    {kRotateXTool, kRotateXDragTool, kRotateAboutX},
    {kRotateYTool, kRotateYDragTool, kRotateAboutY},
    {kRotateZTool, kRotateZDragTool, kRotateAboutZ},
};

TransformTool CurrentTransformTool()
{
    for (const TransformTool& tool : kTransformTools)
        if (CurrentTool == tool.plain || CurrentTool == tool.withOrigin)
            return tool;
    // A tool that isn't in the table counts as plain, so its origin is the centre.
    return {CurrentTool, CurrentTool};
}

} // namespace

// A click places the origin, and the tool keeps it. Without one, the selection is dragged about its centre.
bool DocumentWindow::BeginTransformDrag(const IntPoint& point)
{
    const MovableSelection selection(*scene);
    if (selection.objects.IsEmpty())
        return false;
    // The box is stored before the click is looked at, because both a click and the tracker after
    // a drag need it.
    selectionBox = selection.bounds;
    const TransformTool tool = CurrentTransformTool();
    CountClicks(*this, point);
    if (!BecomesDrag(*this)) {
        // The origin gets the depth of the selection's centre. Changing the tool is what keeps it:
        // after a click kRotateXTool becomes kRotateXDragTool, which no longer equals plain at the
        // next drag.
        transformOrigin = DeviceToSceneAtDepth(point, selectionBox);
        CurrentTool = tool.withOrigin;
        return false;
    }
    if (CurrentTool == tool.plain)
        transformOrigin = selectionBox.GetCenter();
    return true;
}

// The originals are back in their places, which a view type that has shown the drag must be told.
Command* DocumentWindow::NewCopyingCommand(const TrackFeedback& drag)
{
    if (drag.liveCommand)
        viewHandlers->Notify(*drag.liveCommand);
    return NewTransformCommand(drag.matrix, true, true);
}

Command* DocumentWindow::ScaleDrag(const IntPoint& point)
{
    if (!BeginTransformDrag(point))
        return nullptr;
    ScaleFeedback drag(selectionBox);
    if (!drag.Track(*this, point, transformOrigin))
        return nullptr;
    // A drag that copies leaves the originals alone and goes through the general transform
    // command.
    return drag.copies ? NewCopyingCommand(drag) : NewCommand<ScaleCommand>(*scene, drag.matrix);
}

Command* DocumentWindow::RotateDrag(const IntPoint& point)
{
    if (!BeginTransformDrag(point))
        return nullptr;
    // Both kinds of tracker end here; they differ just in how the way of the turn is found.
    const auto commandOf = [this](const TrackFeedback& drag, const Vector3& way) {
        return drag.copies ? NewCopyingCommand(drag)
                           : NewCommand<RotateCommand>(*scene, drag.matrix, UserTurn{way, transformOrigin});
    };
    if (const std::optional<RotationAxis> axis = CurrentTransformTool().axis) {
        AxisRotateTracker drag(selectionBox);
        return drag.Run(*this, point, transformOrigin, *axis) ? commandOf(drag, drag.Way()) : nullptr;
    }
    // A free turn has no axis chosen beforehand, so its way is taken from the finished matrix.
    TrackballRotateTracker drag(selectionBox);
    return drag.Run(*this, point, transformOrigin) ? commandOf(drag, StretchAndTurn(drag.matrix).turn) : nullptr;
}
