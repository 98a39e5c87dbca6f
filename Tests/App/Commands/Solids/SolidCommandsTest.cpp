/*
 * Flat drawings go through the extrude, revolve, map, primitive and placed-art commands in a test
 * window, and the resulting scene is checked. The fixture's helpers wrap those commands: passing
 * no old object builds a new solid, and passing an old one with no profile rebuilds it from the
 * drawing it keeps. Results are read back from the last child of the scene, so each step works on
 * what the step before left there. Many tests first paint, name, move, hide or lock parts, then
 * change the profile, depth or angle, and check which new part took over what the old one had.
 */
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Text/ArtText.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Commands/Solids/CreatePrimitiveCommand.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Solids/MapArtworkCommand.h"
#include "App/Commands/Solids/RevolveCommand.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Geometry/Angles.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/Primitives.h"
#include "Resources/StringIds.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

using List = std::unique_ptr<ArtList>;

// The raw pointers are handed over with the list, so an art item made for one call must not be put
// in a second one.
List Drawn(std::initializer_list<Art*> art)
{
    return List(NewArtList(art));
}

// The result is in the list's own coordinates: units of the drawing on flat faces, parameters of
// the mesh on curved ones.
Rect2D BoundsOf(const ArtList* list)
{
    Rect2D bounds;
    list->GetBounds(bounds, false, nullptr);
    return bounds;
}

// Fixture for all tests here. Each test gets its own window, scene and paint table, so paint
// indexes start afresh; within a test they add up from one command to the next.
class SolidCommandsTest : public testing::Test {
protected:
    // The newest or last rebuilt object. The scene must not be empty, since the index would then
    // be -1.
    Object3D* Top() { return scene.children[scene.children.Count() - 1]; }
    // The cast is unchecked, so this holds only while the last object is a single solid. A drawing
    // that gives several solids yields a group, whose children have to be cast one by one.
    GObject& Solid() { return static_cast<GObject&>(*Top()); }
    Vector3 Size() { return Top()->Bounds().max - Top()->Bounds().min; }

    // Adds an entry to the paint table each time it is called with a new width, and gives back the
    // same art so that it can stand inside a list. Use it before counting on particular paint
    // indexes and they shift.
    Art* Stroked(Art* art, float width = 2)
    {
        art->SetAttrIndex(&table, table.AddFillStroke(ColorValue(), ColorValue::Gray(0), width), false);
        return art;
    }

    // Returns 0 when the command was done and kCommandRefused when it gave up. A null profile
    // keeps the drawing the object has, and a null bevel keeps its bevel, while an empty bevel
    // list takes the bevel away. Caps, depth and the inward setting are not remembered from the
    // old object: each call states them anew, so leaving hasCaps out closes an open solid again.
    int Extrude(Object3D* old, List profile, float depth, bool hasCaps = true, List bevel = nullptr,
                bool bevelsInward = false)
    {
        auto settings = std::make_unique<RefExtension>(hasCaps);
        settings->depth = depth;
        settings->setting2 = bevelsInward;
        return window.DoCommand(new ExtrudeCommand({nullptr, scene, view, old, std::move(profile), "x"},
                                                   std::move(settings), std::move(bevel)));
    }

    // Unlike Extrude, a rebuild starts from a copy of the old object's settings, so its axis and
    // the turn of its seam carry over and only the angle changes. For the same reason hasCaps
    // counts only when old is null; a solid built open stays open whatever is passed later.
    int Revolve(Object3D* old, List profile, float angle, bool hasCaps = true)
    {
        std::unique_ptr<ArtExtension> settings(old ? static_cast<ArtExtension&>(*old->extension).Clone()
                                                   : new ArtExtension(hasCaps));
        settings->angle = angle;
        return window.DoCommand(
            new RevolveCommand({nullptr, scene, view, old, std::move(profile), "r"}, std::move(settings)));
    }

    // With a surface, the art goes on that one face, using its own frame and mode. With none, it
    // is wrapped around the whole object, and each face gets the same rectangle of 10 by 10. Null
    // art takes the mapped art away.
    int Map(Surface3D* surface, List art)
    {
        MapArtworkCommand::FaceRects rects;
        // The frame depends on the object's matrix, so it is read from the object as it stands
        // now, just before the command.
        rects.fill(surface ? surface->GetMapFrameRect(Top()->matrix, surface->GetMapMode()) : Rect2D(0, 0, 10, 10));
        const MapMode mode = surface ? surface->GetMapMode() : kMapArcLength;
        return window.DoCommand(new MapArtworkCommand(scene, *Top(), surface, std::move(art), !surface, rects, mode));
    }

    // Surface 0 gets index 1 only if the table holds nothing but its first entry so far; a stroke
    // or colour added earlier would shift the digits. The greys differ by 0.01 so that each
    // surface gets an entry of its own.
    void PaintEachSurface() // by its number from one
    {
        for (int32_t i = 0; i < Solid().surfaces.Count(); i++)
            Solid().surfaces[i]->attrIndex = table.AddForColor(ColorValue::Gray(0.01f * i));
    }

    // One digit for each surface in order, such as "3456" for four walls. Indexes of 10 and above
    // would take two digits and make the string ambiguous, so tests keep the table small.
    std::string Paints()
    {
        std::string digits;
        for (const Surface3D* surface : Solid().surfaces)
            digits += std::to_string(surface->attrIndex);
        return digits;
    }

    // Only the size is given, and the box is centred on its object's origin: a size of 10 in x
    // reaches from -5 to 5.
    static std::unique_ptr<ParamExtension> Box(const Vector3& size)
    {
        return std::make_unique<ParamExtension>(kGeneratorBox, 0, Vector3(), size);
    }

    // The order of these members matters, as they are built from top to bottom: view needs port,
    // scene is a reference into window, and table is one into scene. Moving scene above window
    // would bind it to a window not yet built.
    TestSurroundings surroundings;
    RecordingPort port;
    CameraMapping view = FrontView(&port);
    TestWindow window{NewScene()};
    Scene3D& scene = *window.scene;
    PaintAttributeTable& table = *scene.attributeTable;
};

// --- Extrusion

TEST_F(SolidCommandsTest, EachPathBecomesASolidInTheMiddleOfTheView)
{
    // The two squares become x-0 and x-1 in a group named x, and the guide gives no solid. They
    // are drawn from 100 to 130, yet the group's middle comes out at x = 0, in the middle of the
    // view.
    Extrude(nullptr, Drawn({NewSquare(100, 0), NewSquare(120, 0), NewPath("100 0 m 130 10 L", kArtGuide)}), 5);
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* x-1*)*)*");
    EXPECT_NEAR(Top()->Bounds().GetCenter().x, 0, 1);
    // The list kept by a letter holds its own path alone, without the guide drawn beside it.
    EXPECT_EQ(static_cast<RefExtension&>(*scene.FindByName("x-1")->extension).artList->Count(), 1);

    // One shape needs no group, so the group of two gives way to a single solid that bears the
    // name x itself.
    Extrude(Top(), Drawn({NewSquare(0, 0)}), 5);
    EXPECT_EQ(DescribeScene(scene), "(x*)*");
}

// One visible square is left, so the result is a single solid and not a group of two.
TEST_F(SolidCommandsTest, WhatIsHiddenInAGroupGivesNoSolid)
{
    Art* const hidden = NewSquare(50, 0);
    hidden->SetFlags(kArtHidden);
    Extrude(nullptr, Drawn({NewGroup({NewSquare(0, 0), hidden})}), 5);
    EXPECT_EQ(DescribeScene(scene), "(x*)*");
}

TEST_F(SolidCommandsTest, OfALineOnlyTheStrokeBecomesASolidAndAPictureKeepsItsOwn)
{
    // These make new art at each call, because a drawing is given away when it is extruded. A
    // plain line has no area of its own, so its stroke is all there is to raise; a picture gives
    // one solid for itself and one for its stroke.
    const auto newLine = [this] { return Stroked(NewPath("0 0 m 0 50 L")); };
    const auto newPicture = [this] { return Stroked(NewPath("0 0 m 0 9 L 9 9 L 9 0 L 0 0 L z", kArtRaster)); };
    const char* const kOne = "(x*)*";
    const char* const kTwo = "(x(x-0* x-1*)*)*";
    const struct {
        const char* what;
        Art* drawn;
        const char* solids;
    } cases[] = {
        {"a line", newLine(), kOne},
        {"in a group", NewGroup({newLine()}), kOne},
        {"a picture", newPicture(), kTwo},
        {"in a group", NewGroup({newPicture()}), kTwo},
    };
    for (const auto& c : cases) {
        // The first case makes the object and the others replace its profile, so the list also
        // goes from a single solid to a group.
        Extrude(scene.children.IsEmpty() ? nullptr : Top(), Drawn({c.drawn}), 5);
        EXPECT_EQ(DescribeScene(scene), c.solids) << c.what;
    }
}

