/*
 * Tests the base Command: how it compares the selections from before and after, how it counts its
 * references to them, and what Undo, Redo and the flag calls do by default. Selections are built
 * with a single entry each, so that a case differs in the record, the object or the bounds alone.
 */
#include "App/Art/Command.h"

#include "App/Geometry/CountedSelection.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

CountedSelection* NewSelection(BaseObject& object, float height)
{
    auto* const selection = new CountedSelection;
    auto* const entry = new SelectionState(&object);
    entry->bounds.max.z = height;
    selection->AppendNew(entry);
    return selection;
}

TEST(Command, TellsWhetherTheSelectionHasChanged)
{
    const std::unique_ptr<ArtPath> first(NewSquare(0, 0));
    // It lies exactly where the first square does, so a difference between the two can come only
    // from the object's identity.
    const std::unique_ptr<ArtPath> second(NewSquare(0, 0));
    CountedSelection* const selected = NewSelection(*first, 1);
    CountedSelection* const moved = NewSelection(*first, 2);
    CountedSelection* const other = NewSelection(*second, 1);
    for (CountedSelection* selection : {selected, moved, other})
        selection->AddReference();
    // A touched flag outweighs an identical record, while two records for the same object count as
    // unchanged although their heights are 1 and 2.
    const struct {
        const char* what;
        CountedSelection *before, *after;
        uint32_t flags;
        bool changed;
    } cases[] = {
        {"nothing was or is selected", nullptr, nullptr, 0, false},
        {"the same record", selected, selected, 0, false},
        {"the same record, touched", selected, selected, kCmdSelectionTouched, true},
        {"nothing before", nullptr, selected, 0, true},
        {"nothing after", selected, nullptr, 0, true},
        {"the same object elsewhere", selected, moved, 0, false},
        {"another object", selected, other, 0, true},
    };
    for (const auto& c : cases) {
        Command command;
        command.SetFlags(c.flags);
        command.SetBefore(c.before);
        command.SetAfter(c.after);
        EXPECT_EQ(command.SelectionChanged(), c.changed) << c.what;
    }
    for (CountedSelection* selection : {selected, moved, other}) {
        // Each command is gone by now, so a count of one shows that they gave back every reference
        // they took.
        EXPECT_EQ(selection->references, 1u);
        selection->Release();
    }
}

TEST(Command, IsDoneAgainByDoingIt)
{
    class Counter : public Command {
    public:
        int Do() override { return ++times; }

        int times = 0;
    } counter;
    EXPECT_EQ(counter.Do(), 1);
    // The default Undo reports success without touching the counter, so the 2 that follows comes
    // from Redo calling Do once more.
    EXPECT_EQ(counter.Undo(), 0);
    EXPECT_EQ(counter.Redo(), 2);
    counter.SetFlags(kCmdUndoable | kCmdObjectsChanged);
    counter.ClearFlags(kCmdUndoable);
    // TestFlags is satisfied by any one of the given flags: the changed flag is still set although
    // the undoable one was cleared.
    EXPECT_TRUE(counter.TestFlags(kCmdUndoable | kCmdObjectsChanged));
    EXPECT_FALSE(counter.TestFlags(kCmdUndoable));
}

} // namespace
