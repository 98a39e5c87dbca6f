/*
 * Draws and edits paths with scripted clicks and drags in an artwork window, then compares the
 * result as text. DrawThrough() begins a separate stroke and leaves the pen in use, so that a test
 * can go on clicking. In the text of Anchors(), a blank joins two points by a line, ~ by a curve,
 * and a final z closes the path. Many tests also ask for zero stale pixels after a step, because
 * handles can reach far beyond their path.
 */
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class Pen : public ObjectWindowFixture {
public:
    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        OpenNewArtwork();
    }

    void DrawThrough(std::initializer_list<Point2D> corners)
    {
        // Changing to another tool ends the path in progress; without that the corners would be
        // added to it.
        Use(kSelectionTool);
        Use(kPenTool);
        for (const Point2D& corner : corners)
            ClickAt(corner);
    }
};

TEST_F(Pen, DrawsCornersAndCurvesClosesAndUndoesEachStep)
{
    DrawThrough({{-60, 0}, {-60, 50}});
    // The drag pulls one handle to 70,20, which is 30,-30 from the point, so the opposite one goes
    // to 10,80.
    DragOnPage({40, 50}, {70, 20});
    SavePicture("pen");
    EXPECT_EQ(StalePixelsInFront(), 0);
    ClickAt({-60, 0});
    EXPECT_EQ(Anchors(0), "-60,0 -60,50~40,50~-60,0 z");
    EXPECT_EQ(Contour(0).segments[1]->GetPoint(1), Point2D(10, 80));

    // The first Undo opens the path again and the second removes the curved point. Of the three
    // after the next click, each takes away one point.
    Choose(kMenuUndo);
    Choose(kMenuUndo);
    ClickAt({0, -40});
    EXPECT_EQ(Anchors(0), "-60,0 -60,50 0,-40") << "the pen goes on from what is left";
    for (int step = 0; step < 3; ++step)
        Choose(kMenuUndo);
    EXPECT_TRUE(Items().IsEmpty());
}

