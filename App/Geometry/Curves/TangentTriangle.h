#pragma once

#include "App/Geometry/Fixed.h"

// Between the ends of a run and the place where its end tangents meet.
struct TangentTriangle {
    FixedVector tip;
    Fixed height = 0; // of the tip above the chord
    Fixed chord = 0;
    bool turnsLeft = false; // with y up
};

enum class TangentCase {
    kTriangle,
    kSShaped, // the tangents lie on opposite sides of the chord
    kFlat,    // they run along the chord, or the ends coincide
    kOutOfRange,
    kTurnsAway, // both point away from the chord
};

// The tangents are unit vectors that point into the run: that at p3 against the direction of travel.
TangentCase IntersectTangentLines(const FixedVector& p0, const FixedVector& t0, const FixedVector& p3,
                                  const FixedVector& t1, TangentTriangle& triangle);
