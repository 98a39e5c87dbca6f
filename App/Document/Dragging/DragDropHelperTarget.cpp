/*
 * Handles the target side of a drag for a view or an object list: which format and effect to
 * accept, what to show meanwhile, and what a drop does. A drop in the view where the drag began
 * becomes a command without reading any data, and a list dropped on itself uses the target it has
 * shown. Any other drop fetches the chosen format and pastes it. The static source pointer tells
 * these cases apart and is null when the drag comes from another program.
 */
#include "App/Document/Dragging/DataObject.h"
#include "App/Document/Dragging/DragData.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "App/Document/Dragging/DroppedData.h"
#include "App/Document/Dragging/InWindowDrag.h"
#include "App/Document/Export/WindowArt.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Geometry/Saturate.h"
#include "Platform/User/Input/Input.h"

#include <algorithm>

namespace {

constexpr int32_t kHalfDropRect = 40, kHalfDropRectOfRows = 10; // pixels

// The point becomes the centre: at 300, 200 in the window, a half of 40 spans 260 to 340 and 160
// to 240.
IntRect DropRectAround(WindowHandle window, const IntPoint& onScreen, int32_t half)
{
    PixelPoint centre = ToPixelPoint(onScreen);
    ScreenToClient(window, &centre);
    return Enlarged({centre.x, centre.y, centre.x, centre.y}, half);
}

} // namespace

uint32_t DragDropHelper::DropTargetDragOver(uint32_t keys, std::span<const uint16_t> offered, uint16_t& chosen) const
{
    ViewWindow* const window = ShownWindow();
    // The offered order decides, not a ranking here. Native data counts only over a document.
    // Without a window nothing matches, which also keeps the next line from using the null
    // pointer.
    const auto found = std::ranges::find_if(offered, [window](uint16_t format) {
        return window && (format == ArtworkDragFormat() || IsPictureFormat(format) ||
                          (format == NativeDragFormat() && AsDocument(*window)));
    });
    // Zero stands for no format, and QueryEffect keeps it as such in the target.
    chosen = found == offered.end() || !window->TakesDrops() ? 0 : *found;
    if (!chosen)
        return DROPEFFECT_NONE;
    return IsSource() && !(keys & MK_ALT) ? DROPEFFECT_MOVE : DROPEFFECT_COPY;
}

void DragDropHelper::OnDragMessage(DragMessage message, const IntPoint& point)
{
    if (list || message == kDragLeft) // a list paints itself anew
        DrawDropRect(std::nullopt);
    if (list)
        list->RowDragFeedback(message, point);
    // In the view where the drag began, the tracked selection itself shows the movement. The frame
    // is for lists and for drags from elsewhere, and is drawn on moves but not on entering.
    if (message != kDragLeft && tracking)
        tracking->TrackDragStep(point);
    else if (message == kDragMoved && (list || !IsSource()))
        DrawDropRect(DropRectAround(registered, point, source && source->list ? kHalfDropRectOfRows : kHalfDropRect));
}

void DragDropHelper::DrawDropRect(const std::optional<IntRect>& rect)
{
    // Inverting a frame twice restores the pixels, so the old one is inverted away and the new one
    // drawn. With no new rectangle, only the old one is removed.
    for (const std::optional<IntRect>& frame : {std::exchange(dropRect, rect), rect})
        if (frame)
            DrawingPort(registered, 0, 0).InvertFrame(*frame);
}

uint32_t DragDropHelper::DropTargetDrop(const IntPoint& point, uint32_t keys, uint16_t format, IDataObject& data)
{
    // Another program would delete what it is told has been moved.
    const uint32_t effect = !source || (keys & MK_ALT) ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
    if (IsSource() && view) {
        if (tracking)
            commit = InWindowDrag::Commit(std::move(tracking), effect == DROPEFFECT_COPY);
        return effect;
    }
    // The selection has landed in another window, so the source stops tracking before its data is
    // requested.
    if (source)
        source->EndDrag();
    if (!ShownWindow())
        return DROPEFFECT_NONE;
    if (list)
        list->ActivateForDrop();
    const bool isDone =
        IsSource() ? PasteIntoObjectList(*ShownWindow(), list->GetDropTarget()) : Paste(point, format, data);
    return isDone ? effect : DROPEFFECT_NONE;
}

bool DragDropHelper::Paste(const IntPoint& point, uint16_t format, IDataObject& data)
{
    // The medium is owned here and released on every way out, so the paste functions must not free
    // its handle.
    OwnedMedium medium;
    if (!DataObjectHasFormat(data, format) || !DataObjectGetData(data, format, medium) || !medium.handle)
        return false;
    DropPoint centre;
    if (view) {
        const IntPoint pointer = view->ScreenToView(point), offset = source ? source->pressOffset : IntPoint();
        // The press offset was measured at the source's zoom. An offset of 30 from a view at zoom
        // 1 becomes 60 in one at zoom 2, so a pointer at 400 puts the centre at 340. A list has no
        // zoom, and another program gives no offset.
        const float scale = source && source->view ? view->ZoomFactor() / source->view->ZoomFactor() : 1;
        centre = {pointer.x - SaturatingInt(offset.x * scale), pointer.y - SaturatingInt(offset.y * scale)};
        view->Select();
    }
    ViewWindow& window = *ShownWindow();
    const auto text = static_cast<GlobalHandle>(medium.handle);
    if (format == NativeDragFormat())
        return AsDocument(window) && PasteNativeData(*AsDocument(window), text, centre);
    return format == ArtworkDragFormat() ? PasteLMData(window, text, centre)
                                         : PasteImageData(window, medium.handle, format, centre);
}
