/*
 * Checks what a program learns about its surroundings: ticks, memory, the current directory and
 * the language. Clock and memory get made-up input with results worked out beforehand, while
 * directory and language go through the state of the process itself.
 */
#include "Platform/Kernel/Clock.h"
#include "Platform/Kernel/Files/Directory.h"
#include "Platform/Kernel/Language.h"
#include "Platform/Kernel/MemoryStatus.h"

#include <cstdlib>
#include <gtest/gtest.h>

TEST(Clock, ATickIsASixtiethOfASecond)
{
    // Static, because a lambda handed over without captures can still reach it.
    static uint32_t milliseconds;
    SetClock([] { return milliseconds; });
    // Ticks are milliseconds * 60 / 1000, rounded down: 16 gives 0.96 and so 0, 17 gives 1.02 and
    // so 1. The last case overflows 32 bits if it is multiplied without a wider type.
    const struct {
        uint32_t milliseconds, ticks;
    } cases[] = {{0, 0}, {16, 0}, {17, 1}, {1000, 60}, {4294967295, 257698037}};
    for (const auto& c : cases) {
        milliseconds = c.milliseconds;
        EXPECT_EQ(TickCount(), c.ticks) << c.milliseconds;
    }
    SetClock(nullptr);
}

TEST(MemoryStatus, CountsSwapAsPageFileAndStopsBelow4GB)
{
    const auto status = ParseMemoryInfo("MemTotal:        2000000 kB\n"
                                        "MemFree:          100000 kB\n"
                                        "MemAvailable:     500000 kB\n"
                                        "SwapTotal:       4000000 kB\n"
                                        "SwapFree:        1000000 kB\n");
    // A kB counts 1024 bytes: 2000000 * 1024 = 2048000000.
    EXPECT_EQ(status.totalPhysical, 2048000000u);
    // From MemAvailable, not MemFree: 500000 * 1024.
    EXPECT_EQ(status.availablePhysical, 512000000u);
    // Memory and swap together are 6000000 kB, or 6144000000 bytes, which 32 bits cannot hold; the
    // largest value stands in.
    EXPECT_EQ(status.totalPageFile, 4294967295u);
    EXPECT_EQ(status.availablePageFile, 1536000000u);
    EXPECT_GT(GlobalMemoryStatus().availablePageFile, 0u);
}

TEST(Directory, OnlyOneThatExistsBecomesCurrent)
{
    const std::string before = CurrentDirectory();
    EXPECT_TRUE(IsDirectory(before));
    // It exists, but is a file.
    EXPECT_FALSE(IsDirectory("/proc/self/status"));
    EXPECT_FALSE(SetCurrentDirectory("/nowhere/at/all"));
    EXPECT_EQ(CurrentDirectory(), before);
    EXPECT_TRUE(SetCurrentDirectory("/proc"));
    EXPECT_EQ(CurrentDirectory(), "/proc");
    // The current directory belongs to the whole process, so later tests would start in /proc.
    SetCurrentDirectory(before);
}

TEST(Language, IsThatOfTheFirstLocaleSet)
{
    // LC_ALL goes before LC_MESSAGES, and that before LANG; an empty one counts as not set.
    // "C.UTF-8" decides as well, and gives English.
    const struct {
        const char *all, *messages, *lang, *language;
    } cases[] = {
        {"", "", "ja_JP.UTF-8", "ja"},
        {"", "de", "ja_JP.UTF-8", "de"},
        {"C.UTF-8", "de", "ja", "en"},
        {"", "", "", "en"},
    };
    for (const auto& c : cases) {
        setenv("LC_ALL", c.all, 1);
        setenv("LC_MESSAGES", c.messages, 1);
        setenv("LANG", c.lang, 1);
        EXPECT_EQ(SystemLanguage(), c.language);
    }
}
