/*
 * Cuts one flat triangle, kFloor, with planes, polygons and other triangles, and compares the
 * resulting segment with one worked out by hand. Results carry both points and surface parameters,
 * so the tests also send the parameters back through PointAt and expect the same points. Contact
 * in a single point, or lying in the same plane, counts as no meeting.
 */
#include "App/Geometry/Triangle3D.h"
#include "App/Geometry/Plane.h"
#include "Tests/App/Geometry/Nearness.h"

#include <gtest/gtest.h>

namespace {

constexpr double kTolerance = 1e-5;

Triangle3D Make(const Vector3& p0, const Vector3& p1, const Vector3& p2)
{
    // The parameter u runs towards p2 and v towards p1, so on kFloor (u, v) stands for the point
    // (4u, 4v, 0).
    Triangle3D triangle;
    triangle.p0 = p0;
    triangle.p1 = p1;
    triangle.p2 = p2;
    triangle.uv0 = {0, 0};
    triangle.uv1 = {0, 1};
    triangle.uv2 = {1, 0};
    return triangle;
}

// Two points in either order.
void ExpectSegment(const Vector3 (&points)[2], const Vector3& a, const Vector3& b)
{
    // The order of the two points is left open, so the one nearer to a is paired with it. The bool
    // then serves as an index: false picks 0, true picks 1.
    const bool swapped = (points[0] - a).Length() > (points[1] - a).Length();
    ExpectNear(points[swapped], a, kTolerance);
    ExpectNear(points[!swapped], b, kTolerance);
}

const Triangle3D kFloor = Make({0, 0, 0}, {0, 4, 0}, {4, 0, 0});

} // namespace

TEST(Triangle3D, IsCutByAPlane)
{
    TriangleCut cut;
    // The normal comes first, then a point of the plane. The plane x = 1 meets the slanted edge x
    // + y = 4 at y = 3.
    ASSERT_TRUE(kFloor.CrossPlane(Plane({1, 0, 0}, {1, 0, 0}), cut));
    ExpectSegment(cut.points, {1, 0, 0}, {1, 3, 0});
    for (int i = 0; i < 2; i++)
        ExpectNear(kFloor.PointAt(cut.params[i].x, cut.params[i].y), cut.points[i], kTolerance);
    EXPECT_FALSE(kFloor.CrossPlane(Plane({1, 0, 0}, {5, 0, 0}), cut));
    EXPECT_FALSE(kFloor.CrossPlane(Plane({1, 0, 0}, {4, 0, 0}), cut)) << "touches a vertex";
}

TEST(Triangle3D, CountsAVertexOnce)
{
    // Through (0, 4, 0) and the middle of the opposite edge.
    const Triangle3D wall = Make({2, 0, -1}, {0, 4, -1}, {2, 0, 1});
    TriangleCut cut;
    // The wall's plane meets two edges in their common corner (0, 4, 0) and the third edge at (2,
    // 0, 0). Three hits must become two points. CrossPlane answers false for this same plane.
    ASSERT_TRUE(kFloor.EdgeCrossings(wall, cut));
    ExpectSegment(cut.points, {0, 4, 0}, {2, 0, 0});
    EXPECT_FALSE(kFloor.CrossPlane(Plane(wall.p0, wall.p1, wall.p2), cut));
}

