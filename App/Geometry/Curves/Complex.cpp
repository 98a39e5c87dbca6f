/*
 * Computes quotients and roots from the ratio of the smaller part to the larger, which avoids
 * squaring large parts.
 */
#include "App/Geometry/Curves/Complex.h"

// Divides both parts by the larger part of b first, so that nothing overflows on the way.
Complex ComplexDivide(const Complex& a, const Complex& b)
{
    if (std::fabs(b.re) >= std::fabs(b.im)) {
        const double r = b.im / b.re;
        const double denominator = b.re + b.im * r;
        return {(a.re + a.im * r) / denominator, (a.im - a.re * r) / denominator};
    }
    const double r = b.re / b.im;
    const double denominator = b.re * r + b.im;
    return {(a.re * r + a.im) / denominator, (a.im * r - a.re) / denominator};
}

// The root whose real part is not negative: for -4 + 0i, w is 2 and the result 0 + 2i.
Complex ComplexSqrt(const Complex& z)
{
    // Zero would make the ratio below 0 / 0.
    if (z.re == 0 && z.im == 0)
        return {};
    const double x = std::fabs(z.re);
    const double y = std::fabs(z.im);
    const double w = y <= x ? std::sqrt(x) * std::sqrt((1 + std::sqrt(1 + (y / x) * (y / x))) / 2)
                            : std::sqrt(y) * std::sqrt((x / y + std::sqrt(1 + (x / y) * (x / y))) / 2);
    if (z.re >= 0)
        return {w, z.im / (2 * w)};
    const double im = z.im >= 0 ? w : -w;
    return {z.im / (2 * im), im};
}