TEST_F(SolidCommandsTest, ALineStandsAsAWallWithoutLoopsAtItsCorners)
{
    // As the answer to a question would be no, and a no makes the command refuse, a result of 0
    // below also shows that none was asked.
    surroundings.confirms = false; // of outlines that cross themselves
    const struct {
        const char* what;
        const char* line;
        // Without caps only walls count. The corner has 2 walls for each of its 2 lines, 2 round
        // ends and 1 round outer corner: 7. The frame has 4 outer walls, 4 inner ones and 4 round
        // corners: 12. In the crossing line the first and third lines are cut in two where they
        // meet, giving 4 walls each, the second has 2, and 2 ends and 2 corners make 14.
        int sides; // with round ends and corners
    } cases[] = {
        {"a wave", "0 0 m 10 40 30 -40 40 0 c", 1},
        {"a corner", "0 0 m 0 50 L 50 50 L", 7},
        {"a frame that ends where it begins", "0 0 m 0 50 L 50 50 L 50 0 L 0 0 L", 12},
        {"a line that crosses itself", "0 0 m 50 50 L 50 0 L 0 50 L", 14},
    };
    for (const auto& c : cases) {
        ASSERT_EQ(Extrude(nullptr, Drawn({Stroked(NewPath(c.line))}), 5, false), 0) << c.what;
        EXPECT_EQ(Solid().surfaces.Count(), c.sides) << c.what;
        // Depth 5 and the stroke's width of 2.
        EXPECT_NEAR(Size().z, 7, 0.01) << c.what;
    }
}

TEST_F(SolidCommandsTest, TheEndsOfAThinBentWallFaceOutward)
{
    // The path is an arch. The middle of its bounds, 45 24, lies in the opening, as the inner
    // curve rises to three quarters of 54, or 40.5. A test of direction that takes the middle for
    // a point inside the shape would go wrong here.
    Extrude(nullptr, Drawn({NewPath("0 0 m 0 26 20 48 45 48 c 70 48 90 26 90 0 c 82 0 l 82 54 8 54 8 0 c 0 0 l z")}),
            5);
    EXPECT_EQ(static_cast<FlatSurface&>(*Solid().surfaces[0]).GetNormal(), Vector3(0, 0, 1));
    EXPECT_EQ(static_cast<FlatSurface&>(*Solid().surfaces[1]).GetNormal(), Vector3(0, 0, -1));
}

// The stroke of width 2 adds 1 on each side: 10 becomes 12 across, and the depth goes from 5 to 7.
// The object keeps the drawing marked as stroked, which a later rebuild relies on.
TEST_F(SolidCommandsTest, AStrokeIsOutlinedAndStandsOut)
{
    Extrude(nullptr, Drawn({Stroked(NewSquare(0, 0))}), 5);
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorStrokesOutlined});
    EXPECT_NEAR(Size().x, 12, 0.01);
    EXPECT_NEAR(Size().z, 7, 0.01);
    EXPECT_TRUE((*static_cast<RefExtension&>(*Top()->extension).memoryList)[0]->flags & kArtStroked);
}

// A rebuild starts from kept art that has already been outlined. Were the stroke added again, the
// width would go from 12 to 14, and the bounds would grow at each edit.
TEST_F(SolidCommandsTest, AStrokeStandsOutNoFurtherWhenItIsBuiltAgain)
{
    Extrude(nullptr, Drawn({Stroked(NewSquare(0, 0))}), 5);
    // A copy, not a reference, since the rebuild below replaces or changes what it was read from.
    BBox3D first = Top()->Bounds();
    Extrude(Top(), nullptr, 5);
    EXPECT_TRUE(Top()->Bounds().EqualWithin(first, 0.001));

    Revolve(nullptr, Drawn({Stroked(NewSquare(0, 0, 100))}), 90);
    first = Top()->Bounds();
    Revolve(Top(), nullptr, 90);
    EXPECT_TRUE(Top()->Bounds().EqualWithin(first, 0.001));
}

// The solid begins without a picture and gets one with its second profile. Surface 0 is the front
// cap, and the picture is found there as art, with an alert to say so.
TEST_F(SolidCommandsTest, APictureShowsOnTheCapsOfASolidThatHadNone)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0)}), 5);
    Extrude(Top(), Drawn({NewPath("0 0 m 0 9 L 9 9 L 9 0 L 0 0 L z", kArtRaster | kArtFilled)}), 5);
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorPictureOnCaps});
    EXPECT_EQ(Solid().surfaces[0]->CountArt(0), 1);
}

// The bevel path is 10 high and 5 wide, and is scaled until its height equals the depth. At depth
// 20 it is doubled, so it adds 10 on each side: 100 + 20 = 120. At depth 40 it is scaled by 4 and
// adds 20: 140. A path of a single point has no height and removes the bevel.
TEST_F(SolidCommandsTest, ABevelIsFittedToTheDepthAndStaysUntilItIsReplaced)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 20, true, Drawn({NewPath("0 10 m 5 0 L")}));
    EXPECT_NEAR(Size().x, 120, 0.01);
    EXPECT_NEAR(Size().z, 20, 0.01);
    Extrude(Top(), nullptr, 40);
    EXPECT_NEAR(Size().x, 140, 0.01);
    Extrude(Top(), nullptr, 40, true, Drawn({NewPath("3 3 m")}));
    EXPECT_NEAR(Size().x, 100, 0.01);
}

// This bevel bulges in the middle and comes back to 0 at both ends, so the front cap keeps its
// size of 100. At depth 60 the scale is 6 and the bulge 30 on each side, giving 160, while the
// front's left edge must not move.
TEST_F(SolidCommandsTest, ABevelOfAnyWidthLeavesTheFrontInItsPlace)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 20);
    // Place of the front's left edge in the scene: the x offset of the object's matrix plus the
    // edge in the object's own coordinates. This adds up only while the matrix has no turn or
    // scale.
    const auto frontLeft = [this] { return Top()->GetMatrix().m[12] + Solid().surfaces[0]->GetBounds().min.x; };
    const float place = frontLeft();
    Extrude(Top(), nullptr, 20, true, Drawn({NewPath("0 10 m 5 5 L 0 0 L")}));
    EXPECT_NEAR(frontLeft(), place, 0.001);
    Extrude(Top(), nullptr, 60);
    EXPECT_NEAR(Size().x, 160, 0.01);
    EXPECT_NEAR(frontLeft(), place, 0.001);
}

TEST_F(SolidCommandsTest, ASolidThatAnOlderDocumentHasElsewhereStaysThere)
{
    const auto corner = [this] { return Top()->GetMatrix().m[12] + Solid().surfaces[0]->GetBounds().min.x; };
    // Shifts the faces within the object and leaves its matrix and settings alone, so the faces no
    // longer lie where a rebuild from the settings alone would put them.
    const auto moveFaces = [this] {
        for (Surface3D* surface : Solid().surfaces)
            surface->TransformPoints(Translation({7, 0, 0}));
    };
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 20, true, Drawn({NewPath("0 10 m 5 5 L 0 0 L")}));
    moveFaces();
    // The place is read anew in each round, so a small shift at one depth is not counted again at
    // the next.
    for (const float depth : {60.f, 30.f}) {
        const float before = corner();
        Extrude(Top(), nullptr, depth);
        EXPECT_NEAR(corner(), before, 0.01) << depth;
    }
    Revolve(nullptr, Drawn({NewPath("0 0 m 20 40 L", kArtGuide), NewPath("30 0 m 50 0 L 50 20 L 30 0 L z")}), 90);
    moveFaces();
    // The cut faces stand elsewhere at another angle, so the solid is taken back to 90 before
    // comparing. Surfaces 0 and 1 are the two cut faces; adding their left edges makes the check
    // independent of which comes first.
    for (const float angle : {120.f, 60.f}) {
        const float before = Solid().surfaces[0]->GetBounds().min.x + Solid().surfaces[1]->GetBounds().min.x;
        Revolve(Top(), nullptr, angle);
        Revolve(Top(), nullptr, 90);
        EXPECT_NEAR(Solid().surfaces[0]->GetBounds().min.x + Solid().surfaces[1]->GetBounds().min.x, before, 0.05)
            << angle;
    }
}

// An empty list and a list with only a guide both give no solid. The command still counts as done
// and returns 0, unlike a refusal, which would leave the old object in the scene.
TEST_F(SolidCommandsTest, AProfileOfWhichNothingComesRemovesTheObjectAndClosesItsWindows)
{
    for (const bool isEmpty : {true, false}) {
        Extrude(nullptr, Drawn({NewSquare(0, 0)}), 5);
        // Cleared so that the string below holds just what the second command does to the windows.
        surroundings.windows.clear();
        EXPECT_EQ(Extrude(Top(), isEmpty ? Drawn({}) : Drawn({NewPath("0 0 m 9 9 L", kArtGuide)}), 5), 0);
        EXPECT_TRUE(scene.children.IsEmpty());
        EXPECT_EQ(surroundings.windows, "closed x; ");
    }
}

