#include "App/Scene/Solids/Bevel/AnchorFrames.h"

#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kNoTurn = 1e-4; // the sine between segments that lie on each other where they meet
constexpr double kSharpestAngle = 0.10004227272431496; // radians; its miter is just below 20

// Halfway between the two directions, so that both segments stay parallel to themselves. `turn` is positive for a
// turn to the left.
AnchorFrame AnchorBisector(const Point2D& arriving, const Point2D& leaving, double turn)
{
    const double turnCosine = std::clamp(Dot(arriving, leaving), -1.0, 1.0);
    const float miter = MiterFactor(std::acos(-turnCosine));
    if (turnCosine >= 0)
        return {RightOf(Normalized(arriving + leaving)), miter};
    // In a sharp turn the sum of the two is too short to be trusted.
    const Point2D intoCorner = Normalized(leaving - arriving);
    return {turn > 0 ? -intoCorner : intoCorner, miter};
}

// Where two segments turn back on each other, their bends tell to which side.
double TurnBetween(const Bezier2D& before, const Bezier2D& after)
{
    const double turn = Cross(EndDirection(before), StartDirection(after));
    return std::fabs(turn) > kNoTurn ? turn : Cross(before.p3 - before.PointAt(0.9), after.PointAt(0.1) - after.p0);
}

} // namespace

std::vector<AnchorFrame> BuildAnchorTables(const Path2D& contour)
{
    const int32_t count = contour.segments.Count();
    const bool closed = contour.EndsAtStart();
    const auto curve = [&](int32_t i) { return contour.segments[i]->Curve(contour.GetAnchor(i)); };

    std::vector<AnchorFrame> frames;
    frames.reserve(static_cast<std::size_t>(count) + 1);
    for (int32_t i = 0; i <= count; i++) {
        const Point2D arriving =
            i > 0 || closed ? EndDirection(curve((i + count - 1) % count)) : StartDirection(curve(0));
        const Point2D leaving = i < count || closed ? StartDirection(curve(i % count)) : arriving;
        const double turn =
            closed || (i > 0 && i < count) ? TurnBetween(curve((i + count - 1) % count), curve(i % count)) : 0;
        frames.push_back(AnchorBisector(arriving, leaving, turn));
    }
    return frames;
}

float MiterFactor(double angle)
{
    const double inner = std::min(angle, 2 * std::numbers::pi - angle);
    return static_cast<float>(1 / std::sin(std::max(inner, kSharpestAngle) / 2));
}

Point2D StartDirection(const Bezier2D& curve)
{
    const Point2D& next = !Coincide(curve.p1, curve.p0)   ? curve.p1
                          : !Coincide(curve.p2, curve.p0) ? curve.p2
                                                          : curve.p3;
    return Normalized(next - curve.p0);
}

Point2D EndDirection(const Bezier2D& curve)
{
    return -StartDirection({curve.p3, curve.p2, curve.p1, curve.p0});
}
