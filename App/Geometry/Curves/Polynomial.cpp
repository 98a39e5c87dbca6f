/*
 * Does arithmetic on small real polynomials and finds their real roots without allocating.
 * RootsInInterval first settles constants, lines and polynomials that clearly miss zero. Only then
 * does AllRealRoots search the complex plane: LaguerreRoot finds one root, Deflate divides it out,
 * and PolishRoot sharpens the real ones. The derivative is stored beside the coefficients, so code
 * that writes coef directly must call UpdateDerivative before it evaluates a slope or polishes a
 * root.
 */
#include "App/Geometry/Curves/Polynomial.h"

#include <algorithm>
#include <cmath>
#include <iostream>

namespace {

// Leading coefficients below this count as absent, because the root searches divide by the leading
// one.
constexpr double kNoCoefficient = 1e-20;
constexpr double kFlat = 1e-18; // a slope that no Newton step is taken from

// Sums from the constant upwards, with a running power.
double EvalPowers(const double* coefficients, int degree, double x)
{
    // For degree -1, which the derivative of a constant has, the loop does not run and the sum is
    // 0.
    double sum = 0;
    double power = 1;
    for (int i = 0; i <= degree; i++) {
        sum += coefficients[i] * power;
        power *= x;
    }
    return sum;
}

// Whether the value in the middle of the interval outweighs all that can change towards its ends. Most polynomials
// that are asked for roots have none there, and this costs far less than finding them.
bool StaysOffZero(const Polynomial& polynomial, double lo, double hi)
{
    constexpr double kSafety = 1.01;
    const int degree = polynomial.degree;
    const double middle = (lo + hi) / 2, reach = std::fabs(hi - lo) / 2;
    double around[Polynomial::kMaxDegree + 1]; // in powers of the distance from the middle
    std::ranges::copy(polynomial.coef, around);
    // Repeated synthetic division expands the polynomial around the middle. For x^2 + 3 from 0 to
    // 2 the coefficients 3, 0, 1 become 4, 2, 1. The change is then at most (1 * 1 + 2) * 1 = 3,
    // and 4 > 3.03 rules out a root.
    for (int settled = 0; settled < degree; settled++)
        for (int i = degree - 1; i >= settled; i--)
            around[i] += middle * around[i + 1];
    double change = 0;
    for (int i = degree; i > 0; i--)
        change = (change + std::fabs(around[i])) * reach;
    return std::fabs(around[0]) > kSafety * change;
}

// The polynomial whose coefficients up to `degree` are set, in its lasting form.
Polynomial Completed(Polynomial result, int degree)
{
    result.degree = degree;
    result.Trim(kNoCoefficient);
    result.UpdateDerivative();
    return result;
}

double CoefficientOf(const Polynomial& polynomial, int index)
{
    // Trim lowers the degree without clearing coef, so entries above the degree may be stale and
    // must count as 0.
    return index <= polynomial.degree ? polynomial.coef[index] : 0;
}

// Divides a polynomial by (variable - root), dropping the rest.
void Deflate(Complex* a, int degree, const Complex& root)
{
    // Dividing x^2 - 3x + 2 by x - 1 turns 2, -3, 1 into -2, 1, which is x - 2, and leaves 0 in
    // carried. The old top entry stays behind, so the caller must go on with a degree one lower.
    Complex carried = a[degree];
    for (int k = degree - 1; k >= 0; k--) {
        const Complex old = a[k];
        a[k] = carried;
        carried = root * carried + old;
    }
}

} // namespace

Polynomial& Polynomial::Set(int newDegree, const double* coefficients)
{
    degree = std::min(newDegree, kMaxDegree);
    std::copy_n(coefficients, degree + 1, coef);
    UpdateDerivative();
    return *this;
}

void Polynomial::UpdateDerivative()
{
    for (int i = 1; i <= degree; i++)
        deriv[i - 1] = i * coef[i];
}

double Polynomial::Eval(double x) const
{
    return EvalPowers(coef, degree, x);
}

double Polynomial::EvalDerivative(double x) const
{
    return EvalPowers(deriv, degree - 1, x);
}

Polynomial Polynomial::Derivative() const
{
    return Polynomial().Set(degree - 1, deriv);
}

void Polynomial::Trim(double eps)
{
    // The constant stays however small it is. deriv needs no update, as its lower entries do not
    // depend on the dropped coefficients.
    while (degree > 0 && std::fabs(coef[degree]) < eps)
        degree--;
}

bool Polynomial::IsZero(double eps)
{
    Trim(kNoCoefficient);
    return std::all_of(coef, coef + degree + 1, [eps](double value) { return std::fabs(value) <= eps; });
}

int Polynomial::RootsInInterval(double* roots, double lo, double hi)
{
    Trim(kNoCoefficient);
    if (degree == 0) {
        if (coef[0] != 0)
            return 0;
        roots[0] = lo;
        return 1;
    }
    const auto inside = [lo, hi](double root) { return lo <= root && root <= hi; };
    if (degree == 1) {
        // Written even when the answer is 0, so roots needs room for it.
        roots[0] = -coef[0] / coef[1];
        return inside(roots[0]) ? 1 : 0;
    }
    if (StaysOffZero(*this, lo, hi))
        return 0;
    double all[kMaxDegree];
    const int count = AllRealRoots(all);
    return static_cast<int>(std::copy_if(all, all + count, roots, inside) - roots);
}

