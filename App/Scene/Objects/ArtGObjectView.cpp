/*
 * Draws flat artwork in a view, marks its corners, and finds it by point or by rectangle. Each of
 * these first turns away what it has nothing to do for, then sets the object's matrix as the
 * camera's model matrix, so that frame and artwork can be given in their own flat coordinates. The
 * guard puts the former matrix back at every return.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Paths/CurveInView.h"

static void SetPen(CameraMapping& view, PenPattern pattern)
{
    if (view.Port())
        view.Port()->SetPenPattern(pattern);
}

int ArtGObject::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    if (IsLeftOutOfDrawing(drawFlags) || Bounds().IsPoint() || !GetEffectiveArt() || IsBeforeNearPlane(view.camera))
        return 0;
    const ModelMatrixGuard placed(view.camera, matrix);
    SetPen(view, kPenSolid);
    if (const int interruption = GetEffectiveArt()->DrawThroughCameraAll(view, kDrawAll))
        return interruption;
    SetPen(view, kPenGray);
    DrawOutline(view, GetFrame());
    SetPen(view, kPenSolid);
    return 0;
}

int ArtGObject::DrawSelection(CameraMapping& view)
{
    if (!IsSelected() || IsHidden() || IsPoint())
        return 0;
    const ModelMatrixGuard placed(view.camera, matrix);
    for (const Vector3& corner : GetFrame())
        DrawPointMark(view, corner, IsLocked());
    return 0;
}

bool ArtGObject::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    if (hit)
        *hit = nullptr;
    if (IsHidden() || !GetEffectiveArt())
        return false;
    const ModelMatrixGuard placed(view.camera, matrix);
    // The frame is tried before the artwork, and a hit on either answers the whole object, never a
    // part.
    if (!HitTestOutline(view, GetFrame(), point, hitPoint) &&
        !GetEffectiveArt()->HitTestInView(view, point, nullptr, hitPoint))
        return false;
    if (hit)
        *hit = this;
    return true;
}

bool ArtGObject::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    if (IsHidden() || IsPoint())
        return false;
    const ModelMatrixGuard placed(view.camera, matrix);
    const auto [c0, c1, c2, c3] = GetFrame();
    // The first corner is repeated to close the fourth edge. A rectangle lying wholly inside the
    // frame meets no edge, so the artwork is asked as well.
    if (!EdgesMeetRect(view.camera, std::array{c0, c1, c2, c3, c0}, rect) &&
        !GetEffectiveArt()->SelectInViewRect(view, rect, kModeRecount))
        return false;
    Select(1, IsToggleMode(mode));
    ChildSelectionChanged(kModeRecount, nullptr);
    return true;
}
