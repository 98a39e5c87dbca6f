/*
 * Builds and applies 4x4 transforms for points that are rows. Scaling, translating and turning
 * about a main axis change the affected columns in place, which equals a multiplication from the
 * right; RotateAxis and RotateBetween build a full matrix first and multiply by it. Determinant
 * and Adjugate both rest on Cofactor, and Invert on those two. Decompose strips the scale from the
 * rows before GetEulerAngles reads the angles.
 */
#include "App/Geometry/Matrix4.h"

#include "App/Geometry/Angles.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kDegreesPerRadian = 57.29578f;

constexpr float kParallel = 1e-6f; // the cross product of unit vectors that are parallel
constexpr double kSingular = 1e-10;

// As the rotations store them.
struct SineCosine {
    explicit SineCosine(double degrees)
        : sine(static_cast<float>(std::sin(ToRadians(degrees)))),
          cosine(static_cast<float>(std::cos(ToRadians(degrees))))
    {
    }

    float sine;
    float cosine;
};

// Turns two columns of every row: (a, b) becomes (c a - s b, s a + c b).
void RotateColumns(float (&m)[16], int columnA, int columnB, const SineCosine& angle)
{
    const double s = angle.sine;
    const double c = angle.cosine;
    for (int row = 0; row < 16; row += 4) {
        const double a = m[row + columnA];
        const double b = m[row + columnB];
        m[row + columnA] = static_cast<float>(c * a - s * b);
        m[row + columnB] = static_cast<float>(s * a + c * b);
    }
}

struct Row {
    double x, y, z;
};

Matrix4 RotationFromRows(const Row& row0, const Row& row1, const Row& row2)
{
    // Starts as the identity, so the fourth row and column stay 0, 0, 0, 1 and the rotation brings
    // no translation with it.
    Matrix4 rotation;
    float* element = rotation.m;
    for (const Row& row : {row0, row1, row2}) {
        element[0] = static_cast<float>(row.x);
        element[1] = static_cast<float>(row.y);
        element[2] = static_cast<float>(row.z);
        element += 4;
    }
    return rotation;
}

// The determinant of what is left without one row and one column.
double Minor(const float (&m)[16], int row, int column)
{
    double rest[9];
    int count = 0;
    for (int r = 0; r < 4; r++)
        for (int c = 0; c < 4; c++)
            if (r != row && c != column)
                rest[count++] = m[4 * r + c];
    return Det3x3(rest[0], rest[1], rest[2], rest[3], rest[4], rest[5], rest[6], rest[7], rest[8]);
}

double Cofactor(const float (&m)[16], int row, int column)
{
    const double minor = Minor(m, row, column);
    return (row + column) % 2 ? -minor : minor;
}

} // namespace

void Matrix4::Transpose()
{
    for (int r = 0; r < 4; r++)
        for (int c = 0; c < r; c++)
            std::swap(m[4 * r + c], m[4 * c + r]);
}

Matrix4& Matrix4::operator+=(const Matrix4& b)
{
    for (int i = 0; i < 16; i++)
        m[i] += b.m[i];
    return *this;
}

Matrix4& Matrix4::operator-=(const Matrix4& b)
{
    for (int i = 0; i < 16; i++)
        m[i] -= b.m[i];
    return *this;
}

Matrix4& Matrix4::operator*=(const Matrix4& b)
{
    return *this = *this * b;
}

Matrix4 operator+(Matrix4 a, const Matrix4& b)
{
    return a += b;
}

Matrix4 operator-(Matrix4 a, const Matrix4& b)
{
    return a -= b;
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b)
{
    Matrix4 product;
    for (int r = 0; r < 4; r++) {
        for (int c = 0; c < 4; c++) {
            // Summed in double and rounded once for each element.
            double sum = 0;
            for (int k = 0; k < 4; k++)
                sum += static_cast<double>(a.m[4 * r + k]) * b.m[4 * k + c];
            product.m[4 * r + c] = static_cast<float>(sum);
        }
    }
    return product;
}

void Matrix4::Scale(double sx, double sy, double sz)
{
    // Row 3 is scaled too, so an earlier translation grows with it: m[12] = 5 and sx = 2 give 10.
    for (int row = 0; row < 16; row += 4) {
        m[row] = static_cast<float>(m[row] * sx);
        m[row + 1] = static_cast<float>(m[row + 1] * sy);
        m[row + 2] = static_cast<float>(m[row + 2] * sz);
    }
}

void Matrix4::Scale(const Vector3& factors)
{
    Scale(factors.x, factors.y, factors.z);
}

