/*
 * Scrolls, zooms and drags a restored view with scripted input, and checks both its numbers and
 * its picture. Places are compared at actual size, so they can be followed from one zoom to
 * another. Where pixels may have been moved instead of drawn, the picture is compared with one
 * painted afresh.
 */
#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

class ViewWindowTest : public FrameworkFixture {
protected:
    ViewWindowTest()
    {
        ShowWindow(view.handle, SW_RESTORE); // being alone, it fills the frame
        // A fixed size of 700 by 600, on which the zoom found for a dragged rectangle depends.
        view.SetRect({30, 60, 730, 660});
        view.ZoomActual(false);
        Run();
    }

    PixelPoint At(int32_t x, int32_t y) const { return PointIn(view.viewHandle, {x, y}); }
    IntPoint Scroll() const { return {view.scrollX, view.scrollY}; }

    // Of the pasteboard at its actual size.
    IntPoint PlaceOf(IntPoint content) const
    {
        // Takes the margin off and then the zoom: at 150%, a point 150 pixels past the margin is
        // at 100.
        const auto actual = [this](int32_t pixels) {
            return static_cast<int32_t>(std::lround(pixels / view.ZoomFactor()));
        };
        return {actual(content.x - view.hMargin), actual(content.y - view.vMargin)};
    }

    void Use(int32_t tool, PixelPoint from, PixelPoint to)
    {
        CurrentTool = tool;
        screen->Drag(from, to);
        // Long enough for the scripted drag to be played to its end, so the result can be read at
        // once.
        Run(700);
    }

    std::vector<uint32_t> Shown()
    {
        Run();
        std::vector<uint32_t> pixels;
        for (int32_t y = 0; y < view.GetViewRect().bottom; ++y) {
            // At gives the screen position of the view's row and left edge, so only the view's own
            // pixels are copied, without frame or bars.
            const uint32_t* const row = screen->Picture().Row(At(0, y).y) + At(0, y).x;
            pixels.insert(pixels.end(), row, row + view.GetViewRect().right);
        }
        return pixels;
    }

    // Scrolling may reuse pixels that are already on the screen. If some were moved wrongly or
    // left behind, the picture changes when all of it is painted again.
    void ExpectShownAsIfPaintedAnew()
    {
        const std::vector<uint32_t> shown = Shown();
        view.FlushView();
        Run();
        // Compared inside EXPECT_TRUE, so that a failure doesn't print every pixel of both
        // pictures.
        EXPECT_TRUE(shown == Shown());
    }

    PlainView& view = NewView();
};

TEST_F(ViewWindowTest, TheCaptionShowsTheZoom)
{
    // The separator of the settings must reach the caption. Whole percentages go without decimals:
    // 100%, but 8,33%.
    DecimalSeparator = ',';
    const std::pair<int, const char*> cases[] = {
        {8, "a <100%>"}, {9, "a <150%>"}, {1, "a <8,33%>"}, {2, "a <12,50%>"}, {7, "a <66,67%>"}};
    for (const auto& [index, caption] : cases) {
        view.zoomIndex = index;
        view.SetTitle("a");
        EXPECT_EQ(TextOf(view.handle), caption);
    }
}

TEST_F(ViewWindowTest, ThePageIsThePrintersPaperAroundTheOrigin)
{
    auto* const mode = static_cast<DeviceMode*>(GlobalLock(view.printSetup->deviceMode));
    *mode = {.paper = "Letter", .paperWidth = 2159, .paperHeight = 2794, .orientation = kLandscape};
    GlobalUnlock(view.printSetup->deviceMode);
    view.UpdatePageFromPrinter();
    EXPECT_EQ(view.pageRect, (IntRect{-396, -306, 396, 306}));
    // The difference at the left is negative, so this shrinks the page, and the printable part
    // must lie equally far in on all four sides.
    EXPECT_EQ(view.printRect, Enlarged(view.pageRect, view.pageRect.left - view.printRect.left));
}

