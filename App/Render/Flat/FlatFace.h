#pragma once

#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Render/RenderJob.h"
#include "App/System/ScopedValue.h"

#include <vector>

class FlatSurface;
class Polygon3D;

// What polygons and regions do alike when they become render items. One exists while a surface, which lies in view
// space, is rendered; it paces the progress meanwhile.
class FlatFace {
public:
    FlatFace(FlatSurface& surface, const RenderJob& job, const Vector3& point); // of the surface, beyond the near plane

    // Whether it is seen edge-on or culled; the progress then counts it as done.
    bool IsPassedOver() const;

    // Of the side that is seen. It is in view space, as those of meshes are: on the page the lens would change the
    // light, and a seam would show where a flat face runs on into a curved one.
    Vector3 LitNormal() const;

    // An item with the outline and the surface's paint.
    PlanarItem NewItem(std::unique_ptr<Path3D> outline, BaseObject* source) const;

    // The surface's art as the camera shows it; null when it has none. The item is marked to clip it.
    std::unique_ptr<ArtGroup> WarpMappedArt(RenderItem& item) const;

    // Projects the item and gives it to the face list; or, if there are any, its pieces, with its paint and art.
    void HandOver(PlanarItem item, std::vector<PlanarItem> pieces) const;

private:
    int32_t AddPaint() const;
    Art* WarpWhatIsBeyondNear(Art& art) const;
    Art* Warp(Art& art) const;

    FlatSurface& surface;
    const RenderJob& job;
    const Vector3 normal;
    const Vector3 point;
    const bool isPlacedArt; // the face only carries art, and is not painted itself
    const bool isEdgeOn;
    const bool facesAway;
    const ScopedValue<int32_t> showsEveryStep; // of the progress
};

bool IsEdgeOn(const Camera& camera, const Vector3& viewNormal, const Vector3& point);

// In which a flat face lies once it is projected. The point, one of the face's, lies beyond the near plane.
Plane PlaneOnPage(const Camera& camera, const Vector3& viewNormal, const Vector3& point);

// What lies beyond the near plane, from the first vertex there. Edges across which the solid goes on smoothly are
// marked to be left unstroked.
std::unique_ptr<Path3D> VisibleOutline(const Polygon3D& polygon, float near, bool marksSmoothEdges);

// The surface of the document that a surface of a render's copy stands for.
BaseObject* SourceOf(const Surface3D& copy, int32_t index);

// Gives art that lies on a flat surface the colour that it has in the light.
void ShadeArtOnFlatFace(Art& art, int32_t surfaceAttrIndex, const Vector3& litNormal, ShadeContext& shading,
                        PaintAttributeTable& attributes);
