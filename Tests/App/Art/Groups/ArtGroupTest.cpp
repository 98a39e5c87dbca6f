/*
 * Checks the operations of a group that walk its tree: finding, counting, collecting, copying, and
 * turning strokes and patterns into plain shapes. Trees are built from squares at different x
 * positions, so the text of Describe shows which object ended up where, with groups in parentheses
 * and masks marked M. The two operations that rebuild the tree, MakeStrokeOutline and Expand, are
 * also run with allocations failing ever later, and must then leave the group as it was.
 */
#include "App/Art/Groups/ArtGroup.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

ArtPath* NewFlagged(float x, uint32_t flags)
{
    ArtPath* const path = NewSquare(x, 0);
    path->SetFlags(flags);
    return path;
}

TEST(ArtGroup, IsFoundBeforeItsChildren)
{
    // The inner group and its own child both get the name in the end. The answer changes from the
    // child to the group, as a container is compared before its contents.
    ArtPath* const path = NewSquare(0, 0);
    ArtGroup* const inner = NewGroup({path});
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), inner}));
    path->SetName("leaf");
    EXPECT_EQ(group->FindByName("leaf"), path);
    inner->SetName("leaf");
    EXPECT_EQ(group->FindByName("leaf"), inner);
    EXPECT_EQ(group->FindByName("other"), nullptr);
    EXPECT_EQ(group->FindByName(""), nullptr);
}

TEST(ArtGroup, CountsLeavesInCountedGroupsApart)
{
    // There are three leaves in all, two of them in the counted group and one of those a level
    // deeper.
    ArtGroup* const counted = NewGroup({NewSquare(0, 0), NewGroup({NewSquare(0, 0)})});
    counted->SetFlags(kArtCountedGroup);
    const std::unique_ptr<ArtGroup> group(NewGroup({counted, NewSquare(0, 0)}));
    EXPECT_EQ(group->CountLeaves(0, false), 3);
    EXPECT_EQ(group->CountLeaves(1, false), 2);
    EXPECT_EQ(group->CountLeaves(1, true), 3);
}

TEST(ArtGroup, MaskCopiesAreOfWhatEnclosesSomething)
{
    // Only the filled shapes at 0 and 40 enclose something. The stroked one is left out together
    // with its group, which would be empty, and the copies lose their paint.
    const std::unique_ptr<ArtGroup> group(
        NewGroup({NewFlagged(0, kArtPainted), NewGroup({NewFlagged(20, kArtStroked)}), NewFlagged(40, kArtFilled)}));
    const std::unique_ptr<Art> mask(group->CloneAsMask());
    EXPECT_EQ(Describe(*mask), "(0,0M 40,0M)M");
    EXPECT_EQ(mask->GetFlagsDeep() & kArtPainted, 0u);
    const std::unique_ptr<ArtGroup> lines(NewGroup({NewFlagged(0, kArtStroked)}));
    // With no filled shape at all the answer is null rather than an empty group. The unique_ptr
    // frees the copy should there be one after all.
    EXPECT_EQ(std::unique_ptr<Art>(lines->CloneAsMask()), nullptr);
}

// Once the tree is flat, nothing but order tells what a mask covers. So a second entry in the
// mask's place, with kArtEndOfClip and the group's kArtCountedGroup, closes the run. The leaves
// are moved and not copied, which leaves the group empty.
TEST(ArtGroup, LeavesOfAClippedGroupEndWithItsMask)
{
    const std::unique_ptr<ArtGroup> group(
        NewGroup({NewFlagged(0, kArtMask), NewSquare(20, 0), NewGroup({NewSquare(40, 0)})}));
    group->SetFlags(kArtCountedGroup);
    ArtList leaves;
    EXPECT_EQ(group->CollectLeaves(leaves), 0);
    EXPECT_EQ(Describe(leaves), "0,0M 20,0 40,0 0,0M");
    EXPECT_EQ(leaves[3]->flags & (kArtEndOfClip | kArtCountedGroup), kArtEndOfClip | kArtCountedGroup);
    EXPECT_FALSE(leaves[0]->flags & kArtEndOfClip);
    EXPECT_TRUE(group->children.IsEmpty());
}

TEST(ArtGroup, AMaskHidesNothingOutsideItsGroup)
{
    const auto NewClipped = [](float x) { return NewGroup({NewFlagged(x, kArtMask), NewSquare(x + 5, 0)}); };
    ArtList list;
    list.Append(NewClipped(0));
    list.Append(NewSquare(50, 0));
    // The mask covers 100 to 110. The nested square at 108 lies within both masks, the group at
    // 200 is lost, and the last square is cut from 98 to 100. Had the nested mask at 103 still
    // been in force, it would begin at 103.
    list.Append(NewGroup({NewFlagged(100, kArtMask), NewClipped(103), NewClipped(200), NewSquare(98, 0)}));
    list.FlattenCollect();
    EXPECT_EQ(Describe(list), "5,0 50,0 108,0 100,0");
    EXPECT_EQ(list[0]->Bounds(), Rect2D(5, 0, 10, 10));
}

