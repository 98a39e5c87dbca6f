/*
 * Makes flat items from faces and gives them an anchor inside their contour, with its depth taken
 * from the plane.
 */
#include "App/Render/Items/PlanarRenderItem.h"

namespace {

// In the plane z = 0, and of the marks of its segments only that for stroking.
Path3D* NewOutlineFrom(const Path2D& contour)
{
    std::unique_ptr<Path3D> outline(new Path3D);
    outline->FromPath2D(contour);
    for (PathElem3D* knot : outline->knots)
        knot->flags &= kSegStraight | kSegNoStroke;
    return outline.release();
}

} // namespace

PlanarRenderItem* PlanarRenderItem::Clone() const
{
    // The copy gets the anchor but not anchorValid, so its GetAnchor searches again.
    PlanarItem copy(new PlanarRenderItem(plane));
    CopyShapeTo(*copy);
    return copy.release();
}

Vector3 PlanarRenderItem::GetAnchor()
{
    constexpr uint32_t kMiddleFirst = 1;
    if (!anchorValid) {
        // The plane is on the page, so the outline has to be there too before the first call; the
        // answer is kept from then on.
        const Point2D inside = ContourOf(*outline)->FindInteriorPoint(kMiddleFirst);
        SetAnchor({inside.x, inside.y, PlaneDepthAt(inside)});
        anchorValid = true;
    }
    return anchor;
}

PlanarItem PlanarRenderItemFromFace(const FaceRecord& face, const Matrix4& matrix)
{
    PlanarItem item(new PlanarRenderItem(Plane({0, 0, 1}, {0, 0, 0})));
    item->SetOutline(NewOutlineFrom(*face.outline));
    for (const Path2D* hole : face.holes)
        item->AddHole(NewOutlineFrom(*hole));
    // The holes have to be in by now, as this moves only what the item already holds.
    item->TransformOutlines(matrix);
    return item;
}
