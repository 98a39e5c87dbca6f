#pragma once

#include "App/Geometry/Vector3.h"

#include <array>

class BezierPatch;

// The normals of a patch along a line of constant s, as BezierPatch::NormalAt has them. Each costs a fraction of what
// a single one does. (BezierPatchEvaluation.cpp)
class PatchNormals {
public:
    using Cubic = std::array<double, 4>; // in t, from the constant upwards

    PatchNormals(const BezierPatch& patch, double s);

    Vector3 At(double t) const;
    Vector3 PointAt(double t) const; // of the patch; on a collapsed edge, that just beside it

private:
    std::array<Cubic, 3> values; // of x, y and z
    std::array<Cubic, 3> slopesByS;
    bool hasPoleAtStart;
    bool hasPoleAtEnd;
};
