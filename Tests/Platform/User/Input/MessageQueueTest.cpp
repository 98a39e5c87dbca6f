#include "Platform/Kernel/Clock.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <thread>

class MessageQueue : public WindowFixture {
protected:
    WindowHandle main = MakeMain();
    WindowMessage message;
};

TEST_F(MessageQueue, FindsWhatIsAskedFor)
{
    const WindowHandle panel = Make("panel", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main);
    const WindowHandle button = Make("button", WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, panel);
    RunUntilIdle();
    PostMessageA(main, WM_COMMAND, 7, 0);
    PostMessageA(main, WM_CHAR, 'x', 0);
    screen.Click({10, 10}).Key("A");
    const struct {
        const char* what;
        WindowHandle window;
        uint32_t first, last, found;
    } cases[] = {
        {"keyboard", nullptr, 0x100, 0x108, WM_CHAR},
        {"mouse", nullptr, 0x200, 0x209, WM_MOUSEMOVE},
        {"a press, of the children too", panel, WM_LBUTTONDOWN, WM_LBUTTONDOWN, WM_LBUTTONDOWN},
        {"one kind", nullptr, WM_COMMAND, WM_COMMAND, WM_COMMAND},
        {"one kind that does not wait", nullptr, WM_NCLBUTTONDOWN, WM_NCLBUTTONDOWN, 0},
        {"a window", main, 0, 0, WM_COMMAND},
        {"another window", panel, WM_COMMAND, WM_COMMAND, 0},
    };
    for (int32_t i = 0; i < 30; ++i)
        PeekMessageA(&message, nullptr, 1, 1, PM_REMOVE); // lets the script go on
    for (const auto& c : cases) {
        message = {};
        EXPECT_EQ(PeekMessageA(&message, c.window, c.first, c.last, PM_NOREMOVE), c.found != 0) << c.what;
        EXPECT_EQ(message.message, c.found) << c.what;
    }
    EXPECT_TRUE(PeekMessageA(&message, panel, WM_LBUTTONDOWN, WM_LBUTTONDOWN, PM_REMOVE));
    EXPECT_EQ(message.window, button);
    EXPECT_FALSE(PeekMessageA(&message, panel, WM_LBUTTONDOWN, WM_LBUTTONDOWN, PM_REMOVE));
}

TEST_F(MessageQueue, HandsOutPostedThenInputThenPaintingThenTimers)
{
    SetTimer(main, 5, 20, nullptr);
    screen.Key("A");
    for (int32_t i = 0; i < 30; ++i)
        GetTickCount();
    InvalidateRect(main, nullptr, false);
    PostMessageA(main, WM_USER, 0, 0);
    std::vector<uint32_t> order;
    while (order.size() < 5 && GetMessageA(&message, nullptr, 0, 0)) {
        order.push_back(message.message);
        DispatchMessageA(&message);
    }
    EXPECT_EQ(order, (std::vector<uint32_t>{WM_USER, WM_KEYDOWN, WM_KEYUP, WM_PAINT, WM_TIMER}));
}

TEST_F(MessageQueue, PutsACharacterBeforeWhatIsPosted)
{
    PostMessageA(main, WM_USER, 0, 0);
    screen.Type("a");
    RunUntilIdle();
    Told({});
    PostMessageA(main, WM_USER, 0, 0);
    const WindowMessage key = {.window = main, .message = WM_KEYDOWN, .wParam = 'A', .text = 'a'};
    EXPECT_TRUE(TranslateMessage(&key));
    GetMessageA(&message, nullptr, 0, 0);
    EXPECT_EQ(message.message, WM_CHAR);
    EXPECT_EQ(message.wParam, WPARAM('a'));
}

TEST_F(MessageQueue, EndsEveryLoopWithTheExitCode)
{
    PostQuitMessage(3);
    EXPECT_FALSE(PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE)) << "drags leave it";
    EXPECT_FALSE(GetMessageA(&message, main, WM_MOUSEFIRST, WM_MOUSELAST)) << "waiting ends in any case";
    EXPECT_EQ(message.wParam, 3u);
}

TEST_F(MessageQueue, StopsTimersWithTheirWindow)
{
    static int32_t ticks;
    ticks = 0;
    const TimerProcedure count = [](WindowHandle, uint32_t, uintptr_t, uint32_t) { ++ticks; };
    const uintptr_t free = SetTimer(nullptr, 0, 265, count);
    EXPECT_NE(free, SetTimer(nullptr, 0, 1000000, count));
    const WindowHandle credits = Make("credits", WS_POPUP, {0, 0, 10, 10});
    SetTimer(credits, 2, 2000, nullptr);
    screen.After(2100).Move({1, 1});
    while (GetMessageA(&message, nullptr, 0, 0) && message.message != WM_MOUSEMOVE)
        DispatchMessageA(&message);
    EXPECT_EQ(ticks, 2100 / 265);
    EXPECT_EQ(Told({WM_TIMER}), std::vector<std::string>{"credits TIMER"});
    EXPECT_TRUE(KillTimer(nullptr, free));
    DestroyWindow(credits);
    EXPECT_FALSE(KillTimer(credits, 2));
}

TEST_F(MessageQueue, RunsTheTasksOfOtherThreadsOutsideOfDrags)
{
    bool ran = false;
    std::thread([&] { RunOnWindowThread([&] { ran = true; }); }).join();
    PeekMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE);
    EXPECT_FALSE(ran);
    PeekMessageA(&message, nullptr, 0, 0, PM_NOREMOVE);
    EXPECT_TRUE(ran);
}

TEST_F(MessageQueue, OutlivesWindowsThatGoAwayInsideTheirOwnMessages)
{
    const auto suicidal = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_LBUTTONDOWN || message == WM_PAINT || message == WM_SIZE || message == WM_KILLFOCUS)
            DestroyWindow(window);
        return {};
    };
    constexpr uint32_t kStyle = WS_POPUP | WS_VISIBLE;
    EXPECT_EQ(Make("sized", kStyle, {0, 0, 10, 10}, main, suicidal), nullptr);

    const auto later = [&](uint32_t fatal) {
        return [=](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == fatal)
                DestroyWindow(window);
            return {};
        };
    };
    const WindowHandle pressed = Make("pressed", kStyle, {0, 0, 50, 50}, main, later(WM_LBUTTONDOWN));
    SetCapture(pressed);
    const WindowHandle painted = Make("painted", kStyle, {100, 0, 150, 50}, main, later(WM_PAINT));
    const WindowHandle left = Make("left", kStyle, {200, 0, 250, 50}, main, later(WM_KILLFOCUS));
    SetFocus(left);
    screen.Click({10, 10});
    RunUntilIdle();
    SetFocus(main);
    for (WindowHandle window : {pressed, painted, left})
        EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(GetFocus(), main);
}
