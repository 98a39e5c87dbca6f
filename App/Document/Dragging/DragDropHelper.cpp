/*
 * Runs a drag from its source: it registers the window for drops, offers the selection and renders
 * it on request. StartDrag stays inside DoDragDrop until the button is released or the drag is
 * cancelled, and meanwhile OLE calls the drop source, the data object and the drop targets. They
 * share the static source pointer, the tracking object and the command that a drop in the same
 * view leaves behind. StartDrag returns that command at the end.
 */
#include "App/Document/Dragging/DragDropHelper.h"

#include "App/Document/Dragging/DataObject.h"
#include "App/Document/Dragging/DragData.h"
#include "App/Document/Dragging/DropTarget.h"
#include "App/Document/Dragging/InWindowDrag.h"
#include "App/Document/Export/WindowArt.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Input.h"
#include "App/System/ScopedValue.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/User/Input/Input.h"
#include "Resources/ResourceIds.h"

namespace {

class DropSource final : public Counted<IDropSource, IID_IDropSource> {
public:
    OleResult QueryContinueDrag(bool escapePressed, uint32_t keys) override
    {
        // Escape wins over the button. Otherwise the drag lasts as long as the left button is
        // down, and letting go drops.
        return escapePressed ? DRAGDROP_S_CANCEL : keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }

    OleResult GiveFeedback(uint32_t effect) override
    {
        // The comparison is exact: a move that also carries the scroll flag equals neither value
        // and gets the system's cursor.
        if (effect != DROPEFFECT_COPY && effect != DROPEFFECT_MOVE)
            return DRAGDROP_S_USEDEFAULTCURSORS;
        return WithoutExceptions([effect] {
            SetCursorById(effect == DROPEFFECT_COPY ? kCursorCopy : kCursorMove);
            return S_OK;
        });
    }
};

} // namespace

DragDropHelper::DragDropHelper(ViewWindow& window) : view(&window)
{
}

DragDropHelper::DragDropHelper(DragList& list) : list(&list)
{
}

DragDropHelper::~DragDropHelper()
{
    // The registered target refers to this helper, so OLE must give it up before the helper is
    // gone.
    if (registered)
        RevokeDragDrop(registered);
}

bool DragDropHelper::Register(WindowHandle viewOrList)
{
    NativeDragFormat(); // what other programs offer is known by names that have been registered
    ArtworkDragFormat();
    const Held<DropTarget> target(new DropTarget(*this));
    // OLE takes its own reference to the target, so the local one may end here. After a failure
    // nothing is noted, and the destructor has nothing to revoke.
    if (RegisterDragDrop(viewOrList, target.get()) != S_OK)
        return false;
    registered = viewOrList;
    return true;
}

Command* DragDropHelper::StartDrag(const IntPoint& press, float pressDepth, bool depthOnly)
{
    ViewWindow* const window = ShownWindow();
    // In a view the button may already be up again, and then there is no drag to start.
    if (!window || (view && !view->viewPort->StillDown()))
        return nullptr;
    const Held<CDataObject> data(new CDataObject);
    // The order of adding matters, because a target of this program takes the first offered format
    // it can use: objects before LM text, and LM text before pictures.
    if (AsDocument(*window))
        data->AddFormat(NativeDragFormat());
    data->AddFormat(ArtworkDragFormat());
    if (view) {
        data->AddFormat(CF_METAFILEPICT);
        data->AddFormat(CF_DIB);
    }
    data->FInit([this](uint16_t format) { return RenderDragFormat(format); });

    const IntRect rect = SelectionRect();
    // This is the distance from the selection's centre to the press, so that a drop can put the
    // centre back in the same place under the pointer. With a selection from 100 to 200 and a
    // press at 180, it is 30.
    pressOffset = {press.x - ((rect.left + rect.right) >> 1), press.y - ((rect.top + rect.bottom) >> 1)};
    if (view)
        tracking = InWindowDrag::PrepareDrag(*view, press, pressDepth, depthOnly);

    const ScopedValue isSource(source, this);
    uint32_t effect = DROPEFFECT_NONE; // whatever the target has done, the selection stays here
    DoDragDrop(data.get(), Held<DropSource>(new DropSource).get(), DROPEFFECT_COPY | DROPEFFECT_MOVE, &effect);
    // Another program may keep the data object, whose renderer points to this helper, so the
    // renderer is removed before returning.
    data->FInit(nullptr);
    EndDrag();
    // The command is taken out, so that the next drag doesn't return it again.
    return std::exchange(commit, nullptr);
}

IntRect DragDropHelper::SelectionRect() const
{
    // The rectangle has to be in the same coordinates as the press, since StartDrag subtracts one
    // from the other.
    if (list)
        return list->SelectedRowsBounds();
    if (const DocumentWindow* const document = AsDocument(*view))
        return document->scene->GetScreenRect(*document->cameraMapping, true);
    return view->GetArtwork()->children.GetBoundsInView(*view->viewMapping, true, nullptr);
}

// Keys have come and gone without the window seeing them.
void DragDropHelper::EndDrag()
{
    // This can run twice for one drag, from a drop in another window and again from StartDrag, so
    // it has to cope with tracking that is already gone.
    tracking.reset();
    if (!view)
        return;
    const IntPoint pointer = view->ScreenToView(GetCursorPoint());
    view->UpdateTemporaryTool(pointer.x, pointer.y, HeldToolKeys());
}

// Another program may ask while the drag goes on. It gets the selection as it was, not where it left the view.
void* DragDropHelper::RenderDragFormat(uint16_t format)
{
    // The window or its selection may have gone since the drag began, so both are looked up at
    // each request.
    ViewWindow* const window = ShownWindow();
    if (!window || !window->HasSelection())
        return nullptr;
    if (tracking)
        tracking->GoBack();
    if (format == NativeDragFormat())
        return AsDocument(*window) ? RenderNativeDragData(*AsDocument(*window)) : nullptr;
    if (format == ArtworkDragFormat())
        return RenderLMDragData(*window);
    return IsPictureFormat(format) ? RenderImageDragData(*window, format) : nullptr;
}
