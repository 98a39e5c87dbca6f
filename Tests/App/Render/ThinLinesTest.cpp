/*
 * Renders outlined solids in a Studio and judges their lines by counting pixels. CountGaps finds
 * places where a fill touches its surroundings with no line between, CountColumnsWith tells
 * whether a line goes through a small window or how far it reaches, and CountDots finds stray
 * specks. Other tests count black pixels in two pictures that ought to hold about the same amount
 * of ink. Colors are mostly compared for equality, so a blended pixel counts neither as ink nor as
 * fill.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <algorithm>
#include <gtest/gtest.h>

// In pictures, lines are whole however thin they are.

namespace {

const ColorValue kYellow = ColorValue::Process(0, 0, 1, 0), kBlack = ColorValue::Gray(0);

// Where two colors touch, no line lies between them.
int CountGaps(PngImage picture, uint32_t fill, uint32_t other = kPaper)
{
    // Compares a pixel with those to its left and above it, so that a pair is met once, whichever
    // color comes first. A lone pixel of the fill on paper counts as 4. Pairs within the first row
    // or the first column are left out, and diagonal neighbours are not compared.
    int gaps = 0;
    for (int y = 1; y < picture.height; y++)
        for (int x = 1; x < picture.width; x++)
            for (const uint32_t beside : {picture.At(x - 1, y), picture.At(x, y - 1)})
                gaps += (picture.At(x, y) == fill && beside == other) || (picture.At(x, y) == other && beside == fill);
    return gaps;
}

// Measures how far a line reaches across the picture, whatever its thickness or slope: a column
// counts once, however many of its pixels match.
int CountColumnsWith(bool (*isInk)(uint32_t color), PngImage picture)
{
    int columns = 0;
    for (int x = 0; x < picture.width; x++) {
        bool hasInk = false;
        for (int y = 0; y < picture.height; y++)
            hasInk |= isInk(picture.At(x, y));
        columns += hasInk;
    }
    return columns;
}

// Takes pure black alone. A line that is blended with what lies beside it doesn't count as ink.
bool IsBlack(uint32_t color)
{
    return color == 0;
}

// Blue must exceed red by more than 10, so that a thin blue line still counts when it is blended
// with white or gray: 0x8080FF passes, 0x808080 doesn't.
bool IsBluish(uint32_t color)
{
    return (color & 0xFF) > (color >> 16) + 10;
}

// The outline is a temporary that lives until the end of the return statement, long enough for the
// solid to be made from it.
GObject* NewTurned(const char* profile, float sweep = 360)
{
    RevolveParams params;
    params.SetAngle(sweep);
    return params.RevolveArt(*NewOutline({profile}));
}

} // namespace

TEST(ThinLines, OutlineEverySolidWithoutGaps)
{
    // Functions rather than finished solids, because a studio takes its solid over and six studios
    // need one: two lenses by three widths.
    const struct {
        const char* what;
        GObject* (*newSolid)();
        Vector3 angles = {};
    } solids[] = {
        {"box", [] { return NewBox(); }},
        {"ball", [] { return NewSphere(); }},
        {"cone", [] { return NewCone(); }},
        {"cylinder", [] { return NewCylinder(); }},
        {"letter", [] { return NewExtrudedLetter('B'); }},
        {"bevelled letter", [] { return NewBevelledLetter('A'); }},
        {"bevelled letter from its side", [] { return NewBevelledLetter('B'); }, {0, 90, 0}},
        {"bevelled letter from below", [] { return NewBevelledLetter('B'); }, {90, 90, 0}},
        {"spire", [] { return NewTurned("30 -40 m 30 0 L 27 12 2 27 0 40 c"); }, {0, -0.2f, 0}},
        {"half a wheel",
         [] { return NewTurned("18 0 m 18 -5 14 -9 9 -9 c 4 -9 0 -5 0 0 c 0 5 4 9 9 9 c 14 9 18 5 18 0 c", 180); },
         {180, 30, 180}},
        {"half a tire",
         [] { return NewTurned("30 -15 m 55 -15 L 58 -15 60 -13 60 -10 c 60 15 L 30 15 L 30 -15 L", 180); },
         {24, 180, 0}},
        {"tire",
         [] {
             return NewTurned("30 -15 m 55 -15 L 58 -15 60 -13 60 -10 c 60 10 L 60 13 58 15 55 15 c 30 15 L 30 -15 L");
         },
         {81, 0, 0}},
    };
    for (const auto& solid : solids)
        for (const float lens : {0.0f, 57.0f})
            for (const float width : {0.25f, 1.0f, 2.0f}) {
                // The lens also sets the view: 0 looks straight on, 57 from 28.5 degrees around
                // and 19 above.
                Studio studio(lens, lens / 2, lens / 3);
                // The offset shifts the solid by a fraction of a pixel at a scale of 1.
                studio.Add(solid.newSolid(), studio.Paint(kYellow, kShadeFlat, kBlack, width),
                           Placement(solid.angles, {0.3f, 0.4f, 0}));
                ASSERT_TRUE(studio.Render());
                // One rendering serves all scales. The thinnest line is an eighth of a pixel wide
                // at the smallest one, and must still part the yellow from the paper.
                for (const float scale : {0.5f, 1.0f, 2.0f})
                    EXPECT_EQ(CountGaps(studio.Picture(130, scale), ShownColor(kYellow)), 0)
                        << solid.what << " through " << lens << ", " << width << " wide at " << scale;
            }
}

TEST(ThinLines, OutlineBallsOfEverySizeWithoutNicks)
{
    for (const float radius : {20.0f, 25.0f, 40.0f, 50.0f, 60.0f})
        for (const float width : {0.5f, 1.0f, 1.5f}) {
            Studio studio;
            studio.Add(NewSphere({}, radius), studio.Paint(kYellow, kShadeFlat, kBlack, width));
            ASSERT_TRUE(studio.Render());
            // A reach of 70 leaves paper around the largest ball, whose radius is 60. A line of
            // 0.5 is a sixth of a pixel at the smallest scale.
            for (const float scale : {0.333f, 0.5f, 0.667f, 1.0f, 1.5f, 2.0f, 3.0f})
                EXPECT_EQ(CountGaps(studio.Picture(70, scale), ShownColor(kYellow)), 0)
                    << radius << ", " << width << " wide at " << scale;
        }
}

TEST(ThinLines, OutlineTurnedSolidsAsWideOnBothSides)
{
    // Kept in a variable, since the table below turns it into a solid in a later statement.
    const std::unique_ptr<Art> vase = NewOutline({"0 30 m 3 30 6 28 6 25 c 6 22 4 18 8 14 c 12 10 30 8 30 0 c "
                                                  "30 -8 14 -12 10 -16 c 6 -20 12 -24 10 -27 c 8 -30 4 -30 0 -30 c"});
    const struct {
        const char* what;
        // Each solid goes into one studio, which takes it over, so plain pointers will do here.
        GObject* solid;
        float lens, around, above;
    } cases[] = {{"ball", NewSphere({}, 50), 0, 0, 0}, {"vase", RevolveParams().RevolveArt(*vase), 57, 160, -1}};
    for (const auto& c : cases) {
        Studio studio(c.lens, c.around, c.above);
        studio.Add(c.solid, studio.Paint(kYellow, kShadeFlat, kBlack, 8));
        ASSERT_TRUE(studio.Render());
        // Half the side of the window and also its distance from the middle: the two windows span
        // -80 to 0 and 0 to 80 and meet at the axis.
        constexpr float kHalf = 40;
        const auto countInk = [&](float x) {
            return std::ranges::count(studio.PictureAround({x, 0}, kHalf, 1).pixels, 0u);
        };
        EXPECT_NEAR(countInk(-kHalf), countInk(kHalf), 10) << c.what;
    }
}

TEST(ThinLines, OfTurnedSolidsAreTheSameHoweverFarTheyAreTurned)
{
    const char* const dome = "0 -50 m 50 -50 L 50 0 28 50 0 50 C";
    const char* const bottle = "0 -95 m 37 -95 L 37 -5 L 37 37 12 37 12 82 C 12 95 L 0 95 L";
    const char* const vase = "0 -60 m 40 -60 L 55 -20 15 10 20 30 c 22 45 30 50 35 60 C 0 60 L";
    const char* const jar = "54 -80 m 72 -67 58 -52 62 -40 c 67 -27 28 -12 33 0 c 33 40 L 30 52 2 67 0 80 c";
    const char* const bell = "0 -43 m 1 -21 6 -20 14 0 c 21 20 73 31 55 43 C";
    const std::string ring = CircleText(75, 0, 25);
    // The case without a fill shows its lines alone, also those that a fill would cover.
    const struct {
        std::string profile;
        float lens, above;
        ColorValue fill;
    } cases[] = {{dome, 0, 35, kYellow}, {bottle, 0, 10, kYellow}, {bottle, 0, 70, kYellow},
                 {vase, 57, 70, {}},     {jar, 57, -60, kYellow},  {bell, 0, -60, kYellow},
                 {ring, 0, 0, kYellow},  {ring, 57, 0, kYellow},   {ring, 57, 3, kYellow}};
    for (const auto& c : cases) {
        // A solid of revolution looks the same from all around its axis, so the ink may not depend
        // on the azimuth. A new solid is made for each call, because the studio keeps it.
        const auto countInk = [&c](float around) {
            Studio studio(c.lens, around, c.above);
            studio.Add(RevolveParams().RevolveArt(*NewOutline({c.profile})),
                       studio.Paint(c.fill, kShadeFlat, kBlack, 10));
            EXPECT_TRUE(studio.Render());
            return std::ranges::count(studio.Picture(100, 2).pixels, 0u);
        };
        // The views tested are multiples of 15 degrees; the one they are measured against, 151, is
        // not. A line is 20 pixels wide here, so 30 pixels are little.
        for (const float around : {0.0f, 45.0f, 60.0f, 90.0f, 270.0f})
            EXPECT_NEAR(countInk(around), countInk(151), 30) << c.profile << ", turned by " << around;
    }
}

TEST(ThinLines, EndWhereASolidGoesIntoAnother)
{
    constexpr float kRadius = 20;
    // A width of 0 is among them: such a line shows as well, and has to end in the same place.
    for (const float width : {0.0f, 0.3f, 0.6f, 1.0f}) {
        Studio studio(0, 0, 30);
        // The top of the box lies at height 0, while the cylinder reaches from -30 to 30 and is
        // thus half sunk in it.
        studio.Add(NewBox({0, -15, 0}, {200, 30, 200}), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
        studio.Add(NewCylinder({}, kRadius, 60), studio.Paint(kYellow, kShadeFlat, kBlack, width));
        ASSERT_TRUE(studio.Render());
        // The sides of the cylinder enter the box at height 0 on the page, as they lie at z = 0.
        // The window around 4 covers 2 to 6, where the line must show, and the one around -5
        // covers -7 to -3, where the box hides it.
        for (const float x : {-kRadius, kRadius}) {
            EXPECT_GT(CountColumnsWith(IsBlack, studio.PictureAround({x, 4}, 2, 2)), 0) << width << " at " << x;
            EXPECT_EQ(CountColumnsWith(IsBlack, studio.PictureAround({x, -5}, 2, 2)), 0) << width << " at " << x;
        }
    }
}

TEST(ThinLines, OfABallAreWholeWhereAnotherStandsOutFromBehindIt)
{
    constexpr float kRadius = 60, kSmall = 5;
    // The small ball sits on the outline of the large one, a little farther back. With 2 it
    // reaches from z = -3 to 7, across the plane z = 0 in which the outline lies.
    for (float behind = 2; behind <= 4; behind += 0.25f) {
        Studio studio;
        const int32_t paint = studio.Paint(kYellow, kShadeDiffuse, kBlack, 1);
        studio.Add(NewSphere({}, kRadius), paint);
        studio.Add(NewSphere({kRadius, 0, behind}, kSmall), paint);
        ASSERT_TRUE(studio.Render());
        // Follows the outline of the large ball in steps of one unit. At y = 3 it has moved in to
        // x = 59.9, still well inside a window that reaches 1 to either side.
        for (float y = -3; y <= 3; y++)
            EXPECT_GT(CountColumnsWith(IsBlack, studio.PictureAround({kRadius, y}, 1, 4)), 0) << behind << " at " << y;
    }
}

TEST(ThinLines, BringNoHiddenFacesBack)
{
    // Counts filled paths in the art instead of pixels, because a hidden face that was kept for
    // its line would not show in a picture.
    const auto countFilled = [](float width) {
        Studio studio;
        const int32_t paint = studio.Paint(kYellow, kShadeDiffuse, kBlack, width);
        studio.Add(NewSphere({}, 60), paint);
        studio.Add(NewSphere({60, 0, 2}, 5), paint);
        EXPECT_TRUE(studio.Render());
        int filled = 0;
        const auto count = [&filled](Art& path) {
            filled += (path.flags & kArtFilled) != 0;
            return 0;
        };
        for (Art* art : *studio.art)
            art->ForEachOfType(count, kTypeArtPath);
        return filled;
    };
    // A wider line may change which lines are kept, but not how many faces are filled.
    EXPECT_EQ(countFilled(1), countFilled(0));
}

TEST(ThinLines, DontShowOnABallWhereAStickRunsIntoIt)
{
    const struct {
        float radius, above;
        Vector3 angles;
    } cases[] = {{30, 50, {0, 120, 40}}, {20, 20, {0, 144, 70}}, {30, 0, {0, 48, 60}}}; // the last beside its pole
    for (const auto& c : cases) {
        // Turning the stick by half a degree hardly changes the picture. A line that shows where
        // the stick runs into the ball in one of the two views would change the ink by more than
        // one pixel.
        const auto countInk = [&c](float turn) {
            Studio studio(0, 0, c.above);
            const int32_t paint = studio.Paint(kYellow, kShadeFlat, kBlack, 1);
            studio.Add(NewSphere({}, c.radius), paint);
            // The stick is 80 long and starts in the middle of the ball, so with a radius of 30 it
            // stands out by 50, on one side.
            studio.Add(NewCylinder({0, 40, 0}, 5, 80), paint, Placement(c.angles + Vector3(0, turn, 0)));
            EXPECT_TRUE(studio.Render());
            return std::ranges::count(studio.Picture(90).pixels, 0u);
        };
        EXPECT_NEAR(countInk(0), countInk(0.5f), 1) << c.radius << ", from " << c.above;
    }
}

TEST(ThinLines, DontShowOnALinkThatHidesAnother)
{
    // Compares two views half a degree apart, as the test above does with its stick: ink that
    // appears in one of them alone is a line that should be hidden.
    const auto countInk = [](float around) {
        Studio studio(0, around, 70);
        const int32_t paint = studio.Paint(kYellow, kShadeFlat, kBlack, 1);
        studio.Add(NewTorus({}, 22, 6), paint);
        studio.Add(NewTorus({}, 22, 6), paint, Placement({90, 0, 0}, {30, 0, 0}));
        EXPECT_TRUE(studio.Render());
        return std::ranges::count(studio.Picture(90).pixels, 0u);
    };
    EXPECT_NEAR(countInk(144), countInk(144.5f), 1);
}

TEST(ThinLines, OfPlacedArtGoOnWhereASolidPassesThroughIt)
{
    // The heights place a strip of 0.2 differently within a row of pixels. It is thinner than a
    // pixel, yet has to fill all of its 100 columns.
    for (const float y : {0.1f, 0.3f, 0.6f, 0.9f}) {
        Studio studio;
        studio.AddPlacedArt(studio.Painted(MakeRectanglePath({-50, y, 50, y + 0.2f}), studio.Paint(kBlack)));
        ASSERT_TRUE(studio.Render());
        EXPECT_NEAR(CountColumnsWith(IsBlack, studio.Picture(60)), 100, 1) << y;

        // Paint drops the attributes of the first rendering, so the scene is rendered again before
        // the next picture.
        studio.Add(NewBox({}, {20, 60, 60}), studio.Paint(kYellow), Placement({0, 45, 0}));
        ASSERT_TRUE(studio.Render());
        // Turned by 45 degrees, the box cuts the plane of the art from 14 left to 14 right of the
        // middle (10 / cos 45). On one side its nearer end also covers the art out to 28 ((10 +
        // 30) * cos 45), which makes 14 + 28.
        constexpr int kBehindTheBox = 42;
        EXPECT_NEAR(CountColumnsWith(IsBlack, studio.Picture(60)), 100 - kBehindTheBox, 2) << y;
    }
}

namespace {

// A box of that width from front to back, and an outlined one, turned a little, that reaches into it.
struct Stand {
    // Without a fill, only the lines of the upper solid are drawn, and nothing of its own hides
    // them.
    bool isFilled;
    bool isFirst; // made before what it stands on
    float lens;
    float width = 60;
    // In degrees about the z axis. A turned solid sinks in deeper at one end than at the other.
    float angle = 0;
    bool isRound = false;

    PngImage Picture(float depth, float scale = 1) const
    {
        Studio studio(lens, -58, 40);
        // A lambda, so that the solid can be added before or after the base. Both shapes are 60
        // high and centered at 30 - depth, which puts their bottom at -depth, while the top of the
        // base is at 0.
        const auto addBox = [&] {
            studio.Add(isRound ? NewCylinder({}, 18, 60) : NewBox({}, {60, 60, 40}),
                       studio.Paint(isFilled ? kYellow : ColorValue(), kShadeFlat, kBlack, 1),
                       Placement({0, 0, angle}, {0, 30 - depth, 0}));
        };
        if (isFirst)
            addBox();
        studio.Add(NewBox({0, -5, 0}, {160, 10, width}), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
        if (!isFirst)
            addBox();
        EXPECT_TRUE(studio.Render());
        return studio.Picture(130, scale);
    }
};

// Each pair differs in the order of the solids: the first pair is bare lines in parallel
// projection, the second is filled and in perspective.
const Stand kStands[] = {{false, false, 0}, {false, true, 0}, {true, false, 57}, {true, true, 57}};

// Begins with a blank because the tests print the depth right before it, as in "0.25 through 57,
// filled, on 60, turned by 0".
std::ostream& operator<<(std::ostream& out, const Stand& stand)
{
    return out << " through " << stand.lens << (stand.isFilled ? ", filled" : "") << (stand.isFirst ? ", first" : "")
               << (stand.isRound ? ", round" : "") << ", on " << stand.width << ", turned by " << stand.angle;
}

// A dot is a black pixel with no black neighbour, not even a diagonal one: a bit of a line that
// shows through where the rest is hidden.
int CountDots(PngImage picture)
{
    int dots = 0;
    // The border is left out, since the whole block of 3 by 3 around a pixel is read.
    for (int y = 1; y < picture.height - 1; y++)
        for (int x = 1; x < picture.width - 1; x++) {
            // The pixel itself is counted too, so a lone one gives 1.
            int ink = 0;
            for (int i = 0; i < 9; i++)
                ink += IsBlack(picture.At(x - 1 + i % 3, y - 1 + i / 3));
            dots += IsBlack(picture.At(x, y)) && ink == 1;
        }
    return dots;
}

} // namespace

TEST(ThinLines, UnderASolidAreWholeWhereItIsSunkByLess)
{
    const auto countInk = [](const PngImage& picture) { return std::ranges::count(picture.pixels, 0u); };
    for (Stand stand : kStands)
        for (const float width : {60.0f, 40.0f}) { // with 40, both end in one plane
            stand.width = width;
            // The solid that just touches the base sets the measure. The lines are 1 wide, so a
            // depth of 0.5 sinks half a line, and up to there the lower lines must keep their ink.
            const auto whole = countInk(stand.Picture(0));
            for (const float depth : {0.1f, 0.25f, 0.4f, 0.5f})
                EXPECT_NEAR(countInk(stand.Picture(depth)), whole, 6) << depth << stand;
        }
}

TEST(ThinLines, UnderARoundSolidAreWholeWhereItIsSunkByLess)
{
    for (Stand stand : kStands) {
        stand.isRound = stand.isFilled = true; // else its lower cap shows more line where nothing hides it
        // Ink grows with the scale, so the tolerance is a share of it, 2 percent, and not a number
        // of pixels.
        for (const float scale : {1.0f, 3.0f}) {
            const auto countInk = [&](float depth) {
                return static_cast<double>(std::ranges::count(stand.Picture(depth, scale).pixels, 0u));
            };
            const double whole = countInk(0);
            for (const float depth : {0.1f, 0.25f, 0.4f, 0.5f})
                EXPECT_NEAR(countInk(depth), whole, 0.02 * whole) << depth << stand << ", at " << scale;
        }
    }
}

TEST(ThinLines, UnderASolidDontPeekOutWhereItIsSunkByMore)
{
    for (Stand stand : kStands)
        for (const float angle : {0.0f, 1.0f, 3.0f}) {
            // Tested from 0.6 on, just past the half line up to which the lines stay whole.
            // Turning the solid lets its lower edge sink by degrees, where a line could break up
            // into dots.
            stand.angle = angle;
            for (const float depth : {0.6f, 0.8f, 1.0f, 1.3f})
                for (const float scale : {0.25f, 0.5f, 1.0f})
                    EXPECT_EQ(CountDots(stand.Picture(depth, scale)), 0) << depth << stand << ", at " << scale;
        }
}

TEST(ThinLines, UnderASolidAreTheSameBesideANarrowerOneThatItIsSunkInto)
{
    const auto pictureOfEnd = [](float width, float depth, float angle, bool isSunk) {
        Studio studio(0, 20, 30);
        studio.Add(NewBox({}, {160, 60, 40}), studio.Paint(kYellow, kShadeFlat, kBlack, width),
                   Placement({0, 0, angle}, {0, 30 - depth, 0}));
        // The narrower box spans -10 to 10 along the solid and is not seen in the window at its
        // end. What the solid is sunk into in the middle may therefore change nothing there.
        if (isSunk)
            studio.Add(NewBox({0, -20, 0}, {20, 40, 60}), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
        EXPECT_TRUE(studio.Render());
        // The solid ends at 80, which a view from 20 degrees around brings to 75 on the page (80 *
        // cos 20). The window begins at 35, beyond the narrower box.
        return studio.PictureAround({75, 0}, 40, 2).pixels;
    };
    // Depths on both sides of half a line: 0.5 for a width of 1, and 3 for a width of 6, where 1.5
    // and 2.9 lie below it and 4 above.
    const struct {
        float width, depth;
    } cases[] = {{1, 0.8f}, {1, 1.3f}, {6, 1.5f}, {6, 2.9f}, {6, 4}};
    for (const auto& c : cases)
        for (const float angle : {0.0f, 1.0f, 3.0f})
            EXPECT_TRUE(pictureOfEnd(c.width, c.depth, angle, true) == pictureOfEnd(c.width, c.depth, angle, false))
                << c.width << " wide, sunk by " << c.depth << ", turned by " << angle;
}

TEST(ThinLines, OfOneFaceAreWholeBesideOthersWithoutLines)
{
    const auto countInk = [](int outlined, const ColorValue& fillOfOthers) {
        Studio studio(0, -40, 30);
        GObject& box = studio.Add(NewBox(), studio.Paint(fillOfOthers));
        // Only this face gets lines. The others keep the paint without a stroke that the box was
        // added with.
        box.surfaces[outlined]->attrIndex = studio.Paint(kYellow, kShadeFlat, kBlack, 1);
        EXPECT_TRUE(studio.Render());
        return std::ranges::count(studio.Picture(130).pixels, 0u);
    };
    // A face that looks away shows no ink. One that is seen must show as much beside filled
    // neighbours as beside empty ones, which cover nothing.
    for (int face = 0; face < 6; face++)
        EXPECT_TRUE(countInk(face, kYellow) == 0 || countInk(face, kYellow) == countInk(face, ColorValue())) << face;
}

TEST(ThinLines, OfASolidAreWholeWhereAnotherWithoutLinesTouchesIt)
{
    const ColorValue blue = ColorValue::Process(1, 0, 0, 0);
    // The boxes are 60 wide, so a shift of 60 makes them share a whole face: beside, above or in
    // front.
    for (const Vector3& way : {Vector3(60, 0, 0), Vector3(0, 60, 0), Vector3(0, 0, -60)})
        for (const float lens : {0.0f, 57.0f})
            for (const bool isFirst : {false, true}) {
                Studio studio(lens, -40, 30);
                const int32_t outlined = studio.Paint(kYellow, kShadeFlat, kBlack, 1), plain = studio.Paint(blue);
                // The outlined box is in the middle and the plain one beside it in both cases.
                // Only the order in which they are added changes.
                studio.Add(NewBox(isFirst ? Vector3() : way, {60, 60, 60}), isFirst ? outlined : plain);
                studio.Add(NewBox(isFirst ? way : Vector3(), {60, 60, 60}), isFirst ? plain : outlined);
                ASSERT_TRUE(studio.Render());
                for (const float scale : {0.5f, 1.0f, 2.0f})
                    EXPECT_LE(CountGaps(studio.Picture(130, scale), ShownColor(kYellow), ShownColor(blue)), 2)
                        << way.x << ' ' << way.y << ' ' << way.z << " through " << lens << ", at " << scale;
            }
}

TEST(ThinLines, DontShowAroundWhatHidesThem)
{
    for (const float offset : {0.0f, 0.25f, 0.5f, 0.75f})
        for (const float depth : {60.0f, 90.0f})
            for (const float height : {60.0f, 80.0f}) {
                Studio studio;
                const Matrix4 place = Placement({}, {offset, offset, 0});
                // Both boxes stand on height 0. At a depth of 60 they touch, at 90 a gap of 30
                // lies between them, and a height of 80 lets the outlined one look over the nearer
                // by 20.
                studio.Add(NewBox({0, height / 2, depth}, {60, height, 60}),
                           studio.Paint(kYellow, kShadeFlat, kBlack, 1), place);
                studio.Add(NewBox({0, 30, 0}, {60, 60, 60}), studio.Paint(kYellow), place);
                ASSERT_TRUE(studio.Render());
                const PngImage picture = studio.Picture(100);
                // The picture has 100 rows above the middle, and the nearer box is 60 high, so its
                // top is at row 40. Lines may show above it, but from row 41 down there must be no
                // black at all.
                const int topOfNearer = 100 - 60;
                EXPECT_EQ(std::ranges::count(picture.pixels.begin() + (topOfNearer + 1) * picture.width,
                                             picture.pixels.end(), 0u),
                          0)
                    << offset << ", " << depth << " behind, " << height << " high";
            }
}

TEST(ThinLines, OfLabelsAreWholeOnWhatIsLit)
{
    for (const int32_t shader : {kShadeFlat, kShadeDiffuse}) {
        Studio studio;
        GObject& can = studio.Add(NewCylinder({}, 50, 100), studio.Paint(ColorValue::Gray(1), shader));
        // The side is the surface that extends farthest in y; the caps are flat in that direction.
        Surface3D& side = **std::ranges::max_element(can.surfaces, {}, [](const Surface3D* surface) {
            return surface->GetBounds().max.y - surface->GetBounds().min.y;
        });
        // The label is laid out in the map of the surface: a strip over its full width, a 400th of
        // its height.
        const Point2D extent = side.GetMapExtent();
        const float middle = extent.y / 2;
        side.AddArtB(studio.Painted(MakeRectanglePath({0, middle, extent.x, middle + extent.y / 400}),
                                    studio.Paint(ColorValue::Process(1, 1, 0, 0))),
                     0);
        ASSERT_TRUE(studio.Render());
        // The can is 100 across, and a unit makes a column, so the strip may miss two columns at
        // its edges.
        EXPECT_GE(CountColumnsWith(IsBluish, studio.Picture(60)), 98) << shader;
    }
}
