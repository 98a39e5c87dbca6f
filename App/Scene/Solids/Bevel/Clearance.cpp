#include "App/Scene/Solids/Bevel/Clearance.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Contour/RectTree.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <optional>

namespace {

constexpr double kTouching = 0.0001;   // of the products that place a crossing at a shared end
constexpr double kBeyondBounds = 1;    // how far a ray goes on outside its contour's bounds
constexpr double kSteepestWall = 20;   // how much faster than the anchor a slanted wall may come closer
constexpr double kSearchMargin = 0.01; // around a ray, against rounding
constexpr float kOwnAnchor = 0.0001f;  // of a ray's length: what it meets so early is where it starts
constexpr double kOnRay = 0.0001;      // how far from it an anchor lies that it runs through

// How far along p0-p1 it crosses q0-q1. Segments that only share an end, or are parallel, do not cross.
std::optional<double> IntersectSegments2D(const Point2D& p0, const Point2D& p1, const Point2D& q0, const Point2D& q1)
{
    const double whole = Cross(q0 - q1, p1 - p0);
    const double alongP = Cross(p0 - q0, q0 - q1);
    const double alongQ = Cross(p1 - p0, p0 - q0);
    const auto isWithin = [whole](double part) {
        return whole > 0 ? 0 <= part && part <= whole : whole <= part && part <= 0;
    };
    if (whole == 0 || !isWithin(alongP) || !isWithin(alongQ))
        return std::nullopt;
    const auto isAtEnd = [whole](double part) {
        return std::min(std::fabs(part), std::fabs(part - whole)) < kTouching;
    };
    if ((q0 == p0 || q1 == p0 || q0 == p1) && (isAtEnd(alongP) || isAtEnd(alongQ)))
        return std::nullopt;
    return alongP / whole;
}

// From a point of the rectangle to its border, along a direction of length 1.
double RayExitDistance(const Rect2D& rect, const Point2D& from, const Point2D& direction)
{
    double distance = (rect.MaxCorner() - rect.MinCorner()).Length();
    for (int axis : {0, 1}) {
        const float border = (direction[axis] > 0 ? rect.MaxCorner() : rect.MinCorner())[axis];
        if (direction[axis] != 0)
            distance = std::min(distance, (static_cast<double>(border) - from[axis]) / direction[axis]);
    }
    return std::max(distance, 0.0);
}

// The way of an anchor, through the whole of its contour.
class Ray {
public:
    Ray(const Point2D& from, const Point2D& direction, const Rect2D& bounds)
        : from(from),
          to(from + direction * (RayExitDistance(bounds, from, direction) + kBeyondBounds)),
          direction(direction),
          extent(from)
    {
        extent.Extend(to);
    }

    bool Meets(const Rect2D& rect) const
    {
        const Point2D half = (rect.MaxCorner() - rect.MinCorner()) * 0.5;
        const double halfAcross = std::fabs(direction.x * half.y) + std::fabs(direction.y * half.x);
        return extent.Intersects(rect) &&
               std::fabs(Cross(direction, rect.GetCenter() - from)) <= halfAcross + kSearchMargin;
    }

    bool RunsThrough(const Point2D& point) const { return std::fabs(Cross(direction, point - from)) <= kOnRay; }
    float FractionAt(const Point2D& point) const
    {
        return static_cast<float>(Dot(direction, point - from) / (to - from).Length());
    }

