/*
 * Runs the commands that hide, show, lock, unlock, make guides and rename, and compares the scene
 * or artwork with an expected description. Each test sets up a window, selects where the command
 * needs it, and sends the command through DoCommand so that the window's history can undo it. Undo
 * has to bring back the flags, selection or name exactly as they were, including flags that were
 * already set before the command.
 */
#include "App/Commands/State/FlagCommands.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/State/RenameCommand.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// In the descriptions, * is selected, H hidden and L locked. A group gets H or L once all its
// parts have it: hiding the selection hides b beside the hidden c, so g becomes hidden too.
// Showing or unlocking all also selects just the objects it changed.
TEST(FlagCommands, ChangeTheRightObjectsAndChangeThemBack)
{
    using Make = Command* (*)(Scene3D&);
    // The scene is made after this table, so each entry holds a function that builds its command
    // later. The written return type is needed for the lambdas to convert to Make.
    const struct {
        Make make;
        const char* result;
    } cases[] = {
        {[](Scene3D& s) -> Command* { return new HideObjectsCommand(s, HideObjectsCommand::kHideSelection); },
         "(aH g(bLH cH)H dL)"},
        {[](Scene3D& s) -> Command* { return new HideObjectsCommand(s, HideObjectsCommand::kHideOthers); },
         "(a*H g(b*L cH)+ dLH)+"},
        {[](Scene3D& s) -> Command* { return new HideObjectsCommand(s, HideObjectsCommand::kShowSelection); },
         "(a* g(b*L cH)+ dL)+"},
        {[](Scene3D& s) -> Command* { return new HideObjectsCommand(s, HideObjectsCommand::kShowAll); },
         "(a* g(bL c*)+ dL)+"},
        {[](Scene3D& s) -> Command* { return new LockCommand(s, LockCommand::kSelection); }, "(a*LH g(b*L cH)+ dL)+"},
        {[](Scene3D& s) -> Command* { return new LockCommand(s, LockCommand::kOthers); }, "(a*H g(b*L cLH)+L dL)+"},
        {[](Scene3D& s) -> Command* { return new UnlockCommand(s, UnlockCommand::kSelection); }, "(a*H g(b* cH)+ dL)+"},
        {[](Scene3D& s) -> Command* { return new UnlockCommand(s, UnlockCommand::kAll); }, "(aH g(b* cH)+ d*)+"},
    };
    TestWindow window(NewScene({NewCube("a"), NewGroup3D("g", {NewCube("b"), NewCube("c")}), NewCube("d")}));
    Scene3D& scene = *window.scene;
    FlagNamed(scene, "a c", kObjectHidden);
    FlagNamed(scene, "b d", kObjectLocked);
    window.SelectObjects("a b");
    // Redo is checked as well as the first run. The last Undo must restore the start exactly,
    // because the next case begins from it.
    for (const auto& c : cases) {
        window.DoCommand(c.make(scene));
        window.history->Undo();
        window.history->Redo();
        EXPECT_EQ(DescribeScene(scene), c.result);
        window.history->Undo();
        EXPECT_EQ(DescribeScene(scene), "(a*H g(b*L cH)+ dL)+");
    }
}

TEST(FlagCommands, PlacedArtworkIsLockedWithAllPartsOfItsGroups)
{
    TestWindow window(NewScene({NewPlacedArt("p", {NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0)})})})}));
    // This reference is kept across all the commands, so the locks have to change in this very
    // list.
    const ArtList& art = *static_cast<ArtGObject&>(*window.scene->children[0]).sourceArt;
    window.SelectObjects("p");
    window.DoCommand(new LockCommand(*window.scene, LockCommand::kSelection));
    EXPECT_EQ(Describe(art), "(0,0L (20,0L)L)L");
    window.DoCommand(new UnlockCommand(*window.scene, UnlockCommand::kAll));
    EXPECT_EQ(Describe(art), "(0,0 (20,0))");
    window.history->Undo();
    EXPECT_EQ(Describe(art), "(0,0L (20,0L)L)L");
}

TEST(FlagCommands, GuidesAreMadeOfWholeObjectsAndThoseThatWereStay)
{
    TestWindow window{NewGroup({NewSquare(0, 0), NewPath("1 0 m 9 9 L", kArtGuide)}), NewSquare(2, 0)};
    const ArtList& inGroup = AsInnerContainer(window.artwork.children[0])->children;
    // Only the part that is already a guide is selected. The command must still reach the whole
    // group through it, and leave the square outside alone.
    inGroup[1]->ToggleSelection();
    window.RecordSelection();
    window.DoCommand(new GuidesCommand(window.artwork, GuidesCommand::kMake));
    EXPECT_EQ(Describe(window.artwork.children), "(0,0* 1,0*)* 2,0");
    EXPECT_EQ(window.artwork.children[0]->TestFlagsDeep(kArtGuide), kFlagsEverywhere);
    window.history->Undo();
    // Undo clears the flag only where the command set it: the square loses it, the path keeps its
    // own.
    EXPECT_FALSE(inGroup[0]->flags & kArtGuide);
    EXPECT_TRUE(inGroup[1]->flags & kArtGuide);
}

TEST(RenameCommand, CutsTheNameAndGivesBackNone)
{
    TestWindow window{NewSquare(0, 0)};
    Art& art = *window.artwork.children[0];
    // Of 40 characters, the first 31 remain.
    window.DoCommand(new RenameCommand(art, std::string(40, 'x')));
    EXPECT_EQ(art.GetName(), std::string(31, 'x'));
    window.history->Undo();
    // The art had no name before, so Undo must give back a null pointer and not an empty string.
    EXPECT_EQ(art.GetName(), nullptr);
}

} // namespace
