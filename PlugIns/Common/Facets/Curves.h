#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <array>
#include <vector>

// The host's curves and patches as points.

ZVPoint3D EvalBezier3D(const std::array<ZVPoint3D, 4>& controlPoints, float t);

class PatchPoints {
public:
    explicit PatchPoints(ZVPatch* patch);
    // Beyond 0 and 1 the patch goes on.
    ZVPoint3D At(float s, float t) const { return EvalBezier3D(CurveAt(t), s); }
    std::array<ZVPoint3D, 4> CurveAt(float t) const; // in s

    std::array<std::array<ZVPoint3D, 4>, 4> rows; // each a curve in t
};

// The ends of its lines, and of so many chords for each curve. The start is left out: a contour closes on it.
std::vector<ZVPoint3D> FlattenContour(ZVPath3D* contour, int chords);