TEST_F(ViewWindowTest, ScrollingStopsAtTheEndsAndLeavesTheRightPicture)
{
    SendMessageA(view.handle, WM_VSCROLL, SB_PAGEUP, 0);
    SendMessageA(view.handle, WM_HSCROLL, SB_LINEDOWN, 0);
    ExpectShownAsIfPaintedAnew();

    SendMessageA(view.handle, WM_VSCROLL, SB_BOTTOM, 0);
    EXPECT_EQ(view.GetClientRect().bottom, view.ScrollHeight());
    // Already at the bottom, so nothing of the 50 is scrolled.
    EXPECT_EQ(view.ScrollTo(view.vBarHandle, 50, true), 0);
    SendMessageA(view.handle, WM_HSCROLL, PackHalves(SB_THUMBPOSITION, 7), 0);
    // The thumb was put at 7, so only 7 of the 50 are left, and that distance is what comes back.
    EXPECT_EQ(view.ScrollTo(view.hBarHandle, -50, true), 7);
    ExpectShownAsIfPaintedAnew();
}

TEST_F(ViewWindowTest, WhatWaitsToBePaintedMovesWithThePicture)
{
    const IntRect stain = Moved({100, 100, 140, 140}, view.scrollX, view.scrollY);
    view.viewPort->BeginScreen();
    view.viewPort->SetColor({});
    view.viewPort->PaintRect(stain);
    view.viewPort->EndScreen();
    // The stain is on the screen but not part of the page, and waits to be painted over. Scrolling
    // by 60 moves its pixels, so the waiting area has to move by 60 as well, or the stain would
    // stay.
    view.viewPort->InvalidateContent(stain);
    view.ScrollTo(view.vBarHandle, 60, true);
    ExpectShownAsIfPaintedAnew();
}

TEST_F(ViewWindowTest, APointNearACornerScrollsBothWays)
{
    const IntRect visible = view.GetClientRect();
    EXPECT_EQ(view.AutoScroll(visible.left + 6, visible.bottom - 6, true, true), 0);
    // Five pixels from both edges is near enough, six is not. The 2 stands for both directions,
    // each scrolled by 16.
    EXPECT_EQ(view.AutoScroll(visible.left + 5, visible.bottom - 5, true, true), 2);
    EXPECT_EQ(view.GetClientRect(), Moved(visible, -16, 16));
}

TEST_F(ViewWindowTest, AClickZoomsOneStepAndBringsItsPlaceToTheMiddle)
{
    const IntPoint place = PlaceOf({view.scrollX + 100, view.scrollY + 200});
    // Two pixels of movement still make a click and not a rectangle.
    Use(kZoomInTool, At(100, 200), At(102, 202));
    EXPECT_EQ(view.ZoomFactor(), 1.5f);
    EXPECT_EQ(PlaceOf(view.CenterPoint()), place);
    ExpectShownAsIfPaintedAnew();

    view.zoomIndex = ViewWindow::kLargestZoom;
    // At the largest zoom there is no further step, and the index must not run past the end.
    view.ZoomIn({});
    EXPECT_EQ(view.zoomIndex, ViewWindow::kLargestZoom);
}

TEST_F(ViewWindowTest, ADraggedRectangleIsMadeToFit)
{
    const IntPoint place = PlaceOf({view.scrollX + 110, view.scrollY + 160});
    // Dragged up and to the left, so the corners have to be put in order. The rectangle is 20 by
    // 120 with its middle at 110,160; its height sets the limit, since a view cut from 600 pixels
    // has no room for five times 120.
    Use(kZoomInTool, At(120, 220), At(100, 100));
    EXPECT_EQ(view.ZoomFactor(), 4);
    EXPECT_EQ(PlaceOf(view.CenterPoint()), place);

    view.ZoomToFit();
    EXPECT_LT(HeightOf(view.GetPageRect()), view.GetViewRect().bottom);
    // The page must also fill more than two thirds of the height, so a zoom that is needlessly
    // small fails.
    EXPECT_GT(HeightOf(view.GetPageRect()) * 3 / 2, view.GetViewRect().bottom);
}

