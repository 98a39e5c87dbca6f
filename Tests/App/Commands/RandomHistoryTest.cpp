/*
 * Runs long random histories on artwork and on scenes, and compares the document after every step
 * with what it was when the step was first done. Do records the state before and after each
 * command, and Undo and Redo then expect to find exactly these states again. In the runs with
 * failing memory each operation is repeated with one more successful allocation at a time, until
 * it gets through, and after each failure the document must be as before. A reported test failure
 * ends all the loops.
 */
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/RandomCommands.h"
#include "Tests/App/Commands/Snapshot.h"
#include "Tests/App/Commands/WrittenDocument.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <set>

namespace {

using Document = std::unique_ptr<RandomCommands> (*)(unsigned seed);

// What an attempt meets once its granted requests are used up: no failure at all, failure of all
// further requests, or a single failure after which requests succeed again.
enum class Memory { kEnough, kRunsOutForGood, kRunsOutOnce };

// Does, undoes and redoes commands at random, and knows how the document must look after each.
class History {
public:
    History(Document document, unsigned seed, Memory memory, std::set<int>& namesDone)
        : commands(document(seed)),
          window(commands->Window()),
          random(seed),
          memory(memory),
          namesDone(namesDone)
    {
    }

    // One step in eight wanders: up to five steps back, then up to four forth. At the end all is
    // undone and a random part redone. After 10 steps, 0 to 20 redos are drawn, so 11 of 21 draws
    // restore everything, and the surplus calls do nothing.
    void Run(int length)
    {
        for (int i = 0; i < length && !testing::Test::HasFailure(); i++) {
            if (random() % 8 != 0) {
                Do();
                continue;
            }
            for (auto back = random() % 6; back > 0; back--)
                Undo();
            for (auto forth = random() % 5; forth > 0; forth--)
                Redo();
        }
        while (done > 0 && !testing::Test::HasFailure())
            Undo();
        for (auto forth = random() % (2 * steps.size() + 1); forth > 0; forth--)
            Redo();
    }

private:
    struct State {
        WrittenDocument file;
        Snapshot session; // with what no file holds
    };

    struct Step {
        int name;
        State before;
        State after;
    };

    State Look() { return {{window, commands->Attributes()}, {window, commands->Attributes()}}; }

    void Expect(const State& wanted, const char* when, int name)
    {
        const State found = Look();
        EXPECT_EQ(found.file.Difference(wanted.file), "") << when << " " << name;
        EXPECT_EQ(found.session.fault, "") << when << " " << name;
        EXPECT_EQ(found.session.ContentDifference(wanted.session), "") << when << " " << name;
        EXPECT_EQ(found.session.selection, wanted.session.selection) << when << " " << name;
    }

    // Answers what the work does when memory runs out after so many requests, and whether it did.
    std::pair<int, bool> Attempt(int successes, const std::function<int()>& work)
    {
        if (memory == Memory::kEnough)
            return {work(), false};
        // Lasts only until this function returns, so the snapshots that follow are taken with
        // memory working again.
        const AllocationFault fault(successes, memory == Memory::kRunsOutOnce ? 1 : INT_MAX);
        const int answer = work();
        return {answer, fault.Struck()};
    }

    void Do()
    {
        if (random() % 3 != 0)
            commands->SelectSomething();
        // Drawn once outside the loop, so that every attempt asks for a command with the same
        // number.
        const auto number = static_cast<unsigned>(random());
        for (int successes = 0; !testing::Test::HasFailure(); successes++) {
            Command* const command = commands->NewCommand(number);
            if (!command)
                return;
            // Deselecting comes before the first look, so it belongs to the state that undoing
            // must restore and is no step of its own.
            if (command->TestFlags(kCmdDeselectFirst))
                window.DoCommand(window.NewDeselectCommand());
            // Read now, because the window takes over the command and it may be gone after
            // DoCommand.
            const int name = command->GetNameId();
            const State before = Look();
            const auto [answer, hasRunOut] = Attempt(successes, [&] { return window.DoCommand(command); });
            if (answer == 0) {
                // A new command ends what could be redone. With five steps of which two are
                // undone, done is 3: the last two are erased, the new one becomes the fourth, and
                // done is 4.
                steps.erase(steps.begin() + done++, steps.end());
                steps.push_back({name, before, Look()});
                EXPECT_EQ(steps.back().after.session.fault, "") << "after doing " << name;
                namesDone.insert(name);
                return;
            }
            Expect(before, "after failing to do", name);
            // The command refused for a reason other than memory, and more allocations would not
            // change that.
            if (!hasRunOut)
                return;
        }
    }

