#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/View/ViewMapping.h"

namespace {

constexpr int kChords = 10; // of a curve

} // namespace

void Path2D::DrawOutline(ViewMapping& mapping) const
{
    const auto points = AllocateArray<Point2D>(1 + static_cast<std::size_t>(segments.Count()) * kChords);
    if (!points || segments.IsEmpty())
        return;

    int count = 0;
    points[count++] = start;
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        const Point2D& end = segment->GetEndPoint();
        if (!(segment->flags & kSegStraight))
            for (int i = 1; i < kChords; i++)
                points[count++] = segment->PointAt(from, static_cast<float>(i) / kChords);
        points[count++] = end;
        from = end;
    }
    if (from == start) // the polygon closes by itself
        count--;
    mapping.PaintPolygon(points.get(), count);
}
