#pragma once

#include "App/Geometry/Vector3.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/ViewMapping.h"

class BBox3D;
class Bezier3D;

// The mapping of a window that shows the scene: it projects world points onto the page through a
// camera of its own, whose viewport is always the page.
class CameraMapping : public ViewMapping {
public:
    CameraMapping(DrawingPortBase* port, const Camera& camera); // copies the camera

    void SetPageRect(const Point2D& min, const Point2D& max) override;

    void DrawLine3D(const Vector3& p1, const Vector3& p2); // clipped at the near plane
    void DrawCurve3D(const Bezier3D& curve);

    Rect2D BoxToPageRect(const BBox3D& box) const;    // where the camera shows it
    IntRect BoxToDeviceRect(const BBox3D& box) const; // with a margin of 3 pixels
    // How far the box must move to have its centre shown in the middle of the port, or at the pixel,
    // at the depth of the camera's target.
    Vector3 CentreOffset(const BBox3D& box) const;
    Vector3 PointOffset(const BBox3D& box, const Point2D& device) const;

    Camera camera;

private:
    Vector3 OffsetTo(const IntPoint& device, const BBox3D& box) const;
};
