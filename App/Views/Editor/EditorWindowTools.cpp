/*
 * Handles presses, cursors and borrowed tools for what both kinds of window share. A press inside
 * the contents goes through UseTool, and the command it answers is done at once. Subclasses
 * override UseTool, CursorOfTool and ToolWithAlt for their own tools and fall back on these, so an
 * unknown tool gets no command here.
 */
#include "App/Views/Editor/EditorWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Geometry/Vector3.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Resources/ResourceIds.h"

// --- Presses

void EditorWindow::ViewMouseDown(const EventRecord& event)
{
    // In help mode, or on the pasteboard around the contents, a press does nothing.
    if (!owner->helpMode && GetContentRect().Contains({event.x, event.y}))
        DoCommand(UseTool(event));
}

Command* EditorWindow::UseTool(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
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
    case kNumericScaleTool:
        // The palette takes over from here, so the press itself makes no command.
        owner->ShowPalette(kScalePalette);
        break;
    }
    return nullptr;
}

std::optional<Rect2D> EditorWindow::TrackSelectionRect(const IntPoint& start)
{
    const IntRect band = TrackRubberBand(start);
    if (band.IsEmpty())
        return std::nullopt;
    // Bottom goes with left and top with right because y on the page runs against y on the screen.
    return Rect2D(viewMapping->DeviceToPage({band.left, band.bottom}),
                  viewMapping->DeviceToPage({band.right, band.top}));
}

// --- The cursor, and the tools that keys lend

void EditorWindow::AdjustCursor(int32_t x, int32_t y)
{
    SetCursorById(CursorOfTool({x, y}));
    dragReadout->ShowPosition(PositionAt({x, y}));
    owner->ShowToolName(CurrentTool);
}

int EditorWindow::CursorOfTool(const IntPoint&)
{
    // A zoom tool that has reached its limit says so before it is pressed.
    if ((CurrentTool == kZoomInTool && zoomIndex == kLargestZoom) ||
        (CurrentTool == kZoomOutTool && zoomIndex == kSmallestZoom))
        return kCursorZoomLimit;
    return CanUseTool(CurrentTool) ? kToolCursorBase + CurrentTool : kCursorUnusable;
}

int32_t EditorWindow::ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers)
{
    // An answer of zero means that the base class has no tool to lend, and the keys below are
    // tried.
    if (const int32_t forAnyView = ViewWindow::ToolCursor(tool, x, y, modifiers))
        return forAnyView;
    // Shift and the mouse button are masked out, so Control with Shift counts as Control alone.
    // What is left must match exactly.
    switch (modifiers & ~(kButtonModifiers | kShiftKey)) {
    case kControlKey:
        // With one of these two tools chosen, Control has nothing to lend.
        return tool == kSelectionTool || tool == kDirectSelectionTool ? kNoTool : LastSelectionTool;
    case kControlKey | kAltKey:
        return kGroupSelectionTool;
    case kAltKey:
        return ToolWithAlt(tool, {x, y});
    }
    return kNoTool;
}

int32_t EditorWindow::ToolWithAlt(int32_t tool, const IntPoint&)
{
    // Scaling and rotating swap both ways between dragging and numbers. The selection tools both
    // lead to the group tool, which has no way back here.
    constexpr std::pair<int32_t, int32_t> kAlternatives[] = {
        {kSelectionTool, kGroupSelectionTool}, {kDirectSelectionTool, kGroupSelectionTool},
        {kScaleTool, kNumericScaleTool},       {kNumericScaleTool, kScaleTool},
        {kTrackballTool, kNumericRotateTool},  {kNumericRotateTool, kTrackballTool},
    };
    for (const auto& [plain, alternative] : kAlternatives)
        if (plain == tool)
            return alternative;
    return kNoTool;
}
