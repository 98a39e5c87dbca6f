/*
 * Draws a scene twice, by the renderer and by a depth buffer, and counts the pixels in which the
 * two pictures disagree, apart from a margin along outlines. Most tests go through
 * CountWrongPixels, which renders, draws both pictures and compares them. Scenes are either placed
 * by hand or drawn by RandomScene, where a kind and a seed stand for a scene. Seeds are listed in
 * the tests, so any change to the number or the order of random draws makes them stand for other
 * scenes than their descriptions tell.
 */
#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Render/Gallery.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/Setting.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <random>

namespace {

// Half the side of a picture, which is thus 360 pixels wide at a scale of 1. Solids that touch are
// stacked from this far below the middle.
constexpr float kReach = 180;
constexpr int kMargin = 2; // pixels beside an outline, in which either colour is right
// Of about 25,000 that a scene covers. The curves in which meshes cross are found between facets and then smoothed, and
// may leave a neck between two parts of a face that ought to be apart.
constexpr int kWrongWhereMeshesCross = 3;
constexpr int kSpecks = 1; // of what is narrower than a pixel, and between the chords of two neighbours

// Narrows the choice that NewShape makes: kRound leaves balls, cones, cylinders and rings, and
// kEverything adds boxes and letters to them.
enum Shapes { kBoxes, kLetters, kRound, kEverything };
// Solids that are apart sit near corners of a cube, touching ones are stacked, and piercing ones
// all lie within 50 of the middle along each axis.
enum Spacing { kApart, kTouching, kPiercing };

struct Kind {
    const char* name;
    Shapes shapes;
    Spacing spacing;
    float lens;
    // The near plane is then moved into the scene, so that solids are cut open and show their
    // insides.
    bool isCutByNear;
    int mostWrong; // pixels, in a scene on average
};

// Four solids whose surfaces are colored one by one, so that a surface in the wrong place shows as
// a wrong color. Remainders of the seed choose the special cases: multiples of 3 are shaded flat,
// multiples of 4 are seen squarely, and multiples of 8 also have unturned solids if these are
// placed freely. Seed 24 is all of that at once.
class RandomScene : public Studio {
public:
    RandomScene(const Kind& kind, unsigned seed) : Studio(kind.lens), random(seed), isBanded(seed % 3 != 0)
    {
        // Set after the constructor of the base, which resets the preferences.
        preferences.blendSteps = 4;
        if (seed % 4 != 0) // the others are seen squarely, where edges and planes coincide
            camera.SetViewAngles({Between(-180, 180), Between(-60, 60)});
        camera.ApplyViewAngles();
        // Puts the plane up to 50 before the middle of the scene, as seen from the eye, where it
        // runs through the solids.
        if (kind.isCutByNear)
            camera.SetNearDistance(static_cast<float>(camera.GetEye().Length()) - Between(0, 50));

        for (int i = 0; i < 4; i++) {
            GObject* const object = NewShape(kind.shapes);
            // The paint 0 is a placeholder, since the loop below gives each surface a color. A
            // stacked solid has to be measured before Add transforms it.
            Add(object, 0, kind.spacing == kTouching ? PlaceOnTheLast(*object) : PlaceFreely(kind.spacing, i, seed));
            for (Surface3D* surface : object->surfaces)
                surface->attrIndex = NextColor();
        }
    }

private:
    // Moves in thousandths of the range and never reaches its upper end: from -50 to 50 in steps
    // of 0.1, up to 49.9. One call takes one number from the generator.
    float Between(float low, float high) { return low + (high - low) * static_cast<float>(random() % 1000) / 1000; }

