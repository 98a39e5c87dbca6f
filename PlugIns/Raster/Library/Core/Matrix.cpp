/*
 * Builds, multiplies and inverts matrices for points written as rows, so in a product the left
 * matrix acts first. Nearly every result comes from MatrixOf, which fills a fresh matrix from a
 * formula, and the inverses and the matrix for normals rest on the cofactors. Sums are kept in
 * double and rounded to float when stored.
 */
#include "PlugIns/Raster/Library/Core/Matrix.h"

#include <array>

namespace {

template<class Element>
NiMatrix MatrixOf(int size, Element element)
{
    // Starts as the identity, so with size 3 the last row and column stay those of a matrix
    // without translation.
    NiMatrix made;
    for (int row = 0; row < size; ++row) {
        for (int column = 0; column < size; ++column)
            made[row][column] = float(element(row, column));
    }
    return made;
}

// Of the upper 3 x 3 part. Going round the indices gives the sign.
double Cofactor3(const NiMatrix& m, int row, int column)
{
    // For row 0, column 1 this gives m[1][2] * m[2][0] - m[1][0] * m[2][2], the minor already
    // negated.
    const int r1 = (row + 1) % 3, r2 = (row + 2) % 3, c1 = (column + 1) % 3, c2 = (column + 2) % 3;
    return double(m[r1][c1]) * m[r2][c2] - double(m[r1][c2]) * m[r2][c1];
}

double Cofactor4(const NiMatrix& m, int row, int column)
{
    // Skips the given row and column: without row 1, the rows 0, 1, 2 are taken from 0, 2, 3.
    const NiMatrix minor = MatrixOf(3, [&](int r, int c) { return m[r + (r >= row)][c + (c >= column)]; });
    double determinant = 0;
    for (int c = 0; c < 3; ++c)
        determinant += minor[0][c] * Cofactor3(minor, 0, c);
    return (row + column) % 2 ? -determinant : determinant;
}

double Determinant4(const NiMatrix& m)
{
    double determinant = 0;
    for (int column = 0; column < 4; ++column)
        determinant += m[0][column] * Cofactor4(m, 0, column);
    return determinant;
}

} // namespace

NiMatrix NiMatMultiply(const NiMatrix& a, const NiMatrix& b)
{
    return MatrixOf(4, [&](int row, int column) {
        double sum = 0;
        for (int k = 0; k < 4; ++k)
            sum += double(a[row][k]) * b[k][column];
        return sum;
    });
}

NiMatrix NiMatTranslate(const NiMatrix& m, const NiVector& offset)
{
    NiMatrix translation;
    for (int axis = 0; axis < 3; ++axis)
        translation[3][axis] = offset[axis];
    return NiMatMultiply(m, translation);
}

float NiMatDeterminant(const NiMatrix& m)
{
    return float(Determinant4(m));
}

NiMatrix NiMatAdjoint(const NiMatrix& m)
{
    return MatrixOf(4, [&](int row, int column) { return Cofactor4(m, column, row); });
}

std::optional<NiMatrix> NiMatInvert(const NiMatrix& m)
{
    const double determinant = Determinant4(m);
    if (determinant == 0)
        return std::nullopt;
    // Row and column change places, as the inverse is the transposed cofactors over the
    // determinant.
    return MatrixOf(4, [&](int row, int column) { return Cofactor4(m, column, row) / determinant; });
}

std::optional<NiMatrix> NiMatInvertAffine(const NiMatrix& m)
{
    constexpr double kNegligible = 5e-5;
    double determinant = 0, magnitudes = 0;
    for (int column = 0; column < 3; ++column) {
        const int next = (column + 1) % 3, last = (column + 2) % 3;
        for (const double term :
             {double(m[0][column]) * m[1][next] * m[2][last], -double(m[0][column]) * m[1][last] * m[2][next]}) {
            determinant += term;
            magnitudes += std::abs(term);
        }
    }
    // Measured against its terms, the determinant does not depend on scale: shrinking evenly to
    // 0.001 gives 1e-9, but a ratio of 1. A zero matrix gives 0 / 0, and the negated test turns
    // that away too.
    if (!(std::abs(determinant / magnitudes) >= kNegligible))
        return std::nullopt;
    const NiMatrix inverse = MatrixOf(3, [&](int row, int column) { return Cofactor3(m, column, row) / determinant; });
    // The offset is undone after the inverse: scaling by 2 and then moving by 4 becomes scaling by
    // 0.5 and moving by -2.
    return NiMatTranslate(inverse, -NiXformDir(inverse, {m[3][0], m[3][1], m[3][2]}));
}

NiMatrix NiMatNormalXform(const NiMatrix& m)
{
    // Not transposed, unlike an inverse. Stretching x by 2 gives the diagonal 1, 2, 2, which keeps
    // normals at right angles to the surface but not at unit length.
    return MatrixOf(3, [&](int row, int column) { return Cofactor3(m, row, column); });
}

NiStatus NiMatLookAt(NiMatrix& out, const NiVector& eye, const NiVector& direction, const NiVector& up)
{
    const NiVector z = NiVecUnit(direction);
    if (z == NiVector{})
        return INVALID_CAMERA_VIEW_VECTOR;
    // Zero when `up` is parallel to the direction, as no sideways axis follows from them.
    const NiVector x = NiVecUnit(NiVecCross(up, direction));
    if (x == NiVector{})
        return INVALID_CAMERA_UP_VECTOR;
    const std::array axes = {x, NiVecCross(z, x), z};
    // The eye moves to the origin first; with the axes as columns, each new coordinate is then a
    // dot product with one axis.
    out = NiMatMultiply(NiMatTranslate({}, -eye), MatrixOf(3, [&](int row, int column) { return axes[column][row]; }));
    return NI_OK;
}
