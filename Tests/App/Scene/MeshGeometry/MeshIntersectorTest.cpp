/*
 * Cuts sample meshes with planes, polygons, regions and other meshes, and measures the resulting
 * curves, which lie in the parameters of the mesh being cut. Each search runs in the constructor
 * of a small list that then answers for the total length in space and for loose ends. Comparing
 * the length with a known circumference shows missing or doubled cuts, and a loose end away from
 * the border shows a gap. The last tests take the later steps by themselves: joining segments into
 * paths, bridging gaps and closing curves into loops.
 */
#include "App/Scene/MeshGeometry/MeshIntersector.h"

#include "App/Geometry/Plane.h"
#include "App/Scene/MeshGeometry/CurveLoops.h"
#include "App/System/Failure.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// The curves that one search finds on a mesh.
struct Curves : PtrListOfPath2D {
    template<class Search>
    Curves(const PatMesh& mesh, const Search& search) : mesh(mesh)
    {
        // The intersector lives only within the trap and fills this list, so the curves are read
        // after it is gone. The mesh is kept by reference and has to outlive the list.
        FailureTrap::Run([&] {
            MeshIntersector intersector(mesh, *this);
            search(intersector);
        });
    }

    double LengthInSpace() const
    {
        // Adds up chords between neighbouring anchors, carried over to the surface. That comes out
        // slightly short on round shapes, one reason why the tests allow some tolerance.
        double length = 0;
        for (const Path2D* curve : *this)
            for (int32_t i = 0; i < curve->segments.Count(); i++)
                length +=
                    (mesh.PointAtParam(curve->GetAnchor(i + 1)) - mesh.PointAtParam(curve->GetAnchor(i))).Length();
        return length;
    }

    int CountEndsInside() const
    {
        // A closed curve has no ends to count, and an open one may end on the border of the
        // parameters, where the mesh itself ends or meets its own other side. Only ends more than
        // 0.001 inside count, up to two for a curve.
        int count = 0;
        for (const Path2D* curve : *this)
            if (!Coincide(curve->start, curve->GetEndPoint(), 0.001f))
                for (const Point2D& end : {curve->start, curve->GetEndPoint()})
                    count += Rect2D(0.001f, 0.001f, mesh.extentU - 0.001f, mesh.extentV - 0.001f).Contains(end);
        return count;
    }

    const PatMesh& mesh;
};

TEST(MeshIntersector, APlaneCutsASphereInOneWholeCircle)
{
    const struct {
        const char* what;
        Vector3 normal;
        float distance;
    } cases[] = {
        {"along the edges of patches", {0, 1, 0}, 0},
        {"through the poles", Normalized({1, 0, 0.3f}), 0},
        {"slanted", Normalized({1, 2, 3}), 40},
        {"a small cap", Normalized({1, 1, 1}), 90},
    };
    const Matrix4 place = InView(25, 35);
    const MeshPointer sphere = MeshOf(NewSphere({}, 100), place);
    for (const auto& c : cases) {
        const Plane plane(TransformVector3(c.normal, place), TransformPoint3(c.normal * c.distance, place));
        const Curves curves(*sphere, [&](MeshIntersector& search) { search.IntersectPlane(plane); });
        // A plane at distance d cuts a circle of radius sqrt(100 * 100 - d * d): at 90 that is
        // about 43.6, so the small cap is some 274 round.
        const double circumference = kTurn * std::sqrt(100 * 100 - c.distance * c.distance);
        EXPECT_NEAR(curves.LengthInSpace(), circumference, 0.06 * circumference) << c.what;
        EXPECT_EQ(curves.CountEndsInside(), 0) << c.what;
    }
}

