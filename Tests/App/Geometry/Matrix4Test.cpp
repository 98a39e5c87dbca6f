/*
 * Checks that Matrix4 operations compose in the order of the calls and that rotations,
 * decomposition and inversion agree with one another. Most results are compared within a
 * tolerance, by applying the matrix to a point or by building the same matrix another way.
 */
#include "App/Geometry/Matrix4.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

namespace {

using ::ExpectNear;

void ExpectNear(const Matrix4& actual, const Matrix4& expected, float tolerance = 1e-6f)
{
    for (int i = 0; i < 16; i++)
        EXPECT_NEAR(actual.m[i], expected.m[i], tolerance) << "element " << i;
}

Vector3 Unit(const Vector3& v)
{
    return v * (1 / v.Length());
}

} // namespace

// The point (1, 0, 0) turns to (0, 1, 0), moves to (10, 1, 0) and is stretched to (10, 2, 0). A
// vector skips the translation and ends at (0, 2, 0). The transposed matrix gives the same point
// when it is applied to a column.
TEST(Matrix4, AppliesLaterOperationsLast)
{
    Matrix4 matrix;
    matrix.RotateZ(90);
    matrix.Translate(10, 0, 0);
    matrix.Scale(1, 2, 1);
    ExpectNear(TransformPoint3({1, 0, 0}, matrix), {10, 2, 0});
    ExpectNear(TransformVector3({1, 0, 0}, matrix), {0, 2, 0});
    const Point2D flat = TransformPoint2({1, 0}, matrix);
    EXPECT_NEAR(flat.x, 10, 1e-6);
    EXPECT_NEAR(flat.y, 2, 1e-6);

    Matrix4 columns = matrix;
    columns.Transpose();
    ExpectNear(TransformPointColumn3(columns, {1, 0, 0}), {10, 2, 0});
}

TEST(Matrix4, RotatesAboutTheNamedAxes)
{
    // Starting from a matrix that is not the identity makes a rotation multiplied on the wrong
    // side show up.
    Matrix4 start;
    start.Translate(1, 2, 3);
    start.RotateAxis(Unit({1, 1, 0}), 20);
    const struct {
        void (Matrix4::*rotate)(double);
        Vector3 axis;
    } cases[] = {{&Matrix4::RotateX, {1, 0, 0}}, {&Matrix4::RotateY, {0, 1, 0}}, {&Matrix4::RotateZ, {0, 0, 1}}};
    for (const auto& c : cases) {
        Matrix4 named = start;
        (named.*c.rotate)(35);
        Matrix4 general = start;
        general.RotateAxis(c.axis, 35);
        ExpectNear(named, general);
    }
    // The cosine 0.5 belongs to 60 degrees, and the match with -60 shows that MakeAxisCosRotation
    // turns the opposite way from RotateAxis.
    const Vector3 axis = Unit({1, -2, 3});
    Matrix4 backwards;
    backwards.RotateAxis(axis, -60);
    ExpectNear(MakeAxisCosRotation(axis, 0.5), backwards);
}

TEST(Matrix4, RotateBetweenTurnsTheSecondDirectionOntoTheFirst)
{
    const Vector3 x(1, 0, 0);
    const struct {
        const char* what;
        Vector3 a, b;
    } cases[] = {
        {"across", x, {0, 1, 0}},
        {"askew", Unit({1, 2, 3}), Unit({-3, 1, 2})},
        {"equal", x, x},
        {"nearly equal", x, Unit({1, 0.0005f, 0})},
        {"hardly apart", x, Unit({1, 0.000002f, 0})},
        {"opposite", x, -x},
        {"nearly opposite", x, Unit({-1, 0.0005f, 0})},
        {"hardly off the opposite", Unit({1, 1, 1}), Unit({-1, -1, -1.000003f})},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Matrix4 matrix;
        matrix.RotateBetween(c.a, c.b);
        // The margin is a little wider than the 0.0005 by which the nearly equal and nearly
        // opposite pairs are off, so treating such a pair as exact still passes.
        ExpectNear(TransformVector3(c.b, matrix), c.a, 0.0006f);
        // The sign is left open because a mirroring is accepted too, as the 2D case below shows
        // with its scale of -1 on each axis.
        EXPECT_NEAR(std::fabs(matrix.Determinant()), 1, 1e-5);
    }
    Matrix4 mirrored;
    mirrored.RotateBetween2D({1, 0}, {-1, 0});
    Matrix4 expected;
    expected.Scale(-1, -1, -1);
    EXPECT_EQ(mirrored, expected);
}

