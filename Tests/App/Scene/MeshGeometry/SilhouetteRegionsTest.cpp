/*
 * Checks that a mesh seen by a camera is divided into regions of its parameters, facing the eye or
 * away from it, without gaps or overlaps. CountMisplacedPoints has RegionsOf build the regions and
 * then tries random points against them with Holds. This leaves the mesh's regionCache filled, and
 * some tests go on to read it, so the count has to come first. The last tests look at the order of
 * contours, at the measure of flaws and at the joining of open pieces.
 */
#include "App/Scene/MeshGeometry/JoinOpenContours.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/System/Failure.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

#include <random>

namespace {

const FaceRecordList& RegionsOf(PatMesh& mesh, const Camera& camera)
{
    // EXPECT, since ASSERT can't be used in a function that returns a value. The reference
    // returned belongs to the mesh, which must outlive it.
    EXPECT_EQ(FailureTrap::Run([&] { mesh.BuildSilhouetteRegions(camera); }), kFailNone);
    return *mesh.regionCache;
}

// Exactly: the border that Path2D::Contains allows for is wide in the parameters of a mesh.
bool Encloses(const Path2D& polygon, const Point2D& point)
{
    bool inside = false;
    for (int32_t i = 0; i < polygon.segments.Count(); i++) {
        const Point2D from = polygon.GetAnchor(i) - point, to = polygon.GetAnchor(i + 1) - point;
        // An edge counts if it crosses the horizontal through the point on one given side, and an
        // odd number of them means inside. A corner exactly on the horizontal is taken as below
        // it, so a contour that passes through there is counted once. Segments are taken as
        // straight from anchor to anchor.
        inside ^= (from.y > 0) != (to.y > 0) && (Cross(from, to) > 0) == (to.y > 0);
    }
    return inside;
}

bool Holds(const FaceRecord& region, const Point2D& point)
{
    const auto holds = [&point](const Path2D* contour) { return Encloses(*contour, point); };
    return holds(region.outline) && std::ranges::none_of(region.holes, holds);
}

// Of random points of the mesh, those that lie in no region, in several, or in one that clearly faces the other way.
int CountMisplacedPoints(PatMesh& mesh, const Camera& camera)
{
    const FaceRecordList& regions = RegionsOf(mesh, camera);
    // The fixed seed gives the same 150 points in every run, so a failure can be repeated.
    std::mt19937 random(7);
    std::uniform_real_distribution<float> fraction(0, 1);
    int misplaced = 0;
    for (int i = 0; i < 150; i++) {
        const Point2D point(fraction(random) * mesh.extentU, fraction(random) * mesh.extentV);
        const auto holds = [&point](const FaceRecord* region) { return Holds(*region, point); };
        const double facing = FacingAt(mesh, camera, point);
        if (std::ranges::count_if(regions, holds) != 1)
            misplaced++;
        else if (std::fabs(facing) > 0.2)
            misplaced += (FacingOf(**std::ranges::find_if(regions, holds)) == kRegionFront) != (facing < 0);
    }
    return misplaced;
}

// Its profile is an S, which bulges towards the axis.
MeshPointer NewBottleNeck()
{
    // The neck is the first patch mesh that isn't straight along v. It is cloned because the
    // bottle is deleted on return.
    const std::unique_ptr<GObject> bottle(NewBottle());
    const auto neck = std::ranges::find_if(bottle->surfaces, [](const Surface3D* surface) {
        return surface->IsPatchMesh() && !(surface->flags & kSurfaceStraightAlongV);
    });
    return MeshPointer(static_cast<PatMesh*>((*neck)->CloneGeometry()));
}

// Round angles put silhouettes exactly on edges, corners and poles.
TEST(SilhouetteRegions, DivideEverySolidRightFromEveryRoundAngle)
{
    const struct {
        const char* what;
        MeshPointer mesh;
    } solids[] = {
        {"sphere", MeshOf(NewSphere())}, {"cone", MeshOf(NewCone())}, {"cylinder", MeshOf(NewCylinder())},
        {"torus", MeshOf(NewTorus())},   {"neck", NewBottleNeck()},   {"bevel", MeshOf(NewBevelledLetter('O', true))},
    };
    for (const auto& solid : solids) {
        for (const float lens : {0.0f, 57.0f}) {
            // With 7 turns, 13 tilts, 2 lenses and 6 solids this makes 1092 views.
            for (float yaw = 0; yaw <= 90; yaw += 15) {
                for (float pitch = -90; pitch <= 90; pitch += 15) {
                    // Each view starts from a fresh copy, as turning one mesh repeatedly would add
                    // up the angles.
                    const MeshPointer mesh(solid.mesh->CloneGeometry());
                    mesh->TransformPoints(InView(yaw, pitch));
                    EXPECT_EQ(CountMisplacedPoints(*mesh, CameraWithLens(lens)), 0)
                        << solid.what << ", lens " << lens << ", from " << yaw << " and " << pitch;
                }
            }
        }
    }
}

// Three silhouettes meet the border of a patch, and leave the fourth end to the pole.
TEST(SilhouetteRegions, ASpikeOnTopTakesNothingOfTheBrim)
{
    const MeshPointer hat = MeshOf(RevolveParams().RevolveArt(*NewOutline({"82 -29 m 103 -18 0 -28 0 -16 c"})));
    for (float yaw = 5; yaw < 360; yaw += 50) {
        for (float pitch = -80; pitch <= 80; pitch += 10) {
            const MeshPointer mesh(hat->CloneGeometry());
            mesh->TransformPoints(InView(yaw, pitch));
            // Of the 150 points, one may be misplaced here.
            EXPECT_LE(CountMisplacedPoints(*mesh, CameraWithLens(0)), 1) << "from " << yaw << " and " << pitch;
        }
    }
}

// A region with a fold in it would hide a part of itself, which no order of painting can show.
TEST(SilhouetteRegions, TheFarSideOfATipOrABulgeIsARegionOfItsOwn)
{
    for (const char* profile :
         {"84 -8 m 66 6 42 21 29 24 c 16 27 13 44 0 45 c", "54 -38 m 43 -38 47 -20 41 -15 c 29 -5 12 -3 0 7 c",
          "91 -4 m 91 0 89 14 85 18 c 74 29 55 28 40 48 c 28 64 0 70 0 77 c"}) {
        const MeshPointer dome = MeshOf(RevolveParams().RevolveArt(*NewOutline({profile})));
        for (float yaw = 3; yaw < 360; yaw += 40) {
            for (float pitch = 20; pitch <= 40; pitch += 5) {
                const MeshPointer mesh(dome->CloneGeometry());
                mesh->TransformPoints(InView(yaw, pitch));
                EXPECT_LE(CountMisplacedPoints(*mesh, CameraWithLens(0)), 1) << profile << yaw << " and " << pitch;
                // The cache was filled by the count above. A region that ran all round the far
                // side of a tip or bulge would have it as a hole.
                for (const FaceRecord* region : *mesh->regionCache)
                    EXPECT_TRUE(region->holes.IsEmpty()) << profile << ", from " << yaw << " and " << pitch;
            }
        }
    }
}

TEST(SilhouetteRegions, SoIsTheFarSideOfAWaveInABevel)
{
    const std::unique_ptr<Art> disc = NewOutline({CircleText(0, 0, 60)});
    // The two curves of the profile meet at 10 30 in the same direction, so the wave has no crease
    // there.
    const MeshPointer bevel = MeshOf(SolidBuilder{.flags = SolidBuilder::BevelOutward}.Build(
        *NewOutline({"0 60 m 20 50 0 40 10 30 c 20 20 0 10 0 0 c"}), *disc));
    for (float yaw = 3; yaw < 360; yaw += 11) {
        const MeshPointer mesh(bevel->CloneGeometry());
        mesh->TransformPoints(InView(yaw, 20));
        EXPECT_LE(CountMisplacedPoints(*mesh, CameraWithLens(0)), 1) << yaw;
        for (const FaceRecord* region : *mesh->regionCache)
            EXPECT_TRUE(region->holes.IsEmpty()) << yaw;
    }
}

// There are silhouettes within single patches, and a crease between any two.
TEST(SilhouetteRegions, NothingOfARoughSurfaceIsLost)
{
    for (int i = 0; i < 8; i++) {
        // The control points rise and fall by up to 25 on patches only 20 wide, steep enough for
        // parts to turn away from the eye. The number of the round shifts the waves and changes
        // the angles, and odd rounds are seen in perspective.
        const MeshPointer mesh = NewSheet(8, 8, [i](float u, float v) {
            return Vector3(20 * u, 20 * v, 25 * std::sin(1.5f * u + i) * std::cos(1.5f * v));
        });
        mesh->TransformPoints(InView(20 + 7.0f * i, 55 - 3.0f * i));
        EXPECT_LE(CountMisplacedPoints(*mesh, CameraWithLens(i % 2 ? 57 : 0)), 1) << i;
    }
}

// A sheet whose creases turn a few spots a little away from the eye. Its sides can't be told by any one point, nor by
// what the spots seem to show.
TEST(SilhouetteRegions, CreasesDontTurnTheRestRound)
{
    // A seed fixes the heights, from -4 to just under 4, and the angles too: 66 turns by 66 % 67 =
    // 66 degrees and tilts by 66 % 31 = 4. The heights come straight from mt19937, whose sequence
    // the standard lays down, and not through a distribution, whose results may differ between
    // libraries.
    for (const int seed : {66, 132, 195, 2542}) {
        std::mt19937 random(seed);
        const MeshPointer sheet = NewSheet(3, 3, [&random](float u, float v) {
            return Vector3(20 * u, 20 * v, static_cast<float>(random() % 1000) / 125 - 4);
        });
        sheet->TransformPoints(InView(static_cast<float>(seed % 67), static_cast<float>(seed % 31)));
        EXPECT_EQ(CountMisplacedPoints(*sheet, CameraWithLens(0)), 0) << seed;
    }
}

TEST(SilhouetteRegions, AMeshWithoutASilhouetteIsOneRegion)
{
    const MeshPointer sheet = NewFlatSheet(3, 2);
    // One edge of the border is marked smooth, so exactly one segment of the outline should go
    // without a stroke.
    sheet->PatchSlot(0)->flags |= kPatchEdgeSmooth3;
    const FaceRecordList& regions = RegionsOf(*sheet, CameraWithLens(57));
    ASSERT_EQ(regions.Count(), 1);
    const Path2D& outline = *regions[0]->outline;
    EXPECT_EQ(FacingOf(*regions[0]), kRegionFront);
    // The outline is the whole border in the parameters, 3 by 2, and the sign of its area tells
    // the direction it runs in.
    EXPECT_EQ(outline.SignedArea(), 6);
    EXPECT_EQ(std::ranges::count_if(outline.segments, [](const Segment2D* s) { return s->flags & kSegNoStroke; }), 1);
}

TEST(SilhouetteRegions, AFoldInTheMiddleIsAHole)
{
    const MeshPointer sheet = NewSheet(6, 6, [](float u, float v) {
        // At 3.1 2.9 the factor of x is 1 - 3 = -2, so x runs backwards there and the sheet shows
        // its other side; far out the factor nears 1. The front region surrounds this spot, which
        // is a hole in it and also a region of its own.
        const float x = u - 3.1f, y = v - 2.9f;
        return Vector3(100 * x * (1 - 3 * std::exp(-(x * x + y * y) / 2)), 100 * y, 1000 + 80 * x);
    });
    const FaceRecordList& regions = RegionsOf(*sheet, CameraWithLens(0));
    ASSERT_EQ(regions.Count(), 2);
    for (const FaceRecord* region : regions)
        EXPECT_EQ(region->holes.Count(), FacingOf(*region) == kRegionFront ? 1 : 0);
    EXPECT_EQ(CountMisplacedPoints(*sheet, CameraWithLens(0)), 0);
}

TEST(SilhouetteRegions, ContoursThatFaceAwayComeFirst)
{
    PtrListOfPath2D contours;
    FailureTrap::Run(
        [&] { MeshOf(NewCylinder(), InView(30, 20))->BuildSilhouetteContours(CameraWithLens(57), contours); });
    // Painted in this order, the contours at the front cover those that face away.
    ASSERT_EQ(contours.Count(), 3);
    EXPECT_TRUE(contours[0]->flags & kRegionBack);
    EXPECT_TRUE(contours[2]->flags & kRegionFront);
}

TEST(SilhouetteRegions, SamplesNoticeWhatIsMissingOrTurnedRound)
{
    const MeshPointer sheet = NewFlatSheet(2, 1);
    const FacingSamples samples(*sheet, CameraWithLens(0));
    // The flaw is an area in the parameters. The full outline, 2 by 1, has none if it faces the
    // eye but counts whole, as 2, if turned round. One that ends at u = 1.95 misses a strip of
    // 0.05 by 1.
    const auto flawOf = [&samples](const char* outline, Facing facing) {
        FaceRecordList regions;
        regions.Append(new FaceRecord(TextContour(outline).Clone()));
        SetFacing(*regions[0]->outline, facing);
        return samples.FlawOf(regions);
    };
    EXPECT_EQ(flawOf("0 0 m 0 1 l 2 1 l 2 0 l 0 0 l", kRegionFront), 0);
    EXPECT_EQ(flawOf("0 0 m 0 1 l 2 1 l 2 0 l 0 0 l", kRegionBack), 2);
    EXPECT_NEAR(flawOf("0 0 m 0 1 l 1.95 1 l 1.95 0 l 0 0 l", kRegionFront), 0.05, 1e-6);
}

TEST(JoinOpenContours, TurnsRightAndLeavesDeadEndsOut)
{
    PtrListOfPath2D pieces, contours;
    // Two unit squares lack their common side, which is given once in each direction. Coming from
    // 0 1 to 1 1, the right turn leads down to 1 0 and closes the left square, where going
    // straight on would make one contour round both. The pair between 5 5 and 6 6 only runs there
    // and back, and neither it nor the triangle at 7 7 is among the two results.
    for (const char* text : {"5 5 m 6 6 l", "6 6 m 5 5 l", "1 0 m 0 0 l 0 1 l 1 1 l", "1 1 m 2 1 l 2 0 l 1 0 l",
                             "1 1 m 1 0 l", "1 0 m 1 1 l", "7 7 m 7 8 l 8 8 l 7 7 l"})
        pieces.Append(TextContour(text).Clone());
    FailureTrap::Run([&] { JoinOpenContours(pieces, contours); });
    ASSERT_EQ(contours.Count(), 2);
    EXPECT_EQ(contours[0]->GetBounds(), Rect2D(0, 0, 1, 1));
    EXPECT_EQ(contours[1]->GetBounds(), Rect2D(1, 0, 2, 1));
}

} // namespace
