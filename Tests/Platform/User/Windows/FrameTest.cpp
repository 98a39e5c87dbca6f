/*
 * Checks the frames of top-level windows: the room borders take, hit tests, moving and sizing by
 * mouse and keys, closing, stacking order, and the ties between the main window and the desktop.
 * The fixture makes the main window, and tests add popups owned by it. Input is queued on `screen`
 * with delays and then consumed by RunUntilIdle, by a loop of the test's own, or by the loop
 * inside WM_SYSCOMMAND. That last one returns when the move or sizing is over, so its input has to
 * be queued beforehand.
 */
#include "Platform/Kernel/Modules/Modules.h"
#include "Tests/Platform/User/Dialogs/DialogSource.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

using Log = std::vector<std::string>;

// Has no sizing border; tests that size a window add WS_THICKFRAME.
constexpr uint32_t kPalette = WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU;

class Frame : public WindowFixture {
protected:
    WindowHandle main = MakeMain();

    static PixelRect Rect(WindowHandle window)
    {
        PixelRect rect;
        GetWindowRect(window, &rect);
        return rect;
    }
};

TEST_F(Frame, LeavesRoomForWhatTheStylesAskFor)
{
    const int32_t caption = GetSystemMetrics(SM_CYCAPTION), small = GetSystemMetrics(SM_CYSMCAPTION);
    // Expected rectangles are measured from the frame's corner. The edge is 1 thick for a plain
    // border, 3 with a caption and 4 with a sizing border; a tool window has the small caption.
    const struct {
        const char* what;
        uint32_t style, exStyle;
        PixelRect client; // of a frame of 200 x 100
    } cases[] = {
        {"plain", WS_POPUP, 0, {0, 0, 200, 100}},
        {"border", WS_POPUP | WS_BORDER, 0, {1, 1, 199, 99}},
        {"sunken", WS_POPUP, WS_EX_CLIENTEDGE, {2, 2, 198, 98}},
        {"dialog", WS_POPUP | WS_CAPTION, 0, {3, 3 + caption, 197, 97}},
        {"palette", WS_POPUP | WS_CAPTION, WS_EX_TOOLWINDOW, {3, 3 + small, 197, 97}},
        {"sizing palette", WS_POPUP | WS_CAPTION | WS_THICKFRAME, WS_EX_TOOLWINDOW, {4, 4 + small, 196, 96}},
    };
    for (const auto& c : cases) {
        const WindowHandle window = Make(c.what, c.style, {50, 50, 250, 150}, main, {}, c.exStyle);
        PixelRect client;
        GetClientRect(window, &client);
        PixelPoint corner;
        ClientToScreen(window, &corner);
        // The client rectangle starts at (0, 0), so it is moved to where it lies in the frame. For
        // "border" the corner is at (51, 51) on the screen, which moves {0, 0, 198, 98} to {1, 1,
        // 199, 99}.
        EXPECT_EQ(client.Moved(corner - PixelPoint{50, 50}), c.client) << c.what;
    }
}

TEST_F(Frame, KeepsThinBordersForProgramsThatDrawTheirOwnCaptions)
{
    SetSystemVersion({.majorVersion = 3});
    PixelPoint corner;
    // Created and measured while version 3 is in force: the edge is 1 thick, where the same styles
    // otherwise give 3.
    ClientToScreen(Make("old", kPalette, {0, 0, 200, 100}, main), &corner);
    SetSystemVersion({});
    EXPECT_EQ(corner, (PixelPoint{1, 1 + GetSystemMetrics(SM_CYCAPTION)}));
}

TEST_F(Frame, SaysWhatLiesWhere)
{
    const WindowHandle window = Make("window", kPalette | WS_THICKFRAME | WS_MAXIMIZEBOX, {100, 100, 400, 300}, main);
    // Right and bottom edges are exclusive, so x = 399 is the last column of the window. Corners
    // reach further along an edge than the border is thick: (399, 105) is 5 below the top and
    // still a corner.
    const struct {
        PixelPoint point;
        int32_t hit;
    } cases[] = {
        {{99, 200}, HTNOWHERE},      {{100, 200}, HTLEFT},    {{399, 200}, HTRIGHT},    {{250, 100}, HTTOP},
        {{250, 299}, HTBOTTOM},      {{100, 100}, HTTOPLEFT}, {{399, 105}, HTTOPRIGHT}, {{105, 299}, HTBOTTOMLEFT},
        {{399, 299}, HTBOTTOMRIGHT}, {{200, 110}, HTCAPTION}, {{388, 114}, HTCLOSE},    {{366, 114}, HTMAXBUTTON},
        {{200, 200}, HTCLIENT},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SendMessageA(window, WM_NCHITTEST, 0, PackHalves(c.point.x, c.point.y)), c.hit)
            << c.point.x << ", " << c.point.y;
}

