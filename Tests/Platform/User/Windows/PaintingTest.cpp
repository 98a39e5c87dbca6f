/*
 * Checks when windows are asked to paint and which pixels they can reach, by filling them with
 * plain colours and reading single pixels back from the scripted screen. Typically a test makes
 * windows under a shared main window, lets RunUntilIdle deliver what waits, and then compares
 * pixels or the logged WM_PAINT messages. A child's frame is relative to its parent while PixelAt
 * takes screen positions, so a child at 150 in a panel at 100 is looked for from 250 on. Told also
 * empties the log, so calling it marks the start of the stretch under test.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Surface.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

using Log = std::vector<std::string>;

constexpr GdiColor kRed = MakeColor(255, 0, 0), kBlue = MakeColor(0, 0, 255);
constexpr uint32_t kRedPixel = 0xFF0000, kBluePixel = 0x0000FF, kWhitePixel = 0xFFFFFF;

class Painting : public WindowFixture {
protected:
    // The colour is captured by value because the fixture keeps the handler after this call has
    // returned. Messages other than WM_PAINT get no answer here and go on to the default
    // procedure.
    static Handler Filled(GdiColor color)
    {
        return [=](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message != WM_PAINT)
                return {};
            PaintRecord paint;
            BeginPaint(window, &paint);
            Fill(paint.dc, color);
            EndPaint(window, &paint);
            return 0;
        };
    }

    static void Fill(DeviceContext dc, GdiColor color)
    {
        // Reaches past the windows on all sides, so that only the clipping of the context decides
        // where the colour ends.
        const PixelRect everything = {-1000, -1000, 2000, 2000};
        const BrushHandle brush = CreateSolidBrush(color);
        FillRect(dc, &everything, brush);
        DeleteObject(brush);
    }

    // Made after the base constructor has set the screen and registered the class, and before the
    // test body runs.
    WindowHandle main = MakeMain();
};

TEST_F(Painting, GoesFromParentsToChildrenAndStaysInEachWindow)
{
    const WindowHandle panel = Make("panel", WS_CHILD | WS_VISIBLE, {100, 100, 300, 300}, main, Filled(kRed));
    Make("inner", WS_CHILD | WS_VISIBLE, {150, 150, 250, 250}, panel, Filled(kBlue));
    // An empty list matches no message; the call is only there to clear the log.
    Told({});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_PAINT}), (Log{"panel PAINT", "inner PAINT"}));
    // On the screen the panel ends at 300 and inner would span 250 to 350, so 240 is panel alone,
    // 260 is inner, and 310 is the part of inner that is cut off.
    EXPECT_EQ(screen.PixelAt({240, 240}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({260, 260}), kBluePixel);
    EXPECT_EQ(screen.PixelAt({310, 310}), kWhitePixel) << "the child ends with its parent";
}

TEST_F(Painting, IsClippedToWhatWaits)
{
    const WindowHandle panel = Make("panel", WS_CHILD | WS_VISIBLE, {100, 100, 300, 300}, main, Filled(kRed));
    RunUntilIdle();
    const DeviceContext dc = GetDC(panel);
    // Drawn outside of WM_PAINT, so that red found later can only come from a new paint.
    Fill(dc, kBlue);
    ReleaseDC(panel, dc);
    const PixelRect part = {10, 10, 20, 20};
    InvalidateRect(panel, &part, false);
    UpdateWindow(panel);
    // The part from 10 to 20 lies at 110 to 120 on the screen. 115 is painted again, while 125
    // keeps its blue although the handler fills far more than the part.
    EXPECT_EQ(screen.PixelAt({115, 115}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({125, 125}), kBluePixel);
    EXPECT_EQ(Told({WM_PAINT}).size(), 2u) << "at once, and only once";
}

TEST_F(Painting, LeavesOutChildrenAndSiblingsAboveWhereTheStylesSaySo)
{
    const auto colorBelow = [&](uint32_t parentStyle, uint32_t childStyle) {
        const WindowHandle parent =
            Make("parent", WS_CHILD | WS_VISIBLE | parentStyle, {100, 100, 300, 300}, main, Filled(kRed));
        // The sibling made first stays above the one made later, so this window covers the corner
        // of "lower" and gives the pixel at 120 its blue.
        Make("child", WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, parent, Filled(kBlue));
        const WindowHandle lower =
            Make("lower", WS_CHILD | WS_VISIBLE | childStyle, {0, 0, 100, 100}, parent, Filled(kRed));
        RunUntilIdle();
        // Both windows draw across the child. It stays blue only if the parent leaves out its
        // children and the lower window leaves out the siblings above it; dropping either style
        // turns the pixel red.
        for (WindowHandle window : {parent, lower}) {
            const DeviceContext dc = GetDC(window);
            Fill(dc, kRed);
            ReleaseDC(window, dc);
        }
        const uint32_t pixel = screen.PixelAt({120, 120});
        DestroyWindow(parent);
        return pixel;
    };
    EXPECT_EQ(colorBelow(WS_CLIPCHILDREN, WS_CLIPSIBLINGS), kBluePixel);
    EXPECT_EQ(colorBelow(0, WS_CLIPSIBLINGS), kRedPixel);
    EXPECT_EQ(colorBelow(WS_CLIPCHILDREN, 0), kRedPixel);
}

TEST_F(Painting, OfAParentIsFollowedByThatOfAChildThatWasQuicker)
{
    const WindowHandle panel = Make("panel", WS_CHILD | WS_VISIBLE, {100, 100, 300, 300}, main, Filled(kRed));
    const WindowHandle inner = Make("inner", WS_CHILD | WS_VISIBLE, {150, 150, 250, 250}, panel, Filled(kBlue));
    // Paints the child before its parent. The panel lacks WS_CLIPCHILDREN and then fills over it,
    // so blue at 260 needs the child to be painted once more.
    UpdateWindow(inner);
    RunUntilIdle();
    EXPECT_EQ(screen.PixelAt({110, 110}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({260, 260}), kBluePixel);
}

TEST_F(Painting, ComesForWhatAChildUncovers)
{
    const WindowHandle below =
        Make("below", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, {0, 0, 200, 200}, main, Filled(kRed));
    const WindowHandle above = Make("above", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS, {50, 50, 100, 100}, main);
    // As the later sibling it starts at the bottom, where moving it would uncover nothing.
    SetWindowPos(above, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
    RunUntilIdle();
    Told({});
    MoveWindow(above, 60, 50, 50, 50, true);
    const RegionHandle waiting = CreateRegion({});
    EXPECT_TRUE(GetUpdateRgn(below, waiting));
    // Moving from 50 to 60 with a width of 50 frees only the columns 50 to 60, over the full
    // height of 50 to 100.
    EXPECT_EQ(RegionOf(waiting).Bounds(), (PixelRect{50, 50, 60, 100}));
    EXPECT_FALSE(GetUpdateRgn(above, waiting)) << "its pixels went along";
    DeleteObject(waiting);
    RunUntilIdle();
    EXPECT_EQ(screen.PixelAt({55, 75}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({105, 75}), kWhitePixel);
}

TEST_F(Painting, IsNotNeededWhenTopLevelWindowsMove)
{
    const WindowHandle palette = Make("palette", WS_POPUP | WS_VISIBLE, {100, 100, 200, 200}, main, Filled(kRed));
    RunUntilIdle();
    Told({});
    // The size of 0 by 0 is ignored because of SWP_NOSIZE. The empty log afterwards covers the
    // main window too, which must get its uncovered pixels back without a WM_PAINT.
    SetWindowPos(palette, HWND_TOP, 300, 300, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    RunUntilIdle();
    EXPECT_EQ(Told({WM_PAINT}), Log());
    EXPECT_EQ(screen.PixelAt({150, 150}), kWhitePixel);
    EXPECT_EQ(screen.PixelAt({350, 350}), kRedPixel);
}

TEST_F(Painting, TakesWhatWaitsAlongWhenAViewScrolls)
{
    const WindowHandle view = Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main, Filled(kRed));
    RunUntilIdle();
    const PixelRect waits = {10, 10, 20, 20};
    InvalidateRect(view, &waits, false);

    const RegionHandle pending = CreateRegion({}), uncovered = CreateRegion({});
    ASSERT_TRUE(GetUpdateRgn(view, pending));
    // What waits is taken off before the scroll and put back 30 lower, since the stale pixels
    // travel with the rest. So 10 to 20 becomes 40 to 50, next to the uncovered strip from 0 to
    // 30.
    ValidateRgn(view, pending);
    const DeviceContext dc = GetDC(view);
    EXPECT_TRUE(ScrollDC(dc, 0, 30, nullptr, uncovered));
    ReleaseDC(view, dc);
    RegionOf(pending).Move({0, 30});
    InvalidateRgn(view, pending, false);
    InvalidateRgn(view, uncovered, false);
    GetUpdateRgn(view, pending);
    EXPECT_EQ(RegionOf(pending).Rectangles(), (std::vector<PixelRect>{{0, 0, 100, 30}, {10, 40, 20, 50}}));
    DeleteObject(pending);
    DeleteObject(uncovered);
}

TEST_F(Painting, LetsAContextInUseFollowItsWindow)
{
    const WindowHandle view = Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main);
    RunUntilIdle();
    const DeviceContext dc = GetDC(view);
    // The context was taken before the move and has to draw at the new place, 300 to 400, without
    // being fetched again.
    MoveWindow(view, 300, 0, 100, 100, true);
    RunUntilIdle();
    Fill(dc, kRed);
    EXPECT_EQ(screen.PixelAt({350, 50}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({50, 50}), kWhitePixel);
    ShowWindow(view, SW_HIDE);
    RunUntilIdle();
    // Drawing into a hidden or destroyed window must leave the screen alone, and the context can
    // still be given back.
    Fill(dc, kBlue);
    EXPECT_EQ(screen.PixelAt({350, 50}), kWhitePixel);
    DestroyWindow(view);
    Fill(dc, kBlue);
    EXPECT_TRUE(ReleaseDC(view, dc));
}

TEST_F(Painting, StopsForAWindowAndItsChildrenUntilItIsWantedAgain)
{
    const WindowHandle list = Make("list", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main, Filled(kRed));
    const WindowHandle item = Make("item", WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, list, Filled(kRed));
    RunUntilIdle();
    SendMessageA(list, WM_SETREDRAW, false, 0);
    for (WindowHandle window : {list, item}) {
        const DeviceContext dc = GetDC(window);
        Fill(dc, kBlue);
        ReleaseDC(window, dc);
    }
    // The new colour shows whether a paint got through: red means none did while redrawing was
    // off.
    Answer("list", Filled(kBlue));
    RunUntilIdle();
    EXPECT_EQ(screen.PixelAt({25, 25}), kRedPixel);
    EXPECT_EQ(screen.PixelAt({75, 75}), kRedPixel);
    SendMessageA(list, WM_SETREDRAW, true, 0);
    RunUntilIdle();
    // No one invalidates the list, so switching redrawing on must do that itself. 75 lies outside
    // the item, which still fills with red.
    EXPECT_EQ(screen.PixelAt({75, 75}), kBluePixel);
}

TEST_F(Painting, EndsForWindowsThatDoNotAnswer)
{
    // Answers without BeginPaint or EndPaint, so nothing here validates the window. The request
    // must still not be repeated, or RunUntilIdle would never end.
    const auto deaf = [](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        return message == WM_PAINT ? std::optional<LRESULT>(0) : std::nullopt;
    };
    Make("deaf", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main, deaf);
    RunUntilIdle();
    EXPECT_EQ(Told({WM_PAINT}), Log{"deaf PAINT"});
}

TEST_F(Painting, ShowsAtMostOnePictureAFrame)
{
    const int32_t frames = screen.Frames();
    const uint32_t start = screen.Milliseconds();
    const DeviceContext dc = GetDC(main);
    for (int32_t i = 0; i < 320; ++i) {
        // Alternating colours make each round a real change, so unchanged pixels cannot be what
        // keeps the number of frames low.
        Fill(dc, i % 2 ? kRed : kBlue);
        GetAsyncKeyState(VK_LBUTTON);
    }
    ReleaseDC(main, dc);
    const uint32_t passed = screen.Milliseconds() - start;
    EXPECT_NEAR(screen.Frames() - frames, passed / kFrameMilliseconds, 1);
    // The last fill may still be waiting for its frame, hence one more picture is allowed over
    // both idle runs.
    const int32_t before = screen.Frames();
    RunUntilIdle();
    RunUntilIdle();
    EXPECT_LE(screen.Frames() - before, 1) << "nothing new, no picture";
}
