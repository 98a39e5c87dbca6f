/*
 * Draws a polygon in a view, tests its edges against points and rectangles, and finds the depth of
 * its plane under a point of the page. DrawInView draws the edges before the mapped art, whose
 * clipping rests on EmitOutlines. EmitOutlines takes the vertices as already in view space,
 * whereas DepthUnderPoint brings them there itself. A nonzero answer from the ticker ends a
 * drawing method at once.
 */
#include "App/Art/Paths/PortPath.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Paths/CurveInView.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/System/BusyTicker.h"

#include <utility>

int Polygon3D::DrawInView(CameraMapping& view, uint32_t drawFlags)
{
    BBox3D box = GetBounds();
    box.Transform(view.camera.GetViewMatrix());
    // The count is tested as well, because the box of an empty polygon is still a point and could
    // pass for visible.
    if (vertexCount == 0 || box.ClassifyCameraDepth(view.camera) == kDepthBehindNear)
        return 0;
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    DrawOutline(view, Vertices());
    return DrawMappedArt(view, drawFlags);
}

// Only what lies beyond the near plane has a picture.
int Polygon3D::EmitOutlines(const Camera& camera, GfxPort& port) const
{
    Path2D outline;
    bool isStarted = false;
    for (int32_t i = 0; i < vertexCount; i++) {
        // Copies, because clipping moves the ends onto the near plane.
        Vector3 from = vertices[i];
        Vector3 to = vertices[(i + 1) % vertexCount];
        if (!ClipLineAtNear(from, to, camera.GetNear()))
            continue;
        if (!std::exchange(isStarted, true))
            outline.start = Point2DFromPoint3D(camera.Project(from));
        // Both ends are added, not just the second. Where a vertex is cut off, one edge stops at A
        // on the near plane and the next starts at B, and the segment from A to B closes the gap.
        for (const Vector3& end : {from, to})
            if (outline.AppendNew(new LineSegment2D(Point2DFromPoint3D(camera.Project(end)))))
                return 1;
    }
    EmitPathToPort(outline, port);
    return 0;
}

int Polygon3D::DrawSelection(CameraMapping& view)
{
    if (const int timeIsUp = BusyTickerPoll())
        return timeIsUp;
    if (IsSelected())
        for (const Vector3& vertex : Vertices())
            DrawPointMark(view, vertex, IsLocked());
    return 0;
}

bool Polygon3D::HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint)
{
    const bool isHit = HitTestOutline(view, Vertices(), point, hitPoint);
    if (hit)
        *hit = isHit ? this : nullptr;
    return isHit;
}

bool Polygon3D::SelectInRect(CameraMapping& view, const Rect2D& rect, int mode)
{
    return EdgesMeetRect(view.camera, Vertices(), rect) && SelectAfterHit(mode);
}

bool Polygon3D::DepthUnderPoint(Camera& camera, const Point2D& point, Vector3& out) const
{
    const ModelMatrixGuard placed(camera, owner ? owner->GetMatrix() : Matrix4());
    // Looks for one vertex beyond the near plane. Its neighbours may lie before that plane, and
    // clipping slides them along their edges, which keeps them in the polygon's plane.
    for (int32_t i = 0; HasFrame() && i < vertexCount; i++) {
        Vector3 corner = camera.ToViewSpace(vertices[i]);
        if (corner.z <= camera.GetNear())
            continue;
        // Adding the count keeps the index from going negative: of five vertices, the one before
        // vertex 0 is (0 + 4) % 5 = 4.
        Vector3 before = camera.ToViewSpace(vertices[(i + vertexCount - 1) % vertexCount]);
        Vector3 after = camera.ToViewSpace(vertices[(i + 1) % vertexCount]);
        ClipLineAtNear(before, corner, camera.GetNear());
        ClipLineAtNear(corner, after, camera.GetNear());
        out = PointOfPlaneUnder(camera, {before, corner, after}, point);
        return true;
    }
    return false;
}
