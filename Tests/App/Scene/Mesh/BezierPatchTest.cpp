/*
 * Checks one bumpy cubic patch by getting the same thing in two ways: surface points from curves
 * across it, normals from finite differences, and results from before a change with those after
 * it. Evaluate, the iso curves and SubCurve take parameters of the whole mesh, here 2 to 3 in u
 * and 1 to 2 in v. NormalAt, NormalZAt and the polynomials count from 0 to 1 within the patch.
 */
#include "App/Scene/Mesh/BezierPatch.h"

#include "App/Geometry/Curves/PathElem3D.h"
#include "App/Geometry/View/Camera.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// In cell (2, 1), without any symmetry.
BezierPatch Hills()
{
    BezierPatch patch;
    patch.paramOrigin = {2, 1};
    for (int a = 0; a < 4; a++)
        for (int b = 0; b < 4; b++)
            patch.ControlPoint(a, b) =
                Vector3(10.0f * a + b * b, 8.0f * b - a, 50.0f + (a * 7 + b * b * 3 + a * b) % 11);
    return patch;
}

double Distance(const Vector3& a, const Vector3& b)
{
    return (a - b).Length();
}

TEST(BezierPatch, CoefficientsCurvesAndPolynomialsDescribeOneSurface)
{
    const BezierPatch patch = Hills();
    Camera perspective, parallel;
    parallel.SetPerspective(false);
    for (float s : {0.0f, 0.25f, 1.0f}) {
        for (float t : {0.0f, 0.625f, 1.0f}) {
            const Bezier3D alongT = patch.IsoCurveU(2 + s, nullptr), alongS = patch.IsoCurveV(1 + t, nullptr);
            const Vector3 point = patch.Evaluate(2 + s, 1 + t), normal = patch.NormalAt(s, t);
            EXPECT_LT(Distance(point, alongT.PointAt(t)), 1e-4);
            EXPECT_LT(Distance(point, alongS.PointAt(s)), 1e-4);
            // A central difference: the two points are 0.008 apart, and 1 / 0.008 is 125. At 0 and
            // 1 it reaches slightly past the end, so PointAt has to continue the curve there.
            const auto slope = [](const Bezier3D& c, double w) {
                return (c.PointAt(w + 0.004) - c.PointAt(w - 0.004)) * 125.0;
            };
            // The slope along t comes first; swapping the factors would turn the normal round.
            EXPECT_LT(Distance(normal, Cross(slope(alongT, t), slope(alongS, s))), 0.5);
            EXPECT_FLOAT_EQ(patch.NormalZAt(s, t), normal.z);
            EXPECT_NEAR(patch.IsoPolynomialU(parallel, s).Eval(t), normal.z, 0.001);
            EXPECT_NEAR(patch.IsoPolynomialV(parallel, t).Eval(s), normal.z, 0.001);
            // With perspective the line of sight to a point is the point itself, seen from the
            // origin, so the polynomial is point times normal instead of the normal's z.
            EXPECT_NEAR(patch.IsoPolynomialU(perspective, s).Eval(t), Dot(point, normal), 0.1);
            EXPECT_NEAR(patch.IsoPolynomialV(perspective, t).Eval(s), Dot(point, normal), 0.1);
        }
    }
    EXPECT_EQ(patch.IsoCurveU(3, nullptr), patch.Row(3));
}

TEST(BezierPatch, EveryChangeReachesItsCoefficients)
{
    BezierPatch patch = Hills();
    const Vector3 point = patch.Evaluate(2.25, 1.5), normal = patch.NormalAt(0.25, 0.5);
    patch.flags |= kPatchEdgeSmooth0;
    patch.Flip();
    // Flip mirrors u: what lay at 0.25 is now at 0.75, and the flag of edge 0 has moved to edge 2.
    EXPECT_LT(Distance(patch.NormalAt(0.75, 0.5), -normal), 0.01);
    EXPECT_EQ(patch.flags, kPatchCoeffsValid | kPatchEdgeSmooth2);
    patch.TranslatePoints({0, 0, 5});
    EXPECT_NEAR(patch.Evaluate(2.75, 1.5).z, point.z + 5, 1e-4);
    Matrix4 huge;
    huge.Scale(1000, 1000, 1000);
    patch.TransformPoints(huge);
    // Scaling by 1000 makes the normal, a product of two slopes, a million times longer, but its z
    // has to stop at 32000.
    EXPECT_EQ(patch.NormalZAt(0.5, 0.5), 32000);
}

TEST(BezierPatch, APoleBorrowsTheNormalBesideIt)
{
    for (PatchEdge edge : kPatchEdges) {
        BezierPatch patch = Hills();
        const bool isRow = edge == kEdgeU0 || edge == kEdgeU1;
        const int side = edge == kEdgeU1 || edge == kEdgeV1;
        for (int i = 0; i < 4; i++)
            (isRow ? patch.ControlPoint(3 * side, i) : patch.ControlPoint(i, 3 * side)) = {1, 2, 3};
        // Along a collapsed edge one slope is zero and so is the cross product. The normal at 0
        // must therefore be exactly that at 0.01, and the one at 1 that at 0.99.
        const auto normal = [&](double w) { return isRow ? patch.NormalAt(w, 0.5) : patch.NormalAt(0.5, w); };
        EXPECT_EQ(normal(side), normal(side ? 0.99 : 0.01)) << edge;
        EXPECT_EQ(patch.flags, kPatchCoeffsValid | PatchEdgeFlag(kPatchEdgeCollapsed0, edge));
    }
}

TEST(BezierPatch, ASubCurveRunsFromOneParameterToTheOther)
{
    BezierPatch patch = Hills();
    const struct {
        float from, to;
    } cases[] = {{2, 3}, {3, 2}, {2.25f, 2.5f}, {2.75f, 2}, {2.5f, 3}, {2, 2}};
    for (const auto& c : cases) {
        const std::unique_ptr<PathElem3D> knot(patch.SubCurve(kConstantV, 1.5f, c.from, c.to));
        // Lerp is given the start of the curve. From 2.75 to 2, t = 0.3 must land on u = 2.525;
        // from 2 to 2 it stays put.
        for (double t : {0.3, 1.0})
            EXPECT_LT(
                Distance(knot->Lerp(patch.Evaluate(c.from, 1.5), t), patch.Evaluate(c.from + t * (c.to - c.from), 1.5)),
                1e-4)
                << c.from;
    }
    patch.flags |= kPatchStraightV;
    EXPECT_FALSE(std::unique_ptr<PathElem3D>(patch.SubCurve(kConstantU, 2, 1, 2))->IsCurve());
    EXPECT_TRUE(std::unique_ptr<PathElem3D>(patch.SubCurve(kConstantV, 1, 2, 3))->IsCurve());
}

} // namespace
