/*
 * Finds which siblings share a control's group, and whether a control answers as a push button.
 */
#include "Platform/User/Controls/ControlGroup.h"

#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/WindowRecord.h"

std::vector<WindowHandle> GroupAround(WindowHandle control)
{
    const WindowRecord* record = RecordOf(control);
    std::vector<WindowHandle> group;
    bool isFound = false;
    for (const WindowRecord* sibling : record ? record->parent->children : std::vector<WindowRecord*>()) {
        // Before the control is found, a group start drops what was gathered; afterwards it ends
        // the walk. A control without a record gets an empty list.
        if (sibling->Has(WS_GROUP)) {
            if (isFound)
                break;
            group.clear();
        }
        group.push_back(sibling->handle);
        isFound |= sibling == record;
    }
    return group;
}

bool IsPushButton(WindowHandle control)
{
    return SendMessageA(control, WM_GETDLGCODE, 0, 0) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON);
}
