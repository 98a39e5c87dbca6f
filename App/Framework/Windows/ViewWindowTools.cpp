/*
 * Lets held keys stand in for the chosen tool and switches between the two selection tools.
 * CurrentTool is the tool in effect; SavedTool holds the chosen one while another stands in for
 * it, and is kNoTool otherwise.
 */
#include "App/Framework/Windows/ViewWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"

int32_t ViewWindow::ToolCursor(int32_t tool, int32_t, int32_t, uint16_t modifiers)
{
    // The cases match exactly once the button bits are gone, so space with shift gives kNoTool.
    switch (modifiers & ~kButtonModifiers) {
    case kSpaceKey:
        return kHandTool;
    case kSpaceKey | kControlKey:
        return kZoomInTool;
    case kSpaceKey | kControlKey | kAltKey:
        return kZoomOutTool;
    case kAltKey:
    case kAltKey | kShiftKey:
        return tool == kZoomInTool ? kZoomOutTool : tool == kZoomOutTool ? kZoomInTool : kNoTool;
    default:
        return kNoTool;
    }
}

int32_t ViewWindow::UpdateTemporaryTool(int32_t x, int32_t y, uint16_t modifiers)
{
    const int32_t chosen = ChosenTool();
    const int32_t temporary = ToolCursor(chosen, x, y, modifiers);
    // With kZoomInTool chosen, kAltKey sets CurrentTool to kZoomOutTool and SavedTool to
    // kZoomInTool.
    const bool standsIn = temporary != kNoTool && temporary != chosen;
    CurrentTool = standsIn ? temporary : chosen;
    SavedTool = standsIn ? chosen : kNoTool;
    return temporary;
}

void ViewWindow::ToggleSelectionTool()
{
    const int32_t chosen = ChosenTool();
    const int32_t other = LastSelectionTool == kSelectionTool ? kDirectSelectionTool : kSelectionTool;
    LastSelectionTool = other;
    owner->SelectPaletteTool(other, IsSelectionTool(chosen));
    owner->ShowToolName(other);
    CurrentTool = other;
    SavedTool = IsSelectionTool(chosen) ? kNoTool : chosen;
}
