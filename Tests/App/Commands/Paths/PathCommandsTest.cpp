/*
 * Runs the path commands on small contours written as text and compares the resulting text,
 * selection and pen state. Draw replaces the artwork with contours and their selection, a command
 * goes through the window, and Contours turns the paths back into text. In that text m starts a
 * path, L and C end a line or curve at a corner, the small letters do so at a smooth anchor, and z
 * closes the path. In pictures of a selection, * and = are a selected anchor and segment, o and -
 * unselected ones.
 */
#include "App/Commands/Paths/AnchorPointCommands.h"
#include "App/Commands/Paths/ApplyPathModeCommand.h"
#include "App/Commands/Paths/CreateShapeCommand.h"
#include "App/Commands/Paths/EditPathCommands.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Commands/Paths/PathPointDragCommand.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestPen.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

namespace {

class PathCommandsTest : public testing::Test {
protected:
    PathCommandsTest()
    {
        mapping.SetPageRect({0, 0}, {512, 512});
        table.AddForColor(ColorValue::Gray(0));
    }

    // Contours with the pictures of their selection, in the place of all that there is.
    void Draw(std::initializer_list<std::pair<const char*, const char*>> paths)
    {
        // Earlier commands may refer to the paths that are about to be replaced, so the history is
        // emptied first.
        window.history->Clear();
        artwork.ReplaceChildren(nullptr);
        for (const auto& [contour, selected] : paths) {
            ArtPath* const path = NewPath(contour);
            artwork.AppendChild(path);
            SetSelected(path->path, selected);
            path->path.SelectPoints(0, nullptr);
        }
        window.RecordSelection();
    }

    ArtPath& Path(int32_t index) { return static_cast<ArtPath&>(*artwork.children[index]); }
    // Casts the top-level children to paths, so it is of use only while the artwork directly
    // contains nothing else. Tests with groups use Describe instead.
    std::string Contours()
    {
        std::string text;
        for (int32_t i = 0; i < artwork.children.Count(); i++)
            text += (i ? " | " : "") + ToText(Path(i).path);
        return text;
    }

