/*
 * Checks polynomials with coefficients from the lowest power up, the complex helpers, and a root
 * finder that works within a bracket. Small builders make polynomials from coefficients or from
 * known roots, so that the expected roots are given beforehand. Other tests cover the limit of
 * degree 10 and what is left when leading terms vanish.
 */
#include "App/Geometry/Curves/Polynomial.h"
#include "App/Geometry/Curves/NewtonBisectRoot.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace {

// Of({2, 3}) is 2 + 3x. The list needs at least one number, since its size less one is the degree.
Polynomial Of(std::vector<double> coefficients)
{
    return Polynomial().Set(static_cast<int>(coefficients.size()) - 1, coefficients.data());
}

// (x - r1) (x - r2) ...
Polynomial WithRoots(const std::vector<double>& roots)
{
    Polynomial product(1);
    for (double root : roots)
        product = product * Of({-root, 1});
    return product;
}

// Takes a copy, so whatever the search does to the polynomial stays here. The array suffices
// because there are no more roots than the degree.
std::vector<double> RootsOf(Polynomial polynomial, double lo, double hi)
{
    double roots[Polynomial::kMaxDegree];
    const int count = polynomial.RootsInInterval(roots, lo, hi);
    return {roots, roots + count};
}

} // namespace

TEST(Polynomial, FindsItsRootsInAnInterval)
{
    // The zero polynomial answers with the lower bound, and both bounds belong to the interval.
    // The term 1e-21 must be ignored, or the line would be solved as a parabola. A double root is
    // listed twice, with a wide tolerance, because an error e in the value shifts it by about √e.
    const struct {
        const char* what;
        Polynomial polynomial;
        double lo, hi;
        std::vector<double> roots;
        double tolerance;
    } cases[] = {
        {"zero", Polynomial(), 2, 3, {2}, 0},
        {"a constant", Polynomial(5), 0, 1, {}, 0},
        {"a derivative of a constant", Polynomial(5).Derivative(), 0, 1, {}, 0},
        {"a line that looks like a parabola", Of({2, 3, 1e-21}), -1, 0, {-2.0 / 3}, 1e-15},
        {"a line at the bound", Of({-1, 1}), 0, 1, {1}, 0},
        {"a line outside", Of({-1.5, 1}), 0, 1, {}, 0},
        {"three, last found first", WithRoots({0.25, 0.5, 0.75}), 0, 1, {0.75, 0.5, 0.25}, 1e-15},
        {"the middle one", WithRoots({0.25, 0.5, 0.75}), 0.3, 0.6, {0.5}, 1e-15},
        {"a double root", WithRoots({0.5, 0.5}), 0, 1, {0.5, 0.5}, 1e-7},
        {"none real", Of({1, 0, 1}), -10, 10, {}, 0},
        {"x^3 = 8", Of({-8, 0, 0, 1}), -10, 10, {2}, 1e-14},
        {"x^3 = -1e-6", Of({1e-6, 0, 0, 1}), -10, 10, {-0.01}, 1e-14},
        {"x^5 = 1", Of({-1, 0, 0, 0, 0, 1}), -10, 10, {1}, 1e-14},
    };
    for (const auto& c : cases) {
        const std::vector<double> roots = RootsOf(c.polynomial, c.lo, c.hi);
        ASSERT_EQ(roots.size(), c.roots.size()) << c.what;
        for (size_t i = 0; i < roots.size(); i++)
            EXPECT_NEAR(roots[i], c.roots[i], c.tolerance) << c.what;
    }
}

TEST(Polynomial, FindsTenRoots)
{
    std::vector<double> expected;
    for (int i = 0; i < 10; i++)
        expected.push_back(i - 4.5);
    // Ten roots from -4.5 to 4.5 use the full degree. They are sorted because the search promises
    // no rising order.
    std::vector<double> roots = RootsOf(WithRoots(expected), -10, 10);
    std::sort(roots.begin(), roots.end());
    ASSERT_EQ(roots.size(), 10u);
    for (int i = 0; i < 10; i++)
        EXPECT_NEAR(roots[i], expected[i], 1e-6);
}

