/*
 * Draws, marks and hit-tests outlines given by their corners in space. Drawing leaves the
 * projection to the view, while the tests project the corners first and work on the page. Nothing
 * is kept between calls.
 */
#include "App/Scene/PageOutline.h"

#include "App/Geometry/View/CameraMapping.h"

static Vector3 OnPage(const CameraMapping& view, const Vector3& corner)
{
    Vector3 seen;
    view.camera.WorldToScreen(corner, seen);
    return seen;
}

void DrawOutline(CameraMapping& view, std::span<const Vector3> corners)
{
    // The remainder leads from the last corner back to the first: with four corners, the last line
    // runs from 3 to 0.
    for (std::size_t i = 0; i < corners.size(); i++)
        view.DrawLine3D(corners[i], corners[(i + 1) % corners.size()]);
}

void MarkCorner(CameraMapping& view, const Vector3& corner, bool locked)
{
    Vector3 seen;
    // A corner that can't be projected gets no handle.
    if (view.camera.WorldToScreen(corner, seen) == 0)
        view.DrawHandle(Point2DFromPoint3D(seen), true, locked, false);
}

bool HitOutline(const CameraMapping& view, std::span<const Vector3> corners, const Point2D& point, Vector3& hitPoint)
{
    if (corners.empty())
        return false;
    Vector3 from = OnPage(view, corners[0]);
    for (std::size_t i = 1; i <= corners.size(); i++) {
        const Vector3 to = OnPage(view, corners[i % corners.size()]);
        float along;
        if (view.HitSegmentParam(point, Point2DFromPoint3D(from), Point2DFromPoint3D(to), along)) {
            // Lies between the projected corners, so it is a place on the screen and not in the
            // scene.
            hitPoint = Interpolate(from, to, along);
            return true;
        }
        from = to;
    }
    return false;
}

bool EdgesMeetRect(const CameraMapping& view, std::span<const Vector3> corners, const Rect2D& rect)
{
    Point2D from;
    for (std::size_t i = 0; i < corners.size(); i++) {
        const Point2D to = Point2DFromPoint3D(OnPage(view, corners[i]));
        // The first corner has no edge before it yet, so `from` isn't read then.
        if (rect.Contains(to) || (i > 0 && rect.SegmentHits(from, to)))
            return true;
        from = to;
    }
    return false;
}