TEST_F(Frame, MovesWithItsCaptionAndSizesWithItsBorders)
{
    const WindowHandle window = Make("window", kPalette | WS_THICKFRAME, {100, 100, 400, 300}, main);
    // The cases share one window, and each starts from the frame the one before has left, so their
    // order matters. In the fourth the height stops shrinking at 28, from 322 to 350. In the last
    // the pointer gets no further than the screen's bottom row, 767: 432 down from 335, which
    // takes the top from 322 to 754.
    const struct {
        const char* what;
        PixelPoint from, to;
        PixelRect frame;
    } cases[] = {
        {"caption", {200, 110}, {230, 150}, {130, 140, 430, 340}},
        {"bottom right", {429, 339}, {449, 349}, {130, 140, 450, 350}},
        {"left", {130, 250}, {110, 280}, {110, 140, 450, 350}},
        {"top, no further than the caption", {300, 140}, {300, 600}, {110, 322, 450, 350}},
        {"caption, no further than the screen", {200, 335}, {200, 2000}, {110, 754, 450, 782}},
    };
    for (const auto& c : cases) {
        Told({});
        screen.After(1000).Drag(c.from, c.to);
        RunUntilIdle();
        EXPECT_EQ(Rect(window), c.frame) << c.what;
        EXPECT_EQ(Told({WM_ENTERSIZEMOVE, WM_EXITSIZEMOVE}), (Log{"window ENTERSIZEMOVE", "window EXITSIZEMOVE"}));
    }
}

TEST_F(Frame, MovesByKeysFromItsMenuAndBackWithEscape)
{
    const WindowHandle window = Make("window", kPalette, {100, 100, 400, 300}, main);
    // Queued before SC_MOVE, whose loop takes the keys and ends with Enter. An arrow key moves the
    // window by 8, so 100 becomes 108 both ways.
    screen.After(10).Key("Right");
    screen.Key("Down");
    screen.Key("Enter");
    SendMessageA(window, WM_SYSCOMMAND, SC_MOVE, 0);
    EXPECT_EQ(Rect(window), (PixelRect{108, 108, 408, 308}));
    screen.After(10).Key("Right");
    screen.Key("Esc");
    SendMessageA(window, WM_SYSCOMMAND, SC_MOVE, 0);
    // Escape goes back to where this move began, not to the window's first place.
    EXPECT_EQ(Rect(window), (PixelRect{108, 108, 408, 308}));
}

TEST_F(Frame, MayGoAwayWhileItIsMoved)
{
    // WM_TIMER is dispatched by the loop that moves the window, so the window is gone when that
    // loop carries on. The move must then end, release the capture and leave the activation with
    // the owner.
    const auto brief = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_TIMER)
            DestroyWindow(window);
        return {};
    };
    const WindowHandle window = Make("window", kPalette, {100, 100, 400, 300}, main, brief);
    SetTimer(window, 1, 50, nullptr);
    screen.After(10).Drag({200, 110}, {230, 150});
    RunUntilIdle();
    EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(GetActiveWindow(), main);
}

TEST_F(Frame, ClosesOnlyWhereTheBoxWasPressedAndLetGo)
{
    Make("window", kPalette, {100, 100, 400, 300}, main);
    RunUntilIdle();
    // Pressed on the close box but let go at (300, 200), which must not close the window.
    screen.After(10).Drag({388, 112}, {300, 200});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_CLOSE}), Log());
    screen.After(10).Click({388, 112});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_CLOSE}), Log{"window CLOSE"});
}

