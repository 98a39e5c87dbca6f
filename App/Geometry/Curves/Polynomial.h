#pragma once

#include "App/Geometry/Curves/Complex.h"

#include <cstdint>

// A real polynomial of degree 10 at most, with its derivative. Arrays of roots have room for
// kMaxDegree numbers. Nothing here allocates or fails.
class Polynomial {
public:
    static constexpr int kMaxDegree = 10;

    Polynomial() = default;
    explicit Polynomial(double value) { coef[0] = value; }

    // Coefficients from the constant upwards; a degree above kMaxDegree is cut off.
    Polynomial& Set(int degree, const double* coefficients);
    void UpdateDerivative(); // after a change to coef

    double Eval(double x) const;
    double EvalDerivative(double x) const;
    Polynomial Derivative() const; // that of a constant has degree -1

    // Drops leading coefficients smaller than eps.
    void Trim(double eps);
    bool IsZero(double eps); // trims

    // The real roots from lo to hi, neither sorted nor merged; answers their number. The zero polynomial
    // has the one root lo. Trims.
    int RootsInInterval(double* roots, double lo, double hi);
    int AllRealRoots(double* roots) const;
    double PolishRoot(double x) const;

    int32_t degree = 0;
    double coef[kMaxDegree + 1] = {};
    double deriv[kMaxDegree] = {};
};

Polynomial operator+(const Polynomial& a, const Polynomial& b);
Polynomial operator-(const Polynomial& a, const Polynomial& b);
Polynomial operator*(const Polynomial& a, const Polynomial& b); // zero when the degree passes kMaxDegree

// Moves x towards a root of the complex polynomial with the coefficients a[0] to a[degree].
void LaguerreRoot(const Complex* a, int degree, Complex& x, double eps);
