/*
 * Turns a face in the parameters of a patch mesh into outlines in view space, and finds its depth
 * on the page by sending a ray through the patches.
 */
#include "App/Render/Items/PatchRenderItem.h"

#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PatchCell.h"

PatchRenderItem::PatchRenderItem(PatMesh& mesh, std::unique_ptr<FaceRecord> face)
    : mesh(&mesh),
      paramFace(std::move(face))
{
    const auto onSurface = [&mesh](const Path2D& contour) {
        std::unique_ptr<Path3D> path(new Path3D);
        mesh.FaceOutlineTo3D(contour, *path);
        return path.release();
    };
    SetOutline(onSurface(*paramFace->outline));
    for (const Path2D* hole : paramFace->holes)
        AddHole(onSurface(*hole));
}

PatchRenderItem* PatchRenderItem::Clone() const
{
    // The copy has no paramFace either. DepthAt reads both, so it has to be asked of the original.
    std::unique_ptr<PatchRenderItem> copy(new PatchRenderItem(nullptr));
    CopyShapeTo(*copy);
    return copy.release();
}

std::optional<float> PatchRenderItem::DepthAt(const Camera& camera, const Point2D& point) const
{
    const Ray3D ray = camera.RayThrough(point);
    PatchCell cell;
    for (const BezierPatch* patch : mesh->Patches()) {
        // A patch covers one unit square of the parameters: with its origin at (2, 1), it matters
        // only to faces that overlap 2 to 3 by 1 to 2.
        if (!Rect2D(patch->paramOrigin, patch->paramOrigin + Point2D(1, 1)).Overlaps(paramFace->GetBounds()))
            continue;
        cell.SetFromPatch(*patch);
        if (Vector3 hit; cell.Intersect(ray, hit, paramFace->outline))
            return camera.Project(hit).z;
    }
    return std::nullopt;
}
