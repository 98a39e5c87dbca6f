/*
 * Drags objects, the page and tools' handles with a simulated mouse in four view types, and checks
 * that no wrong pixels stay behind on the screen. Besides the state after the drag, most tests
 * look at the picture after undo and redo, by way of ExpectNoTrace. That needs a drag that ended
 * in a command; where there is none, the pixels are compared directly.
 */
#include "App/Document/Clipboard/GlobalBlocks.h"
#include "App/Document/Dragging/DragData.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

// Two cubes side by side in each view type. The right one, from x = 50 to 150, is selected.
class DocumentDrags : public DocumentFixture, public testing::WithParamInterface<int> {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        AddBox({-100, 0, 0});
        AddBox({100, 0, 0});
        // The click comes before the change of view type, so the selection is made in the same
        // view for every parameter.
        Click(At(100, 50));
        ChooseViewType(GetParam());
    }

    PixelPoint At(float x, float y) { return OnScreen({x, y, 0}); }

    // The picture is right now, without the last command, and with it again.
    void ExpectNoTrace()
    {
        EXPECT_EQ(StalePixels(), 0) << "done";
        Choose(kMenuUndo);
        EXPECT_EQ(StalePixels(), 0) << "undone";
        Choose(kMenuRedo);
        EXPECT_EQ(StalePixels(), 0) << "redone";
    }
};

TEST_P(DocumentDrags, ThePageToolHangsThePageAtTheMouse)
{
    CurrentTool = kPageTool;
    DragThrough({At(0, 0), At(-200, -250)});
    EXPECT_EQ(Doc().pageRect.left, -200);
    // The mouse holds the lower left corner of the page. Scene y goes up and page y down, so -250
    // becomes 250.
    EXPECT_EQ(Doc().pageRect.bottom, 250);
    ExpectNoTrace();
}

TEST_P(DocumentDrags, AltLeavesTheOriginalAndSelectsTheCopy)
{
    for (const int32_t tool : {kSelectionTool, kScaleTool, kRotateZTool}) {
        SCOPED_TRACE(tool);
        CurrentTool = tool;
        DragThrough({At(120, 49), At(160, 100), At(130, 170)}, VK_MENU);
        EXPECT_EQ(Selected(), "2");
        // These are the bounds from before the drag: the original has stayed and the copy, object
        // 2, was moved.
        EXPECT_EQ(Describe(Object(1).Bounds()), "50 -50 -50 to 150 50 50");
        ExpectNoTrace();
        // Takes the copy away and selects the original again, so that the next tool starts with
        // two cubes. The click needs the selection tool, as another tool would act on it in its
        // own way.
        Choose(kMenuUndo);
        CurrentTool = kSelectionTool;
        Click(At(100, 49));
    }
}

TEST_P(DocumentDrags, GoOnAfterAnotherProgramHasAskedForTheObjects)
{
    CurrentTool = kSelectionTool;
    // Rendering the data in the middle of a drag must neither fail nor end or disturb the drag.
    const auto ask = [&] { EXPECT_TRUE(OwnedBlock(RenderLMDragData(Doc()))); };
    DragThrough({At(120, 49), At(160, 100), At(130, 170)}, 0, ask);
    EXPECT_NE(Describe(Object(1).Bounds()), "50 -50 -50 to 150 50 50");
    ExpectNoTrace();
}

TEST_P(DocumentDrags, ThoseOfASequenceWipeNothingOut)
{
    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    const uint32_t paper = screen->PixelAt(At(-100, 200));
    // The point lies on the right edge of the left cube, which the dragged cube sweeps over. It is
    // looked at while the button is still down, when wiping could have erased it.
    const auto beforeRelease = [&] { EXPECT_NE(screen->PixelAt(At(-50, 20)), paper) << "the other cube"; };
    for (const int32_t tool : {kScaleTool, kTrackballTool}) {
        CurrentTool = tool;
        DragThrough({At(150, 50), At(330, 200), At(160, 60)}, 0, beforeRelease);
        EXPECT_EQ(StalePixels(), 0) << tool;
    }
    EXPECT_NE(Describe(Object(1).Bounds()), "50 -50 -50 to 150 50 50");
}

TEST_P(DocumentDrags, OneThatEndsWithoutACommandLeavesNoTrace)
{
    const std::vector<uint32_t> before = ViewPixels();
    CurrentTool = kScaleTool;
    // The drag ends where it began and so changes nothing.
    DragThrough({At(150, 50), At(100, 0), At(150, 50)}, VK_SHIFT); // over its origin, which shrinks it to nothing
    EXPECT_EQ(PixelsUnlike(before), 0);
}

TEST_P(DocumentDrags, AtTheEdgeTheViewScrollsOn)
{
    const PixelRect view = WindowRectOf(Doc().viewHandle);
    for (const int32_t tool : {kSelectionTool, kBoxTool}) {
        SCOPED_TRACE(tool);
        // Both tools start from the same scroll position; the first drag has moved the view.
        Doc().CenterView(kCenterOnPasteboard);
        Wait();
        const int32_t scrolled = Doc().scrollY;
        const PixelPoint from = At(100, 49);
        CurrentTool = tool;
        // The mouse stays 3 pixels from the lower edge for two moves and then returns to its first
        // height. The view has scrolled by then, so that height is another place in the scene.
        DragThrough({from, {from.x + 30, view.bottom - 3}, {from.x + 31, view.bottom - 3}, {from.x + 30, from.y}});
        EXPECT_GT(Doc().scrollY, scrolled);
        ExpectNoTrace();
    }
}

INSTANTIATE_TEST_SUITE_P(, DocumentDrags,
                         testing::Values(kViewNameWireframe, kViewNameVector, kViewNameDraft, kViewNameRaster));

} // namespace
