/*
 * Renders small scenes of flat faces and looks at what comes out: how many paths the art holds,
 * which colour shows at a point of the page, or whether the picture agrees with a depth buffer. A
 * test makes a Studio, may change its camera or the preferences, adds paints and objects, calls
 * Render, and only then reads the art, the attributes or the colours. Smaller z is nearer to the
 * viewer, and points of the page are counted from its middle. Woven art is compared with Rails,
 * which work out by themselves what lies nearest.
 */
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>
#include <optional>
#include <random>
#include <span>

namespace {

const ColorValue kRed = ColorValue::Process(0, 1, 1, 0);
const ColorValue kBlue = ColorValue::Process(1, 1, 0, 0);
const ColorValue kBlack = ColorValue::Gray(0);
constexpr char kSquare[] = "-50 -50 m -50 50 L 50 50 L 50 -50 L -50 -50 L z";
// Runs the other way round from kSquare, inside which it serves as the inner outline of a region.
constexpr char kSmallSquare[] = "-20 -20 m 20 -20 L 20 20 L -20 20 L -20 -20 L z";

std::vector<Vector3> Square(float half, float z)
{
    return {{-half, -half, z}, {-half, half, z}, {half, half, z}, {half, -half, z}};
}

// The pointers stay the property of the art and are good only as long as it lives and is not
// rendered anew. The cast in the visitor holds because only items of the type of a path are asked
// for.
std::vector<const ArtPath*> PathsOf(const ArtList& art)
{
    std::vector<const ArtPath*> paths;
    const auto collect = [&paths](Art& path) {
        paths.push_back(static_cast<ArtPath*>(&path));
        return 0;
    };
    for (Art* item : art)
        item->ForEachOfType(collect, kTypeArtPath);
    return paths;
}

// Art in the hundredths of the surface's frame.
void MapOnto(GObject& object, Art* art)
{
    // With the scale of 0.01 a coordinate of 100 falls on 1, the far edge of the frame, so 0 to
    // 100 spans the face and anything beyond sticks out. A second call for the same object adds
    // more art and sets the same offset and scale again.
    object.surfaces[0]->AddArtB(art, 0);
    object.surfaces[0]->SetMapOffset({});
    object.surfaces[0]->SetMapScale({0.01f, 0.01f});
}

// Through a lens, as otherwise nothing is too near to be seen. The distance is that beyond the origin.
void PutNearPlane(Studio& studio, float distance)
{
    studio.camera.SetLens(50);
    studio.camera.ApplyViewAngles();
    // The near distance counts from the eye, so the eye is read only after the lens and the angles
    // are applied. A distance of -70 puts the plane 70 before the origin, 0 through it, and 100
    // behind it.
    studio.camera.SetNearDistance(studio.camera.GetEye().Length() + distance);
}

// Call it after Render. Both pictures are drawn with the same reach and scale, so that their
// pixels lie on each other. Pixels within 2 of an outline do not count, as the two may round an
// edge differently.
int Disagreement(Studio& studio, float reach)
{
    PngImage witness = DrawByDepthBuffer(studio, reach), picture = studio.Picture(reach);
    return MarkDisagreement(witness, picture, 2);
}

} // namespace

TEST(FlatFaces, ThatHaveNoWidthAreLeftOutUnlessTheyHaveLines)
{
    // The face is 100 long and 0.0005 high. As a mere fill it must leave no path at all, but with
    // a black line it must stay, since the line has a width of its own.
    for (const bool isStroked : {false, true}) {
        Studio studio;
        studio.AddPolygon({{-50, 0, 0}, {-50, 0.0005f, 0}, {50, 0.0005f, 0}, {50, 0, 0}},
                          studio.Paint(kRed, kShadeFlat, isStroked ? kBlack : ColorValue()));
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(PathsOf(*studio.art).empty(), !isStroked);
    }
}

TEST(FlatFaces, AreAllThatIsDrawnOfAPipeSeenFromItsEnd)
{
    // Without a lens the wall of the pipe runs along the line of sight and has no width on the
    // page, so the near cap is the one path expected. Rounding leaves other tiny widths for each
    // radius, hence the row of them.
    for (float radius = 12; radius <= 20; radius++) {
        Studio studio;
        studio.Add(NewCylinder({}, radius, 200), studio.Paint(kRed), Placement({90, 0, 0}, {30, -60, 30}));
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(PathsOf(*studio.art).size(), 1u) << radius;
    }
}

