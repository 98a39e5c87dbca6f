#include "App/Render/Items/PatchRenderItem.h"

#include "App/Scene/Mesh/PatMesh.h"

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
    std::unique_ptr<PatchRenderItem> copy(new PatchRenderItem(nullptr));
    CopyShapeTo(*copy);
    return copy.release();
}
