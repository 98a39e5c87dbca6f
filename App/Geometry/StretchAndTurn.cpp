#include "App/Geometry/StretchAndTurn.h"

#include <cmath>
#include <numbers>

constexpr double kDegreesPerRadian = 180 / std::numbers::pi;

static Matrix4 WithoutTranslation(Matrix4 matrix)
{
    matrix.TranslateByVector({-matrix.m[12], -matrix.m[13], -matrix.m[14]});
    return matrix;
}

static Matrix4 Scaled(Matrix4 matrix, double factor)
{
    matrix.Scale(factor, factor, factor);
    return matrix;
}

// The rotation closest to the matrix: its mean with its transposed inverse, again and again.
static Matrix4 NearestRotation(Matrix4 matrix)
{
    constexpr int kSteps = 40; // far more than it takes, unless the matrix is all but flat
    constexpr float kSettled = 1e-7f;
    for (int step = 0; step < kSteps; ++step) {
        Matrix4 other = matrix;
        other.Invert();
        other.Transpose();
        const Matrix4 before = matrix;
        float change = 0;
        for (int i = 0; i < 11; ++i) {
            matrix.m[i] = (matrix.m[i] + other.m[i]) / 2;
            change = std::max(change, std::fabs(matrix.m[i] - before.m[i]));
        }
        if (change < kSettled)
            break;
    }
    return matrix;
}

Vector3 TurnOf(const Matrix4& rotation)
{
    const float* const m = rotation.m;
    const Vector3 twiceSine(m[6] - m[9], m[8] - m[2], m[1] - m[4]);
    const double degrees = std::atan2(twiceSine.Length(), m[0] + m[5] + m[10] - 1.0) * kDegreesPerRadian;
    constexpr double kAlmostHalf = 179.9;
    if (degrees < kAlmostHalf)
        return Normalized(twiceSine) * degrees;
    // After half a circle the sine is nothing, and the axis is what the rotation and its inverse leave when they are
    // added to no turn.
    const float xy = m[1] + m[4], yz = m[6] + m[9], zx = m[8] + m[2];
    const Vector3 columns[] = {{2 * m[0] + 2, xy, zx}, {xy, 2 * m[5] + 2, yz}, {zx, yz, 2 * m[10] + 2}};
    Vector3 axis;
    for (const Vector3& column : columns)
        if (column.Length() > axis.Length())
            axis = column;
    return Normalized(axis) * (Dot(axis, twiceSine) < 0 ? -degrees : degrees);
}

Matrix4 TurnMatrix(const Vector3& turn)
{
    Matrix4 matrix;
    if (const double degrees = turn.Length(); degrees > 0)
        matrix.RotateAxis(Normalized(turn), degrees);
    return matrix;
}

// The size is taken out first, so that small solids are turned as large ones.
StretchAndTurn::StretchAndTurn(const Matrix4& matrix) : stretch(WithoutTranslation(matrix))
{
    constexpr double kFlat = 0.01;                        // a third side of a millionth is what rounding leaves of none
    const double size = std::cbrt(stretch.Determinant()); // below 0 where it mirrors
    double longest = 0;
    for (int row = 0; row < 3; ++row)
        longest =
            std::max(longest, Vector3(stretch.m[4 * row], stretch.m[4 * row + 1], stretch.m[4 * row + 2]).Length());
    if (!(std::fabs(size) > kFlat * longest))
        return;
    Matrix4 rotation = NearestRotation(Scaled(stretch, 1 / size));
    turn = TurnOf(rotation);
    rotation.Transpose();
    stretch *= rotation;
}

Matrix4 StretchAndTurn::Part(double share) const
{
    Matrix4 part;
    for (int i = 0; i < 11; ++i)
        part.m[i] += static_cast<float>((stretch.m[i] - part.m[i]) * share);
    part *= TurnMatrix(circles * share);
    part *= TurnMatrix(turn * share);
    return part;
}