TEST(FlatFaces, ShowBothHalvesOfAnEight)
{
    Studio studio;
    // The outline crosses itself at the origin, and its halves run round in opposite directions,
    // so its signed area is 0. Neither a test of size nor one of direction by that area may drop
    // the face. The points at -40 and 40 lie in one half each.
    studio.AddRegion("-50 -30 m 50 30 L 50 -30 L -50 30 L -50 -30 L z", studio.Paint(kRed));
    ASSERT_TRUE(studio.Render());
    for (const float x : {-40.0f, 40.0f})
        EXPECT_EQ(studio.ColorAt(x, 0), ShownColor(kRed)) << x;
}

TEST(FlatFaces, BackFacesOfSolidsGoUnlessTheInsideCanShow)
{
    // Turned by 30 and 30 degrees, a cube shows three of its six faces, so 3 means that the back
    // faces were dropped and 6 that they were kept. The unfilled face gives no path itself but
    // opens the view inside, which leaves 5. The change is made once the cube is in the scene, and
    // before Render.
    const struct {
        const char* what;
        void (*prepare)(Studio&, GObject&);
        std::size_t faces;
    } cases[] = {
        {"closed", [](Studio&, GObject&) {}, 3},
        {"kept by preference", [](Studio&, GObject&) { Studio::preferences.keepBackFaces = true; }, 6},
        {"one face unfilled", [](Studio& s, GObject& cube) { cube.surfaces[0]->attrIndex = s.Paint({}); }, 5},
        {"cut by the near plane", [](Studio& s, GObject&) { PutNearPlane(s, -70); }, 6},
        {"before the near plane", [](Studio& s, GObject&) { PutNearPlane(s, 100); }, 0},
        {"outlines", [](Studio& s, GObject&) { s.isShaded = false; }, 6},
    };
    for (const auto& c : cases) {
        Studio studio(0, 30, 30);
        c.prepare(studio, studio.Add(NewCube("cube"), studio.Paint(kRed)));
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(PathsOf(*studio.art).size(), c.faces) << c.what;
    }
}

// As a bevel leaves it where the outline has a very short side.
TEST(FlatFaces, ATwistedFaceIsCulledByItsGreaterPartWhereverItStarts)
{
    // The two long sides cross a little above y = 46. Below lies nearly the whole face, above a
    // tiny tip that runs round the other way. A direction taken from the corners at the tip alone
    // would be the wrong one.
    std::vector<Vector3> vertices = {{-50, -50, 0}, {2, 50, 0}, {-2, 50, 0}, {50, -50, 0}};
    // Each pass moves the first corner to the end, so that all four get to be the start, those of
    // the tip included.
    for (int start = 0; start < 4; start++, std::ranges::rotate(vertices, vertices.begin() + 1)) {
        for (const float azimuth : {0.0f, 180.0f}) {
            Studio studio(57, azimuth);
            // Being single-sided, the face must vanish when it is seen from behind at 180 degrees,
            // and paper is expected there.
            studio.AddPolygon(vertices, studio.Paint(kBlack)).surfaces[0]->flags |= kSurfaceSingleSided;
            ASSERT_TRUE(studio.Render());
            EXPECT_EQ(studio.ColorAt(0, 0), azimuth == 0 ? ShownColor(kBlack) : kPaper) << start;
        }
    }
}

TEST(FlatFaces, AnExtrudedBowTieShowsBothHalvesFromEitherSide)
{
    for (const float azimuth : {0.0f, 180.0f}) {
        Studio studio(0, azimuth);
        // The caps cross themselves at the origin. From whichever side one looks, one half of a
        // cap runs round as a back face would, yet both must be painted. At x = 30 the half
        // reaches from y = -30 to 30, so the points tested are well inside.
        const std::unique_ptr<Art> bowTie = NewOutline({"-50 -50 m 50 50 L 50 -50 L -50 50 L -50 -50 L z"});
        studio.Add(SolidBuilder().BuildExtrusion(*bowTie, 30), studio.Paint(kBlack));
        ASSERT_TRUE(studio.Render());
        for (const float x : {-30.0f, 30.0f})
            EXPECT_EQ(studio.ColorAt(x, 0), ShownColor(kBlack)) << azimuth << " " << x;
    }
}