TEST_F(SolidCommandsTest, ALetterStaysAsItIsWhereNoFontCanDrawItAgain)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0)}), 5);
    auto* const letter = new ArtText;
    letter->buffer.InsertText("A");
    // The letter is put straight into the kept drawing, past the command, so that the rebuild has
    // to turn text into outlines and finds no font for it.
    static_cast<RefExtension&>(*Top()->extension).artList = Drawn({letter});
    // Refusing is what saves the object here: going on without the letter would leave an empty
    // profile, and that removes the solid.
    EXPECT_EQ(Extrude(Top(), nullptr, 40), kCommandRefused);
    EXPECT_EQ(scene.children.Count(), 1);
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorNoFonts});
}

// A closed square has the front, the back and four walls, painted 1 to 6; opened, it keeps the
// walls' 3456. When caps come back, no paint of theirs is left, so both take the first wall's 3.
// The new point splits the top, and both halves take its 4: 33 and then 34456.
TEST_F(SolidCommandsTest, PaintGoesToTheNewSurfacesWhetherCapsComeOrGo)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0)}), 5);
    PaintEachSurface();
    Extrude(Top(), nullptr, 5, false);
    EXPECT_EQ(Paints(), "3456");
    Extrude(Top(), Drawn({NewPath("0 0 m 0 9 L 5 12 L 9 9 L 9 0 L 0 0 L z")}), 5, true);
    EXPECT_EQ(Paints(), "3334456") << "the top has got a ridge";
}

TEST_F(SolidCommandsTest, ABevelIsPaintedAllAroundWhenItsOutlineGetsMoreSidesOrItGetsNarrower)
{
    const bool inward = true;
    // Three sides times three parts of the bevel path, without caps, make 9 surfaces.
    Extrude(nullptr, Drawn({NewPath("0 0 m 0 90 L 90 0 L 0 0 L z")}), 50, false,
            Drawn({NewPath("0 50 m 5 45 L 5 5 L 0 0 L")}), inward);
    ASSERT_EQ(Solid().surfaces.Count(), 9);
    // Tells rims from walls by their extent in depth. Of a depth of 50, a rim takes 5 and the wall
    // between takes 40; since the bevel is scaled with the depth, half the depth divides them at
    // each depth tried here.
    const auto isBevel = [this](const Surface3D& side) {
        return side.GetBounds().max.z - side.GetBounds().min.z < Size().z / 2;
    };
    const int32_t gold = table.AddForColor(ColorValue::Gray(0.3f)), blue = table.AddForColor(ColorValue::Gray(0.6f));
    for (Surface3D* side : Solid().surfaces)
        side->attrIndex = isBevel(*side) ? gold : blue;

    const struct {
        const char* what;
        const char* profile;
        float depth;
        // Three for each edge of the outline: 5 edges give 15, and the letter's 12 give 36. The
        // last two cases keep the letter's outline, so their count stays.
        int sides;
    } cases[] = {
        {"more sides", "0 0 m 10 95 L 50 99 L 90 80 L 80 10 L 0 0 L z", 50, 15},
        {"a letter with serifs",
         "0 0 m 0 3 L 10 5 L 10 85 L 0 87 L 0 90 L 30 90 L 30 87 L 20 85 L 20 5 L 30 3 L 30 0 L 0 0 L z", 50, 36},
        {"half as deep", nullptr, 25, 36},
        {"four times as deep", nullptr, 100, 36},
    };
    // Each case starts from the paint the one before left, so a single side that took the wrong
    // paint would go on into the later ones.
    for (const auto& c : cases) {
        Extrude(Top(), c.profile ? Drawn({NewPath(c.profile)}) : nullptr, c.depth, false, nullptr, inward);
        EXPECT_EQ(Solid().surfaces.Count(), c.sides) << c.what;
        for (const Surface3D* side : Solid().surfaces)
            EXPECT_EQ(side->attrIndex, isBevel(*side) ? gold : blue) << c.what;
    }
}

TEST_F(SolidCommandsTest, PaintAndLabelsOfWallsStayOnThemWhenABevelComesAndGoes)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 50, false);
    PaintEachSurface();
    ASSERT_EQ(Paints(), "1234");
    Map(Solid().surfaces[2], Drawn({NewSquare(20, 20)}));

    // The three parts of the bevel path give three rings of four surfaces. Each ring repeats the
    // walls' paint, and the label goes to the middle ring, which stands where the walls were:
    // surface 4 + 2 = 6.
    Extrude(Top(), nullptr, 50, false, Drawn({NewPath("0 50 m 5 45 L 5 5 L 0 0 L")}));
    EXPECT_EQ(Paints(), "123412341234");
    EXPECT_EQ(Solid().surfaces[6]->CountArt(0), 1);
    // Surface 0 belongs to the first ring. Its new paint must not come back with the walls, which
    // take theirs from the middle ring when the empty list removes the bevel.
    Solid().surfaces[0]->attrIndex = 5;
    Extrude(Top(), nullptr, 50, false, Drawn({}));
    EXPECT_EQ(Paints(), "1234");
    EXPECT_EQ(Solid().surfaces[2]->CountArt(0), 1);
}

TEST_F(SolidCommandsTest, SurfacesKeepTheNamesThatTheyWereGiven)
{
    Extrude(nullptr, Drawn({NewPath("0 0 m 0 9 L 9 9 L 9 0 L 0 0 L z")}), 5);
    // After the two caps the walls follow the path: left at 2, top at 3, right at 4, bottom at 5.
    Solid().surfaces[2]->SetName("left");
    Solid().surfaces[4]->SetName("right");
    const auto names = [this] {
        std::string all;
        for (const Surface3D* surface : Solid().surfaces) {
            const std::string name = surface->NameOrEmpty();
            // Other surfaces may have names too, so whatever is not one of the two given here is
            // written as a dash.
            all += name == "left" || name == "right" ? name + " " : "- ";
        }
        return all;
    };
    const struct {
        const char* what;
        const char* profile;
        float depth;
        bool hasCaps;
        // One mark for each surface. Without caps the names move two places forward, and in the
        // last case the new point splits the top, so "right" moves one place back.
        const char* names;
    } cases[] = {
        {"deeper", nullptr, 9, true, "- - left - right - "},
        {"open", nullptr, 9, false, "left - right - "},
        {"closed", nullptr, 9, true, "- - left - right - "},
        {"wider", "0 0 m 0 9 L 50 9 L 50 0 L 0 0 L z", 9, true, "- - left - right - "},
        {"another point", "0 0 m 0 9 L 5 12 L 50 9 L 50 0 L 0 0 L z", 9, true, "- - left - - right - "},
    };
    for (const auto& c : cases) {
        Extrude(Top(), c.profile ? Drawn({NewPath(c.profile)}) : nullptr, c.depth, c.hasCaps);
        EXPECT_EQ(names(), c.names) << c.what;
    }
}

// The art is 10 wide with its middle at 25, a quarter of the way along a side of 100. On a side of
// 200 a quarter is 50, and with its size kept it reaches from 45 to 55. The scale is 1 / 200 =
// 0.005.
TEST_F(SolidCommandsTest, MappedArtKeepsItsSizeAndItsPlaceInProportion)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 100);
    Map(Solid().surfaces[2], Drawn({NewSquare(20, 20)}));
    // Two walls now hold one and the same list. Fitting it once for each wall would move it twice,
    // and surface 2 would no longer read 45 to 55.
    Solid().surfaces[3]->SetArtB(Solid().surfaces[2]->artB[0], 0);
    Extrude(Top(), Drawn({NewSquare(0, 0, 200)}), 200);
    const Surface3D& side = *Solid().surfaces[2];
    EXPECT_EQ(BoundsOf(side.artB[0]), Rect2D(45, 45, 55, 55));
    EXPECT_EQ(BoundsOf(side.artC[0]), Rect2D(45, 45, 55, 55));
    EXPECT_EQ(side.mapScale, Point2D(0.005f, 0.005f));
    EXPECT_EQ(Solid().surfaces[3]->artC[0], nullptr);
}

TEST_F(SolidCommandsTest, OnlyTheWholeViewShowsArtOnAnObjectThatIsNotSelected)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 100);
    for (const bool isSelected : {true, false}) {
        // Done before the mapping, so the last command in the history is the mapping in both
        // rounds.
        if (!isSelected)
            window.DoCommand(window.NewDeselectCommand());
        Map(Solid().surfaces[2], Drawn({NewSquare(20, 20)}));
        // The flag must be set exactly when the object is not selected: EXPECT_NE compares it with
        // isSelected, so equal values fail.
        EXPECT_NE(window.history->UndoCommand()->TestFlags(kCmdRedrawView), isSelected);
    }
}

TEST_F(SolidCommandsTest, MappedArtThatComesToAMeshIsPlacedByItself)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100)}), 100);
    Map(Solid().surfaces[2], Drawn({NewSquare(20, 20)}));
    // The curve is the first piece of the path, so it becomes surface 2, the first after the caps,
    // in the place of the flat wall that had the art.
    Extrude(Top(), Drawn({NewPath("0 0 m 0 50 50 100 100 100 C 100 0 L 0 0 L z")}), 100);
    const Surface3D& side = *Solid().surfaces[2];
    ASSERT_TRUE(side.IsPatchMesh());
    EXPECT_LT(BoundsOf(side.artB[0]).x1, 5) << "it is in the mesh's parameters";
    EXPECT_EQ(side.mapScale, Point2D(1, 1)) << "a file does not keep it";
}

