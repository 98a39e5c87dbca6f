/*
 * Measures contours: direction, area, whether a point lies inside, and where to find such a point.
 * Inside means that a ray towards +x crosses the contour an odd number of times; curves are halved
 * until their boxes settle the question. Finding an interior point tries random candidates against
 * that test and then falls back on crossings along a few levels. Overlaps runs the same test for
 * many points and uses a tree of segment bounds to skip segments that the ray cannot meet.
 */
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Contour/RectTree.h"
#include "App/System/Random.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr int kCandidates = 100;                 // for an interior point, before giving up
constexpr float kRandomUnit = 1.0f / kRandomMax; // makes a random number a fraction
constexpr int kHalvings = 30;                    // by then a piece of a curve is a point

bool IsAbove(const Point2D& p, const Point2D& level)
{
    return p.y > level.y;
}

bool CrossesRay(const Bezier2D& curve, const Point2D& point, int halvings)
{
    const Rect2D box = curve.GetBounds();
    // The lower edge belongs to the box and the upper does not, which agrees with IsAbove. Where
    // pieces from 0 to 5 and from 5 to 10 meet on the level 5, only the upper one counts; at a
    // peak on the level neither does, and in a valley both do and cancel out.
    const bool mayCross = point.y >= box.y0 && point.y < box.y1 && point.x < box.x1; // never with a NaN
    if (!mayCross)
        return false;
    // With the whole box to the right of the point every crossing lies on the ray, and whether
    // their number is odd depends only on the sides on which the two ends lie.
    if (point.x < box.x0 || halvings == 0)
        return IsAbove(curve.p0, point) != IsAbove(curve.p3, point);
    Bezier2D first, second;
    curve.SplitHalf(first, second);
    return CrossesRay(first, point, halvings - 1) != CrossesRay(second, point, halvings - 1);
}

// Turns `inside` over when the ray from the point towards +x crosses the segment. True when the point lies on it.
bool LiesOnSegment(const Segment2D& segment, const Point2D& from, const Point2D& point, bool& inside)
{
    if (segment.IsCurve()) {
        inside ^= CrossesRay(segment.Curve(from), point);
        return false;
    }
    const int crossing = segment.CrossingAt(from, point);
    // A horizontal line has both ends on the same side and turns nothing over.
    inside ^= crossing && IsAbove(from, point) != IsAbove(segment.GetEndPoint(), point);
    return crossing == kOnSegment;
}

Point2D PointInRect(const Rect2D& rect, double fractionX, double fractionY)
{
    return {static_cast<float>(rect.x0 + (static_cast<double>(rect.x1) - rect.x0) * fractionX),
            static_cast<float>(rect.y0 + (static_cast<double>(rect.y1) - rect.y0) * fractionY)};
}

// The smallest x behind `behind` at which the contour, its curves taken as chords, crosses a level; infinite when there
// is none.
double NextCrossing(const Path2D& contour, double level, double behind)
{
    constexpr int kChords = 16;
    double next = std::numeric_limits<double>::infinity();
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Segment2D& segment = *contour.segments[i];
        const int chords = segment.IsCurve() ? kChords : 1;
        Point2D from = contour.GetAnchor(i);
        for (int k = 1; k <= chords; k++) {
            const Point2D to =
                segment.PointAt(contour.GetAnchor(i), static_cast<float>(k) / static_cast<float>(chords));
            // Ends on different sides also mean different heights, so the division below is never
            // by zero. From (0, 0) to (10, 20) the level 5 is crossed at x = 5 / 20 * 10 = 2.5.
            if ((from.y > level) != (to.y > level)) {
                const double x = from.x + (level - from.y) / (static_cast<double>(to.y) - from.y) * (to.x - from.x);
                if (x > behind)
                    next = std::min(next, x);
            }
            from = to;
        }
    }
    return next;
}

// For contours so thin that chance misses them: the middle of what they have farthest to the left on some level.
Point2D FindPointBetweenSides(const Path2D& contour)
{
    constexpr int kLevels = 16;
    constexpr double kGoldenRatio = 0.618033988749895; // its multiples spread over the height
    for (int i = 0; i < kLevels; i++) {
        // The levels lie at about 0.5, 0.118, 0.736 and 0.354 of the height, and so on.
        const double fraction = std::fmod(0.5 + i * kGoldenRatio, 1);
        const Point2D onLevel = PointInRect(contour.GetBounds(), 0, fraction);
        const double left = NextCrossing(contour, onLevel.y, -std::numeric_limits<double>::infinity());
        const double right = NextCrossing(contour, onLevel.y, left);
        const Point2D middle(static_cast<float>((left + right) / 2), onLevel.y);
        // The sides were found on chords, which only come near the curves, so the point still has
        // to pass the real test.
        if (contour.Contains(middle) == kPointInside)
            return middle;
    }
    return {-1, -1};
}

