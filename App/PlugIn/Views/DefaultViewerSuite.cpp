/*
 * Gives plug-ins the host's default view behaviour, so that a view of their own can hand calls on
 * to it. Most entries pass straight to the view's ViewTypeHandler; the functions at the top serve
 * those that must first convert arguments or choose a target. The last entries work on the window
 * behind the view instead, on its artwork and its drawing target.
 */
#include "App/Art/Command.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/PlugIn/Views/HandlerSlot.h"
#include "App/PlugIn/Views/ViewSuites.h"

namespace {

int HitTest(ViewTypeHandler& handler, const IntPoint& point, ZVObject*& object, Vector3* hitPoint)
{
    BaseObject* hit = nullptr;
    // Takes the hit position when the plug-in has not asked for it, because the handler needs
    // somewhere to write.
    Vector3 unwanted;
    const int answer = handler.HitTest(point, hit, hitPoint ? *hitPoint : unwanted);
    // On a miss the object is set to null, whatever the handler may have left in hit.
    object = answer ? ToFace(hit) : nullptr;
    return answer;
}

bool DrawFrameInto(ViewTypeHandler& handler, int32_t frameTarget, void* target)
{
    // Owns the bitmap made for a device context until the drawing is done. A pixel world belongs
    // to the plug-in and is not put here.
    std::unique_ptr<OffscreenBitmap> wrapped;
    PixelMap* world = nullptr;
    if (frameTarget == kZVFrameIntoPixelWorld) {
        world = FromFace<PixelMap>(static_cast<ZVPixelWorld*>(target));
    } else if (frameTarget == kZVFrameIntoContext) {
        wrapped.reset(NewOffscreenBitmapCopy(static_cast<DeviceContext>(target)));
        world = wrapped.get();
    }
    // Any other kind of target leaves world null, and nothing is drawn. The cast relies on the
    // plug-in's pixel world being an OffscreenBitmap.
    if (world)
        handler.DrawFrameInto(static_cast<OffscreenBitmap&>(*world));
    // True means that there was a target, not that the drawing succeeded.
    return world;
}

int ForEachArt(ViewWindow& window, ZVVisitor<ZVObject> visit, void* reference)
{
    const ArtList* const list = window.GetArtList();
    // Nothing to visit, or nobody to visit it, answers 1.
    if (!list || list->IsEmpty() || !visit)
        return 1;
    // Copies the plug-in's function and reference, and turns each piece of artwork into the
    // plug-in's type before the call.
    const ArtVisitor visitor = [=](Art& art) { return visit(ToFace(&art), reference); };
    return list->FirstAnswer([&](Art& art) { return art.ForEachOfType(visitor, 0); });
}

bool AddArt(ViewWindow& window, Art& art)
{
    const bool isDocument = window.GetResourceId() == kDocumentWindowId;
    // A document window gets a new list for each piece added, while other windows extend the list
    // they already have.
    ArtList* const list = isDocument ? window.GetDocument()->NewArtList() : window.GetArtList();
    // Append answers 0 on success.
    return list && list->Append(&art) == 0;
}

} // namespace

const ZVDefaultViewerSuite kZVDefaultViewer = {
    .CreateHandler = kCreateHandler<ViewTypeHandler>,
    .DisposeHandler = Slot<1>([](ViewHandlerAdapter& view) {
        // Drops the handler but leaves the entry in place. A view without a current entry is
        // answered as a success too.
        if (ViewHandlerAdapter::Entry* const entry = view.CurrentEntry())
            entry->handler.reset();
        return true;
    }),
    .Activate = HandlerSlot([](ViewTypeHandler& handler) { return handler.Activate(); }),
    .Deactivate = HandlerSlot([](ViewTypeHandler& handler) { handler.Deactivate(); }),
    .Resize = HandlerSlot(
        [](ViewTypeHandler& handler, int32_t width, int32_t height) { return handler.Resize(width, height); }),
    .HitTest = HandlerSlot([](ViewTypeHandler& handler, int32_t x, int32_t y, ZVObject*& object, Vector3* hitPoint) {
        return HitTest(handler, {x, y}, object, hitPoint);
    }),
    .CommandDone = HandlerSlot([](ViewTypeHandler& handler, const Command& command) { handler.CommandDone(command); }),
    .Draw = HandlerSlot([](ViewTypeHandler& handler, const IntRect& rect) { return handler.Draw(rect); }),
    .BeginTracking = HandlerSlot([](ViewTypeHandler& handler) { handler.BeginTracking(); }),
    .EndTracking = HandlerSlot([](ViewTypeHandler& handler) { handler.EndTracking(); }),
    .TrackCommand =
        HandlerSlot([](ViewTypeHandler& handler, const Command& command, intptr_t) { handler.TrackCommand(command); }),
    .DrawFrameInto = HandlerSlot([](ViewTypeHandler& handler, const IntRect*, int32_t frameTarget, void* target) {
        // The rectangle is not used; the handler receives just the target.
        return DrawFrameInto(handler, frameTarget, target);
    }),
    .RefreshMarks = HandlerSlot([](ViewTypeHandler& handler) { handler.RefreshMarks(); }),
    .Present =
        HandlerSlot([](ViewTypeHandler& handler, const IntRect& rect, int32_t force) { handler.Present(rect, force); }),
    .ClearMarks = HandlerSlot([](ViewTypeHandler& handler) { handler.ClearMarks(); }),
    .GetRenderProc = Slot([](ViewHandlerAdapter* view, ZVDrawProc& procedure) {
        // The view is taken by pointer, not by reference, so that the procedure is set to null
        // even when there is no view. The answer tells a missing handler from one that has no
        // procedure.
        const ViewTypeHandler* const handler = view ? view->CurrentHandler() : nullptr;
        procedure = handler ? handler->renderProc : nullptr;
        return handler != nullptr;
    }),
    .SetRenderProc =
        HandlerSlot([](ViewTypeHandler& handler, ZVDrawProc procedure) { handler.renderProc = procedure; }),
    .ForEachArt = Slot<1>([](ViewHandlerAdapter& view, ZVVisitor<ZVObject> visit, void* reference) {
        return ForEachArt(view.GetWindow(), visit, reference);
    }),
    .AddArt = Slot([](ViewHandlerAdapter& view, Art& art) { return AddArt(view.GetWindow(), art); }),
    .GetDrawTarget =
        Slot([](ViewHandlerAdapter& view) -> PixelMap* { return view.GetWindow().viewPort->GetDrawTarget(); }),
    .SetDrawTarget = Slot<1>([](ViewHandlerAdapter& view, PixelMap* world) {
        // A null world is passed on to the view port. Any other must be an OffscreenBitmap, as the
        // cast does not check.
        view.GetWindow().viewPort->SetDrawTarget(static_cast<OffscreenBitmap*>(world));
        return true;
    }),
};
