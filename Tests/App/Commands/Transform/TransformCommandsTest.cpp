/*
 * Runs move, duplicate, arrange and scale commands on a scene of three cubes and on flat art, then
 * undoes and redoes them. Most checks compare positions worked out from the sizes of the shapes,
 * and some look at the alerts and closed windows that the surroundings have noted. Commands act on
 * the selection, so each test selects before it runs one, except where an empty selection is the
 * point.
 */
#include "App/Commands/Transform/TransformCommands.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/MatrixRange.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Scene/Objects/GObject.h"
#include "Resources/StringIds.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

class TransformCommandsTest : public testing::Test {
protected:
    Vector3 CentreOf(const char* name) { return scene.FindByName(name)->Bounds().GetCenter(); }

    TestSurroundings surroundings;
    // The cubes are 10 wide about the given middles, so a reaches from 20 to 30 in x, and the
    // group from 95 to 205 in z.
    TestWindow window{NewScene({NewCube("a", {25, 5, 5}, 10),
                                NewGroup3D("g", {NewCube("b", {0, 0, 100}, 10), NewCube("c", {0, 0, 200}, 10)})})};
    Scene3D& scene = *window.scene;
};

TEST_F(TransformCommandsTest, AMoveOutOfRangeIsRefusedAndTheUserToldWhy)
{
    EXPECT_EQ(window.DoCommand(new MoveCommand(scene, {1e9f, 0, 0})), kCommandRefused) << "nothing is selected";
    window.SelectObjects("a");
    EXPECT_EQ(window.DoCommand(new MoveCommand(scene, {1e9f, 0, 0})), kCommandRefused);
    EXPECT_FALSE(TransformCommand(scene, Translation({1e9f, 0, 0}), true, true).PostDuplicate());
    // Three attempts have failed but two alerts are expected: with nothing selected the move is
    // refused in silence.
    EXPECT_EQ(surroundings.alerts, (std::vector<int>{kErrorTooFarOut, kErrorTooFarOut}));
    EXPECT_EQ(window.DoCommand(new MoveCommand(scene, {1000, 0, 0})), 0);
    EXPECT_EQ(CentreOf("a"), Vector3(1025, 5, 5));
    // Comparisons with NAN are false, so a check that only asks whether a value exceeds the limit
    // would let it pass.
    EXPECT_FALSE(MatrixKeepsRectInRange({0, 0, 1, 1}, Translation({NAN, 0, 0})));
}

TEST_F(TransformCommandsTest, LockedObjectsStayAndTheUndoneMoveCanBeDoneAgain)
{
    FlagNamed(scene, "c", kObjectLocked);
    window.SelectObjects("g");
    window.DoCommand(new MoveCommand(scene, {7, 0, 0}));
    EXPECT_EQ(CentreOf("b").x, 7);
    EXPECT_EQ(CentreOf("c").x, 0);
    window.history->Undo();
    // Undo puts b back but leaves the matrix of the move in the scene, from where it can be done
    // again.
    EXPECT_EQ(scene.worldMatrix, Translation({7, 0, 0}));
    EXPECT_EQ(scene.FindByName("g")->Bounds().max.x, 5);
}

TEST_F(TransformCommandsTest, ADuplicateIsMovedOnceAndNamed)
{
    window.SelectObjects("a");
    TransformCommand* const duplicate = new TransformCommand(scene, Translation({50, -50, 0}), true, true);
    EXPECT_TRUE(duplicate->PostDuplicate());
    window.DoCommand(duplicate);
    window.history->Undo();
    EXPECT_EQ(DescribeScene(scene), "(a* g(b c))+") << "the original is at hand again";
    EXPECT_EQ(surroundings.windows, "closed a1; ");
    window.history->Redo();
    EXPECT_EQ(DescribeScene(scene), "(a g(b c) a1*)+");
    // Moved once from (25, 5, 5). A second move by the redo would end at (125, -95, 5).
    EXPECT_EQ(CentreOf("a1"), Vector3(75, -45, 5));
    EXPECT_EQ(scene.worldValue, 1u);
}

TEST_F(TransformCommandsTest, AGroupIsArrangedAsOneAlongTheViewAxis)
{
    // The group stops 1 short of cube a or 1 beyond it. With code 4 to the front, b goes to z =
    // -106 and c to -6, so c ends at -1, before a begins at 0. To the back, b goes to 16 and
    // begins at 11, after a ends at 10. Code 32 swaps the two directions.
    const struct {
        bool toFront;
        int32_t axisCode;
        Vector3 b;
    } cases[] = {
        {true, 4, {0, 0, -106}}, {false, 4, {0, 0, 16}},  {true, 32, {0, 0, 16}},
        {true, 1, {14, 0, 100}}, {true, 8, {36, 0, 100}}, {false, 16, {0, -6, 100}},
    };
    window.SelectObjects("g");
    for (const auto& c : cases) {
        window.DoCommand(c.toFront ? static_cast<Command*>(new BringToFrontCommand(scene, c.axisCode))
                                   : new SendToBackCommand(scene, c.axisCode));
        EXPECT_EQ(CentreOf("b"), c.b) << c.axisCode;
        EXPECT_EQ(CentreOf("c"), c.b + Vector3(0, 0, 100)) << c.axisCode;
        window.history->Undo();
    }
}

TEST(TransformCommands, ArtThatWasScaledToNothingComesBack)
{
    TestWindow window{NewSquare(10, 20)};
    window.SelectArt({0});
    // A scale by 0 has no inverse, so the old x from 10 to 20 cannot be worked out from the
    // flattened art.
    Matrix4 flatten;
    flatten.Scale(0, 2, 1);
    window.DoCommand(new ScaleCommand(window.artwork, flatten));
    EXPECT_EQ(window.artwork.Bounds(), Rect2D(0, 40, 0, 60));
    window.history->Undo();
    EXPECT_EQ(window.artwork.Bounds(), Rect2D(10, 20, 20, 30));
}

// Bending it anew would enlarge what rounding has made of the curve since.
TEST(TransformCommands, AShortCurveThatWasBentIsRedoneExactly)
{
    TestWindow window{NewPath("30 60 m 30.005 60.003 30.012 59.995 30.02 60 c")};
    // Read again after the undos and redos, so the commands have to change this path in place and
    // not put another in its stead.
    Path2D& contour = static_cast<ArtPath*>(window.artwork.children[0])->path;
    window.SelectArt({0});
    Matrix4 stretch;
    stretch.Scale(1.7f, 0.9f, 1);
    window.DoCommand(new ScaleCommand(window.artwork, stretch));
    SetSelected(contour, "o=o");
    contour.SelectPoints(0, nullptr);
    window.RecordSelection();
    window.DoCommand(new MoveCommand(window.artwork, {5, 60}));
    const Point2D bent = contour.segments[0]->GetPoint(0);
    // Makes sure that the move has really bent the curve. Its ends were only about 0.03 apart
    // after the stretch, against a move of some 60.
    EXPECT_GT((bent - contour.start).Length(), 10);
    for (int i = 0; i < 2; i++)
        window.history->Undo();
    for (int i = 0; i < 2; i++)
        window.history->Redo();
    EXPECT_EQ(contour.segments[0]->GetPoint(0), bent);
}

} // namespace
