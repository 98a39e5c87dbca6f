/*
 * Checks how commands that change paint treat the attribute table, the artwork that refers to its
 * entries by index, and a dictionary of custom colours. The fixture fills entries 0 to 2 of the
 * table and selects three squares; a test then sets up a material, runs a command through the
 * window and compares indexes and colours after doing, undoing and redoing it. As artwork holds
 * mere indexes, several tests turn on whether undo may take an added entry off the end of the
 * table, or must leave it there for redo to find.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Paint/ApplyMaterialCommand.h"
#include "App/Commands/Paint/DeleteCustomColorsCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// Built from a process colour so that it has a mixture, then turned into a custom colour by its
// kind and name. The tests tell mixtures apart by the cyan value in c.
ColorValue Custom(const char* name, float cyan)
{
    ColorValue color = ColorValue::Process(cyan, 0, 0, 0);
    color.kind = kColorCustom;
    color.SetName(name);
    return color;
}

// Three squares, painted with the attributes 1, 2 and 1.
class PaintCommandsTest : public testing::Test {
protected:
    PaintCommandsTest()
    {
        for (const float level : {0.0f, 0.1f, 0.2f})
            table.AddFillStroke(ColorValue::Gray(level), ColorValue::Gray(level), 1);
        for (int32_t i = 0; i < 3; i++)
            window.artwork.children[i]->SetAttrIndex(&table, 1 + i % 2, false);
        window.SelectArt({0, 1, 2});
        material.fillColor = ColorValue::Gray(0.9f);
        material.kd = 0.25f;
    }

    // The bits in fields choose what is taken from material. The rest comes from the table entry
    // with the index source or, with kPerPart, from the paint that a part already has. Returns the
    // answer of DoCommand, so a refusal can be checked.
    int Apply(uint32_t fields, int32_t source)
    {
        return window.DoCommand(new ApplyMaterialCommand(window.artwork, table, material, fields, source));
    }
    std::vector<int32_t> Indexes()
    {
        IntList indexes;
        window.artwork.CollectAttrIndexes(indexes, false);
        return {indexes.begin(), indexes.end()};
    }

    TestSurroundings surroundings;
    PaintAttributeTable table;
    PaintAttribute material;
    // Members are destroyed in reverse order, so the window goes before the table that its
    // commands were given by reference.
    TestWindow window{NewSquare(0, 0), NewSquare(1, 0), NewSquare(2, 0)};
};

TEST_F(PaintCommandsTest, OneAttributeForAllBecomesTheCurrentOne)
{
    // The stroke bit is not set, so the stroke comes from entry 2 with its level of 0.2. One new
    // entry, index 3, serves the three squares, and undo takes the count from 4 back to 3.
    Apply(kMaterialFill | kMaterialReflection, 2);
    EXPECT_EQ(Indexes(), std::vector({3, 3, 3}));
    EXPECT_EQ(table.currentIndex, 3);
    EXPECT_EQ(table[3].fillColor.c, 0.9f);
    EXPECT_EQ(table[3].strokeColor.c, 0.2f);
    EXPECT_EQ(table[3].GetShader(), kShadeDiffuse);
    window.history->Undo();
    EXPECT_EQ(table.Count(), 3);

    window.SelectArt({});
    EXPECT_EQ(Apply(kMaterialFill, 0), kCommandRefused);
}

TEST_F(PaintCommandsTest, EachPartKeepsTheRestOfItsPaint)
{
    // Two different entries are in use, so two are added: 3 is made from 1 and shared by the outer
    // squares, 4 is made from 2 and keeps its fill of 0.2.
    Apply(kMaterialReflection, ApplyMaterialCommand::kPerPart);
    EXPECT_EQ(Indexes(), std::vector({3, 4, 3}));
    EXPECT_EQ(table[4].fillColor.c, 0.2f);
    EXPECT_EQ(table[4].kd, 0.25f);
    EXPECT_EQ(table[4].GetShader(), kShadePhong);
}

TEST_F(PaintCommandsTest, ATintForAllLeavesWhatHasNoFillWithoutOne)
{
    // These become the entries 3 and 4 for the first two squares, while the third still has 1.
    // Three different entries in use lead to three new ones, 5 to 7.
    table.AddFillStroke(Custom("Sea", 0.8f), ColorValue::Gray(0), 1);
    table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 1);
    for (int32_t i = 0; i < 2; i++)
        window.artwork.children[i]->SetAttrIndex(&table, 3 + i, false);
    material.fillColor = Custom("Sea", 0); // as the palette has a mixture, without its inks
    material.fillColor.tint = 0.5f;
    // The bits for the inks lie in runs of kInksPerColor, one run for a colour slot. Offset 4 in
    // the run of the fill is the bit for its tint.
    constexpr uint32_t kTintOfFill = kCyanBit << (kInksPerColor * kFillSlot + 4);
    Apply(kMaterialFill | kTintOfFill, ApplyMaterialCommand::kPerPart);
    EXPECT_EQ(Indexes(), std::vector({5, 6, 7}));
    // The 0.8 is the square's own cyan. If the whole fill were copied, this would be the 0 from
    // material.
    EXPECT_EQ(table[5].fillColor.c, 0.8f);
    EXPECT_EQ(table[5].fillColor.tint, 0.5f);
    EXPECT_EQ(table[6].fillColor.kind, kColorNone);
}

TEST_F(PaintCommandsTest, StrokesOfPlacedArtworkBecomeAreasInTheirColor)
{
    TestWindow document(NewScene({NewPlacedArt("p", {NewSquare(0, 0)})}));
    document.SelectObjects("p");
    const ArtGObject& placed = static_cast<ArtGObject&>(*document.scene->children[0]);
    PaintAttributeTable& paints = *document.scene->attributeTable;
    const auto apply = [&](uint32_t fields) {
        document.DoCommand(new ApplyMaterialCommand(*document.scene, paints, material, fields, 0));
    };
    const auto fills = [&](const ArtList& art) {
        std::vector<float> levels;
        for (const Art* item : art)
            levels.push_back(paints[item->GetAttrIndex()].fillColor.c);
        return levels;
    };
    material.strokeColor = ColorValue::Gray(0.25f);
    material.lineWidth = 2;
    apply(kMaterialFill | kMaterialStroke | kMaterialLineWidth);
    // The stroke has become a second item whose fill is the stroke colour, 0.25. replacementArt
    // has the square with its new fill but without that area.
    EXPECT_EQ(fills(*placed.sourceArt), std::vector({0.9f, 0.25f}));
    EXPECT_EQ(fills(*placed.replacementArt), std::vector({0.9f}));
    // The square reaches from 0 to 10 and a line of width 2 lies half outside it, which adds 1 on
    // each side.
    EXPECT_EQ((*placed.sourceArt)[1]->Bounds(), Rect2D(-1, -1, 11, 11));
    EXPECT_TRUE(document.history->UndoCommand()->TestFlags(kCmdObjectsChanged)) << "its outlines are drawn anew";

    material.lineWidth = 0;
    apply(kMaterialStroke | kMaterialLineWidth);
    EXPECT_TRUE((*placed.sourceArt)[0]->flags & kArtStroked) << "a hairline has no area";
    document.history->Undo();

    material.strokeColor.kind = kColorNone;
    // The width in material is still 0, but its bit is left out here, so it does not count.
    // Without a stroke colour no area is made and replacementArt goes back to null.
    apply(kMaterialFill | kMaterialStroke);
    EXPECT_EQ(fills(*placed.sourceArt), std::vector({0.9f}));
    EXPECT_EQ(placed.replacementArt, nullptr);
    document.history->Undo();
    EXPECT_EQ(fills(*placed.sourceArt), std::vector({0.9f, 0.25f}));
    document.history->Undo();
    EXPECT_EQ(Describe(*placed.sourceArt), "0,0");
    EXPECT_EQ(placed.replacementArt, nullptr);
}

TEST_F(PaintCommandsTest, WithoutMemoryPlacedArtworkStaysAsItIs)
{
    TestWindow document(NewScene({NewPlacedArt("p", {NewSquare(0, 0)})}));
    document.SelectObjects("p");
    const ArtGObject& placed = static_cast<ArtGObject&>(*document.scene->children[0]);
    const auto apply = [&](int successes) {
        // The command is created before the fault begins, so that the failures hit the work of
        // doing it and not its construction.
        auto* const command = new ApplyMaterialCommand(*document.scene, *document.scene->attributeTable, material,
                                                       kMaterialStroke | kMaterialLineWidth, 0);
        const AllocationFault fault(successes);
        return document.DoCommand(command);
    };
    material.strokeColor = ColorValue::Gray(0.25f);
    material.lineWidth = 2;
    int successes = 0;
    // Each round lets one more allocation succeed, so the failure moves step by step through the
    // command until it gets through and answers 0. After a failure the artwork must be as before,
    // or the next round would start from a half-changed state.
    while (apply(successes) != 0) {
        ASSERT_EQ(Describe(*placed.sourceArt), "0,0");
        ASSERT_EQ(placed.replacementArt, nullptr);
        ++successes;
    }
    // Shows that the loop met a good number of failing places and did not succeed at once.
    EXPECT_GT(successes, 10);
    EXPECT_NE(placed.replacementArt, nullptr);
}

TEST_F(PaintCommandsTest, AttributesThatOthersMayNeedStayAndAreUsedAgain)
{
    const std::unique_ptr<ArtPath> elsewhere(NewSquare(0, 0));
    // Index 3 is the one that Apply is about to add, so this path uses the new entry from outside
    // the window's artwork.
    elsewhere->attrIndex = 3;
    surroundings.artInWindow = elsewhere.get();
    Apply(kMaterialFill, 0);
    window.history->Undo();
    EXPECT_EQ(table.Count(), 4) << "an object window uses it";

    surroundings.artInWindow = nullptr;
    // This takes index 4, behind the entry that the command added. Redo has to find 3 again
    // instead of adding a sixth, and undo may not remove 3, because index 4 would then mean
    // another paint.
    table.AddForColor(ColorValue::Gray(0.7f));
    window.history->Redo();
    EXPECT_EQ(Indexes(), std::vector({3, 3, 3}));
    window.history->Undo();
    EXPECT_EQ(table.Count(), 5) << "the table no longer ends with it";
}

TEST_F(PaintCommandsTest, ACopyKeepsItsPaintWhenTheTableGrowsWhileItIsUndone)
{
    Apply(kMaterialFill, 0);
    auto* const duplicate = new TransformCommand(window.Target(), Matrix4(), true, true);
    duplicate->PostDuplicate();
    window.DoCommand(duplicate);
    // Taken while both commands are done, so it shows the indexes that must come back.
    const std::vector<int> painted = Indexes();
    window.history->Undo();
    window.history->Undo();

    // The undone duplicate still holds copies painted with index 3, so undoing the paint has to
    // leave that entry in the table. Otherwise this grey would take index 3 and the copies would
    // return in the wrong colour.
    table.AddForColor(ColorValue::Gray(0.7f));
    window.history->Redo();
    window.history->Redo();
    EXPECT_EQ(Indexes(), painted);
    EXPECT_EQ(table[painted.back()].fillColor.c, 0.9f);
}

TEST_F(PaintCommandsTest, AttributesFollowRemovedAndRenamedCustomColours)
{
    CCDict colors;
    for (const char* name : {"a", "b", "c"})
        colors.Add(Custom(name, 0.5f).Clone(), false);
    // Entry 3 uses "a" as its fill and entry 4 uses it as its stroke, because the two are replaced
    // differently: a fill turns grey and a stroke is dropped.
    table.AddFillStroke(Custom("a", 0.5f), Custom("c", 0.5f), 1);
    table.AddFillStroke(Custom("b", 0.5f), Custom("a", 0.5f), 1);
    material.fillColor = Custom("a", 0.5f);
    surroundings.paletteMaterial = &material;

    // "a" goes, and the other two change their order.
    std::unique_ptr<CCDict> before(colors.Clone());
    auto removed = std::make_unique<CCDict>();
    removed->Add(colors.entries.PopFront(), false);
    auto changed = std::make_unique<NameList>();
    for (ColorValue* color : colors.entries) {
        // The entry must be made while the colour still has its old name. Then "b" becomes "z" and
        // "c" becomes "y", which reverses their order by name.
        ChangedColor* const entry = new ChangedColor(*color);
        NameList::SetEntryName(*entry, color->GetName());
        color->SetName(entry->formerName == "b" ? "z" : "y");
        color->c = 1;
        changed->InsertSorted(entry);
    }
    window.DoCommand(new DeleteCustomColorsCommand(nullptr, table, std::move(before), colors, std::move(removed),
                                                   std::move(changed)));
    table.AddForColor(ColorValue::Gray(0.7f));

    // The first round checks the command as done at first, the second as redone. The grey at index
    // 5 was added later and must survive the undo.
    for (int round = 0; round < 2; round++) {
        EXPECT_TRUE(table[3].fillColor.Equals(ColorValue::Gray(0.75f)));
        EXPECT_TRUE(table[3].strokeColor.Equals(Custom("y", 1)));
        EXPECT_TRUE(table[4].fillColor.Equals(Custom("z", 1)));
        EXPECT_EQ(table[4].strokeColor.kind, kColorNone);
        EXPECT_EQ(material.fillColor.kind, kColorGray);
        EXPECT_EQ(colors.entries.Count(), 2);

        window.history->Undo();
        EXPECT_TRUE(table[4].fillColor.Equals(Custom("b", 0.5f)));
        EXPECT_EQ(table[5].fillColor.c, 0.7f);
        EXPECT_STREQ(material.fillColor.GetName(), "a");
        EXPECT_EQ(colors.entries.Count(), 3);
        window.history->Redo();
    }
    // The command works on colors, a local that is destroyed before the fixture's window, so the
    // history has to let go of it here.
    window.history->Clear();
}

TEST(NameList, KeepsItsEntriesInTheOrderOfTheirNames)
{
    const ColorValue colors[] = {Custom("C", 0), Custom("A", 0), Custom("B", 0)};
    NameList list;
    EXPECT_EQ(list.Find(colors[0]), -1);
    // Removing a name from an empty list must do no harm. After the insertions the order is A, B,
    // C, so "C" is at 2, and once "A" is gone "B" moves to 0.
    list.RemoveByName(colors[0]);
    for (const ColorValue& color : colors)
        list.InsertSorted(new ChangedColor(color));
    EXPECT_EQ(list.Find(colors[0]), 2);
    list.RemoveByName(colors[1]);
    EXPECT_EQ(list.Find(colors[2]), 0);
}

} // namespace
