/*
 * Moves the curve into view space, clips it at the near plane and draws the projected pieces as
 * plane cubics.
 */
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/NearClip.h"

void Bezier3D::DrawThroughCamera(CameraMapping& mapping)
{
    const Camera& camera = mapping.camera;
    // Overwrites the curve's own points, so a second call would transform them twice.
    for (Vector3* point : {&p0, &p1, &p2, &p3})
        *point = camera.ToViewSpace(*point);

    const auto onPage = [&camera](const Vector3& viewPoint) { return Point2DFromPoint3D(camera.Project(viewPoint)); };
    Bezier3D parts[4];
    const int count = ClipCurveAtNear(*this, camera.GetNear(), parts);
    for (int i = 0; i < count; i++)
        mapping.DrawCurve({onPage(parts[i].p0), onPage(parts[i].p1), onPage(parts[i].p2), onPage(parts[i].p3)});
}
