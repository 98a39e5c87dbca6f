/*
 * Checks how objects and shapes are moved and turned to line up, first in a scene of cubes and
 * then in flat artwork. Plain alignment brings centres together, while the commands along an axis
 * work on one selected face or edge of each object. The free ones meet at a common mean, unless
 * something locked is selected, which stays and draws the others to it. The expected numbers
 * follow from cubes with an edge of 100 and squares of 10.
 */
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Art/Groups/ShownBounds.h"

#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "Resources/StringIds.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// The values serve as indices into the surfaces of a cube, so their order has to match the order
// in which the cube keeps its faces.
enum CubeFace { kLeastZ, kGreatestZ, kLeastX, kGreatestX };

// Turned objects carry rounding errors, so points within 0.01 of each other pass. A failure prints
// the first one, which is the measured value.
testing::AssertionResult IsNear(const Vector3& a, const Vector3& b)
{
    return (a - b).Length() < 0.01 ? testing::AssertionSuccess()
                                   : testing::AssertionFailure() << a.x << " " << a.y << " " << a.z;
}

class AlignCommandsTest : public testing::Test {
protected:
    GObject& Solid(const char* name) { return static_cast<GObject&>(*scene.FindByName(name)); }
    Vector3 CentreOf(const char* name) { return Solid(name).Bounds().GetCenter(); }
    // The surface gives its normal in the solid's own space. The matrix turns it into the scene's,
    // where an alignment shows.
    Vector3 NormalOf(const char* name, CubeFace face)
    {
        return TransformVector3(static_cast<FlatSurface*>(Solid(name).surfaces[face])->GetNormal(), Solid(name).matrix);
    }
    // Adds to what is selected already, so that calls for different solids build up a selection.
    // The solid and its parents are told before it is recorded.
    void SelectFace(const char* name, CubeFace face)
    {
        Solid(name).surfaces[face]->Select(1, 0);
        Solid(name).surfaces[face]->ChildSelectionChanged(0, nullptr);
        window.RecordSelection();
    }

    TestSurroundings surroundings;
    TestWindow window{NewScene({NewCube("a"), NewCube("b", {300, 30, 0}),
                                NewGroup3D("g", {NewCube("c", {0, 900, 0}), NewCube("d", {0, 0, 600})})})};
    Scene3D& scene = *window.scene;
};

TEST_F(AlignCommandsTest, CentresMeetAtTheirMeanOrAtWhatIsLocked)
{
    window.SelectObjects("a");
    EXPECT_EQ(window.DoCommand(new AlignCommand(scene)), kCommandRefused);
    EXPECT_EQ(surroundings.alerts, std::vector<int>{kErrorAlignNeedsFaces});

    window.SelectObjects("a b");
    window.DoCommand(new AlignCommand(scene));
    // The centres were 0, 0, 0 and 300, 30, 0, so both go to half of that. With b locked below, a
    // makes the whole way.
    EXPECT_EQ(CentreOf("a"), Vector3(150, 15, 0));
    window.history->Undo();
    FlagNamed(scene, "b", kObjectLocked);
    window.DoCommand(new AlignCommand(scene));
    EXPECT_EQ(CentreOf("a"), Vector3(300, 30, 0));
}

TEST_F(AlignCommandsTest, HiddenObjectsAreLeftOut)
{
    window.SelectObjects("a b g");
    // If the hidden cubes counted, the centre of g would shift the mean away from 150, 15, 0.
    FlagNamed(scene, "c d", kObjectHidden);
    window.DoCommand(new AlignCommand(scene));
    EXPECT_EQ(CentreOf("a"), Vector3(150, 15, 0));
    EXPECT_EQ(CentreOf("c"), Vector3(0, 900, 0));
}

