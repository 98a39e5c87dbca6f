#pragma once

#include "App/Geometry/Fit/OffsetSegment.h"

// A part of a curve.
struct OffsetPiece {
    double Middle() const { return (t0 + t1) / 2; }
    DCubic2D Curve() const { return segment.Curve().Restricted(t0, t1); }
    double Chord() const { return DVector2Distance(PointAt(t0), PointAt(t1)); }
    // As DCubic2D's, without cutting out curves that are too long anyway.
    bool IsSmallerThan(double distance) const { return Chord() <= 2 * distance && Curve().IsSmallerThan(distance); }
    DVector2 PointAt(double t) const { return segment.PointAt(t); }
    // The direction of travel at an end of the piece, or inside it.
    DVector2 TangentAt(double t) const { return segment.OffsetTangentAt(t, t < t1 ? t1 : t0); }

    const OffsetSegment& segment;
    double t0 = 0;
    double t1 = 1;
};

// Whether the offset curve stays within `tolerance` of `distance` beside the input, whose piece has neither an
// inflection nor a cusp of its offset inside.
bool VerifyOffsetPiece(const OffsetPiece& input, const OffsetPiece& offset, double distance, double tolerance);

// The height of an arc of the given radius over a chord, at most a half circle's. It has the radius' sign.
double Sagitta(double radius, double chord);
