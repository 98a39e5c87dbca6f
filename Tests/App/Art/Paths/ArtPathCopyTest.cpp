/*
 * Checks the copying and splitting of single paths: clones, reversed duplicates, masks, copies by
 * selection or in a wanted direction, and the replacing of a path by its pieces within its group.
 * Contours turns the resulting lists into text for comparison. NewSelectedPath takes a picture in
 * which * and = are selected anchors and segments, and o and - those that are not. The split tests
 * work on a Tree, whose group must have its cursor on the path.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// The contour with the points of a picture selected; see SetSelected.
ArtPath* NewSelectedPath(const char* contour, const char* picture)
{
    ArtPath* const path = NewPath(contour);
    SetSelected(path->path, picture);
    path->path.SelectPoints(0, nullptr);
    return path;
}

// Casts without a check, so the list may hold nothing but paths. Pieces are joined by a bar, and
// an empty list gives an empty text.
std::string Contours(const ArtList& list)
{
    std::string text;
    for (const Art* art : list)
        text += (text.empty() ? "" : " | ") + ToText(static_cast<const ArtPath*>(art)->path);
    return text;
}

const char* const kFourLines = "0 0 m 1 0 L 2 0 L 3 0 L 4 0 L";
// The last point repeats the first, so the start has two signs in a picture, one at each end.
const char* const kClosed = "0 0 m 1 0 L 1 1 L 0 1 L 0 0 L z";

TEST(ArtPathCopy, CloneIsTheSameAndComesWholeOrNotAtAll)
{
    ArtPath path({5, 5});
    path.SetPath(TextContour("5 5 m 10 0 L 10 5 5 10 0 10 c"));
    path.path.startHandle = {1, 1};
    path.SetName("leaf");
    path.attrIndex = 3;
    path.shadeLevel = 0.5f;
    path.SetFlags(kArtHidden);
    const unsigned before = CountArtObjects();

    // Each round allows one more allocation; a clone that fails must give back the objects it has
    // made by then.
    for (int successes = 0;; successes++) {
        std::unique_ptr<ArtPath> copy;
        AllocationFault fault(successes);
        copy.reset(static_cast<ArtPath*>(path.Clone()));
        EXPECT_EQ(!copy, fault.Struck());
        if (copy) {
            EXPECT_EQ(ToText(copy->path), ToText(path.path));
            EXPECT_EQ(copy->path.flags, path.path.flags);
            EXPECT_EQ(copy->path.startHandle, Point2D(1, 1));
            EXPECT_EQ(copy->flags, path.flags);
            EXPECT_EQ(copy->attrIndex, 3);
            EXPECT_EQ(copy->shadeLevel, 0.5f);
            EXPECT_STREQ(copy->GetName(), "leaf");
            break;
        }
        EXPECT_EQ(CountArtObjects(), before);
    }
    EXPECT_EQ(CountArtObjects(), before);
}

TEST(ArtPathCopy, DuplicateRunsTheOtherWay)
{
    // The points come in the opposite order, and a path of a single point stays as it is.
    const struct {
        const char* contour;
        const char* reversed;
    } cases[] = {{"0 0 m 10 0 L 10 10 L", "10 10 m 10 0 L 0 0 l"}, {"5 5 m", "5 5 m"}};
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewPath(c.contour, kArtFilled));
        const std::unique_ptr<ArtPath> copy(static_cast<ArtPath*>(path->Duplicate()));
        EXPECT_EQ(ToText(copy->path), c.reversed);
        EXPECT_EQ(copy->flags, path->flags);
    }
}

TEST(ArtPathCopy, MasksAreMadeOfWhatEnclosesSomething)
{
    // The open line encloses nothing and gives no mask. The closed square gives one, which has
    // lost its fill and stroke.
    const std::unique_ptr<ArtPath> line(NewPath(kFourLines, kArtStroked));
    EXPECT_EQ(line->CloneAsMask(), nullptr);
    const std::unique_ptr<ArtPath> area(NewPath(kClosed, kArtStroked | kArtFilled));
    const std::unique_ptr<Art> mask(area->CloneAsMask());
    EXPECT_EQ(mask->flags & (kArtPainted | kArtMask), kArtMask);
}

TEST(ArtPathCopy, SelectionCutsAPathInTwo)
{
    // A selected anchor takes the segments on both sides along: with 2,0 selected, the copy runs
    // from 1,0 to 3,0, and those two ends appear in the other pieces as well. In "anchors apart"
    // each segment is taken, so the anchors that are not selected remain as single points, and the
    // one at 2,0 parts the selected copy in two. On a closed path a piece can run across the
    // start, as from 0,1 over 0,0 to 1,0.
    const struct {
        const char* what;
        const char* contour;
        const char* picture;
        const char* selected;
        const char* others;
    } cases[] = {
        {"nothing", kFourLines, "o-o-o-o-o", "", kFourLines},
        {"everything", kFourLines, "*=*=*=*=*", kFourLines, ""},
        {"an anchor in the middle", kFourLines, "o-o=*=o-o", "1 0 m 2 0 L 3 0 L", "0 0 m 1 0 L | 3 0 m 4 0 L"},
        {"anchors apart", kFourLines, "o=*=o=*=o", "0 0 m 1 0 L 2 0 L | 2 0 m 3 0 L 4 0 L", "0 0 m | 2 0 m | 4 0 m"},
        {"a segment", kFourLines, "o-o=o-o-o", "1 0 m 2 0 L", "0 0 m 1 0 L | 2 0 m 3 0 L 4 0 L"},
        {"the start of a closed path", kClosed, "*=o-o-o=*", "0 1 m 0 0 L 1 0 L", "1 0 m 1 1 L 0 1 L"},
        {"all but the start of a closed path", kClosed, "o=*=*=*=o", "0 0 m 1 0 L 1 1 L 0 1 L 0 0 L", "0 0 m"},
        {"an anchor of a closed path", kClosed, "o-o=*=o-o", "1 0 m 1 1 L 0 1 L", "0 1 m 0 0 L 1 0 L"},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewSelectedPath(c.contour, c.picture));
        path->flags |= kArtFilled;
        ArtList selected, others;
        EXPECT_EQ(path->CopySelectedInto(selected, false), 0);
        // Both calls read the same path, so the first must leave its selection as it was.
        EXPECT_EQ(path->CopyUnselectedInto(others, false), 0);
        EXPECT_EQ(Contours(selected), c.selected) << c.what;
        EXPECT_EQ(Contours(others), c.others) << c.what;
        EXPECT_TRUE(selected.IsEmpty() || (selected[0]->flags & kArtFilled)) << c.what;
    }
}

TEST(ArtPathCopy, LockedPathsStayOut)
{
    // Everything is selected, so only the lock keeps the path out. That is no failure, hence the
    // answer 0.
    const std::unique_ptr<ArtPath> path(NewSelectedPath(kFourLines, "*=*=*=*=*"));
    path->SetFlags(kArtLocked);
    ArtList list;
    EXPECT_EQ(path->CopySelectedInto(list, true), 0);
    EXPECT_TRUE(list.IsEmpty());
}

TEST(ArtPathCopy, PathCopiesRunAsWanted)
{
    const char* const kCounterClockwise = "0 0 m 9 0 l 9 9 l 0 9 l 0 0 l z";
    const char* const kClockwise = "0 0 m 0 9 l 9 9 l 9 0 l 0 0 l z";
    // The area under the anchors is 27.7 and that under the closing curve 25.5, so the shape is
    // clockwise on balance. With the handles taken as corners it would seem to run the other way,
    // and the copy would be reversed wrongly.
    const char* const kBentWall = "0 0 m 2 3.6 l 4.5 4.6 l 7 3.6 l 9 0 l 8 5 1 5 0 0 c z"; // unlike its handles
    const struct {
        const char* what;
        const char* contour;
        uint32_t artFlags;
        // With 2 the copy runs counterclockwise, with 0 clockwise.
        int flags;
        const char* copy;
    } cases[] = {
        {"as it is", kCounterClockwise, 0, 2, kCounterClockwise},
        {"reversed", kCounterClockwise, 0, 0, kClockwise},
        {"reversed the other way", kClockwise, 0, 2, kCounterClockwise},
        {"a bent wall", kBentWall, 0, 0, kBentWall},
        {"without tiny segments", "0 0 m 0 9 l 9 9 l 9 9.001 l 9 0 l 0 0 l z", 0, 0, kClockwise},
        {"a guide", kClockwise, kArtGuide, 0, ""},
        {"a point", "5 5 m", 0, 0, ""},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewPath(c.contour, c.artFlags));
        ArtList list;
        // Guides and single points give no copy, yet the answer is still 0.
        EXPECT_EQ(path->CollectPathCopies(list, c.flags), 0) << c.what;
        EXPECT_EQ(Contours(list), c.copy) << c.what;
    }
}

// An artwork with a group of a square, the path, and another square; the group's cursor stands on the path.
struct Tree {
    // The path goes into the group and the group into the artwork, so the two pointers kept here
    // own nothing.
    explicit Tree(const char* picture) : path(NewSelectedPath(kFourLines, picture))
    {
        group = NewGroup({NewSquare(50, 0), path, NewSquare(60, 0)});
        artwork.AppendChild(group);
        // The path was selected before it had a parent, so the group has to be told of it.
        group->ChildSelectionChanged(0, path);
        group->children.SetCursor(1);
    }

    Artwork artwork;
    ArtPath* path;
    ArtGroup* group;
    ArtList replaced;
    RecordList records;
};

TEST(ArtPathSplit, PiecesTakeTheirPathsPlace)
{
    Tree tree("o-o=*=o-o");
    tree.path->path.flags |= kPathRect;
    EXPECT_EQ(tree.path->SplitIntoPaths(tree.replaced, 1, tree.records, false), 0);
    // The selected part from 1,0 to 3,0 is gone, and the pieces that start at 0,0 and 3,0 stand
    // between the two squares.
    EXPECT_EQ(Describe(tree.artwork), "((50,0 0,0* 3,0* 60,0)+)+");
    EXPECT_EQ(Contours(tree.replaced), kFourLines);
    // The first record is for index 1, where the path was; the second piece, at index 2, is found
    // in its sub list. The cursor ends on that last piece.
    EXPECT_EQ(tree.records[0]->index, 1);
    EXPECT_EQ((*tree.records[0]->sub)[0]->index, 2);
    EXPECT_EQ(tree.group->children.Cursor(), 2);

    const ArtPath& piece = *static_cast<ArtPath*>(tree.group->children[1]);
    const ArtPath& next = *static_cast<ArtPath*>(tree.group->children[2]);
    // A piece is no longer the rectangle that the flag claimed, so the flag must not be carried
    // over.
    EXPECT_FALSE(piece.path.flags & kPathRect);
    EXPECT_EQ(piece.parent, tree.group);
    EXPECT_STRNE(piece.GetName(), next.GetName());
}

TEST(ArtPathSplit, WholePathsLeaveNoPieces)
{
    Tree tree("*=*=*=*=*");
    EXPECT_EQ(tree.path->SplitIntoPaths(tree.replaced, 1, tree.records, false), 0);
    // With everything selected nothing remains to take the path's place, so the record has no sub
    // list either.
    EXPECT_EQ(Describe(tree.artwork), "((50,0 60,0))");
    EXPECT_EQ(tree.records[0]->sub, nullptr);
}

TEST(ArtPathSplit, RefusesWhatIsNotInPlace)
{
    Tree elsewhere("o-o=*=o-o");
    // The cursor now stands on the first square and not on the path, so the split answers 4 and
    // leaves the tree alone.
    elsewhere.group->children.SetCursor(0);
    EXPECT_EQ(elsewhere.path->SplitIntoPaths(elsewhere.replaced, 1, elsewhere.records, false), 4);
    EXPECT_EQ(Describe(elsewhere.artwork), "((50,0 0,0+ 60,0)+)+");

    ArtPath* const path = NewSelectedPath(kFourLines, "o-o=*=o-o");
    // Here the cursor is right, but the group belongs to no artwork, which is refused in the same
    // way.
    const std::unique_ptr<ArtGroup> group(NewGroup({path}));
    group->children.SetCursor(0);
    EXPECT_EQ(path->SplitIntoPaths(elsewhere.replaced, 0, elsewhere.records, false), 4) << "in no artwork";
    EXPECT_EQ(group->children.Count(), 1);
    EXPECT_TRUE(elsewhere.replaced.IsEmpty());
}

TEST(ArtPathSplit, WithoutMemoryNothingHasChanged)
{
    for (int successes = 0;; successes++) {
        Tree tree("o-o=*=o-o");
        const std::string before = Describe(tree.artwork);
        const unsigned objects = CountArtObjects();
        // Set after the tree and its description are made, so the first allocation that it counts
        // belongs to the split.
        AllocationFault fault(successes);
        const int answer = tree.path->SplitIntoPaths(tree.replaced, 1, tree.records, false);
        if (!fault.Struck())
            break;
        // After a failure the tree, the cursor, the number of objects and both output lists must
        // be as they were before the call.
        ASSERT_EQ(answer, 1) << successes;
        ASSERT_EQ(Describe(tree.artwork), before) << successes;
        ASSERT_EQ(tree.group->children.Current(), tree.path);
        ASSERT_EQ(CountArtObjects(), objects);
        ASSERT_TRUE(tree.replaced.IsEmpty() && tree.records.IsEmpty());
    }
}

} // namespace
