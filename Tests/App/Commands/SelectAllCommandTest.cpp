#include "App/Commands/SelectAllCommand.h"

#include "App/Art/Paths/ArtPath.h"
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
    window.SelectObjects("a c"); // as the Objects palette can
    window.DoCommand(new SelectAllCommand(*window.scene));
    EXPECT_EQ(DescribeScene(*window.scene), "(aH g(bH c*)+ h(dH eH)H)+");
}

TEST(SelectAllCommand, PassesOverWhatIsHiddenInArtwork)
{
    ArtPath *const first = NewSquare(0, 0), *const last = NewSquare(60, 0);
    TestWindow window{first, NewSquare(20, 0), NewGroup({NewSquare(40, 0), last})};
    first->SetFlags(kArtHidden);
    last->SetFlags(kArtHidden);
    window.DoCommand(new SelectAllCommand(window.artwork));
    EXPECT_EQ(Describe(window.artwork.children), "0,0H 20,0* (40,0* 60,0H)+");
}

} // namespace