    int32_t NextColor()
    {
        // 149 is odd and so has no factor in common with 512: the first 512 surfaces get different
        // numbers, and neighbours get distant ones. Three bits go to each ink: the first number,
        // 149, gives 5/8, 2/8 and 2/8.
        const unsigned number = ++colors * 149 % 512;
        const auto ink = [number](int shift) { return static_cast<float>(number >> shift & 7) / 8; };
        const ColorValue color = ColorValue::Process(ink(0), ink(3), ink(6), 0);
        const int32_t paint = Paint(color, isBanded ? kShadeDiffuse : kShadeFlat);
        scene.attributeTable->Edit(paint).ka = 0.99999f; // the bands differ by less than a pixel can tell
        return paint;
    }

    GObject* NewShape(Shapes shapes)
    {
        // Boxes and letters have their case fixed and take no number from the generator here; the
        // other two choices take one.
        switch (shapes == kBoxes ? 0 : shapes == kLetters ? 1 : shapes == kRound ? 2 + random() % 4 : random() % 6) {
        case 0:
            return NewBox({}, {Between(30, 140), Between(30, 140), Between(30, 140)});
        case 1: {
            GObject* const letter = NewBevelledLetter("ABCLO"[random() % 5], random() % 2);
            // Moved before it is placed, because Placement turns a solid about the origin.
            letter->Translate({-40, -50, -15}, false);
            return letter;
        }
        case 2:
            return NewSphere({}, Between(30, 70));
        case 3:
            return NewCone({}, Between(30, 60), Between(60, 140));
        case 4:
            return NewCylinder({}, Between(20, 50), Between(60, 140));
        default:
            return NewTorus({}, Between(45, 65), Between(10, 25));
        }
    }

    Matrix4 PlaceFreely(Spacing spacing, int index, unsigned seed)
    {
        // No angles are drawn for multiples of 8. As those are also multiples of 4, such solids
        // are seen squarely, and their faces and edges line up.
        const Vector3 angles = seed % 8 == 0 ? Vector3() : Vector3{Between(0, 360), Between(0, 360), Between(0, 360)};
        const Vector3 offset{Between(-50, 50), Between(-50, 50), Between(-50, 50)};
        // Four corners of a cube, any two of which differ in two coordinates. At 75 times that,
        // the places are 150 apart along two axes, or 212 in all, and the offset shrinks to 5 at
        // most. An index must stay below 4.
        const Vector3 corners[] = {{-1, -1, -1}, {1, 1, -1}, {1, -1, 1}, {-1, 1, 1}};
        return Placement(angles, spacing == kApart ? corners[index] * 75 + offset * 0.1 : offset);
    }

    // Puts the lowest point of a solid on the highest of the one before. A box from -30 to 30
    // comes first and is moved by -150, so it spans -180 to -120, and the next one starts at -120.
    // It turns about the y axis alone, which keeps its height as measured.
    Matrix4 PlaceOnTheLast(const GObject& object)
    {
        BBox3D box;
        object.GetBounds(box, false);
        const Vector3 offset{Between(-25, 25), top - box.min.y, Between(-25, 25)};
        // Raised after the offset is computed, which needs the top of the solid below.
        top += box.max.y - box.min.y;
        return Placement({0, Between(0, 360), 0}, offset);
    }

    std::mt19937 random;
    const bool isBanded; // meshes are filled by bands of shading
    unsigned colors = 0;
    float top = -kReach;
};

// Adds nothing to its base; it only gives the suite a name and its parameter.
class Witness : public testing::TestWithParam<Kind> {};

// WITNESS_SCENES asks for more of them.
unsigned SceneCount()
{
    return Setting("WITNESS_SCENES", 8);
}

// Returns the number of differing pixels and leaves the verdict to the caller, as the tests allow
// different numbers. The name marks the message and the two picture files, which are written if
// the pictures differ and files are wanted.
int CountWrongPixels(Studio& scene, const std::string& name)
{
    EXPECT_TRUE(scene.Render());
    PngImage picture = scene.Picture(kReach);
    PngImage witness = DrawByDepthBuffer(scene, kReach);
    const int wrong = MarkDisagreement(witness, picture, kMargin);
    if (wrong)
        std::cout << name << ": " << wrong << " pixels differ\n";
    if (wrong && !PictureFile(name).empty()) {
        WritePng(PictureFile(name), picture);
        WritePng(PictureFile(name + "Witness"), witness);
    }
    return wrong;
}

// These four kinds have names because HardScenes picks single seeds of them, while the suite at
// the end runs them from seed 1.
const Kind kLettersPiercing{"LettersPiercing", kLetters, kPiercing, 0, false, kSpecks};
const Kind kRoundPiercing{"RoundPiercing", kRound, kPiercing, 0, false, kWrongWhereMeshesCross};
const Kind kAllPiercing{"AllPiercing", kEverything, kPiercing, 57, false, kWrongWhereMeshesCross};
const Kind kAllCutByNear{"AllCutByNear", kEverything, kPiercing, 57, true, kWrongWhereMeshesCross};

} // namespace

