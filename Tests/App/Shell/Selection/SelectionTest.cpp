/*
 * Drives menus, keys and clicks against small scenes in which some objects are hidden or locked,
 * and compares the scene, written as a string, with what is expected. The tests cover which
 * commands are offered, what deleting and cutting leave behind, and what undo restores. In the
 * strings H, L and * follow what is hidden, locked and selected.
 */
#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Scene/ViewModes.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

// What the menus and keys do to a selection with hidden and locked objects in it.
class Selections : public ObjectWindowFixture {
public:
    static constexpr int16_t kTakingCommands[] = {kMenuCut,        kMenuCopy,  kMenuClear,       kMenuDuplicate,
                                                  kMenuMapArtwork, kMenuGroup, kMenuBringToFront};

    // One letter for each of those commands that is offered.
    std::string Offered()
    {
        std::string offered;
        // A letter is paired with its command by position, so the string and kTakingCommands must
        // keep the same order and length.
        for (std::size_t i = 0; i < std::size(kTakingCommands); ++i)
            if (CanChoose(kTakingCommands[i]))
                offered += "XCDUMGF"[i];
        return offered;
    }

    void ClickBox(int index) // on its left edge
    {
        // The boxes stand at x = -150, 0 and 150, and the click goes 50 to the left of the center:
        // for index 1 that is -200 + 150 = -50.
        Click(OnScreen({-200.0f + 150 * index, 20, 50}));
    }
    std::string Boxes() { return DescribeScene(*Doc().scene); }

    void AddThreeBoxes()
    {
        for (const float x : {-150.0f, 0.0f, 150.0f})
            AddBox({x, 0, 0});
        const char* const names[] = {"a", "b", "c"};
        for (int i = 0; i < 3; ++i)
            Object(i).SetName(names[i]);
    }
};

TEST_F(Selections, WhatIsHiddenOutlivesWhatIsDeletedNext)
{
    AddThreeBoxes();
    ClickBox(0);
    Press("Ctrl+H");
    EXPECT_EQ(Boxes(), "(aH b c)");
    // If the hidden box were still selected, adding b with Shift would let Delete take both.
    Hold("Shift");
    ClickBox(1);
    LetGo("Shift");
    Press("Delete");
    EXPECT_EQ(Boxes(), "(aH c)");
    Press("Ctrl+Z");
    ClickBox(1);
    // With b selected the inverse is c alone; the hidden box must not join it.
    Choose(kMenuInvertSelection);
    Press("Delete");
    EXPECT_EQ(Boxes(), "(aH b)");
    // The first undo brings c back, the second takes back Hide. The clicks and the inversion in
    // between take no undo step of their own.
    Press("Ctrl+Z");
    Press("Ctrl+Z");
    EXPECT_EQ(Boxes(), "(a* b c)+") << "with Hide undone it is selected as it was";
}

TEST_F(Selections, OfferWhatCanBeDoneToSomeOfThem)
{
    AddThreeBoxes();
    const struct {
        const char* what;
        std::vector<int> locked, selected;
        const char* offered;
    } cases[] = {
        {"one free box", {}, {0}, "XCDUMF"},
        {"one that is locked", {0}, {0}, "C"},
        {"a locked and a free one", {0}, {0, 1}, "XCDUF"},
        {"a locked and two free ones", {0}, {0, 1, 2}, "XCDUG"},
        {"nothing", {}, {}, ""},
    };
    for (const auto& c : cases) {
        // The same three boxes serve all cases, so the locks and the selection of the former case
        // are cleared first.
        for (int i = 0; i < 3; ++i)
            Object(i).flags &= ~kObjectLocked;
        for (const int index : c.locked)
            Object(index).flags |= kObjectLocked;
        if (CanChoose(kMenuDeselectAll))
            Choose(kMenuDeselectAll);
        Hold("Shift");
        for (const int index : c.selected)
            ClickBox(index);
        LetGo("Shift");
        EXPECT_EQ(Offered(), c.offered) << c.what;
    }
}

TEST_F(Selections, ALockedMemberStaysWhereTheOthersOfItsGroupAreCut)
{
    AddThreeBoxes();
    Press("Ctrl+A");
    Press("Ctrl+G");
    Object(0).SetName("g");
    Doc().DoCommand(Doc().NewDeselectCommand());
    Doc().DoCommand(
        new SelectObjectCommand(Doc().scene->FindByName("b"), kModeSelectObject, SelectObjectCommand::kSelect));
    Press("Ctrl+L");
    EXPECT_EQ(Boxes(), "(g(a b*L c)+)+");
    // The same pointer on top of the undo stack after Delete shows that no command was added, not
    // even an empty one.
    const Command* const lock = Doc().commandProcessor->UndoCommand();
    Press("Delete");
    EXPECT_EQ(Doc().commandProcessor->UndoCommand(), lock) << "nothing was to be deleted";

    Press("Ctrl+A");
    Press("Ctrl+X");
    // Cutting takes a and c. The group has to stay as the parent of b, so it remains too.
    EXPECT_EQ(Boxes(), "(g(b*L)*L)*L");
    Press("Ctrl+V");
    EXPECT_EQ(ObjectCount(), 2);
    // The pasted group holds just the two members that were cut, not the locked one.
    EXPECT_EQ(AsGroup(&Object(1))->children.Count(), 2);
    Press("Ctrl+Z");
    Press("Ctrl+Z");
    EXPECT_EQ(Boxes(), "(g(a* b*L c*)*)*");
}

TEST_F(Selections, InADrawingOneLockedItemLeavesTheCommandsToTheOthers)
{
    OpenNewArtwork();
    for (const float x : {-60.0f, 0.0f, 60.0f})
        Draw(kRectangleTool, {x, 20}, {x + 40, -20});
    // The rectangles begin at x = -60, 0 and 60, so a click at the origin hits the left edge of
    // the middle one, which is then locked.
    Use(kSelectionTool);
    ClickAt({0, 0});
    Press("Ctrl+L");
    Press("Ctrl+A");
    EXPECT_EQ(Offered(), "XCDUG");
    const std::string before = Extent();
    Press("Right");
    EXPECT_NE(Extent(), before);
    Press("Delete");
    EXPECT_EQ(Items().Count(), 1);
    Press("Ctrl+Z");
    EXPECT_EQ(Items().Count(), 3);
}

} // namespace
