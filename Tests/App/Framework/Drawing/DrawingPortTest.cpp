/*
 * Draws through a view's port, through the graphics library's ports and under a mouse tracker, and
 * then reads back pixels, bytes or events. Drawing on the view takes content coordinates, which
 * are view coordinates plus the scroll offset, while Pixel and At take view coordinates. The
 * square of the fixture therefore lies at 200,100 to 220,120 for Pixel, wherever the view is
 * scrolled at the start. Tests of plain rasters look straight into the pixel memory instead of the
 * screen.
 */
#include "App/Art/Paint/ColorValue.h"
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"
#include "Tests/App/Framework/FrameworkFixture.h"

namespace {

constexpr uint32_t kWhite = 0xFFFFFF, kRed = 0xFF0000, kBlue = 0x0000FF;

class DrawingPortTest : public FrameworkFixture {
protected:
    // These count from the view's top left, which shows an empty part of the page.
    IntRect Content(const IntRect& rect) const { return Moved(rect, view.scrollX, view.scrollY); }
    PixelPoint At(int32_t x, int32_t y) const { return PointIn(view.viewHandle, {x, y}); }
    // Handles what is pending before it looks, so a test can draw and ask at once. The mask drops
    // the top byte, which leaves the 24 bits that the colour constants have.
    uint32_t Pixel(int32_t x, int32_t y)
    {
        Run(1);
        return screen->PixelAt(At(x, y)) & kWhite;
    }