int Polynomial::AllRealRoots(double* roots) const
{
    constexpr double kRootPrecision = 2e-6;

    Complex rest[kMaxDegree + 1];
    for (int i = 0; i <= degree; i++)
        rest[i].re = coef[i];

    Complex found[kMaxDegree + 1];
    for (int j = degree; j >= 1; j--) {
        Complex x;
        LaguerreRoot(rest, j, x, kRootPrecision);
        // An imaginary part this small beside the real one is taken for noise of the search.
        // Clearing it before the division marks the root as real for the count below.
        if (std::fabs(x.im) <= 2 * kRootPrecision * std::fabs(x.re))
            x.im = 0;
        found[j] = x;
        Deflate(rest, j, x);
    }

    int count = 0;
    for (int j = 1; j <= degree; j++)
        if (found[j].im == 0)
            roots[count++] = PolishRoot(found[j].re);
    return count;
}

double Polynomial::PolishRoot(double x) const
{
    constexpr int kMostSteps = 31;
    constexpr double kSettled = 1e-15;

    double slope = EvalDerivative(x);
    if (std::fabs(slope) < kFlat)
        return x;
    double next = x - Eval(x) * (1 / slope);
    for (int step = 0; step < kMostSteps; step++) {
        // The limit is absolute. From 8 upwards neighbouring doubles lie more than 1e-15 apart, so
        // there it is met only when both are equal.
        if (std::fabs(next - x) <= kSettled)
            return next;
        x = next;
        slope = EvalDerivative(x);
        if (std::fabs(slope) < kFlat)
            return x;
        next = x - Eval(x) * (1 / slope);
    }
    return x;
}

Polynomial operator+(const Polynomial& a, const Polynomial& b)
{
    Polynomial sum;
    const int degree = std::max(a.degree, b.degree);
    for (int i = 0; i <= degree; i++)
        sum.coef[i] = CoefficientOf(a, i) + CoefficientOf(b, i);
    return Completed(sum, degree);
}

Polynomial operator-(const Polynomial& a, const Polynomial& b)
{
    Polynomial difference;
    const int degree = std::max(a.degree, b.degree);
    for (int i = 0; i <= degree; i++)
        difference.coef[i] = CoefficientOf(a, i) - CoefficientOf(b, i);
    return Completed(difference, degree);
}

Polynomial operator*(const Polynomial& a, const Polynomial& b)
{
    Polynomial product;
    // One without coefficients makes the product zero too.
    if (a.degree + b.degree > Polynomial::kMaxDegree || a.degree < 0 || b.degree < 0)
        return product;
    for (int i = 0; i <= a.degree; i++)
        for (int j = 0; j <= b.degree; j++)
            product.coef[i + j] += a.coef[i] * b.coef[j];
    return Completed(product, a.degree + b.degree);
}

void LaguerreRoot(const Complex* a, int degree, Complex& x, double eps)
{
    constexpr int kMostIterations = 99;
    constexpr int kFreeIterations = 6; // after these every step must be shorter than the one before
    constexpr double kRoundingError = 6e-8;

    const double m = degree;
    double lastStep = ComplexAbs(x);
    for (int iteration = 1; iteration <= kMostIterations; iteration++) {
        // The value b, the derivative d and half the second derivative f at x.
        Complex b = a[degree];
        Complex d;
        Complex f;
        double error = ComplexAbs(b);
        const double size = ComplexAbs(x);
        for (int k = degree - 1; k >= 0; k--) {
            f = x * f + d;
            d = x * d + b;
            b = x * b + a[k];
            error = ComplexAbs(b) + size * error;
        }
        // The bound grows with every rounding in the loop above; a value within this share of it
        // cannot be told from zero.
        if (ComplexAbs(b) <= error * kRoundingError)
            return;

        const Complex g = ComplexDivide(d, b);
        const Complex g2 = g * g;
        const Complex h = g2 - 2 * ComplexDivide(f, b);
        const Complex root = ComplexSqrt((m - 1) * (m * h - g2));
        const Complex plus = g + root;
        const Complex minus = g - root;
        // The larger divisor gives the shorter step and avoids cancellation. For degree 1 root is
        // 0 and one step is exact: 2x - 6 at x = 0 has g = -1/3, so the step is -3 and next is 3.
        const Complex divisor = ComplexAbs(plus) < ComplexAbs(minus) ? minus : plus;
        // Where both derivatives vanish nothing tells the way: leave, in another direction each time.
        const Complex step = divisor == Complex() ? (1 + size) * Complex{std::cos(iteration), std::sin(iteration)}
                                                  : ComplexDivide({m, 0}, divisor);
        const Complex next = x - step;
        if (next == x)
            return;
        x = next;
        const double length = ComplexAbs(step);
        if (iteration > kFreeIterations && !(length < lastStep)) // nor is a NaN
            return;
        lastStep = length;
        if (length <= eps * ComplexAbs(x))
            return;
    }
    std::cerr << " Too many iters in laguerr" << std::endl;
}
