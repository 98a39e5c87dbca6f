/*
 * Checks how a scene in sequence looks at moments between its state before some commands and its
 * state after them. A Sequence builds a small scene, notes a point of each cube, carries out a
 * list of changes as commands and then clones the scene at a given share of the way. The tests
 * hold those clones against the noted points, against each other and against positions worked out
 * by hand. The sequence has to be switched on before the commands, as frame 0 must give back the
 * state of that moment.
 */
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/StretchAndTurn.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr int kSteps = 24; // between the frames

// One command to carry out. A matrix cannot tell a turn by 360 degrees from none, or one by 270
// from one by -90, so a turn also brings the way that the user took. Without it the change is made
// as a plain transformation.
struct Change {
    std::string selected;
    Matrix4 matrix;
    std::optional<UserTurn> turn;
};

Change Moved(const std::string& selected, const Vector3& by)
{
    return {selected, Translation(by), {}};
}

// The direction of way is the axis and its length the angle in degrees, so {0, 360, 0} is once
// around y.
Change Turned(const std::string& selected, const Vector3& pivot, const Vector3& way)
{
    return {selected, About(pivot, TurnMatrix(way)), UserTurn{way, pivot}};
}

const Vector3 kMiddleOfA(-100, 0, 0), kMiddleOfC(100, -50, 0);
const Vector3 kTilted = Normalized(Vector3(1, 2, -1));

// Three cubes, the last of which is tilted, a locked one, and a group.
class Sequence {
public:
    explicit Sequence(const std::vector<Change>& changes)
    {
        // Cube c has index 2. It is turned about the origin first and moved after that, so its
        // middle ends at kMiddleOfC, where the cases turn it in place.
        scene.children[2]->SetMatrix(TurnMatrix({30, 20, 0}) * Translation(kMiddleOfC));
        FlagNamed(scene, "locked", kObjectLocked);
        scene.SetInSequence(true);
        before = CornersIn(scene);
        for (const Change& change : changes)
            Do(change);
        window.SelectObjects(""); // what was moved is animated, whatever is selected
    }

    void Do(const Change& change)
    {
        window.SelectObjects(change.selected);
        if (change.turn)
            window.DoCommand(new RotateCommand(scene, change.matrix, change.turn));
        else
            window.DoCommand(new TransformCommand(scene, change.matrix, false, false));
    }

    // Without the cast this would be a division of whole numbers, which gives 0 for every frame
    // before the last.
    std::unique_ptr<Scene3D> Frame(int number) { return scene.CloneOnItsWay(static_cast<double>(number) / kSteps); }

    static std::vector<Vector3> CornersIn(Scene3D& scene) // one of each cube
    {
        std::vector<Vector3> corners;
        scene.Visit([&](Object3D& object) {
            // The point lies off all three axes of the cube, so a turn shows even where the middle
            // stays in place.
            if (object.GetType() == kTypeGObject)
                corners.push_back(TransformPoint3({10, 20, 30}, object.matrix));
            return kVisitParts;
        });
        return corners;
    }

    TestWindow window{
        NewScene({NewCube("a", kMiddleOfA), NewCube("b", {0, 150, 0}), NewCube("c"), NewCube("locked", {0, -200, 0}),
                  NewGroup3D("group", {NewCube("d", {0, 0, 100}), NewCube("e", {60, 0, 100})})})};
    Scene3D& scene = *window.scene;
    std::vector<Vector3> before;
};

TEST(SequenceTest, AllGoFromWhereTheyWereToWhereTheyAreInEvenSteps)
{
    // A scale between a turn by -50 degrees and the turn back acts along slanted directions, not
    // along the axes of the scene.
    Matrix4 stretch = TurnMatrix(kTilted * -50);
    stretch.Scale(3, 1, 0.5);
    stretch *= TurnMatrix(kTilted * 50);
    // The place half way follows from the sum of all turns and moves. Thus 270 and 90 degrees
    // about y make 360, half of which takes the cube from x = -100 to 100, while half of the rise
    // by 80 makes y 40. Changes to different cubes share the whole time: a has gone 50 of its 100
    // when b is half way too.
    const struct {
        const char* what;
        std::vector<Change> changes;
        Vector3 halfWay; // of the middle of the first cube
    } cases[] = {
        {"one turns", {Turned("a", kMiddleOfA, {0, 150, 0})}, kMiddleOfA},
        {"about its own tilted axis", {Turned("c", kMiddleOfC, kTilted * 170)}, kMiddleOfA},
        {"along its own tilted axis it is stretched", {{"c", stretch, {}}}, kMiddleOfA},
        {"several turn as one, but for a locked one", {Turned("a b c locked", {}, {0, 0, -180})}, {0, 100, 0}},
        {"a group", {Turned("group", {30, 0, 0}, {200, 0, 0}), Moved("group", {70, 0, 0})}, kMiddleOfA},
        {"one after the other", {Moved("a", {0, 100, 0}), Moved("b", {0, -50, 0})}, {-100, 50, 0}},
        {"a whole circle in place", {Turned("a", kMiddleOfA, {0, 360, 0})}, kMiddleOfA},
        {"a whole circle about another point", {Turned("a b", {}, {0, -360, 0})}, {100, 0, 0}},
        {"more than half a circle while it rises",
         {Turned("a", {}, {0, 270, 0}), Turned("a", {}, {0, 90, 0}), Moved("a", {0, 80, 0})},
         {100, 40, 0}},
        {"three thirds of a circle",
         {Turned("a", {}, {0, 120, 0}), Turned("a", {}, {0, 120, 0}), Turned("a", {}, {0, 120, 0})},
         {100, 0, 0}},
    };
    const TestSurroundings surroundings;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Sequence sequence(c.changes);
        EXPECT_EQ(sequence.CornersIn(*sequence.Frame(0)), sequence.before);
        EXPECT_EQ(sequence.CornersIn(*sequence.Frame(kSteps)), sequence.CornersIn(sequence.scene));
        const Vector3 halfWay = sequence.Frame(kSteps / 2)->children[0]->Bounds().GetCenter();
        EXPECT_LT((halfWay - c.halfWay).Length(), 0.01) << halfWay.x << ' ' << halfWay.y;
        std::vector<Vector3> last = sequence.before;
        std::vector<double> firstStep;
        for (int frame = 1; frame <= kSteps; ++frame) {
            const std::vector<Vector3> now = sequence.CornersIn(*sequence.Frame(frame));
            for (size_t cube = 0; cube < now.size(); ++cube) {
                const double length = (now[cube] - last[cube]).Length();
                if (frame == 1)
                    firstStep.push_back(length);
                EXPECT_NEAR(length, firstStep[cube], 0.02) << "cube " << cube << ", frame " << frame;
            }
            last = now;
        }
        // A scene at rest would also have even steps. A move by 100 takes about 4.2 in each of the
        // 24.
        EXPECT_GT(std::ranges::max(firstStep), 1);
    }
}