TEST(FlatFaces, AWallAlongTheLineOfSightShowsOnlyInPerspectiveAndBesideTheEye)
{
    // The wall stands in a plane of constant x, and the eye is at x = 0, z = -1000. Without a lens
    // it is seen edge on. Through one, at x = 200, its near end appears at 200/950 = 0.21 and its
    // far end at 200/1050 = 0.19, so it has a width. At x = 0 the eye lies in its plane, and
    // nothing is left again.
    const struct {
        float lens, x;
        std::size_t faces;
    } cases[] = {{0, 200, 0}, {57, 200, 1}, {57, 0, 0}};
    for (const auto& c : cases) {
        Studio studio(c.lens);
        studio.camera.SetEye({0, 0, -1000});
        studio.camera.SetUp({0, 1, 0});
        studio.AddPolygon({{c.x, -50, -50}, {c.x, 50, -50}, {c.x, 50, 50}, {c.x, -50, 50}}, studio.Paint(kRed));
        // Two points enclose no area. Such a face must neither add a path nor upset the others.
        studio.AddPolygon({{0, 0, 0}, {9, 9, 9}}, 0);
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(PathsOf(*studio.art).size(), c.faces) << c.lens << " " << c.x;
    }
}

TEST(FlatFaces, TakeTheLightOnTheSideThatIsSeen)
{
    for (const float turn : {0.0f, 180.0f}) {
        Studio studio;
        const int32_t paint = studio.Paint(ColorValue::Gray(1), kShadeDiffuse);
        // One of the two turns shows the back of this polygon, so it must not be single-sided, or
        // it would be dropped there and the count of two would fail.
        studio.Add(NewSolid("polygon", {NewPolygon({{0, 0, 0}, {0, 9, 0}, {9, 9, 0}})}), paint, Placement({0, turn, 0}))
            .surfaces[0]
            ->flags &= ~kSurfaceSingleSided;
        studio.AddRegion(kSquare, paint, Placement({turn, 0, 0}, {200, 0, 0}));
        ASSERT_TRUE(studio.Render());
        // The light comes from (0.15, 0.65, -0.75), and the side that is seen looks along -z in
        // both turns. The squared cosine is 0.5625 / 1.0075 = 0.558, which makes a grey of 0.2 +
        // 0.8 * 0.558 = 0.647. A normal left pointing away from the viewer would not face the
        // light.
        const double cosineSquared = 0.75 * 0.75 / (0.15 * 0.15 + 0.65 * 0.65 + 0.75 * 0.75);
        ASSERT_EQ(PathsOf(*studio.art).size(), 2u);
        for (const ArtPath* face : PathsOf(*studio.art))
            EXPECT_NEAR((*studio.attributes)[face->attrIndex].fillColor.c, 0.2 + 0.8 * cosineSquared, 1e-3) << turn;
    }
}

TEST(FlatFaces, SmoothEdgesStayUnstrokedWhereTheNearPlaneCutsThem)
{
    Studio studio;
    // The plane goes through the origin, and on the ramp z equals y. The lower half is too near
    // and is cut off, which leaves y from 0 to 50.
    PutNearPlane(studio, 0);
    GObject& ramp = studio.AddPolygon({{-50, -50, -50}, {-50, 50, 50}, {50, 50, 50}, {50, -50, -50}},
                                      studio.Paint(kRed, kShadeFlat, kBlack, 0));
    // Edge 0 runs from the first corner to the second, up the left side.
    ramp.surfaces[0]->flags |= kSurfaceSmoothEdge0;
    ASSERT_TRUE(studio.Render());

    // The vector of paths is gone after this line, but the reference leads into the art itself and
    // stays good.
    const Path2D& outline = PathsOf(*studio.art).at(0)->path;
    EXPECT_NEAR(outline.GetBounds().y0, Studio::kMiddle, 0.01);
    ASSERT_EQ(outline.segments.Count(), 4);
    for (int32_t i = 0; i < 4; i++) {
        // Four segments remain: the top, the two shortened sides and the new edge along the cut.
        // Only the left side has both ends left of the middle, and it alone may carry the mark. It
        // must not be lost when the edge is shortened, nor pass to the edge of the cut.
        const bool isLeftEdge = std::max(outline.GetAnchor(i).x, outline.GetAnchor(i + 1).x) < Studio::kMiddle;
        EXPECT_EQ((outline.segments[i]->flags & kSegNoStroke) != 0, isLeftEdge) << i;
    }
}