    TestSurroundings surroundings;
    TestPen pen;
    PaintAttributeTable table;
    ViewMapping mapping{nullptr};
    TestWindow window;
    // Bound to a member of window, so it has to be declared after it.
    Artwork& artwork = window.artwork;
};

TEST_F(PathCommandsTest, PathsAreJoinedAtTheirSelectedEnds)
{
    // The selected ends are the start at 10 0 and the end at 40 0. Both paths have to be turned
    // round for them to meet, which makes the start handle of the second path the end handle of
    // the result.
    Draw({{"10 0 m 0 0 L", "*"}, {"50 50 m 40 0 L", "o-*"}});
    Path(1).path.startHandle = {3, 4};
    window.DoCommand(new JoinPathsCommand(artwork));
    EXPECT_EQ(Contours(), "0 0 m 10 0 L 40 0 L 50 50 l");
    EXPECT_EQ(Path(0).path.endHandle, Point2D(3, 4));
    EXPECT_TRUE(Path(0).IsFullySelected());
}

TEST_F(PathCommandsTest, WholePathsAreJoinedWhereTheyAreClosest)
{
    // With both paths selected as a whole, the distances decide: 10 0 and 12 1 are about 2.2
    // apart, the next closest pair about 12.
    Draw({{"0 0 m 10 0 L", "*=*"}, {"12 1 m 50 50 L", "*=*"}});
    window.DoCommand(new JoinPathsCommand(artwork));
    EXPECT_EQ(Contours(), "0 0 m 10 0 L 12 1 L 50 50 L");
}

TEST_F(PathCommandsTest, EndsThatMeetButForTheirRoundingGetNoSegmentBetweenThem)
{
    // The gaps are 0.0003 at one side and about 0.0011 at the other. The first join makes one path
    // of the two and the second closes it, and neither may add a tiny line, so the two curves
    // remain the only segments.
    Draw({{"0 0 m 0 10 10 10 10 0.0004 c", "*=*"}, {"10.001 0 m 10 -10 0 -10 0.0003 0 c", "*=*"}});
    for (int joint = 0; joint < 2; joint++)
        window.DoCommand(new JoinPathsCommand(artwork));
    EXPECT_EQ(Path(0).path.segments.Count(), 2);
    EXPECT_TRUE(Path(0).path.IsClosed() && Path(0).path.EndsAtStart());
}

TEST_F(PathCommandsTest, PathsOfAGroupAreJoinedWithinIt)
{
    artwork.AppendChild(NewGroup({NewPath("0 0 m 10 0 L"), NewSquare(90, 0), NewPath("20 0 m 30 0 L")}));
    const ArtList& children = AsInnerContainer(artwork.children[0])->children;
    for (const int32_t i : {0, 2}) {
        // Selecting a child does not update the containers above it, so ChildSelectionChanged has
        // to follow.
        children[i]->Select(kSelectAll, 0);
        children[i]->ChildSelectionChanged(0, nullptr);
    }
    EXPECT_TRUE(JoinPathsCommand::CanJoin(artwork));
    window.RecordSelection();
    window.DoCommand(new JoinPathsCommand(artwork));
    // The joined path takes the place of the first one, before the square. In these descriptions *
    // marks a selected item and + a container with a selected part.
    EXPECT_EQ(Describe(artwork), "((0,0* 90,0)+)+");
    EXPECT_EQ(ToText(static_cast<ArtPath*>(children[0])->path), "0 0 m 10 0 L 20 0 L 30 0 L");

    children[1]->Select(kSelectAll, 0);
    children[1]->ChildSelectionChanged(0, nullptr);
    EXPECT_FALSE(JoinPathsCommand::CanJoin(artwork)) << "the square is closed";
}

TEST_F(PathCommandsTest, ASinglePathIsClosed)
{
    // The first contour needs a line back to 0 0. The second already ends there and must not get
    // another, so both give the same result.
    for (const char* contour : {"0 0 m 10 0 L 10 10 l", "0 0 m 10 0 L 10 10 L 0 0 L"}) {
        Draw({{contour, "o-*"}});
        window.DoCommand(new JoinPathsCommand(artwork));
        EXPECT_EQ(Contours(), "0 0 m 10 0 L 10 10 L 0 0 L z");
    }
}

TEST_F(PathCommandsTest, ThePenJoinsWithTheDraggedHandles)
{
    Draw({{"50 0 m 90 0 L", ""}, {"0 0 m 10 0 L", "o-*"}});
    ArtPath* const drawn = pen.path = &Path(1);
    // The new curve runs from 10 0 to 50 0 and ends with the handle 40 10. The other handle, 60
    // -10, belongs to the segment after it and turns the line to 90 0 into a curve.
    window.DoCommand(new DragJoinPathsCommand(artwork, pen, drawn, &Path(0), {{40, 10}, {60, -10}, true, false}));
    EXPECT_EQ(Contours(), "0 0 m 10 0 L 10 0 40 10 50 0 c 60 -10 90 0 90 0 C");
    EXPECT_EQ(pen.path, nullptr);
    window.history->Undo();
    // The pen must get back the very object it was drawing, not a copy of it.
    EXPECT_EQ(pen.path, drawn);
}

TEST_F(PathCommandsTest, WhatThePenJoinsStaysInItsGroup)
{
    artwork.AppendChild(
        NewGroup({NewPath("50 0 m 90 5 L"), NewSquare(20, 0), NewPath("0 0 m 10 0 L"), NewSquare(30, 0)}));
    const std::string before = Describe(artwork);
    const ArtList& children = AsInnerContainer(artwork.children[0])->children;
    pen.path = static_cast<ArtPath*>(children[2]);
    auto* const other = static_cast<ArtPath*>(children[0]);
    window.DoCommand(new DragJoinPathsCommand(artwork, pen, pen.path, other, {{50, 0}, {50, 0}, true, true}));
    // The result stays at the place of the drawn path, between the squares, and the other path
    // disappears from the front of the group.
    EXPECT_EQ(Describe(artwork), "((20,0 0,0* 30,0)+)+");
    window.history->Undo();
    EXPECT_EQ(Describe(artwork), before);
}

TEST_F(PathCommandsTest, ToolsThatAreClickedOnAPath)
{
    enum Tool { kAdd, kDelete, kCut };
    const char* const square = "0 0 m 0 40 L 40 40 L 40 0 L 0 0 L z";
    // Line, curve, line: a handle that is left over shows which part of the curve survived the
    // deletion.
    const char* const bent = "0 0 m 40 0 L 50 20 70 20 80 0 C 120 0 L";
    // Deleting an inner anchor merges its two segments and keeps their outer handles: without 40
    // 0, the curve to 80 0 starts with the handle 0 0 of the former line and still ends with 70
    // 20. A closed path that loses its start begins at the next anchor. Cutting an open path gives
    // two, and is refused at its ends, where nothing would be cut off. Cutting a closed one gives
    // a single open path that starts and ends at the click.
    const struct {
        Tool tool;
        const char* contour;
        Point2D click;
        const char* result; // null when it is refused
        const char* selected;
    } cases[] = {
        {kAdd, "0 0 m 40 0 L", {20, 0}, "0 0 m 20 0 L 40 0 L", "o=*=o"},
        {kAdd, "0 0 m 40 0 L", {40, 0}, nullptr, ""},
        {kAdd, "0 0 m 40 0 L", {20, 30}, nullptr, ""},
        {kDelete, bent, {0, 0}, "40 0 m 50 20 70 20 80 0 C 120 0 L", "*=o-o"},
        {kDelete, bent, {40, 0}, "0 0 m 0 0 70 20 80 0 C 120 0 L", "o=*=o"},
        {kDelete, bent, {80, 0}, "0 0 m 40 0 L 50 20 120 0 120 0 C", "o-o=*"},
        {kDelete, bent, {120, 0}, "0 0 m 40 0 L 50 20 70 20 80 0 C", "o-o=*"},
        {kDelete, square, {0, 0}, "0 40 m 40 40 L 40 0 L 0 40 L z", "*=o-o=*"},
        {kDelete, "0 0 m 10 30 30 30 40 0 C 0 0 L z", {40, 0}, "0 0 m", "*"},
        {kDelete, "5 5 m", {5, 5}, nullptr, ""},
        {kCut, bent, {0, 0}, nullptr, ""},
        {kCut, bent, {120, 0}, nullptr, ""},
        {kCut, bent, {40, 0}, "0 0 m 40 0 L | 40 0 m 50 20 70 20 80 0 C 120 0 L", "o=*"},
        {kCut, square, {40, 40}, "40 40 m 40 0 L 0 0 L 0 40 L 40 40 L", "*=o-o-o=*"},
        {kCut, square, {20, 40}, "20 40 m 40 40 L 40 0 L 0 0 L 0 40 L 20 40 L", "*=o-o-o-o=*"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.tool << " at " << c.click << " on " << c.contour);
        Draw({{c.contour, ""}});
        // The cast on the innermost branch gives the whole conditional the type Command*, as
        // pointers to different command classes have no common type of their own.
        const int answer = window.DoCommand(
            c.tool == kAdd      ? new AddAnchorPointCommand(nullptr, mapping, artwork, c.click)
            : c.tool == kDelete ? new DeleteAnchorPointCommand(nullptr, mapping, artwork, c.click)
                                : static_cast<Command*>(new SplitPathCommand3(mapping, artwork, c.click)));
        EXPECT_EQ(answer, c.result ? 0 : kCommandRefused);
        EXPECT_EQ(Contours(), c.result ? c.result : c.contour);
        // Looks at the first path alone, so after a cut into two the picture describes the first
        // piece. It is not compared when the command is refused.
        EXPECT_TRUE(!c.result || GetSelected(Path(0).path) == c.selected) << GetSelected(Path(0).path);
    }
}

TEST_F(PathCommandsTest, ACutCurveKeepsItsHandles)
{
    Draw({{"0 0 m 0 80 80 80 80 0 c", ""}});
    // 40 60 is the middle of the curve. Halving it there puts the handles beside the cut at 20 60
    // and 60 60, which is 20 to either side.
    window.DoCommand(new SplitPathCommand3(mapping, artwork, {40, 60}));
    ASSERT_EQ(artwork.children.Count(), 2);
    // endHandle and startHandle are relative to their anchor and point beyond the end of the path,
    // so each piece keeps the handle that now belongs to the other. The tolerance allows for a cut
    // that is not exactly in the middle.
    EXPECT_LT((Path(0).path.endHandle - Point2D(20, 0)).Length(), 1.5);
    EXPECT_LT((Path(1).path.startHandle - Point2D(-20, 0)).Length(), 1.5);
    EXPECT_STREQ(Path(1).GetName(), "n13.1");
}

TEST_F(PathCommandsTest, ThePenDrawsAndClosesAPath)
{
    // The three points are the handle before the anchor, the anchor and the handle after it. Equal
    // points mean an anchor without handles.
    const auto click = [](float x, float y) { return AnchorPoints{{x, y}, {x, y}, {x, y}}; };
    window.DoCommand(new NewPathCommand(pen, table, artwork, click(0, 0)));
    // A second click on the last anchor would add a segment without length.
    EXPECT_EQ(window.DoCommand(new DrawPathPointsCommand(pen, artwork, *pen.path, click(0, 0))), kCommandRefused);
    window.DoCommand(new DrawPathPointsCommand(pen, artwork, *pen.path, click(40, 0)));
    // No segment uses the handle 30 50 yet, so the path keeps it as its endHandle, 30 50 minus 40
    // 40, until the closing curve takes it over. Undoing the closing has to put it back.
    window.DoCommand(new DrawPathPointsCommand(pen, artwork, *pen.path, {{50, 30}, {40, 40}, {30, 50}}));
    EXPECT_EQ(GetSelected(Path(0).path), "o-o=*");
    window.DoCommand(new ClosePathCommand(pen, artwork, *pen.path, click(0, 0), false));
    EXPECT_EQ(Contours(), "0 0 m 40 0 L 40 0 50 30 40 40 c 30 50 0 0 0 0 C z");
    EXPECT_EQ(pen.path, nullptr);

    window.history->Undo();
    ASSERT_EQ(pen.path, &Path(0));
    EXPECT_EQ(pen.path->path.endHandle, Point2D(-10, 10));
}

TEST_F(PathCommandsTest, UndoLeavesASmoothAnchorSmooth)
{
    Draw({{"0 0 m 0 10 30 10 40 0 c", "o-*"}});
    window.DoCommand(new LastHandlesCommand(pen, artwork, Path(0), {{20, 20}, {40, 0}, {60, -20}}, false));
    EXPECT_EQ(Contours(), "0 0 m 0 10 20 20 40 0 c");
    window.history->Undo();
    // The small c is the point here: undo has to restore the kind of the anchor along with the
    // handle 30 10.
    EXPECT_EQ(Contours(), "0 0 m 0 10 30 10 40 0 c");
}

TEST_F(PathCommandsTest, APathTakenUpAtItsStartIsTurnedRound)
{
    Draw({{"0 0 m 40 0 L", ""}});
    Path(0).SetName("mine");
    // The pen adds at the end of a path, so one that is taken up at its start has to be reversed.
    // It then starts at 40 0, and the handle lies beyond 0 0.
    window.DoCommand(new TakeUpPathCommand(pen, artwork, Path(0), {{0, 0}, {0, 0}, {-5, 5}}, true, true));
    EXPECT_EQ(pen.path, &Path(0));
    EXPECT_EQ(Path(0).path.start, Point2D(40, 0));
    EXPECT_EQ(Path(0).path.endHandle, Point2D(-5, 5));
    EXPECT_STREQ(Path(0).GetName(), "mine");
}

TEST_F(PathCommandsTest, HandlesMakeCurvesOfLinesAndLinesOfCurves)
{
    const struct {
        const char* contour;
        // Index n is the anchor at the end of segment n, so 0 is the one at 40 0, and kStartAnchor
        // is the start of the path. On a closed path, dragging the start also changes the end of
        // the last segment.
        int32_t anchor;
        AnchorPoints points;
        const char* result;
    } cases[] = {
        {"0 0 m 0 0 30 9 40 0 c 50 -9 80 0 80 0 C", 0, {{40, 0}, {40, 0}, {40, 0}}, "0 0 m 40 0 L 80 0 L"},
        {"0 0 m 40 0 L 80 0 L", 0, {{30, 9}, {40, 0}, {50, -9}}, "0 0 m 0 0 30 9 40 0 c 50 -9 80 0 80 0 C"},
        {"0 0 m 40 0 L 9 40 L 0 0 L z",
         kStartAnchor,
         {{-5, 5}, {0, 0}, {5, -5}},
         "0 0 m 5 -5 40 0 40 0 C 9 40 L 9 40 -5 5 0 0 c z"},
    };
    for (const auto& c : cases) {
        Draw({{c.contour, ""}});
        window.DoCommand(new PathPointDragCommand(nullptr, artwork, Path(0), c.anchor, c.points, false));
        EXPECT_EQ(Contours(), c.result);
    }
    Draw({{"0 0 m 40 0 L 80 0 L", ""}});
    // With the third point on the anchor, the line after it stays a line and the one before it
    // becomes a curve.
    window.DoCommand(new PathPointDragCommand2(nullptr, artwork, Path(0), 0, {{30, 9}, {40, 0}, {40, 0}}));
    EXPECT_EQ(Contours(), "0 0 m 0 0 30 9 40 0 C 80 0 L") << "the corner stays";
}

TEST_F(PathCommandsTest, SelectedAnchorsAreAveragedWithTheirHandles)
{
    Draw({{"0 0 m 10 3 L 12 5 18 7 20 9 c 22 11 30 20 30 30 c", "*=*=*"}});
    // Asked for in advance, so that a box remembered from before the command, with y0 at 0, would
    // fail the check below.
    artwork.Bounds();
    window.DoCommand(new ApplyPathModeCommand(artwork, ApplyPathModeCommand::kSameY));
    // The selected anchors have y 0, 3 and 9, on average 4. Handles move with their anchor: 18 7
    // belongs to 20 9, goes down by 5 and becomes 18 2. The handle 30 20 stays, since its anchor
    // is not selected.
    EXPECT_EQ(Contours(), "0 4 m 10 4 L 12 6 18 2 20 4 c 22 6 30 20 30 30 c");
    EXPECT_EQ(artwork.Bounds().y0, 2);

    Draw({{"0 0 m 30 0 L 0 30 L 0 0 L z", "*=*"}});
    window.DoCommand(new ApplyPathModeCommand(artwork, ApplyPathModeCommand::kSameX));
    // Selected are 0 0 and 30 0, which gives 15. Counting 0 0 again as the end of the last segment
    // would give 10.
    EXPECT_EQ(Contours(), "15 0 m 15 0 L 0 30 L 15 0 L z") << "the start of a closed path counts once";
}

TEST_F(PathCommandsTest, EachShapeGetsANameAndIsTheSelection)
{
    for (const float x : {0.0f, 50.0f})
        window.DoCommand(new CreateShapeCommand(table, artwork, CreateShapeCommand::kRectangle, {x, 0, x + 9, 9}));
    // The second shape has taken the selection from the first.
    EXPECT_EQ(Describe(artwork.children), "0,0 50,0*");
    EXPECT_STREQ(Path(1).GetName(), "n13.2");
    EXPECT_TRUE(Path(1).flags & kArtFilled);
}

} // namespace
