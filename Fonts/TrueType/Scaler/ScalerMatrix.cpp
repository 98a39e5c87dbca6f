/*
 * Maps points and vectors through a matrix, and splits that matrix into a size, a stretch and a
 * remainder. NormalizeTransform has to come first: it takes out the size and brings m[2][2] to the
 * 16.16 that Transform and HasPerspective count on. ComputeTransformInfo then reads the normalized
 * matrix without changing it.
 */
#include "Fonts/TrueType/Scaler/ScalerMatrix.h"

#include <initializer_list>

namespace {

constexpr Fixed kNegligible = 33; // half a thousandth

// The perspective terms are meant for 16.16 coordinates; `toFixed` is the factor that makes them such.
ScalerVector Transform(const ScalerMatrix& matrix, ScalerVector v, int32_t toFixed)
{
    const auto& m = matrix.m;
    const ScalerVector mapped = {FontFixedMultiply(v.x, m[0][0]) + FontFixedMultiply(v.y, m[1][0]),
                                 FontFixedMultiply(v.x, m[0][1]) + FontFixedMultiply(v.y, m[1][1])};
    if (!matrix.HasPerspective())
        return mapped;
    // The sum has to be 16.16 like m[2][2], hence a factor of 1 << 10 for 26.6 points and of 1 for
    // 16.16 vectors. Where w is 0 the point stays undivided.
    const Fixed w = (FontFractMultiply(m[1][2], v.y) + FontFractMultiply(m[0][2], v.x)) * toFixed + m[2][2];
    return w == 0 ? mapped : ScalerVector{FontFixedDivide(mapped.x, w), FontFixedDivide(mapped.y, w)};
}

Fixed RowStretch(const int32_t* row, TransformInfo& info)
{
    const int64_t first = Magnitude(row[0]), second = Magnitude(row[1]), larger = std::max(first, second);
    // {65536, 0} gives a stretch of 65536; {65536, -65536}, a turn by 45 degrees, gives 131072. A
    // row of zeros gives 0, which Unstretched has to catch.
    if (Magnitude(first - second) > kNegligible)
        return SaturateToFixed(larger);
    info.isNear45Degrees = true;
    return SaturateToFixed(2 * larger);
}

void ComputeStretchPair(const ScalerMatrix& matrix, TransformInfo& info)
{
    info.stretch = {RowStretch(matrix.m[0], info), RowStretch(matrix.m[1], info)};
}

} // namespace

bool ScalerMatrix::IsNearIdentity() const
{
    // A miss of 33 still passes, one of 34 does not. m[2][2] has no part in the answer.
    return std::ranges::all_of(
        std::initializer_list<Fixed>{m[0][0] - kFixedOne, m[1][1] - kFixedOne, m[0][1], m[0][2], m[1][0], m[1][2]},
        [](Fixed miss) { return Magnitude(miss) <= kNegligible; });
}

ScalerVector ScalerMatrix::TransformPoint(ScalerVector point) const
{
    return Transform(*this, point, 1 << kFixedTo26Dot6);
}

ScalerVector ScalerMatrix::TransformVector(ScalerVector vector) const
{
    return Transform(*this, vector, 1);
}

Fixed ScalerMatrix::NormalizeTransform()
{
    int64_t largest = 0;
    for (const int row : {0, 1}) {
        for (const int column : {0, 1}) {
            // Folds the third row into the first two columns. It needs m[2][column] before it is
            // cleared, and m[2][2] while it is still 2.30 like m[row][2], so that their scales
            // cancel.
            if (m[row][2] != 0)
                m[row][column] -= MultiplyDivide(m[row][2], m[2][column], m[2][2]);
            largest = std::max(largest, Magnitude(m[row][column]));
        }
    }
    m[2][0] = m[2][1] = 0;
    // From 2.30 to 16.16: 1 << 30 becomes 65536. A second call would shift it again, so a matrix
    // is normalized once.
    m[2][2] = ShiftRounding(m[2][2], 14);

    const Fixed size = SaturateToFixed(largest);
    // A diagonal of 12.0 answers 786432 and leaves 65536 in its place. With only zeros there is
    // nothing to divide by, and the answer is 0.
    if (size != 0) {
        for (Fixed* const element : {&m[0][0], &m[0][1], &m[1][0], &m[1][1]})
            *element = FontFixedDivide(*element, size);
    }
    return size;
}

void ScalerMatrix::ScaleMatrixRows(Fixed xScale, Fixed yScale)
{
    for (int column = 0; column < 3; ++column) {
        m[0][column] = FontFixedMultiply(m[0][column], xScale);
        m[1][column] = FontFixedMultiply(m[1][column], yScale);
    }
}

void ScalerMatrix::ConcatComponentMatrix(const ScalerMatrix& component)
{
    // The rows are overwritten while the products still need the old ones.
    const ScalerMatrix outer = *this;
    for (const int row : {0, 1}) {
        for (int column = 0; column < 3; ++column)
            m[row][column] = FontFixedMultiply(component.m[row][0], outer.m[0][column]) +
                             FontFixedMultiply(component.m[row][1], outer.m[1][column]);
    }
}

ScalerVector TransformInfo::Unstretched(ScalerVector v) const
{
    if (stretch.x == 0 || stretch.y == 0)
        return {};
    return {FontFixedDivide(v.x, stretch.x), FontFixedDivide(v.y, stretch.y)};
}

TransformInfo ComputeTransformInfo(const ScalerMatrix& normalized)
{
    TransformInfo info;
    info.isNearIdentity = normalized.IsNearIdentity();
    if (!info.isNearIdentity) {
        ComputeStretchPair(normalized, info);
        info.isRotated = normalized.IsRotated();
        // Magnitudes, so a mirrored axis alone does not count as a different scale.
        info.scalesDiffer = Magnitude(normalized.m[0][0]) != Magnitude(normalized.m[1][1]);
    }
    return info;
}
