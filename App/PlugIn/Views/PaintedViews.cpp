#include "App/PlugIn/Views/PaintedViews.h"

#include "App/Art/SavedGState.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "App/Views/Feedback/HitTestPort.h"

namespace {

using PaintTest = bool (ArtList::*)(HitPort& port, const Point2D& point, BaseObject** hit);

bool HitPaint(ViewWindow& window, PaintTest test, const IntPoint& point, BaseObject*& hit)
{
    ArtList* const art = window.GetArtList();
    if (!window.gfxPort || !art || !window.GetArtworkAttributes())
        return false;
    const OnScreen open(*window.viewPort);
    HitTestPort port(*window.gfxPort, *window.GetArtworkAttributes());
    const SavedGState saved(port);
    port.SetTestRect(point);
    port.ClipRect(window.GetClientRect());
    port.SetMatrix(window.viewMapping->GetMatrix());
    return (art->*test)(port, window.viewMapping->DeviceToPage(point), &hit);
}

// In a parallel projection the depth makes no difference to a drag.
Vector3 PointOn(const BaseObject& hit, Camera& camera, const Point2D& onPage)
{
    Vector3 point;
    bool isFound = false;
    if (camera.IsPerspective() && hit.GetType() == kTypePatMesh)
        isFound = static_cast<const PatMesh&>(hit).PickPoint(camera, onPage, point);
    else if (camera.IsPerspective() && hit.GetTypeCategory() == kCategorySurface3D)
        isFound = static_cast<const FlatSurface&>(hit).DepthUnderPoint(camera, onPage, point);
    return isFound ? point : Vector3(onPage.x, onPage.y, 0);
}

bool BuiltinViewTypeDRender(DocumentWindow& document)
{
    document.FreeArtwork();
    document.renderLevel = kFullRenderLevel;
    document.needsRender = true;
    return RunDocumentOperation(document);
}

} // namespace

int BuiltinViewerHandlerB::HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint)
{
    if (const int answer = HitOutlines(point, hit, hitPoint))
        return answer;
    return HitPaint(window, &ArtList::HitTestWithPortTopmostAll, point, hit);
}

BuiltinViewTypeHandlerD::BuiltinViewTypeHandlerD(ViewHandlerAdapter& view) : ViewTypeHandler(view)
{
    renderProc = Slot([](ViewHandlerAdapter& handlers, const IntRect*) {
        return BuiltinViewTypeDRender(*handlers.GetWindow().GetDocument());
    });
}

int BuiltinViewTypeHandlerD::HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint)
{
    if (sceneDirty) // the faces may name surfaces that are gone
        return HitOutlines(point, hit, hitPoint);
    if (!HitPaint(window, &ArtList::HitTestWithPortAll, point, hit))
        return 0;
    hitPoint = PointOn(*hit, document->GetCamera(), window.viewMapping->DeviceToPage(point));
    return 1;
}
