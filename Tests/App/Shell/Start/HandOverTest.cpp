/*
 * Forks real processes that compete to be the running program, and checks that a later start
 * either hands its files to that program or takes its place. Each child holds a StartTurn while it
 * looks for a running program; if there is none, it opens the frame window, ends its turn and
 * answers messages. The parent learns the outcome from exit statuses, pipes and a file, since
 * variables changed in a child stay in that child.
 */
#include "App/Shell/Start/HandOver.h"
#include "Platform/User/User.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <gtest/gtest.h>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// Starts of the program, each a process of its own with a real screen.

namespace {

constexpr int kStarts = 8;
enum Ending { kHandedOver, kWasTheProgram };

// What the one that becomes the program does with the files.
std::set<std::string> taken;
int timesToRefuse = 0;

LRESULT FrameProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message != kMsgOpenFiles)
        return DefWindowProcA(window, message, wParam, lParam);
    // The count is tested before it is lowered: with 2, two requests are refused and the third is
    // taken.
    if (timesToRefuse-- > 0)
        return kAskAgain;
    for (const std::string& path : HandedOverPaths(wParam, {}))
        taken.insert(path);
    // GetMessageA delivers sent messages without returning. This posted one makes it return, so
    // that the loop in BecomeTheProgram looks at the number of files again.
    PostMessageA(window, 0, 0, 0);
    return 0;
}

// Until it has taken that many files.
void BecomeTheProgram(StartTurn& turn, std::size_t files)
{
    const WindowClass frameClass = {.name = kFrameClassName, .procedure = FrameProcedure};
    RegisterClassA(&frameClass);
    CreateWindowExA(0, kFrameClassName, "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 300, 200, nullptr, nullptr,
                    nullptr);
    // The turn ends only once the window exists; otherwise the next start could find no program
    // and become a second one.
    turn.End();
    for (WindowMessage message; taken.size() < files && GetMessageA(&message, nullptr, 0, 0);)
        DispatchMessageA(&message);
}

class HandOver : public testing::Test {
protected:
    // A folder of its own keeps these starts apart from a program the user has open. The children
    // inherit the variable.
    HandOver() { setenv("XDG_RUNTIME_DIR", runtime.Real("").c_str(), 1); }

    TemporaryFolder runtime;
    VirtualDisplay display;
};

} // namespace

TEST_F(HandOver, OfManyStartsAtOnceOneGetsAllFiles)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    std::vector<pid_t> starts;
    for (int i = 0; i < kStarts; ++i) {
        starts.push_back(fork());
        if (starts.back() != 0)
            continue;
        // A child that hangs is ended by the signal. waitpid then returns, and WIFEXITED is false.
        alarm(60);
        StartTurn turn;
        if (HandOverToRunningInstance({{"C:\\" + std::to_string(i)}, {}, false}, turn))
            _exit(kHandedOver);
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // what comes before the frame
        // Its own file is not handed over, so it waits for the seven others.
        BecomeTheProgram(turn, kStarts - 1);
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // the last one gets its answer
        // Leaving by _exit skips the destructors, so the child does not tear down the display and
        // the folder that the parent still uses.
        _exit(kWasTheProgram);
    }
    int programs = 0;
    for (const pid_t start : starts) {
        int status = 0;
        waitpid(start, &status, 0);
        EXPECT_TRUE(WIFEXITED(status));
        programs += WEXITSTATUS(status) == kWasTheProgram;
    }
    EXPECT_EQ(programs, 1);
}

TEST_F(HandOver, AProgramThatMayEndTakesTheFileIfItStays)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    for (const bool stays : {true, false}) {
        int hasTurn[2];
        ASSERT_EQ(pipe(hasTurn), 0);
        const pid_t program = fork();
        if (program == 0) {
            // The program that does not stay refuses every request until the alarm ends it after a
            // second; the waiting start must then give up handing over.
            alarm(stays ? 60 : 1);
            timesToRefuse = stays ? 2 : INT_MAX;
            StartTurn turn;
            HandOverToRunningInstance({}, turn);
            close(hasTurn[1]);
            BecomeTheProgram(turn, 1);
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            _exit(kWasTheProgram);
        }
        close(hasTurn[1]);
        char none;
        // The read returns 0 when the last writing end is closed, which the child does once it
        // holds the turn. The parent has to close its own end first, or it would wait forever.
        EXPECT_EQ(read(hasTurn[0], &none, 1), 0);
        close(hasTurn[0]);
        StartTurn turn;
        EXPECT_EQ(HandOverToRunningInstance({{"C:\\a.vsc"}, {}, false}, turn), stays);
        waitpid(program, nullptr, 0);
    }
}

TEST_F(HandOver, AStartWaitsForAProgramThatStillWritesItsSettings)
{
    if (!display.IsRunning())
        GTEST_SKIP() << "Xvfb is not installed";
    int hasWindow[2];
    ASSERT_EQ(pipe(hasWindow), 0);
    const pid_t program = fork();
    if (program == 0) {
        alarm(60);
        StartTurn turn;
        HandOverToRunningInstance({}, turn);
        BecomeTheProgram(turn, 0);
        // The window is gone before the parent goes on, but the process lives for another half
        // second. A start that looked only for the window would read the settings too early.
        DestroyWindow(FindWindowA(kFrameClassName, nullptr));
        close(hasWindow[1]);
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        runtime.Write("settings", "new");
        _exit(kWasTheProgram);
    }
    close(hasWindow[1]);
    char none;
    EXPECT_EQ(read(hasWindow[0], &none, 1), 0);
    close(hasWindow[0]);
    StartTurn turn;
    EXPECT_FALSE(HandOverToRunningInstance({{"C:\\a.vsc"}, {}, false}, turn));
    EXPECT_EQ(runtime.Read("settings"), "new");
    waitpid(program, nullptr, 0);
}
