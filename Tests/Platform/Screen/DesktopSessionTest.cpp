/*
 * Checks a session's talk with a session manager that the test plays itself. The manager reports
 * as text what it hears from the program, and the session's calls arrive through promises, since
 * they may come from another thread. For each case a logout is asked for, answered, and followed
 * to the session's end.
 */
#include "Platform/Screen/DesktopSession.h"
#include "Tests/Platform/Screen/SessionManager.h"

#include <future>
#include <gtest/gtest.h>

TEST(DesktopSession, ALogoutWaitsForTheAnswerAndThenTellsTheProgramToEnd)
{
    // The answer decides what the manager is told, and the manager decides the last call: even a
    // program that may end hears kDismisses when the logout is stopped elsewhere.
    const struct {
        bool isStopped, mayEnd;
        SessionCall last;
        std::vector<std::string> told;
    } cases[] = {
        {false, true, SessionCall::kIsOver, {"may end", "saved"}},
        {false, false, SessionCall::kDismisses, {"stops the logout", "not saved"}},
        {true, true, SessionCall::kDismisses, {"may end", "saved"}}, // at some later time, without a question
    };
    for (const auto& c : cases) {
        const SessionManager manager(c.isStopped);
        std::promise<SessionCall> calls[2];
        // The first call fills calls[0] and the second calls[1].
        auto* next = calls;
        {
            DesktopSession session([&](SessionCall call) { next++->set_value(call); });
            EXPECT_EQ(manager.Next(), "never restarted");
            EXPECT_EQ(manager.Next(), "asks");
            // Gives nothing after 30 seconds without a call, which equals no SessionCall and so
            // fails the comparison.
            const auto heard = [](std::promise<SessionCall>& call) {
                auto future = call.get_future();
                return future.wait_for(std::chrono::seconds(30)) == std::future_status::ready
                           ? std::optional(future.get())
                           : std::nullopt;
            };
            ASSERT_EQ(heard(calls[0]), SessionCall::kAsks);
            session.Answer(c.mayEnd);
            for (const std::string& told : c.told)
                EXPECT_EQ(manager.Next(), told);
            EXPECT_EQ(heard(calls[1]), c.last);
        }
        EXPECT_EQ(manager.Next(), "left");
    }
}

TEST(DesktopSession, IsNoneWithoutAManager)
{
    unsetenv("SESSION_MANAGER");
    // First without an address, then with one where no manager answers: in both cases Answer has
    // to do nothing and no call may come.
    DesktopSession([](SessionCall) { FAIL(); }).Answer(true);
    setenv("SESSION_MANAGER", "local/nowhere:/tmp/.ICE-unix/0", 1);
    DesktopSession([](SessionCall) { FAIL(); }).Answer(true);
    unsetenv("SESSION_MANAGER");
}