TEST(MeshIntersector, AFaceCutsOnlyWhatItMeetsButThenAlongItsWholePlane)
{
    const MeshPointer cylinder = MeshOf(NewCylinder({}, 50, 100));
    // The squares lie level at height y and reach size to either side of x. The nick spans only 45
    // to 55 but crosses the wall at 50, and so yields the whole circle of 314. The square inside
    // has its corners 28 from the axis and touches nothing. Squares level with a rim must not cut
    // either.
    const struct {
        const char* what;
        float x, y, size;
        double length;
    } cases[] = {
        {"all round", 0, 10, 80, kTurn * 50},
        {"a nick", 50, 10, 5, kTurn * 50},
        {"inside", 0, 10, 20, 0},
        {"beside", 90, 10, 20, 0},
        {"under its rim", 0, -50, 80, 0},
        {"on its rim", 0, 50, 80, 0},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<Polygon3D> polygon(NewPolygon({{c.x - c.size, c.y, -c.size},
                                                             {c.x + c.size, c.y, -c.size},
                                                             {c.x + c.size, c.y, c.size},
                                                             {c.x - c.size, c.y, c.size}}));
        // The outline starts at the last vertex, so that the line to vertex 3 closes it.
        Region3D region(polygon->vertices[3]);
        for (const Vector3& vertex : polygon->Vertices())
            region.outline.AppendLine(vertex);
        EXPECT_NEAR(Curves(*cylinder, [&](auto& search) { search.IntersectPolygon(*polygon); }).LengthInSpace(),
                    c.length, 2)
            << c.what;
        // This leaves out just the case "inside".
        if (c.size >= 50 || c.x != 0) { // of a region it is only asked whether it reaches through a cell's plane
            EXPECT_NEAR(Curves(*cylinder, [&](auto& search) { search.IntersectRegion(region); }).LengthInSpace(),
                        c.length, 2)
                << c.what;
        }
    }
}

// Else slivers lie between the cuts. Through a narrow lens the scene lies far from the eye.
TEST(MeshIntersector, FacesOfSolidsInARowCutOnce)
{
    constexpr float kRadius = 150;
    for (const float distance : {1000.0f, 5000.0f}) {
        const Matrix4 place = InView(25, 35, distance);
        const MeshPointer cylinder = MeshOf(NewCylinder({}, kRadius, 100), place);
        const Curves curves(*cylinder, [&](MeshIntersector& search) {
            // Sixty small faces reach from 149 to 155 across the wall, all in the plane y = 10.
            // Each is turned and placed separately, so rounding makes their planes differ
            // slightly. They must still count as one: the expected length is a single
            // circumference, not sixty.
            for (float degrees = 0; degrees < 360; degrees += 6) {
                const std::unique_ptr<Polygon3D> top(NewPolygon(
                    {{kRadius - 1, 10, -1}, {kRadius + 5, 10, -1}, {kRadius + 5, 10, 1}, {kRadius - 1, 10, 1}}));
                Matrix4 turn;
                turn.RotateY(degrees);
                top->TransformPoints(turn * place);
                search.IntersectPolygon(*top);
            }
        });
        EXPECT_NEAR(curves.LengthInSpace(), kTurn * kRadius, 6) << distance;
    }
}

// As the top of a table and that of a sheet on it, however far away.
TEST(MeshIntersector, PlanesALittleApartCutEach)
{
    constexpr float kRadius = 50;
    const Matrix4 place = InView(25, 35, 20000);
    const MeshPointer cylinder = MeshOf(NewCylinder({}, kRadius, 100), place);
    const Curves curves(*cylinder, [&](MeshIntersector& search) {
        // The counterpart of the faces in a row: a real distance of 0.1 must survive the tolerance
        // that merges equal planes, hence twice the circumference.
        for (const float height : {10.0f, 10.1f})
            search.IntersectPlane(Plane(TransformVector3({0, 1, 0}, place), TransformPoint3({0, height, 0}, place)));
    });
    EXPECT_NEAR(curves.LengthInSpace(), 2 * kTurn * kRadius, 4);
}

TEST(MeshIntersector, TwoSpheresMeetInACurveWithoutGaps)
{
    const Camera camera = CameraWithLens(57);
    for (int i = 0; i < 60; i++) {
        const Matrix4 place = InView(37.0f * i, 23.0f * i);
        // The centres are 40 to 158 apart. That lies between the difference of the radii, 10, and
        // their sum, 190, so the spheres meet every time.
        const Vector3 offset = Normalized({std::sin(i * 1.0f), std::sin(i * 2.3f), std::cos(i * 0.7f)}) * (40 + 2 * i);
        const MeshPointer a = MeshOf(NewSphere({}, 100), place), b = MeshOf(NewSphere(offset, 90), place);
        const Curves curves(*a, [&](MeshIntersector& search) { search.IntersectPatMesh(*b, camera, true); });
        ASSERT_FALSE(curves.IsEmpty());
        EXPECT_EQ(curves.CountEndsInside(), 0) << i;
        // Points on the first mesh are known to lie on its surface; what needs checking is their
        // distance from the centre of the second sphere, which is its radius of 90.
        for (const Segment2D* segment : curves[0]->segments)
            ASSERT_NEAR((a->PointAtParam(segment->GetEndPoint()) - TransformPoint3(offset, place)).Length(), 90, 4)
                << i;
    }
}

