#include "App/Render/Items/CutMarks.h"

#include "App/Geometry/Contour/Segment2D.h"
#include "App/PlanarMap/FaceRecord.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <algorithm>

namespace {

constexpr double kOnOutline = 0.0005; // of the size of the face

// The outlines of a face, for asking which of their segments a point lies on.
class Outlines {
public:
    explicit Outlines(const FaceRecord& face);

    const Segment2D* SegmentAt(const Point2D& point) const; // null beside them

private:
    struct Edge {
        Rect2D reach;
        Point2D from;
        const Segment2D* segment;
    };

    void Add(const Path2D& contour);

    const float tolerance;
    std::vector<Edge> edges;
};

Outlines::Outlines(const FaceRecord& face)
    : tolerance(static_cast<float>(kOnOutline * (face.GetBounds().MaxCorner() - face.GetBounds().MinCorner()).Length()))
{
    Add(*face.outline);
    for (const Path2D* hole : face.holes)
        Add(*hole);
}

void Outlines::Add(const Path2D& contour)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Edge edge{Rect2D(contour.GetAnchor(i)), contour.GetAnchor(i), contour.segments[i]};
        for (int point = 0; point < 3; point++)
            edge.reach.Extend(edge.segment->GetPoint(point));
        edge.reach.Inset(-tolerance, -tolerance);
        edges.push_back(edge);
    }
}

const Segment2D* Outlines::SegmentAt(const Point2D& point) const
{
    const Segment2D* closest = nullptr;
    double least = tolerance;
    for (const Edge& edge : edges) {
        if (!edge.reach.Contains(point))
            continue;
        const double distance = (ClosestChord(edge.from, *edge.segment, point).ClosestTo(point) - point).Length();
        if (distance < least) {
            least = distance;
            closest = edge.segment;
        }
    }
    return closest;
}

void MarkContour(Path2D& contour, const Outlines& whole, Cuts cuts)
{
    const int32_t count = contour.segments.Count();
    std::vector<const Segment2D*> origins;
    for (int32_t i = 0; i < count; i++)
        origins.push_back(whole.SegmentAt(contour.segments[i]->PointAt(contour.GetAnchor(i), 0.5f)));

    for (int32_t i = 0; i < count; i++) {
        Segment2D& segment = *contour.segments[i];
        if (origins[i] ? origins[i]->flags & kSegNoStroke : cuts == Cuts::kHidden) {
            segment.flags |= kSegNoStroke;
            contour.flags |= kPathHasNoStroke;
        }
        if (!origins[i] != !origins[(i + 1) % count])
            segment.flags |= kSegCorner;
    }
}

} // namespace

void MarkCuts(FaceRecord& piece, const FaceRecord& whole, Cuts cuts)
{
    const Outlines outlines(whole);
    MarkContour(*piece.outline, outlines, cuts);
    for (Path2D* hole : piece.holes)
        MarkContour(*hole, outlines, cuts);
}
