#include "Platform/Kernel/SharedMemory.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <cstdlib>
#include <cstring>
#include <gtest/gtest.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// A second process and the running one, each with a real screen.

namespace {

constexpr char kClass[] = "InstanceTestClass", kSection[] = "InstanceTest.ipc";
constexpr uint32_t kReadSection = 2028, kHowOftenRaised = WM_USER + 1, kIsMaximized = WM_USER + 2, kEnd = WM_USER + 3;

int32_t timesActivated = 0;

LRESULT RunningProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case kReadSection: {
        const KernelHandle section = CreateFileMappingA(PAGE_READWRITE, 4096, kSection);
        const auto* text = static_cast<const char*>(MapViewOfFile(section, FILE_MAP_READ));
        const LRESULT answer = text && std::strcmp(text, "C:\\a.vsc") == 0 ? 1000 + lParam : 0;
        UnmapViewOfFile(text);
        CloseHandle(section);
        return answer;
    }
    case WM_ACTIVATE:
        timesActivated += LowWord(wParam) != 0;
        return 0;
    case WM_SETTEXT: // would read an address of the other process
        std::abort();
    case kHowOftenRaised:
        return timesActivated;
    case kIsMaximized:
        return IsZoomed(window);
    case kEnd:
        PostQuitMessage(0);
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

[[noreturn]] void RunFirstInstance()
{
    const WindowClass windowClass = {.name = kClass, .procedure = RunningProcedure};
    RegisterClassA(&windowClass);
    CreateWindowExA(0, kClass, "", WS_OVERLAPPEDWINDOW | WS_VISIBLE | WS_MAXIMIZE, 0, 0, 800, 600, nullptr, nullptr,
                    nullptr);
    for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0);)
        DispatchMessageA(&message);
    _exit(0);
}

class OtherInstancesTest : public testing::Test {
protected:
    OtherInstancesTest() { setenv("XDG_RUNTIME_DIR", runtime.Real("").c_str(), 1); }
    ~OtherInstancesTest() override
    {
        if (first > 0) {
            kill(first, SIGKILL);
            waitpid(first, nullptr, 0);
        }
    }

    void StartFirst()
    {
        first = fork();
        if (first == 0)
            RunFirstInstance();
    }

    WindowHandle WaitForFirst()
    {
        for (int i = 0; i < 500; ++i) {
            if (const WindowHandle found = FindWindowA(kClass, nullptr))
                return found;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return nullptr;
    }

    // To the first one, as another instance does.
    int Connect() const
    {
        const int connection = socket(AF_UNIX, SOCK_SEQPACKET, 0);
        sockaddr_un address = {AF_UNIX, ""};
        const std::string path = runtime.Real("vertiscape/instance") + std::getenv("DISPLAY");
        path.copy(address.sun_path, sizeof address.sun_path - 1);
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        return connection;
    }

    TemporaryFolder runtime;
    VirtualDisplay display;
    pid_t first = 0;
};

} // namespace

TEST_F(OtherInstancesTest, ASecondInstanceHandsOverToTheFirst)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    EXPECT_EQ(FindWindowA(kClass, nullptr), nullptr);
    StartFirst();
    const WindowHandle window = WaitForFirst();
    ASSERT_TRUE(window);
    EXPECT_EQ(FindWindowA("AnotherClass", nullptr), nullptr);
    EXPECT_EQ(FindWindowA(kClass, "Another title"), nullptr);
    EXPECT_TRUE(SetForegroundWindow(window));
    EXPECT_TRUE(ShowWindow(window, SW_SHOWNORMAL)); // it was visible
    EXPECT_TRUE(SendMessageA(window, kIsMaximized, 0, 0));

    const KernelHandle section = CreateFileMappingA(PAGE_READWRITE, 10, kSection);
    void* const view = MapViewOfFile(section, FILE_MAP_WRITE);
    ASSERT_TRUE(view);
    std::strcpy(static_cast<char*>(view), "C:\\a.vsc");
    UnmapViewOfFile(view);
    EXPECT_EQ(SendMessageA(window, kReadSection, 0, 1), 1001);
    CloseHandle(section);

    char text[] = "text";
    EXPECT_EQ(SendMessageA(window, WM_SETTEXT, 0, AsParam(text)), 0);
    EXPECT_GE(SendMessageA(window, kHowOftenRaised, 0, 0), 1);
    SendMessageA(window, kEnd, 0, 0);
    waitpid(first, nullptr, 0);
    first = 0;
    EXPECT_EQ(SendMessageA(window, kReadSection, 0, 1), 0);
    EXPECT_EQ(FindWindowA(kClass, nullptr), nullptr);
}

TEST_F(OtherInstancesTest, AnInstanceOnAnotherDisplayIsNotFound)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    StartFirst();
    ASSERT_TRUE(WaitForFirst());
    const std::string here = std::getenv("DISPLAY");
    setenv("DISPLAY", "elsewhere:7.0", 1);
    EXPECT_EQ(FindWindowA(kClass, nullptr), nullptr);
    setenv("DISPLAY", (here + ".0").c_str(), 1);
    EXPECT_TRUE(FindWindowA(kClass, nullptr));
    setenv("DISPLAY", here.c_str(), 1);
}

TEST_F(OtherInstancesTest, WhatACrashedInstanceLeftBehindIsInNobodysWay)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    StartFirst();
    ASSERT_TRUE(WaitForFirst());
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_EQ(FindWindowA(kClass, nullptr), nullptr);
    StartFirst();
    EXPECT_TRUE(WaitForFirst());
}

TEST_F(OtherInstancesTest, OneThatConnectsAndSaysNothingKeepsNobodyWaiting)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    StartFirst();
    ASSERT_TRUE(WaitForFirst());
    const int silent = Connect();
    EXPECT_TRUE(FindWindowA(kClass, nullptr));
    close(silent);
}

TEST_F(OtherInstancesTest, ARequestForNobodysWindowIsAnswered)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    StartFirst();
    ASSERT_TRUE(WaitForFirst());
    struct {
        uint32_t kind = 1, message = WM_USER + 1;
        uint64_t window = ~uint64_t{0}, parameters[2] = {};
        char names[520] = "";
    } sent;
    const int connection = Connect();
    ASSERT_EQ(send(connection, &sent, sizeof sent, 0), ssize_t{sizeof sent});
    pollfd answered = {connection, POLLIN, 0};
    EXPECT_EQ(poll(&answered, 1, 5000), 1);
    int64_t answer = -1;
    EXPECT_EQ(recv(connection, &answer, sizeof answer, MSG_DONTWAIT), ssize_t{sizeof answer});
    EXPECT_EQ(answer, 0);
    close(connection);
}
