/*
 * Cuts patch meshes by other solids, by curves that cross and by the near plane, then checks the
 * faces that remain. The solids come with a distance formula that knows nothing of the cutting
 * code, so it serves as an independent measure of where a face lies. Sample points on a face are
 * carried into the other solid's own coordinates and measured there. Cutting runs inside a failure
 * trap, and the solid and near plane tests take an empty face list as a failed cut.
 */
#include "App/Render/Mesh/MeshCuts.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Render/Hidden/RCFList.h"
#include "App/Render/RenderJob.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/MeshGeometry/CurveLoops.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/System/Failure.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr double kFitError = 2.5; // how far a cut may lie from the true curve

// A solid, and the distance of a point from it in its own coordinates: negative inside.
struct Solid {
    // Hands over a new object, which the caller has to own.
    GObject* (*make)();
    double (*distance)(const Vector3& p);
};

// The order matters: the tests pick the mesh to cut with an index modulo 4, so the box in the last
// place only ever cuts. The cone's formula rests on its 5-12-13 slope: at the tip, radius 0 and y
// 60, it gives 0, and at the rim, radius 50 and y -60, it gives (600 - 600) / 13, again 0.
const Solid kSolids[] = {
    {[] { return NewSphere({}, 60); }, [](const Vector3& p) { return p.Length() - 60; }},
    {[] { return NewTorus({}, 55, 20); },
     [](const Vector3& p) { return std::hypot(std::hypot(p.x, p.z) - 55.0, p.y) - 20; }},
    {[] { return NewCylinder({}, 35, 120); },
     [](const Vector3& p) { return std::max(std::hypot(p.x, p.z) - 35.0, std::fabs(p.y) - 60.0); }},
    {[] { return NewCone({}, 50, 120); },
     [](const Vector3& p) { return std::max((12 * std::hypot(p.x, p.z) + 5 * (p.y - 60.0)) / 13, -60.0 - p.y); }},
    {[] {
         return NewBox({}, {90, 90, 90});
     },
     [](const Vector3& p) {
         return std::max({std::fabs(p.x), std::fabs(p.y), std::fabs(p.z)}) - 45.0;
     }},
};

// Calls `visit` with the points of a fine grid that lie in the face.
template<class Visit>
void ForPointsOf(const PatMesh& mesh, const FaceRecord& face, const Visit& visit)
{
    // With these starts and this step no sample falls on a whole u or v: 100u is 3.1 plus a
    // multiple of 6.
    for (float u = 0.031f; u < mesh.extentU; u += 0.06f) {
        for (float v = 0.027f; v < mesh.extentV; v += 0.06f) {
            // A point on the border of a hole counts as in the hole, and one on the outline as
            // outside, so points on a cut belong to no face and can't blur the measurements.
            const auto holds = [&](const Path2D* hole) { return hole->Contains({u, v}) != kPointOutside; };
            if (face.outline->Contains({u, v}) == kPointInside && std::ranges::none_of(face.holes, holds))
                visit(mesh.PointAt(u, v));
        }
    }
}

// The faces are assigned in the last step inside the trap, so a failure on the way leaves the
// result empty, and callers must test it before use.
PlanarMapFaces CutByObject(PatMesh& mesh, GObject& other, Camera camera)
{
    RCFList items;
    PaintAttributeTable attributes;
    attributes.AddForColor(ColorValue::Gray(0));
    ShadeContext shading;
    shading.SetAttrList(&attributes, false);
    Cutters cutters;
    // The cutters are kept apart by kind, and whatever is neither a patch mesh nor a region goes
    // to the polygons.
    for (Surface3D* surface : other.surfaces)
        (surface->IsPatchMesh()                ? cutters.patchMeshes
         : surface->GetType() == kTypeRegion3D ? cutters.regions
                                               : cutters.polygons)
            .emplace_back(*surface);
    PlanarMapFaces faces;
    FailureTrap::Run([&] {
        PtrListOfPath2D curves;
        CollectIntersectionCurves(mesh, {camera, kRenderCullBack, shading, items, attributes, cutters}, {}, curves);
        faces = CutRegions(mesh.BuildSilhouetteRegions(camera), curves, Cuts::kHidden);
    });
    return faces;
}