TEST(MeshIntersector, TheRimOfACoinMeetsTheSideOfTheNextInCurvesWithoutGaps)
{
    for (const auto& [aside, tube] : {std::pair(2.0f, 1.0f), {5.0f, 2.0f}}) {
        const Matrix4 place = InView(25, 35);
        const MeshPointer coin = MeshOf(NewCylinder({}, 43, 20), place),
                          rim = MeshOf(NewTorus({aside, 0, 0}, 40, tube), place);
        // Either mesh is cut by the other in turn, since the curves are found in the parameters of
        // one mesh and a gap could appear on one side only.
        for (const auto& [mesh, other] : {std::pair(&coin, &rim), {&rim, &coin}}) {
            const Curves curves(
                **mesh, [&](MeshIntersector& search) { search.IntersectPatMesh(**other, CameraWithLens(0), false); });
            EXPECT_FALSE(curves.IsEmpty());
            EXPECT_EQ(curves.CountEndsInside(), 0) << aside;
        }
    }
}

TEST(MeshIntersector, AMeshDoesNotCutItsOwnCopy)
{
    const MeshPointer a = MeshOf(NewSphere(), InView(10, 20)), b = MeshOf(NewSphere(), InView(10, 20));
    // Reversing gives the copy other parameters and normals while it still coincides with the
    // first sphere everywhere, so there is no curve along which they cross.
    b->ReverseOrientation();
    EXPECT_TRUE(
        Curves(*a, [&](MeshIntersector& search) { search.IntersectPatMesh(*b, CameraWithLens(0), false); }).IsEmpty());
}

// Its outline runs along the common curves then.
TEST(MeshIntersector, ARingSeenFromItsSideCutsAStickInFewPieces)
{
    for (const float pitch : {0.5f, 1.0f, 1.5f}) {
        const Matrix4 place = InView(20, pitch);
        const MeshPointer stick = MeshOf(NewCylinder({}, 10, 200), place), ring = MeshOf(NewTorus({}, 10, 1.5f), place);
        const Curves curves(*stick,
                            [&](MeshIntersector& search) { search.IntersectPatMesh(*ring, CameraWithLens(0), true); });
        EXPECT_LT(curves.Count(), 50) << pitch;
    }
}

// The wave passes before the stick and behind it in turn.
TEST(MeshIntersector, AStickCutsAWaveWhereverThatCrossesItsOutline)
{
    constexpr int kHalves = 12;
    const MeshPointer stick = MeshOf(NewCylinder({}, 50, 400), InView(30, 0));
    for (const float height : {8.0f, 20.0f}) { // the low one crosses it at a flat angle
        // One unit of u is half a wave, so z swings between 1000 + height and 1000 - height from
        // one whole u to the next. Across, x runs from 20 to 80 and thus passes the stick's radius
        // of 50. More than 6 curves are wanted from 12 halves.
        const MeshPointer wave = NewSheet(kHalves, 1, [height](float u, float v) {
            const float z = height * std::cos(std::numbers::pi_v<float> * u);
            return Vector3(20 + 60 * v, 30 * (u - kHalves / 2), 1000 + z);
        });
        const Curves curves(*wave,
                            [&](MeshIntersector& search) { search.IntersectPatMesh(*stick, CameraWithLens(0), true); });
        EXPECT_GT(curves.Count(), kHalves / 2) << height;
    }
}

TEST(ParamSegments, JoinWhereTheirEndsAreCloseWhicheverWayTheyRun)
{
    const auto countPaths = [](const ParamSegments& segments) {
        PtrListOfPath2D paths;
        FailureTrap::Run([&] { JoinSegmentsIntoPaths(segments, paths); });
        return paths.Count();
    };
    // Ends join at a distance of 0.00019 but not at 0.00021. The first three segments form one
    // path although two of them start at the same point and one runs backwards. A segment of only
    // 0.0001 leaves no path at all.
    EXPECT_EQ(countPaths({{{1, 1}, {2, 1}}, {{3, 1}, {2.00019f, 1}}, {{1, 1}, {0, 0}}}), 1);
    EXPECT_EQ(countPaths({{{1, 1}, {2, 1}}, {{3, 1}, {2.00021f, 1}}}), 2);
    EXPECT_EQ(countPaths({{{1, 1}, {1.0001f, 1}}}), 0);
}

