#pragma once

#include "App/Render/Items/RenderItem.h"

class PatMesh;

// A face cut out of a patch mesh. Its maker sets the anchor, on the page.
class PatchRenderItem final : public Pooled<PatchRenderItem, 50, 500, RenderItem> {
public:
    explicit PatchRenderItem(PatMesh* mesh) : mesh(mesh) {}
    PatchRenderItem(PatMesh& mesh, std::unique_ptr<FaceRecord> face); // with its outlines, in view space

    ItemKind Kind() const override { return kItemPatch; }
    PatchRenderItem* Clone() const override; // without the mesh

    // The face may bulge beyond its outline; the anchor tells of that.
    float DepthMin() const override { return std::min(bounds.min.z, anchor.z); }
    float DepthMax() const override { return std::max(bounds.max.z, anchor.z); }
    std::optional<float> DepthAt(const Camera& camera, const Point2D& point) const override; // none beside the face

    PatMesh* mesh;                         // in view space; lives until the faces are in order
    std::unique_ptr<FaceRecord> paramFace; // in the mesh's parameters; its parent is only ever compared
};
