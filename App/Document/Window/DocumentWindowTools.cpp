#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Commands/Workspace.h"
#include "App/Dialog/Solids/PrimitiveTool.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Views/Feedback/DragReadout.h"
#include "App/Views/Feedback/TrackFeedback.h"
#include "Resources/ResourceIds.h"

namespace {

constexpr bool IsPrimitiveTool(int32_t tool)
{
    return tool >= kBoxTool && tool <= kCylinderTool;
}

int32_t ToolWithAlt(int32_t tool)
{
    constexpr std::pair<int32_t, int32_t> kAlternatives[] = {
        {kSelectionTool, kGroupSelectionTool}, {kDirectSelectionTool, kGroupSelectionTool},
        {kDepthMoveTool, kGroupSelectionTool}, {kScaleTool, kNumericScaleTool},
        {kNumericScaleTool, kScaleTool},       {kTrackballTool, kNumericRotateTool},
        {kNumericRotateTool, kTrackballTool},
    };
    for (const auto& [plain, alternative] : kAlternatives)
        if (plain == tool)
            return alternative;
    return kNoTool;
}

// To the right, up and away from the viewer.
Vector3 DirectionOfArrow(uint8_t arrow, bool inDepth)
{
    if (arrow == kLeftArrowKey || arrow == kRightArrowKey)
        return {arrow == kRightArrowKey ? 1.0f : -1.0f, 0, 0};
    const float sign = arrow == kUpArrowKey ? 1 : -1;
    return inDepth ? Vector3(0, 0, sign) : Vector3(0, sign, 0);
}

Vector3 ClosestAxis(const Vector3& direction)
{
    const float x = std::abs(direction.x), y = std::abs(direction.y), z = std::abs(direction.z);
    const int index = x > y && x > z ? 0 : y > x && y > z ? 1 : 2;
    Vector3 axis;
    axis[index] = direction[index] < 0 ? -1 : 1;
    return axis;
}

} // namespace

// --- The mouse

void DocumentWindow::ViewMouseDown(const EventRecord& event)
{
    const bool isToolOff = drawMode == kSequenceDrawMode && IsPrimitiveTool(CurrentTool);
    if (!owner->helpMode && !isToolOff && GetContentRect().Contains({event.x, event.y}))
        DoCommand(UseTool(event));
}

Command* DocumentWindow::UseTool(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
    if (IsSelectionTool(CurrentTool))
        return SelectToolDown(event, CurrentTool);
    if (IsPrimitiveTool(CurrentTool) && !(event.modifiers & kAltKey))
        return PrimitiveTool::Create(CurrentTool, *this, point);

    switch (CurrentTool) {
    case kHandTool:
        return HandTool(point);
    case kZoomInTool:
        return ZoomIn(point);
    case kZoomOutTool:
        return ZoomOut(point);
    case kPageTool:
        return TrackPagePlacement(point);
    case kScaleTool:
        return ScaleToolDown(point);
    case kScaleDragTool:
        return ScaleDrag(point);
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
    case kBoxTool:
    case kSphereTool:
    case kConeTool:
    case kCylinderTool:
        PrimitiveTool::AskForSize(CurrentTool, *this, point);
        break;
    case kArtworkTool:
        NewArtworkObject(point, TrackArtworkSize(point));
        break;
    case kNumericScaleTool:
        owner->ShowPalette(kScalePalette);
        break;
    case kNumericRotateTool:
        owner->ShowPalette(kRotatePalette);
        break;
    }
    return nullptr;
}

int32_t DocumentWindow::CanUseTool(int32_t tool)
{
    return drawMode == kSequenceDrawMode && (IsPrimitiveTool(tool) || tool == kPageTool) ? kNoTool : tool;
}

void DocumentWindow::AdjustCursor(int32_t x, int32_t y)
{
    if ((CurrentTool == kZoomInTool && zoomIndex == kLargestZoom) ||
        (CurrentTool == kZoomOutTool && zoomIndex == kSmallestZoom))
        SetCursorById(kCursorZoomLimit);
    else
        SetCursorById(CanUseTool(CurrentTool) ? kToolCursorBase + CurrentTool : kCursorUnusable);

    Vector3 position = DeviceToScene({x, y});
    position[ViewAxisIndex(*cameraMapping)] = 0;
    dragReadout->ShowPosition(position);
    owner->ShowToolName(CurrentTool);
}

int32_t DocumentWindow::ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers)
{
    if (const int32_t forAnyView = ViewWindow::ToolCursor(tool, x, y, modifiers))
        return forAnyView;
    switch (modifiers & ~kButtonModifiers) {
    case kControlKey:
    case kControlKey | kShiftKey:
        return tool == kSelectionTool || tool == kDirectSelectionTool ? kNoTool : LastSelectionTool;
    case kControlKey | kAltKey:
    case kControlKey | kAltKey | kShiftKey:
        return kGroupSelectionTool;
    case kAltKey:
    case kAltKey | kShiftKey:
        return ToolWithAlt(tool);
    case kZKey:
        return IsSelectionTool(tool) && tool != kDepthMoveTool ? kDepthMoveTool : kNoTool;
    }
    return kNoTool;
}

// --- Keys

void DocumentWindow::ViewKeyDown(const EventRecord& event)
{
    const auto key = static_cast<uint8_t>(event.message);
    if (key >= kLeftArrowKey && key <= kDownArrowKey)
        Nudge(key, event.modifiers & kShiftKey);
    else if (drawMode == kNormalDrawMode && key == kBackspaceKey)
        DoCommand(NewClearCommand());
    else if (drawMode == kNormalDrawMode && (key == '[' || key == ']'))
        StepSurfaceSelection(key == '[');
}

void DocumentWindow::Nudge(uint8_t arrow, bool inDepth)
{
    if (!HasSelection())
        return;
    const Vector3 inScene = TransformPointColumn3(GetCamera().GetViewMatrix(), DirectionOfArrow(arrow, inDepth));
    DoCommand(NewCommand<MoveCommand>(*scene, ClosestAxis(inScene) * preferences.arrowStep));
    workspace->RefreshPalette(FollowingPalette::kMove);
}

void DocumentWindow::StepSurfaceSelection(bool backwards)
{
    if (!HasSelection())
        return;
    scene->SelectNextSurfaceAndRedraw(cameraMapping.get(), backwards);
    DoCommand(NewCommand<SelectCommand>());
}