TEST_F(AlignCommandsTest, AFaceTurnsRoundToALockedOneWithoutBeingMirrored)
{
    FlagNamed(scene, "d", kObjectLocked);
    SelectFace("b", kGreatestZ);
    SelectFace("d", kGreatestZ);
    window.DoCommand(new AlignAlongAxisCommand2(scene));
    EXPECT_TRUE(IsNear(NormalOf("b", kGreatestZ), {0, 0, -1}));
    // A determinant of 1 means a pure rotation. A mirrored cube would have its normal in the right
    // direction too, but a determinant of -1.
    EXPECT_NEAR(Solid("b").matrix.Determinant(), 1, 1e-4);
    // The selected face of b has its middle at z = 50 and keeps that height while b turns about
    // it, so the centre goes from 0 to 100. In x and y it moves onto the axis of d.
    EXPECT_TRUE(IsNear(CentreOf("b"), {0, 0, 100}));
    EXPECT_EQ(CentreOf("c"), Vector3(0, 900, 0)) << "the group of the locked solid stays";

    window.DoCommand(new AlignAlongAxisCommand3(scene));
    // Now the faces touch as well. The face of d lies at 600 + 50 = 650, and b sits beyond it with
    // its centre 50 further on.
    EXPECT_TRUE(IsNear(CentreOf("b"), {0, 0, 700}));
}

TEST_F(AlignCommandsTest, SeveralFacesTurnAcrossTheirMean)
{
    SelectFace("a", kGreatestX);
    SelectFace("b", kLeastX);
    SelectFace("d", kGreatestZ);
    window.DoCommand(new AlignAlongAxisCommand1(scene));
    // The faces of a and b already look at each other along x and can stay. Only d has to turn,
    // from z to -x.
    EXPECT_TRUE(IsNear(NormalOf("a", kGreatestX), {1, 0, 0}));
    EXPECT_TRUE(IsNear(NormalOf("b", kLeastX), {-1, 0, 0}));
    EXPECT_TRUE(IsNear(NormalOf("d", kGreatestZ), {-1, 0, 0}));
}

TEST_F(AlignCommandsTest, AnObjectWithTwoSelectedFacesIsLeftOut)
{
    SelectFace("a", kLeastX);
    SelectFace("b", kLeastZ);
    SelectFace("b", kLeastX);
    EXPECT_EQ(window.DoCommand(new AlignAlongAxisCommand1(scene)), kCommandRefused);
    // The first alert is for b, which has two faces and drops out. That leaves a alone, which
    // causes the second alert and the refusal, with a unmoved.
    EXPECT_EQ(surroundings.alerts, (std::vector<int>{kErrorSeveralFaces, kErrorAlignNeedsFaces}));
    EXPECT_EQ(Solid("a").matrix, Matrix4());
}

TEST(AlignCommands, ShapesMeetAtTheMiddleOfWhatIsSeen)
{
    ArtPath* const arch = NewPath("0 0 m 0 80 40 80 40 0 c z"); // 60 high
    ArtPath* const mask = NewSquare(100, 0);
    mask->SetFlags(kArtMask);
    // The content reaches from 90, -300 to 490, 100, far beyond the mask. Only the 10 by 10 that
    // shows through may count.
    ArtGroup* const masked = NewGroup({mask, NewSquare(90, -300, 400)});
    masked->SetFlags(kArtMask);
    TestWindow window{arch, masked, NewPath("900 900 m")}; // the last is a stray click
    window.SelectArt({0, 1, 2});
    // The arch spans 0 to 40 by 0 to 60 and the visible part of the group 100 to 110 by 0 to 10.
    // Together that is 110 by 60, with its middle at 55, 30, and the click at 900, 900 is left
    // out.
    EXPECT_EQ(CentreOfMovable(window.artwork), Point2D(55, 30));
    masked->SetFlags(kArtGuide);
    EXPECT_EQ(CentreOfMovable(window.artwork), Point2D(20, 30)) << "guides are no part of the drawing";
    masked->ClearFlags(kArtGuide);
    window.DoCommand(new AlignCommand(window.artwork));
    // Alignment uses the mean of the single centres, 20, 30 and 105, 5, which is not the middle of
    // the common bounds tested above.
    EXPECT_EQ(arch->ExactBounds().GetCenter(), Point2D(62.5f, 17.5f));
    EXPECT_EQ(mask->ExactBounds().GetCenter(), Point2D(62.5f, 17.5f));

    arch->SetFlags(kArtLocked);
    EXPECT_EQ(CentreOfMovable(window.artwork), Point2D(62.5f, 17.5f));
    mask->SetFlags(kArtHidden);
    arch->SetFlags(kArtHidden);
    EXPECT_NE(CentreOfMovable(window.artwork), Point2D()) << "all of it, when there is nothing else";
}

