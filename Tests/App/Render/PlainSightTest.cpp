// What lies in plain sight is drawn, and what is hidden isn't: each scene is held against a depth buffer.

#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

const ColorValue kCyan = ColorValue::Process(1, 0, 0, 0), kMagenta = ColorValue::Process(0, 1, 0, 0);
// It fills x and y from -40 to 20, so the crowd test can lay a second shape partly over it.
const char* const kSquare = "-40 -40 m -40 20 L 20 20 L 20 -40 L -40 -40 L z";

// In the middle of the page.
int CountWrongPixels(Studio& studio, float reach, float scale = 1)
{
    // ASSERT_TRUE can't stand in a function that returns a number, so the pictures are compared
    // even after a failed rendering.
    EXPECT_TRUE(studio.Render());
    // Both pictures need the same reach and scale to be comparable. A test that shrinks its scene
    // by size passes reach * size and 1 / size, which keeps their product: 120 * 0.2 * 5 is 120
    // again.
    PngImage picture = studio.Picture(reach, scale);
    PngImage witness = DrawByDepthBuffer(studio, reach, scale);
    return MarkDisagreement(witness, picture, 2);
}

// Enough of them to look for hidden ones, all in one place with what is there.
void AddCrowd(Studio& studio)
{
    // Boxes 14 wide stand 10 apart, so each overlaps the next by 4, with centres from x = -80 to
    // 70.
    for (int i = 0; i < 16; i++)
        studio.Add(NewBox({-80 + 10 * static_cast<float>(i), -40, 0}, {14, 14, 60}),
                   studio.Paint(ColorValue::Process(0, 0, 1, 0)));
}

} // namespace

TEST(PlainSight, TheFarWallsOfAnOpenBoxCutWhatIsRound)
{
    Studio studio(57, 30, 45);
    GObject& box = studio.Add(NewBox(), studio.Paint(kCyan));
    // Just a wall that lies wholly above y = 0 gets the empty paint; one that merely reaches up
    // there keeps its cyan.
    for (Surface3D* surface : box.surfaces)
        if (surface->GetBounds().min.y > 0)
            surface->attrIndex = studio.Paint({});
    studio.Add(NewCylinder({}, 10, 60), studio.Paint(kMagenta), Placement({90, 0, 0}, {0, 20, 40}));
    EXPECT_EQ(CountWrongPixels(studio, 120), 0);
}

TEST(PlainSight, ThroughANarrowLensAThinSheetStaysInFront)
{
    for (const float thickness : {1.0f, 0.1f}) {
        Studio studio(5, 20, 15);
        // The centre moves with the thickness so that one face stays at z = -50: the thick sheet
        // fills -51 to -50, the thin one -50.1 to -50.
        studio.Add(NewBox({0, 0, -50 - thickness / 2}, {60, 60, thickness}), studio.Paint(kMagenta));
        studio.Add(NewBox(), studio.Paint(kCyan));
        EXPECT_EQ(CountWrongPixels(studio, 100), 0) << thickness;
    }
}

TEST(PlainSight, WhereABallHardlyStandsOutOfACylinderTheirEdgeIsStraight)
{
    constexpr float kRadius = 50, kRadiusOfBall = 52, kBeside = 0.3f;
    // Ball and cylinder meet at the height where the ball is as wide as the cylinder: sqrt(52 * 52
    // - 50 * 50) is about 14.28. The colours are read at 13.98 and 14.58.
    const float edge = std::sqrt(kRadiusOfBall * kRadiusOfBall - kRadius * kRadius);
    Studio studio;
    studio.Add(NewCylinder({}, kRadius, 200), studio.Paint(kCyan));
    studio.Add(NewSphere({}, kRadiusOfBall), studio.Paint(kMagenta));
    ASSERT_TRUE(studio.Render());
    // The columns stop at 45, short of the cylinder's own side at 50.
    for (float x = -45; x <= 45; x++) {
        EXPECT_EQ(studio.ColorAt(x, edge - kBeside), ShownColor(kMagenta)) << x;
        EXPECT_EQ(studio.ColorAt(x, edge + kBeside), ShownColor(kCyan)) << x;
    }
}