TEST(HardScenes, AgreeWithTheWitness)
{
    const struct {
        const char* what;
        const Kind& kind;
        unsigned seed;
        // Holds for the cases that give no number of their own; the two that do lose a strip or a
        // spot and are allowed more.
        int mostWrong = 3;
    } cases[] = {
        {"outlines tell the wrong order beside a cut", kAllPiercing, 35},
        {"a strip between a silhouette and a seam", kRoundPiercing, 12, 10},
        {"a ray slips through the equator of a torus", kRoundPiercing, 80},
        {"a cut ends at the rim of a culled cap", kAllPiercing, 56},
        {"so does a curved one", kAllPiercing, 73},
        {"a torus grazes a flat face, and only the spot itself is lost", kAllCutByNear, 12, 20},
        {"the inside of a sphere holds all of its seam", kAllCutByNear, 172},
        {"two parts of one face that only touch seem to be one", kRoundPiercing, 307},
        {"so do those beside a cut", kAllPiercing, 80},
    };
    for (const auto& c : cases) {
        RandomScene scene(c.kind, c.seed);
        // The kind and the seed make the name, as in AllPiercing35, which is all it takes to build
        // the scene again.
        EXPECT_LE(CountWrongPixels(scene, c.kind.name + std::to_string(c.seed)), c.mostWrong) << c.what;
    }
}

TEST(HardScenes, LeaveNoGapsInPrint)
{
    constexpr int kSpecksOfFitting = 20; // the smallest fault leaves 35, the others several hundred
    const struct {
        const char* what;
        const Kind& kind;
        unsigned seed;
    } cases[] = {
        {"the outline of a piece of a bevel starts at a blunt corner", kLettersPiercing, 46},
        {"a cycle is cut open between two faces that are interlaced", kAllPiercing, 35},
        {"a sliver lies between two cuts", kAllCutByNear, 24},
        {"two neighbours are fitted each in its own way", kLettersPiercing, 2},
    };
    for (const auto& c : cases) {
        RandomScene scene(c.kind, c.seed);
        // Rendered here, as this test looks at the gaps between neighbouring faces and not at the
        // witness.
        ASSERT_TRUE(scene.Render());
        EXPECT_LE(CountGapsInPrint(scene, c.kind.name + std::to_string(c.seed), 110), kSpecksOfFitting) << c.what;
    }
}

TEST(HardScenes, TheLinksOfAChainPassBeforeAndBehindEachOther)
{
    // Odd turns look through a lens of 57, even ones in parallel. The view goes around from 10 to
    // 87 degrees and down from 55 to -44, so that the crossings are seen from above and below.
    for (int turn = 0; turn < 12; turn++) {
        Studio studio(turn % 2 ? 57 : 0, 10 + 7.0f * turn, 55 - 9.0f * turn);
        // The centers are 60 apart, as much as the radius of the rings, so each ring runs through
        // the hole of the other.
        studio.Add(NewTorus({}, 60, 12), studio.Paint(ColorValue::Process(1, 0, 0, 0)),
                   Placement({0, 30.0f * turn, 0}, {-30, 0, 0}));
        studio.Add(NewTorus({}, 60, 12), studio.Paint(ColorValue::Process(0, 1, 0, 0)),
                   Placement({90, 0, 0}, {30, 0, 0}));
        EXPECT_LE(CountWrongPixels(studio, "Chain" + std::to_string(turn)), 3) << turn;
    }
}