TEST(FlatFaces, FacesThatPassThroughEachOtherAreCut)
{
    // Neither lambda captures anything, so a plus sign turns them into plain function pointers,
    // which can be listed below and compared for the message of a failure.
    const auto polygon = [](Studio& s, int32_t paint, const Matrix4& place) {
        s.AddPolygon(Square(50, 0), paint).Transform(place, false);
    };
    const auto region = [](Studio& s, int32_t paint, const Matrix4& place) {
        s.AddRegion(kSquare, paint, place, kSmallSquare);
    };
    using Maker = void (*)(Studio&, int32_t, const Matrix4&);
    // A polygon has one outline and a region has a hole besides, so the four pairs try cuts
    // through both kinds, with either kind drawn first.
    for (const Maker first : {+polygon, +region}) {
        for (const Maker second : {+polygon, +region}) {
            for (const float twist : {0.0f, 45.0f}) { // through the edges, and through the corners
                Studio studio(57, 10, 20);
                first(studio, studio.Paint(kRed), Placement({0, 0, twist}));
                second(studio, studio.Paint(kBlue), Placement({0, 50, 0}));
                ASSERT_TRUE(studio.Render());

                EXPECT_EQ(Disagreement(studio, 80), 0) << (first == +region) << (second == +region) << " " << twist;
            }
        }
    }
}

TEST(FlatFaces, AThicketWithManyCyclesComesOutRight)
{
    Studio studio(57, 30, 25);
    // The fixed seed gives the same thicket on each run, so that a failure can be repeated.
    std::mt19937 random(1);
    // From -reach up to just below reach, in steps of a thousandth of it. A colour of 0.5 +
    // within(0.5) thus stays from 0 to below 1.
    const auto within = [&random](float reach) { return reach * (static_cast<float>(random() % 2000) / 1000 - 1); };
    for (int i = 0; i < 200; i++) {
        const ColorValue color = ColorValue::Process(0.5f + within(0.5f), 0.5f + within(0.5f), 0.5f + within(0.5f), 0);
        // Squares 0, 50, 100 and 150 are 180 wide, the others 50. The large ones reach through
        // much of the heap and tie many of the small ones together.
        studio.AddPolygon(Square(i % 50 ? 25 : 90, 0), studio.Paint(color))
            .Transform(Placement({within(180), within(180), 0}, {within(90), within(90), within(50)}), false);
    }
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ(Disagreement(studio, 150), 0);
}

TEST(FlatFaces, DoNotShowFillsThatEndAtTheirEdge)
{
    for (const bool isStroked : {false, true}) {
        Studio studio;
        GObject& plate = studio.AddPolygon(Square(50, 0), studio.Paint(kRed));
        const int32_t paint = studio.Paint(kBlue, kShadeFlat, isStroked ? kBlack : ColorValue());
        // The art spans 100 to 150 in a frame that ends at 100, so it shares just an edge with the
        // plate. Its fill covers nothing there, but half the width of a line along that edge falls
        // on the plate, which gives the one path more.
        MapOnto(plate, studio.Painted(NewPath("100 0 m 100 100 L 150 100 L 150 0 L 100 0 L z"), paint));
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(PathsOf(*studio.art).size(), isStroked ? 3u : 2u);
    }
}

// In the first files artwork was stored in shares of its side.
TEST(FlatFaces, ShowNarrowFillsAlongTheirEdgeWhateverTheUnit)
{
    Studio studio;
    GObject& plate = studio.AddPolygon(Square(300, 0), studio.Paint(kRed));
    // No scale is set, so 1 is the whole side of 600. A width of 0.0008 looks like nothing in the
    // units of the art but is 0.48 on the plate. It must be judged after it has been mapped, not
    // before.
    Art* const line = NewPath("0 0 m 0 1 L 0.0008 1 L 0.0008 0 L 0 0 L z");
    plate.surfaces[0]->AddArtB(studio.Painted(line, studio.Paint(kBlue)), 0);
    ASSERT_TRUE(studio.Render());
    EXPECT_EQ(PathsOf(*studio.art).size(), 3u);
}

