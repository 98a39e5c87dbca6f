/*
 * Runs a window on an actual X display, where time, signals and processor load are real. SetUp
 * opens the window and moves it to the display's origin, so that the pointer positions in the
 * tests fall on it. The tests then act from outside, by pointer commands or by a signal from a
 * second thread, while the message loop runs on the test's own thread. Each loop ends by WM_QUIT
 * or by the one message it waits for.
 */
#include "Platform/Kernel/Clock.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <csignal>
#include <ctime>
#include <thread>
#include <unistd.h>

// The windows on a real display.
class Desktop : public testing::Test {
protected:
    void SetUp() override
    {
        // Skipping leaves before a window is made, so main stays null and TearDown has nothing to
        // do.
        if (!display.IsRunning())
            GTEST_SKIP() << "Xvfb is not installed";
        SetScreen(nullptr); // the first call opens the real one
        const WindowClass plain = {.name = "Plain",
                                   .procedure = DefWindowProcA,
                                   .cursor = LoadCursorA(nullptr, IDC_ARROW),
                                   .background = GetStockObject(WHITE_BRUSH)};
        RegisterClassA(&plain);
        main = CreateWindowExA(0, "Plain", "Desktop test", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 900, 700, nullptr,
                               nullptr, nullptr);
        Run(300);
        ASSERT_TRUE(display.Do("search --name 'Desktop test' windowmove 0 0 windowfocus --sync"));
        Run(100);
    }

    void TearDown() override
    {
        if (main)
            SetScreen(nullptr);
    }

    static void Run(uint32_t milliseconds)
    {
        const uintptr_t end =
            SetTimer(nullptr, 0, milliseconds, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { PostQuitMessage(0); });
        for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0);)
            DispatchMessageA(&message);
        // The timer repeats, so one left running would post another quit and cut short a later
        // loop.
        KillTimer(nullptr, end);
    }

    // Of the whole program, per second.
    static double ProcessorTime(const std::function<void()>& work)
    {
        const std::clock_t start = std::clock();
        const uint32_t before = GetTickCount();
        work();
        // Processor seconds over elapsed seconds: 30 ms burned during 1000 ms gives 0.03, and 1 is
        // one processor fully used. The work has to outlast a tick, since the elapsed time is the
        // divisor.
        return double(std::clock() - start) / CLOCKS_PER_SEC * 1000 / (GetTickCount() - before);
    }

    VirtualDisplay display;
    WindowHandle main = nullptr;
};

TEST_F(Desktop, LeavesTheProcessorAloneWhenNothingHappens)
{
    EXPECT_LT(ProcessorTime([] { Run(1000); }), 0.03);
}

TEST_F(Desktop, AsksTheProgramBeforeTheSystemEndsIt)
{
    for (const int signal : {SIGTERM, SIGHUP}) {
        if (struct sigaction action; sigaction(signal, nullptr, &action) == 0 && action.sa_handler == SIG_IGN)
            continue; // whoever runs the tests wants that
        // If the signal leads to no quit, this ends the loop after five seconds with exit code 1,
        // so the test fails instead of hanging.
        const uintptr_t never =
            SetTimer(nullptr, 0, 5000, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { PostQuitMessage(1); });
        std::thread system([signal] {
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            kill(getpid(), signal);
        });
        WindowMessage message;
        while (GetMessageA(&message, nullptr, 0, 0))
            DispatchMessageA(&message);
        system.join();
        KillTimer(nullptr, never);
        // The loop leaves WM_QUIT in message, and its wParam is the exit code.
        EXPECT_EQ(message.wParam, 0u) << "the default procedure agrees, and the program ends in its own way";
    }
}

TEST_F(Desktop, LetsADragPollWithoutTakingTheProcessor)
{
    display.Do("mousemove 100 100 mousedown 1");
    std::thread user([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        display.Do("mousemove 300 200 sleep 0.2 mouseup 1");
    });
    int32_t looks = 0;
    std::vector<PixelPoint> places;
    const double load = ProcessorTime([&] {
        // Only the release is taken from the queue, and a look counts when it finds nothing. The
        // drag lasts at least 700 ms, so 30 looks are one in about 23 ms.
        for (WindowMessage message; !PeekMessageA(&message, nullptr, WM_LBUTTONUP, WM_LBUTTONUP, PM_REMOVE); ++looks) {
            PixelPoint point;
            GetCursorPos(&point);
            if (places.empty() || places.back() != point)
                places.push_back(point);
        }
    });
    user.join();
    EXPECT_LT(load, 0.5);
    EXPECT_GT(looks, 30) << "and still follows closely";
    EXPECT_EQ(places.back(), (PixelPoint{300, 200}));
}