    const Point2D from;
    const Point2D to;
    const Point2D direction;

private:
    Rect2D extent;
};

struct Wall {
    const Segment2D* segment;
    Point2D start;
    Rect2D bounds;
};

struct WallHit {
    const Wall* wall;
    double distance;
    Point2D tangent;
};

std::optional<WallHit> Hit(const Wall& wall, const Ray& ray)
{
    const auto hitAt = [&](double fraction, const Point2D& tangent) {
        return WallHit{&wall, (Interpolate(ray.from, ray.to, fraction) - ray.from).Length(), tangent};
    };
    if (!wall.segment->IsCurve()) {
        const Point2D& end = wall.segment->GetEndPoint();
        const std::optional<double> fraction = IntersectSegments2D(ray.from, ray.to, wall.start, end);
        return fraction ? std::optional(hitAt(*fraction, end - wall.start)) : std::nullopt;
    }
    const Bezier2D curve = wall.segment->Curve(wall.start);
    float parameters[4], fractions[4];
    int count = curve.IntersectSegment(ray.from, ray.to, parameters, fractions);
    if (ray.RunsThrough(curve.p0)) { // rounding may leave an anchor between two curves to neither of them
        parameters[count] = 0;
        fractions[count++] = ray.FractionAt(curve.p0);
    }
    int nearest = -1;
    for (int i = 0; i < count; i++)
        if (fractions[i] > kOwnAnchor && fractions[i] <= 1 && (nearest < 0 || fractions[i] < fractions[nearest]))
            nearest = i;
    if (nearest < 0)
        return std::nullopt;
    const float t = parameters[nearest];
    return hitAt(fractions[nearest], t == 0 ? StartDirection(curve) : curve.Derivative(t));
}

// The segments of all contours.
class Walls {
public:
    explicit Walls(const std::vector<const Path2D*>& contours)
        : walls(Collect(contours)),
          tree(static_cast<int32_t>(walls.size()), [this](int32_t i) { return walls[i].bounds; })
    {
    }

    std::optional<WallHit> FindNearest(const Ray& ray) const
    {
        std::optional<WallHit> nearest;
        tree.Find([&](const Rect2D& rect) { return ray.Meets(rect); },
                  [&](int32_t i) {
                      if (nearest && !MayBeNearer(walls[i], *nearest, ray))
                          return false;
                      const std::optional<WallHit> hit = Hit(walls[i], ray);
                      if (hit && hit->distance != 0 && (!nearest || hit->distance < nearest->distance))
                          nearest = hit;
                      return false;
                  });
        return nearest;
    }

private:
    static std::vector<Wall> Collect(const std::vector<const Path2D*>& contours)
    {
        std::vector<Wall> walls;
        for (const Path2D* contour : contours) {
            for (int32_t i = 0; i < contour->segments.Count(); i++) {
                const Point2D& start = contour->GetAnchor(i);
                walls.push_back({contour->segments[i], start, GetSegmentBounds(*contour->segments[i], start)});
            }
        }
        return walls;
    }

    static bool MayBeNearer(const Wall& wall, const WallHit& nearest, const Ray& ray)
    {
        return wall.bounds.Intersects(nearest.wall->bounds) ||
               (wall.bounds.GetCenter() - ray.from).Length() <= nearest.distance;
    }

    std::vector<Wall> walls;
    RectTree tree;
};

// The anchor moves by its miter, and a slanted wall comes along the ray faster than it moves itself.
bool CheckAnchorClearance(const Walls& walls, const Ray& ray, float miter, float depth)
{
    const std::optional<WallHit> hit = walls.FindNearest(ray);
    if (!hit)
        return true;
    const double squareness = std::fabs(Cross(Normalized(hit->tangent), ray.direction));
    return hit->distance >= (miter + 1 / std::max(squareness, 1 / kSteepestWall)) * depth;
}

} // namespace

bool CheckOffsetClearance(const std::vector<const Path2D*>& contours, const std::vector<AnchorFrame>& frames,
                          float depth)
{
    const Walls walls(contours);
    const Path2D& outline = *contours[0];
    const Rect2D bounds = outline.GetExactBounds();
    for (int32_t i = 0; i <= outline.segments.Count(); i++)
        if (!CheckAnchorClearance(walls, Ray(outline.GetAnchor(i), frames[i].direction, bounds), frames[i].miter,
                                  depth))
            return false;
    return true;
}

bool CheckPathsCross(const Path3D& a, const Path3D& b)
{
    Path2D flatA, flatB;
    a.ToPath2D(flatA);
    if (&a == &b)
        return PathsCross(flatA, flatA);
    b.ToPath2D(flatB);
    return PathsCross(flatA, flatB);
}

bool CheckFaceHoles(const Region3D& face)
{
    return std::ranges::any_of(face.holes, [&](const Path3D* hole) { return CheckPathsCross(face.outline, *hole); });
}