TEST(FlatFaces, MappedArtLiesOnEveryPieceAndEndsWithTheFace)
{
    for (const bool isRegion : {false, true}) {
        Studio studio;
        const int32_t red = studio.Paint(kRed), blue = studio.Paint(kBlue), black = studio.Paint(kBlack);
        GObject& face = isRegion ? studio.AddRegion(kSquare, red) : studio.AddPolygon(Square(50, 0), red);
        // On the face this is a band from y = -10 to 10 that sticks out by 20 on the left and
        // right. It must end with the face at 50, which leaves paper at 60.
        MapOnto(face, studio.Painted(NewPath("-20 40 m -20 60 L 120 60 L 120 40 L -20 40 L z"), blue));
        // Lies wholly outside the frame of 0 to 100 and must not show anywhere.
        MapOnto(face, studio.Painted(NewSquare(500, 500), blue));
        // Turned by 45 degrees about the vertical, the strip passes through the face along x = 0.
        // On the page it reaches about 6.4 to either side, so -4 and 4 both lie on it, once before
        // the face and once behind.
        studio.AddRegion("-9 -90 m -9 90 L 9 90 L 9 -90 L -9 -90 L z", black, Placement({0, 45, 0}));
        ASSERT_TRUE(studio.Render());

        EXPECT_EQ(studio.ColorAt(-30, 0), ShownColor(kBlue));
        EXPECT_EQ(studio.ColorAt(30, 0), ShownColor(kBlue));
        EXPECT_EQ(studio.ColorAt(30, 30), ShownColor(kRed));
        EXPECT_EQ(studio.ColorAt(60, 0), kPaper);
        EXPECT_NE(studio.ColorAt(-4, 0), studio.ColorAt(4, 0)) << "the strip is in front on one side only";
    }
}

TEST(FlatFaces, MappedArtTakesTheLightIfThePreferencesSaySo)
{
    for (const bool isShaded : {false, true}) {
        Studio studio;
        Studio::preferences.shadeMappedArt = isShaded;
        GObject& face = studio.AddPolygon(Square(50, 0), studio.Paint(kRed, kShadeDiffuse));
        // The art covers 40 to 60 of the frame, which is -10 to 10 on the page. The origin is
        // therefore in the art, and (30, 30) shows the bare plate in the light. Both are the same
        // red, so if the art is lit too they must match.
        MapOnto(face, studio.Painted(NewSquare(40, 40, 20), studio.Paint(kRed)));
        ASSERT_TRUE(studio.Render());
        EXPECT_EQ(studio.ColorAt(0, 0), isShaded ? studio.ColorAt(30, 30) : ShownColor(kRed));
        EXPECT_NE(studio.ColorAt(30, 30), ShownColor(kRed));
    }
}

TEST(FlatFaces, PlacedArtIsCutBySolidsAndHidesNothingWhereItIsEmpty)
{
    Studio studio;
    Studio::preferences.shadeMappedArt = false;
    const int32_t red = studio.Paint(kRed), blue = studio.Paint(kBlue);
    // The squares fill the lower left and the upper right corner. The other two corners and the
    // middle are empty, though they lie within the bounds of the group.
    studio.AddPlacedArt(studio.Painted(NewGroup({NewSquare(-100, -100, 60), NewSquare(40, 40, 60)}), red));
    // On this face z is x - 70. It comes before the art left of x = 70, so blue shows at 60, and
    // goes behind it to the right, so red shows at 80.
    studio.AddPolygon({{50, 50, -20}, {50, 90, -20}, {90, 90, 20}, {90, 50, 20}}, blue);
    // Lies 9 behind the art, where the group is empty. Were the group taken for a solid rectangle,
    // this triangle would be lost.
    GObject& twoFaces = studio.AddPolygon({{-90, 50, 9}, {-90, 90, 9}, {-50, 90, 9}}, blue);
    twoFaces.AddSurface(NewPolygon({{-300, 0, -9}, {-300, 9, -9}, {-290, 9, -9}})); // so that all are one component
    ASSERT_TRUE(studio.Render());

    EXPECT_EQ(studio.art->Count(), 1);
    EXPECT_EQ(studio.ColorAt(-70, -70), ShownColor(kRed));
    EXPECT_EQ(studio.ColorAt(0, 0), kPaper);
    EXPECT_EQ(studio.ColorAt(60, 70), ShownColor(kBlue));
    EXPECT_EQ(studio.ColorAt(80, 70), ShownColor(kRed));
    EXPECT_EQ(studio.ColorAt(-80, 80), ShownColor(kBlue));
}

namespace {

// Two stripes of placed art, with a gap between them in which only a guide lies.
struct Rails {
    ColorValue color;
    Matrix4 place;