TEST(Matrix4, DecomposesWhatWasComposed)
{
    const struct {
        Vector3 rotation;
    } cases[] = {{{0, 0, 0}}, {{10, 20, 30}}, {{-170, 60, 100}}, {{25, 90, 0}}, {{0, -90, 0}}};
    for (const auto& c : cases) {
        Matrix4 rotation;
        rotation.RotateX(c.rotation.x);
        rotation.RotateY(c.rotation.y);
        rotation.RotateZ(c.rotation.z);
        Matrix4 matrix;
        matrix.Scale(2, 3, 0.5);
        matrix *= rotation;
        matrix.Translate(7, 8, 9);

        Vector3 translation, angles, scale;
        ASSERT_EQ(matrix.Decompose(translation, angles, scale), 0);
        ExpectNear(translation, {7, 8, 9});
        ExpectNear(scale, {2, 3, 0.5f});
        // Different angles can describe the same rotation, above all with 90 degrees about y, so
        // the rotation is rebuilt from the angles and compared instead of the angles themselves.
        Matrix4 again;
        again.RotateX(angles.x);
        again.RotateY(angles.y);
        again.RotateZ(angles.z);
        ExpectNear(again, rotation, 0.0005f);
    }
}

TEST(Matrix4, RefusesToDecomposeAFlatMatrix)
{
    Matrix4 matrix;
    matrix.Scale(0, 1, 1);
    matrix.Translate(5, 0, 0);
    Vector3 translation, angles, scale;
    // A scale of 0 is reported by 1 instead of 0, but the translation is still filled in.
    EXPECT_EQ(matrix.Decompose(translation, angles, scale), 1);
    EXPECT_EQ(translation, Vector3(5, 0, 0));
}

TEST(Matrix4, EulerAnglesAreNumbersWhenRoundingPassesOne)
{
    Matrix4 matrix;
    matrix.RotateY(90);
    // The next float beyond -1 stands for a rounding error. An arcsine of such a value would be
    // NaN, and the angle must come out as a quarter turn instead. The angles are in radians here,
    // unlike those of Decompose.
    matrix.m[2] = std::nextafter(-1.0f, -2.0f);
    double a1, a2, a3;
    matrix.GetEulerAngles(a1, a2, a3);
    EXPECT_EQ(a1, 0);
    EXPECT_NEAR(a2, 1.5707963, 1e-6);
    EXPECT_NEAR(a3, 0, 1e-6);
}

TEST(Matrix4, InvertsUnlessSingular)
{
    Matrix4 matrix;
    matrix.Translate(1, -2, 3);
    matrix.RotateAxis(Unit({1, 2, 3}), 77);
    matrix.Scale(2, 5, 0.25);
    Matrix4 inverse = matrix;
    inverse.Invert();
    ExpectNear(matrix * inverse, Matrix4(), 1e-5f);

    // An inverse would exist on paper, but a matrix this flat counts as singular and must be left
    // unchanged.
    Matrix4 nearlyFlat;
    nearlyFlat.Scale(1, 1, 1e-11);
    Matrix4 unchanged = nearlyFlat;
    unchanged.Invert();
    EXPECT_EQ(unchanged, nearlyFlat);
}