TEST_F(SolidCommandsTest, AWordStaysAsItWasArrangedWhenOnlyItsDepthChanges)
{
    // Four letters, each then changed in its own way: x-0 is raised, x-1 hidden and renamed, x-2
    // deleted, and a box that came from no letter is added.
    Extrude(nullptr, Drawn({NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0), NewSquare(60, 0)}), 5);
    GGroup& word = static_cast<GGroup&>(*Top());
    Object3D& moved = *word.children[0];
    moved.SetMatrix(moved.GetMatrix() * Translation({0, 50, 0}));
    word.children[1]->SetFlags(kObjectHidden);
    word.children[1]->SetName("dot");
    word.children.SetCursor(2);
    // The removed child belongs to the caller, so the test deletes it.
    delete word.RemoveChildAtCursor();
    ASSERT_EQ(word.AddNewChild(BuildBoxObject({}, {1, 2, 3}, 0)), 0);
    const BBox3D place = moved.Bounds();

    // With no new profile, the word's present children count and not the drawing: x-2 does not
    // come back, x-3 keeps its number, and the box is left as it is.
    Extrude(Top(), nullptr, 9);
    // Fetched from the scene again, so nothing below depends on the group still being the one that
    // word refers to.
    const GGroup& rebuilt = static_cast<GGroup&>(*Top());
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* dot*H x-3* *)*)*");
    EXPECT_EQ(rebuilt.children[0]->Bounds().min, place.min);
    // The nearest and farthest planes do not both move: the low end stays and the high one rises
    // by 9 - 5 = 4.
    EXPECT_NEAR(rebuilt.children[0]->Bounds().max.z - place.max.z, 4, 0.01);

    Extrude(Top(), Drawn({NewSquare(0, 0)}), 9);
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* *)*)*") << "a new profile is built as it is drawn, beside the box";
    Extrude(Top(), nullptr, 5);
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* *)*)*");
}

// Hidden and locked letters keep a depth of 5 both when only the depth changes and when a new
// profile comes with it. One undo takes back the whole second command, so the third letter returns
// to 9 and not to 5.
TEST_F(SolidCommandsTest, AHiddenOrLockedLetterStaysAsItIsWhenTheOthersGetAnotherDepth)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0)}), 5);
    static_cast<GGroup&>(*Top()).children[0]->SetFlags(kObjectHidden);
    static_cast<GGroup&>(*Top()).children[1]->SetFlags(kObjectLocked);
    const auto depths = [this] {
        std::string all;
        for (const Object3D* letter : static_cast<GGroup&>(*Top()).children)
            all += std::to_string(std::lround(letter->Bounds().max.z - letter->Bounds().min.z)) + " ";
        return all;
    };
    Extrude(Top(), nullptr, 9);
    EXPECT_EQ(depths(), "5 5 9 ");
    Extrude(Top(), Drawn({NewSquare(0, 0), NewSquare(20, 0), NewSquare(50, 0)}), 12);
    EXPECT_EQ(depths(), "5 5 12 ");
    EXPECT_EQ(DescribeScene(scene), "(x(x-0*H x-1*L x-2*)*)*");
    window.history->Undo();
    EXPECT_EQ(depths(), "5 5 9 ");
}

TEST_F(SolidCommandsTest, EachLetterKeepsItsPlaceAndPaintWhenOthersComeOrGo)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0)}), 5);
    // Looks the letter up at each call, because the children are others after a rebuild; a
    // reference kept across Extrude might not be valid.
    const auto letter = [this](int index) -> GObject& {
        return static_cast<GObject&>(*static_cast<GGroup&>(*Top()).children[index]);
    };
    letter(0).SetMatrix(letter(0).GetMatrix() * Translation({0, 50, 0}));
    letter(1).surfaces[0]->attrIndex = table.AddForColor(ColorValue::Gray(0.3f));
    const int32_t paint = letter(1).surfaces[0]->attrIndex;
    const float raised = letter(0).Bounds().min.y, line = letter(1).Bounds().min.y;

    Extrude(Top(), Drawn({NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0), NewSquare(60, 0)}), 5);
    // The raised letter stays 50 above the line, while the added one is placed by the two that
    // were not moved.
    EXPECT_EQ(letter(0).Bounds().min.y, raised);
    EXPECT_EQ(letter(3).Bounds().min.y, line) << "a new one stands with most of the others";
    // Without the first square the second becomes letter 0, so its paint has to follow the shape
    // and not the index.
    Extrude(Top(), Drawn({NewSquare(20, 0), NewSquare(40, 0), NewSquare(60, 0)}), 5);
    EXPECT_EQ(letter(0).surfaces[0]->attrIndex, paint);
    EXPECT_NE(letter(1).surfaces[0]->attrIndex, paint);
}

TEST_F(SolidCommandsTest, AShapeThatIsLeftAloneIsKnownWhateverElseIsInTheDrawing)
{
    for (const uint32_t other : {kArtMask, kArtGuide, kArtLocked, kArtHidden}) {
        // The frame runs from -9 to 99, around both squares, and stands first in the group.
        // Neither the bounds of the whole drawing nor the place in the list therefore tells the
        // squares apart.
        const auto drawn = [other](std::initializer_list<Art*> shapes) {
            ArtGroup* const group = NewGroup(shapes);
            group->children.Prepend(NewPath("-9 -9 m -9 99 L 99 99 L 99 -9 L -9 -9 L z", other));
            group->children.Append(NewPath("-9 -9 m")); // a click of the pen
            return Drawn({group});
        };
        Extrude(nullptr, drawn({NewSquare(0, 0, 40), NewSquare(60, 0)}), 5);
        Object3D& small = *static_cast<GGroup&>(*Top()).children[1];
        small.SetAttrIndex(&table, 3, false);
        Extrude(Top(), drawn({NewSquare(60, 0)}), 5);
        // One solid is left, with two caps and four walls. Six times 3 shows that it was known as
        // the small square; the larger one had no such paint.
        EXPECT_EQ(Paints(), "333333") << other;
    }
}

TEST_F(SolidCommandsTest, OfTwoShapesInOnePlaceEachIsKnown)
{
    // Its corners touch the middles of the square's sides, so both shapes have the same bounds,
    // from 0 to 40 each way. Bounds alone cannot tell them apart.
    const auto inFrame = [] { return NewPath("20 0 m 0 20 L 20 40 L 40 20 L 20 0 L z"); };
    Extrude(nullptr, Drawn({NewSquare(0, 0, 40), inFrame()}), 5);
    static_cast<GGroup&>(*Top()).children[1]->SetAttrIndex(&table, 3, false);
    Extrude(Top(), Drawn({inFrame()}), 5);
    EXPECT_EQ(Paints(), "333333");
}

TEST_F(SolidCommandsTest, FloorsInOnePlaceAreKnownWhenOneGetsAHoleOrLosesIt)
{
    const auto floors = [](int drilled) { // bit 0: the lowest
        List drawing(new ArtList);
        for (int i = 0; i < 3; i++) {
            ArtCompound* const floor = new ArtCompound;
            floor->AppendChild(NewSquare(0, 0, 100));
            // The shift is done before the mask: for 0b110 and i = 1 this gives 0b11 & 1, so the
            // second floor has a hole.
            if (drilled >> i & 1) {
                floor->AppendChild(NewSquare(30, 30, 40));
                // The inner square runs the other way round than the outer one, which makes it a
                // hole in the compound.
                static_cast<ArtPath*>(floor->children[1])->path.Reverse();
            }
            drawing->AppendNew(floor);
        }
        return drawing;
    };
    Extrude(nullptr, floors(0), 5);
    for (int i = 0; i < 3; i++)
        static_cast<GGroup&>(*Top()).children[i]->SetName(std::string(1, static_cast<char>('a' + i)).c_str());
    const struct {
        int drilled;
        const char* scene;
    } cases[] = {
        {0b010, "(x(a* b* c*)*)*"}, // b gets a hole
        {0b011, "(x(a* b* c*)*)*"}, // and a
        {0b001, "(x(a* b* c*)*)*"}, // b loses its hole
        {0b000, "(x(a* b* c*)*)*"}, // and a
        {0b100, "(x(a* b* c*)*)*"}, // c gets one
        {0b110, "(x(a* c* b*)*)*"}, // and b, which it brings to the front
        {0b111, "(x(c* b* a*)*)*"}, // and a, as well
    };
    // The cases build on each other, and each differs from the one before in one bit. Three floors
    // with one outline can be told apart only by their holes and their order, so a name given to
    // the wrong floor would stay wrong in the cases after it.
    for (const auto& c : cases) {
        Extrude(Top(), floors(c.drilled), 5);
        EXPECT_EQ(DescribeScene(scene), c.scene) << c.drilled;
    }
}