// Between coordinates of a hundred million, everything seems to cross everything.
TEST(MeshIntersector, StretchedMeshesAreCutNoFinerThanTheirCoordinatesAre)
{
    constexpr int32_t kMostSegments = 20000;
    const struct {
        const char* what;
        Vector3 scale;
    } cases[] = {{"a needle", {1e6f, 1, 1}}, {"a flat needle", {1e6f, 0.01f, 1}}, {"a sheet", {1e6f, 1e6f, 1}}};
    for (const auto& c : cases) {
        Matrix4 place;
        // The stretching comes before the placing. A radius of 100 becomes a hundred million,
        // where neighbouring floats are 8 apart, so splitting further would only follow rounding.
        // The limit on segments keeps such a search from growing without end.
        place.Scale(c.scale);
        place *= InView(25, 35);
        const MeshPointer a = MeshOf(NewSphere({}, 100), place), b = MeshOf(NewSphere({0, 10, 0}, 100), place);
        const std::unique_ptr<Polygon3D> polygon(NewPolygon({{-90, 0, -90}, {90, 0, -90}, {90, 0, 90}, {-90, 0, 90}}));
        polygon->TransformPoints(place);
        const Curves curves(*a, [&](MeshIntersector& search) {
            search.IntersectPolygon(*polygon);
            search.IntersectPatMesh(*b, CameraWithLens(57), true);
        });
        int32_t segments = 0;
        for (const Path2D* curve : curves)
            segments += curve->segments.Count();
        EXPECT_LT(segments, kMostSegments) << c.what;
    }
}

TEST(CurveLoops, ShredsAreTiedToAFewOthersAndNotToAll)
{
    constexpr int32_t kShreds = 100;
    PtrListOfPath2D curves;
    // The shreds are short, nearly parallel and close together, the last one shifted by about 0.01
    // and 0.098. Tying every pair once would add 4950 curves, far beyond the 2000 allowed.
    for (int i = 0; i < kShreds; i++) {
        curves.Append(new TextContour("1 1 m 1.01 1.05 l"));
        curves[i]->Offset({0.0001f * i, 0.00001f * i * i}, false);
    }
    FailureTrap::Run([&] { BridgeGaps(curves, {4, 3}); });
    EXPECT_LT(curves.Count(), 20 * kShreds);
}

TEST(CurveLoops, GoHomeAlongTheBorderOrBackAlongThemselves)
{
    // The map is 4 by 3, so its border is 14 long. From 1 0 back to 0 1 the short way is 2, past
    // the corner 0 0; if that side is spared, the loop takes the other 12 past three corners. The
    // last curve starts and ends on the same side and goes straight home even when spared.
    const struct {
        const char* curve;
        bool spared;
        const char* loop;
    } cases[] = {
        {"0 1 m 4 2 l", false, "0 1 m 4 2 l 4 0 l 0 0 l 0 1 l"},
        {"0 1 m 4 2 l", true, "0 1 m 4 2 l 4 3 l 0 3 l 0 1 l"},
        {"1 3 m 2 0 l", false, "1 3 m 2 0 l 0 0 l 0 3 l 1 3 l"},
        {"0 1 m 1 0 l", false, "0 1 m 1 0 l 0 0 l 0 1 l"},
        {"0 1 m 1 0 l", true, "0 1 m 1 0 l 4 0 l 4 3 l 0 3 l 0 1 l"},
        {"3 3 m 4 2 l", true, "3 3 m 4 2 l 4 0 l 0 0 l 0 3 l 3 3 l"},
        {"1 0 m 2 1 l 3 0 l", true, "1 0 m 2 1 l 3 0 l 1 0 l"},
    };
    for (const auto& c : cases) {
        TextContour curve(c.curve);
        EXPECT_TRUE(CloseAlongBorder(curve, {4, 3}, [&c](const Point2D&) { return c.spared; }));
        EXPECT_EQ(ToText(curve), ToText(TextContour(c.loop)));
    }
    // Ends within 0.001 of the border are moved onto it, so 0.0009 becomes 0 and 2.9991 becomes 3,
    // and the loop follows the border. The second curve ends inside at 2 2, where no border leads
    // home, so it returns through its own points.
    for (const auto& [open, loop] : {std::pair("0.0009 1 m 1 2.9991 l", "0 1 m 1 3 l 0 3 l 0 1 l"),
                                     std::pair("0 1 m 1 1 l 2 2 l", "0 1 m 1 1 l 2 2 l 1 1 l 0 1 l")}) {
        TextContour curve(open);
        CloseIntersectionCurve(curve, {4, 3});
        EXPECT_EQ(ToText(curve), ToText(TextContour(loop)));
    }
}

} // namespace
