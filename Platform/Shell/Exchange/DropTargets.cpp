/*
 * Keeps the table of windows that accept drops and looks targets up by screen point. The table
 * holds one reference to a target for each window it is registered for. OleInitialize hooks in
 * TakeForeignDrag, so that drags from other programs find their targets in the same table.
 */
#include "Platform/Shell/Exchange/DropTargets.h"

#include "Platform/User/ScreenAccess.h"

#include <map>
#include <utility>

static std::map<WindowHandle, IDropTarget*>& Targets()
{
    static auto& targets = *new std::map<WindowHandle, IDropTarget*>;
    return targets;
}

// The pointer comes without a reference of its own; a caller that keeps it must add one.
IDropTarget* DropTargetAt(PixelPoint point)
{
    for (WindowHandle window = WindowFromPoint(point); window; window = GetParent(window)) {
        if (const auto found = Targets().find(window); found != Targets().end())
            return found->second;
        if (!(GetWindowLongA(window, GWL_STYLE) & WS_CHILD))
            break; // the next one would be its owner
    }
    return nullptr;
}

OleResult RegisterDragDrop(WindowHandle window, IDropTarget* target)
{
    if (!IsWindow(window) || !target)
        return E_INVALIDARG;
    if (!Targets().emplace(window, target).second)
        return DRAGDROP_E_ALREADYREGISTERED;
    target->AddRef();
    return S_OK;
}

OleResult RevokeDragDrop(WindowHandle window)
{
    const auto found = Targets().find(window);
    if (found == Targets().end())
        return DRAGDROP_E_NOTREGISTERED;
    IDropTarget* const target = found->second;
    // Erased first, so that this window no longer leads to the target while its DragLeave runs.
    Targets().erase(found);
    EndForeignDrag(); // it may be over that window
    target->Release();
    return S_OK;
}

OleResult OleInitialize(void*)
{
    foreignDragMoved = TakeForeignDrag;
    return S_OK;
}

void OleUninitialize()
{
    foreignDragMoved = nullptr;
    EndForeignDrag();
}