// Drilling moves the plate from the first place to the last. The name it was given goes with it,
// while the small squares are numbered by their new places, x-0 and x-1.
TEST_F(SolidCommandsTest, APlateIsKnownWhenAHoleHasBroughtItToTheFront)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 100), NewSquare(120, 0), NewSquare(140, 0)}), 5);
    static_cast<GGroup&>(*Top()).children[0]->SetName("plate");
    ArtCompound* const drilled = new ArtCompound;
    drilled->AppendChild(NewSquare(0, 0, 100));
    drilled->AppendChild(NewSquare(30, 30, 40));
    static_cast<ArtPath*>(drilled->children[1])->path.Reverse();
    Extrude(Top(), Drawn({NewSquare(120, 0), NewSquare(140, 0), drilled}), 5);
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* x-1* plate*)*)*");
}

// The profile turns from a square of four sides into a triangle within the same bounds. Four
// surfaces show that the locked solid was not built again, as the triangle would give three. The
// extra square keeps the result a group.
TEST_F(SolidCommandsTest, ALockedTurnedSolidStaysAsItIsWhenItsProfileChangesWithinItsBounds)
{
    const auto drawn = [](const char* profile) {
        return Drawn({NewPath("0 0 m 0 50 L", kArtGuide), NewPath(profile), NewSquare(60, 0)});
    };
    Revolve(nullptr, drawn("20 0 m 20 40 L 40 40 L 40 0 L 20 0 L z"), 360);
    static_cast<GGroup&>(*Top()).children[0]->SetFlags(kObjectLocked);
    Revolve(Top(), drawn("20 0 m 20 40 L 40 0 L 20 0 L z"), 360);
    EXPECT_EQ(static_cast<GObject*>(static_cast<GGroup&>(*Top()).children[0])->surfaces.Count(), 4);
}

TEST_F(SolidCommandsTest, LettersBehindOneThatIsTypedMoveOnAsTheyAre)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 8), NewSquare(10, 0, 12), NewSquare(25, 0, 9)}), 5);
    const auto letter = [this](int index) -> GObject& {
        return static_cast<GObject&>(*static_cast<GGroup&>(*Top()).children[index]);
    };
    Matrix4 tilt;
    tilt.RotateZ(30);
    // The turn is about the letter's own middle, so its centre stays, and the shift can be
    // measured from there.
    letter(1).SetMatrix(letter(1).GetMatrix() * About(letter(1).Bounds().GetCenter(), tilt));
    letter(1).surfaces[0]->attrIndex = table.AddForColor(ColorValue::Gray(0.3f));
    const int32_t paint = letter(1).surfaces[0]->attrIndex;
    const Vector3 place = letter(1).Bounds().GetCenter();

    // A letter of size 6 is put in front and the others move on by 7: 0 to 7, 10 to 17, 25 to 32.
    // The tilted one is therefore now letter 2.
    Extrude(Top(), Drawn({NewSquare(0, 0, 6), NewSquare(7, 0, 8), NewSquare(17, 0, 12), NewSquare(32, 0, 9)}), 5);
    EXPECT_LT((letter(2).Bounds().GetCenter() - place - Vector3(7, 0, 0)).Length(), 0.01);
    EXPECT_EQ(letter(2).surfaces[0]->attrIndex, paint);
    EXPECT_NE(letter(1).surfaces[0]->attrIndex, paint);

    // The same word at about half the size. The tilted square now has sides of 6, and turned by 30
    // degrees it is 6 * (0.866 + 0.5) = 8.196 wide. Its middle is at 9 + 3 = 12 and the next
    // letter begins at 16, which gives the 4 below.
    Extrude(Top(), Drawn({NewSquare(0, 0, 3), NewSquare(4, 0, 4), NewSquare(9, 0, 6), NewSquare(16, 0, 5)}), 5);
    const BBox3D tilted = letter(2).Bounds();
    EXPECT_NEAR(tilted.max.x - tilted.min.x, 6 * 1.366, 0.01) << "in another size";
    EXPECT_NEAR(letter(3).Bounds().min.x - tilted.GetCenter().x, 4, 0.01);
}

TEST_F(SolidCommandsTest, ALockedLetterMovesOnAsItIs)
{
    Extrude(nullptr, Drawn({NewSquare(0, 0, 8), NewSquare(10, 0, 12), NewSquare(25, 0, 9)}), 5);
    const auto letter = [this](int index) -> GObject& {
        return static_cast<GObject&>(*static_cast<GGroup&>(*Top()).children[index]);
    };
    letter(1).SetMatrix(letter(1).GetMatrix() * Translation({0, 50, 0}));
    letter(1).surfaces[0]->attrIndex = table.AddForColor(ColorValue::Gray(0.3f));
    letter(1).SetFlags(kObjectLocked);
    const BBox3D place = letter(1).Bounds();
    const int32_t paint = letter(1).surfaces[0]->attrIndex;

    // The second round has the same profile as the first, so the locked letter must still be 7
    // from where it began, not 14.
    for (const float depth : {9, 12}) { // of the others
        Extrude(Top(), Drawn({NewSquare(0, 0, 6), NewSquare(7, 0, 8), NewSquare(17, 0, 12), NewSquare(32, 0, 9)}),
                depth);
        EXPECT_EQ(DescribeScene(scene), "(x(x-0* x-1* x-2*L x-3*)*)*");
        EXPECT_LT((letter(2).Bounds().min - place.min - Vector3(7, 0, 0)).Length(), 0.01);
        // Both corners move by the same amount, so the letter has kept its size, its depth of 5
        // and its raised place, while the letter behind it takes the new depth.
        EXPECT_LT((letter(2).Bounds().max - place.max - Vector3(7, 0, 0)).Length(), 0.01);
        EXPECT_EQ(letter(2).surfaces[0]->attrIndex, paint);
        EXPECT_NEAR(letter(3).Bounds().max.z - letter(3).Bounds().min.z, depth, 0.01);
    }
    // The four known letters now begin 9 further left than in the loop, at 8 instead of 17 for the
    // locked one. It first stood at 10, hence the -2 below.
    Extrude(Top(),
            Drawn({NewSquare(-9, 0, 6), NewSquare(-2, 0, 8), NewSquare(8, 0, 12), NewSquare(23, 0, 9),
                   NewSquare(35, 0, 20)}),
            9);
    EXPECT_EQ(DescribeScene(scene), "(x(x-0* x-1* x-2*L x-3* x-4*)*)*") << "with another behind it";
    EXPECT_LT((letter(2).Bounds().min - place.min - Vector3(-2, 0, 0)).Length(), 0.01);
}

TEST_F(SolidCommandsTest, EachLetterTakesThePaintOfTheOneWhosePlaceItHasInTheWord)
{
    // Each digit in paints is the number of the old letter whose paint the new one has. In the
    // first case the a at 14 becomes an i of two shapes, both at 14, so both take paint 2:
    // "12234". In "500, made 1500" the old letters move on by 10 and the new 1, with none before
    // it, takes the paint of the first: "1123".
    const struct {
        const char* what;
        std::vector<Point2D> before, after; // where each letter begins, and its size
        const char* paints;
    } cases[] = {
        {"Ball, corrected to Bill",
         {{0, 12}, {14, 9}, {25, 4}, {31, 4}},
         {{0, 12}, {14, 3}, {14, 2}, {20, 4}, {26, 4}},
         "12234"},
        {"in a font that begins an i with its dot",
         {{0, 12}, {14, 9}, {25, 4}, {31, 4}},
         {{0, 12}, {14, 2}, {14, 3}, {20, 4}, {26, 4}},
         "12234"},
        {"HOTEL, made MOELS",
         {{0, 8}, {10, 9}, {20, 6}, {27, 7}, {35, 5}},
         {{0, 10}, {12, 9}, {22, 7}, {30, 5}, {36, 4}},
         "12455"},
        {"without its last, in another size",
         {{0, 8}, {10, 12}, {25, 9}, {36, 6}},
         {{0, 16}, {20, 24}, {50, 18}},
         "123"},
        {"moved, with another at its end",
         {{0, 8}, {10, 9}, {20, 8}, {30, 9}},
         {{-15, 8}, {-5, 9}, {5, 8}, {15, 9}, {25, 20}},
         "12344"},
        {"without its last", {{0, 8}, {10, 12}, {25, 9}}, {{7, 8}, {17, 12}}, "12"},
        {"moved, with another in its middle",
         {{0, 8}, {10, 12}, {25, 9}},
         {{-4, 8}, {6, 12}, {20, 7}, {29, 9}},
         "1223"},
        {"moved, its last one changed, another behind",
         {{0, 8}, {10, 12}, {25, 9}},
         {{-7, 8}, {3, 12}, {18, 5}, {30, 6}},
         "1233"},
        {"500, made 1500", {{0, 8}, {10, 9}, {20, 9}}, {{0, 5}, {10, 8}, {20, 9}, {30, 9}}, "1123"},
        {"500, made 5200", {{0, 8}, {10, 9}, {20, 9}}, {{0, 8}, {10, 7}, {20, 9}, {30, 9}}, "1123"},
        {"equal ones, the first deleted", {{0, 8}, {10, 8}, {20, 8}}, {{10, 8}, {20, 8}}, "23"},
        {"and another at their end", {{0, 8}, {10, 8}, {20, 8}}, {{10, 8}, {20, 8}, {30, 8}}, "233"},
        {"the first moved, and another at their end",
         {{0, 8}, {10, 8}, {20, 8}, {30, 8}},
         {{-3, 8}, {10, 8}, {20, 8}, {30, 8}, {40, 8}},
         "12344"},
        {"a chart with new figures, and one more",
         {{0, 4}, {10, 6}, {20, 8}, {30, 5}},
         {{0, 4.5f}, {10, 7}, {20, 7.5f}, {30, 5.5f}, {40, 6.5f}},
         "12344"},
        {"a month later", {{0, 4}, {10, 6}, {20, 8}, {30, 5}}, {{0, 6}, {10, 8}, {20, 5}, {30, 7}}, "2344"},
        {"one brought to the front, another changed",
         {{0, 4}, {10, 6}, {20, 8}, {30, 5}},
         {{10, 6}, {20, 7}, {30, 5}, {0, 4}},
         "2341"},
    };
    const auto drawn = [](const std::vector<Point2D>& letters) {
        List profile = Drawn({});
        for (const Point2D& letter : letters)
            profile->AppendNew(NewSquare(letter.x, 0, letter.y));
        return profile;
    };
    for (const auto& c : cases) {
        Extrude(nullptr, drawn(c.before), 5);
        int32_t paint = 0;
        // The colours are the same in each case, and the table gives a known colour its old index,
        // so the numbers are 1 to 5 again and stay single digits.
        for (Object3D* letter : static_cast<GGroup&>(*Top()).children)
            letter->SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(0.1f * ++paint)), false);
        Extrude(Top(), drawn(c.after), 5);
        std::string paints;
        for (Object3D* letter : static_cast<GGroup&>(*Top()).children)
            paints += std::to_string(static_cast<GObject*>(letter)->surfaces[0]->attrIndex);
        EXPECT_EQ(paints, c.paints) << c.what;
    }
}

