/*
 * Tests that selecting everything leaves out hidden objects and art, yet takes a group with a
 * hidden member as a whole, and that duplicating such a group copies only what is visible.
 */
#include "App/Commands/SelectAllCommand.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

TEST(SelectAllCommand, PassesOverWhatIsHiddenInAScene)
{
    TestWindow window(NewScene(
        {NewCube("a"), NewGroup3D("g", {NewCube("b"), NewCube("c")}), NewGroup3D("h", {NewCube("d"), NewCube("e")})}));
    FlagNamed(*window.scene, "a b d e", kObjectHidden);
    // The hidden cube a is selected beforehand, so the command must also take it out of the
    // selection.
    window.SelectObjects("a c"); // as the Objects palette can
    window.DoCommand(new SelectAllCommand(*window.scene));
    // The hidden b is selected along with its group, whereas h has only hidden members, counts as
    // hidden itself and stays unselected.
    EXPECT_EQ(DescribeScene(*window.scene), "(aH g(b*H c*)* h(dH eH)H)+");
}

TEST(SelectAllCommand, PassesOverWhatIsHiddenInArtwork)
{
    ArtPath *const first = NewSquare(0, 0), *const last = NewSquare(60, 0);
    TestWindow window{first, NewSquare(20, 0), NewGroup({NewSquare(40, 0), last})};
    first->SetFlags(kArtHidden);
    last->SetFlags(kArtHidden);
    window.DoCommand(new SelectAllCommand(window.artwork));
    EXPECT_EQ(Describe(window.artwork.children), "0,0H 20,0* (40,0* 60,0*H)*");
}

TEST(SelectAllCommand, KeepsAGroupWithAHiddenMemberTogetherWhenItIsDuplicated)
{
    const TestSurroundings surroundings;
    ArtPath* const hidden = NewSquare(60, 0);
    TestWindow inSpace(NewScene({NewGroup3D("g", {NewCube("a"), NewCube("b"), NewCube("c")})})),
        onPage{NewGroup({NewSquare(20, 0), NewSquare(40, 0), hidden})};
    FlagNamed(*inSpace.scene, "b", kObjectHidden);
    hidden->SetFlags(kArtHidden);
    // The same steps run on a scene and on a page, so both kinds of document must agree.
    for (TestWindow* const window : {&inSpace, &onPage}) {
        window->DoCommand(new SelectAllCommand(window->Target()));
        auto* const duplicate = new TransformCommand(window->Target(), Translation({0, 5, 0}), true, true);
        ASSERT_TRUE(duplicate->PostDuplicate());
        window->DoCommand(duplicate);
    }
    // The hidden b stays in the original group and is missing from the copy, which alone is
    // selected afterwards.
    EXPECT_EQ(DescribeScene(*inSpace.scene), "(g(a bH c) g1(a1* c1*)*)+");
    EXPECT_EQ(Describe(onPage.artwork.children), "(20,0 40,0 60,0H) (20,5* 40,5*)*");
}

} // namespace
