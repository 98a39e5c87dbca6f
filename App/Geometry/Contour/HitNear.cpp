/*
 * Tests whether a pixel lies near a point, a straight segment or a Bezier curve, and tells where
 * along it the hit is. The segment test does the main work: it tries the bounding box, then both
 * ends, then the foot of the perpendicular. Curves are walked as chords that go through the same
 * test, with a CurveHit carrying the pixel in and the parameter out. Output parameters are written
 * only on a hit.
 */
#include "App/Geometry/Contour/HitNear.h"

#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/BezierChords.h"
#include "App/Geometry/DVector2.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>

namespace {

constexpr int kTolerance = 3;                                 // pixels
constexpr double kSquaredTolerance = kTolerance * kTolerance; // not reached by a hit
constexpr float kChordError = 0.25f;                          // pixels

bool HitBetween(int32_t px, int32_t py, const Point2D& from, const Point2D& to, float& parameter)
{
    return HitSegmentNearParam(px, py, SaturatingInt(from.x), SaturatingInt(from.y), SaturatingInt(to.x),
                               SaturatingInt(to.y), parameter);
}

double SquaredLength(const DVector2& v)
{
    return DVector2Dot(v, v);
}

struct CurveHit {
    int32_t px;
    int32_t py;
    float parameter;
};

bool HitChord(const Point2D& from, const Point2D& to, float t0, float t1, void* user)
{
    CurveHit& hit = *static_cast<CurveHit*>(user);
    float alongChord;
    if (!HitBetween(hit.px, hit.py, from, to, alongChord))
        return false;
    // The place on the chord is carried over to the curve: halfway along a chord from 0.25 to 0.5
    // gives 0.375.
    hit.parameter = t0 + (t1 - t0) * alongChord;
    return true;
}

bool IsOutOfReach(const Bezier2D& piece, void* user)
{
    constexpr float kReach = kTolerance + 2; // the ends of chords are cut to whole pixels
    const CurveHit& hit = *static_cast<CurveHit*>(user);
    Rect2D reach(Point2D(static_cast<float>(hit.px), static_cast<float>(hit.py)));
    // A negative inset grows the rectangle, here from a point to 5 pixels on each side.
    reach.Inset(-kReach, -kReach);
    return !reach.Intersects(piece.GetBounds());
}

} // namespace

bool HitPointNear(int32_t px, int32_t py, int32_t x, int32_t y)
{
    // The subtraction is done in double because the difference of two int32_t values may overflow.
    // Unlike the segment test, this accepts a whole square, including offsets of exactly 3.
    return std::fabs(static_cast<double>(px) - x) <= kTolerance && std::fabs(static_cast<double>(py) - y) <= kTolerance;
}

bool HitSegmentNear(int32_t px, int32_t py, int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    float parameter;
    return HitSegmentNearParam(px, py, x1, y1, x2, y2, parameter);
}

bool HitSegmentNearParam(int32_t px, int32_t py, int32_t x1, int32_t y1, int32_t x2, int32_t y2, float& parameter)
{
    const DVector2 p(px, py);
    const DVector2 start(x1, y1);
    const DVector2 end(x2, y2);
    if (std::max(start.x, end.x) + kTolerance < p.x || std::min(start.x, end.x) - kTolerance > p.x ||
        std::max(start.y, end.y) + kTolerance < p.y || std::min(start.y, end.y) - kTolerance > p.y)
        return false;

    const DVector2 direction = end - start;
    const double along = DVector2Dot(direction, p - start);
    // Behind the start, the distance to that end counts. Offsets of (2, 2) hit with 8 < 9, while
    // (3, 0) misses with 9.
    if (along <= 0 && SquaredLength(p - start) < kSquaredTolerance) {
        parameter = 0;
        return true;
    }
    if (DVector2Dot(direction, p - end) >= 0 && SquaredLength(p - end) < kSquaredTolerance) {
        parameter = 1;
        return true;
    }
    const double squaredLength = SquaredLength(direction);
    // Both ends are the same point, which the two tests above have already found too far away;
    // going on would divide by zero.
    if (squaredLength == 0)
        return false;

    const double t = along / squaredLength;
    const DVector2 foot(SaturatingInt(start.x + t * direction.x), SaturatingInt(start.y + t * direction.y));
    if (!(SquaredLength(foot - p) < kSquaredTolerance))
        return false;
    parameter = static_cast<float>(std::clamp(t, 0.0, 1.0)); // the tolerance reaches a little beyond the ends
    return true;
}

bool HitCurveNear(int32_t px, int32_t py, const Bezier2D& curve, float& parameter)
{
    CurveHit hit{px, py, 0};
    if (!WalkBezierChords(curve, kChordError, &hit, HitChord, IsOutOfReach))
        return false;
    parameter = hit.parameter;
    return true;
}

bool HitBezierNear(int32_t px, int32_t py, const Bezier2D& curve)
{
    float parameter;
    return HitCurveNear(px, py, curve, parameter);
}
