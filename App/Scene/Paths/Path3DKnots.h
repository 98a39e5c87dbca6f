#pragma once

#include "App/Geometry/Contour/Knots.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/Scene/Paths/Path3D.h"

// With this a path in space is read and edited as Knots.
template<>
struct PathKind<Path3D> {
    using Point = Vector3;
    using Segment = PathElem3D;
    using Line = PathPoint3D;
    using Curve = PathCurve3D;

    static auto& Segments(auto& path) { return path.knots; }
    static void Adopt(Path3D&, Segment&) {}
};
