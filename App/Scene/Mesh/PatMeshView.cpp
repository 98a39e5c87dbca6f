/*
 * Draws a mesh and answers hits by asking its patches in the order of the grid. Drawing polls as
 * it goes, and a nonzero answer ends it and is passed on unchanged. The tests stop at the first
 * patch that is hit.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/System/BusyTicker.h"

#include <algorithm>

int PatMesh::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    BBox3D seen = GetBounds();
    seen.Transform(view.camera.GetViewMatrix());
    if (seen.ClassifyCameraDepth(view.camera) == kDepthBehindNear)
        return 0;
    for (const BezierPatch* patch : Patches()) {
        if (const int stop = BusyTickerPoll())
            return stop;
        patch->DrawWireframe(view, true);
    }
    return (drawFlags & kDrawMappedArt) && CountArt(0) != 0 ? DrawMappedArt(view) : 0;
}

int PatMesh::DrawSelection(CameraMapping& view)
{
    if (!IsSelected())
        return 0;
    for (const BezierPatch* patch : Patches())
        if (const int stop = patch->DrawMarks(view, IsLocked()))
            return stop;
    return 0;
}

bool PatMesh::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    // That need not be the patch nearest to the eye.
    const bool isHit =
        std::ranges::any_of(Patches(), [&](const BezierPatch* patch) { return patch->HitTest(view, point, hitPoint); });
    if (hit)
        *hit = isHit ? this : nullptr;
    return isHit;
}

bool PatMesh::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    // The order matters: without a hit, SelectAfterHit isn't reached and the selection stays as it
    // is. After one, its answer is the result.
    return std::ranges::any_of(Patches(),
                               [&](const BezierPatch* patch) { return patch->IntersectsRect(view, rect); }) &&
           SelectAfterHit(mode);
}
