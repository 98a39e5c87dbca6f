/*
 * Checks how the selected, unlocked objects are split off a scene tree into a separate group and
 * put back. A Split holds what passes between the calls: From fills its holder and records, and
 * Restore puts the objects back from them. UndoRestoreChildren takes them out again, and
 * ForgetRestored follows the last restore. Trees are compared as text, where parentheses hold
 * children, * marks selected, + partly selected and L locked. Two tests repeat a call with a later
 * allocation failing until one round gets through.
 */
#include "App/System/AllocationFault.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// Reads as (a b g(c h(d e) f) i). Only e is away from the origin. With an edge of 100 it reaches x
// = 550, so the bounds of the scene tell whether e is in it: 550 with e, 50 without.
std::unique_ptr<Scene3D> SceneToSplit()
{
    return NewScene(
        {NewCube("a"), NewCube("b"),
         NewGroup3D("g", {NewCube("c"), NewGroup3D("h", {NewCube("d"), NewCube("e", {500, 0, 0})}), NewCube("f")}),
         NewCube("i")});
}

// What a command keeps of a split.
struct Split {
    int From(Scene3D& scene) { return scene.SplitChildrenCommand(nullptr, holder, records, nested); }
    int Restore(Scene3D& scene) { return scene.RestoreChildren(holder, records, nested); }

    GGroup holder;
    RecordList records, nested;
};

bool ParentsAreRight(const GGroup& group)
{
    // FirstAnswer looks for a child with a wrong parent, here or deeper; no answer means that all
    // parents are right.
    return !FirstAnswer(group.children, [&](Object3D& child) {
        return child.parent != &group || (AsGroup(&child) && !ParentsAreRight(*AsGroup(&child)));
    });
}

TEST(GGroupSplit, TakesWhatIsSelectedAndNotLocked)
{
    const struct {
        const char *selected, *locked, *left, *taken;
    } cases[] = {
        {"a i", "", "(b g(c h(d e) f))", "(a* i*)*"},
        {"b g", "", "(a i)", "(b* g(c* h(d* e*)* f*)*)*"},
        {"a e f", "", "(b g(c h(d)) i)", "(a* ((e*) f*))+"},
        {"a b c f", "b f", "(b*L g(h(d e) f*L)+ i)+", "(a* (c*))+"},
    };
    // In the last case b and f are selected but locked, so they stay and keep their marks while a
    // and c go. The group g is split, not moved, so a nameless group stands for it in the holder.
    for (const auto& c : cases) {
        const auto scene = SceneToSplit();
        SelectNamed(*scene, c.selected);
        FlagNamed(*scene, c.locked, kObjectLocked);
        Split split;
        ASSERT_EQ(split.From(*scene), 0);
        EXPECT_EQ(DescribeScene(*scene), c.left);
        EXPECT_EQ(DescribeScene(split.holder), c.taken);
    }
}

TEST(GGroupSplit, AGroupOfWhichNothingWouldBeLeftGoesWhole)
{
    const auto scene = SceneToSplit();
    SelectNamed(*scene, "d");
    // One selected surface makes e partly selected, which is enough for it to go. As d goes too, h
    // would be left empty and is moved itself, while g keeps c and f.
    static_cast<GObject*>(scene->FindByName("e"))->surfaces[0]->Select(1, 0);
    scene->FindByName("e")->ChildSelectionChanged(kModeRecount, nullptr);
    EXPECT_EQ(scene->Bounds().max.x, 550);
    Split split;
    ASSERT_EQ(split.From(*scene), 0);
    EXPECT_EQ(DescribeScene(split.holder), "((h(d* e+)+))");
    EXPECT_EQ(scene->Bounds().max.x, 50);
}

