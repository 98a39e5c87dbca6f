/*
 * Takes world-space lines, curves and boxes through the mapping's own camera and onto the page.
 * Lines pass into view space first, are cut at the near distance there, and only then are
 * projected. SetPageRect passes the page size on to the camera, as the projection depends on both
 * agreeing. The offset methods run the other way, from a pixel to the page and back into the
 * scene.
 */
#include "App/Geometry/View/CameraMapping.h"

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/NearClip.h"

namespace {

constexpr int16_t kBoxMargin = 3; // pixels

} // namespace

CameraMapping::CameraMapping(DrawingPortBase* port, const Camera& source) : ViewMapping(port), camera(source)
{
    // Without a port the copied camera keeps the viewport it came with.
    if (!port)
        return;
    const IntRect& rect = port->PortRect();
    CameraMapping::SetPageRect(
        {0, 0}, {static_cast<float>(rect.right - rect.left), static_cast<float>(rect.bottom - rect.top)});
}

void CameraMapping::SetPageRect(const Point2D& min, const Point2D& max)
{
    ViewMapping::SetPageRect(min, max);
    camera.SetViewportSize(max.x - min.x, max.y - min.y);
}

void CameraMapping::DrawLine3D(const Vector3& p1, const Vector3& p2)
{
    // The cut must come before Project, which has no picture for points nearer than that. In
    // parallel projection GetNear is minus infinity, so no finite point is too near.
    Vector3 from = camera.ToViewSpace(p1);
    Vector3 to = camera.ToViewSpace(p2);
    if (ClipLineAtNear(from, to, camera.GetNear()))
        DrawLine(Point2DFromPoint3D(camera.Project(from)), Point2DFromPoint3D(camera.Project(to)));
}

void CameraMapping::DrawCurve3D(const Bezier3D& curve)
{
    // SplitForProjection must not return more than four pieces, as the array has no room for
    // others.
    Bezier3D pieces[4];
    const int count = SplitForProjection(curve, camera.IsPerspective(), pieces);
    for (int i = 0; i < count; i++)
        pieces[i].DrawThroughCamera(*this);
}

Rect2D CameraMapping::BoxToPageRect(const BBox3D& box) const
{
    BBox3D seen = box;
    seen.ProjectThroughCamera(camera);
    return {Point2DFromPoint3D(seen.min), Point2DFromPoint3D(seen.max)};
}

IntRect CameraMapping::BoxToDeviceRect(const BBox3D& box) const
{
    return PageRectToDevice(BoxToPageRect(box), kBoxMargin);
}

Vector3 CameraMapping::CentreOffset(const BBox3D& box) const
{
    return OffsetTo(PortCentre(), box);
}

Vector3 CameraMapping::PointOffset(const BBox3D& box, const Point2D& device) const
{
    return OffsetTo({SaturatingInt(std::round(device.x)), SaturatingInt(std::round(device.y))}, box);
}

Vector3 CameraMapping::OffsetTo(const IntPoint& device, const BBox3D& box) const
{
    // A page point needs a depth to lead back to one point in the scene, so it borrows that of the
    // camera's target. If the pixel leads to (5, 0, 0) and the box's centre is (2, 0, 0), the
    // answer is (3, 0, 0).
    Vector3 target;
    camera.WorldToScreen(camera.GetTarget(), target);
    const Point2D page = DeviceToPage(device);
    return camera.ScreenToWorld({page.x, page.y, target.z}) - box.GetCenter();
}
