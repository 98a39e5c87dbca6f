#include "App/Scene/Paths/CurveInView.h"

#include "App/Geometry/View/CameraMapping.h"

Point2D OnPage(const Camera& camera, const Vector3& point)
{
    Vector3 seen;
    camera.WorldToScreen(point, seen);
    return Point2DFromPoint3D(seen);
}

Bezier2D OnPage(const Camera& camera, const Bezier3D& curve)
{
    return {OnPage(camera, curve.p0), OnPage(camera, curve.p1), OnPage(camera, curve.p2), OnPage(camera, curve.p3)};
}

bool HitTestCurve(const CameraMapping& mapping, const Bezier3D& curve, const Point2D& pagePoint, Vector3& hitPoint)
{
    float t;
    if (!mapping.HitBezier(pagePoint, OnPage(mapping.camera, curve), t))
        return false;
    mapping.camera.WorldToScreen(curve.PointAt(t), hitPoint);
    return true;
}

void DrawPointMark(CameraMapping& mapping, const Vector3& point, bool locked)
{
    const Camera& camera = mapping.camera;
    const Vector3 seen = camera.ToViewSpace(point);
    if (seen.z >= camera.GetNear())
        mapping.DrawHandle(Point2DFromPoint3D(camera.Project(seen)), true, locked, false);
}