TEST(ArtGroup, PathCopiesMayStayTogether)
{
    const std::unique_ptr<ArtGroup> group(NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0)})}));
    ArtList loose, together;
    EXPECT_EQ(group->CollectPathCopies(loose, 0), 0);
    EXPECT_EQ(Describe(loose), "0,0 20,0");
    EXPECT_EQ(group->CollectPathCopies(together, 1), 0);
    EXPECT_EQ(Describe(together), "(0,0 (20,0))");
    // Copies that stay together must point to their new group, not to the one they were copied
    // from.
    EXPECT_EQ(static_cast<ArtGroup*>(together[0])->children[0]->parent, together[0]);
}

TEST(ArtGroup, OutlinesOfStrokesLieOverWhatTheyOutline)
{
    PaintAttributeTable table;
    const int32_t stroke = table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 2);
    const int32_t both = table.AddFillStroke(ColorValue::Gray(1), ColorValue::Gray(0), 2);
    const auto NewPainted = [&](float x, int32_t index, uint32_t flags = 0) {
        ArtPath* const path = NewFlagged(x, flags);
        path->SetAttrIndex(&table, index, false);
        return path;
    };
    // The group is changed in place and the answer is null either way, so the changed flag tells
    // success from failure. On failure the text, the paint of the first path and the number of
    // objects must all be as before.
    for (int successes = 0;; successes += 3) {
        ArtPath* const first = NewPainted(0, both);
        const std::unique_ptr<ArtGroup> group(
            NewGroup({first, NewGroup({NewPainted(20, stroke, kArtBecomesOutline)}),
                      NewPainted(40, both, kArtBecomesOutline), NewPainted(60, stroke)}));
        const std::string before = Describe(*group);
        const unsigned objects = CountArtObjects();
        bool changed = false;
        AllocationFault fault(successes);
        EXPECT_EQ(group->MakeStrokeOutline(table, changed, false), nullptr);
        if (!fault.Struck()) {
            EXPECT_TRUE(changed);
            // Each outline comes right after its path and so is painted over it. Only the path at
            // 20 gives way to its outline, being stroked without a fill and marked
            // kArtBecomesOutline; the one at 40 has the mark too but stays for its fill, and the
            // one at 60 stays for want of the mark.
            EXPECT_EQ(Describe(*group), "(0,0 {-1,-1 0,0} ({19,-1 20,0}) 40,0 {39,-1 40,0} 60,0 {59,-1 60,0})");
            EXPECT_EQ(group->GetFlagsDeep() & kArtStroked, 0u);
            EXPECT_EQ(group->children[0], first);
            break;
        }
        ASSERT_FALSE(changed);
        ASSERT_EQ(Describe(*group), before) << successes;
        ASSERT_EQ(first->attrIndex, both);
        ASSERT_EQ(CountArtObjects(), objects) << successes;
    }
}

// A table whose first attribute paints with tiles of ten by ten.
class PatternTable : public PaintAttributeTable {
public:
    // Index 0 becomes the pattern and index 1 plain black, which the test below relies on. Release
    // gives up the reference from new, and the colour keeps the pattern alive from then on.
    PatternTable()
    {
        Pattern* const pattern = new Pattern("tiles");
        pattern->tileBounds = {0, 0, 10, 10};
        pattern->CreateArt();
        pattern->artwork->AppendChild(NewSquare(1, 1, 2));
        ColorValue color = ColorValue::Gray(0);
        color.SetPattern(pattern);
        pattern->Release();
        AddForColor(color);
        AddForColor(ColorValue::Gray(0));
    }
};

TEST(ArtGroup, ExpandedPartsTakeThePlacesOfTheOthers)
{
    PatternTable table;
    const auto NewFilled = [&](float x, int32_t index) {
        ArtPath* const path = NewSquare(x, 0);
        path->SetAttrIndex(&table, index, false);
        return path;
    };
    for (int successes = 0;; successes++) {
        ArtPath* const plain = NewFilled(0, 1);
        const std::unique_ptr<ArtGroup> group(
            NewGroup({plain, NewGroup({NewFilled(20, 0), NewFilled(40, 1)}), NewFilled(60, 0)}));
        group->SetName("all");
        const std::string before = Describe(*group);
        const unsigned objects = CountArtObjects();
        bool changed = false;
        AllocationFault fault(successes);
        const std::unique_ptr<Art> expanded(group->Expand(table, changed));
        if (!fault.Struck()) {
            EXPECT_TRUE(changed);
            // A square of ten at 20 holds exactly one tile, whose art at (1,1) lands at (21,1).
            // The square itself becomes the mask of a new group, in the same place in the list.
            EXPECT_EQ(Describe(*expanded), "(0,0 ((20,0M 21,1)M 40,0) (60,0M 61,1)M)");
            EXPECT_EQ(plain->parent, expanded.get()) << "what stays is not copied";
            EXPECT_STREQ(expanded->GetName(), "all");
            break;
        }
        ASSERT_EQ(expanded, nullptr) << successes;
        ASSERT_FALSE(changed);
        ASSERT_EQ(Describe(*group), before) << successes;
        ASSERT_EQ(CountArtObjects(), objects) << successes;
    }
    // With no pattern in it the group is not rebuilt: the answer is null and the group keeps its
    // member.
    const std::unique_ptr<ArtGroup> plain(NewGroup({NewFilled(0, 1)}));
    bool changed = false;
    EXPECT_EQ(plain->Expand(table, changed), nullptr);
    EXPECT_FALSE(changed);
    EXPECT_EQ(Describe(*plain), "(0,0)");
}

} // namespace
