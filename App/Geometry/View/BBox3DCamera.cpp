/*
 * Carries a box through a camera to the page and tells how a box lies to the near depth. The box
 * is fitted anew around its corners after each transformation, so it stays aligned to the axes and
 * may exceed the shape inside.
 */
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/Camera.h"

bool BBox3D::ProjectThroughCamera(const Camera& camera)
{
    GetCorners();
    for (Vector3& corner : corners)
        corner = camera.ToViewSpace(corner);
    MinMaxFromCorners();

    // What lies before the near depth cannot be projected: the box ends there.
    const float nearest = camera.GetNear();
    const bool cut = nearest > min.z;
    for (float* z : {&min.z, &max.z}) {
        if (nearest > *z) {
            *z = nearest;
            cornersValid = false;
        }
    }

    GetCorners();
    for (Vector3& corner : corners) {
        const Vector3 viewPoint = corner;
        camera.ProjectChecked(viewPoint, corner);
    }
    MinMaxFromCorners();
    return cut;
}

CameraDepth BBox3D::ClassifyCameraDepth(const Camera& camera) const
{
    // Compares z as it stands, so the box must already be in view space.
    const float nearest = camera.GetNear();
    if (nearest > max.z)
        return kDepthBehindNear;
    return nearest <= min.z ? kDepthVisible : kDepthCutByNear;
}
