#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Vector3.h"

inline Matrix4 Translation(const Vector3& offset)
{
    Matrix4 matrix;
    matrix.TranslateByVector(offset);
    return matrix;
}

// The change, with that point in the place of the origin.
inline Matrix4 About(const Vector3& point, const Matrix4& change)
{
    return Translation(-point) * change * Translation(point);
}

inline Vector3 InSpace(const Point2D& point)
{
    return {point.x, point.y, 0};
}