TEST(HardScenes, AFlattenedBallPassesBeforeAndBehindTheOneThatItPierces)
{
    const struct {
        float azimuth, elevation;
        float width, height; // of the flattened one, in diameters of the other
        Vector3 angles, place;
    } cases[] = {
        {170, 50, 1.4f, 1.1f, {20, 140, 0}, {20, 50, 20}},
        {110, 10, 1.3f, 1.1f, {140, 120, 0}, {30, -30, -10}},
        {50, 30, 1.8f, 1.3f, {20, 160, 0}, {30, -30, 0}},
        {100, 40, 1.3f, 1.3f, {100, 140, 0}, {40, 40, -40}}, // its rim pierces the other
        {190, -30, 1.8f, 1.7f, {0, 40, 0}, {-40, 20, 30}},
    };
    for (const auto& c : cases) {
        Studio studio(0, c.azimuth, c.elevation);
        studio.Add(NewSphere({}, 60), studio.Paint(ColorValue::Process(0, 1, 1, 0)));
        Matrix4 flattened;
        // Leaves a tenth of the depth: in the first case a ball of radius 60 becomes a disc that
        // reaches 84 by 66 and is 6 thick to either side.
        flattened.Scale(c.width, c.height, 0.1);
        studio.Add(NewSphere({}, 60), studio.Paint(ColorValue::Process(1, 0.5f, 0, 0)),
                   flattened * Placement(c.angles, c.place));
        // The loop variable is a reference into the table, so its distance from the start is the
        // number of the case.
        EXPECT_LE(CountWrongPixels(studio, "Disc" + std::to_string(&c - cases)), 3) << c.azimuth;
    }
}

// Each is cut in its own parameters, and the pieces in front would reach on into the other.
TEST(HardScenes, ARingAndTheBottleThatItPiercesAreCutInTheSamePlace)
{
    Studio studio(0, 120, 50);
    studio.Add(NewBottle(), studio.Paint(ColorValue::Process(0, 1, 1, 0)));
    studio.Add(NewTorus({}, 60, 20), studio.Paint(ColorValue::Process(1, 0.5f, 0, 0)),
               Placement({60, 160, 0}, {-30, -30, 40}));
    EXPECT_LE(CountWrongPixels(studio, "RingOnBottle"), 3);
}

TEST(HardScenes, ABandAsWideAsItsCylinderShowsFromEverySide)
{
    // Goes once around in steps of 20 degrees, with elevations from -20 to 20. Every third view,
    // from the first on, is in perspective.
    for (int view = 0; view < 18; view++) {
        Studio studio(view % 3 ? 0 : 50, 20.0f * view, 10.0f * (view % 5 - 2));
        studio.Add(NewCylinder({}, 40, 160), studio.Paint(ColorValue::Process(0, 1, 1, 0)));
        // The band has the radius of the cylinder, so their sides coincide from height 0 to 40.
        // There the band, which is added later, has to win.
        studio.Add(NewCylinder({}, 40, 40), studio.Paint(ColorValue::Process(1, 0.5f, 0, 0)),
                   Placement({}, {0, 20, 0}));
        EXPECT_LE(CountWrongPixels(studio, "Band" + std::to_string(view)), 3) << view;
    }
}