TEST(Polynomial, KeepsToItsCapacity)
{
    // Degrees 5 + 5 just fit. 5 + 6 do not, and the product becomes zero instead of a cut-off
    // polynomial, while Set given 13 coefficients keeps degree 10.
    const Polynomial five = Of({1, 0, 0, 0, 0, 2});
    const Polynomial six = Of({1, 0, 0, 0, 0, 0, 3});
    EXPECT_EQ((five * five).degree, 10);
    EXPECT_EQ((five * five).coef[10], 4);
    Polynomial tooHigh = five * six;
    EXPECT_EQ(tooHigh.degree, 0);
    EXPECT_TRUE(tooHigh.IsZero(0));
    EXPECT_EQ(Of(std::vector<double>(13, 1.0)).degree, 10);
}

TEST(Polynomial, DerivesTrimsAndCancels)
{
    const Polynomial cubic = Of({1, 2, 3, 4});
    // 1 + 4 + 12 + 32 = 49, and the slope 2 + 6x + 12x² gives 2 + 12 + 48 = 62.
    EXPECT_EQ(cubic.Eval(2), 49);
    EXPECT_EQ(cubic.EvalDerivative(2), 62);
    EXPECT_EQ(cubic.Derivative().Eval(2), 62);
    EXPECT_EQ(Polynomial(7).EvalDerivative(3), 0);
    // The cubic terms cancel, so the degree must drop to that of the highest term left.
    EXPECT_EQ((cubic - Of({0, 0, 0, 4})).degree, 2);

    Polynomial almostNothing = Of({1e-10, 1e-30});
    EXPECT_TRUE(almostNothing.IsZero(1e-9));
    EXPECT_EQ(almostNothing.degree, 0);
    EXPECT_EQ(Of({5, 0, 1}).PolishRoot(0), 0) << "no step from where it is flat";
}

TEST(Complex, DividesAndTakesRoots)
{
    // Of the two square roots, the one whose real part is not negative is expected: -3 - 4i gives
    // 1 - 2i and not -1 + 2i.
    const struct {
        Complex square, root;
    } cases[] = {{{-4, 0}, {0, 2}}, {{0, -2}, {1, -1}}, {{0, 0}, {0, 0}}, {{3, 4}, {2, 1}}, {{-3, -4}, {1, -2}}};
    for (const auto& c : cases) {
        const Complex root = ComplexSqrt(c.square);
        EXPECT_NEAR(root.re, c.root.re, 1e-15);
        EXPECT_NEAR(root.im, c.root.im, 1e-15);
    }
    EXPECT_EQ(ComplexDivide({1, 3}, {1, 1}), (Complex{2, 1}));
    EXPECT_EQ(ComplexDivide({-2, 4}, {0, 2}), (Complex{2, 1}));
}

TEST(NewtonBisectRoot, ClosesInOnTheRoot)
{
    int calls = 0;
    const auto cubic = [&calls](double x) {
        calls++;
        return x * x * x - 2;
    };
    const auto slope = [](double x) { return 3 * x * x; };
    EXPECT_NEAR(NewtonBisectRoot(cubic, slope, 1, 2, 1e-12, 0), 1.2599210498948732, 1e-13);
    // Halving alone would take about 40 calls for this precision, so a count below 20 shows that
    // the slope is put to use.
    EXPECT_LT(calls, 20);

    EXPECT_EQ(NewtonBisectRoot([](double x) { return x - 0.5; }, [](double) { return 1.0; }, 0, 1, 0, 0), 0.5);
    // With a value that is small enough at an end, the chord tells.
    calls = 0;
    // The values at the ends are -1 and 6, and -1 is within 1.5. The chord between them crosses
    // zero at 1 + 1/7, after no more than the two calls for the ends.
    EXPECT_NEAR(NewtonBisectRoot(cubic, slope, 1, 2, 1.5, 0), 1 + 1.0 / 7, 1e-15);
    EXPECT_EQ(calls, 2);
    // Falling, and flat where Newton's step would leave the bracket.
    const auto falling = [](double x) { return 0.001 - x * x * x; };
    // The value goes from 1.001 at -1 to -26.999 at 3, the opposite signs to the cubic above. The
    // slope is zero at 0, inside the bracket.
    EXPECT_NEAR(NewtonBisectRoot(
                    falling, [](double x) { return -3 * x * x; }, -1, 3, 1e-15, 0),
                0.1, 1e-12);
}