void Matrix4::Translate(double tx, double ty, double tz)
{
    for (int row = 0; row < 16; row += 4) {
        // 0 in the first three rows and 1 in the last for a transform without perspective, where
        // only the translation changes.
        const double weight = m[row + 3];
        m[row] = static_cast<float>(m[row] + weight * tx);
        m[row + 1] = static_cast<float>(m[row + 1] + weight * ty);
        m[row + 2] = static_cast<float>(m[row + 2] + weight * tz);
    }
}

void Matrix4::TranslateByVector(const Vector3& vector)
{
    Translate(vector.x, vector.y, vector.z);
}

void Matrix4::RotateX(double angle)
{
    RotateColumns(m, 1, 2, SineCosine(angle));
}

void Matrix4::RotateY(double angle)
{
    // Column 2 comes first so that z turns towards x: 90 takes (0, 0, 1) to (1, 0, 0).
    RotateColumns(m, 2, 0, SineCosine(angle));
}

void Matrix4::RotateZ(double angle)
{
    RotateColumns(m, 0, 1, SineCosine(angle));
}

void Matrix4::RotateAxis(const Vector3& unitAxis, double angle)
{
    const SineCosine rounded(angle);
    const double s = rounded.sine;
    const double c = rounded.cosine;
    const double t = 1 - c;
    const double x = unitAxis.x;
    const double y = unitAxis.y;
    const double z = unitAxis.z;
    // Rodrigues' formula laid out for row points. For the axis (0, 0, 1) and 90 degrees s = 1, c =
    // 0 and t = 1, and row0 is (0, 1, 0), as with RotateZ. An axis of another length would also
    // distort.
    const Row row0{x * x * t + c, x * y * t + s * z, x * z * t - s * y};
    const Row row1{x * y * t - s * z, y * y * t + c, y * z * t + s * x};
    const Row row2{x * z * t + s * y, y * z * t - s * x, z * z * t + c};
    *this *= RotationFromRows(row0, row1, row2);
}

Matrix4 MakeAxisCosRotation(const Vector3& unitAxis, double cosine)
{
    // Half-angle form: h is the squared cosine of half the angle and k its squared sine, so q is
    // the sine without its sign. With the axis (0, 0, 1) and cosine 0, h = k = 0.5 and q = 1, and
    // (1, 0, 0) goes to (0, -1, 0).
    const double h = (1 + cosine) / 2;
    const double k = (1 - cosine) / 2;
    // The cosine of two unit vectors of floats can lie just outside [-1, 1].
    const double q = 2 * std::sqrt(std::max(0.0, h * k));
    const double x = unitAxis.x;
    const double y = unitAxis.y;
    const double z = unitAxis.z;
    const Row row0{h + k * (x * x - y * y - z * z), 2 * k * x * y - q * z, 2 * k * x * z + q * y};
    const Row row1{2 * k * x * y + q * z, h + k * (y * y - x * x - z * z), 2 * k * y * z - q * x};
    const Row row2{2 * k * x * z - q * y, 2 * k * y * z + q * x, h + k * (z * z - x * x - y * y)};
    return RotationFromRows(row0, row1, row2);
}

void Matrix4::RotateBetween(const Vector3& a, const Vector3& b)
{
    // A positive turn about this axis would take a to b; MakeAxisCosRotation turns the other way
    // and so takes b to a.
    const Vector3 axis = Cross(a, b);
    const double cosine = Dot(a, b);
    const double length = axis.Length();
    // Parallel vectors give no usable axis. When they point the same way the matrix stays as it
    // is.
    if (length > kParallel)
        *this *= MakeAxisCosRotation(axis * (1 / length), cosine);
    else if (cosine <= 0)
        Scale(-1, -1, -1);
}

void Matrix4::RotateBetween2D(const Point2D& a, const Point2D& b)
{
    RotateBetween({a.x, a.y, 0}, {b.x, b.y, 0});
}

void Matrix4::GetEulerAngles(double& a1, double& a2, double& a3) const
{
    // Reads the angles from a matrix that turns about x, then y, then z; its first row is (cos a2
    // cos a1, cos a2 sin a1, -sin a2).
    const double sb = -m[2];
    // Rounding can push sb just past 1, which would make the root NaN. The root is not negative,
    // so a2 stays within a quarter turn either way.
    const double cb = std::sqrt(std::max(0.0, 1 - sb * sb));
    a2 = std::atan2(sb, cb);
    // With a2 a quarter turn up or down, the turns about x and z share one axis, so a1 is set to 0
    // and a3 takes the whole turn.
    if (cb == 0) {
        a1 = 0;
        a3 = std::atan2(-m[9], m[5]);
    } else {
        a1 = std::atan2(m[1] / cb, m[0] / cb);
        a3 = std::atan2(m[6] / cb, m[10] / cb);
    }
}

