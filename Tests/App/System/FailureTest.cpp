/*
 * Follows failures from where they are raised to the outermost FailureTrap::Run, which returns
 * their code after the stack has unwound and the scratch level is back at 0. A separate test
 * checks the text sent to the debugger.
 */
#include "App/System/Failure.h"
#include "Platform/Kernel/Debugger.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

TEST(FailureTrap, OnlyTheOutermostCatches)
{
    // Counts destructor calls, to prove that objects between the raise and the trap are cleaned
    // up.
    struct Local {
        ~Local() { ++*destroyed; }
        int* destroyed;
    };
    for (const int code : {kFailOutOfMemory, kFailDiskFull, kFailUserCancel}) {
        int destroyed = 0;
        bool innerReturned = false;
        const int answer = FailureTrap::Run([&] {
            FailureTrap::Run([&] {
                EXPECT_EQ(GetScratchLevel(), 2u);
                Local local{&destroyed};
                RaiseFailure(__FILE__, __LINE__, code);
            });
            innerReturned = true;
        });
        EXPECT_EQ(answer, code);
        EXPECT_EQ(destroyed, 1);
        EXPECT_FALSE(innerReturned);
        EXPECT_EQ(GetScratchLevel(), 0u);
        EXPECT_EQ(FailureTrap::Run([] {}), kFailNone);
    }
}

TEST(FailureTrap, StandardContainersRunOutOfMemoryToo)
{
    EXPECT_EQ(FailureTrap::Run([] { throw std::bad_alloc(); }), kFailOutOfMemory);
    // Here reserve throws std::length_error, not std::bad_alloc, and the trap must translate both.
    EXPECT_EQ(FailureTrap::Run([] { std::vector<int>().reserve(SIZE_MAX); }), kFailOutOfMemory);
}

TEST(FailureTrap, ASuspendedOperationIsResumedOnTheWayOut)
{
    EXPECT_EQ(FailureTrap::Run([] {
                  // Its destructor runs during unwinding, before the trap closes the operation, so
                  // the level has to be restored by then.
                  ScratchSuspension suspension;
                  RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
              }),
              kFailUserCancel);
    EXPECT_EQ(GetScratchLevel(), 0u);
}

TEST(DebugAlert, SendsALineFeedAndAtMost510Characters)
{
    const struct {
        std::string message, sent;
    } cases[] = {
        {"no buffer set", "\nno buffer set"},
        {std::string(600, 'x'), "\n" + std::string(510, 'x')},
    };
    for (const auto& c : cases) {
        std::string sent;
        RecordDebuggerText(&sent);
        DebugAlert(c.message.c_str());
        // The recorder holds a pointer to a local string, so it is detached before that string
        // goes away.
        RecordDebuggerText(nullptr);
        EXPECT_EQ(sent, c.sent);
    }
}