TEST_F(SolidCommandsTest, ABarWithAnotherValueKeepsItsPaintAndItsNameAndStaysHiddenOrLocked)
{
    // The values are chosen so that bars far apart come close in height once they change; place
    // has to decide, not height.
    const std::vector<Point2D> before = {{0, 80}, {1, 140}, {2, 60}, {3, 200}, {5, 90}, {6, 170}}; // places and values
    const struct {
        // In the second case Celle at 2 goes and a bar at 4 comes. It has no old one in its place,
        // so it takes the paint of its neighbour Dahme, 4, and the new name x-3. In the third, the
        // new bar has Celle's old 60 and Gera has Dahme's old 200, yet no name moves.
        const char* what;
        std::vector<Point2D> after;
        const char *paints, *names;
    } cases[] = {
        {"one value",
         {{0, 80}, {1, 140}, {2, 60}, {3, 210}, {5, 90}, {6, 170}},
         "123456",
         "x(Adorf* Berg*H Celle* Dahme* Forst*L Gera*)*"},
        {"all values, one goes, another comes",
         {{0, 95}, {1, 120}, {3, 210}, {4, 66}, {5, 130}, {6, 150}},
         "124456",
         "x(Adorf* Berg*H Dahme* x-3* Forst*L Gera*)*"},
        {"two of them now as others were",
         {{0, 95}, {1, 120}, {3, 190}, {4, 60}, {5, 130}, {6, 200}},
         "124456",
         "x(Adorf* Berg*H Dahme* x-3* Forst*L Gera*)*"},
        {"another in the place of a hidden one that has gone",
         {{0, 95}, {1.5f, 120}, {2, 75}, {3, 190}, {5, 130}, {6, 200}},
         "123456",
         "x(Adorf* x-1* Celle* Dahme* Forst*L Gera*)*"},
    };
    // With -1 the bars reach from 0 downwards, so the edge they share is the opposite one, and it
    // is this edge that keeps its place when a value changes.
    for (const float up : {1, -1}) // or hanging from their line
        for (const auto& c : cases) {
            const auto drawn = [=](const std::vector<Point2D>& bars) {
                List profile = Drawn({});
                for (const Point2D& bar : bars) {
                    ArtPath* const path = new ArtPath;
                    // Places are 50 apart and bars 30 wide, so place 1.5 is 75 to 105. Taking the
                    // smaller and larger of 0 and the value keeps the rectangle's corners in order
                    // for both directions.
                    path->SetRectangle(50 * bar.x, std::min(0.f, up * bar.y), 50 * bar.x + 30,
                                       std::max(0.f, up * bar.y));
                    profile->AppendNew(path);
                }
                return profile;
            };
            Extrude(nullptr, drawn(before), 5);
            const char* const names[] = {"Adorf", "Berg", "Celle", "Dahme", "Forst", "Gera"};
            int32_t number = 0;
            for (Object3D* bar : static_cast<GGroup&>(*Top()).children) {
                bar->SetName(names[number]);
                bar->SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(0.1f * ++number)), false);
            }
            // The second bar, Berg, is hidden and the fifth, Forst, locked; in names they show as
            // H and L.
            static_cast<GGroup&>(*Top()).children[1]->SetFlags(kObjectHidden);
            static_cast<GGroup&>(*Top()).children[4]->SetFlags(kObjectLocked);
            Extrude(Top(), drawn(c.after), 5);
            std::string paints;
            for (Object3D* bar : static_cast<GGroup&>(*Top()).children)
                paints += std::to_string(static_cast<GObject*>(bar)->surfaces[0]->attrIndex);
            EXPECT_EQ(paints, c.paints) << c.what;
            EXPECT_EQ(DescribeScene(*Top()), c.names) << c.what;
        }
}

// The united shape covers 0 to 35 by 0 to 15, the bounds of the first two squares together.
// Whichever of them had the label, it must go to the united solid, now at index 0, and not to the
// square that was left alone.
TEST_F(SolidCommandsTest, ALabelStaysWhenItsShapeIsUnitedWithAnother)
{
    const char* const united = "0 0 m 0 15 L 35 15 L 35 0 L 0 0 L z";
    for (const int32_t labelled : {0, 1}) {
        Extrude(nullptr, Drawn({NewSquare(0, 0), NewSquare(20, 0, 15), NewSquare(50, 0)}), 5);
        // Reads the cap at index 1, and looks it up again at each call, as the solids are others
        // after the rebuild.
        const auto front = [this](int32_t index) {
            return static_cast<GObject*>(static_cast<GGroup&>(*Top()).children[index])->surfaces[1];
        };
        ArtList* const label = NewArtList({NewSquare(0, 0)});
        front(labelled)->SetArtB(label, 0);
        // Gives up the test's own hold on the list; the surface keeps the art.
        label->Release();
        Extrude(Top(), Drawn({NewPath(united), NewSquare(50, 0)}), 5);
        EXPECT_EQ(front(0)->CountArt(0), 1) << labelled;
        EXPECT_EQ(front(1)->CountArt(0), 0) << labelled;
    }
}

TEST_F(SolidCommandsTest, AProfileThatCrossesItselfCanBeGivenUp)
{
    // Answers no when asked whether to go on with an outline that crosses itself; the command is
    // then refused and leaves the scene empty.
    surroundings.confirms = false;
    EXPECT_EQ(Extrude(nullptr, Drawn({NewPath("0 0 m 40 30 L 40 0 L 0 20 L 0 0 L z", kArtFilled)}), 5),
              kCommandRefused);
    EXPECT_TRUE(scene.children.IsEmpty());
}

// --- Revolution

TEST_F(SolidCommandsTest, TheAxisIsTheLeftEdgeAndStaysWhenTheAngleChanges)
{
    // No guide is drawn, so the left edge at 30 becomes the axis. A square of 10 turned all the
    // way about its own edge is 20 wide.
    Revolve(nullptr, Drawn({NewSquare(30, 0)}), 180);
    Revolve(Top(), nullptr, 360);
    EXPECT_NEAR(Size().x, 20, 0.5);
    EXPECT_EQ(static_cast<ArtExtension&>(*Top()->extension).axisX, 30);
    EXPECT_EQ(surroundings.windows, "r to r; closed r; ");
}

