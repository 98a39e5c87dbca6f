#include "App/Render/Items/PlanarRenderItem.h"

namespace {

// In the plane z = 0, and of the marks of its segments only that for stroking.
Path3D* NewOutlineFrom(const Path2D& contour)
{
    const auto lifted = [](const Point2D& point) { return Vector3(point.x, point.y, 0); };
    std::unique_ptr<Path3D> outline(new Path3D(lifted(contour.start)));
    for (const Segment2D* segment : contour.segments) {
        const Vector3 end = lifted(segment->GetEndPoint());
        if (segment->flags & kSegStraight)
            outline->AppendLine(end, segment->flags & kSegNoStroke);
        else
            outline->AppendCurve(lifted(segment->GetPoint(0)), lifted(segment->GetPoint(1)), end,
                                 segment->flags & kSegNoStroke);
    }
    return outline.release();
}

} // namespace

PlanarRenderItem* PlanarRenderItem::Clone() const
{
    PlanarItem copy(new PlanarRenderItem(plane));
    CopyShapeTo(*copy);
    return copy.release();
}

Vector3 PlanarRenderItem::GetAnchor()
{
    constexpr uint32_t kMiddleFirst = 1;
    if (!anchorValid) {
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
    item->TransformOutlines(matrix);
    return item;
}
