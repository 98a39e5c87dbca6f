/*
 * Checks how the command history does, undoes, redoes, trims and refuses commands, and how it
 * records and restores the selection around them. Most tests send probe commands through a window
 * with two squares; each probe writes down its calls, the selection it found and its own deletion,
 * and returns an answer the test can set. Comparing those strings shows the order of steps, who
 * was deleted and what was selected at each moment.
 */
#include "App/Commands/CommandProcessor.h"

#include "App/Commands/Notices.h"
#include "App/Commands/SelectAllCommand.h"
#include "App/Commands/State/MovePageCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/CountedSelection.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"

#include <gtest/gtest.h>

namespace {

class CommandProcessorTest : public testing::Test {
protected:
    // Notes its calls with what they find selected. Its Do selects the second square.
    class Probe : public NamedCommand {
    public:
        Probe(CommandProcessorTest& test, char letter, uint32_t flags = kCmdUndoable)
            : NamedCommand(kUndoMove, flags),
              test(test),
              letter(letter)
        {
        }
        ~Probe() override { test.deleted += letter; }

        int Do() override
        {
            // Noted before the selection changes, so the record shows what the history left for
            // the command. The second square is selected even when the answer is a failure, which
            // lets tests see whether the selection is put back.
            const int answer = Note("do");
            test.window.artwork.children[1]->Select(1, 0);
            test.window.artwork.ChildSelectionChanged(0, nullptr);
            return answer;
        }
        int Undo() override { return Note("undo"); }
        int Redo() override { return Note("redo"); }

    private:
        int Note(const char* call)
        {
            // Gives entries such as "do0,0* 20,0 ", where the star marks a selected square.
            test.calls += call + Describe(test.window.artwork.children) + " ";
            return test.answer;
        }

        CommandProcessorTest& test;
        const char letter;
    };

    void DoProbes(const std::string& letters)
    {
        for (const char letter : letters)
            window.DoCommand(new Probe(*this, letter));
    }
    std::string Selected() { return Describe(window.artwork.children); }

