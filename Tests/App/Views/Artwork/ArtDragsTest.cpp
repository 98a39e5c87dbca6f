/*
 * Drags with various tools in both view types and checks the art that results as well as the
 * pixels on screen. After a drag the view must look as if drawn afresh, and again after undo and
 * redo. That check ends with the change redone, so a loop that needs its starting point back has
 * to undo once more.
 */
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

// A selected rectangle in each viewer.
class ArtDrags : public ObjectWindowFixture, public testing::WithParamInterface<int> {
public:
    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        OpenNewArtwork();
        Front().SelectViewType(GetParam());
        // The rectangle is centred on the page's origin, which keeps the expected extents easy to
        // work out.
        Draw(kRectangleTool, {-40, 20}, {40, -20});
    }

    void ExpectNoTrace()
    {
        EXPECT_EQ(StalePixelsInFront(), 0) << "done";
        Choose(kMenuUndo);
        EXPECT_EQ(StalePixelsInFront(), 0) << "undone";
        Choose(kMenuRedo);
        EXPECT_EQ(StalePixelsInFront(), 0) << "redone";
    }
};

TEST_P(ArtDrags, AltLeavesTheOriginalAndSelectsTheCopy)
{
    // The extents are those of original and copy together. The move by 10 and 50 puts the copy at
    // -30 30 50 70. The scaling by 20/40 and 60/20 about the centre makes it 40 wide and 120 high,
    // and the quarter turn makes it 40 wide and 80 high.
    const struct {
        int32_t tool;
        Point2D from, to;
        const char* extent;
    } cases[] = {
        {kSelectionTool, {0, 20}, {10, 70}, "-40 -20 50 70"},
        {kScaleTool, {40, 20}, {20, 60}, "-40 -60 40 60"},
        {kRotate2DTool, {60, 0}, {0, 60}, "-40 -40 40 40"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tool);
        Use(c.tool);
        DragThrough({At(c.from), At(c.to)}, VK_MENU);
        ASSERT_EQ(Items().Count(), 2);
        EXPECT_TRUE(Items()[1]->IsFullySelected() && !Items()[0]->IsSelected());
        EXPECT_EQ(Extent(), c.extent);
        ExpectNoTrace();
        // Takes the copy away again. The original has lost its selection to the copy, and the next
        // tool needs it selected.
        Choose(kMenuUndo);
        if (CanChoose(kMenuSelectAll))
            Choose(kMenuSelectAll);
    }
}

TEST_P(ArtDrags, AtTheEdgeTheViewScrollsOn)
{
    const PixelRect view = WindowRectOf(Front().viewHandle);
    for (const int32_t tool : {kSelectionTool, kScaleTool, kEllipseTool, kPenTool}) {
        SCOPED_TRACE(tool);
        // The drag before has scrolled the view, so each tool starts from the same position.
        Front().CenterView(kCenterOnPasteboard);
        Wait();
        const int32_t scrolled = Front().scrollY;
        const PixelPoint from = At({20, 20});
        Use(tool);
        // The pointer goes to three pixels above the lower edge, moves by one pixel there, and
        // returns to the height on screen where it began.
        DragThrough({from, {from.x + 30, view.bottom - 3}, {from.x + 31, view.bottom - 3}, {from.x + 30, from.y}});
        EXPECT_GT(Front().scrollY, scrolled);
        ExpectNoTrace();
        Choose(kMenuUndo);
    }
}

TEST_P(ArtDrags, ThePageToolLeavesTheMarksAlone)
{
    Use(kPageTool);
    DragThrough({At({0, 0}), At({-60, -50})});
    ExpectNoTrace();
}

// The parameter is the view type that SetUp selects, so each test runs once with 0 and once with
// 1.
INSTANTIATE_TEST_SUITE_P(, ArtDrags, testing::Values(0, 1));

} // namespace
