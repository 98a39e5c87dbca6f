/*
 * Drives the ticker with a fake clock: a poll looks again only when more than 30 ticks have passed
 * since the last look, and reports only when the limit is exceeded.
 */
#include "App/System/BusyTicker.h"
#include "Platform/Kernel/Clock.h"

#include <gtest/gtest.h>

static uint32_t milliseconds;
static int questions;

TEST(BusyTicker, AnswersOnceMoreThanTheLimitHasPassed)
{
    SetClock([] { return ++questions, milliseconds; });
    milliseconds = 10000;
    EXPECT_EQ(BusyTickerPoll(), 0);
    BusyTickerStart(nullptr, 60, 0);
    const struct {
        uint32_t ticks;
        int answer;
    } cases[] = {
        {30, 0}, // too early to look
        {60, 0}, // the limit itself
        {90, 0}, // 30 ticks after the last look
        {91, kTimeIsUp}, {92, 0}, {122, kTimeIsUp},
    };
    for (const auto& c : cases) {
        // A tick is 50/3 milliseconds, rounded up here so that converting back does not lose one:
        // 91 ticks become 1517.
        milliseconds = 10000 + (c.ticks * 50 + 2) / 3;
        EXPECT_EQ(BusyTickerPoll(), c.answer) << c.ticks;
    }

    milliseconds += 100000;
    questions = 0;
    BusyTickerStartUntimed(nullptr);
    EXPECT_EQ(BusyTickerPoll(), 0);
    EXPECT_EQ(questions, 0) << "the time does not matter";

    BusyTickerStart(nullptr, 1, 0);
    BusyTickerStop();
    milliseconds += 100000;
    EXPECT_EQ(BusyTickerPoll(), 0);
    SetClock(nullptr);
}