TEST(HardScenes, OfTwoFacesInOnePlaneTheLaterIsInFront)
{
    for (int view = 0; view < 12; view++) {
        // The division drops the remainder, so views 0 and 1 share a direction and differ in the
        // lens, and so on up to 75 degrees around and -25 above.
        Studio studio(view % 2 ? 57 : 0, 15.0f * (view / 2), 25 - 10.0f * (view / 2));
        const auto add = [&studio](const Vector3& center, const Vector3& size, const ColorValue& color) {
            studio.Add(NewBox(center, size), studio.Paint(color));
        };
        // All five boxes have a face at z = -50: this one at 0 - 50, the label at -45 - 5, the
        // last at -20 - 30. Depth can't decide there, so the order of these lines is what the test
        // is about.
        add({}, {200, 150, 100}, ColorValue::Process(1, 0, 0, 0));
        add({20, 10, -45}, {60, 40, 10}, ColorValue::Process(0, 1, 0, 0));    // a label
        add({90, 40, -30}, {40, 30, 40}, ColorValue::Process(0, 0, 1, 0));    // reaches over an edge
        add({-100, -75, -25}, {60, 60, 50}, ColorValue::Process(1, 1, 0, 0)); // round a corner
        add({-60, -50, -20}, {100, 20, 60}, ColorValue::Process(0, 1, 1, 0)); // on two others
        EXPECT_EQ(CountWrongPixels(studio, "OnePlane" + std::to_string(view)), 0) << view;
    }
}

// Seen squarely, the walls of a letter have sides on the same lines of the page.
TEST(HardScenes, WallsHideThoseOfTheSameWidthBehindThem)
{
    Studio studio(0, -90, -30);
    studio.Add(NewSphere({}, 60), studio.Paint(ColorValue::Process(0, 1, 0, 0)), Placement({90, 0, 0}, {0, 20, 0}));
    GObject& letter = studio.Add(NewBevelledLetter('B'), 0, Placement({0, 0, 90}, {0, 0, 20}));
    int32_t number = 0;
    for (Surface3D* surface : letter.surfaces) {
        // Ten colors in turn, so that neighbouring walls differ. Their yellow sets all of them
        // apart from the ball.
        surface->attrIndex = studio.Paint(ColorValue::Process(0.1f * static_cast<float>(number % 10), 0, 1, 0));
        number++;
    }
    EXPECT_LE(CountWrongPixels(studio, "Squarely"), 3);
}

