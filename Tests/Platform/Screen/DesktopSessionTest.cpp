#include "Platform/Screen/DesktopSession.h"
#include "Tests/Platform/Screen/SessionManager.h"

#include <future>
#include <gtest/gtest.h>

TEST(DesktopSession, ALogoutWaitsForTheAnswer)
{
    const struct {
        bool mayEnd;
        std::vector<std::string> told;
    } cases[] = {
        {true, {"may end", "saved", "left"}},
        {false, {"stops the logout", "not saved", "left"}},
    };
    for (const auto& c : cases) {
        const SessionManager manager;
        std::promise<void> asked;
        {
            DesktopSession session([&] { asked.set_value(); });
            EXPECT_EQ(manager.Next(), "never restarted");
            EXPECT_EQ(manager.Next(), "asks");
            ASSERT_EQ(asked.get_future().wait_for(std::chrono::seconds(30)), std::future_status::ready);
            session.Answer(c.mayEnd);
        }
        for (const std::string& told : c.told)
            EXPECT_EQ(manager.Next(), told);
    }
}

TEST(DesktopSession, IsNoneWithoutAManager)
{
    unsetenv("SESSION_MANAGER");
    DesktopSession([] { FAIL(); }).Answer(true);
    setenv("SESSION_MANAGER", "local/nowhere:/tmp/.ICE-unix/0", 1);
    DesktopSession([] { FAIL(); }).Answer(true);
    unsetenv("SESSION_MANAGER");
}
