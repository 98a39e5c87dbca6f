#include "App/Geometry/Curves/PathCurve3D.h"

#include "App/Geometry/Curves/Bezier3D.h"

namespace {

void SetPoints(PathCurve3D& element, const Bezier3D& curve)
{
    element.handle1 = curve.p1;
    element.handle2 = curve.p2;
    element.end = curve.p3;
}

} // namespace

void PathCurve3D::SplitHalfFrom(const Vector3& start, PathCurve3D& first, PathCurve3D& second) const
{
    Bezier3D half1, half2;
    Bezier3D(start, handle1, handle2, end).SplitHalf(half1, half2);
    SetPoints(first, half1);
    SetPoints(second, half2);
}
