#pragma once

#include <cstdint>

// What a press of the mouse does in a view. The number also finds the tool's name, picture, cursor and help topic.
enum ToolNumber : int32_t {
    kNoTool = 0,
    kSelectionTool = 1,
    kDirectSelectionTool = 2,
    kGroupSelectionTool = 3,
    kDepthMoveTool = 4,
    kHandTool = 5,
    kZoomInTool = 6,
    kZoomOutTool = 7,
    kBoxTool = 8,
    kSphereTool = 9,
    kConeTool = 10,
    kCylinderTool = 11,
    kArtworkTool = 12,
    kPageTool = 13,

    // The tools that transform become their Drag variant once they have an origin.
    kScaleTool = 14,
    kNumericScaleTool = 15,
    kScaleDragTool = 16,
    kTrackballTool = 17,
    kNumericRotateTool = 18,
    kTrackballDragTool = 19,

    // Of object windows only
    kRotate2DTool = 20,
    kNumericRotate2DTool = 21,
    kRotate2DDragTool = 22,
    kTextTool = 23,
    kPenTool = 24,
    kAddPointTool = 25,
    kDeletePointTool = 26,
    kScissorsTool = 27,
    kConvertPointTool = 28,
    kFirstPointTool = kAddPointTool,
    kLastPointTool = kConvertPointTool,
    kEllipseTool = 29,
    kRectangleTool = 30,
    kRoundedRectangleTool = 31,

    // Never current: what the info bar calls the variants of a drag
    kConstrainedDrag = 32,
    kCopyingDrag = 33,
    kConstrainedCopyingDrag = 34,

    kRotateXTool = 35,
    kRotateXDragTool = 36,
    kRotateYTool = 37,
    kRotateYDragTool = 38,
    kRotateZTool = 39,
    kRotateZDragTool = 40,
};

constexpr bool IsSelectionTool(int32_t tool)
{
    return tool >= kSelectionTool && tool <= kDepthMoveTool;
}

// With the others a text that is open for typing is finished.
constexpr bool ServesTyping(int32_t tool)
{
    return tool == kTextTool || (tool >= kHandTool && tool <= kZoomOutTool);
}

// All windows have the same tool.
inline int32_t CurrentTool = kSelectionTool;
inline int32_t SavedTool = kNoTool;                // the one that a temporary tool stands in for
inline int32_t LastSelectionTool = kSelectionTool; // what Ctrl gives for as long as it is held

// The tool that the user has chosen, whatever keys are held.
inline int32_t& ChosenTool()
{
    return SavedTool != kNoTool ? SavedTool : CurrentTool;
}
