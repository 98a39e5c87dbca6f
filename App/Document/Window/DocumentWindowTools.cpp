/*
 * Turns the current tool and the keys into commands. UseTool sorts a press by tool and returns a
 * command, or null when nothing is left for the caller to do; tools it doesn't know go to the base
 * class. Key presses hand their commands to DoCommand themselves. CanUseTool and the key handling
 * hold back some edits while a sequence is being made.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Dialog/Solids/PrimitiveTool.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Views/Feedback/TrackFeedback.h"

namespace {

constexpr bool IsPrimitiveTool(int32_t tool)
{
    // The primitive tools must keep consecutive numbers, with box first and cylinder last.
    return tool >= kBoxTool && tool <= kCylinderTool;
}

Command* CreatePrimitive(DocumentWindow& document, const EventRecord& event)
{
    // With Alt a dialog asks for the size, so there is no command to return yet.
    if (!(event.modifiers & kAltKey))
        return PrimitiveTool::Create(CurrentTool, document, {event.x, event.y});
    PrimitiveTool::AskForSize(CurrentTool, document, {event.x, event.y});
    return nullptr;
}

// To the right, up and away from the viewer.
Vector3 DirectionOfArrow(uint8_t arrow, bool inDepth)
{
    // Left and right ignore inDepth: Shift changes the meaning of up and down alone.
    if (arrow == kLeftArrowKey || arrow == kRightArrowKey)
        return {arrow == kRightArrowKey ? 1.0f : -1.0f, 0, 0};
    const float sign = arrow == kUpArrowKey ? 1 : -1;
    return inDepth ? Vector3(0, 0, sign) : Vector3(0, sign, 0);
}

Vector3 ClosestAxis(const Vector3& direction)
{
    const float x = std::abs(direction.x), y = std::abs(direction.y), z = std::abs(direction.z);
    // The largest component wins and keeps its sign: (0.5, -0.8, 0.3) gives index 1 and so a step
    // along minus y.
    const int index = x > y && x > z ? 0 : y > x && y > z ? 1 : 2;
    Vector3 axis;
    axis[index] = direction[index] < 0 ? -1 : 1;
    return axis;
}

} // namespace

// --- The mouse

Command* DocumentWindow::UseTool(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
    if (IsSelectionTool(CurrentTool))
        return SelectToolDown(event, CurrentTool);
    // CanUseTool answers with a tool, not with yes or no, so this test needs kNoTool to be zero.
    if (IsPrimitiveTool(CurrentTool))
        return CanUseTool(CurrentTool) ? CreatePrimitive(*this, event) : nullptr;

    switch (CurrentTool) {
    case kTrackballTool:
    case kRotateXTool:
    case kRotateYTool:
    case kRotateZTool:
        return RotateToolDown(point);
    case kTrackballDragTool:
    case kRotateXDragTool:
    case kRotateYDragTool:
    case kRotateZDragTool:
        return RotateDrag(point);
    case kNumericRotateTool:
        owner->ShowPalette(kRotatePalette);
        return nullptr;
    case kArtworkTool:
        // The argument is worked out first, so the user has finished dragging before the window
        // opens.
        NewArtworkObject(point, TrackArtworkSize(point));
        return nullptr;
    }
    return EditorWindow::UseTool(event);
}

int32_t DocumentWindow::CanUseTool(int32_t tool)
{
    // Primitives and the page tool are withheld during a sequence; other tools come back
    // unchanged.
    return drawMode == kSequenceDrawMode && (IsPrimitiveTool(tool) || tool == kPageTool) ? kNoTool : tool;
}

Vector3 DocumentWindow::PositionAt(const IntPoint& point) const
{
    Vector3 position = DeviceToScene(point);
    // A point on the screen tells nothing about depth, so the coordinate along the view axis
    // becomes 0: with axis 2, (3, 5, 9) turns into (3, 5, 0).
    position[ViewAxisIndex(*cameraMapping)] = 0;
    return position;
}

int32_t DocumentWindow::ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers)
{
    // Z has to be the one modifier besides the mouse buttons. A selection tool then acts as the
    // depth tool, while the depth tool itself gives kNoTool.
    if ((modifiers & ~kButtonModifiers) == kZKey)
        return IsSelectionTool(tool) && tool != kDepthMoveTool ? kDepthMoveTool : kNoTool;
    return EditorWindow::ToolCursor(tool, x, y, modifiers);
}

int32_t DocumentWindow::ToolWithAlt(int32_t tool, const IntPoint& point)
{
    return tool == kDepthMoveTool ? kGroupSelectionTool : EditorWindow::ToolWithAlt(tool, point);
}

// --- Keys

void DocumentWindow::ViewKeyDown(const EventRecord& event)
{
    const auto key = static_cast<uint8_t>(event.message);
    // The codes of the four arrow keys are consecutive. Nudging works during a sequence too,
    // whereas deleting and stepping through surfaces need the normal mode.
    if (key >= kLeftArrowKey && key <= kDownArrowKey)
        Nudge(key, event.modifiers & kShiftKey);
    else if (drawMode == kNormalDrawMode && key == kBackspaceKey && CanTakeSelection())
        DoCommand(NewClearCommand());
    else if (drawMode == kNormalDrawMode && (key == '[' || key == ']'))
        StepSurfaceSelection(key == '[');
}

void DocumentWindow::Nudge(uint8_t arrow, bool inDepth)
{
    if (!CanTakeSelection())
        return;
    // The direction on the screen is turned into the scene and then snapped to its closest axis.
    // Even in a tilted view a nudge thus moves by exactly one arrowStep along x, y or z.
    const Vector3 inScene = TransformPointColumn3(GetCamera().GetViewMatrix(), DirectionOfArrow(arrow, inDepth));
    DoCommand(NewCommand<MoveCommand>(*scene, ClosestAxis(inScene) * preferences.arrowStep));
}

void DocumentWindow::StepSurfaceSelection(bool backwards)
{
    if (!HasSelection())
        return;
    // The selection has changed and been redrawn by now; the SelectCommand lets the rest of the
    // program know.
    scene->SelectNextSurfaceAndRedraw(cameraMapping.get(), backwards);
    DoCommand(NewCommand<SelectCommand>());
}
