#pragma once

#include <cmath>

// An interval at whose ends a function has values of opposite signs.
struct RootBracket {
    double a, b;
    double fa, fb;

    // Replaces the end whose value has the same sign as that at x.
    void Narrow(double x, double fx)
    {
        if ((fx > 0) == (fa > 0)) {
            a = x;
            fa = fx;
        } else {
            b = x;
            fb = fx;
        }
    }
    // Where the chord between the ends is zero.
    double Secant() const { return fa == fb ? a : a + (b - a) * fa / (fa - fb); }
};

// A root of f between a and b, a < b, where f has opposite signs: bisects and takes a Newton step where
// that stays inside. Ends when a value is within `tolerance`, the interval within `widthTolerance`, or
// nothing improves.
template<class Function, class Derivative>
double NewtonBisectRoot(Function&& f, Derivative&& fprime, double a, double b, double tolerance, double widthTolerance)
{
    constexpr int kMostPasses = 16000;

    RootBracket bracket{a, b, f(a), f(b)};
    if (std::fabs(bracket.fa) <= tolerance || std::fabs(bracket.fb) <= tolerance)
        return bracket.Secant();

    for (int pass = 0; pass < kMostPasses; pass++) {
        const RootBracket before = bracket;

        const double middle = (bracket.a + bracket.b) * 0.5;
        const double middleValue = f(middle);
        if (middleValue == 0)
            return middle;
        bracket.Narrow(middle, middleValue);
        if (std::fabs(middleValue) <= tolerance)
            break;

        const bool fromA = std::fabs(bracket.fa) < std::fabs(bracket.fb);
        const double x = fromA ? bracket.a : bracket.b;
        double value = fromA ? bracket.fa : bracket.fb;
        double slope = fprime(x);
        if (slope < 0) {
            value = -value;
            slope = -slope;
        }
        const double reach = (bracket.b - bracket.a) * slope;
        if (fromA ? -reach < value && value < 0 : 0 < value && value < reach) {
            const double next = x - value / slope;
            if (next == x)
                break;
            const double nextValue = f(next);
            if (nextValue == 0)
                return next;
            bracket.Narrow(next, nextValue);
            if (std::fabs(nextValue) <= tolerance)
                break;
        }

        const bool improved =
            std::fabs(bracket.fa) < std::fabs(before.fa) || std::fabs(bracket.fb) < std::fabs(before.fb);
        if (!improved || bracket.b - bracket.a <= widthTolerance)
            break;
    }
    return bracket.Secant();
}