TEST(SequenceTest, WholeTurnsAreMadeBesideAnyOther)
{
    const auto turned = [](const Vector3& way) { return Turned("a", kMiddleOfA, way); };
    std::vector<Change> byHand;
    for (const float slant : {5, -4, 3, -5, 2, 5, -3, 4})
        byHand.push_back(turned({slant, 46, -slant}));
    // Turns that go beyond a circle add up like vectors: 360 about y and 30 about x have the
    // length 361, and 720 with 180 gives 742. Eight drags of 46 make 368, of which the final
    // matrix shows only what exceeds the circle. Half circles about x and y are together one about
    // z, hence 180 and not 255.
    const struct {
        const char* what;
        std::vector<Change> changes;
        double degrees; // that it turns by, all the way
    } cases[] = {
        {"around, and then it tips", {turned({0, 360, 0}), turned({30, 0, 0})}, 361},
        {"it tips, and then around", {turned({30, 0, 0}), turned({0, 360, 0})}, 361},
        {"twice around, and half of another way", {turned({0, -720, 0}), turned({180, 0, 0})}, 742},
        {"eight drags by hand", byHand, 368},
        {"two half circles about other axes are another half", {turned({180, 0, 0}), turned({0, 180, 0})}, 180},
    };
    const TestSurroundings surroundings;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Sequence sequence(c.changes);
        for (int frame = 0; frame < kSteps; ++frame) {
            // The inverse of one frame times the next leaves only the turn between them. It is at
            // most about 742 / 24, or 31 degrees, too little to be taken for a turn the other way
            // around.
            Matrix4 back = sequence.Frame(frame)->children[0]->matrix;
            back.Invert();
            const StretchAndTurn step(back * sequence.Frame(frame + 1)->children[0]->matrix);
            EXPECT_NEAR(step.turn.Length() * kSteps, c.degrees, 2) << "frame " << frame;
        }
    }
}

// As a letter that was turned about its own middle, in a word that becomes longer before it.
TEST(SequenceTest, AShapeThatWasTurnedByItselfIsBuiltAgainFartherOnFromTheBeginning)
{
    const TestSurroundings surroundings;
    RecordingPort port;
    const CameraMapping view = FrontView(&port);
    TestWindow window(NewScene());
    Scene3D& scene = *window.scene;
    const auto extrude = [&](Object3D* old, float secondAt) {
        auto settings = std::make_unique<RefExtension>(true);
        settings->depth = 10;
        std::unique_ptr<ArtList> profile(NewArtList({NewSquare(0, 0), NewSquare(secondAt, 0)}));
        window.DoCommand(
            new ExtrudeCommand({nullptr, scene, view, old, std::move(profile), "word"}, std::move(settings), nullptr));
        return static_cast<GGroup*>(scene.children[0])->children[1];
    };
    const auto middleAfter = [&](double share) {
        return static_cast<GGroup*>(scene.CloneOnItsWay(share)->children[0])->children[1]->Bounds().GetCenter();
    };
    Object3D* const letter = extrude(nullptr, 30);
    const Vector3 middle = letter->Bounds().GetCenter();
    scene.SetInSequence(true);
    scene.Select(0, 0);
    letter->Select(1, 0);
    letter->ChildSelectionChanged(kModeRecount, nullptr);
    const Vector3 way(0, 0, 180);
    window.DoCommand(new RotateCommand(scene, About(middle, TurnMatrix(way)), UserTurn{way, middle}));
    extrude(scene.children[0], 50);
    // The second square went from 30 to 50, so its middle is 20 farther on, and that is expected
    // at share 0 as well. The half circle is about the letter's own middle and must not shift it
    // at any share.
    for (const double share : {0.0, 0.25, 0.5, 1.0})
        EXPECT_LT((middleAfter(share) - middle - Vector3(20, 0, 0)).Length(), 0.01) << share;
}

} // namespace