    void AddTo(Studio& studio) const
    {
        // The guide fills most of the gap but is not to be painted, and it must not hide what lies
        // behind the gap.
        ArtGroup* const stripes = NewGroup({NewPath("-99 -20 m 99 -20 L 99 -10 L -99 -10 L -99 -20 L z"),
                                            NewPath("-99 10 m 99 10 L 99 20 L -99 20 L -99 10 L z"),
                                            NewPath("-99 -9 m 99 -9 L 99 9 L -99 9 L -99 -9 L z", kArtGuide)});
        studio.AddPlacedArt(studio.Painted(stripes, studio.Paint(color)), place);
    }

    std::optional<float> DepthAt(float x, float y) const
    {
        // Looks straight along z. The point is taken back into the plane of the art by solving for
        // its two coordinates there, from the images of the x axis in m[0], m[1] and of the y axis
        // in m[4], m[5]. The same coordinates then give z. The plane must not be seen edge on, as
        // area would be 0.
        const float* const m = place.m;
        const float dx = x - m[12], dy = y - m[13], area = m[0] * m[5] - m[1] * m[4];
        const float along = (dx * m[5] - dy * m[4]) / area, across = (dy * m[0] - dx * m[1]) / area;
        // The ends of the stripes are not checked, so ask only for points before them. They reach
        // 99, or at least 89 when tilted by 25 degrees, and the points used go to 85.
        const bool isInStripe = std::fabs(across) > 10 && std::fabs(across) < 20;
        return isInStripe ? std::optional(along * m[2] + across * m[6] + m[14]) : std::nullopt;
    }
};

uint32_t NearestColorAt(float x, float y, std::span<const Rails> all)
{
    // Farther than any of the rails. Where no stripe lies, the paper stays.
    float nearest = 1000;
    uint32_t color = kPaper;
    for (const Rails& rails : all)
        if (const std::optional<float> depth = rails.DepthAt(x, y); depth && *depth < nearest) {
            nearest = *depth;
            color = ShownColor(rails.color);
        }
    return color;
}

} // namespace

// No order can paint them: four lie each over the next, and the fifth passes through two of them.
TEST(FlatFaces, PlacedArtShowsWhatLiesBehindItsGapsWhereItIsWoven)
{
    for (const float tilt : {0.0f, 14.0f, -14.0f, 25.0f}) {
        Studio studio;
        const Rails all[] = {{kBlue, Placement({0, tilt, 90}, {70, 0, 0})},
                             {kBlue, Placement({0, 0, 90}, {-70, 0, 0})},
                             {kBlue, Placement({0, 0, 90})},
                             {kRed, Placement({0, 10, 0}, {0, 70, 0})},
                             {kRed, Placement({0, -10, 0}, {0, -70, 0})}};
        for (const Rails& rails : all)
            rails.AddTo(studio);
        ASSERT_TRUE(studio.Render());
        // For the outer rails 70 is the middle of a gap, while 55 and 85 lie 15 to either side, in
        // the stripes. The middle rail has its stripes at -15 and 15. So stripes and gaps meet in
        // all combinations.
        for (const float x : {-85, -70, -55, -15, 15, 55, 70, 85})
            for (const float y : {-85, -70, -55, 55, 70, 85})
                EXPECT_EQ(studio.ColorAt(x, y), NearestColorAt(x, y, all)) << tilt << " degrees, " << x << ", " << y;
    }
}

TEST(FlatFaces, WithArtHideOnlyWhatLiesWhollyBehindThem)
{
    Studio studio;
    GObject& package = studio.Add(NewBox(), studio.Paint(kBlack));
    // The red leaves a black margin of a fifth of the side all round. With the edge of the front
    // at x = 50 it ends at 30, so 45 is in the margin.
    for (Surface3D* surface : package.surfaces)
        surface->AddArtB(studio.Painted(NewSquare(0.2f, 0.2f, 0.6f), studio.Paint(kRed)), 0);
    studio.Add(NewSphere({50, 0, 20}, 9), studio.Paint(kBlue)); // its top and bottom lie on the edge of the front
    ASSERT_TRUE(studio.Render());
    // Half of the sphere sticks out beyond the box. A face with art may remove what it covers, but
    // corners that merely touch its edge must not make the sphere count as covered.
    EXPECT_EQ(studio.ColorAt(55, 0), ShownColor(kBlue));
    EXPECT_EQ(studio.ColorAt(45, 0), ShownColor(kBlack));
}
