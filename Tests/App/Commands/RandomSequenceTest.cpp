/*
 * Checks that a scene changed at random during a sequence can be shown moving from its beginning
 * to its present state without jumps. After each command, undo or redo it clones the scene at four
 * moments, 0, just after, just before 1, and 1, and compares the matrices of the leaves. The end
 * must equal the document, and the start of each object must stay what it was when the object was
 * first seen.
 */
#include "App/Commands/CommandNames.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/StretchAndTurn.h"
#include "Tests/App/Commands/RandomCommands.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

namespace {

constexpr int kNothing = 0;

// What such commands make may stand for something that was moved before. All else that is new begins where it lies.
bool Rebuilds(int command)
{
    return (command >= kUndoExtrude && command <= kUndoCylinder) || command == kUndoUngroup;
}

// Groups are left out. The leaves of a clone are matched with those of the scene by index, which
// relies on both being visited in the same order.
std::vector<Object3D*> LeavesOf(Scene3D& scene)
{
    std::vector<Object3D*> leaves;
    scene.Visit([&](Object3D& object) {
        if (object.GetType() == kTypeGObject || object.GetType() == kTypeArtGObject)
            leaves.push_back(&object);
        return kVisitParts;
    });
    return leaves;
}

// Changes a scene at random while a sequence is set up, and looks at its frames after each step.
class RandomSequence {
public:
    explicit RandomSequence(unsigned seed) : commands(CommandsOnScene(seed)), window(commands->Window()), random(seed)
    {
    }

    void Run(int length)
    {
        // Must come before the first look and the first command, so that all changes fall within
        // the sequence.
        window.scene->SetInSequence(true);
        LookAtFrames(kNothing);
        for (int step = 0; step < length && !testing::Test::HasFailure(); step++) {
            const auto choice = random() % 8;
            if (choice == 0)
                window.history->Undo();
            else if (choice == 1)
                window.history->Redo();
            LookAtFrames(choice <= 1 ? kNothing : Do());
        }
    }

private:
    // As by the Rotate palette: also whole circles, and more.
    Command* NewTurn()
    {
        const Vector3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, -1}, Normalized(Vector3(2, -1, 3))};
        // The angle runs from 30 to 720 in steps of 30. It is passed on beside the matrix, because
        // a matrix cannot tell a whole circle from no turn.
        const UserTurn turn = {axes[random() % 4] * (30.0 * (1 + random() % 24)), {50, 0, 20}};
        return new RotateCommand(*window.scene, About(turn.pivot, TurnMatrix(turn.way)), turn);
    }

    int Do()
    {
        if (random() % 3 != 0)
            commands->SelectSomething();
        std::unique_ptr<Command> command(random() % 6 == 0 ? NewTurn()
                                                           : commands->NewCommand(static_cast<unsigned>(random())));
        const int name = command ? command->GetNameId() : kNothing;
        // A command not done is deleted by its unique_ptr on this way out; one that is done is
        // released to the window below.
        if (name == kNothing || (name >= kUndoAlignDirections && name <= kUndoAlignCentres)) // which no sequence offers
            return kNothing;
        if (command->TestFlags(kCmdDeselectFirst))
            window.DoCommand(window.NewDeselectCommand());
        return window.DoCommand(command.release()) == 0 ? name : kNothing;
    }

    void LookAtFrames(int command)
    {
        constexpr double kJustAfter = 1e-6;
        const std::unique_ptr<Scene3D> frames[] = {
            window.scene->CloneOnItsWay(0), window.scene->CloneOnItsWay(kJustAfter),
            window.scene->CloneOnItsWay(1 - kJustAfter), window.scene->CloneOnItsWay(1)};
        const std::vector<Object3D*> leaves = LeavesOf(*window.scene), first = LeavesOf(*frames[0]),
                                     second = LeavesOf(*frames[1]), lastButOne = LeavesOf(*frames[2]),
                                     last = LeavesOf(*frames[3]);
        for (size_t i = 0; i < leaves.size(); i++) {
            SCOPED_TRACE(std::string(leaves[i]->NameOrEmpty()) + " after command " + std::to_string(command));
            // Exact, as the end of the way is the document itself, while neighbouring moments
            // below are compared with some slack.
            EXPECT_EQ(last[i]->matrix, leaves[i]->matrix);
            ExpectStart(*leaves[i], first[i]->matrix, command);
            ExpectClose(first[i]->matrix, second[i]->matrix);
            ExpectClose(lastButOne[i]->matrix, last[i]->matrix);
        }
    }

    void ExpectStart(Object3D& object, const Matrix4& start, int command)
    {
        constexpr char kNumber[] = "start";
        // The tag holds the position in starts plus one, since zero means no tag yet. The third
        // object seen gets 3 and finds its start in starts[2].
        if (const uintptr_t number = object.GetTagValue(kNumber)) {
            EXPECT_EQ(start, starts[number - 1]);
            return;
        }
        // Other new objects have not moved yet, so they must start where they are now.
        if (!Rebuilds(command)) {
            EXPECT_EQ(start, object.matrix);
        }
        starts.push_back(start);
        object.SetTagValue(starts.size(), kNumber);
    }

    static void ExpectClose(const Matrix4& a, const Matrix4& b)
    {
        // The origin and one point on each axis are enough to tell any two affine matrices apart.
        for (const Vector3& point : {Vector3(0, 0, 0), Vector3(50, 0, 0), Vector3(0, 50, 0), Vector3(0, 0, 50)}) {
            const Vector3 from = TransformPoint3(point, a), to = TransformPoint3(point, b);
            // The slack grows with the distance from the origin: a point 100 away may move by less
            // than 0.06.
            EXPECT_LT((to - from).Length(), 0.05 + 1e-4 * from.Length());
        }
    }

    const TestSurroundings surroundings;
    const std::unique_ptr<RandomCommands> commands;
    TestWindow& window;
    std::mt19937 random;
    std::vector<Matrix4> starts; // of the objects that have their numbers from one
};

// HISTORY_ROUNDS makes it longer, as it does the random histories.
TEST(RandomSequence, GoesFromItsBeginningToTheDocumentWithoutAJump)
{
    for (unsigned seed = 1; seed <= 60 * Setting("HISTORY_ROUNDS", 1) && !HasFailure(); seed++) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomSequence(seed).Run(40);
    }
}

} // namespace
