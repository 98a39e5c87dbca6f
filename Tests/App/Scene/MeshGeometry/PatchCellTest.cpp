/*
 * Checks the cells into which a patch is divided for triangles and hit tests, and picking on a
 * whole mesh. A cell is made from one patch and a flatness tolerance, and can be split further
 * along u, v or both. Its corners are relative to the patch, whose place in the mesh is kept apart
 * as the origin, while trim outlines are in the parameters of the mesh.
 */
#include "App/Scene/MeshGeometry/PatchCell.h"

#include "App/Geometry/Ray3D.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

MeshPointer NewHill()
{
    return NewSheet(
        2, 1, [](float u, float v) { return Vector3(100 * u, 100 * v + 7 * u, 1000 - 60 * u * u - 90 * v * (1 - v)); });
}

TEST(PatchCell, PartsLieWhereTheirCornersSay)
{
    const MeshPointer mesh = NewHill();
    // The second patch doesn't begin at 0 0, so a part that lost its origin would be found out
    // below.
    const PatchCell root = PatchCell::PatchCellFromPatch(*mesh->PatchSlot(1), 1);
    const auto expectParts = [&mesh](const auto& parts, std::vector<Point2D> firstCorners) {
        for (std::size_t i = 0; i < parts.size(); i++) {
            EXPECT_EQ(parts[i].corners[0], firstCorners[i]);
            EXPECT_EQ(parts[i].depth, 1);
            for (int corner = 0; corner < 4; corner++) {
                const Vector3 expected = mesh->PointAtParam(parts[i].origin + parts[i].corners[corner]);
                EXPECT_LT((parts[i].CornerPoint(corner) - expected).Length(), 0.01);
            }
        }
    };
    expectParts(root.SplitU(), {{0, 0}, {0.5f, 0}});
    // SplitV gives the half with the greater v first, whereas SplitU and SplitFour begin at 0 0.
    expectParts(root.SplitV(), {{0, 0.5f}, {0, 0}});
    expectParts(root.SplitFour(), {{0, 0}, {0.5f, 0}, {0, 0.5f}, {0.5f, 0.5f}});
}

TEST(PatchCell, IsFlatWithinTheTolerance)
{
    const MeshPointer mesh = NewFlatSheet(1, 1);
    // The tolerance is held against the control point, moved by 3, and includes its limit. The
    // surface itself moves by no more than 3 * 4/9 * 4/9, about 0.6.
    mesh->PatchSlot(0)->ControlPoint(1, 2).z += 3;
    EXPECT_TRUE(PatchCell::PatchCellFromPatch(*mesh->PatchSlot(0), 3).flat);
    EXPECT_FALSE(PatchCell::PatchCellFromPatch(*mesh->PatchSlot(0), 2.9f).flat);

    // The width 200 v (1 - v) is 0 at both ends, which puts all four corners on the y axis, while
    // control points in between are up to 44 away from it.
    const MeshPointer spindle = NewSheet(
        1, 1, [](float u, float v) { return Vector3(0, 100 * v, 0) + Vector3(u, 0, 1 - u) * (200 * v * (1 - v)); });
    EXPECT_FALSE(PatchCell::PatchCellFromPatch(*spindle->PatchSlot(0), 3).flat) << "its corners lie on one line";
}

TEST(PatchCell, ACollapsedEdgeLeavesOneTriangle)
{
    // At u = 0 every v gives the same point, so the triangle that rests on this edge has no area.
    const MeshPointer fan = NewSheet(1, 1, [](float u, float v) { return Vector3(100 * u, 100 * u * v, 0); });
    PatchCell cell = PatchCell::PatchCellFromPatch(*fan->PatchSlot(0), 1);
    EXPECT_TRUE(cell.flat);
    EXPECT_EQ(cell.Triangles()[0]->kind, kTriangleDegenerate);
    EXPECT_EQ(cell.Triangles()[1]->kind, kTriangleWholeCell2);
}

TEST(PatchCell, KnowsItsOwnNetInAnyOrder)
{
    const MeshPointer mesh = NewHill();
    BezierPatch& patch = *mesh->PatchSlot(1);
    const PatchCell original = PatchCell::PatchCellFromPatch(patch, 1);
    patch.Flip();
    PatchCell other = PatchCell::PatchCellFromPatch(patch, 1);
    EXPECT_TRUE(SamePatchUpToSymmetry(original, other));
    // Turns rows into columns. Only pairs on one side of the diagonal are visited, as a loop over
    // all 16 points would swap each pair back.
    for (int row = 0; row < 4; row++)
        for (int column = 0; column < row; column++)
            std::swap(other.points[4 * row + column], other.points[4 * column + row]);
    EXPECT_TRUE(SamePatchUpToSymmetry(original, other));
    // The smallest step of a float is enough to tell two patches apart: the comparison has no
    // tolerance.
    other.points[15].x = std::nextafter(other.points[15].x, 1e9f);
    EXPECT_FALSE(SamePatchUpToSymmetry(original, other));
}

TEST(PatchCell, RaysHitTheSurfaceInsideTheTrimOutline)
{
    const MeshPointer mesh = NewHill();
    const PatchCell cell = PatchCell::PatchCellFromPatch(*mesh->PatchSlot(1), 0.5f);
    const Vector3 target = mesh->PointAt(1.3, 0.6);
    // The target, at 1.3 0.6, lies inside the first outline and outside the second, which ends at
    // v = 0.5.
    const TextContour around("1 0.5 m 1 1 l 1.5 1 l 1.5 0.5 l 1 0.5 l"), beside("1 0 m 1 0.5 l 2 0.5 l 2 0 l 1 0 l");
    for (const Ray3D& ray : {Ray3D({target.x, target.y, 0}, {0, 0, 1}), Ray3D({}, Normalized(target))}) {
        Vector3 hit;
        ASSERT_TRUE(cell.Intersect(ray, hit, &around));
        EXPECT_LT((hit - target).Length(), 1.5);
        EXPECT_FALSE(cell.Intersect(ray, hit, &beside));
        // The target has y = 69.1, so the shifted ray passes at 149.1 there, above the patch,
        // whose highest y is 114.
        EXPECT_FALSE(cell.Intersect({ray.origin + Vector3(0, 80, 0), ray.direction}, hit, nullptr));
    }
}

TEST(MeshPicking, FindsTheNearestPointUnderThePagePoint)
{
    const MeshPointer sphere = MeshOf(NewSphere({0, 0, 0}, 100));
    for (const float lens : {0.0f, 57.0f}) {
        Camera camera = CameraWithLens(lens);
        camera.SetViewSize(400); // a unit of the scene is not one of the page
        camera.SetEye({0, 0, -1000});
        Vector3 expected, point;
        // This point is on the sphere, as 48, 36 and 80 squared add up to 100 squared, and on the
        // half towards the eye. The ray meets the sphere again further back, and that hit would be
        // far outside the margin of 1.5.
        camera.WorldToScreen({48, 36, -80}, expected);
        ASSERT_TRUE(sphere->PickPoint(camera, Point2DFromPoint3D(expected), point));
        EXPECT_LT((camera.ScreenToWorld(point) - Vector3(48, 36, -80)).Length(), 1.5) << lens;
        EXPECT_FALSE(sphere->PickPoint(camera, {5, 5}, point));
    }
}

} // namespace
