#include "App/Art/Clip/NearbyRegion.h"

#include "App/Geometry/Rect2D.h"
#include "App/Geometry/Sweep/PathSet.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace {

using Vertices = SweepContour::Vertices;

constexpr float kMargin = 0.01f;        // around the bounds, of their size
constexpr std::size_t kMostlyKept = 50; // vertices near one band, of the thousands that a region may have

enum Side : unsigned { kLeft = 1, kRight = 2, kBelow = 4, kAbove = 8 };

// On which sides of the bounds the vertex lies.
unsigned SidesOf(const SweepVertex& vertex, const Rect2D& bounds)
{
    return (vertex.x < bounds.x0 ? kLeft : 0u) | (vertex.x > bounds.x1 ? kRight : 0u) |
           (vertex.y < bounds.y0 ? kBelow : 0u) | (vertex.y > bounds.y1 ? kAbove : 0u);
}

// Vertices in a row that lie on one side of the bounds are left out between the first and the last: what
// is enclosed changes on that side only.
Vertices WithoutDetours(const SweepContour& outline, const Rect2D& bounds)
{
    Vertices kept;
    kept.reserve(std::min<std::size_t>(outline.Count(), kMostlyKept));
    int32_t lastKept = -1;
    const auto keep = [&](int32_t i) {
        if (lastKept != i)
            kept.push_back(outline[i]);
        lastKept = i;
    };
    unsigned common = 0; // the sides on which all vertices since the last one kept lie
    unsigned sides = 0;
    for (int32_t i = 0, count = outline.Count(); i < count; i++) {
        const unsigned sidesBefore = std::exchange(sides, SidesOf(outline[i], bounds));
        common &= sides;
        if (common)
            continue;
        if (i > 0) {
            keep(i - 1);
            common = sidesBefore & sides;
        }
        if (!common) {
            keep(i);
            common = sides;
        }
    }
    if (outline.Count() > 0)
        keep(outline.Count() - 1);
    return kept;
}

// Whether the way from one vertex to the next may come near the bounds, all the way around.
bool PassesNear(const Vertices& vertices, const Rect2D& bounds)
{
    const SweepVertex* previous = &vertices.back();
    for (const SweepVertex& vertex : vertices) {
        if (!(SidesOf(*previous, bounds) & SidesOf(vertex, bounds)))
            return true;
        previous = &vertex;
    }
    return false;
}

bool Encloses(const Vertices& vertices, const Point2D& point)
{
    bool isInside = false;
    const SweepVertex* previous = &vertices.back();
    for (const SweepVertex& vertex : vertices) {
        const bool isAcross = (previous->y > point.y) != (vertex.y > point.y);
        if (isAcross && point.x < vertex.x + (previous->x - vertex.x) * (point.y - vertex.y) / (previous->y - vertex.y))
            isInside = !isInside;
        previous = &vertex;
    }
    return isInside;
}

Rect2D NeighbourhoodOf(Rect2D bounds)
{
    const float margin = kMargin * std::max(bounds.x1 - bounds.x0, bounds.y1 - bounds.y0);
    bounds.Inset(-margin, -margin);
    return bounds;
}

} // namespace

SweepContour* NewNearbyOutline(const SweepContour& outline, const Rect2D& bounds)
{
    return new SweepContour(WithoutDetours(outline, NeighbourhoodOf(bounds)));
}

Coverage FindNearbyRegion(const PathSet& region, const Rect2D& bounds, PathSet& nearby)
{
    const Rect2D neighbourhood = NeighbourhoodOf(bounds);

    // Whoever counts outlines needs those around the bounds as well.
    Coverage coverage = kCoversAll;
    uint32_t pattern = 0;
    for (int32_t i = 0; i < region.Count() && coverage != kCoversNothing; i++) {
        const bool mustEnclose = static_cast<uint32_t>(region.groupValue) >> std::min(i, 31) & 1;
        Vertices vertices = WithoutDetours(*region[i], neighbourhood);
        const bool passes = !vertices.empty() && PassesNear(vertices, neighbourhood);
        const bool encloses = !vertices.empty() && Encloses(vertices, bounds.GetCenter());
        if (passes)
            coverage = kCoversPart;
        else if (encloses != mustEnclose)
            coverage = kCoversNothing;
        if (passes || mustEnclose) {
            pattern |= (mustEnclose ? 1u : 0u) << std::min(nearby.Count(), 31);
            nearby.Add(new SweepContour(std::move(vertices)));
        }
    }
    nearby.SetGroup(static_cast<int32_t>(pattern));
    if (coverage != kCoversPart)
        nearby.DeleteAll();
    return coverage;
}