int Matrix4::Decompose(Vector3& translation, Vector3& rotation, Vector3& scale) const
{
    translation = {m[12], m[13], m[14]};
    Matrix4 turned = *this;
    for (int row = 0; row < 3; row++) {
        float* elements = turned.m + 4 * row;
        // The scale acts before the rotation, so it is the length of the row: (0, 3, 0) gives 3
        // and leaves (0, 1, 0) for the angles.
        scale[row] = static_cast<float>(Vector3(elements[0], elements[1], elements[2]).Length());
        if (scale[row] == 0)
            return 1;
        for (int column = 0; column < 3; column++)
            elements[column] /= scale[row];
    }
    double a1, a2, a3;
    turned.GetEulerAngles(a1, a2, a3);
    rotation = Vector3(static_cast<float>(a3 * kDegreesPerRadian), static_cast<float>(a2 * kDegreesPerRadian),
                       static_cast<float>(a1 * kDegreesPerRadian));
    return 0;
}

double Matrix4::Determinant() const
{
    double sum = 0;
    for (int column = 0; column < 4; column++)
        sum += m[column] * Cofactor(m, 0, column);
    return sum;
}

Matrix4 Matrix4::Adjugate() const
{
    Matrix4 adjugate;
    // Cofactors are stored with row and column exchanged, so that the matrix times its adjugate is
    // the determinant times the identity.
    for (int r = 0; r < 4; r++)
        for (int c = 0; c < 4; c++)
            adjugate.m[4 * c + r] = static_cast<float>(Cofactor(m, r, c));
    return adjugate;
}

void Matrix4::Invert()
{
    const double determinant = Determinant();
    // Written as a negation so that a NaN determinant also leaves the matrix alone.
    if (!(std::fabs(determinant) >= kSingular))
        return;
    *this = Adjugate();
    for (float& element : m)
        element = static_cast<float>(element / determinant);
}

Vector3 TransformPoint3(const Vector3& p, const Matrix4& matrix)
{
    // The fourth coordinate is neither computed nor divided by, so the perspective part of a
    // matrix has no effect here.
    const float(&m)[16] = matrix.m;
    const double x = p.x;
    const double y = p.y;
    const double z = p.z;
    return {static_cast<float>(m[12] + x * m[0] + y * m[4] + z * m[8]),
            static_cast<float>(m[13] + x * m[1] + y * m[5] + z * m[9]),
            static_cast<float>(m[14] + x * m[2] + y * m[6] + z * m[10])};
}

Vector3 TransformVector3(const Vector3& v, const Matrix4& matrix)
{
    const float(&m)[16] = matrix.m;
    const double x = v.x;
    const double y = v.y;
    const double z = v.z;
    return {static_cast<float>(x * m[0] + y * m[4] + z * m[8]), static_cast<float>(x * m[1] + y * m[5] + z * m[9]),
            static_cast<float>(x * m[2] + y * m[6] + z * m[10])};
}

Vector3 TransformPointColumn3(const Matrix4& matrix, const Vector3& p)
{
    // The translation sits in m[3], m[7], m[11]; the result equals TransformPoint3 with the
    // transposed matrix.
    const float(&m)[16] = matrix.m;
    const double x = p.x;
    const double y = p.y;
    const double z = p.z;
    return {static_cast<float>(m[3] + x * m[0] + y * m[1] + z * m[2]),
            static_cast<float>(m[7] + x * m[4] + y * m[5] + z * m[6]),
            static_cast<float>(m[11] + x * m[8] + y * m[9] + z * m[10])};
}

Point2D TransformPoint2(const Point2D& p, const Matrix4& matrix)
{
    const float(&m)[16] = matrix.m;
    const double x = p.x;
    const double y = p.y;
    return {static_cast<float>(m[12] + x * m[0] + y * m[4]), static_cast<float>(m[13] + x * m[1] + y * m[5])};
}

double Det3x3(double a1, double a2, double a3, double b1, double b2, double b3, double c1, double c2, double c3)
{
    // Expanded along a1, b1, c1. Exchanging rows and columns does not change the value, so Minor
    // can pass its rows.
    return a1 * (b2 * c3 - b3 * c2) - b1 * (a2 * c3 - a3 * c2) + c1 * (a2 * b3 - a3 * b2);
}
