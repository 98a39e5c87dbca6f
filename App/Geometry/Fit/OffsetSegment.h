#pragma once

#include "App/Geometry/Curves/Poly1D.h"

#include <optional>

// The curvatures of a part of a curve lie between 1 / first and 1 / last, the largest first; both radii
// are never 0.
struct RadiusRange {
    double first;
    double last;
};

// A cubic together with what offsetting asks about it, computed once. Curvature is positive where the
// curve turns to the left with y up.
class OffsetSegment {
public:
    static constexpr double kSharpestCurvature = 1e10; // what stands for more, and for a point of rest

    explicit OffsetSegment(const DCubic2D& curve);

    const DCubic2D& Curve() const { return curve; }
    DVector2 PointAt(double t) const { return {x.At(t), y.At(t)}; }
    // The direction of travel at t, on the way to or from `otherEnd`. (0, 0) when the curve is a point.
    DVector2 OffsetTangentAt(double t, double otherEnd) const;

    double CurvatureAt(double t) const;
    double CurvatureSlopeAt(double t) const;
    const Poly1D<2>& CurvatureNumerator() const { return numerator; }
    const ParameterList& CurvatureExtrema() const;
    RadiusRange RadiusBounds(double t0, double t1) const;

    // Where the tangent is parallel to a direction. `acceptTouching` as for PolyRealRoots.
    ParameterList ParallelTangents(const DVector2& direction, double t0, double t1, bool acceptTouching) const;
    // Where the curve crosses the line through a point across `normal`; nothing when its ends lie on one side.
    std::optional<double> CrossingOf(const DVector2& point, const DVector2& normal, double t0, double t1) const;

private:
    DVector2 DerivativeAt(double t) const { return {dx.At(t), dy.At(t)}; }

    DCubic2D curve;
    Poly1D<3> x, y;
    Poly1D<2> dx, dy;
    Poly1D<1> ddx, ddy;
    Poly1D<2> numerator; // of the curvature, over the cube of the speed
    mutable std::optional<Poly1D<5>> slopeNumerator;
    mutable std::optional<ParameterList> extrema;

    const Poly1D<5>& SlopeNumerator() const;
};