    // The order counts: port and square are initialised from view. The square keeps the scroll
    // offset of that moment, so it no longer fits the numbers given to Pixel once a test scrolls.
    PlainView& view = NewView();
    DrawingPort& port = *view.viewPort;
    const IntRect square = Content({200, 100, 220, 120});
};

TEST_F(DrawingPortTest, PatternsLightenTheColour)
{
    const std::pair<int, uint32_t> cases[] = {
        {kPenSolid, 0}, {kPenGray, 0x7D7D7D}, {kPenLightGray, 0xBBBBBB}, {kPenDarkGray, 0x3E3E3E}, {kPenWhite, kWhite}};
    // Each round paints over the result of the last, so a pattern has to replace what lies there.
    // White comes after dark gray and would show 0x3E3E3E if it left the square alone.
    for (const auto& [pattern, color] : cases) {
        const ScreenDrawing drawing(port);
        port.SetPenPattern(pattern);
        port.PaintRect(square);
        // The right and bottom edges don't belong to the rectangle: 219,119 is its last pixel, and
        // 220,119 is paper.
        EXPECT_EQ(Pixel(219, 119), color) << pattern;
        EXPECT_EQ(Pixel(220, 119), kWhite);
    }
}

TEST_F(DrawingPortTest, WhatLiesUnderADottedLineShowsBetweenTheDots)
{
    const ScreenDrawing drawing(port);
    port.SetColor({255, 0, 0});
    // Red lies under the line, so that a gap left alone can be told from one painted white.
    port.PaintRect(square);
    port.SetColor({0, 0, 0});
    port.SetPenPattern(kPenGray);
    const auto drawDown = [&](int32_t from, int32_t to) {
        port.DrawLine(square.left, square.top + from, square.left, square.top + to);
    };
    const auto column = [&] {
        std::vector<uint32_t> pixels;
        for (int32_t y = 0; y < 18; ++y)
            pixels.push_back(Pixel(200, 100 + y));
        return pixels;
    };
    drawDown(0, 18);
    const std::vector<uint32_t> drawnOnce = column();
    EXPECT_EQ(std::ranges::count(drawnOnce, kRed), 9);
    EXPECT_EQ(std::ranges::count(drawnOnce, 0x7D7D7Du), 9);
    // The dots belong to places and not to the start of a line. If each line began with a dot of
    // its own, the parts starting at 1, 3 and so on would fill the red gaps, and the 9 to 9 would
    // be lost.
    drawDown(18, 0); // back, and in parts
    for (int32_t from = 0; from < 8; ++from)
        drawDown(from, from + 10);
    EXPECT_EQ(column(), drawnOnce);
}

TEST_F(DrawingPortTest, APictureGoesFromAlphaThroughBetaToTheScreen)
{
    // Three corners without the first repeated: the edge from 200,120 back to 200,100 is up to
    // FramePolygon, and 200,110 lies on it.
    const IntPoint corners[] = {{square.left, square.top}, {square.right, square.top}, {square.left, square.bottom}};
    port.BeginAlpha();
    port.FramePolygon(corners, 3);
    port.EndAlpha();
    port.CopyAlphaToBeta(square);
    port.BeginBeta();
    port.DrawCross(square.left + 15, square.top + 15);
    port.EndBeta();
    // Up to here everything went into the buffers, so the screen still shows paper.
    EXPECT_EQ(Pixel(200, 110), kWhite);

    port.BlitBeta(kBlitCopy, {255, 0, 0}, {0, 0, 255}, square);
    EXPECT_EQ(Pixel(200, 110), kRed); // the edge that closes it
    // Two to the left of the cross's middle at 215,115 and two below it, and off the triangle's
    // edges, so this pixel comes from the cross alone.
    EXPECT_EQ(Pixel(213, 117), kRed);
    // Inside the triangle but on no line: what wasn't drawn gets the second colour.
    EXPECT_EQ(Pixel(205, 105), kBlue);

    // The cross was drawn in beta only, so a fresh copy of alpha wipes it out.
    port.CopyAlphaToBeta(square);
    port.CopyBetaToScreen(square);
    EXPECT_EQ(Pixel(213, 117), kWhite);
}

TEST_F(DrawingPortTest, MistakesInThePhasesAreReportedAndSurvived)
{
    port.DrawLine(0, 0, 9, 9);
    port.EndBeta();
    port.BeginDrawing();
    port.BeginScreen();
    port.EndScreen();
    port.EndDrawing();
    // Exchanging empties the text as it is read, because the destructor of TestDesktop expects no
    // complaints to be left.
    EXPECT_EQ(std::exchange(complaints, ""), "\nno buffer set\nend beta with no begin\nmissing endScreen");
    EXPECT_EQ(port.GetDC(), nullptr);
}

TEST_F(DrawingPortTest, TheGraphicsLibraryDrawsWhereTheViewsPortDoes)
{
    const ScreenDrawing drawing(port);
    view.gfxPort->SetColor(ColorValue::Gray(0));
    // The same content coordinates as for the view's port, so black at 210,110 shows that both
    // ports are scrolled alike.
    view.gfxPort->FillRect(square);
    EXPECT_EQ(Pixel(210, 110), 0u);
    EXPECT_EQ(screen->Beeps(), 0);
}

TEST_F(DrawingPortTest, ABitmapIsDrawnOnFromTheTopAndBecomesAPicture)
{
    const std::unique_ptr<OffscreenBitmap> bitmap(NewOffscreenBitmap(32, 4, 4, true, kDirectBitmap));
    ASSERT_TRUE(bitmap && bitmap->CreatePort());
    // The port was made for 4 by 4 pixels. Filling 8 by 2 below works only if it has taken on the
    // new size.
    ASSERT_EQ(bitmap->SetSize(8, 6), 0); // its port follows
    bitmap->Clear();
    PVXSetRGBColor(bitmap->port->port, kFixedOne, 0, 0);
    bitmap->port->FillRect({0, 0, 8, 2});

    const std::unique_ptr<RasterArt> art(bitmap->MakeRasterArt(8, 6));
    ASSERT_TRUE(art);
    // Gives the first pixel of a row. Eight pixels of four bytes make a row of 32; the first byte
    // of a pixel stays 0, and red, green and blue follow.
    const auto pixel = [&](int row) {
        return std::vector(art->raster->pixels + row * 32, art->raster->pixels + row * 32 + 4);
    };
    EXPECT_EQ(pixel(0), (std::vector<uint8_t>{0, 255, 0, 0}));
    EXPECT_EQ(pixel(5), (std::vector<uint8_t>{0, 255, 255, 255}));
    EXPECT_EQ(art->imageMatrix.m[5], 6);
    // One column more than the bitmap has gives no picture.
    EXPECT_EQ(bitmap->MakeRasterArt(9, 6), nullptr);
}

TEST_F(DrawingPortTest, PlainPixelsOfEveryDepthArePainted)
{
    const struct {
        int16_t bits, mode;
        uint8_t black, white;
    } cases[] = {{1, kRasterGray, 0xFF, 0}, {8, kRasterGray, 0, 255}, {8, kRasterRGB, 248, kCubeWhite}};
    for (const auto& c : cases) {
        RasterData raster;
        raster.AllocateRGB(32, 2);
        // The memory stays as allocated for four bytes a pixel, and only its reading changes. That
        // is enough for the shallower depths: 32 pixels take 4 bytes at 1 bit and 32 at 8 bits.
        raster.bitsPerPixel = c.bits;
        raster.colourMode = c.mode;
        const std::unique_ptr<GfxPort> pixels(NewGfxPortForRaster(raster));
        ASSERT_TRUE(pixels) << c.bits;
        for (const int row : {0, 1}) {
            // Row 0 gets gray 0, which is black, and row 1 gets gray 1, which is white. At 1 bit,
            // ink is a set bit, hence 0xFF for black where 8 bits of gray have 0.
            pixels->SetColor(ColorValue::Gray(row));
            pixels->FillRect({0, row, 32, row + 1});
        }
        EXPECT_EQ(raster.pixels[0], c.black) << c.bits << ' ' << c.mode;
        EXPECT_EQ(raster.pixels[raster.rowBytes], c.white) << c.bits << ' ' << c.mode;
    }
}

TEST_F(DrawingPortTest, AWidePictureFillsItsPlaceToTheEnd)
{
    RasterData picture, target;
    picture.AllocateRGB(4000, 2);
    // Only the second row is 128, so the value found in the target tells which row of the picture
    // landed on top.
    std::memset(picture.pixels + picture.rowBytes, 128, picture.rowBytes);
    target.AllocateRGB(100, 2);
    std::memset(target.pixels, 255, 800);
    const std::unique_ptr<GfxPort> pixels(NewGfxPortForRaster(target));
    for (const int orientation : {0, 1}) {
        pixels->DrawImage(picture, {100 * kFixedOne, 0, 0, 2 * kFixedOne, 0, 0}, orientation);
        // The red byte of the last of 100 pixels in the top row. With 40 columns of the picture to
        // each pixel, it is reached only if the steps add up to the whole width.
        EXPECT_EQ(target.pixels[99 * 4 + 1], orientation == 0 ? 128 : 0);
    }

    Matrix4 unitToTarget; // as artwork lies in the parameters of a mesh
    unitToTarget.Scale(100, 2, 1);
    // The scale now sits in the port and the picture's own matrix is the identity. Together they
    // give the same 100 by 2 place, so the same byte is looked at.
    pixels->SetMatrix(unitToTarget);
    std::memset(target.pixels, 255, 800);
    pixels->DrawImage(picture, {kFixedOne, 0, 0, kFixedOne, 0, 0}, 0);
    EXPECT_EQ(target.pixels[99 * 4 + 1], 128);
}

TEST_F(DrawingPortTest, ATrackerTellsEachChangeOfADrag)
{
    std::vector<std::string> events;
    // Runs inside the handling of the press, so the loop holds up the view until the button is
    // released, while Poll lets the script go on.
    view.onPress = [&](const EventRecord& press) {
        MouseTracker tracker(port, press.x, press.y, press.modifiers);
        EXPECT_EQ(GetCapture(), view.viewHandle);
        tracker.SetDelay(15);
        for (IntPoint delta; tracker.Poll();) {
            if (tracker.GetDelta(delta))
                events.push_back(std::to_string(delta.x) + ',' + std::to_string(delta.y));
            else
                events.push_back(tracker.LastEvent() == kTrackTimeout ? "still"
                                 : tracker.ShiftDown()                ? "shift"
                                                                      : "keys");
        }
    };
    // Deltas count from the last place told, at first the press: 50,50 to 60,45 is 10,-5, and on
    // to -20,45 is -80,0, though that lies outside the view. The gaps of 50 milliseconds are too
    // short for a timeout, but the 300 are enough for one.
    screen->Move(At(50, 50)).Press().After(50).KeyDown(VK_SHIFT).After(50).Move(At(60, 45)).After(50).Move(At(-20, 45));
    screen->After(300).Type("x").After(50).Release();
    Run(700);
    EXPECT_EQ(events, (std::vector<std::string>{"shift", "10,-5", "-80,0", "still"}));
    EXPECT_EQ(view.typed, "");
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(DrawingPortTest, ATrackerTakesWhatWasTypedBeforeTheReleaseAndNothingElse)
{
    view.onPress = [&](const EventRecord& press) {
        MouseTracker tracker(port, press.x, press.y, press.modifiers);
        // After the move at 50 milliseconds the loop is busy for 300. By the next look the x of
        // 100, the release of 150 and the y of 200 all wait; x goes with the drag, and y must stay
        // for the view.
        while (tracker.Poll())
            for (int milliseconds = 0; milliseconds < 300; milliseconds++) // of drawing, in which nobody looks
                screen->Tick();
    };
    screen->Move(At(50, 50)).Press().After(50).Move(At(60, 45));
    screen->After(50).Type("x").After(50).Release().After(50).Type("y");
    Run(700);
    EXPECT_EQ(view.typed, "y");
}

} // namespace
