/*
 * Routes the mouse, the cursor and the keys to whatever serves the current tool: the selection
 * code, the pen tool, the open text or the rotating drags. Mouse and cursor requests that none of
 * these takes go on to EditorWindow, while keys that match nothing are dropped.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/ResourceIds.h"

// --- The mouse

Command* ObjectWindow::UseTool(const EventRecord& event)
{
    const IntPoint point = {event.x, event.y};
    // Tools other than those for typing act only once the open text is finished; if that fails,
    // the press is dropped.
    if (!ServesTyping(CurrentTool) && !FinishTextEdit())
        return nullptr;
    // These range tests rely on the order of the tool constants: a tool inserted between two ends
    // is routed along with the range.
    if (CurrentTool >= kSelectionTool && CurrentTool <= kGroupSelectionTool)
        return SelectToolDown(event);
    if (CurrentTool >= kFirstPointTool && CurrentTool <= kLastPointTool)
        return penTool->PointToolDown(CurrentTool, point);
    if (CurrentTool >= kEllipseTool && CurrentTool <= kRoundedRectangleTool)
        return penTool->TrackShape(point, CurrentTool);

    switch (CurrentTool) {
    case kRotate2DTool:
        return RotateToolDown(point);
    case kRotate2DDragTool:
        return RotateDrag(point);
    case kPenTool:
        return penTool->MouseDown(point, event.modifiers);
    case kTextTool:
        textEdit->TextMouseDown(point, event.modifiers);
        return nullptr;
    case kNumericRotate2DTool:
        owner->ShowPalette(kRotatePalette);
        return nullptr;
    }
    return EditorWindow::UseTool(event);
}

int ObjectWindow::CursorOfTool(const IntPoint& point)
{
    // textArt is read only while a text is being edited, hence the order of the two tests.
    if (CurrentTool == kTextTool && IsEditingText())
        return textEdit->textArt->buffer.IsHorizontal() ? kCursorTextHorizontal : kCursorTextVertical;
    if (CurrentTool == kPenTool)
        return penTool->CursorAt(point);
    if (CurrentTool >= kFirstPointTool && CurrentTool <= kLastPointTool)
        return penTool->PointToolCursorAt(CurrentTool, point);
    return EditorWindow::CursorOfTool(point);
}

Vector3 ObjectWindow::PositionAt(const IntPoint& point) const
{
    return InSpace(DeviceToPage(point));
}

// In an open text the space bar types.
int32_t ObjectWindow::ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers)
{
    return EditorWindow::ToolCursor(tool, x, y, IsEditingText() ? modifiers & ~kSpaceKey : modifiers);
}

int32_t ObjectWindow::ToolWithAlt(int32_t tool, const IntPoint& point)
{
    switch (tool) {
    case kRotate2DTool:
        return kNumericRotate2DTool;
    case kNumericRotate2DTool:
        return kRotate2DTool;
    case kAddPointTool:
    case kDeletePointTool:
    case kScissorsTool:
        // All three tools give the same answer, which depends on the place: delete where a point
        // can be deleted, otherwise add.
        return penTool->CanAct(kDeletePointTool, point) ? kDeletePointTool : kAddPointTool;
    case kConvertPointTool:
        return kDirectSelectionTool;
    }
    return EditorWindow::ToolWithAlt(tool, point);
}

// --- Keys

void ObjectWindow::ViewKeyDown(const EventRecord& event)
{
    // Indexed by the key code less kLeftArrowKey, so the order must follow the codes: the first
    // entry moves by -1 in x, the last by -1 in y, each times arrowStep.
    constexpr Point2D kArrows[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const auto key = static_cast<uint8_t>(event.message);
    // With the focus here, Enter is used up even when there is nothing to apply, so it does not
    // reach an open text.
    if (key == kEnterKey && HasFocus()) {
        if (IsDirty())
            ApplyToDocument();
    } else if (IsEditingText()) { // also while Ctrl stands for a selection tool
        textEdit->TextKeyDown(key, event.modifiers);
    } else if (!CanTakeSelection()) {
        return;
    } else if (key == kBackspaceKey) {
        DoCommand(NewClearCommand());
    } else if (key >= kLeftArrowKey && key <= kDownArrowKey) {
        DoCommand(NewCommand<MoveCommand>(*artwork, kArrows[key - kLeftArrowKey] * preferences.arrowStep));
    }
}
