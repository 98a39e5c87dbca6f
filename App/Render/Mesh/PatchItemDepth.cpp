/*
 * Finds how deep the item lies under a point of the page, by trying the ray through that point on
 * each patch whose unit square of parameters overlaps the bounds of the item's face.
 */
#include "App/Geometry/View/Camera.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PatchCell.h"

std::optional<float> PatchRenderItem::DepthAt(const Camera& camera, const Point2D& point) const
{
    const Ray3D ray = camera.RayThrough(point);
    PatchCell cell;
    for (const BezierPatch* patch : mesh->Patches()) {
        if (!Rect2D(patch->paramOrigin, patch->paramOrigin + Point2D(1, 1)).Overlaps(paramFace->GetBounds()))
            continue;
        cell.SetFromPatch(*patch);
        // The first patch that is hit within the face's outline, in the mesh's order, gives the
        // depth.
        if (Vector3 hit; cell.Intersect(ray, hit, paramFace->outline))
            return camera.Project(hit).z;
    }
    return std::nullopt;
}
