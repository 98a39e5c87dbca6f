#pragma once

#include "App/Geometry/Fit/BezierFit.h"

// Fits one cubic without choosing a cut: `splitIndex` is at most a proposal. Both tangents are unit vectors;
// that at the last sample points back into the run.
FitResult FitBezierCore(std::span<const FixedVector> samples, const FixedVector& startTangent,
                        const FixedVector& endTangent, Fixed tolerance, BezierFit& fit);
