#pragma once

#include "App/Geometry/Fit/BezierFit.h"

#include <cstdint>

// Where samples were found beside a curve. Runs short enough for this have their fit refined from it.
struct FitMeasures {
    static constexpr int kMost = 8;

    struct Measure {
        FixedVector from, to; // the chord of the curve beside the sample
        Fract parameter;      // of the curve
    };

    int count = 0;
    Measure measures[kMost];
    int64_t extentSum = 0; // of the chords, along the axis they were walked by
};

// kFitAccepted when every sample between the first and the last lies within the tolerance of the curve, else
// kFitTooFar. `error` becomes the largest distance measured. With `measures`, at most 8 samples.
FitResult VerifyBezierFit(std::span<const FixedVector> samples, const FixedBezier& curve, Fixed tolerance,
                          Fixed flatteningTolerance, Fixed& error, FitMeasures* measures = nullptr);
