/*
 * Answers what offsetting asks of one cubic: its direction, its curvature, the range of its radii,
 * and where it meets a given direction or line. The constructor turns the curve into polynomials
 * for position, derivatives and the numerator of the curvature, and the answers come from
 * evaluating these or finding their roots. The slope of the curvature and its extrema are worked
 * out on first use and kept, so asking RadiusBounds about many parts of a curve costs one root
 * search.
 */
#include "App/Geometry/Fit/OffsetSegment.h"

#include <cmath>

namespace {

constexpr double kParameterTolerance = 1e-8;
constexpr double kExtremumTolerance = 1e-12;
constexpr double kLeastSpeed = 1e-10; // below these a derivative has no direction
constexpr double kLeastAcceleration = 2e-10;
constexpr double kLeastCubedSpeed = 1e-25;
constexpr double kLeastCurvature = 1e-10;

DVector2 Unit(const DVector2& v)
{
    const double length = v.Length();
    return length > 0 ? v * (1 / length) : DVector2();
}

// x' y'' - y' x''. Its cubic terms cancel.
Poly1D<2> CurvatureNumeratorOf(const Poly1D<2>& dx, const Poly1D<2>& dy, const Poly1D<1>& ddx, const Poly1D<1>& ddy)
{
    const Poly1D<3> product = dx * ddy - dy * ddx;
    return {{product.c[0], product.c[1], product.c[2]}};
}

// Compares products before it divides, so a speed near 0 never becomes a divisor. A point of rest
// gets the positive limit whatever the sign of the numerator, which is why RadiusBounds settles
// that sign itself.
double HeldCurvature(double numerator, double cubedSpeed)
{
    constexpr double kSharpest = OffsetSegment::kSharpestCurvature;
    if (cubedSpeed < kLeastCubedSpeed || cubedSpeed * kSharpest <= numerator)
        return kSharpest;
    if (-cubedSpeed * kSharpest >= numerator)
        return -kSharpest;
    return numerator / cubedSpeed;
}

} // namespace

// Each initializer reads members set before it, and they are set in the order the class declares
// them: x and y, then dx, ddx and numerator. Moving a field there can break this.
OffsetSegment::OffsetSegment(const DCubic2D& curve)
    : curve(curve),
      x(ToPoly1D(curve.x)),
      y(ToPoly1D(curve.y)),
      dx(x.Derivative()),
      dy(y.Derivative()),
      ddx(dx.Derivative()),
      ddy(dy.Derivative()),
      numerator(CurvatureNumeratorOf(dx, dy, ddx, ddy))
{
}

DVector2 OffsetSegment::OffsetTangentAt(double t, double otherEnd) const
{
    const DVector2 speed = DerivativeAt(t);
    if (speed.Length() >= kLeastSpeed)
        return Unit(speed);
    // Beside a point of rest the curve leaves along its acceleration and arrives against it. With
    // t = 1 and otherEnd = 0 it arrives, so the sign flips.
    const DVector2 acceleration(ddx.At(t), ddy.At(t));
    if (acceleration.Length() >= kLeastAcceleration)
        return Unit(otherEnd < t ? -acceleration : acceleration);
    return Unit(curve.GetPoint(3) - curve.GetPoint(0));
}

// --- Curvature

double OffsetSegment::CurvatureAt(double t) const
{
    const double speed = DerivativeAt(t).Length();
    return HeldCurvature(numerator.At(t), speed * speed * speed);
}

double OffsetSegment::CurvatureSlopeAt(double t) const
{
    const DVector2 derivative = DerivativeAt(t);
    const double squaredSpeed = DVector2Dot(derivative, derivative);
    // With N the numerator and s the speed, the slope of N / s^3 is (s^2 N' - 3 s s' N) / s^5. The
    // speed must not be 0 here.
    return SlopeNumerator().At(t) / (squaredSpeed * squaredSpeed * std::sqrt(squaredSpeed));
}

const Poly1D<5>& OffsetSegment::SlopeNumerator() const
{
    if (!slopeNumerator) {
        const Poly1D<4> squaredSpeed = dx * dx + dy * dy;
        // Equals s s', the speed times its own slope.
        const Poly1D<3> halfItsSlope = dx * ddx + dy * ddy;
        slopeNumerator = squaredSpeed * numerator.Derivative() - halfItsSlope * numerator * 3;
    }
    return *slopeNumerator;
}

const ParameterList& OffsetSegment::CurvatureExtrema() const
{
    if (!extrema)
        extrema = PolyRealRoots(SlopeNumerator(), 0, 1, kExtremumTolerance, false);
    return *extrema;
}

// Between neighbouring extrema the curvature only rises or only falls, so the two ends and the
// extrema inside bound it. Curvatures from 0.5 down to -0.25 give {2, -4}.
RadiusRange OffsetSegment::RadiusBounds(double t0, double t1) const
{
    const auto isFinite = [](double curvature) { return std::fabs(curvature) < kSharpestCurvature; };
    const double atStart = CurvatureAt(t0);
    const double atEnd = CurvatureAt(t1);

    // At a point of rest the curvature has no sign of its own and takes that of the rest.
    double side = 0;
    for (const double curvature : {atStart, atEnd})
        if (isFinite(curvature) && std::fabs(curvature) > std::fabs(side))
            side = curvature;
    if (side == 0)
        side = CurvatureAt((t0 + t1) / 2);

    double largest = -INFINITY;
    double smallest = INFINITY;
    const auto extend = [&](double curvature) {
        if (!isFinite(curvature))
            curvature = std::copysign(curvature, side);
        largest = std::max(largest, curvature);
        smallest = std::min(smallest, curvature);
    };
    extend(atStart);
    extend(atEnd);
    for (const double t : CurvatureExtrema())
        if (t > t0 && t < t1)
            extend(CurvatureAt(t));

    const auto radiusOf = [side](double curvature) {
        // Keeps the radius finite where the curve is straight: its size is then 1e10.
        return 1 / (std::fabs(curvature) < kLeastCurvature ? std::copysign(kLeastCurvature, side) : curvature);
    };
    return {radiusOf(largest), radiusOf(smallest)};
}

// --- Places

ParameterList OffsetSegment::ParallelTangents(const DVector2& direction, double t0, double t1,
                                              bool acceptTouching) const
{
    // This cross product is 0 where the derivative is parallel to the direction, also when the two
    // point opposite ways.
    return PolyRealRoots(dx * direction.y - dy * direction.x, t0, t1, kParameterTolerance, acceptTouching);
}

std::optional<double> OffsetSegment::CrossingOf(const DVector2& point, const DVector2& normal, double t0,
                                                double t1) const
{
    Poly1D<3> distance = x * normal.x + y * normal.y;
    distance.c[0] -= DVector2Dot(point, normal);
    // Ends on opposite sides bracket the root for the search below. An end exactly on the line
    // gives 0 and counts as a crossing.
    if (distance.At(t0) * distance.At(t1) > 0)
        return std::nullopt;
    const Poly1D<2> slope = distance.Derivative();
    return NewtonBisectRoot([&](double t) { return distance.At(t); }, [&](double t) { return slope.At(t); }, t0, t1,
                            kParameterTolerance * TermBound(distance, t1), 0);
}
