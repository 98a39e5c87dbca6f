/*
 * Cuts parts out of cubics one coordinate at a time, and tests whether a cubic fits in a circle
 * around its middle.
 */
#include "App/Geometry/Curves/Bezier1D.h"

Bezier1D Bezier1D::Restricted(double t0, double t1) const
{
    // Returns the whole curve bit for bit, without rounding from the steps below.
    if (t0 == 0 && t1 == 1)
        return *this;
    // The coordinate's polar form, which takes a parameter for each of the three steps.
    const auto polar = [this](double a, double b, double d) {
        const double q0 = c[0] + a * (c[1] - c[0]);
        const double q1 = c[1] + a * (c[2] - c[1]);
        const double q2 = c[2] + a * (c[3] - c[2]);
        const double r0 = q0 + b * (q1 - q0);
        const double r1 = q1 + b * (q2 - q1);
        return r0 + d * (r1 - r0);
    };
    // For control values 0, 0, 0, 8 the polar form is 8abd, so the part from 0 to 0.5 gets 0, 0,
    // 0, 1.
    return {{polar(t0, t0, t0), polar(t0, t0, t1), polar(t0, t1, t1), polar(t1, t1, t1)}};
}

DCubic2D DCubic2D::Restricted(double t0, double t1) const
{
    DCubic2D part;
    part.x = x.Restricted(t0, t1);
    part.y = y.Restricted(t0, t1);
    return part;
}

bool DCubic2D::IsSmallerThan(double distance) const
{
    const DVector2 middle = (GetPoint(0) + GetPoint(3)) * 0.5;
    // Written as a negation so that a NaN distance answers false.
    for (int i = 0; i < 4; i++)
        if (!(DVector2Distance(middle, GetPoint(i)) <= distance))
            return false;
    return true;
}
