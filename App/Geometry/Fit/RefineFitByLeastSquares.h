#pragma once

#include "App/Geometry/Curves/TangentTriangle.h"
#include "App/Geometry/Fit/VerifyBezierFit.h"

// Moves the inner control points of a fit along the triangle's sides to where the measured samples want them.
// `a` and `b` tell how far from the tip they lie.
FitResult RefineFitByLeastSquares(std::span<const FixedVector> samples, const TangentTriangle& triangle, Fract a,
                                  Fract b, const FitMeasures& measures, Fixed tolerance, BezierFit& fit);

// Two equations m[k][0] x[0] + m[k][1] x[1] = r[k] for values between 0 and 1.
struct EquationPair {
    enum Outcome { kSolved = 0, kClamped = 1, kNoSolution = 2 }; // values up to 1 outside are clamped

    Outcome SolveClamped2x2(Fract (&x)[2]) const;

    int32_t m[2][2] = {};
    int32_t r[2] = {};
};
