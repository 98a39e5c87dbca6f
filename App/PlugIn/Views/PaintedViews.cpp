/*
 * Answers clicks in two viewers that show painted art. The first tries the outlines and then the
 * paint; the second searches the art list and uses the document's camera to give the object it
 * finds a point with depth. Both look for paint through HitPaint. The second also brings its own
 * render procedure, which discards the artwork and has the document make it again.
 */
#include "App/PlugIn/Views/PaintedViews.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Geometry/Plane.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "App/Views/Feedback/HitTestPort.h"

#include <algorithm>

namespace {

using PaintTest = bool (ArtList::*)(HitPort& port, const Point2D& point, BaseObject** hit);

// Runs the same test twice, first for what lies exactly at the point and then with neighbours
// allowed, so that a near miss can't win over a direct hit. The answer is false at once when the
// window lacks a port, an art list or artwork attributes.
bool HitPaint(ViewWindow& window, PaintTest test, const IntPoint& point, BaseObject*& hit)
{
    ArtList* const art = window.GetArtList();
    if (!window.gfxPort || !art || !window.GetArtworkAttributes())
        return false;
    ViewHitTest open(window, point);
    const Point2D onPage = window.viewMapping->DeviceToPage(point);
    if ((art->*test)(open.port, onPage, &hit))
        return true;
    open.port.takesNeighbours = true; // nothing lies at the point itself
    return (art->*test)(open.port, onPage, &hit);
}

// Where its plane is seen under the point; false when a corner lies before the near plane.
bool DepthOfFlatArt(const ArtGObject& art, Camera& camera, const Point2D& onPage, Vector3& point)
{
    const ModelMatrixGuard placed(camera, art.GetMatrix());
    const std::array<Vector3, 4> frame = art.GetFrame();
    Vector3 seen[3];
    for (int corner = 0; corner < 3; ++corner)
        if (camera.WorldToScreen(frame[corner], seen[corner]) != 0)
            return false;
    // Three corners are enough to fix the plane. It is solved for z at the clicked x and y, in the
    // same screen space that the corners were projected to.
    point = {onPage.x, onPage.y, static_cast<float>(Plane(seen[0], seen[1], seen[2]).SolveZ(onPage.x, onPage.y))};
    return true;
}

// The type is tested before each cast. Other kinds of objects answer false, for which PointOn uses
// a depth of 0.
bool FindDepth(const BaseObject& hit, Camera& camera, const Point2D& onPage, Vector3& point)
{
    if (hit.GetType() == kTypeArtGObject)
        return DepthOfFlatArt(static_cast<const ArtGObject&>(hit), camera, onPage, point);
    if (hit.GetType() == kTypePatMesh)
        return static_cast<const PatMesh&>(hit).PickPoint(camera, onPage, point);
    return hit.GetTypeCategory() == kCategorySurface3D &&
           static_cast<const FlatSurface&>(hit).DepthUnderPoint(camera, onPage, point);
}

// A solid that is taken at the stroke around it has no depth there.
Vector3 PointOn(const BaseObject& hit, Camera& camera, const Point2D& onPage)
{
    Vector3 point;
    if (!FindDepth(hit, camera, onPage, point))
        return {onPage.x, onPage.y, 0};

    // The plane of a face that is seen from its edge is far away already where the face is just missed.
    const bool isSurface = hit.GetTypeCategory() == kCategorySurface3D;
    // A surface is held to the bounds of the whole object that owns it, not to its own.
    BBox3D seen = (isSurface ? *static_cast<const Surface3D&>(hit).owner : static_cast<const Object3D&>(hit)).Bounds();
    seen.Transform(camera.GetViewMatrix());
    // Bounds that reach the near plane can't be projected, so the depth then stays as found.
    // Otherwise it is limited to the object's range: if that is 0.4 to 0.6 on the screen and the
    // plane gives 3.0, the result is 0.6.
    if (seen.min.z > camera.GetNear())
        point.z = std::clamp(point.z, camera.Project({0, 0, seen.min.z}).z, camera.Project({0, 0, seen.max.z}).z);
    return point;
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
    // A hit on the paint leaves `hitPoint` as it is.
    return HitPaint(window, &ArtList::HitTestWithPortTopmostAll, point, hit);
}

BuiltinViewTypeHandlerD::BuiltinViewTypeHandlerD(ViewHandlerAdapter& view) : ViewTypeHandler(view)
{
    // The lambda captures nothing: it gets the adapter with each call, and finds the document
    // through that one's window.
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
