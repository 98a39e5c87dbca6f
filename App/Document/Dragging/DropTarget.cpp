/*
 * Passes OLE's drop calls on to the helper of the window, converting points and keeping exceptions
 * in. Entering stores the data object, and each query also stores the chosen format, which the
 * later drop relies on. Leaving clears the data object, so moves and drops without an entry before
 * them do nothing.
 */
#include "App/Document/Dragging/DropTarget.h"

#include "App/Document/Dragging/DataObject.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/Shell/Exchange/FormatList.h"

uint32_t DropTarget::QueryEffect(uint32_t keys)
{
    return helper.DropTargetDragOver(keys, FormatsOf(*data), format);
}

OleResult DropTarget::DragEnter(IDataObject* dragged, uint32_t keys, PixelPoint point, uint32_t* effect)
{
    data = dragged;
    if (!data)
        return E_INVALIDARG;
    last = point;
    return WithoutExceptions([&] {
        // The helper hears of a drag only when it would accept something.
        if ((*effect = QueryEffect(keys)) != DROPEFFECT_NONE)
            helper.OnDragMessage(kDragEntered, ToIntPoint(point));
        return S_OK;
    });
}

OleResult DropTarget::DragOver(uint32_t keys, PixelPoint point, uint32_t* effect)
{
    if (!data)
        return S_OK;
    last = point;
    return WithoutExceptions([&] {
        if ((*effect = QueryEffect(keys)) != DROPEFFECT_NONE)
            helper.OnDragMessage(kDragMoved, ToIntPoint(point));
        return S_OK;
    });
}

OleResult DropTarget::DragLeave()
{
    data = nullptr;
    return WithoutExceptions([&] {
        // OLE gives no point on leaving, so the last one seen is passed on.
        helper.OnDragMessage(kDragLeft, ToIntPoint(last));
        return S_OK;
    });
}

OleResult DropTarget::Drop(IDataObject*, uint32_t keys, PixelPoint point, uint32_t* effect)
{
    *effect = DROPEFFECT_NONE;
    // The pointer is taken before DragLeave clears the member. Leaving comes first so that the
    // frame is gone before the drop changes the window.
    IDataObject* const dropped = data;
    if (!dropped)
        return E_FAIL;
    DragLeave();
    return WithoutExceptions([&] {
        *effect = helper.DropTargetDrop(ToIntPoint(point), keys, format, *dropped);
        return *effect == DROPEFFECT_NONE ? E_FAIL : S_OK;
    });
}
