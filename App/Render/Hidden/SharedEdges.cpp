/*
 * Decides whether two outlines run along each other by taking points on the sides of one and
 * measuring how far they lie from the sides of the other. SidesOf gathers the sides with their
 * boxes, AnyRunsAlong tests the points, and ShareEdge calls it both ways.
 */
#include "App/Render/Hidden/SharedEdges.h"

#include "App/PlanarMap/FaceRecord.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <algorithm>
#include <vector>

namespace {

constexpr float kClose = 0.5f; // half a pixel, in a view at 100 %

struct Side {
    Point2D PointAt(float t) const { return segment->PointAt(from, t); }

    bool IsCloseTo(const Point2D& point) const
    {
        return reach.Contains(point) &&
               (ClosestChord(from, *segment, point).ClosestTo(point) - point).Length() < kClose;
    }

    Point2D from;
    const Segment2D* segment;
    Rect2D reach;
};

std::vector<Side> SidesOf(const FaceRecord& face, uint32_t withoutFlag)
{
    std::vector<Side> sides;
    const Path2D& outline = *face.outline;
    for (int32_t i = 0; i < outline.segments.Count(); i++) {
        const Segment2D& segment = *outline.segments[i];
        if (segment.flags & withoutFlag)
            continue;
        Side side{outline.GetAnchor(i), &segment, Rect2D(outline.GetAnchor(i))};
        for (int point = 0; point < 3; point++)
            side.reach.Extend(segment.GetPoint(point));
        // A negative inset enlarges the box, so that the quick test in IsCloseTo turns away no
        // point that is close enough.
        side.reach.Inset(-kClose, -kClose);
        sides.push_back(side);
    }
    return sides;
}

// One may be a part of the other. Two points tell it from a crossing.
bool AnyRunsAlong(const std::vector<Side>& sides, const std::vector<Side>& others)
{
    const auto isOnOthers = [&others](const Point2D& point) {
        return std::ranges::any_of(others, [&point](const Side& other) { return other.IsCloseTo(point); });
    };
    return std::ranges::any_of(
        sides, [&](const Side& side) { return isOnOthers(side.PointAt(0.4f)) && isOnOthers(side.PointAt(0.6f)); });
}

} // namespace

bool ShareEdge(const FaceRecord& stroked, const FaceRecord& other)
{
    const std::vector<Side> strokedSides = SidesOf(stroked, kSegNoStroke), sides = SidesOf(other, 0);
    // On sides of 100 and 30 from one corner, the long one's points at 40 and 60 miss the short
    // one, but the short one's at 12 and 18 lie on the long one.
    return AnyRunsAlong(strokedSides, sides) || AnyRunsAlong(sides, strokedSides);
}