TEST_F(ViewWindowTest, TheHandDragsByWholeLinesAndAlsoFollowsAHeldZoomOut)
{
    const IntPoint before = Scroll();
    Use(kHandTool, At(100, 100), At(170, 60));
    // Of the 70 pixels to the right 64 count, and of the 40 upwards 32, as parts of a line are
    // dropped. The picture follows the hand, so the offsets go the other way.
    EXPECT_EQ(Scroll(), (IntPoint{before.x - 64, before.y + 32}));
    ExpectShownAsIfPaintedAnew();

    CurrentTool = kZoomOutTool;
    const IntPoint place = PlaceOf({view.scrollX + 300, view.scrollY + 300});
    // The button is held for 400 milliseconds before it moves, so the view has zoomed out and then
    // follows the pointer.
    screen->Move(At(300, 300)).Press().After(400).Move(At(300, 332)).After(50).Release();
    Run(600);
    EXPECT_EQ(view.zoomIndex, ViewWindow::kActualSize - 1);
    // 32 pixels at 66.67% are 48 at actual size. The 2 allows for rounding.
    EXPECT_NEAR(PlaceOf(view.CenterPoint()).y, place.y - 48, 2);
}

TEST_F(ViewWindowTest, ThePageToolMovesThePageWithinThePasteboardAndCanBeUndone)
{
    view.resourceId = kObjectWindowId;
    const IntRect before = view.GetPageRect();
    Use(kPageTool, At(100, 100), At(50, 500));
    // The page is held by its lower left corner, which ends up where the button was released.
    EXPECT_EQ(view.GetPageRect().left, view.scrollX + 50);
    EXPECT_EQ(view.GetPageRect().bottom, view.scrollY + 500);
    ExpectShownAsIfPaintedAnew();

    // With its bottom at 20 most of the page would lie above the pasteboard, so it stops where the
    // printable part meets the top.
    Use(kPageTool, At(100, 100), At(100, 20));
    EXPECT_EQ(view.GetPrintRect().top, view.GetContentRect().top);
    ASSERT_TRUE(view.CanUndo());
    // Each of the two drags is a command of its own, so it takes two steps back to reach the first
    // place.
    view.commandProcessor->Undo();
    view.commandProcessor->Undo();
    EXPECT_EQ(view.GetPageRect(), before);
    EXPECT_TRUE(view.CanRedo());
}

TEST_F(ViewWindowTest, APressArrivesInContentCoordinatesWithItsKeys)
{
    screen->KeyDown(VK_SHIFT).KeyDown(VK_MENU).Click(At(30, 40));
    Run();
    const EventRecord& press = view.presses.at(0);
    // The click was at 30,40 of the view, and the scroll offset has been added by the time the
    // event arrives.
    EXPECT_EQ((IntPoint{press.x, press.y}), (IntPoint{view.scrollX + 30, view.scrollY + 40}));
    EXPECT_EQ(press.modifiers, kMouseEvent | kShiftKey | kAltKey);
}

TEST_F(ViewWindowTest, AltTurnsOneZoomToolIntoTheOtherForAWhile)
{
    CurrentTool = kZoomInTool;
    const std::pair<uint16_t, int32_t> steps[] = {{kAltKey, kZoomOutTool},
                                                  {kSpaceKey, kHandTool},
                                                  {kSpaceKey | kControlKey, kZoomInTool},
                                                  {kAltKey | kShiftKey | kMouseEvent, kZoomOutTool},
                                                  {kShiftKey, kZoomInTool}};
    // The steps follow each other without letting go of the keys in between. Each result has to
    // come from the chosen tool and not from the last temporary one, or the hand of the second
    // step would carry over into the third.
    for (const auto& [keys, tool] : steps) {
        view.UpdateTemporaryTool(0, 0, keys);
        EXPECT_EQ(CurrentTool, tool) << keys;
        EXPECT_EQ(ChosenTool(), kZoomInTool) << keys;
    }
}

} // namespace