TEST_F(Pen, GoesOnForAsLongAsTheEndOfItsPathIsWhatIsSelected)
{
    const auto dragWithCtrl = [this] {
        Hold("Ctrl");
        DragOnPage({40, 50}, {60, 30});
        LetGo("Ctrl");
    };
    // The pen goes on while the end of the path is what is selected, be it nudged by 1 to 41,50
    // or, after Backspace, the point before it. In the last two rows it is not, so the click at
    // 0,-40 is no part of the first path, which keeps its three points.
    const struct {
        const char* what;
        std::function<void()> between;
        const char* anchors; // of the path, after another click at 0,-40
    } cases[] = {
        {"nudged", [&] { Press("Right"); }, "-60,0 -60,50 41,50 0,-40"},
        {"and undone", [&] { Press("Right"), Choose(kMenuUndo); }, "-60,0 -60,50 40,50 0,-40"},
        {"dragged with Ctrl", dragWithCtrl, "-60,0 -60,50 60,30 0,-40"},
        {"copied", [&] { Choose(kMenuCopy); }, "-60,0 -60,50 40,50 0,-40"},
        {"Backspace", [&] { Press("Backspace"); }, "-60,0 -60,50 0,-40"},
        {"and undone", [&] { Press("Backspace"), Choose(kMenuUndo); }, "-60,0 -60,50 40,50 0,-40"},
        {"and redone", [&] { Press("Backspace"), Choose(kMenuUndo), Choose(kMenuRedo); }, "-60,0 -60,50 0,-40"},
        {"twice", [&] { Press("Backspace"), Press("Backspace"); }, "-60,0 0,-40"},
        {"to the first point, and undone",
         [&] { Press("Backspace"), Press("Backspace"), Press("Backspace"), Choose(kMenuUndo); }, "-60,0 0,-40"},
        {"deselected", [&] { Choose(kMenuDeselectAll); }, "-60,0 -60,50 40,50"},
        {"all selected", [&] { Choose(kMenuSelectAll); }, "-60,0 -60,50 40,50"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Use(kDirectSelectionTool);
        Use(kPenTool);
        for (const Point2D& corner : {Point2D(-60, 0), Point2D(-60, 50), Point2D(40, 50)})
            ClickAt(corner);
        c.between();
        ClickAt({0, -40});
        EXPECT_EQ(Anchors(0), c.anchors);
        EXPECT_EQ(StalePixelsInFront(), 0);
        // An empty page makes the path of the next row item 0 again.
        Choose(kMenuSelectAll);
        Choose(kMenuClear);
    }
}

TEST_F(Pen, ASecondPressDragsThePointThatTheFirstHasSelected)
{
    DrawThrough({{-60, 0}, {0, 50}, {60, 0}});
    Use(kDirectSelectionTool);
    Choose(kMenuDeselectAll);
    ClickAt({0, 50});
    Drag(At({0, 50}), At({20, 70}));
    EXPECT_EQ(Anchors(0), "-60,0 20,70 60,0");
    DragOnPage({20, 70}, {0, 90});
    EXPECT_EQ(Anchors(0), "-60,0 0,90 60,0");
    // Longer than the usual double-click time, so that the press of the drag isn't counted with
    // the next two.
    Wait(600);
    DoubleClick(At({0, 90}));
    EXPECT_TRUE(Items()[0]->IsFullySelected());
}

TEST_F(Pen, WhatAMaskHidesCanNotBeClickedWhereverItIsNotSeen)
{
    Draw(kRectangleTool, {-20, 20}, {60, -20});
    Draw(kRectangleTool, {0, 60}, {40, -60});
    Choose(kMenuSelectAll);
    Choose(kMenuMakeClipGroup);
    Choose(kMenuDeselectAll);
    Use(kSelectionTool);
    // The second rectangle lies on top and becomes the mask, which shows the first from x 0 to 40.
    // So -20,0 on the first one's left side is hidden in the artwork view and 20,20 on its top
    // side is not, while the outlines still show the left side.
    const struct {
        int viewer;
        Point2D point;
        bool isHit;
    } cases[] = {
        {kViewNameArtwork, {-20, 0}, false}, {kViewNameArtwork, {20, 20}, true}, {kViewNameOutlines, {-20, 0}, true}};
    for (const auto& c : cases) {
        for (int viewer : {0, 1})
            if (Front().viewHandlers->IsNamed(viewer, c.viewer))
                Front().SelectViewType(viewer);
        ClickAt(c.point);
        EXPECT_EQ(Front().HasSelection(), c.isHit) << c.viewer << " " << c.point;
        ClickAt({-90, 90});
    }
}

TEST_F(Pen, ASegmentIsDraggedUndoneAndRedoneWithTheSamePointSelected)
{
    DrawThrough({{-60, 0}, {0, 50}, {60, 0}});
    Use(kDirectSelectionTool);
    ClickAt({0, 50});
    // The segment is pressed at its middle and moved by 10,20, which takes both ends along: 0,50
    // to 10,70 and 60,0 to 70,20.
    DragOnPage({30, 25}, {40, 45});
    const auto expect = [this](const char* anchors) {
        EXPECT_EQ(Anchors(0), anchors);
        EXPECT_TRUE(Contour(0).IsAnchorSelected(1) && (Contour(0).flags & kPathOneSelected)) << anchors;
        EXPECT_EQ(StalePixelsInFront(), 0) << anchors;
    };
    expect("-60,0 10,70 70,20");
    Choose(kMenuUndo);
    expect("-60,0 0,50 60,0");
    Choose(kMenuRedo);
    expect("-60,0 10,70 70,20");
}

TEST_F(Pen, LeavesNothingBehindInEitherViewer)
{
    for (const int viewer : {0, 1}) {
        Front().SelectViewType(viewer);
        DrawThrough({{-60, 0}});
        DragOnPage({0, 50}, {90, 90});
        DragOnPage({40, 0}, {20, -60});
        EXPECT_EQ(StalePixelsInFront(), 0) << viewer;
        Use(kRotate2DTool);
        Choose(kMenuSelectAll);
        DragOnPage({90, 0}, {0, 90});
        EXPECT_EQ(StalePixelsInFront(), 0) << viewer;
        Choose(kMenuClear);
    }
}

TEST_F(Pen, TakesUpAPathAtItsStartAndJoinsItToAnother)
{
    DrawThrough({{-60, 0}, {-30, 0}});
    DrawThrough({{30, 40}, {60, 40}});
    // This begins at the start of the first path, which is turned round for it, and ends at the
    // start of the second. Hence the joined path runs from -30,0.
    DrawThrough({{-60, 0}, {-60, 40}, {30, 40}});
    ASSERT_EQ(Items().Count(), 1);
    EXPECT_EQ(Anchors(0), "-30,0 -60,0 -60,40 30,40 60,40");
}

TEST_F(Pen, APathThatIsTakenUpOrJoinedLeavesNothingBehindWhenThatIsUndone)
{
    DrawThrough({{-60, 0}});
    DragOnPage({0, 0}, {60, 90});
    Choose(kMenuDeselectAll);
    for (const bool joins : {false, true}) {
        // The first round takes up the open end at 0,0; the second reaches it from a new path and
        // joins the two.
        if (joins)
            DrawThrough({{90, 60}});
        DragOnPage({0, 0}, {-60, 10});
        EXPECT_EQ(StalePixelsInFront(), 0) << joins;
        Choose(kMenuUndo);
        EXPECT_EQ(StalePixelsInFront(), 0) << joins;
    }
}

TEST_F(Pen, PointsAreAddedMovedConvertedDeletedAndCut)
{
    DrawThrough({{-60, 0}, {60, 0}});
    Use(kAddPointTool);
    ClickAt({0, 0});
    Use(kDirectSelectionTool);
    DragOnPage({0, 0}, {0, 30});
    EXPECT_EQ(Anchors(0), "-60,0 0,30 60,0");
    Use(kConvertPointTool);
    DragOnPage({0, 30}, {20, 30});
    EXPECT_EQ(Anchors(0), "-60,0~0,30~60,0");
    Use(kDirectSelectionTool);
    // The dragged handle now points straight up, 40 from its point. The opposite one turns to
    // point down and keeps its length of 20, from 0,30 to 0,10.
    DragOnPage({20, 30}, {0, 70});
    EXPECT_EQ(Contour(0).segments[0]->GetPoint(1), Point2D(0, 10)) << "the other handle turns at its own length";
    EXPECT_EQ(StalePixelsInFront(), 0);
    Use(kScissorsTool);
    ClickAt({0, 30});
    EXPECT_EQ(Items().Count(), 2);
    Choose(kMenuUndo);
    Use(kDeletePointTool);
    ClickAt({0, 30});
    EXPECT_EQ(Contour(0).segments.Count(), 1);
}

TEST_F(Pen, APointDeletedFromAnUnselectedPathLeavesTheScreen)
{
    DrawThrough({{-60, 0}, {0, 90}, {60, 0}});
    Use(kDeletePointTool);
    Choose(kMenuDeselectAll);
    ClickAt({0, 90});
    EXPECT_EQ(Anchors(0), "-60,0 60,0");
    EXPECT_EQ(StalePixelsInFront(), 0);
}

TEST_F(Pen, ShapesAreDraggedOutSquareOrFromTheirCentre)
{
    // For a drag of 30,-10, Shift takes the larger side for both, and Alt makes the start the
    // centre, which doubles the size to 60 by 20.
    const struct {
        int32_t tool;
        const char *key, *extent;
    } cases[] = {
        {kRectangleTool, nullptr, "0 -10 30 0"},
        {kEllipseTool, "Shift", "0 -30 30 0"},
        {kRoundedRectangleTool, "Alt", "-30 -10 30 10"},
    };
    for (const auto& c : cases) {
        if (c.key)
            Hold(c.key);
        Draw(c.tool, {0, 0}, {30, -10});
        if (c.key)
            LetGo(c.key);
        EXPECT_EQ(Extent(), c.extent);
        EXPECT_EQ(StalePixelsInFront(), 0) << c.extent;
        Choose(kMenuUndo);
    }
    ClickAt({0, 0});
    EXPECT_TRUE(Items().IsEmpty());
}

} // namespace