// A face that crosses the other solid's surface has points well inside and well outside it.
// Reaching 30 outside and 1.2 inside passes, since the smaller value is below kFitError; 30 and 4
// would fail.
TEST(MeshCuts, NoFaceLiesBothInsideAndOutsideAnotherSolid)
{
    // A fixed seed repeats the same scenes in each run. One more draw anywhere would change all
    // the scenes after it.
    std::mt19937 random(3);
    // Steps of a tenth, with the upper end left out: upTo(120) runs from 0 to 119.9.
    const auto upTo = [&random](int most) { return static_cast<float>(random() % (10 * most)) / 10; };
    // There are 20 pairs of cutter and mesh, so 140 scenes give each pair seven turns. As 7 and 20
    // share no factor, each pair also meets exactly one scene where neither solid is turned.
    for (int scene = 0; scene < 140; scene++) {
        const auto angles = [&] { return scene % 7 ? Vector3{upTo(360), upTo(360), upTo(360)} : Vector3(); };
        const Solid& solid = kSolids[scene % 5];
        const MeshPointer mesh = MeshOf(kSolids[scene / 5 % 4].make(), Placement(angles(), {0, 0, 1000}));
        // The mesh sits at z 1000 and the cutter within about 60 of it on each axis, with y held
        // at 0 in even scenes.
        const Vector3 turn = angles(), offset{upTo(120) - 60, scene % 2 ? upTo(120) - 60 : 0, 940 + upTo(120)};
        const std::unique_ptr<GObject> other(solid.make());
        other->FreezeTransform(Placement(turn, offset));
        // Has to be built from the same turn and offset that were frozen into the other solid, or
        // the distances would be taken in the wrong place.
        Matrix4 back = Placement(turn, offset);
        back.Invert();

        const PlanarMapFaces faces = CutByObject(*mesh, *other, CameraWithLens(scene % 3 ? 57 : 0));
        ASSERT_TRUE(faces);
        for (const FaceRecord* face : *faces) {
            // Starting from 0 lets a face pass that is too small to hold a sample point.
            double inside = 0, outside = 0;
            ForPointsOf(*mesh, *face, [&](const Vector3& point) {
                inside = std::max(inside, -solid.distance(TransformPoint3(point, back)));
                outside = std::max(outside, solid.distance(TransformPoint3(point, back)));
            });
            EXPECT_LT(std::min(inside, outside), kFitError) << "scene " << scene;
            EXPECT_EQ(FacingOf(*face), FacingOf(*face->parent));
        }
    }
}

TEST(MeshCuts, LeaveNoSpecksBetweenTheirPieces)
{
    Studio studio(0, 13, 46);
    const struct {
        float radius, tube;
        Vector3 turn, place;
    } rings[] = {
        {120, 30, {20, 30, 0}, {}}, {120, 30, {70, 10, 40}, {40, 0, 0}}, {110, 25, {100, 60, 10}, {-20, 30, 10}}};
    for (const auto& ring : rings)
        studio.Add(NewTorus({}, ring.radius, ring.tube), studio.Paint(ColorValue::Gray(0.5f)),
                   Placement(ring.turn, ring.place));
    ASSERT_TRUE(studio.Render());
    const PngImage picture = studio.PictureAround({-108.5f, 57.3f}, 2, 32);
    // The rings have to cover the whole window, so a single pixel of paper is a gap between two
    // pieces.
    EXPECT_EQ(std::ranges::count(picture.pixels, kPaper), 0);
}

TEST(MeshCuts, TwoSlitsThatCrossCutTogether)
{
    const MeshPointer sheet = NewFlatSheet(2, 2);
    FailureTrap::Run([&] {
        PtrListOfPath2D curves;
        // Each slit starts on an edge of the sheet and ends inside it, so neither could part the
        // sheet alone. They cross near (1.03, 1.03), and together they cut off the corner at the
        // origin, which makes two faces.
        for (const char* curve : {"0 1 m 0.7 1.1 l 1.2 1 l", "1 0 m 1.1 0.7 l 1 1.2 l"}) {
            curves.Append(TextContour(curve).Clone());
            CloseIntersectionCurve(*curves[curves.Count() - 1], {2, 2});
        }
        EXPECT_EQ(CutRegions(sheet->BuildSilhouetteRegions(CameraWithLens(0)), curves, Cuts::kHidden)->Count(), 2);
    });
}

TEST(MeshCuts, TheNearPlaneLeavesWhatLiesBeyondItFacingAsBefore)
{
    Camera camera = CameraWithLens(57);
    for (int scene = 0; scene < 60; scene++) {
        const MeshPointer mesh =
            MeshOf(kSolids[scene % 4].make(), InView(45.0f * (scene / 4), scene < 12 ? 0 : 31.0f * scene));
        // The distances are 1000, 991 and 982. In the first twelve scenes each of the four solids
        // meets each of them once.
        camera.SetNearDistance(1000 - 9.0f * (scene % 3));
        PlanarMapFaces faces;
        FailureTrap::Run([&] { faces = CutAtNearPlane(*mesh, mesh->BuildSilhouetteRegions(camera), camera); });
        ASSERT_TRUE(faces);
        // Counts the samples in the cut faces against those in the mesh's regions that lie clearly
        // beyond the plane, to catch a cut that throws away too much.
        int kept = 0, beyond = 0;
        for (const FaceRecord* face : *faces) {
            EXPECT_EQ(FacingOf(*face), FacingOf(*face->parent));
            ForPointsOf(*mesh, *face, [&](const Vector3& point) {
                EXPECT_GT(point.z, camera.GetNear() - kFitError) << "scene " << scene;
                kept++;
            });
        }
        for (const FaceRecord* region : *mesh->regionCache)
            ForPointsOf(*mesh, *region,
                        [&](const Vector3& point) { beyond += point.z > camera.GetNear() + kFitError; });
        // The 2 percent leave room for samples that fall on a new edge and so count for no face:
        // of 1000 beyond the plane, 980 must be kept.
        EXPECT_GE(kept, beyond * 0.98) << "scene " << scene;
    }
}

} // namespace