TEST(GGroupSplit, EverySelectionComesBackAndGoesAgain)
{
    const char* const leaves[] = {"a", "b", "c", "d", "e", "f", "i"};
    // Seven leaves give 128 selections, with one bit of chosen for each leaf.
    for (unsigned chosen = 0; chosen < 1u << std::size(leaves); chosen++) {
        const auto scene = SceneToSplit();
        for (std::size_t i = 0; i < std::size(leaves); i++)
            if (chosen >> i & 1)
                SelectNamed(*scene, leaves[i]);
        const std::string whole = DescribeScene(*scene);
        Split split;
        ASSERT_EQ(split.From(*scene), 0);
        const std::string rest = DescribeScene(*scene);

        ASSERT_EQ(split.Restore(*scene), 0);
        EXPECT_EQ(DescribeScene(*scene), whole);
        ASSERT_EQ(scene->UndoRestoreChildren(split.holder, split.records), 0);
        EXPECT_EQ(DescribeScene(*scene), rest);
        // The undo above still needs the holder and the records, so they are forgotten only after
        // this second restore.
        ASSERT_EQ(split.Restore(*scene), 0);
        split.holder.ForgetRestored(split.records);
        EXPECT_EQ(DescribeScene(*scene), whole);
        EXPECT_TRUE(ParentsAreRight(*scene));
        EXPECT_EQ(scene->Bounds().max.x, 550);
    }
}

TEST(GGroupSplit, WithoutMemoryTheSceneStaysAsItWas)
{
    const auto scene = SceneToSplit();
    SelectNamed(*scene, "a c e i");
    const std::string whole = DescribeScene(*scene);
    Split split;
    int successes = 0;
    // Round n lets n allocations succeed. A failed split must also leave the holder and records
    // empty, because the next round fills the same ones.
    for (;; successes++) {
        const AllocationFault fault(successes);
        const int failure = split.From(*scene);
        ASSERT_EQ(failure != 0, fault.Struck());
        if (!failure)
            break;
        ASSERT_EQ(DescribeScene(*scene), whole);
        ASSERT_TRUE(ParentsAreRight(*scene) && split.holder.children.IsEmpty() && split.records.IsEmpty());
    }
    EXPECT_GT(successes, 10);
    EXPECT_EQ(DescribeScene(*scene), "(b g(h(d) f))");
}

TEST(GGroupSplit, WithoutMemoryNothingComesBack)
{
    const auto scene = SceneToSplit();
    // Fifty selected cubes go into h and fifty to the top, so that both lists have to grow when
    // the cubes come back.
    for (int i = 0; i < 100; i++) {
        GObject* const cube = NewCube("many");
        (i % 2 ? AsGroup(scene->FindByName("h")) : scene.get())->AddChild(cube);
        cube->ToggleSelection();
    }
    const std::string whole = DescribeScene(*scene);
    Split split;
    ASSERT_EQ(split.From(*scene), 0);
    const std::string rest = DescribeScene(*scene);
    int successes = 0;
    // A failed restore must leave the split usable, because the next round applies the same one to
    // a fresh clone.
    for (;; successes++) {
        const std::unique_ptr<Scene3D> tight(scene->Clone()); // its lists have little room left
        const AllocationFault fault(successes);
        if (split.Restore(*tight) == 0) {
            split.holder.ForgetRestored(split.records);
            EXPECT_EQ(DescribeScene(*tight), whole);
            break;
        }
        ASSERT_EQ(DescribeScene(*tight), rest);
        ASSERT_TRUE(ParentsAreRight(*tight));
    }
    EXPECT_GE(successes, 2) << "one list in a group, and one at the top";
}

TEST(GGroupSplit, RecordsThatDoNotFitChangeNothing)
{
    const auto scene = SceneToSplit();
    SelectNamed(*scene, "a e");
    Split split;
    split.From(*scene);
    // Nothing has been restored yet, so the undo has nothing to take out and must refuse.
    EXPECT_EQ(scene->UndoRestoreChildren(split.holder, split.records), 1);

    const auto other = NewScene({NewCube("x"), NewCube("y")});
    EXPECT_EQ(split.Restore(*other), 1);
    EXPECT_EQ(DescribeScene(*other), "(x y)");
}

} // namespace
