/*
 * Names a drag by both constraint and copying, but shows only copying by the cursor; the plain
 * tool is named when neither holds.
 */
#include "App/Views/Feedback/DragVariant.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Cursors.h"
#include "Resources/ResourceIds.h"

int32_t ShowDragVariant(bool isConstrained, bool copies, int32_t plainTool)
{
    const int32_t constrained = copies ? kConstrainedCopyingDrag : kConstrainedDrag;
    const int32_t tool = isConstrained ? constrained : copies ? kCopyingDrag : plainTool;
    SetCursorById(copies ? kCursorCopy : kCursorMove);
    application->ShowToolName(tool);
    return tool;
}
