#pragma once

#include "App/Geometry/FixedVectorMath.h"

#include <span>

// Every coordinate, and the place where the end tangents meet, must stay inside this.
constexpr Fixed kFitRange = 16384 * kFixedOne;
constexpr int kMostFitSamples = 200;

enum FitResult {
    kFitAccepted = 0,
    kFitTooManySamples = 1,
    kFitSShaped = 2,    // the tangents lie on opposite sides of the chord
    kFitTurnsAway = 3,  // both tangents point away from the chord: a turn of more than 180 degrees
    kFitOutOfRange = 4, // also for no samples
    kFitNoShape = 5,
    kFitTooFar = 6, // a sample lies off the curve found
};

struct BezierFit {
    FixedBezier curve;        // from the first sample to the last; whole only when the fit was accepted
    Fixed error = 0;          // the largest distance measured
    int splitIndex = -1;      // where to cut the run when one curve does not do
    FixedVector splitTangent; // the direction to give both parts there
};

// Fits one cubic to a run of samples with the given directions of travel at its ends, which may have any
// length but 0, so that no sample lies farther away than the tolerance.
FitResult FitBezierToRun(std::span<const FixedVector> samples, const FixedVector& startTangent,
                         const FixedVector& endTangent, Fixed tolerance, BezierFit& fit);