TEST(PlainSight, WhatIsRoundStandsOutOfAWallByLittle)
{
    for (const float size : {1.0f, 0.2f}) {
        Matrix4 scaling;
        scaling.Scale(size, size, size);
        Studio studio(57, 30, 20);
        studio.Add(NewBox({}, {150, 100, 100}), studio.Paint(kCyan), scaling);
        // The axis lies at z = -31 and the radius is 20, so the cylinder reaches -51 and stands 1
        // out of the wall at -50. The scaling has to shrink that offset too, to -6.2 at size 0.2,
        // or the cylinder would leave the wall.
        studio.Add(NewCylinder({}, 20, 60), studio.Paint(kMagenta), Placement({0, 11.25f, 0}, {0, 0, -31}) * scaling);
        EXPECT_EQ(CountWrongPixels(studio, 120 * size, 1 / size), 0) << size;
    }
}

TEST(PlainSight, OfTwoCrossingBarsTheThickerIsInFront)
{
    for (const float size : {1.0f, 0.2f}) {
        Matrix4 scaling;
        scaling.Scale(size, size, size);
        Studio studio(0, 20, 10);
        studio.Add(NewBox({}, {100, 20, 20}), studio.Paint(kCyan), scaling);
        // Half of 19.9 is 9.95 against 10 for the other bar, so the fronts are 0.05 apart, and at
        // size 0.2 just 0.01.
        studio.Add(NewBox({}, {20, 100, 19.9f}), studio.Paint(kMagenta), scaling);
        EXPECT_EQ(CountWrongPixels(studio, 80 * size, 1 / size), 0) << size;
    }
}

TEST(PlainSight, TheLinksOfAFineChainPassBeforeAndBehindEachOther)
{
    constexpr float kSize = 0.1f;
    Matrix4 scaling;
    scaling.Scale(kSize, kSize, kSize);
    // One ring turns by 30 degrees a step while the other keeps its place, and the view changes
    // along with it, so the crossings are seen from twelve sides.
    for (int turn = 0; turn < 12; turn++) {
        const float step = static_cast<float>(turn);
        Studio studio(0, 10 + 7 * step, 55 - 9 * step);
        studio.Add(NewTorus({}, 60, 12), studio.Paint(kCyan), Placement({0, 30 * step, 0}, {-30, 0, 0}) * scaling);
        studio.Add(NewTorus({}, 60, 12), studio.Paint(kMagenta), Placement({90, 0, 0}, {30, 0, 0}) * scaling);
        EXPECT_LE(CountWrongPixels(studio, 120 * kSize, 1 / kSize), 10) << turn; // a hairline is left in one of them
    }
}

TEST(PlainSight, CoinsAtTheRimOfALargePlateShowTheirSides)
{
    // Steps of 10 are exact in a float, so the loop does reach 70.
    for (float turn = -70; turn <= 70; turn += 10) {
        Studio studio(0, 0, 36);
        studio.Add(NewCylinder({}, 290, 20), studio.Paint(kCyan));
        // The coin fills y = 10 to 14 and so rests on the plate, whose top is at 10. It reaches
        // out to 278 + 8 = 286, which is 4 short of the rim.
        studio.Add(NewCylinder({0, 12, -278}, 8, 4), studio.Paint(kMagenta), Placement({0, turn, 0}));
        EXPECT_EQ(CountWrongPixels(studio, 300), 0) << turn;
    }
}

TEST(PlainSight, TheRimOfAClockHasNoDotsWhereTheMarksReachIt)
{
    Studio studio(15, -45, 15);
    studio.Add(NewTorus({}, 150, 8), studio.Paint(kCyan), Placement({90, 0, 0}));
    // A mark ends at 139.5 + 4 = 143.5, while the ring begins at 150 - 8 = 142, so each mark sinks
    // 1.5 into it.
    for (int minute = 0; minute < 60; minute++)
        studio.Add(NewBox({0, 139.5f, -1}, {2, 8, 2}), studio.Paint(kMagenta),
                   Placement({0, 0, 6.0f * static_cast<float>(minute)}));
    EXPECT_EQ(CountWrongPixels(studio, 170, 2), 0);
}

TEST(PlainSight, AFloorThatReachesPastTheEyeIsCutThere)
{
    constexpr float kRadius = 800;
    // The same reach of 800 is tried with straight edges and with a round one, since both have to
    // be cut.
    for (const std::string& outline :
         {std::string("-800 -800 m -800 800 L 800 800 L 800 -800 L -800 -800 L z"), CircleText(0, 0, kRadius)}) {
        Studio studio(80, 45, 3);
        GObject* const floor = SolidBuilder().BuildExtrusion(*NewOutline({outline}), 20);
        studio.Add(floor, studio.Paint(kCyan), Placement({90, 0, 0}, {0, -100, 0}));
        studio.Add(NewBox(), studio.Paint(kMagenta));
        EXPECT_EQ(CountWrongPixels(studio, 400), 0) << outline;
        // Two pictures that both lack the floor would agree as well, so its colour is also looked
        // up low in the picture.
        EXPECT_EQ(studio.ColorAt(0, -300), ShownColor(kCyan)) << outline;
    }
}

