/*
 * Runs the commands that group, ungroup, clear, paste and drop objects on a small 3D scene, and
 * compares the scene's tree as text. In that text * marks what is selected as a whole and + what
 * is selected in part, and an object without a name leaves an empty place. What cannot be read
 * from the tree is checked separately: the log of closed windows that the surroundings keep, and
 * the paint table and colour dictionary that pasted objects add to. Several tests undo and redo
 * with a change in between, because a redo must work on the document as it is then.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Commands/Structure/PasteObjectsCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

class SceneStructureTest : public testing::Test {
protected:
    // Expects the command to succeed. Tests of a refusal call the window directly and compare the
    // answer.
    std::string After(Command* command)
    {
        EXPECT_EQ(window.DoCommand(command), 0);
        return DescribeScene(scene);
    }

    // A cube "a" in the custom colour "teal".
    Command* NewPaste(const PasteObjectsCommand::Where& where)
    {
        Scene3D* const source = NewScene({NewCube("a", {500, 0, 0})}).release();
        ColorValue teal = ColorValue::Process(1, 0, 0.5f, 0);
        teal.kind = kColorCustom;
        // The custom colour is known by this name, which decides whether a paste adds it to the
        // document or takes the one already there.
        teal.SetName("teal");
        source->SetAttrIndex(nullptr, source->attributeTable->AddForColor(teal), false);
        Command* const paste = new PasteObjectsCommand(scene, *source, where);
        // Gives up the test's own hold on the source before the command has run, so the paste
        // cannot count on another owner.
        source->Release();
        return paste;
    }
    // The name must belong to a solid in the scene. Only its first surface is looked at, which is
    // enough because the paste paints a whole object alike.
    const PaintAttribute& PaintOf(const char* name)
    {
        return table[static_cast<GObject*>(scene.FindByName(name))->surfaces[0]->attrIndex];
    }

    TestSurroundings surroundings;
    // The second cube in g has no name, so that ungrouping has to make one up.
    TestWindow window{NewScene({NewCube("a"), NewGroup3D("g", {NewCube("b"), NewCube(nullptr)}), NewCube("c")})};
    Scene3D& scene = *window.scene;
    PaintAttributeTable& table = *scene.attributeTable;
};

TEST_F(SceneStructureTest, OnlyWholeObjectsAreGrouped)
{
    window.SelectObjects("a b c");
    // Only a part of g is selected through b, so g stays where it is and b loses its selection.
    // The new group takes a and c.
    EXPECT_EQ(After(new GroupCommand(scene)), "(g(b ) n8.1(a* c*)*)+");
}

TEST_F(SceneStructureTest, UngroupingNamesChildrenAndLeavesPlainSolids)
{
    window.SelectObjects("a g");
    // The cube a cannot be taken apart and is left in place. The nameless child becomes g-1 after
    // its group and its index there, where b has index 0.
    EXPECT_EQ(After(new UngroupCommand(scene)), "(a* c b* g-1*)+");
    EXPECT_EQ(surroundings.windows, "closed g; ");
}

TEST_F(SceneStructureTest, PlacedArtIsSplitIntoItsItems)
{
    scene.DeleteChildren();
    scene.AddChild(NewPlacedArt("Logo", {NewSquare(0, 0), NewPath("0 0 m 9 9 L", kArtHidden)}));
    scene.children[0]->Translate({0, 0, 7}, false);
    window.SelectObjects("Logo");
    EXPECT_EQ(After(new UngroupCommand(scene)), "(Logo-0* Logo-1*H)*");
    // The square's centre is at 5, 5 in the art, and the 7 comes from moving the whole. Each piece
    // has to keep the place of the object it came from.
    EXPECT_EQ(scene.children[0]->Bounds().GetCenter(), Vector3(5, 5, 7));
    window.history->Undo();
    // Ungrouping closes the window of the whole. Undoing it removes the pieces, so theirs are
    // closed in turn.
    EXPECT_EQ(surroundings.windows, "closed Logo; closed Logo-0; closed Logo-1; ");
}

TEST_F(SceneStructureTest, PlacedArtThatIsOneGroupGivesItsMembers)
{
    // Made ahead of the table because the flag has to be set on it before it goes into its group.
    ArtPath* const mask = NewSquare(0, 0);
    mask->SetFlags(kArtMask);
    const struct {
        const char* what;
        std::initializer_list<Art*> art;
        const char* result;
    } cases[] = {
        {"a group in a group", {NewGroup({NewGroup({NewSquare(0, 0), NewSquare(20, 0)})})}, "(Logo-0* Logo-1*)*"},
        {"a group beside another item",
         {NewGroup({NewSquare(0, 0), NewSquare(20, 0)}), NewSquare(40, 0)},
         "(Logo-0* Logo-1*)*"},
        {"a mask and what it clips", {NewGroup({mask, NewSquare(5, 0)})}, "(Logo-0* Logo-1*)*"},
    };
    // A lone group is opened down to its members, through a second group if need be. When there is
    // another item beside it, the group stays together as one piece.
    for (const auto& c : cases) {
        scene.DeleteChildren();
        scene.AddChild(NewPlacedArt("Logo", c.art));
        window.SelectObjects("Logo");
        EXPECT_EQ(After(new UngroupCommand(scene)), c.result) << c.what;
        // The first piece of the last case was the mask. Standing alone it has nothing to clip and
        // must be ordinary art.
        EXPECT_FALSE((*static_cast<ArtGObject&>(*scene.children[0]).GetEffectiveArt())[0]->flags & kArtMask);
    }
}

TEST_F(SceneStructureTest, WhatIsOneItemOrLockedIsNotTakenApart)
{
    scene.DeleteChildren();
    // With one item inside, a split would give the same object again, and g is refused for its
    // lock.
    scene.AddChild(NewPlacedArt("Logo", {NewSquare(0, 0)}));
    scene.AddChild(NewGroup3D("g", {NewCube("a")}));
    scene.children[1]->SetFlags(kObjectLocked);
    window.SelectObjects("Logo g");
    EXPECT_EQ(window.DoCommand(new UngroupCommand(scene)), kCommandRefused);
}

TEST_F(SceneStructureTest, PlacedArtKeepsItsHairlinesWhenItIsSplit)
{
    ArtPath* const square = NewSquare(0, 0);
    // A stroke of width 0 is still a stroke, and the piece must keep the flag that says so.
    square->SetAttrIndex(&table, table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 0), false);
    scene.DeleteChildren();
    scene.AddChild(NewPlacedArt("Logo", {square, NewSquare(20, 0)}));
    window.SelectObjects("Logo");
    After(new UngroupCommand(scene));
    EXPECT_TRUE((*static_cast<ArtGObject&>(*scene.children[0]).sourceArt)[0]->flags & kArtStroked);
}

TEST_F(SceneStructureTest, TheNameOfAPieceLeavesRoomForItsNumber)
{
    NameNumberedFrom(*scene.children[0], std::string(30, 'x').c_str(), 9);
    // The suffix takes two characters, so the base is cut from 30 to 29 and the whole name has 31.
    // Cutting the end instead would lose the number.
    EXPECT_EQ(scene.children[0]->GetName(), std::string(29, 'x') + "-9");
}

TEST_F(SceneStructureTest, ClearingTakesPartsOfGroupsAndClosesWindowsEachTime)
{
    window.SelectObjects("a b");
    // The g that is left is not empty: it still holds the nameless cube, which prints as nothing.
    EXPECT_EQ(After(new ClearCommand(scene)), "(g() c)");
    window.history->Undo();
    // Forgets the windows closed the first time, so that only what the redo closes is compared.
    surroundings.windows.clear();
    window.history->Redo();
    EXPECT_EQ(surroundings.windows.substr(0, 10), "closed a; ");
}

TEST_F(SceneStructureTest, PastedObjectsBringTheirPaintAndLeaveOnlyTheirColours)
{
    window.DoCommand(NewPaste({scene.FindByName("g"), kPlaceInto}));
    // Taken between the two pastes, so it already includes the paint of a1. Undoing the second
    // paste must come back to this number.
    const int32_t count = table.Count();
    EXPECT_EQ(After(NewPaste({scene.FindByName("g"), kPlaceBefore})), "(a a2* g(b  a1) c)+");
    EXPECT_STREQ(PaintOf("a1").fillColor.GetName(), "teal");
    // The colour is the same, but each paste brings an entry of its own, which is why one can be
    // undone without touching the other.
    EXPECT_NE(&PaintOf("a1"), &PaintOf("a2"));

    window.history->Undo();
    EXPECT_EQ(table.Count(), count);
    // The named colour stays in the dictionary after the undo, unlike the entry in the table.
    EXPECT_EQ(table.dictionary->entries.Count(), 1);

    // Takes the place in the table that the undone paste had used, so a redo that reused its old
    // indices would paint a2 with this grey.
    table.AddForColor(ColorValue::Gray(0.123f));
    window.history->Redo();
    EXPECT_STREQ(PaintOf("a2").fillColor.GetName(), "teal") << "the table has grown meanwhile";
}

TEST_F(SceneStructureTest, PastedObjectsTakeTheColoursThatTheDocumentHasByTheSameNames)
{
    // The same name as the pasted colour but other values: k is 1 here and 0 in the source, which
    // shows whose colour was used.
    ColorValue own = ColorValue::Process(0, 0, 0, 1);
    own.kind = kColorCustom;
    own.SetName("teal");
    table.dictionary->InsertSorted(own.Clone());
    scene.SetAttrIndex(nullptr, table.AddForColor(own), false);

    window.DoCommand(NewPaste({}));
    for (const char* object : {"c", "a1"})
        EXPECT_EQ(PaintOf(object).fillColor.k, 1) << object;
    window.history->Undo();
    EXPECT_EQ(table.dictionary->entries[0]->k, 1);
    table.dictionary->entries[0]->k = 0.5f; // in another window
    window.history->Redo();
    // The redo looks the name up again and finds the new value. Had it kept the colour from the
    // first run, k would be 1.
    EXPECT_EQ(PaintOf("a1").fillColor.k, 0.5f);
}

TEST_F(SceneStructureTest, PastedObjectsLandInTheMiddleOfTheViewOrAtTheDrop)
{
    RecordingPort port;
    CameraMapping view = FrontView(&port);
    window.DoCommand(NewPaste({.view = &view}));
    // The source cube lies at x = 500, so a result near 0 shows that it was moved to the middle of
    // the view.
    EXPECT_NEAR(scene.FindByName("a1")->Bounds().GetCenter().x, 0, 1);
    // In this view one unit on the screen is one in the scene, so a drop 100 to the right of the
    // middle lands near x = 100.
    window.DoCommand(NewPaste({.view = &view, .dropPoint = Point2D(kFrontViewMiddle + 100, kFrontViewMiddle)}));
    EXPECT_NEAR(scene.FindByName("a2")->Bounds().GetCenter().x, 100, 1);
}

TEST_F(SceneStructureTest, DroppedObjectsMoveIntoAGroup)
{
    window.SelectObjects("a c");
    EXPECT_EQ(After(new DropCommand(window, scene.FindByName("g"), kPlaceInto)), "(g(b  a* c*)+)+");
}

TEST_F(SceneStructureTest, AnEmptyGroupIsHiddenOrLockedAsBeforeOnceThePasteIsUndone)
{
    GGroup* const group = NewGroup3D("empty", {});
    scene.AddChild(group);
    // The three states share one group. While something is in it both flags must be off, and the
    // undo has to restore the exact value, including 0.
    for (const uint32_t flags : {0u, uint32_t{kObjectLocked}, kObjectHiddenOrLocked}) {
        group->flags = flags;
        EXPECT_EQ(window.DoCommand(NewPaste({group, kPlaceInto})), 0);
        EXPECT_EQ(group->flags & kObjectHiddenOrLocked, 0);
        window.history->Undo();
        EXPECT_EQ(group->flags, flags);
    }
}

TEST_F(SceneStructureTest, NothingIsDroppedOntoAGroupThatGoesWithItsSolids)
{
    GGroup& group = *AsGroup(scene.FindByName("g"));
    // One face in each solid is enough to make the drop concern both solids of g. With all its
    // content on the move, g can be a target neither for a place inside it nor for one before it.
    for (Object3D* solid : group.children) {
        Surface3D& face = *static_cast<GObject*>(solid)->surfaces[0];
        face.Select(1, 0);
        face.ChildSelectionChanged(kModeRecount, nullptr);
    }
    window.RecordSelection();
    for (const Placement placement : {kPlaceInto, kPlaceBefore})
        EXPECT_EQ(window.DoCommand(new DropCommand(window, &group, placement)), kCommandRefused);
    EXPECT_EQ(DescribeScene(scene), "(a g(b+ +)+ c)+");
}

} // namespace
