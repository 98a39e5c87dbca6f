/*
 * Works out how far a stroke reaches by adding the extremes of its parts to one rectangle, without
 * tracing its outline. GrowByStroke takes the sides of each segment first, then the caps of an
 * open contour, then its joins. Directions at an anchor come from the nearest point that is
 * distinct from it, so that control points on their anchor do not spoil them. A bevelled join adds
 * nothing, as it lies between corners of the sides.
 */
#include "App/Art/Paths/StrokeBounds.h"

#include "App/Art/Paint/PaintAttribute.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Curves/Bezier2D.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int32_t kButtCap = 0;
constexpr int32_t kRoundCap = 1;
constexpr int32_t kMiterJoin = 0;
constexpr int32_t kRoundJoin = 1;

constexpr float kNear = 1.0f / 256; // points closer than this, per coordinate, give no direction

bool PointsNear(const Point2D& a, const Point2D& b)
{
    return Coincide(a, b, kNear);
}

Point2D Perpendicular(const Point2D& v)
{
    return {-v.y, v.x};
}

// --- Where the contour goes on from an anchor: the first anchor or control point that is not near it. An
// open contour ends at its ends, a closed one after a turn.

Point2D NextDistinctPoint(const Path2D& contour, int32_t anchor)
{
    const Point2D joint = contour.GetAnchor(anchor);
    const int32_t count = contour.segments.Count();
    Point2D candidate = joint;
    // The modulo wraps a closed contour: from the last of 4 anchors, the search goes on in segment
    // 4 % 4 = 0.
    for (int32_t i = anchor; i < (contour.IsClosed() ? anchor + count : count); i++)
        for (int k = 0; k < 3; k++) {
            candidate = contour.segments[i % count]->GetPoint(k);
            if (!PointsNear(candidate, joint))
                return candidate;
        }
    return candidate;
}

Point2D PrevDistinctPoint(const Path2D& contour, int32_t anchor)
{
    const Point2D joint = contour.GetAnchor(anchor);
    const int32_t count = contour.segments.Count();
    for (int32_t i = anchor - 1; i >= (contour.IsClosed() ? anchor - count : 0); i--)
        for (int k = 2; k >= 0; k--) {
            const Point2D candidate = contour.segments[(i + count) % count]->GetPoint(k);
            if (!PointsNear(candidate, joint))
                return candidate;
        }
    return contour.start;
}

// --- The parts of the stroke

// Of both sides of the stroke. On a curve they reach farthest where it does, or at its ends.
Rect2D SideBounds(const Path2D& contour, float halfWidth)
{
    Rect2D bounds(contour.start);
    const auto addSides = [&](const Point2D& point, const Point2D& from, const Point2D& to) {
        const Point2D side = Perpendicular(UnitDirection(from, to)) * halfWidth;
        bounds.Extend(point + side);
        bounds.Extend(point - side);
    };
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Point2D &start = contour.GetAnchor(i), &end = contour.GetAnchor(i + 1);
        addSides(start, start, NextDistinctPoint(contour, i));
        addSides(end, PrevDistinctPoint(contour, i + 1), end);
        if (!contour.segments[i]->IsCurve())
            continue;
        // A side runs parallel to its curve, so its extremes are sought where the curve has its
        // own. A cubic has at most two for each axis, hence room for four.
        const Bezier2D curve = contour.segments[i]->Curve(start);
        double turns[4];
        for (int count = curve.FindExtrema(turns); count > 0; count--)
            addSides(curve.PointAt(turns[count - 1]), {}, curve.Derivative(turns[count - 1]));
    }
    return bounds;
}

void StrokeCapBounds(Rect2D& bounds, const Point2D& end, const Point2D& inner, float halfWidth, int32_t cap)
{
    if (cap == kRoundCap) {
        bounds.Extend(end + Point2D(halfWidth, halfWidth));
        bounds.Extend(end - Point2D(halfWidth, halfWidth));
        return;
    }
    if (inner == end)
        return;
    const Point2D outward = UnitDirection(inner, end) * halfWidth;
    // A butt cap ends at the anchor, others go on for half the width. With inner (0, 0), end (10,
    // 0) and half width 2, the corners have x = 10 for butt and 12 otherwise, and y = 2 and -2.
    const Point2D middle = cap == kButtCap ? end : end + outward;
    bounds.Extend(middle + Perpendicular(outward));
    bounds.Extend(middle - Perpendicular(outward));
}