struct RandomFractions { // x is drawn first
    double x = static_cast<double>(NextRandom()) * kRandomUnit;
    double y = static_cast<double>(NextRandom()) * kRandomUnit;
};

} // namespace

bool CrossesRay(const Bezier2D& curve, const Point2D& point)
{
    return CrossesRay(curve, point, kHalvings);
}

bool Path2D::IsClockwise() const
{
    double sum = 0;
    Point2D previous = start;
    for (const Segment2D* segment : segments) {
        for (int i = 0; i < 3; i++) { // a line answers its end each time, which adds nothing
            const Point2D& point = segment->GetPoint(i);
            // Twice the area that the anchors and control points enclose, positive for clockwise.
            // The square (0, 0), (0, 1), (1, 1), (1, 0) adds up to 2. A contour without area
            // counts as clockwise.
            sum += Cross(point, previous);
            previous = point;
        }
    }
    return sum + Cross(start, previous) >= 0;
}

double Path2D::Area() const
{
    return std::fabs(SignedArea());
}

double Path2D::SignedArea() const
{
    double sum = 0;
    Point2D previous = start;
    for (const Segment2D* segment : segments) {
        const Point2D& end = segment->GetEndPoint();
        // No term leads back to the start, because a closed contour stores its closing segment.
        // The sign is that of IsClockwise: positive for clockwise.
        sum += Cross(end, previous);
        previous = end;
    }
    return sum * 0.5;
}

PointPosition Path2D::Contains(const Point2D& point) const
{
    if (!GetBounds().Contains(point))
        return kPointOutside;
    bool inside = false;
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        if (LiesOnSegment(*segment, from, point, inside))
            return kPointOnBorder;
        from = segment->GetEndPoint();
    }
    return inside ? kPointInside : kPointOutside;
}

Point2D Path2D::FindInteriorPoint(uint32_t seed) const
{
    SeedRandom(seed);
    const Rect2D& rect = GetBounds();
    Point2D candidate = rect.GetCenter();
    if (seed != 1) {
        const RandomFractions random;
        candidate = PointInRect(rect, random.x + 0.5, random.y + 0.5);
    }
    if (flags & kPathRect)
        return candidate;
    // The first candidate counts as one of the hundred.
    for (int tried = 1; Contains(candidate) != kPointInside; tried++) {
        if (tried == kCandidates)
            return FindPointBetweenSides(*this);
        const RandomFractions random;
        candidate = PointInRect(rect, random.x, random.y);
    }
    return candidate;
}

bool Path2D::Overlaps(const Path2D& other) const
{
    if (!GetBounds().Intersects(other.GetBounds()))
        return false;
    const RectTree boundsOfOther(other.segments.Count(), [&other](int32_t i) {
        return GetSegmentBounds(*other.segments[i], other.GetAnchor(i));
    });
    const auto holds = [&](const Point2D& point) {
        // Without the tree each point is tested against all segments, which is slower but asks the
        // same question.
        if (boundsOfOther.LacksMemory())
            return other.Contains(point) != kPointOutside;
        bool inside = false;
        const auto meetsRay = [&point](const Rect2D& rect) {
            // All limits are inclusive, so that a segment which the point only touches is still
            // looked at; LiesOnSegment then decides exactly.
            return rect.y0 <= point.y && point.y <= rect.y1 && point.x <= rect.x1;
        };
        const auto liesOn = [&](int32_t i) {
            return LiesOnSegment(*other.segments[i], other.GetAnchor(i), point, inside);
        };
        // `inside` is complete only after Find has gone through the segments without a hit, so it
        // has to be read last. A point on the border counts as held.
        return other.GetBounds().Contains(point) && (boundsOfOther.Find(meetsRay, liesOn) || inside);
    };
    return std::ranges::any_of(segments, [&](const Segment2D* segment) { return holds(segment->GetEndPoint()); });
}
