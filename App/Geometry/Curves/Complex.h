/*
 * A complex number in double precision, with its simple arithmetic inline and division and square
 * root only declared.
 */
#pragma once

#include <cmath>

struct Complex {
    double re = 0;
    double im = 0;

    bool operator==(const Complex&) const = default;
};

inline Complex operator+(const Complex& a, const Complex& b)
{
    return {a.re + b.re, a.im + b.im};
}
inline Complex operator-(const Complex& a, const Complex& b)
{
    return {a.re - b.re, a.im - b.im};
}
/* The product of the imaginary parts is subtracted: (1 + 2i)(3 + 4i) = (3 - 8) + (4 + 6)i = -5 +
   10i. */
inline Complex operator*(const Complex& a, const Complex& b)
{
    return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
}
inline Complex operator*(double factor, const Complex& z)
{
    return {factor * z.re, factor * z.im};
}

inline double ComplexAbs(const Complex& z)
{
    return std::sqrt(z.re * z.re + z.im * z.im);
}
Complex ComplexDivide(const Complex& a, const Complex& b);
Complex ComplexSqrt(const Complex& z);
