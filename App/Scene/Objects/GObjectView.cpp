/*
 * Draws, hits and selects an object in a view by handing the work to its surfaces. Each method
 * first turns away what is hidden, then a guard puts the object's matrix into the camera while the
 * surfaces are asked.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/GObject.h"

int GObject::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    if (IsLeftOutOfDrawing(drawFlags) || IsBeforeNearPlane(view.camera))
        return 0;
    const ModelMatrixGuard placed(view.camera, matrix);
    return FirstAnswer(surfaces, [&](Surface3D& surface) { return surface.DrawInView(view, drawFlags); });
}

int GObject::DrawSelection(CameraMapping& view)
{
    if (!IsSelected() || IsHidden() || IsBeforeNearPlane(view.camera))
        return 0;
    const ModelMatrixGuard placed(view.camera, matrix);
    return FirstAnswer(surfaces, [&](Surface3D& surface) { return surface.DrawSelection(view); });
}

bool GObject::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    // Cleared before the first return, so that a hidden object leaves no earlier hit behind.
    if (hit)
        *hit = nullptr;
    if (IsHidden())
        return false;
    const ModelMatrixGuard placed(view.camera, matrix);
    return FirstAnswer(surfaces, [&](Surface3D& surface) { return surface.HitTest(view, point, hit, hitPoint); });
}

bool GObject::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    if (IsHidden())
        return false;
    // Taken before the surfaces change, since the toggling below depends on the state before.
    const bool wasFullySelected = IsFullySelected();
    const ModelMatrixGuard placed(view.camera, matrix);
    bool isHit = false;
    // Every surface has to be asked, as each may change its selection; stopping at the first hit
    // would leave the rest out.
    for (Surface3D* surface : surfaces)
        isHit |= surface->SelectInRect(view, rect, mode);
    if (!isHit)
        return false;
    // Toggling deselects only what was wholly selected before; a partly selected object becomes
    // wholly selected.
    if (mode != kModeSelectSurface && mode != kModeToggleSurface)
        Select(!(wasFullySelected && (mode == kModeToggleGroup || mode == kModeToggleObject)), 0);
    ChildSelectionChanged(kModeRecount, nullptr);
    return true;
}
