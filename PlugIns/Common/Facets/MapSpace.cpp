/*
 * Finds the box of map coordinates that a surface's artwork can cover, and converts points of flat
 * surfaces to shares of it. The constructor starts from the unit square; for a polygon or region
 * it asks the host where the outline's points lie and lets Extend widen the box.
 */
#include "PlugIns/Common/Facets/MapSpace.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/HostObjects.h"

static ZVPoint2D InMap(ZVObject* surface, const ZVPoint3D& point)
{
    ZVPoint2D inMap;
    Objects().surface->SurfaceGetMappingRect(surface, &point, &inMap);
    return inMap;
}

MapSpace::MapSpace(ZVObject* surface) : area{0, 0, 1, 1}, surface(surface)
{
    constexpr int kChords = 16;
    switch (Objects().any->GetType(surface)) {
    case kZVPatchMesh:
        area.x1 = static_cast<float>(Objects().patchMesh->PatchMeshGetWord19(surface));
        area.y1 = static_cast<float>(Objects().patchMesh->PatchMeshGetWord20(surface));
        break;
    case kZVPolygon:
        for (const ZVPoint3D& vertex : VerticesOfPolygon(surface))
            Extend(InMap(surface, vertex));
        break;
    case kZVRegion:
        for (const ZVPoint3D& point : FlattenContour(Objects().region->RegionGetContour(surface, 0), kChords))
            Extend(InMap(surface, point));
        break;
    }
}

// A frame that fits is the area itself, whatever rounding makes of its corners.
void MapSpace::Extend(const ZVPoint2D& inMap)
{
    constexpr float kRounding = 1e-4f;
    const auto extend = [](float& low, float& high, float value) {
        // The box only grows, and only past the tolerance: 1.00005 leaves an upper edge of 1
        // alone, 1.2 moves it.
        if (value < low - kRounding)
            low = value;
        if (value > high + kRounding)
            high = value;
    };
    extend(area.x0, area.x1, inMap.x);
    extend(area.y0, area.y1, inMap.y);
}

ZVPoint2D MapSpace::InTexture(const ZVPoint3D& point) const
{
    const ZVPoint2D inMap = InMap(surface, point);
    // A flat surface's area contains the unit square, so neither divisor is below 1. With x from
    // -0.5 to 1.5, a map x of 0 becomes 0.25.
    return {(inMap.x - area.x0) / (area.x1 - area.x0), (inMap.y - area.y0) / (area.y1 - area.y0)};
}