    // These strings must stay declared before the window. Members are destroyed in reverse order,
    // and a probe that goes with the window still writes its letter here.
    std::string calls;
    std::string deleted;
    int answer = 0;
    TestSurroundings surroundings;
    TestWindow window{NewSquare(0, 0), NewSquare(20, 0)};
    // Bound to the window's history, so it has to follow the window.
    CommandProcessor& history = *window.history;
};

TEST_F(CommandProcessorTest, UndoAndRedoFindAndLeaveTheRecordedSelections)
{
    window.SelectArt({0});
    DoProbes("a");
    // Selected by hand after the command, so it differs from both recorded selections. Undo must
    // first bring back the two squares recorded after the command, and only then call it.
    window.SelectArt({1});
    std::string seen;
    window.onCommandDone = [&](Command& command) {
        // Counts the selected squares on both sides of the step. In the notice of an undo the
        // sides are swapped, hence 2>1 there and 1>2 for the redo.
        if (command.GetNameId() == kUndoMove)
            seen += std::to_string(command.GetBefore()->entries[0]->children->entries.Count()) + ">" +
                    std::to_string(command.GetAfter()->entries[0]->children->entries.Count()) + " ";
    };
    history.Undo();
    EXPECT_EQ(Selected(), "0,0* 20,0");
    history.Redo();
    EXPECT_EQ(Selected(), "0,0* 20,0*");
    EXPECT_EQ(calls, "do0,0* 20,0 undo0,0* 20,0* redo0,0* 20,0 ");
    EXPECT_EQ(seen, "2>1 1>2 ");
}

TEST_F(CommandProcessorTest, ANewCommandTakesThePlaceOfThoseUndone)
{
    DoProbes("abc");
    history.Undo();
    history.Undo();
    // While undone commands wait, nothing is found, although the first probe is still done and has
    // this id.
    EXPECT_EQ(history.FindLastWithId(kUndoMove), nullptr);
    DoProbes("d");
    // The undone commands go from the last to the first, leaving the first probe and the new one.
    EXPECT_EQ(deleted, "cb");
    EXPECT_EQ(history.Count(), 2);
    EXPECT_EQ(history.RedoCommand(), nullptr);
    EXPECT_EQ(history.FindLastWithId(kUndoMove), history.UndoCommand());
    EXPECT_EQ(history.FindLastWithId(kUndoScale), nullptr);
}

TEST_F(CommandProcessorTest, IsTrimmedOnlyOnRequestAndNeverBeyondTheLastDone)
{
    // With ten done and eight undone, 0 and 1 are still done. The first trim may delete only 0, as
    // 1 is the last one done. After all are redone, nine are left and trimming deletes six more,
    // which keeps 7, 8 and 9.
    DoProbes("0123456789");
    for (int i = 0; i < 8; i++)
        history.Undo();
    EXPECT_EQ(history.Trim(), 1);
    while (history.RedoCommand())
        history.Redo();
    EXPECT_EQ(history.Trim(), 6);
    EXPECT_EQ(deleted, "0123456");
}

TEST_F(CommandProcessorTest, WhatCannotBeUndoneIsReportedAndForgotten)
{
    DoProbes("a");
    std::string changes;
    window.onCommandDone = [&](Command& command) { changes += command.SelectionChanged() ? 'y' : 'n'; };
    // Five entries give four letters, since null is answered with 0 and sends no notice. Only
    // selecting all changes the selection, and the one command left in the history is the probe.
    for (Command* command : std::initializer_list<Command*>{new Command, new SelectAllCommand(window.artwork),
                                                            new SelectCommand, new ViewChangeNotice, nullptr})
        EXPECT_EQ(window.DoCommand(command), 0);
    EXPECT_EQ(changes, "nynn");
    EXPECT_EQ(history.Count(), 1);
}

TEST_F(CommandProcessorTest, DeselectsFirstWhenAskedAndBringsThatBack)
{
    window.SelectArt({0});
    // The probe finds nothing selected, yet undo brings the first square's selection back, so the
    // record is taken before deselecting.
    window.DoCommand(new Probe(*this, 'a', kCmdUndoable | kCmdDeselectFirst));
    EXPECT_EQ(calls, "do0,0 20,0 ");
    history.Undo();
    EXPECT_EQ(Selected(), "0,0* 20,0");
}

TEST_F(CommandProcessorTest, AFailureIsAnsweredAndMovesNothing)
{
    DoProbes("ab");
    history.Undo();
    const Command* const last = history.UndoCommand();
    answer = kCommandRefused;
    EXPECT_EQ(history.Undo(), kCommandRefused);
    EXPECT_EQ(history.Redo(), kCommandRefused);
    window.SelectArt({0});
    // The refused command is deleted at once. The undone one stays ready for redo, and the
    // selection the probe made is taken back.
    EXPECT_EQ(window.DoCommand(new Probe(*this, 'c')), kCommandRefused);
    EXPECT_EQ(history.UndoCommand(), last);
    EXPECT_TRUE(last->TestFlags(kCmdDone));
    EXPECT_FALSE(history.RedoCommand()->TestFlags(kCmdDone));
    EXPECT_EQ(deleted, "c");
    EXPECT_EQ(Selected(), "0,0* 20,0");
}

TEST_F(CommandProcessorTest, AfterAFailedStepTheWindowKnowsWhatIsSelected)
{
    DoProbes("ab");
    history.Undo();
    window.SelectArt({0});
    answer = 1;
    bool showsMarks = true;
    // Even after a failed step the command's record of the selection must not be empty, as squares
    // are still selected.
    window.onCommandDone = [&](Command& command) { showsMarks = !command.GetAfter()->entries.IsEmpty(); };
    EXPECT_EQ(history.Undo(), 1);
    EXPECT_TRUE(showsMarks);
    EXPECT_EQ(history.Redo(), 1);
    EXPECT_TRUE(showsMarks);
}

TEST_F(CommandProcessorTest, ACommandWhoseSelectionCannotBeRecordedIsUndone)
{
    // Made before the fault is set, so that its own memory does not count towards the one
    // allocation that may succeed.
    Command* const command = new Probe(*this, 'a');
    const AllocationFault fault(1); // the room in the list
    EXPECT_EQ(window.DoCommand(command), 1);
    EXPECT_EQ(calls, "do0,0 20,0 undo0,0 20,0* ");
    EXPECT_EQ(history.Count(), 0);
}

TEST_F(CommandProcessorTest, CommandsThatLeaveTheSelectionShareItsRecord)
{
    DoProbes("a");
    // The first probe selects the second square, so the next one finds it selected and changes
    // nothing. Comparing addresses shows that the record is shared, not merely equal.
    const CountedSelection* const record = history.UndoCommand()->GetAfter();
    DoProbes("b");
    EXPECT_EQ(history.UndoCommand()->GetAfter(), record);
}

TEST_F(CommandProcessorTest, ALentRecordBringsItsSelectionBack)
{
    window.SelectArt({0});
    CountedSelection* const record = history.GetState();
    window.artwork.Select(1, 0);
    Command notice;
    // Stamps an empty selection as the one before and the current one as the one after. Another
    // square was selected meanwhile, so that must be a new record.
    history.SetCommandState(notice, CommandProcessor::kStampNothing, CommandProcessor::kStampCurrent);
    EXPECT_TRUE(notice.GetBefore()->entries.IsEmpty());
    EXPECT_NE(notice.GetAfter(), record);
    history.ApplyState(record);
    EXPECT_EQ(Selected(), "0,0* 20,0");
    // The test has released nothing, and still a single reference is left.
    EXPECT_EQ(record->references, 1u);
}

TEST_F(CommandProcessorTest, ThePageIsMovedAndMovedBack)
{
    struct Page : PageOwner {
        PageRects GetPageRects() const override { return rects; }
        void SetPageRects(const PageRects& moved) override { rects = moved; }
        void InvalidatePageArea() override { redrawn.push_back(rects.page.left); }

        PageRects rects{{0, 0, 9, 9}, {1, 1, 8, 8}};
        std::vector<int32_t> redrawn;
    } page;
    window.DoCommand(new MovePageCommand(page, {{5, 0, 14, 9}, {6, 1, 13, 8}}));
    history.Undo();
    EXPECT_EQ(page.rects.print, IntRect({1, 1, 8, 8}));
    // Each move redraws the page's area at the old place and then at the new one: 0 and 5 when
    // done, 5 and 0 when undone.
    EXPECT_EQ(page.redrawn, std::vector({0, 5, 5, 0}));
}

TEST_F(CommandProcessorTest, RedoReachesWhatWasSelectedWithoutACommand)
{
    TestWindow drawing{NewSquare(0, 0)};
    // Selects the square without telling the history. The move has to record this selection
    // itself, or redo would find nothing to move.
    drawing.artwork.children[0]->ToggleSelection();
    drawing.DoCommand(new MoveCommand(drawing.artwork, {5, 0}));
    drawing.history->Undo();
    drawing.history->Redo();
    EXPECT_EQ(Describe(drawing.artwork.children), "5,0*");
}

} // namespace
