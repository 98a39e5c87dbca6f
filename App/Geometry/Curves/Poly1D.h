#pragma once

#include "App/Geometry/Curves/Bezier1D.h"
#include "App/Geometry/Curves/NewtonBisectRoot.h"

#include <algorithm>
#include <cmath>

// A polynomial whose degree is known when the program is built, with its coefficients in ascending powers.
template<int degree>
struct Poly1D {
    double At(double t) const
    {
        double value = c[degree];
        for (int i = degree - 1; i >= 0; i--)
            value = value * t + c[i];
        return value;
    }

    Poly1D<degree - 1> Derivative() const requires(degree > 0)
    {
        Poly1D<degree - 1> derivative;
        for (int i = 0; i < degree; i++)
            derivative.c[i] = (i + 1) * c[i + 1];
        return derivative;
    }

    double c[degree + 1] = {};
};

template<int degree>
Poly1D<degree> operator+(Poly1D<degree> a, const Poly1D<degree>& b)
{
    for (int i = 0; i <= degree; i++)
        a.c[i] += b.c[i];
    return a;
}
template<int degree>
Poly1D<degree> operator*(Poly1D<degree> p, double factor)
{
    for (double& coefficient : p.c)
        coefficient *= factor;
    return p;
}
template<int degree>
Poly1D<degree> operator-(const Poly1D<degree>& a, const Poly1D<degree>& b)
{
    return a + b * -1;
}
template<int degreeA, int degreeB>
Poly1D<degreeA + degreeB> operator*(const Poly1D<degreeA>& a, const Poly1D<degreeB>& b)
{
    Poly1D<degreeA + degreeB> product;
    for (int i = 0; i <= degreeA; i++)
        for (int j = 0; j <= degreeB; j++)
            product.c[i + j] += a.c[i] * b.c[j];
    return product;
}

inline Poly1D<3> ToPoly1D(const Bezier1D& curve)
{
    const double(&p)[4] = curve.c;
    return {{p[0], 3 * (p[1] - p[0]), 3 * (p[0] - 2 * p[1] + p[2]), 3 * (p[1] - p[2]) + p[3] - p[0]}};
}

// Parameters, ascending when they come from PolyRealRoots. More than fit are left out.
class ParameterList {
public:
    void Add(double t)
    {
        if (count < kMost)
            values[count++] = t;
    }
    void Sort() { std::sort(values, values + count); }
    int Count() const { return count; }
    double operator[](int index) const { return values[index]; }
    const double* begin() const { return values; }
    const double* end() const { return values + count; }

private:
    static constexpr int kMost = 24;

    int count = 0;
    double values[kMost];
};

// The size of the larger of the sums of the positive and of the negative terms at t >= 0: what rounding
// errors are measured by.
template<int degree>
double TermBound(const Poly1D<degree>& p, double t)
{
    double positive = 0;
    double negative = 0;
    double power = 1;
    for (const double coefficient : p.c) {
        (coefficient > 0 ? positive : negative) += coefficient * power;
        power *= t;
    }
    return std::max(positive, -negative);
}

// The root between a and b, where p has the given values of opposite signs and no extremum.
template<int degree>
double RootBetween(const Poly1D<degree>& p, const Poly1D<degree - 1>& slope, double a, double valueA, double b,
                   double valueB, double tolerance)
{
    if (std::fabs(valueB - valueA) <= tolerance)
        return a + (b - a) * valueA / (valueA - valueB);
    if constexpr (degree == 2) {
        const double root = std::sqrt(std::max(0.0, p.c[1] * p.c[1] - 4 * p.c[2] * p.c[0]));
        const double q = (p.c[1] < 0 ? root - p.c[1] : -root - p.c[1]) / 2;
        const double t = q / p.c[2];
        return std::clamp(t >= a && t <= b ? t : p.c[0] / q, a, b);
    } else {
        return NewtonBisectRoot([&p](double t) { return p.At(t); }, [&slope](double t) { return slope.At(t); }, a, b,
                                tolerance * TermBound(p, b), 0);
    }
}

// The real roots between t0 and t1, found between the extrema. With `acceptTouching` a value below the
// tolerance at `t0` or an extremum is one too, and at `t1` behind a single extremum.
template<int degree>
ParameterList PolyRealRoots(const Poly1D<degree>& p, double t0, double t1, double tolerance, bool acceptTouching)
{
    const auto haveOppositeSigns = [](double a, double b) { return (a < 0 && b > 0) || (a > 0 && b < 0); };
    ParameterList roots;
    if constexpr (degree == 1) {
        if (p.c[1] != 0 && haveOppositeSigns(p.At(t0), p.At(t1)))
            roots.Add(-p.c[0] / p.c[1]);
    } else {
        const Poly1D<degree - 1> slope = p.Derivative();
        const ParameterList extrema = PolyRealRoots(slope, t0, t1, tolerance, false);
        double a = t0;
        double valueA = p.At(a);
        for (int i = 0; i <= extrema.Count(); i++) {
            const double b = i < extrema.Count() ? extrema[i] : t1;
            const double valueB = p.At(b);
            const bool touchesA = acceptTouching && std::fabs(valueA) < tolerance;
            const bool touchesB = acceptTouching && extrema.Count() == 1 && std::fabs(valueB) < tolerance;
            if (touchesA)
                roots.Add(a);
            if (touchesB)
                roots.Add(b);
            if (!touchesA && !touchesB && haveOppositeSigns(valueA, valueB))
                roots.Add(RootBetween(p, slope, a, valueA, b, valueB, tolerance));
            a = b;
            valueA = valueB;
        }
    }
    return roots;
}