// No seam lies exactly on the outline, and yet the solid's own axes are those of the scene.
TEST_F(SolidCommandsTest, TheSeamIsTurnedInTheSolidItself)
{
    const auto seam = [this] { // degrees before the plane of the profile
        const auto isMesh = [](const Surface3D* surface) { return surface->IsPatchMesh(); };
        // The first star takes the pointer from the iterator and the second the surface from the
        // pointer. There has to be a mesh among the surfaces, which a turned square has.
        const Surface3D& side = **std::ranges::find_if(Solid().surfaces, isMesh);
        const Vector3& start = static_cast<const PatMesh&>(side).Patches()[0]->ControlPoint(0, 0);
        // The angle about the upright axis of the mesh's first corner, rounded to a tenth of a
        // degree so that the cases can be compared exactly. The corner must not lie on the axis,
        // where the angle has no meaning.
        return std::round(10 * ToDegrees(std::atan2(-start.z, start.x))) / 10;
    };
    // True when the matrix is nothing but its own translation, so the turn of the seam is in the
    // points and not in the matrix.
    const auto isUpright = [this] {
        const Matrix4 matrix = Top()->GetMatrix();
        return matrix == Translation({matrix.m[12], matrix.m[13], matrix.m[14]});
    };
    // A new whole turn starts its seam at 1 degree, and a new part of a turn at 0.2. Rebuilding
    // keeps what the solid began with, whatever the new angle, since Revolve copies the old
    // settings.
    const struct {
        const char* what;
        bool isNew;
        float angle;
        double seam;
    } cases[] = {
        {"a whole turn", true, 360, 1},
        {"cut open, it stays where it is", false, 90, 1},
        {"a part of a turn", true, 90, 0.2},
        {"closed", false, 360, 0.2},
    };
    for (const auto& c : cases) {
        Revolve(c.isNew ? nullptr : Top(), c.isNew ? Drawn({NewSquare(30, 0)}) : nullptr, c.angle);
        EXPECT_EQ(seam(), c.seam) << c.what;
        EXPECT_TRUE(isUpright()) << c.what;
    }

    // The opposite arrangement: the seam is at 0 in the points and the matrix has the turn of 1
    // degree. A rebuild must leave both, or the solid would turn by a degree when edited.
    static_cast<ArtExtension&>(*Top()->extension).seamTurn = 0; // as in documents of earlier versions
    Matrix4 turn;
    turn.RotateY(1);
    Top()->SetMatrix(turn * Top()->GetMatrix());
    const Matrix4 before = Top()->GetMatrix();
    Revolve(Top(), nullptr, 90);
    EXPECT_EQ(seam(), 0);
    EXPECT_EQ(Top()->GetMatrix(), before);
}

TEST_F(SolidCommandsTest, AStrokedGuideGivesTheAxisAndItsTilt)
{
    // The same line drawn from either end. Turned about it, the rod's corner 2 -1 also reaches -1
    // 2, so x runs from -1 to 42, which is 43. That corner is 2.12 from the axis, so the rod is
    // about 4.2 thick in z, well below 6.
    for (const char* guide : {"0 0 m 40 40 L", "40 40 m 0 0 L"}) {
        // A thin rod along the axis, which a wrong tilt would make a wide disc or cone.
        Revolve(nullptr, Drawn({Stroked(NewPath(guide, kArtGuide)), NewPath("1 0 m 41 40 L 42 39 L 2 -1 L 1 0 L z")}),
                360);
        EXPECT_EQ(Top()->GetType(), kTypeGObject);
        EXPECT_NEAR(Size().x, 43, 2);
        EXPECT_NEAR(Size().y, 43, 2);
        EXPECT_LT(Size().z, 6);
    }
    // The guide is stroked, but it only gives the axis, so no alert about outlined strokes may
    // come.
    EXPECT_TRUE(surroundings.alerts.empty());
}

// A part of a turn begins with a face where the profile was drawn.
TEST_F(SolidCommandsTest, AboutASlantedAxisWhatIsDrawnStaysInItsPlace)
{
    const struct {
        const char* what;
        const char *axis, *profile;
        float angle;
        BBox3D face; // from halfway along the first axis
    } cases[] = {
        {"new", "0 0 m 20 40 L", "30 0 m 50 0 L 50 20 L 30 20 L 30 0 L z", 90, {{20, 0, 0}, {40, 20, 0}}},
        {"another angle", nullptr, nullptr, 200, {{20, 0, 0}, {40, 20, 0}}},
        {"another profile", "0 0 m 20 40 L", "30 0 m 70 0 L 70 20 L 30 20 L 30 0 L z", 200, {{20, 0, 0}, {60, 20, 0}}},
        {"a longer axis", "-20 -40 m 20 40 L", "30 0 m 70 0 L 70 20 L 30 20 L 30 0 L z", 90, {{20, 0, 0}, {60, 20, 0}}},
        {"another angle again", nullptr, nullptr, 120, {{20, 0, 0}, {60, 20, 0}}},
    };
    // Empty until the first solid is built, which also tells the loop to make a new one.
    std::optional<Matrix4> matrix;
    for (const auto& c : cases) {
        Revolve(matrix ? Top() : nullptr, c.profile ? Drawn({NewPath(c.axis, kArtGuide), NewPath(c.profile)}) : nullptr,
                c.angle);
        const auto isFace = [&](const Surface3D* surface) { // but for the turn of the seam
            // The corner drawn at 70 0 is about 62.6 from the axis, and a seam turn of 0.2 degrees
            // moves it by about 0.22, just within this limit.
            return surface->GetBounds().EqualWithin(c.face, 0.25);
        };
        EXPECT_TRUE(std::ranges::any_of(Solid().surfaces, isFace)) << c.what;
        // The first round has no matrix to compare with, so it compares the object with itself.
        EXPECT_EQ(Top()->GetMatrix(), matrix.value_or(Top()->GetMatrix())) << c.what;
        matrix = Top()->GetMatrix();
    }
}

TEST_F(SolidCommandsTest, ASolidFarFromTheMiddleOfThePageLiesInItsPlane)
{
    std::optional<float> depth;
    // An upright axis near the middle, one far from it and a slanted one. The square stays in one
    // place, so its distance from the axis changes widely, and still the solid's middle keeps its
    // depth.
    for (const char* axis : {"0 0 m 0 50 L", "300 0 m 300 50 L", "300 0 m 330 50 L"}) {
        Revolve(nullptr, Drawn({NewPath(axis, kArtGuide), NewSquare(340, 0)}), 360);
        const float middle = Top()->Bounds().GetCenter().z;
        // The first axis sets the depth, and the others are measured against the round before.
        EXPECT_NEAR(middle, depth.value_or(middle), 0.05) << axis;
        depth = middle;
    }
}

// The axis at x = 5 cuts through the ring, which reaches from 0 to 10. The compound is refused as
// a whole, with an alert, and nothing is added.
TEST_F(SolidCommandsTest, ACompoundAcrossTheAxisIsRefused)
{
    ArtCompound* const ring = new ArtCompound;
    ring->AppendChild(NewSquare(0, 0));
    ring->AppendChild(NewSquare(2, 2, 6));
    static_cast<ArtPath*>(ring->children[1])->path.Reverse();
    EXPECT_EQ(Revolve(nullptr, Drawn({NewPath("5 0 m 5 20 L", kArtGuide), ring}), 360), kCommandRefused);
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorProfileUnusable});
    EXPECT_TRUE(scene.children.IsEmpty());
}

TEST_F(SolidCommandsTest, AnOpenSolidShowsItsInsideWhateverIsRevolvedBeforeIt)
{
    // The square encloses its solid from all sides, so its faces show on one side only. The open
    // line makes a bare shell whose inside can be seen. Each has to get its own flag, although
    // both come from one command.
    Revolve(nullptr, Drawn({NewPath("0 0 m 0 50 L", kArtGuide), NewSquare(20, 0), NewPath("20 20 m 30 50 L")}), 360,
            false);
    const auto flagsOf = [this](const char* name) {
        return static_cast<GObject*>(scene.FindByName(name))->surfaces[0]->flags;
    };
    EXPECT_TRUE(flagsOf("r-0") & kSurfaceSingleSided);
    EXPECT_TRUE(flagsOf("r-1") & kSurfaceDoubleSided);
}

TEST_F(SolidCommandsTest, ArtOnAMeshStaysInPlaceWhenTheMeshIsBuiltAgain)
{
    Revolve(nullptr, Drawn({NewPath("0 0 m 0 50 L", kArtGuide), NewPath("20 0 m 20 50 L")}), 360);
    const auto mesh = [this] {
        return *std::find_if(Solid().surfaces.begin(), Solid().surfaces.end(),
                             [](Surface3D* s) { return s->IsPatchMesh(); });
    };
    // The square of 10 at 20 20 is turned into the mesh's parameters when it is mapped. The
    // rebuild must not convert it a second time.
    Map(mesh(), Drawn({NewSquare(20, 20)}));
    const Rect2D before = BoundsOf(mesh()->artB[0]);
    EXPECT_LT(before.x1, 5) << "it is in the mesh's parameters";
    Revolve(Top(), nullptr, 360);
    EXPECT_LT((BoundsOf(mesh()->artB[0]).MaxCorner() - before.MaxCorner()).Length(), 0.02);
}

// A whole turn of a square has four surfaces and no cut faces. Cut to 200 degrees it gets two,
// which stand first and take paint 1, so the label moves from surface 1 to 3 and back to 1 when
// the turn is closed.
TEST_F(SolidCommandsTest, PaintAndLabelsStayWhereTheyAreWhenAWholeTurnIsCutAndClosedAgain)
{
    Revolve(nullptr, Drawn({NewPath("0 0 m 0 50 L", kArtGuide), NewSquare(20, 0)}), 360);
    PaintEachSurface();
    Map(Solid().surfaces[1], Drawn({NewSquare(20, 20)}));
    Revolve(Top(), nullptr, 200);
    EXPECT_EQ(Paints(), "111234") << "two cut faces come first";
    EXPECT_EQ(Solid().surfaces[3]->CountArt(0), 1);
    Revolve(Top(), nullptr, 360);
    EXPECT_EQ(Paints(), "1234");
    EXPECT_EQ(Solid().surfaces[1]->CountArt(0), 1);
}

