/*
 * Rotations as quaternions: one is made from an axis and an angle, chained with others, and turned
 * into a matrix at the end.
 */
#include "App/Views/Feedback/Quaternion.h"

Quaternion QuaternionFromAxisAngle(const Vector3& axis, double radians)
{
    return {Normalized(axis) * std::sin(radians / 2), static_cast<float>(std::cos(radians / 2))};
}

Quaternion QuaternionMultiply(const Quaternion& first, const Quaternion& then)
{
    // The matrix of this product is the matrix of `first` times that of `then`, so swapping the
    // arguments changes the result.
    return {Cross(first.vector, then.vector) + then.vector * first.w + first.vector * then.w,
            static_cast<float>(double{first.w} * then.w - Dot(first.vector, then.vector))};
}

Matrix4 QuaternionToMatrix(const Quaternion& q)
{
    const double x = q.vector.x, y = q.vector.y, z = q.vector.z, w = q.w;
    // Dividing by the squared length cancels any drift from repeated products, so the matrix does
    // not scale.
    const double s = 2 / (x * x + y * y + z * z + w * w);
    const double rows[3][3] = {
        {1 - s * (y * y + z * z), s * (x * y - w * z), s * (x * z + w * y)},
        {s * (x * y + w * z), 1 - s * (x * x + z * z), s * (y * z - w * x)},
        {s * (x * z - w * y), s * (y * z + w * x), 1 - s * (x * x + y * y)},
    };
    Matrix4 matrix;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            matrix.m[4 * row + column] = static_cast<float>(rows[row][column]);
    return matrix;
}