TEST_F(Frame, OfTheMainWindowIsTheDesktops)
{
    EXPECT_EQ(Rect(main), (PixelRect{0, 0, 1024, 768}));
    EXPECT_EQ(screen.Title(), "main");
    EXPECT_TRUE(screen.IsShown());
    Make("palette", kPalette, {100, 100, 400, 300}, main);
    RunUntilIdle();
    Told({});

    screen.After(10).Add({.kind = ScreenEvent::kResized, .point = {1280, 700}});
    RunUntilIdle();
    EXPECT_EQ(Rect(main), (PixelRect{0, 0, 1280, 700}));
    EXPECT_EQ(GetSystemMetrics(SM_CXSCREEN), 1280);
    // The main window has its new size before the display change is announced, and the
    // announcement goes to both top-level windows.
    EXPECT_EQ(Told({WM_SIZE, WM_DISPLAYCHANGE}), (Log{"main SIZE", "palette DISPLAYCHANGE", "main DISPLAYCHANGE"}));

    screen.After(10).Add({.kind = ScreenEvent::kMaximized});
    RunUntilIdle();
    EXPECT_TRUE(IsZoomed(main));
    // SW_RESTORE after minimizing returns to the maximized state; it takes SW_SHOWNORMAL to leave
    // that.
    for (const int32_t command : {SW_MINIMIZE, SW_RESTORE}) {
        ShowWindow(main, command);
        RunUntilIdle();
        EXPECT_EQ(IsZoomed(main), command == SW_RESTORE);
    }
    ShowWindow(main, SW_SHOWNORMAL);
    RunUntilIdle();
    EXPECT_FALSE(IsZoomed(main));

    screen.After(10).Add({.kind = ScreenEvent::kClose});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_CLOSE}), Log{"main CLOSE"});
}

TEST_F(Frame, OfADialogStaysWithinASmallerScreen)
{
    const PixelRect place = {700, 300, 1000, 500};
    const WindowHandle dialog = Make("dialog", kPalette, place, main);
    const WindowHandle palette = Make("palette", kPalette, place, main, {}, WS_EX_TOOLWINDOW);
    screen.After(10).Add({.kind = ScreenEvent::kResized, .point = {800, 600}});
    RunUntilIdle();
    // The right edge, 1000, is 200 beyond the new width of 800, so the dialog shifts left by 200.
    // Its bottom, 500, still fits into 600, so its height on the screen stays. The tool window is
    // not moved.
    EXPECT_EQ(Rect(dialog), (PixelRect{500, 300, 800, 500}));
    EXPECT_EQ(Rect(palette), place);
}

TEST_F(Frame, ComesBackToAskAndIsAskedOnlyOnce)
{
    int questions = 0;
    MakeMain([&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message != WM_CLOSE)
            return std::nullopt;
        ++questions;
        // Queued from within WM_CLOSE: another close arrives while the question is open, and then
        // Escape ends the dialog. Without that key the dialog's loop would go on waiting.
        screen.After(10).Add({.kind = ScreenEvent::kClose}).After(10).Key("Escape");
        DialogSource question({100, 50});
        question.Add("BUTTON", IDCANCEL, {5, 5, 45, 19}, "No");
        return DialogBoxIndirectParamA(
            question.Data(), nullptr,
            [](WindowHandle dialog, uint32_t told, WPARAM, LPARAM) -> intptr_t {
                // Escape arrives as the WM_COMMAND of the IDCANCEL button. Other messages get 0,
                // which leaves them to the dialog's default handling.
                return told == WM_COMMAND && EndDialog(dialog, 0);
            },
            0);
    });
    ShowWindow(main, SW_MINIMIZE);
    RunUntilIdle();
    // Together with the one queued by the handler, three closes arrive, yet the question may come
    // once.
    screen.After(10).Add({.kind = ScreenEvent::kClose}).Add({.kind = ScreenEvent::kClose});
    RunUntilIdle();
    EXPECT_EQ(questions, 1);
    EXPECT_FALSE(IsIconic(main));
    EXPECT_TRUE(IsWindowEnabled(main));
}

TEST_F(Frame, IsAskedBeforeTheSessionEnds)
{
    bool mayEnd = false;
    // `mayEnd` is captured by reference, so the test changes the answer later without a new
    // handler.
    MakeMain([&](WindowHandle, uint32_t message, WPARAM, LPARAM) {
        return message == WM_QUERYENDSESSION ? std::optional<LRESULT>(mayEnd) : std::nullopt;
    });
    const auto endsAfter = [&](ScreenEvent::Kind kind) {
        screen.After(10).Add({.kind = kind});
        // Bounds the wait: if the event does not end the loop, this timer quits it with code 1. A
        // code of 0 therefore means that the event itself ended the program.
        const uintptr_t late =
            SetTimer(nullptr, 0, 50, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { PostQuitMessage(1); });
        WindowMessage message;
        while (GetMessageA(&message, nullptr, 0, 0))
            DispatchMessageA(&message);
        // A timer left running would put its quit code into the next call's loop.
        KillTimer(nullptr, late);
        return message.wParam == 0;
    };
    EXPECT_FALSE(endsAfter(ScreenEvent::kTerminated));
    EXPECT_FALSE(endsAfter(ScreenEvent::kSessionEnds));
    mayEnd = true;
    // Agreeing does not end the loop yet; that happens with kSessionEnded.
    EXPECT_FALSE(endsAfter(ScreenEvent::kSessionEnds)) << "another program may say no";
    EXPECT_EQ(screen.LogoutAnswers(), (std::vector{false, false, true}));
    EXPECT_TRUE(endsAfter(ScreenEvent::kSessionEnded));
}