    void Undo()
    {
        if (done == 0)
            return;
        const Step& step = steps[static_cast<std::size_t>(--done)];
        for (int successes = 0; !testing::Test::HasFailure(); successes++) {
            const auto [answer, hasRunOut] = Attempt(successes, [&] { return window.history->Undo(); });
            Expect(answer ? step.after : step.before, answer ? "after failing to undo" : "after undoing", step.name);
            if (answer == 0)
                return;
            // An undo that was recorded may fail only for want of memory; any other failure fails
            // the test.
            EXPECT_TRUE(hasRunOut) << step.name;
        }
    }

    void Redo()
    {
        if (done == static_cast<int>(steps.size()))
            return;
        const Step& step = steps[static_cast<std::size_t>(done++)];
        for (int successes = 0; !testing::Test::HasFailure(); successes++) {
            const auto [answer, hasRunOut] = Attempt(successes, [&] { return window.history->Redo(); });
            Expect(answer ? step.before : step.after, answer ? "after failing to redo" : "after redoing", step.name);
            if (answer == 0)
                return;
            EXPECT_TRUE(hasRunOut) << step.name;
        }
    }

    const TestSurroundings surroundings;
    const std::unique_ptr<RandomCommands> commands;
    TestWindow& window;
    std::mt19937 random;
    const Memory memory;
    std::set<int>& namesDone;
    std::vector<Step> steps;
    // The steps before this index are in force, those from it onwards can be redone.
    int done = 0;
};

// HISTORY_ROUNDS in the environment multiplies the number of histories. Answers how many kinds of command were done.
std::size_t RunHistories(Document document, Memory memory, unsigned count, int length)
{
    count *= Setting("HISTORY_ROUNDS", 1);
    std::set<int> namesDone;
    for (unsigned seed = 1; seed <= count && !testing::Test::HasFailure(); seed++) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        const unsigned objects = CountSceneObjects();
        // The history is a temporary and gone at the end of this statement, with its window and
        // commands, so the count below sees what outlived them.
        History(document, seed, memory, namesDone).Run(length);
        EXPECT_EQ(CountSceneObjects(), objects) << "objects were never deleted";
    }
    return namesDone.size();
}

// Numbers of different command names, compared for equality: a new kind of command among the
// makers changes them.
constexpr std::size_t kKindsOnArtwork = 41;
constexpr std::size_t kKindsOnScenes = 33;

TEST(RandomHistory, OfArtworkCanBeWalkedBackAndForth)
{
    EXPECT_EQ(RunHistories(CommandsOnArtwork, Memory::kEnough, 60, 80), kKindsOnArtwork);
}

TEST(RandomHistory, OfASceneCanBeWalkedBackAndForth)
{
    EXPECT_EQ(RunHistories(CommandsOnScene, Memory::kEnough, 30, 80), kKindsOnScenes);
}

TEST(RandomHistory, OfArtworkLosesNothingWhereverMemoryRunsOut)
{
    for (const Memory memory : {Memory::kRunsOutForGood, Memory::kRunsOutOnce})
        RunHistories(CommandsOnArtwork, memory, 8, 40);
}

TEST(RandomHistory, OfASceneLosesNothingWhereverMemoryRunsOut)
{
    for (const Memory memory : {Memory::kRunsOutForGood, Memory::kRunsOutOnce})
        RunHistories(CommandsOnScene, memory, 5, 30);
}

} // namespace