// The tip of the miter at an anchor lies opposite to the way between its two neighbours.
void StrokeJoinBounds(Rect2D& bounds, const Path2D& contour, int32_t anchor, float halfWidth, float miterLimit)
{
    const Point2D joint = contour.GetAnchor(anchor);
    const Point2D after = NextDistinctPoint(contour, anchor);
    const Point2D before = PrevDistinctPoint(contour, anchor);
    if (PointsNear(after, joint) || PointsNear(before, joint))
        return;
    const Point2D u = UnitDirection(joint, after);
    const Point2D v = UnitDirection(joint, before);
    // This is the sine of half the angle between the two ways, and the miter is 1 / sine times the
    // line width. A right angle gives 0.707 and so needs a limit of about 1.414. The clamp keeps
    // rounding from putting a negative number under the root.
    const double halfSine = std::sqrt((1 - std::clamp(Dot(u, v), -1.0, 1.0)) * 0.5);
    // Where the contour turns back on itself, the sine nears 0 and the tip would run off without
    // end. Beyond the limit there is no tip to add.
    if (PointsNear(u, v) || halfSine * miterLimit < 1)
        return;
    // With half width 5 and ways along (1, 0) and (0, 1), the tip lies 5 / 0.707 = 7.07 away, at
    // joint + (-5, -5).
    bounds.Extend(joint - UnitDirection({}, u + v) * (halfWidth / halfSine));
}

// The join covers a part of a circle: what lies ahead of neither way from the anchor.
void ExtendByRoundJoin(Rect2D& bounds, const Path2D& contour, int32_t anchor, float halfWidth)
{
    const Point2D joint = contour.GetAnchor(anchor);
    const Point2D after = NextDistinctPoint(contour, anchor) - joint;
    const Point2D before = PrevDistinctPoint(contour, anchor) - joint;
    // The circle's extreme along an axis counts only if neither way leads there. With ways to (1,
    // 0) and (0, 1), those at (-1, 0) and (0, -1) are added; with two zero ways, all four.
    for (const Point2D& side : {Point2D(1, 0), Point2D(-1, 0), Point2D(0, 1), Point2D(0, -1)})
        if (Dot(side, after) <= 0 && Dot(side, before) <= 0)
            bounds.Extend(joint + side * halfWidth);
}

bool IsMitredCorner(const Path2D& contour, int32_t anchor)
{
    const int32_t last = contour.segments.Count();
    if (!(contour.segments[anchor - 1]->flags & kSegCorner))
        return false;
    // GrowByStroke asks for the last anchor only in a closed contour, and there is no anchor after
    // it to compare below.
    if (anchor == last)
        return true;
    const Point2D& joint = contour.GetAnchor(anchor);
    const bool turnsBack = anchor > 1 && PointsNear(contour.GetAnchor(anchor - 1), joint);
    return !turnsBack && !PointsNear(contour.GetAnchor(anchor + 1), joint);
}

} // namespace

void GrowByStroke(Rect2D& bounds, const Path2D& contour, const PaintAttribute& paint)
{
    const float halfWidth = paint.lineWidth * 0.5f;
    if (!(halfWidth > 0))
        return;
    // A stroke that is round everywhere reaches half its width in all directions, so growing the
    // bounds passed in is enough, provided they are exact. Otherwise they are dropped and built
    // anew.
    if (paint.lineCap == kRoundCap && paint.lineJoin == kRoundJoin) {
        bounds.Inset(-halfWidth, -halfWidth);
        return;
    }
    bounds = SideBounds(contour, halfWidth);
    const int32_t last = contour.segments.Count();
    if (!contour.IsClosed()) {
        StrokeCapBounds(bounds, contour.start, NextDistinctPoint(contour, 0), halfWidth, paint.lineCap);
        StrokeCapBounds(bounds, contour.GetEndPoint(), PrevDistinctPoint(contour, last), halfWidth, paint.lineCap);
    }
    // The start of a closed contour is handled as its last anchor, and the ends of an open one
    // have caps instead of joins.
    for (int32_t anchor = 1; anchor <= (contour.IsClosed() ? last : last - 1); anchor++)
        if (paint.lineJoin == kRoundJoin)
            ExtendByRoundJoin(bounds, contour, anchor, halfWidth);
        else if (paint.lineJoin == kMiterJoin && IsMitredCorner(contour, anchor))
            StrokeJoinBounds(bounds, contour, anchor, halfWidth, paint.miterLimit);
}