// Cylinders, whose cells or whose middle may lie in the very plane that cuts them.
TEST(HardScenes, PostsStandOutOfAWallWhereverTheyAreCut)
{
    // The first post sticks out of two sides of the wall, past x = 80 and z = 30. The second has
    // its axis at x = 0, right in a face of the wall, so that the plane of the cut goes through
    // its middle.
    const struct {
        Vector3 wall, size, post;
        float radius, height;
    } cases[] = {
        {{40, 0, -20}, {80, 160, 100}, {60, -40, 20}, 40, 120}, // round an edge of it
        {{-50, 0, 0}, {100, 60, 80}, {0, 0, 20}, 10, 40},       // half in it
    };
    for (const auto& c : cases) {
        // A view holds the lens, the azimuth and the elevation, in this order.
        for (const Vector3& view : {Vector3(0, 45, 35), Vector3(0, 45, -15), Vector3(0, 90, -30), Vector3(57, 45, 25),
                                    Vector3(57, 75, -20), Vector3(57, 90, 15)}) {
            Studio studio(view.x, view.y, view.z);
            studio.Add(NewBox(c.wall, c.size), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
            studio.Add(NewCylinder(c.post, c.radius, c.height), studio.Paint(ColorValue::Process(0, 1, 0, 0)));
            ASSERT_TRUE(studio.Render());
            PngImage picture = studio.Picture(150, 2);
            PngImage witness = DrawByDepthBuffer(studio, 150, 2);
            // None may be wrong, but the margin is 3 pixels at twice the scale, or 1.5 units on
            // the page.
            EXPECT_EQ(MarkDisagreement(witness, picture, 3), 0) << c.radius << ", " << view.y << ", " << view.z;
        }
    }
}

TEST(HardScenes, BallsInATubeOfTheSameWidthStayInsideIt)
{
    for (const Vector3& view : {Vector3(), Vector3(0, -30, 0), Vector3(57, -30, 0), Vector3(57, 60, 0)}) {
        Studio studio(view.x, view.y, view.z);
        studio.Add(NewCylinder({}, 30, 100), studio.Paint(ColorValue::Process(1, 0, 0, 0)));
        // The ball in the middle touches the tube all around and must stay hidden. Those at -50
        // and 50 are centered on its ends, so that half of each stands out.
        for (const float y : {-50.0f, 0.0f, 50.0f}) // those at the ends make a capsule
            studio.Add(NewSphere({0, y, 0}, 30), studio.Paint(ColorValue::Process(0, 1, 0, 0)));
        EXPECT_EQ(CountWrongPixels(studio, "Capsule"), 0) << view.x << ", " << view.y;
    }
}

TEST(HardScenes, ALetterWhoseBevelIsWiderThanItsStrokesKeepsItsFront)
{
    constexpr int kWrongWhereWallsCross = 80; // without a front it is ten times as many
    // One letter from the front, from the back half a turn further, and mirrored in x while seen
    // from the other side, which makes the picture the mirror image of the first.
    const struct {
        const char* name;
        float azimuth, widening;
    } sights[] = {{"", -30, 1}, {"Back", 150, 1}, {"Mirrored", 30, -1}};
    for (const char letter : {'C', 'L'}) {
        for (const auto& [name, azimuth, widening] : sights) {
            Matrix4 shape;
            shape.Scale(widening, 1, 1);
            Studio studio(57, azimuth, 20);
            SolidBuilder builder{.flags = SolidBuilder::BevelInward | SolidBuilder::ConfirmationAsked};
            GObject* const solid = builder.Build(*NewOutline({"0 30 m 17 20 L 17 10 L 0 0 L"}), *NewLetter(letter));
            studio.Add(solid, 0, Placement({}, {-40, -50, -15}) * shape);
            // Caps get full cyan and all other surfaces none, so a letter that has lost its front
            // shows walls of another color there.
            for (Surface3D* surface : solid->surfaces)
                surface->attrIndex = studio.Paint(ColorValue::Process((surface->flags & kSurfaceCap) != 0, 0, 1, 0));
            EXPECT_LE(CountWrongPixels(studio, std::string("Wide") + letter + name), kWrongWhereWallsCross);
        }
    }
}

TEST(HardScenes, ACutFaceStaysInsideTheSolidThatItCloses)
{
    // A full turn backwards, and one that leaves a slice of one degree open, whose two cut faces
    // nearly meet.
    for (const float angle : {-360.0f, 359.0f}) {
        for (const float size : {1.0f, 0.05f}) { // of the solid, while the page is magnified as much
            for (const Vector3& view : {Vector3(0, 30, 20), Vector3(57, -35, -25), Vector3(57, 160, 30)}) {
                Studio studio(view.x, view.y, view.z);
                RevolveParams params;
                params.SetAxis({0, -40}, {0, 40});
                params.SetAngle(angle);
                GObject* const ball =
                    params.RevolveArt(*NewOutline({"0 -40 m 25 -40 40 -20 40 0 c 40 20 25 40 0 40 c"}));
                Matrix4 scaling;
                scaling.Scale(size, size, size);
                // Changes the size of the solid itself before it joins the scene, so that
                // tolerances meet really small coordinates.
                ball->FreezeTransform(scaling);
                studio.Add(ball, 0);
                // Tells patch meshes from other surfaces by color, so that a face that sticks out
                // through the round side shows.
                for (Surface3D* surface : ball->surfaces)
                    surface->attrIndex = studio.Paint(ColorValue::Process(surface->IsPatchMesh(), 0, 1, 0));
                ASSERT_TRUE(studio.Render());
                // The size cancels out: 0.05 gives a reach of 2.5 at 40 pixels per unit, 1 gives
                // 50 at 2, and both make 200 pixels. The bound below thus means the same for both.
                PngImage picture = studio.Picture(50 * size, 2 / size);
                PngImage witness = DrawByDepthBuffer(studio, 50 * size, 2 / size);
                EXPECT_LE(MarkDisagreement(witness, picture, 2), 12) << angle << ", " << size << ", " << view.y;
            }
        }
    }
}

TEST(HardScenes, AWallHidesTheCutFaceAndTheInsideBehindIt)
{
    RevolveParams params;
    params.SetAxis({0, -60}, {0, 60});
    // Leaves a slice of 43 degrees open, through which the cut faces and the inside can be seen.
    params.SetAngle(317);
    RevolveParams whole;
    whole.SetAxis({0, -60}, {0, 60});
    // Without caps, the pipe is open at its ends and its inside can show.
    SolidBuilder open{.capEnds = false, .flags = SolidBuilder::BevelOutward};
    const struct {
        const char* what;
        GObject* solid;
        float azimuth, elevation;
    } cases[] = {
        {"a vase without a slice", params.RevolveArt(*NewOutline({"36 -60 m 24 -40 28 -20 9 0 c 32 20 56 40 6 60 c"})),
         -22, 53},
        {"a bent pipe, whose long edges run close to each other",
         open.Build(*NewOutline({CircleText(0, 0, 11.75f), CircleText(0, 0, 5.5f, false)}),
                    *NewOutline({"-55 -30 m -14.5 50 9.15 42.84 55 30 c"})),
         137, 48},
        {"a pot whose neck hides a little of its shoulder",
         whole.RevolveArt(*NewOutline({"49 -50 m 12 -3 44 33 20 50 c 22 50 L 46 33 14 -3 51 -50 c 49 -50 L"})), 0, 68},
    };
    for (const auto& c : cases) {
        Studio studio(0, c.azimuth, c.elevation);
        studio.Add(c.solid, 0);
        // Each surface gets more cyan than the one before, so that a wall and what it should hide
        // never look alike.
        for (int32_t i = 0; i < c.solid->surfaces.Count(); i++)
            c.solid->surfaces[i]->attrIndex = studio.Paint(ColorValue::Process(0.3f * static_cast<float>(i), 0, 1, 0));
        ASSERT_TRUE(studio.Render());
        PngImage picture = studio.Picture(100, 2);
        PngImage witness = DrawByDepthBuffer(studio, 100, 2);
        EXPECT_EQ(MarkDisagreement(witness, picture, 3), 0) << c.what;
    }
}

TEST(HardScenes, InAHeapOnlyWhatNobodySeesIsLeftOut)
{
    for (const float lens : {0.0f, 57.0f}) {
        Studio studio(lens, 30, 25);
        AddHeap(studio, 50);
        // The heap holds solids that may cross, so it gets the allowance for crossing meshes.
        EXPECT_LE(CountWrongPixels(studio, "Heap" + std::to_string(static_cast<int>(lens))), kWrongWhereMeshesCross);
    }
}

TEST(HardScenes, SolidsStretchedPastTheEyeKeepTheirShapeOnThePage)
{
    constexpr int kWrongAlongOutlines = 500; // otherwise a few thousand, or all of the page
    enum Solids { kSpindle, kSpire, kSpireInBox };
    const struct {
        Solids solids;
        float stretch;
        Vector3 view;
    } cases[] = {
        {kSpindle, 20, {35, 59, 20}},      {kSpindle, 100, {15, 20, 20}},  {kSpireInBox, 100, {35, -30, -15}},
        {kSpireInBox, 300, {35, -30, 20}}, {kSpire, 10000, {35, -30, 20}}, {kSpire, 10000, {25, 45, 20}},
    };
    for (const auto& c : cases) {
        Matrix4 stretch;
        // Stretches along x alone and about the origin. The spindle, from 0 to 120 before, reaches
        // from 0 to 2400 at 20 times.
        stretch.Scale(c.stretch, 1, 1);
        Studio studio(c.view.x, c.view.y, c.view.z);
        if (c.solids == kSpindle)
            studio.Add(NewSphere({60, 100, 0}, 60), studio.Paint(ColorValue::Process(0, 0, 1, 0)), stretch);
        else
            studio.Add(NewCone({-42, 155, 0}, 60, 200), studio.Paint(ColorValue::Process(0, 1, 0, 0)), stretch);
        if (c.solids == kSpireInBox)
            studio.Add(NewBox({0, -50, 0}, {250, 280, 150}), studio.Paint(ColorValue::Process(1, 0, 0, 0)), stretch);
        // The position in the table names the picture and the failing case.
        const auto number = &c - cases;
        EXPECT_LE(CountWrongPixels(studio, "Stretched" + std::to_string(number)), kWrongAlongOutlines) << number;
    }
}

TEST(HardScenes, AMirroredSolidShowsItsOuterSides)
{
    Matrix4 mirror;
    // Turning one axis around makes the sides of a surface change places. A renderer that didn't
    // allow for it would show the insides.
    mirror.Scale(-1, 1, 1);
    for (const float lens : {0.0f, 57.0f}) {
        Studio studio(lens, 30, 20);
        float x = -120, cyan = 0;
        for (GObject* solid :
             {NewBox({}, {50, 60, 70}), NewCylinder({}, 30, 80), NewBevelledLetter('B'), NewTorus({}, 40, 15)}) {
            // Places the solids at -70, -20, 30 and 80, one after the other.
            studio.Add(solid, 0, mirror * Placement({0, 0, 30}, {x += 50, 0, 0}));
            // The cyan goes on rising from one solid to the next, so surfaces of different solids
            // differ in color as well.
            for (Surface3D* surface : solid->surfaces)
                surface->attrIndex = studio.Paint(ColorValue::Process(cyan += 0.02f, 0, 1, 0));
        }
        EXPECT_LE(CountWrongPixels(studio, "Mirrored" + std::to_string(static_cast<int>(lens))),
                  kWrongWhereMeshesCross);
    }
}

TEST_P(Witness, SeesTheSameSurfacesAsTheRenderer)
{
    int allWrong = 0;
    for (unsigned seed = 1; seed <= SceneCount(); seed++) {
        RandomScene scene(GetParam(), seed);
        allWrong += CountWrongPixels(scene, GetParam().name + std::to_string(seed));
    }
    // The bound is for the sum, so one bad scene can be made up for by others: at 3 per scene, 8
    // scenes may have 24 wrong pixels together. It grows with the number of scenes asked for.
    EXPECT_LE(allWrong, GetParam().mostWrong * static_cast<int>(SceneCount()));
}

// The name of a kind becomes part of the test's name, so it must be unique and made of letters and
// digits. It also begins the names of the pictures. Boxes may have no wrong pixel unless the near
// plane cuts them, since their faces are flat and meet in straight lines.
INSTANTIATE_TEST_SUITE_P(Render, Witness,
                         testing::Values(Kind{"BoxesApart", kBoxes, kApart, 57, false, 0},
                                         Kind{"BoxesTouching", kBoxes, kTouching, 0, false, 0},
                                         Kind{"BoxesPiercing", kBoxes, kPiercing, 0, false, 0},
                                         Kind{"BoxesInPerspective", kBoxes, kPiercing, 57, false, 0},
                                         Kind{"BoxesThroughAWideLens", kBoxes, kPiercing, 120, false, 0},
                                         Kind{"BoxesCutByNear", kBoxes, kPiercing, 80, true, kSpecks},
                                         Kind{"LettersApart", kLetters, kApart, 35, false, 0}, kLettersPiercing,
                                         Kind{"RoundApart", kRound, kApart, 57, false, kSpecks}, kRoundPiercing,
                                         Kind{"AllApart", kEverything, kApart, 0, false, 0},
                                         Kind{"AllTouching", kEverything, kTouching, 57, false, kSpecks}, kAllPiercing,
                                         kAllCutByNear),
                         [](const auto& info) { return info.param.name; });
