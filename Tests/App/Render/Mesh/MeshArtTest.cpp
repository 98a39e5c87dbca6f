/*
 * Renders small scenes with art mapped onto meshes and judges what comes out: some tests probe
 * colours at chosen points and spell them as a string of hues, others walk the finished art or
 * compare two whole pictures. SheetStudio supplies a curved sheet whose map coordinates translate
 * directly into places on the page, and MeshArt runs its tests on it in sixteen settings. The
 * preferences are shared by all studios, so a test sets them once its studio is made and before it
 * calls Render. The last tests cover shading bands, grid lines and running out of memory.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Render/Mesh/GridArt.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Light.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace {

// One channel leads in each of these, so HueOf can still tell them apart when they are shaded.
const ColorValue kRed = ColorValue::Process(0, 1, 1, 0);
const ColorValue kBlue = ColorValue::Process(1, 0.5f, 0, 0);
const ColorValue kGreen = ColorValue::Process(1, 0, 1, 0);

int Channel(uint32_t color, int shift)
{
    return static_cast<int>(color >> shift & 0xFF);
}

// Which of the three colours it is a shade of: 'r', 'g' or 'b'; 'w' for the paper.
char HueOf(uint32_t color)
{
    const int red = Channel(color, 16), green = Channel(color, 8), blue = Channel(color, 0);
    // Paper is compared first and exactly. A tie between the channels ends as 'b', so grays and
    // black read as blue.
    return color == kPaper ? 'w' : red > std::max(green, blue) ? 'r' : green > blue ? 'g' : 'b';
}

// A blue sheet of 2 by 2 patches from -100 to 100, which curves away from the eye to both sides.
struct SheetStudio : Studio {
    explicit SheetStudio(int32_t shader = kShadeDiffuse)
    {
        // The map runs from 0 to 2 both ways, and a unit is 100 points. The depth is 0 along the
        // middle, at u = 1, and 40 at u = 0 and u = 2.
        mesh = NewSheet(2, 2, [](float u, float v) {
                   return Vector3(100 * u - 100, 100 * v - 100, 40 * (u - 1) * (u - 1));
               }).release();
        Add(NewSolid("sheet", {mesh}), Paint(kBlue, shader));
    }

    Art* Square(float u, float v, float size, const ColorValue& fill)
    {
        return Painted(NewSquare(u, v, size), Paint(fill));
    }
    // Takes map coordinates: (0.3, 0.3) is looked up at (-70, -70), or at (-70, 70) once mirrored.
    char HueAt(float u, float v) { return HueOf(ColorAt(100 * u - 100, (isMirrored ? -1 : 1) * (100 * v - 100))); }
    void Mirror() // top and bottom, so that the other side is seen
    {
        Matrix4 mirror;
        mirror.Scale(1, -1, 1);
        mesh->TransformPoints(mirror);
        // Lets HueAt follow the same spot of the map to its new place.
        isMirrored = !isMirrored;
    }

    // Not owned here: the constructor released it and passed it on to the solid.
    PatMesh* mesh;
    bool isMirrored = false;
};

// Every way that art can take onto a face.
struct Way {
    // What inBatches decides, through prefKeepCurvesRaw, is seen in the MeshCutArt tests: whether
    // art is cut to shape or laid under masks.
    bool isFlat, shadesArt, inBatches, isCut;
};

// The parameter holds one bit for each setting: 5 is a flat shader with inBatches, without shaded
// art and without a cut.
class MeshArt : public testing::TestWithParam<int> {
protected:
    MeshArt() : way{(GetParam() & 1) != 0, (GetParam() & 2) != 0, (GetParam() & 4) != 0, (GetParam() & 8) != 0}
    {
        Studio::preferences.shadeMappedArt = way.shadesArt;
        Studio::preferences.prefKeepCurvesRaw = way.inBatches;
        // x = -45 is u = 0.55 on the map. The polygon is taller than the sheet, so the cut runs
        // from one end to the other.
        if (way.isCut) // edge-on, so that it hides nothing
            studio.AddPolygon({{-45, -150, -90}, {-45, 150, -90}, {-45, 150, 90}, {-45, -150, 90}}, 0);
    }

    // Must stay ahead of studio, whose initialiser reads isFlat, as members are set up in the
    // order of their declaration.
    const Way way;
    SheetStudio studio{way.isFlat ? kShadeFlat : kShadeDiffuse};
};

TEST_P(MeshArt, LiesWhereItWasMappedAndEndsWithTheMesh)
{
    studio.mesh->AddArtB(studio.Square(0.2f, 0.2f, 0.6f, kRed), 0);
    ArtPath* const overlapping = NewSquare(0.6f, 0.6f, 0.4f);
    // Runs against the first square, which it overlaps from 0.6 to 0.8. Joined into one shape,
    // their windings would cancel there, and the probe at 0.7 would not be red.
    overlapping->path.Reverse();
    studio.mesh->AddArtB(studio.Painted(overlapping, studio.Paint(kRed)), 0);
    // Reaches from 1.5 to 4.5 although the mesh ends at 2: green shows at 1.8, but paper at 2.2.
    studio.mesh->AddArtB(studio.Square(1.5f, 1.5f, 3, kGreen), 0);
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ((std::string{studio.HueAt(0.3f, 0.3f), studio.HueAt(0.7f, 0.7f), studio.HueAt(0.9f, 0.9f),
                           studio.HueAt(1.2f, 0.5f), studio.HueAt(1.8f, 1.8f), studio.HueAt(2.2f, 1.8f)}),
              "rrrbgw");
    // Both points are red but lie where the sheet slopes differently, so their shades differ only
    // if art is shaded and the shader is not flat.
    EXPECT_EQ(studio.ColorAt(-70, -70) != studio.ColorAt(-30, -70), way.shadesArt && !way.isFlat);
    EXPECT_EQ(studio.mesh->CountArt(0), 3) << "the document's art stays as it is";
}

// An arch whose top reaches beyond the mesh, and a star drawn in one go.
TEST_P(MeshArt, ShowsAllThatIsLeftOfAShape)
{
    const auto add = [this](const char* contour, const ColorValue& fill) {
        studio.mesh->AddArtB(studio.Painted(NewPath(contour), studio.Paint(fill)), 0);
    };
    // Only the legs, at u = 0.1 to 0.4 and 1.6 to 1.9, lie on the mesh; the bar that joins them
    // begins at v = 2.2. One path thus leaves two pieces, and both must show.
    add("0.1 0.9 m 0.4 0.9 l 0.4 2.2 l 1.6 2.2 l 1.6 0.9 l 1.9 0.9 l 1.9 2.6 l 0.1 2.6 l 0.1 0.9 l", kRed);
    // The path winds twice around its middle, so an even-odd fill would leave a hole at (1, 1.3).
    add("1 1.8 m 0.6 0.9 l 1.5 1.5 l 0.5 1.5 l 1.4 0.9 l 1 1.8 l", kGreen);
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ((std::string{studio.HueAt(0.25f, 1.2f), studio.HueAt(1.75f, 1.2f), studio.HueAt(1, 0.6f)}), "rrb");
    EXPECT_EQ((std::string{studio.HueAt(1, 1.3f), studio.HueAt(1, 1.65f), studio.HueAt(0.7f, 1.45f),
                           studio.HueAt(1.3f, 1.45f), studio.HueAt(0.72f, 1.02f), studio.HueAt(1.28f, 1.02f)}),
              "gggggg");
}

// At the edge of the mesh, at v = 2, and where another surface cuts it, at u = 0.55.
TEST_P(MeshArt, HasNoStrokesWhereItIsCut)
{
    // A width of 8 points is 0.08 on the map, half of it to each side. A stroke along the cut
    // would cover u = 0.51 to 0.59 and turn the probes at 0.53 and 0.57 green.
    const int32_t paint = studio.Paint(kRed, kShadeFlat, kGreen, 8);
    studio.mesh->AddArtB(studio.Painted(NewSquare(0.3f, 1.5f, 1), paint), 0);
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ((std::string{studio.HueAt(0.3f, 1.75f), studio.HueAt(0.7f, 1.5f), studio.HueAt(0.7f, 1.98f),
                           studio.HueAt(0.53f, 1.75f), studio.HueAt(0.57f, 1.75f)}),
              "ggrrr");
}

TEST_P(MeshArt, KeepsItsShape)
{
    // A circle of radius 0.7 about (1, 1), which is 70 points about the middle of the page.
    studio.mesh->AddArtB(studio.Painted(NewPath("1.7 1 m 1.7 1.3866 1.3866 1.7 1 1.7 c 0.6134 1.7 0.3 1.3866 0.3 1 c "
                                                "0.3 0.6134 0.6134 0.3 1 0.3 c 1.3866 0.3 1.7 0.6134 1.7 1 c"),
                                        studio.Paint(kRed)),
                         0);
    ASSERT_TRUE(studio.Render());
    constexpr float kReach = 80, kScale = 4, kRadius = 70;
    PngImage picture = studio.Picture(kReach, kScale);
    double worst = 0; // in points
    for (int y = 0; y < picture.height; y++)
        for (int x = 0; x < picture.width; x++) {
            // How far the centre of the pixel lies beyond the circle, negative within it. Pixel 0
            // is at 0.125 - 80 = -79.875.
            const double outside = std::hypot((x + 0.5) / kScale - kReach, (y + 0.5) / kScale - kReach) - kRadius;
            // Wrong is a pixel that is red outside or not red inside; the one farthest from the
            // circle counts.
            if ((HueOf(picture.At(x, y)) == 'r') != (outside < 0))
                worst = std::max(worst, std::fabs(outside));
        }
    // At this scale a quarter of a point is the width of one pixel.
    EXPECT_LT(worst, 0.25);
}

// Or whoever edits it tears it at its first point.
TEST_P(MeshArt, IsMadeOfClosedPaths)
{
    studio.mesh->AddArtB(studio.Square(0.2f, 0.2f, 0.6f, kRed), 0);
    // Passes through the sheet, so that both are cut where they meet.
    studio.Add(NewCylinder({}, 30, 200), studio.Paint(kGreen, kShadeDiffuse));
    ASSERT_TRUE(studio.Render());
    int filled = 0;
    const auto check = [&filled](Art& art) {
        if (art.flags & kArtFilled) {
            EXPECT_TRUE(static_cast<ArtPath&>(art).path.IsClosed()) << filled;
            filled++;
        }
        return 0;
    };
    for (Art* art : *studio.art)
        art->ForEachOfType(check, kTypeArtPath);
    // Otherwise the test would pass on a page with nothing filled.
    EXPECT_GT(filled, 2);
}

TEST_P(MeshArt, KeepsMasksHoweverDeepTheyLieOnEitherSide)
{
    Art* art = studio.Square(0, 0, 2, kRed);
    for (int depth = 0; depth < 12; depth++) {
        // What shows is the overlap of the masks, u = 0.31 to 0.9 and v = 0.3 to 0.89. The probe
        // at u = 0.25 is inside the first masks but outside those from depth 6 on, which begin at
        // 0.26, so losing the outer ones would turn it red.
        ArtPath* const mask = NewSquare(0.2f + 0.01f * depth, 0.3f - 0.01f * depth, 0.7f);
        mask->SetFlags(kArtMask);
        art = NewGroup({mask, art});
        art->SetFlags(kArtMask);
    }
    art->SetFlags(kArtCountedGroup);
    studio.mesh->AddArtB(art, 0);
    for (const char* side : {"front", "back"}) {
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ((std::string{studio.HueAt(0.4f, 0.5f), studio.HueAt(0.8f, 0.5f), studio.HueAt(0.25f, 0.5f),
                               studio.HueAt(1.5f, 1.5f)}),
                  "rrbb")
            << side;
        // The second pass looks at the same art from the other side.
        studio.Mirror();
    }
}

// The upper bound is left out, and 0 to 15 are the combinations of the four bits.
INSTANTIATE_TEST_SUITE_P(EveryWay, MeshArt, testing::Range(0, 16));

// Paths, compounds and masked groups that lie across the edges of the sheet, and cross themselves and each other.
class TangledArt {
public:
    // The same seed gives the same art, on which the comparison below depends.
    TangledArt(SheetStudio& studio, unsigned seed) : studio(studio), random(seed) {}

    Art* New(int depth)
    {
        // About one in four is a masked group while depth lasts, one in four a compound, and the
        // others are single paths. At depth 0 a group becomes a single path, which ends the
        // recursion.
        const unsigned kind = random() % 4;
        if (kind == 0 && depth > 0) {
            Art* const mask = Path();
            mask->SetFlags(kArtMask);
            Art* const group = NewGroup({mask, New(depth - 1), New(depth - 1)});
            group->SetFlags(kArtMask);
            return group;
        }
        const ColorValue* const fills[] = {&kRed, &kGreen};
        const bool isStroked = random() % 4 == 0;
        const int32_t paint =
            studio.Paint(*fills[random() % 2], kShadeFlat, isStroked ? ColorValue::Gray(0) : ColorValue(), 4);
        if (kind != 1)
            return studio.Painted(Path(), paint);
        auto* const compound = new ArtCompound;
        for (int i = 0; i < 3; i++)
            compound->AppendChild(Path());
        return studio.Painted(compound, paint);
    }

private:
    // Braces are evaluated from left to right, so x is drawn before y with every compiler. In
    // parentheses the order would be open, and a seed could give other shapes elsewhere.
    Point2D Point() { return {Coordinate(), Coordinate()}; }
    // From -0.2 to 2.19, so that shapes reach over the edges of the sheet at 0 and 2.
    float Coordinate() { return static_cast<float>(random() % 240) / 100 - 0.2f; }

    ArtPath* Path()
    {
        auto* const path = new ArtPath(Point());
        // Gives two to five segments; the number is drawn once, before the first of them.
        for (unsigned i = 0, corners = 2 + random() % 4; i < corners; i++) {
            const Point2D handle1 = Point(), handle2 = Point(), end = Point();
            if (random() % 3 == 0)
                path->path.AppendNew(new BezierSegment2D(handle1, handle2, end));
            else
                path->path.AppendNew(new LineSegment2D(end));
        }
        // About three in four return to their start, the others stay open.
        if (random() % 4)
            path->path.AppendNew(new LineSegment2D(path->path.start));
        return path;
    }

    SheetStudio& studio;
    std::minstd_rand random;
};

TEST(MeshCutArt, LooksLikeMaskedArt)
{
    constexpr int kMostAlongEdges = 500; // of 160,000 pixels
    for (unsigned seed = 1; seed <= 60; seed++) {
        // A new studio and a new generator each time, so both pictures show the same art and
        // differ only in prefKeepCurvesRaw.
        const auto picture = [seed](bool isCut) {
            SheetStudio studio;
            // Odd seeds shade the art, even ones do not.
            Studio::preferences.shadeMappedArt = seed % 2;
            Studio::preferences.prefKeepCurvesRaw = isCut;
            TangledArt art(studio, seed);
            for (int i = 0; i < 2; i++)
                studio.mesh->AddArtB(art.New(2), 0);
            EXPECT_TRUE(studio.Render());
            return studio.Picture(100, 2).pixels;
        };
        const std::vector<uint32_t> masked = picture(false), cut = picture(true);
        int differences = 0;
        for (std::size_t i = 0; i < masked.size(); i++)
            differences += masked[i] != cut[i];
        EXPECT_LE(differences, kMostAlongEdges) << seed;
    }
}

TEST(MeshCutArt, IsShadedAsRoundlyAsMaskedArt)
{
    constexpr int kVisible = 8;          // gray levels
    constexpr int kMostAlongEdges = 250; // of 160,000 pixels; bands with corners make 560
    const auto picture = [](bool isCut) {
        Studio studio(0, -30, 20);
        Studio::preferences.prefKeepCurvesRaw = isCut;
        GObject& ball = studio.Add(NewSphere({}, 100), studio.Paint(kRed, kShadePhong));
        for (Surface3D* surface : ball.surfaces)
            surface->AddArtB(
                studio.Painted(NewPath(CircleText(2.8f, 1, 0.5f).c_str()), studio.Paint(kBlue, kShadePhong)), 0);
        EXPECT_TRUE(studio.Render());
        studio.Save(isCut ? "BallCut" : "BallMasked", 100, 2);
        return studio.Picture(100, 2).pixels;
    };
    const std::vector<uint32_t> masked = picture(false), cut = picture(true);
    int differences = 0;
    // Only green is compared, and small differences pass, unlike in the test above, where the
    // slightest one counts.
    for (std::size_t i = 0; i < masked.size(); i++)
        differences += std::abs(Channel(masked[i], 8) - Channel(cut[i], 8)) > kVisible;
    EXPECT_LE(differences, kMostAlongEdges);
}

TEST(MeshCutArt, KeepsItsCurvesWhereStripesCutIt)
{
    constexpr int kFewSegments = 10;
    Studio studio(0, 135);
    // Shading brings the stripes, and this way the art is cut by them instead of masked.
    Studio::preferences.prefKeepCurvesRaw = Studio::preferences.shadeMappedArt = true;
    GObject& can = studio.Add(NewCylinder({}, 100, 300), studio.Paint(kRed, kShadeDiffuse));
    for (Surface3D* surface : can.surfaces)
        if (surface->IsPatchMesh())
            surface->AddArtB(studio.Painted(NewPath(CircleText(1.5f, 0.5f, 0.4f).c_str()), studio.Paint(kBlue)), 0);
    ASSERT_TRUE(studio.Render());
    int pieces = 0;
    const auto check = [&](Art& art) {
        // The can is red, so what is blue comes from the circle.
        if (HueOf(ShownColor((*studio.attributes)[art.GetAttrIndex()].fillColor)) == 'b') {
            // Curves broken up into short lines would need many more.
            EXPECT_LE(static_cast<ArtPath&>(art).path.segments.Count(), kFewSegments) << pieces;
            pieces++;
        }
        return 0;
    };
    for (Art* art : *studio.art)
        art->ForEachOfType(check, kTypeArtPath);
    // Proves that stripes did cut the circle, without which the limit above would say little.
    EXPECT_GT(pieces, 2);
}

// From above, the funnel of the vase lies before its belly, and no silhouette parts the two.
TEST(MeshFaces, ShowNothingOfThemselvesThatLiesBehind)
{
    Studio studio(57, -30, 75);
    RevolveParams params;
    // Open at both ends, so that the eye sees into the funnel and, at y = -5, the paper through
    // it.
    params.endCaps = false;
    GObject& vase = studio.Add(params.RevolveArt(*NewOutline({"20 -70 m 90 -40 -20 30 70 70 C"})),
                               studio.Paint(kRed, kShadeDiffuse));
    Surface3D& wall = *vase.surfaces[0];
    const Point2D extent = wall.GetMapExtent();
    // Paints one half of the map, so that the hue tells which part of the wall is seen at a point.
    wall.AddArtB(studio.Painted(MakeRectanglePath({0, extent.y / 2, extent.x, extent.y}), studio.Paint(kBlue)), 0);
    ASSERT_TRUE(studio.Render());
    std::string hues;
    for (const float y : {-50.0f, -40.0f, -5.0f, 10.0f, 40.0f})
        hues += HueOf(studio.ColorAt(0, y));
    EXPECT_EQ(hues, "bbwrb");
}

TEST(MeshFaces, ShowAWavyVaseAlikeFromAllSides)
{
    for (const float elevation : {20.0f, 30.0f, 60.0f}) {
        std::string fromTheFront;
        // The vase is round, so a turn of the camera about it moves the patches but must not
        // change the picture.
        for (float azimuth = 0; azimuth < 360; azimuth += 30) {
            Studio studio(0, azimuth, elevation);
            RevolveParams params;
            params.endCaps = false;
            GObject& vase = studio.Add(params.RevolveArt(*NewOutline(
                                           {"61 -70 m 4 -63 4 -30 28 -23 C 25 -18 94 7 25 23 C 73 39 42 52 62 70 C"})),
                                       studio.Paint(kRed, kShadeDiffuse));
            for (Surface3D* wave : vase.surfaces) {
                const Point2D extent = wave->GetMapExtent();
                // Each wave shows both colours, so one that wrongly covers another changes the
                // string.
                wave->AddArtB(
                    studio.Painted(MakeRectanglePath({0, extent.y / 2, extent.x, extent.y}), studio.Paint(kBlue)), 0);
            }
            ASSERT_TRUE(studio.Render());
            std::string hues;
            for (float y = -100; y <= 100; y += 10)
                hues += HueOf(studio.ColorAt(0, y));
            // The first view is the measure for the others at this elevation.
            if (azimuth == 0)
                fromTheFront = hues;
            EXPECT_EQ(hues, fromTheFront) << azimuth << ", " << elevation;
        }
    }
}

TEST(MeshStrokes, EachMappedPathKeepsItsWidth)
{
    SheetStudio studio;
    // The probes at 0.57 and 1.57 lie 7 points off their lines: within half the first width, which
    // is 10, but beyond half the second, which is 2.
    for (const auto& [line, width] : {std::pair("0.2 0.5 m 1.8 0.5 l", 20.0f), std::pair("0.2 1.5 m 1.8 1.5 l", 4.0f)})
        studio.mesh->AddArtB(studio.Painted(NewPath(line), studio.Paint({}, kShadeFlat, kRed, width)), 0);
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ((std::string{studio.HueAt(1, 0.57f), studio.HueAt(1, 1.5f), studio.HueAt(1, 1.57f)}), "rrb");
}

constexpr int kTwoBands = 19; // of gray levels, with rounding

// Bands against the light itself, which comes from above and from the front.
TEST(MeshShading, FollowsTheLightOverSpheresAndCylinders)
{
    for (const bool isSphere : {true, false}) {
        for (const float elevation : {0.0f, 40.0f, 80.0f}) {
            Studio studio;
            const int32_t paint = studio.Paint(ColorValue::Gray(1), kShadeDiffuse);
            // Turning the solid moves its patches and bands but not its shape. The roll of 90 lays
            // the cylinder along x, so that its shade depends on y alone.
            studio.Add(isSphere ? NewSphere({}, 100) : NewCylinder({}, 100, 400), paint,
                       Placement({isSphere ? elevation : 0, elevation, isSphere ? 0.0f : 90}));
            ASSERT_TRUE(studio.Render());
            const Vector3 light = (*studio.scene.lights)[0]->direction;
            for (float y = -90; y <= 90; y += 10) {
                const float x = isSphere ? 30 : 0;
                // The point of the surface towards the eye, divided by the radius, is the unit
                // normal. At x = 30 and y = 90 the root is still taken of 10000 - 900 - 8100 =
                // 1000, so it stays real. Where the light comes from behind, the cosine counts as
                // 0.
                const double cosine =
                    std::max(Dot(Vector3(x, y, -std::sqrt(100 * 100 - x * x - y * y)) * 0.01, light), 0.0);
                // With a cosine of 0.5 this is 0.2 + 0.8 * 0.25 = 0.4.
                const uint32_t expected = ShownColor(ColorValue::Gray(static_cast<float>(0.2 + 0.8 * cosine * cosine)));
                EXPECT_NEAR(Channel(studio.ColorAt(x, y), 8), Channel(expected, 8), kTwoBands)
                    << isSphere << " " << elevation << " " << y;
            }
        }
    }
}

// Smoothed edges that only meet are transparent.
TEST(MeshShading, HasStripesThatOverlap)
{
    Studio studio(0, 45);
    studio.Add(NewCylinder({}, 100, 400), studio.Paint(kRed, kShadeDiffuse));
    ASSERT_TRUE(studio.Render());
    int stripes = 0;
    const auto check = [&stripes](Art& group) {
        const Art* below = nullptr;
        for (const Art* stripe : static_cast<ArtGroup&>(group).children) {
            // Skipped art leaves below as it was, so the stripes before and after it are still
            // compared.
            if (!(stripe->flags & kArtShading) || stripe->GetType() != kTypeArtPath)
                continue;
            if (below) {
                // Touching is not enough: the next stripe must begin more than 0.1 before this one
                // ends.
                EXPECT_GT(below->Bounds().x1, stripe->Bounds().x0 + 0.1) << stripes;
            }
            below = stripe;
            stripes++;
        }
        return 0;
    };
    for (Art* art : *studio.art)
        art->ForEachOfType(check, kTypeArtGroup);
    EXPECT_GT(stripes, 10);
}

// The lightest one lies below the others, and would show as dots along dark edges.
TEST(MeshShading, HasNoBandThatReachesBeyondTheOthers)
{
    Studio studio(60, -50, 30);
    studio.Add(NewSphere({}, 100), studio.Paint(kBlue, kShadeDiffuse));
    ASSERT_TRUE(studio.Render());
    const PngImage picture = studio.Picture(120, 4);
    int lightDots = 0;
    // Starts at 2 because each step reads three neighbours, from i - 2 to i.
    for (std::size_t i = 2; i < picture.pixels.size(); i++) {
        const uint32_t* const edge = &picture.pixels[i - 1];
        // A dot is the first pixel after paper if it is lighter than the next one by more than the
        // tolerance. Only edges with paper on their left are looked at.
        lightDots += edge[-1] == kPaper && edge[0] != kPaper && Channel(edge[0], 0) > Channel(edge[1], 0) + kTwoBands;
    }
    EXPECT_EQ(lightDots, 0);
}

TEST(MeshShading, LeavesNothingInPlaceOfBandsThatDoNotShow)
{
    Studio studio;
    studio.Add(NewTorus({}, 60, 20), studio.Paint(kBlue, kShadeDiffuse), Placement({60, 0, 0}));
    ASSERT_TRUE(studio.Render());
    int groups = 0;
    const auto check = [&groups](Art& group) {
        // A group whose bands are all hidden must go with them.
        EXPECT_FALSE(static_cast<ArtGroup&>(group).children.IsEmpty());
        groups++;
        return 0;
    };
    for (Art* art : *studio.art)
        art->ForEachOfType(check, kTypeArtGroup);
    EXPECT_GT(groups, 0);
}

TEST(MeshOutlines, ShowEveryPatchAndNoLinesAlongAStraightDirection)
{
    const MeshPointer mesh = NewFlatSheet(2, 1);
    mesh->PatchSlot(1)->flags |= kPatchStraightV;
    PaintAttributeTable attributes;
    // With false there is one leaf for each patch. With true the plain patch gives 5, and the one
    // marked as straight 3, two fewer.
    EXPECT_EQ(std::unique_ptr<Art>(BuildGridArt(*mesh, attributes, false))->CountLeaves(0, false), 2);
    EXPECT_EQ(std::unique_ptr<Art>(BuildGridArt(*mesh, attributes, true))->CountLeaves(0, false), 5 + 3);
}

TEST(MeshRendering, MemoryMayRunOutOnEveryWay)
{
    for (const bool inBatches : {false, true}) {
        SheetStudio studio;
        Studio::preferences.blendSteps = 3;
        Studio::preferences.prefKeepCurvesRaw = inBatches;
        studio.mesh->AddArtB(studio.Square(0.2f, 0.2f, 1, kRed), 0);
        studio.Add(NewCone({20, 0, 0}), 0);
        studio.camera.SetNearDistance(985);
        // Counted once the scene stands, so that its own objects do not pass for leaks.
        const unsigned before = CountSceneObjects();
        // That many allocations succeed before one fails. Each number up to 150 is tried, then
        // every second, from 300 on every third, and so on, which keeps a long render affordable.
        // The loop ends with the first render that the fault does not reach.
        for (int successes = 0;; successes += 1 + successes / 150) {
            const AllocationFault fault(successes);
            const bool isRendered = studio.Render();
            // Nothing was denied to this render, so it has to succeed.
            if (!fault.Struck()) {
                EXPECT_TRUE(isRendered);
                break;
            }
            // What the render did hand over must go first, or its objects would be counted as
            // leaked.
            studio.art.reset();
            ASSERT_EQ(CountSceneObjects(), before) << successes;
        }
    }
}

} // namespace