TEST(AlignCommands, AHoleTurnsAboutItsOwnMiddle)
{
    ArtCompound* const ring = new ArtCompound;
    ArtPath* const hole = NewSquare(10, 10);
    for (ArtPath* path : {NewSquare(0, 0, 100), hole})
        ring->AppendChild(path);
    const TestWindow window{ring};
    hole->Select(kSelectAll, 0);
    hole->ChildSelectionChanged(0, nullptr);
    // The middle of the hole from 10 to 20. The ring around it, though a parent of the selection,
    // would give 50, 50.
    EXPECT_EQ(CentreOfMovable(window.artwork), Point2D(15, 15));
}

TEST(AlignCommands, TwoEdgesComeToFaceEachOtherOnOneLine)
{
    TestWindow window{NewSquare(0, 0), NewSquare(50, 20)};
    // Segment i runs from anchor i to anchor i + 1, which is why the check below takes anchors 0
    // and 1 of the first square but 1 and 2 of the second.
    const auto contour = [&](int32_t i) -> Path2D& { return static_cast<ArtPath*>(window.artwork.children[i])->path; };
    for (const int32_t i : {0, 1}) { // the left edge, and the top one
        contour(i).segments[i]->Select(kSelectSegment, 0);
        contour(i).SelectPoints(0, nullptr);
    }
    window.RecordSelection();
    window.DoCommand(new AlignAlongAxisCommand3(window.artwork));
    // Both lie across (-1, -1), through the mean of their middles (0, 5) and (55, 30).
    for (const Point2D& end :
         {contour(0).GetAnchor(0), contour(0).GetAnchor(1), contour(1).GetAnchor(1), contour(1).GetAnchor(2)})
        EXPECT_NEAR(end.x + end.y, 45, 0.01);
    // Tells on which side of the common line a square lies. The line is x + y = 45, from the mean
    // point 27.5, 17.5, and opposite signs show that the edges face each other.
    const auto side = [&](int32_t i) { return Dot(contour(i).GetBounds().GetCenter(), {1, 1}) - 45; };
    EXPECT_GT(side(0), 0);
    EXPECT_LT(side(1), 0);
}

TEST(AlignCommands, AShapeComesToLieInTheHoleWhoseEdgeItMeets)
{
    ArtCompound* const ring = new ArtCompound;
    ArtPath* const hole = NewSquare(30, 30, 40);
    // Makes the inner square run against the outer one, so that its edges bound the ring from
    // inside.
    hole->path.Reverse();
    for (ArtPath* path : {NewSquare(0, 0, 100), hole})
        ring->AppendChild(path);
    // Holds the ring in place, so that the whole movement falls to the shape.
    ring->SetFlagsDeep(kArtLocked);
    ArtPath* const shape = NewSquare(200, 0);
    TestWindow window{ring, shape};
    for (ArtPath* path : {hole, shape}) {
        const Path2D& contour = path->path;
        const float lowest = contour.GetBounds().y0;
        // The edge is found by its height and not by a fixed index, since reversing the hole has
        // changed the order of its segments.
        for (int32_t i = 0; i < contour.segments.Count(); i++)
            if (contour.GetAnchor(i).y == lowest && contour.GetAnchor(i + 1).y == lowest)
                contour.segments[i]->Select(kSelectSegment, 0);
        path->path.SelectPoints(0, nullptr);
    }
    window.RecordSelection();
    window.DoCommand(new AlignAlongAxisCommand3(window.artwork));
    // The lower edge of the hole is at y = 30 and the shape stands on it, from 30 to 40. Against a
    // solid square with the same edge it would have come to lie below, from 20 to 30.
    EXPECT_NEAR(shape->ExactBounds().y0, 30, 0.01);
    EXPECT_NEAR(shape->ExactBounds().y1, 40, 0.01);
}

} // namespace
