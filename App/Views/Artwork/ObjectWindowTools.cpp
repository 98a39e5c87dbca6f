#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Commands/Workspace.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Feedback/DragReadout.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/ResourceIds.h"

namespace {

int32_t ToolWithAlt(int32_t tool)
{
    constexpr std::pair<int32_t, int32_t> kAlternatives[] = {
        {kSelectionTool, kGroupSelectionTool},     {kDirectSelectionTool, kGroupSelectionTool},
        {kScaleTool, kNumericScaleTool},           {kNumericScaleTool, kScaleTool},
        {kTrackballTool, kNumericRotateTool},      {kNumericRotateTool, kTrackballTool},
        {kRotate2DTool, kNumericRotate2DTool},     {kNumericRotate2DTool, kRotate2DTool},
        {kConvertPointTool, kDirectSelectionTool},
    };
    for (const auto& [plain, alternative] : kAlternatives)
        if (plain == tool)
            return alternative;
    return kNoTool;
}

int CursorOfTool(ObjectWindow& window, const IntPoint& point)
{
    if ((CurrentTool == kZoomInTool && window.zoomIndex == ViewWindow::kLargestZoom) ||
        (CurrentTool == kZoomOutTool && window.zoomIndex == ViewWindow::kSmallestZoom))
        return kCursorZoomLimit;
    if (CurrentTool == kTextTool && window.IsEditingText())
        return window.textEdit->textArt->buffer.IsHorizontal() ? kCursorTextHorizontal : kCursorTextVertical;
    if (CurrentTool == kPenTool)
        return window.penTool->CursorAt(point);
    if (CurrentTool >= kFirstPointTool && CurrentTool <= kLastPointTool)
        return window.penTool->PointToolCursorAt(CurrentTool, point);
    return kToolCursorBase + CurrentTool;
}

} // namespace

// --- The mouse

void ObjectWindow::ViewMouseDown(const EventRecord& event)
{
    if (owner->helpMode || !GetContentRect().Contains({event.x, event.y}))
        return;
    if (CurrentTool == kTextTool || FinishTextEdit())
        DoCommand(UseTool(event));
}

Command* ObjectWindow::UseTool(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
    if (CurrentTool >= kSelectionTool && CurrentTool <= kGroupSelectionTool)
        return SelectToolDown(event);
    if (CurrentTool >= kFirstPointTool && CurrentTool <= kLastPointTool)
        return penTool->PointToolDown(CurrentTool, point);
    if (CurrentTool >= kEllipseTool && CurrentTool <= kRoundedRectangleTool)
        return penTool->TrackShape(point, CurrentTool);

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
    case kRotate2DTool:
        return RotateToolDown(point);
    case kRotate2DDragTool:
        return RotateDrag(point);
    case kPenTool:
        return penTool->MouseDown(point, event.modifiers);
    case kTextTool:
        textEdit->TextMouseDown(point, event.modifiers);
        break;
    case kNumericScaleTool:
        owner->ShowPalette(kScalePalette);
        break;
    case kNumericRotate2DTool:
        owner->ShowPalette(kRotatePalette);
        break;
    }
    return nullptr;
}

void ObjectWindow::AdjustCursor(int32_t x, int32_t y)
{
    SetCursorById(CursorOfTool(*this, {x, y}));
    dragReadout->ShowPosition(InSpace(DeviceToPage({x, y})));
    owner->ShowToolName(CurrentTool);
}

int32_t ObjectWindow::ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers)
{
    modifiers &= ~(kButtonModifiers | (IsEditingText() ? kSpaceKey : 0));
    if (const int32_t forAnyView = ViewWindow::ToolCursor(tool, x, y, modifiers))
        return forAnyView;
    switch (modifiers & ~kShiftKey) {
    case kControlKey:
        return tool == kSelectionTool || tool == kDirectSelectionTool ? kNoTool : LastSelectionTool;
    case kControlKey | kAltKey:
        return kGroupSelectionTool;
    case kAltKey:
        if (tool >= kAddPointTool && tool <= kScissorsTool)
            return penTool->CanAct(kDeletePointTool, {x, y}) ? kDeletePointTool : kAddPointTool;
        return ToolWithAlt(tool);
    }
    return kNoTool;
}

// --- Keys

void ObjectWindow::ViewKeyDown(const EventRecord& event)
{
    constexpr Point2D kArrows[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const auto key = static_cast<uint8_t>(event.message);
    if (key == kEnterKey && HasFocus()) {
        if (IsDirty())
            ApplyToDocument();
    } else if (IsEditingText() && (CurrentTool == kTextTool || key == kBackspaceKey)) {
        textEdit->TextKeyDown(key, event.modifiers);
    } else if (key == kBackspaceKey) {
        DoCommand(NewClearCommand());
    } else if (key >= kLeftArrowKey && key <= kDownArrowKey && artwork->IsSelected()) {
        DoCommand(NewCommand<MoveCommand>(*artwork, kArrows[key - kLeftArrowKey] * preferences.arrowStep));
        workspace->RefreshPalette(FollowingPalette::kMove);
    }
}