// The largest shape is the outline of such a compound, and the others are its holes.
TEST(PlainSight, InACrowdAllOfOverlappingShapesCounts)
{
    Studio studio;
    AddCrowd(studio);
    // The first shape is the larger, 60 * 60 against 50 * 50, and the two overlap from 10 to 20
    // both ways.
    GObject* const shapes =
        SolidBuilder().BuildExtrusion(*NewOutline({kSquare, "10 10 m 10 60 L 60 60 L 60 10 L z"}), 20);
    studio.Add(shapes, studio.Paint(kCyan));
    studio.Add(NewBox({-10, -10, -20}, {80, 80, 10}), studio.Paint(kMagenta));
    EXPECT_EQ(CountWrongPixels(studio, 100), 0);
    // This point lies in the smaller shape alone, and beyond the magenta box, which ends at 30.
    // Were the smaller shape taken for a hole, the cyan would be missing here.
    EXPECT_EQ(studio.ColorAt(40, 40), ShownColor(kCyan));
}

TEST(PlainSight, ADamagedNumberLeavesTheOtherSolidsAsTheyAre)
{
    for (const float number : {9e8f, -1e38f, NAN}) {
        Studio studio;
        AddCrowd(studio);
        GObject& damaged = studio.AddRegion(kSquare, studio.Paint(kCyan), {}, "0 0 m 10 0 L 0 10 L 0 0 L z");
        // The number is written into the finished region, past whatever building it does. The cast
        // relies on the first surface being a Region3D.
        static_cast<Region3D&>(*damaged.surfaces[0]).holes[0]->start.x = number;
        studio.Add(NewBox({0, 60, 0}, {20, 20, 20}), studio.Paint(kMagenta));
        EXPECT_TRUE(studio.Render()) << number;
        // The box fills y = 50 to 70, clear of the damaged region, which ends at 20.
        EXPECT_EQ(studio.ColorAt(0, 60), ShownColor(kMagenta)) << number;
    }
}

TEST(PlainSight, TheOutlineOfAFootStaysBehindTheNeck)
{
    const char* const broad = "36 0 m 36 13 L 9 27 9 90 27 95 c";
    const char* const slim = "33 0 m 26 1 11 47 18 47 c";
    const struct {
        const char* profile;
        float above, width;
    } cases[] = {{broad, 35, 3}, {broad, 49, 5}, {slim, 14, 1}};
    for (const auto& c : cases) {
        Studio studio(0, 0, c.above);
        GObject* const solid = RevolveParams().RevolveArt(*NewOutline({c.profile}));
        studio.Add(solid, studio.Paint(kCyan, kShadeFlat, ColorValue::Gray(0), c.width));
        ASSERT_TRUE(studio.Render());
        // The outline is black, so a single point of it showing through the neck fails one of
        // these 440 lookups.
        for (float x = -5; x <= 5; x++)
            for (float y = 0; y < 40; y++)
                EXPECT_EQ(studio.ColorAt(x, y), ShownColor(kCyan)) << c.profile << c.above << ": " << x << ", " << y;
    }
}

TEST(PlainSight, WhatIsTurnedHasItsWholeOutline)
{
    const struct {
        const char* profile;
        float elevation;
        float halfWidth; // in the middle
    } cases[] = {
        {"40 -60 m 40 40 L 20 60 L", 0, 40},       // the seam lies close to the right side
        {"40 -60 m 20 -20 20 20 40 60 C", 10, 25}, // cuts run along both
    };
    // The half width of the second profile is its curve at the middle: (40 + 3 * 20 + 3 * 20 + 40)
    // / 8 = 25, at y = 0.
    for (const auto& c : cases) {
        Studio studio(0, 0, c.elevation);
        GObject* const solid = RevolveParams().RevolveArt(*NewOutline({c.profile}));
        studio.Add(solid, studio.Paint(kCyan, kShadeFlat, ColorValue::Gray(0), 3));
        ASSERT_TRUE(studio.Render());
        for (const float side : {-1.0f, 1.0f}) {
            EXPECT_EQ(studio.ColorAt(side * (c.halfWidth - 1), 0), ShownColor(ColorValue::Gray(0)))
                << c.profile << side;
            EXPECT_EQ(studio.ColorAt(side * (c.halfWidth - 4), 0), ShownColor(kCyan)) << c.profile << side;
        }
    }
}
