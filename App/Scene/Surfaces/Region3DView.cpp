/*
 * Draws a region in a view, tests its contours against points and rectangles, and finds the depth
 * of its plane under a point of the page. Most of this asks one question of the outline and then
 * of each hole, and stops at the first nonzero answer. Depending on the question, that answer
 * means a hit, a failure or an interruption. Mapped art is drawn after the contours, and only if
 * none of them was interrupted.
 */
#include "App/Art/Paths/PortPath.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "App/System/BusyTicker.h"

// Asks the outline, then the holes.
template<class Question>
static auto FirstAnswerOfContours(const Region3D& region, Question question)
{
    const auto answer = question(region.outline);
    return answer ? answer : FirstAnswer(region.holes, question);
}

int Region3D::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    // The ticker is asked before each contour, so an interruption comes between contours and
    // leaves those already drawn.
    const int interruption = FirstAnswerOfContours(*this, [&](const Path3D& contour) {
        const int timeIsUp = BusyTickerPoll();
        if (!timeIsUp)
            contour.DrawThroughMapping(view);
        return timeIsUp;
    });
    return interruption ? interruption : DrawMappedArt(view, drawFlags);
}

int Region3D::EmitOutlines(const Camera& camera, GfxPort& port) const
{
    return FirstAnswerOfContours(*this, [&](const Path3D& contour) {
        // Projecting changes a path in place, so a clone is projected and the region stays in view
        // space.
        const std::unique_ptr<Path3D> seen(contour.Clone());
        Path2D picture;
        if (!seen || seen->Project(camera) || seen->ToPath2D(picture))
            return 1;
        EmitPathToPort(picture, port);
        return 0;
    });
}

int Region3D::DrawSelection(CameraMapping& view)
{
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (!IsSelected())
        return 0;
    outline.DrawMarksThroughCamera(view, IsLocked());
    for (const Path3D* hole : holes)
        hole->DrawMarksThroughCamera(view, IsLocked());
    return 0;
}

bool Region3D::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    // The search ends at the first contour hit, so no later contour can overwrite the hit point.
    const bool isHit = FirstAnswerOfContours(
        *this, [&](const Path3D& contour) { return contour.HitTestThroughCamera(view, point, hitPoint, nullptr); });
    if (hit)
        *hit = isHit ? this : nullptr;
    return isHit;
}

bool Region3D::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    // The selection changes only after a contour has met the rectangle, as && skips SelectAfterHit
    // otherwise.
    return FirstAnswerOfContours(*this,
                                 [&](const Path3D& contour) { return contour.RectTestThroughCamera(view, rect); }) &&
           SelectAfterHit(mode);
}

// Neighbouring anchors may lie on one line, so the plane is spanned by the frame's edges, turned away from the eye.
bool Region3D::DepthUnderPoint(Camera& camera, const Point2D& point, Vector3& out) const
{
    const ModelMatrixGuard placed(camera, owner ? owner->GetMatrix() : Matrix4());
    // One anchor beyond the near plane is enough to place the plane. An outline without elements
    // has none to offer and gives false.
    for (int32_t i = 0; i < outline.knots.Count(); i++) {
        const Vector3 anchor = camera.ToViewSpace(outline.GetAnchor(i));
        if (anchor.z <= camera.GetNear())
            continue;
        const MapFrame seen = GetFrame().Transformed(camera.GetViewMatrix());
        // Keeps both extra points at least as deep as the anchor, hence beyond the near plane too.
        // With the anchor at z = 10 and an edge of z = -30, adding would give -20, while
        // subtracting gives 40 and stays in the same plane.
        const auto beyond = [&](const Vector3& edge) { return edge.z < 0 ? anchor - edge : anchor + edge; };
        out = PointOfPlaneUnder(camera, {beyond(seen.Across()), anchor, beyond(seen.Up())}, point);
        return true;
    }
    return false;
}
