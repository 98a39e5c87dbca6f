/*
 * Checks that recolouring the stroke of two selected lines through MaterialEdit leaves their
 * dashes, caps and joins alone. The fixture gives each line its own table entry, PaintRed runs the
 * edit as an undoable command, and the tests read the entries back through the index each line
 * then holds.
 */
#include "App/Dialog/Paint/MaterialEdit.h"

#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"

#include <gtest/gtest.h>

namespace {

// Two lines that differ only in what the palette does not show.
class MaterialEditOfLines : public testing::Test {
protected:
    MaterialEditOfLines()
    {
        constexpr float kDashes[] = {6, 3};
        PaintAttribute dashed, round;
        dashed.SetDash(1, kDashes, 2);
        round.lineCap = round.lineJoin = 2;
        int32_t child = 0;
        // The table gets a clone, because dashed and round end with the constructor.
        for (const PaintAttribute* line : {&dashed, &round})
            window.artwork.children[child++]->SetAttrIndex(&table, table.AddUnique(line->Clone()), false);
        window.SelectArt({0, 1});
    }

    const PaintAttribute& PaintOf(int index) { return table[window.artwork.children[index]->GetAttrIndex()]; }

    void PaintRed()
    {
        IntList indexes;
        window.artwork.CollectAttrIndexes(indexes, true);
        MaterialEdit edit(table, indexes);
        edit.SetColor(kStrokeSlot, ColorValue::Process(0, 1, 1, 0));
        window.DoCommand(edit.NewCommand(window.artwork, table));
    }

    // Members are built in this order and destroyed in reverse, so the surroundings and the table
    // outlive the window whose art refers to them.
    TestSurroundings surroundings;
    PaintAttributeTable table;
    TestWindow window{NewSquare(0, 0), NewSquare(20, 0)};
};

TEST_F(MaterialEditOfLines, EachKeepsItsDashesCapsAndJoins)
{
    PaintRed();
    for (const int line : {0, 1})
        EXPECT_EQ(PaintOf(line).strokeColor.m, 1);
    EXPECT_EQ(PaintOf(0).DashCount(), 2);
    // Nothing set a cap on the dashed line, so 1 is simply what it began with.
    EXPECT_EQ(PaintOf(0).lineCap, 1);
    EXPECT_EQ(PaintOf(1).DashCount(), 0);
    EXPECT_EQ(PaintOf(1).lineJoin, 2);
}

TEST_F(MaterialEditOfLines, WhatIsMadeNextIsPaintedSoWithoutDashes)
{
    PaintRed();
    EXPECT_EQ(table[table.currentIndex].strokeColor.m, 1);
    EXPECT_EQ(table[table.currentIndex].DashCount(), 0);
    const int32_t count = table.Count();
    window.history->Undo();
    EXPECT_EQ(table.currentIndex, 0);
    window.history->Redo();
    // Redo has to find the entries of the first run again and add none.
    EXPECT_EQ(table.Count(), count);
    EXPECT_EQ(table[table.currentIndex].DashCount(), 0);
    EXPECT_EQ(PaintOf(0).DashCount(), 2);
}

} // namespace