TEST_F(Frame, OfADialogThatComesBeforeTheMainWindowIsItsOwn)
{
    const WindowHandle dialog = Make("dialog", WS_POPUP | WS_CAPTION | WS_THICKFRAME | WS_VISIBLE, {10, 10, 300, 200});
    PixelRect frame;
    GetWindowRect(dialog, &frame);
    EXPECT_EQ(frame, (PixelRect{10, 10, 300, 200}));
}

TEST_F(Frame, OfTheMainWindowGrowsFromWithin)
{
    screen.After(10).Move({1000, 700}).Press();
    WindowMessage press;
    // Takes the press out of the queue without dispatching it, so the button is down when SC_SIZE
    // begins.
    while (GetMessageA(&press, nullptr, 0, 0) && press.message != WM_LBUTTONDOWN) {
    }
    screen.After(10).Move({1100, 710}).After(50).Release();
    // SC_SIZE + 8 sizes by the bottom right corner. The pointer is well inside the window, so the
    // frame grows by the distance moved, 100 and 10, instead of jumping to the pointer.
    SendMessageA(main, WM_SYSCOMMAND, SC_SIZE + 8, 0);
    EXPECT_EQ(Rect(main), (PixelRect{0, 0, 1124, 778}));
}

TEST_F(Frame, OfWindowsStaysInOrder)
{
    const WindowHandle palette = Make("palette", kPalette, {100, 100, 400, 300}, main);
    const WindowHandle alert = Make("alert", kPalette, {100, 100, 400, 300}, palette);
    const WindowHandle other = Make("other", kPalette, {100, 100, 400, 300}, main);
    // Lists the top-level windows from the topmost down.
    const auto order = [] {
        std::vector<WindowHandle> windows;
        for (WindowHandle window = GetTopWindow(nullptr); window; window = GetWindow(window, GW_HWNDNEXT))
            windows.push_back(window);
        return windows;
    };
    EXPECT_EQ(order(), (std::vector{other, alert, palette, main}));
    SetActiveWindow(palette);
    EXPECT_EQ(order(), (std::vector{alert, palette, other, main})) << "what it owns comes along";
    SetActiveWindow(main);
    EXPECT_EQ(order(), (std::vector{alert, palette, other, main})) << "the main window is the ground";
    SetWindowPos(alert, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    EXPECT_EQ(order(), (std::vector{alert, palette, other, main})) << "none goes below its owner";
    SetWindowPos(palette, other, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    // The palette goes right below `other`; the alert need not move, as it is still above its
    // owner.
    EXPECT_EQ(order(), (std::vector{alert, other, palette, main}));
}

TEST_F(Frame, TurnsTheWheelIntoStepsOfTheNearestScrollBar)
{
    const WindowHandle view = Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 200, 200}, main);
    Make("inner", WS_CHILD | WS_VISIBLE, {0, 0, 100, 200}, view);
    const WindowHandle bar =
        CreateWindowExA(0, "SCROLLBAR", "", WS_CHILD | WS_VISIBLE | 1, 184, 0, 16, 200, view, 3, nullptr);
    if (!bar)
        GTEST_SKIP() << "no scroll bars in this build";
    SetWindowLongA(bar, GWL_STYLE, GetWindowLongA(bar, GWL_STYLE) & ~static_cast<intptr_t>(WS_DISABLED));
    // The point is in "inner", which has no scroll bar, so the wheel goes on to its parent, whose
    // bar turns one notch into four WM_VSCROLL messages.
    screen.After(10).Wheel({50, 50}, -1);
    RunUntilIdle();
    EXPECT_EQ(Told({WM_VSCROLL}), Log(4, "view VSCROLL"));
}
