/*
 * Gathers segments with their bounds, and finds the one closest to a point within the tolerance.
 * Add comes first, as the queries only read what it has stored.
 */
#include "App/Render/Items/Outlines.h"

#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <algorithm>

void Outlines::Add(const Path2D& contour, uint32_t withoutFlag)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Segment2D& segment = *contour.segments[i];
        if (segment.flags & withoutFlag)
            continue;
        Rect2D reach = GetSegmentBounds(segment, contour.GetAnchor(i));
        // Grown by the tolerance, or points just beside a level line would already fail the quick
        // test in SegmentAt.
        reach.Inset(-tolerance, -tolerance);
        edges.push_back({reach, contour.GetAnchor(i), &segment});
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
        // As least starts at the tolerance, a point exactly that far away finds nothing. Of two
        // equally close segments the one added first wins.
        if (distance < least) {
            least = distance;
            closest = edge.segment;
        }
    }
    return closest;
}

// Two points tell it from a crossing.
bool Outlines::AnyRunsAlong(const Outlines& others) const
{
    return std::ranges::any_of(edges, [&others](const Edge& edge) {
        const auto isOnOthers = [&](float t) {
            return others.SegmentAt(edge.segment->PointAt(edge.from, t)) != nullptr;
        };
        return isOnOthers(0.4f) && isOnOthers(0.6f);
    });
}
