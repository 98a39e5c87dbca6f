/*
 * Starts other programs for tests and waits for what they do, with a limit so that a test cannot
 * hang on them.
 */
#pragma once

#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>

// A machine that runs other tests meanwhile may be very slow.
template<class Condition>
bool Eventually(Condition holds, std::chrono::milliseconds betweenLooks = std::chrono::milliseconds(100))
{
    using namespace std::chrono_literals;
    // The condition is looked at before the clock, so one that already holds returns at once.
    for (const auto end = std::chrono::steady_clock::now() + 60s; !holds(); std::this_thread::sleep_for(betweenLooks))
        if (std::chrono::steady_clock::now() > end)
            return false;
    return true;
}

// Another program, which ends with this at the latest.
class Process {
public:
    explicit Process(std::string program, std::string argument = "")
    {
        // Without an argument the list ends after the program's name.
        char* const arguments[] = {program.data(), argument.empty() ? nullptr : argument.data(), nullptr};
        EXPECT_EQ(posix_spawnp(&id, arguments[0], nullptr, nullptr, arguments, environ), 0);
    }

    ~Process()
    {
        // An id of 0 would make kill reach the whole process group. Waiting afterwards leaves no
        // zombie.
        if (id > 0 && !HasEnded()) {
            kill(id, SIGKILL);
            waitpid(id, nullptr, 0);
        }
    }

    pid_t Id() const { return id; }
    // Remembers the end, because a process can be waited for only once and its id may be given to
    // another later.
    bool HasEnded() { return hasEnded = hasEnded || waitpid(id, &status, WNOHANG) == id; }

    // Time spent computing, not time passed; 0 when the process has no clock to read.
    double ProcessorSeconds() const
    {
        clockid_t clock;
        timespec time{};
        if (clock_getcpuclockid(id, &clock) == 0)
            clock_gettime(clock, &time);
        return time.tv_sec + time.tv_nsec / 1e9;
    }

    // As waitpid gives it, once HasEnded has returned true.
    int status = -1;

private:
    pid_t id = 0;
    bool hasEnded = false;
};
