#pragma once

#include "App/Geometry/DVector2.h"

#include <algorithm>

// One coordinate of a cubic: its control values.
struct Bezier1D {
    double At(double t) const
    {
        const double s = 1 - t;
        const double q0 = s * c[0] + t * c[1];
        const double q1 = s * c[1] + t * c[2];
        const double q2 = s * c[2] + t * c[3];
        return s * (s * q0 + t * q1) + t * (s * q1 + t * q2);
    }
    // The part between t0 and t1 as a curve of its own.
    Bezier1D Restricted(double t0, double t1) const;

    double c[4];
};

// A cubic in double precision.
struct DCubic2D {
    DCubic2D() = default;
    DCubic2D(const DVector2& p0, const DVector2& p1, const DVector2& p2, const DVector2& p3)
        : x{p0.x, p1.x, p2.x, p3.x},
          y{p0.y, p1.y, p2.y, p3.y}
    {
    }
    // A straight piece: the inner control points lie on the ends.
    DCubic2D(const DVector2& from, const DVector2& to) : DCubic2D(from, from, to, to) {}

    DVector2 GetPoint(int index) const { return {x.c[index], y.c[index]}; }
    DVector2 At(double t) const { return {x.At(t), y.At(t)}; }
    DCubic2D Restricted(double t0, double t1) const;
    // Whether all four points lie within `distance` of the middle between the ends.
    bool IsSmallerThan(double distance) const;

    Bezier1D x;
    Bezier1D y;
};
