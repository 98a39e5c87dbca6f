/*
 * Projects points, lines and curves of the scene onto the page, and draws or tests them there. The
 * hit tests search the flat picture for a parameter, then use it to recover a place with depth.
 * Outlines are handled edge by edge with the same functions.
 */
#include "App/Scene/Paths/CurveInView.h"

#include "App/Geometry/View/CameraMapping.h"

Vector3 Seen(const Camera& camera, const Vector3& point)
{
    Vector3 seen;
    camera.WorldToScreen(point, seen);
    return seen;
}

Point2D OnPage(const Camera& camera, const Vector3& point)
{
    return Point2DFromPoint3D(Seen(camera, point));
}

Bezier2D OnPage(const Camera& camera, const Bezier3D& curve)
{
    // Projecting the control points is exact without perspective; with it, the result only
    // approximates the picture of the curve.
    return {OnPage(camera, curve.p0), OnPage(camera, curve.p1), OnPage(camera, curve.p2), OnPage(camera, curve.p3)};
}

bool HitTestCurve(const CameraMapping& mapping, const Bezier3D& curve, const Point2D& pagePoint, Vector3& hitPoint)
{
    float t;
    if (!mapping.HitBezier(pagePoint, OnPage(mapping.camera, curve), t))
        return false;
    // The parameter comes from the flat curve but is applied to the curve in space, which supplies
    // the depth.
    hitPoint = Seen(mapping.camera, curve.PointAt(t));
    return true;
}

bool HitTestLine(const CameraMapping& mapping, const Vector3& from, const Vector3& to, const Point2D& pagePoint,
                 Vector3& hitPoint)
{
    float t;
    if (!mapping.HitSegmentParam(pagePoint, Point2DFromPoint3D(from), Point2DFromPoint3D(to), t))
        return false;
    // Both ends carry their depth as z, so t = 0.25 between depths 100 and 200 answers 125.
    hitPoint = Interpolate(from, to, t);
    return true;
}

void DrawPointMark(CameraMapping& mapping, const Vector3& point, bool locked)
{
    const Camera& camera = mapping.camera;
    const Vector3 seen = camera.ToViewSpace(point);
    // Compared in view space, before the projection, which has no meaningful result at or behind
    // the eye.
    if (seen.z >= camera.GetNear())
        mapping.DrawHandle(Point2DFromPoint3D(camera.Project(seen)), true, locked, false);
}

void DrawOutline(CameraMapping& mapping, std::span<const Vector3> corners)
{
    for (std::size_t i = 0; i < corners.size(); i++)
        mapping.DrawLine3D(corners[i], corners[(i + 1) % corners.size()]);
}

bool HitTestOutline(const CameraMapping& mapping, std::span<const Vector3> corners, const Point2D& pagePoint,
                    Vector3& hitPoint)
{
    if (corners.empty())
        return false;
    Vector3 from = Seen(mapping.camera, corners[0]);
    // Runs one past the last corner to test the closing edge: with four corners, i = 4 leads back
    // to corner 0.
    for (std::size_t i = 1; i <= corners.size(); i++) {
        const Vector3 to = Seen(mapping.camera, corners[i % corners.size()]);
        if (HitTestLine(mapping, from, to, pagePoint, hitPoint))
            return true;
        from = to;
    }
    return false;
}

bool EdgesMeetRect(const Camera& camera, std::span<const Vector3> corners, const Rect2D& pageRect)
{
    Point2D from;
    for (std::size_t i = 0; i < corners.size(); i++) {
        const Point2D to = OnPage(camera, corners[i]);
        // At i = 0 there is no previous corner, so the first one is tested only as a point.
        if (pageRect.Contains(to) || (i > 0 && pageRect.SegmentHits(from, to)))
            return true;
        from = to;
    }
    return false;
}