TEST(Triangle3D, IntersectsAnotherTriangle)
{
    // In the first row the edge from (1, 1, 3) to (1, 2, -1) reaches z = 0 after three quarters of
    // its way, at y = 1.75. In the second the other triangle spans y = 2 to 5.5 on the floor,
    // which itself ends at y = 3, so 2 to 3 remains.
    const struct {
        const char* what;
        Triangle3D other;
        bool meets;
        Vector3 from, to;
    } cases[] = {
        {"standing inside", Make({1, 1, -1}, {1, 1, 3}, {1, 2, -1}), true, {1, 1, 0}, {1, 1.75f, 0}},
        {"reaching out of it", Make({1, 2, -1}, {1, 2, 1}, {1, 9, -1}), true, {1, 2, 0}, {1, 3, 0}},
        {"level in y", Make({0, 1, -1}, {2, 1, 1}, {2, 1, -1}), true, {1, 1, 0}, {2, 1, 0}},
        {"beside it", Make({1, 5, -1}, {1, 5, 1}, {1, 9, -1}), false, {}, {}},
        {"end to end", Make({1, 3, -1}, {1, 3, 1}, {1, 9, -1}), false, {}, {}},
        {"above it", Make({1, 1, 1}, {1, 1, 3}, {1, 2, 1}), false, {}, {}},
        {"in the same plane", Make({1, 1, 0}, {1, 2, 0}, {2, 1.5f, 0}), false, {}, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Triangle3D floor = kFloor;
        Triangle3D other = c.other;
        TriangleOverlap overlap;
        ASSERT_EQ(floor.IntersectTriangle(other, overlap), c.meets);
        if (!c.meets)
            continue;
        ExpectSegment(overlap.points, c.from, c.to);
        // One index names the same point in three forms: in space, in the floor's parameters and
        // in the other triangle's.
        for (int i = 0; i < 2; i++) {
            ExpectNear(floor.PointAt(overlap.params[i].x, overlap.params[i].y), overlap.points[i], kTolerance);
            ExpectNear(other.PointAt(overlap.otherParams[i].x, overlap.otherParams[i].y), overlap.points[i],
                       kTolerance);
        }
    }
}

TEST(Triangle3D, DegenerateOnesMeetNothing)
{
    Triangle3D floor = kFloor;
    floor.kind = kTriangleDegenerate;
    // This pair meets in the test above ("standing inside"), so here the kind alone makes the
    // answer false, whichever triangle is asked.
    Triangle3D other = Make({1, 1, -1}, {1, 1, 3}, {1, 2, -1});
    TriangleOverlap overlap;
    EXPECT_FALSE(floor.IntersectTriangle(other, overlap));
    EXPECT_FALSE(other.IntersectTriangle(floor, overlap));
    EXPECT_FALSE(floor.CrossPlane(Plane({1, 0, 0}, {1, 0, 0}), overlap));
}

TEST(Triangle3D, IsCrossedByAPolygon)
{
    const Plane wall({1, 0, 0}, {1, 0, 0});
    // The polygons lie in the wall x = 1, where the floor's cut runs from y = 0 to y = 3 at z = 0.
    // The third one begins at y = 3 and shares just that end point, which is not enough.
    const struct {
        const char* what;
        Vector3 polygon[4];
        bool crosses;
    } cases[] = {
        {"within the cut", {{1, 1, -1}, {1, 2, -1}, {1, 2, 1}, {1, 1, 1}}, true},
        {"around it", {{1, -9, -1}, {1, 9, -1}, {1, 9, 1}, {1, -9, 1}}, true},
        {"behind its end", {{1, 3, -1}, {1, 5, -1}, {1, 5, 1}, {1, 3, 1}}, false},
        {"above", {{1, 1, 1}, {1, 2, 1}, {1, 2, 2}, {1, 1, 2}}, false},
    };
    for (const auto& c : cases) {
        TriangleCut cut;
        ASSERT_EQ(kFloor.CrossPolygon(c.polygon, 4, wall, cut), c.crosses) << c.what;
        // The whole cut is expected, even from the polygon that covers y = 1 to 2: it decides
        // whether there is a crossing but does not shorten it.
        if (c.crosses)
            ExpectSegment(cut.points, {1, 0, 0}, {1, 3, 0});
    }
}

TEST(Triangle3D, InterpolatesTheSurfaceParameters)
{
    Triangle3D triangle = kFloor;
    triangle.uv2 = {1, 0.5f};
    triangle.uvOffset = {10, 20};
    // For the regular kind, half of uv2 and a quarter of uv1 make (0.5, 0.25 + 0.25), and the
    // offset turns that into (10.5, 20.5). A degenerate triangle yields (0, 0) without the offset.
    const struct {
        TriangleKind kind;
        Point2D uv;
    } cases[] = {
        {kTriangleRegular, {10.5f, 20.5f}},
        {kTriangleWholeCell1, {11, 20.75f}},
        {kTriangleWholeCell2, {10.5f, 21.25f}},
        {kTriangleDegenerate, {0, 0}},
    };
    for (const auto& c : cases) {
        triangle.kind = c.kind;
        EXPECT_EQ(triangle.InterpolateParams(0.5, 0.25), c.uv) << c.kind;
    }
}
