#pragma once

#include "App/Geometry/Curves/Polynomial.h"

// What cubics in the plane and in space have in common, one coordinate at a time. Each result is
// computed in double and rounded once.

// `axis` is a pointer to the coordinate, `Bezier` the type of the curve.
template<auto axis, class Bezier>
double CoordinateAt(const Bezier& curve, double t)
{
    const double s = 1 - t;
    const double q0 = s * curve.p0.*axis + t * curve.p1.*axis;
    const double q1 = s * curve.p1.*axis + t * curve.p2.*axis;
    const double q2 = s * curve.p2.*axis + t * curve.p3.*axis;
    return s * (s * q0 + t * q1) + t * (s * q1 + t * q2);
}

// `first` and `second` must not be `curve`.
template<auto axis, class Bezier>
void SplitCoordinate(const Bezier& curve, double t, Bezier& first, Bezier& second)
{
    const double s = 1 - t;
    const double q0 = s * curve.p0.*axis + t * curve.p1.*axis;
    const double q1 = s * curve.p1.*axis + t * curve.p2.*axis;
    const double q2 = s * curve.p2.*axis + t * curve.p3.*axis;
    const double r0 = s * q0 + t * q1;
    const double r1 = s * q1 + t * q2;
    first.p0.*axis = curve.p0.*axis;
    first.p1.*axis = static_cast<float>(q0);
    first.p2.*axis = static_cast<float>(r0);
    first.p3.*axis = second.p0.*axis = static_cast<float>(s * r0 + t * r1);
    second.p1.*axis = static_cast<float>(r1);
    second.p2.*axis = static_cast<float>(q2);
    second.p3.*axis = curve.p3.*axis;
}

// The coordinate in powers of the parameter.
inline Polynomial CubicPolynomial(double p0, double p1, double p2, double p3)
{
    const double coefficients[4] = {p0, 3 * (p1 - p0), 3 * (p0 - 2 * p1 + p2), 3 * (p1 - p2) + p3 - p0};
    return Polynomial().Set(3, coefficients);
}
