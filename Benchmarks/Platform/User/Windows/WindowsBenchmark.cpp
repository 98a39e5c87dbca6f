/*
 * Times the sending and posting of messages and the repainting of many overlapping windows. Each
 * benchmark makes a Desktop, which installs a scripted screen, registers a plain window class and
 * opens one main window. Messages left over from opening windows are handled before the timed loop
 * starts, so that they don't count.
 */
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <benchmark/benchmark.h>

static constexpr int32_t kMessages = 100000;

namespace {

class Desktop {
public:
    Desktop() : screen({1920, 1080})
    {
        // The screen is installed before any window is made, and the class registered before Make
        // names it.
        SetScreen(&screen);
        const WindowClass plain = {
            .name = "Plain", .procedure = DefWindowProcA, .background = GetStockObject(WHITE_BRUSH)};
        RegisterClassA(&plain);
        main = Make(WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, {0, 0, 1920, 1080}, nullptr);
        Settle();
    }
    // Runs before the member `screen` is destroyed, so the program is not left with a pointer to a
    // dead screen.
    ~Desktop() { SetScreen(nullptr); }

    static WindowHandle Make(uint32_t style, const PixelRect& frame, WindowHandle parent)
    {
        return CreateWindowExA(0, "Plain", "window", style | WS_VISIBLE, frame.left, frame.top, frame.Width(),
                               frame.Height(), parent, nullptr, nullptr);
    }

    // Handles messages until GetMessageA returns zero, so it relies on the loop ending by itself
    // here.
    static void Settle()
    {
        WindowMessage message;
        while (GetMessageA(&message, nullptr, 0, 0))
            DispatchMessageA(&message);
    }

    ScriptedScreen screen;
    WindowHandle main;
};

} // namespace

static void SendMessages(benchmark::State& state)
{
    const Desktop desktop;
    // A message sent within a thread goes straight to the window procedure and never enters the
    // queue, unlike in PostMessages.
    for (auto _ : state)
        for (int32_t i = 0; i < kMessages; ++i)
            benchmark::DoNotOptimize(SendMessageA(desktop.main, WM_USER, static_cast<WPARAM>(i), 0));
}
BENCHMARK(SendMessages)->Unit(benchmark::kMillisecond);

static void PostMessages(benchmark::State& state)
{
    const Desktop desktop;
    for (auto _ : state) {
        // All the messages are posted before the first is taken out, so the queue has to hold
        // 100,000 of them at once. PeekMessageA ends the second loop, as it returns zero on an
        // empty queue instead of waiting.
        for (int32_t i = 0; i < kMessages; ++i)
            PostMessageA(desktop.main, WM_USER, static_cast<WPARAM>(i), 0);
        WindowMessage message;
        while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE))
            DispatchMessageA(&message);
    }
}
BENCHMARK(PostMessages)->Unit(benchmark::kMillisecond);

static void RepaintScreen(benchmark::State& state)
{
    Desktop desktop;
    std::vector<WindowHandle> windows = {desktop.main};
    // A cascade in which each window covers much of the one before. The last runs from 1140, 570
    // to 1840, 1020 and still fits on the screen.
    for (int32_t i = 0; i < 20; ++i)
        windows.push_back(Desktop::Make(WS_POPUP | WS_CAPTION | WS_SYSMENU,
                                        {i * 60, i * 30, i * 60 + 700, i * 30 + 450}, desktop.main));
    Desktop::Settle();
    for (auto _ : state) {
        for (WindowHandle window : windows) {
            // The client area is only marked here; WM_NCPAINT draws the frame, and UpdateWindow
            // then has the marked area painted at once instead of waiting for the queue.
            InvalidateRect(window, nullptr, true);
            SendMessageA(window, WM_NCPAINT, 0, 0);
            UpdateWindow(window);
        }
        desktop.screen.Invalidate();
        benchmark::DoNotOptimize(desktop.screen.Picture().pixels);
    }
}
BENCHMARK(RepaintScreen)->Unit(benchmark::kMillisecond);