TEST_F(SolidCommandsTest, PaintAndLabelsStayWhereTheyAreWhenTheProfileGetsOrLosesAPoint)
{
    const auto vase = [](const char* path) { return Drawn({NewPath("0 0 m 0 50 L", kArtGuide), NewPath(path)}); };
    // Four sides between five points, built open, so that indexes count sides alone. The later
    // calls keep it open, since the settings are copied.
    Revolve(nullptr, vase("20 0 m 30 10 L 30 40 L 10 50 L 10 70 L"), 360, false);
    PaintEachSurface();
    ASSERT_EQ(Paints(), "1234");
    Map(Solid().surfaces[1], Drawn({NewSquare(20, 20)}));

    // The point 28 3 splits the first side, and both halves keep paint 1; the label on the second
    // side moves to index 2.
    Revolve(Top(), vase("20 0 m 28 3 L 30 10 L 30 40 L 10 50 L 10 70 L"), 360, false);
    EXPECT_EQ(Paints(), "11234");
    EXPECT_EQ(Solid().surfaces[2]->CountArt(0), 1);
    // Now 30 20 splits the straight side from 30 10 to 30 40, so 2 appears twice.
    Revolve(Top(), vase("20 0 m 28 3 L 30 10 L 30 20 L 30 40 L 10 50 L 10 70 L"), 360, false);
    EXPECT_EQ(Paints(), "112234");
    // With 30 10 and 30 20 gone, one side runs from 28 3 to 30 40 in place of three. It takes
    // paint 2 and the label, and the four sides have the first order again.
    Revolve(Top(), vase("20 0 m 28 3 L 30 40 L 10 50 L 10 70 L"), 360, false);
    EXPECT_EQ(Paints(), "1234");
    EXPECT_EQ(Solid().surfaces[1]->CountArt(0), 1) << "it is left to the side that took the place of its own";
}

// --- Primitives, mapping and placed artwork

TEST_F(SolidCommandsTest, APrimitiveIsNeverPaintedWithFixedBlends)
{
    // Sets fixed blends on the entry that is there at the start, so that the new box could inherit
    // them.
    table.Edit(0).SetBlends(8);
    window.DoCommand(new CreateBoxCommand(nullptr, scene, Box({10, 20, 30})));
    EXPECT_EQ(DescribeScene(scene), "(n1.1*)*");
    // The box gets an entry of its own with -1 blends, which becomes the current one at index 1.
    // Undo takes this entry out again, and the table is back to one.
    EXPECT_EQ(table[Solid().surfaces[5]->attrIndex].GetBlends(), -1);
    EXPECT_EQ(table.currentIndex, 1);
    window.history->Undo();
    EXPECT_EQ(table.Count(), 1);
}

TEST_F(SolidCommandsTest, ArtIsWrappedAroundABoxAndStaysWhenThatIsEdited)
{
    window.DoCommand(new CreateBoxCommand(nullptr, scene, Box({10, 10, 10}), nullptr, "old"));
    // Moved after it was built, so that the edit below has to keep the place: in x, 7 + 10 / 2 =
    // 12, and in y and z half of 20 and 30.
    Top()->Translate({7, 0, 0}, false);
    Map(nullptr, Drawn({NewSquare(0, 0)}));
    window.DoCommand(new CreateBoxCommand(nullptr, scene, Box({10, 20, 30}), Top(), "new"));
    EXPECT_EQ(Top()->Bounds().max, Vector3(12, 10, 15));
    EXPECT_TRUE(Top()->flags & kObjectSharesArt);
    // The art's layout around the box: four faces side by side, each 10 further along, and the
    // last two above and below the second. These offsets and the scale of 1 / 10 come from the
    // rectangles used in Map and stay although the box now measures 10 by 20 by 30.
    const Point2D offsets[] = {{0, -10}, {-10, -10}, {-20, -10}, {-30, -10}, {-10, -20}, {-10, 0}};
    for (int32_t i = 0; i < 6; i++) {
        EXPECT_EQ(Solid().surfaces[i]->mapOffset, offsets[i]);
        EXPECT_EQ(Solid().surfaces[i]->mapScale, Point2D(0.1f, 0.1f));
        EXPECT_EQ(Solid().surfaces[i]->CountArt(0), 1);
    }
    // Undo moves the window back from the new object to the old one and closes the new one's, the
    // reverse of what the edit did.
    window.history->Undo();
    EXPECT_EQ(surroundings.windows, "old to new; closed old; new to old; closed new; ");
    Map(nullptr, nullptr);
    EXPECT_EQ(Solid().surfaces[0]->GetEffectiveArt(0), nullptr);
}

// In older documents the frames of its ends are turned.
TEST_F(SolidCommandsTest, ArtOnTheEndOfACylinderStaysWhereItWasWhenThatIsEdited)
{
    window.DoCommand(new CreateCylinderCommand(nullptr, scene, Box({10, 10, 10})));
    // Gives the end a frame turned by 45 degrees, unlike what a new cylinder would get, so a
    // rebuild that simply made a fresh frame would show.
    static_cast<Region3D&>(*Solid().surfaces[0]).SetFrame({-5, 5, 0}, {0, 5, 5}, {0, 5, -5});
    window.DoCommand(new CreateCylinderCommand(nullptr, scene, Box({20, 40, 60}), Top()));
    const MapFrame& frame = static_cast<Region3D&>(*Solid().surfaces[0]).frame;
    // The box grows by 2, 4 and 6 along x, y and z, and each vector of the frame is stretched the
    // same way: -5 5 0 becomes -10 20 0, and 0 5 5 becomes 0 20 30.
    EXPECT_LT((frame.origin - Vector3(-10, 20, 0)).Length(), 0.01);
    EXPECT_LT((frame.up - Vector3(0, 20, 30)).Length(), 0.01);
    EXPECT_LT((frame.across - Vector3(0, 20, -30)).Length(), 0.01);
}

// A stroke of 6 adds 3 at each end of a line of 40, so 46, and the flat line gets a height of 6
// from its stroke alone.
TEST_F(SolidCommandsTest, PlacedArtHasRoomForItsStrokes)
{
    auto* const line = new ArtPath({0, 0});
    line->path.AppendNew(new LineSegment2D({40, 0}));
    window.DoCommand(new CommitArtGObjectCommand(scene, nullptr, Drawn({Stroked(line, 6)}), {}, "line"));
    EXPECT_NEAR(Size().x, 46, 0.01) << "with its round ends";
    EXPECT_NEAR(Size().y, 6, 0.01);
}

// When all the art is hidden, the hiding passes to the object and the items inside are shown
// again. Showing the object then shows its art; otherwise it would come back empty.
TEST_F(SolidCommandsTest, ArtThatWasAllHiddenShowsAgainWithItsObject)
{
    List art = Drawn({NewSquare(0, 0), NewSquare(20, 0)});
    for (Art* item : *art)
        item->SetFlags(kArtHidden);
    window.DoCommand(new CommitArtGObjectCommand(scene, nullptr, std::move(art), {}, "art"));
    EXPECT_TRUE(Top()->IsHidden());
    EXPECT_EQ(Describe(*static_cast<ArtGObject&>(*Top()).GetArt()), "0,0 20,0");
}

TEST_F(SolidCommandsTest, PlacedArtKeepsWhatWasDrawnBesideItsOutlines)
{
    Art* const marked = Stroked(NewSquare(20, 0));
    // One item is marked and locked. The lock passes to the placed object, which shows as L below.
    marked->SetFlags(kArtBecomesOutline | kArtLocked);
    window.DoCommand(
        new CommitArtGObjectCommand(scene, nullptr, Drawn({Stroked(NewSquare(0, 0)), marked}), {1, 2, 3}, "art"));
    ArtGObject& placed = static_cast<ArtGObject&>(*Top());
    EXPECT_EQ(DescribeScene(scene), "(art*L)*L");
    // The source and the art shown in its place are kept as separate lists, and their counts
    // differ, so one cannot stand in for the other.
    EXPECT_EQ(placed.sourceArt->Count(), 3);
    EXPECT_EQ(placed.replacementArt->Count(), 2);
    EXPECT_EQ(placed.Bounds().GetCenter(), Vector3(1, 2, 3));
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorStrokesOutlined});

    // The object is edited in place, so placed stays valid here. The new art has no stroke, so the
    // replacement list goes, and the lock goes with the art that brought it.
    window.DoCommand(new CommitArtGObjectCommand(scene, &placed, Drawn({NewSquare(0, 0)}), {}, ""));
    EXPECT_EQ(placed.replacementArt, nullptr);
    EXPECT_FALSE(placed.IsLocked());
    // Null art removes the object, so placed must not be used after this.
    window.DoCommand(new CommitArtGObjectCommand(scene, &placed, nullptr, {}, ""));
    EXPECT_TRUE(scene.children.IsEmpty());
}

} // namespace
