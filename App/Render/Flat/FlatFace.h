#pragma once

#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Render/RenderJob.h"

#include <vector>

class FlatSurface;

// What polygons and regions do alike when they become render items. One exists while a surface, which lies in view
// space, is rendered; it paces the progress meanwhile.
class FlatFace {
public:
    // `normal` is the surface's, and `point` one of its points.
    FlatFace(FlatSurface& surface, const RenderJob& job, const Vector3& normal, const Vector3& point);
    ~FlatFace();
    FlatFace(const FlatFace&) = delete;
    FlatFace& operator=(const FlatFace&) = delete;

    // Whether it is seen edge-on or culled; the progress then counts it as done.
    bool IsPassedOver() const;

    // An item with the outline and the surface's paint. `pageNormal` stands on the projected face, on the side of
    // `normal`; afterwards it is the normal that takes the light.
    PlanarItem NewItem(std::unique_ptr<Path3D> outline, Vector3& pageNormal, BaseObject* source) const;

    // The surface's art as the camera shows it; null when it has none. The item is marked to clip it.
    std::unique_ptr<ArtGroup> WarpMappedArt(RenderItem& item) const;

    // Projects the item and gives it to the face list; or, if there are any, its pieces, with its paint and art.
    void HandOver(PlanarItem item, std::vector<PlanarItem> pieces) const;

private:
    int32_t AddPaint(const Vector3& litNormal) const;
    Art* WarpWhatIsBeyondNear(Art& art) const;
    Art* Warp(Art& art) const;

    FlatSurface& surface;
    const RenderJob& job;
    const bool isPlacedArt; // the face only carries art, and is not painted itself
    const bool isEdgeOn;
    const bool facesAway;
};

// The unit normal of a plane once it is projected onto the page, where depth has a scale of its own. The point lies
// in the plane, beyond the near plane.
Vector3 PageNormal(const Camera& camera, const Vector3& viewNormal, const Vector3& point);

// The surface of the document that a surface of a render's copy stands for.
BaseObject* SourceOf(const Surface3D& copy, int32_t index);

// Gives art that lies on a flat surface the colour that it has in the light.
void ShadeArtOnFlatFace(Art& art, int32_t surfaceAttrIndex, const Vector3& litNormal, ShadeContext& shading,
                        PaintAttributeTable& attributes);
