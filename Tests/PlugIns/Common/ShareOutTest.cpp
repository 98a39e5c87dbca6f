/*
 * Checks that ShareOut gives each item to one call, together with the room of the thread that runs
 * it, and that a failure in a thread reaches the caller.
 */
#include "PlugIns/Common/ShareOut.h"

#include <gtest/gtest.h>
#include <numeric>

namespace {

TEST(ShareOut, GivesEachItemToOneThread)
{
    for (const size_t threads : {1, 5}) {
        std::vector<int> rooms(threads);
        std::vector<int> items(1000);
        ShareOut(items.size(), std::span(rooms), [&](size_t item, int& room) {
            ++items[item];
            ++room;
        });
        // An item left out or done twice would not count as 1.
        EXPECT_EQ(std::ranges::count(items, 1), 1000) << threads;
        EXPECT_EQ(std::accumulate(rooms.begin(), rooms.end(), 0), 1000) << threads;
    }
}

TEST(ShareOut, TellsWhenAThreadLacksMemory)
{
    std::vector<int> rooms(3);
    // Whichever thread gets item 50 throws, and the exception has to come out of ShareOut itself.
    const auto fail = [](size_t item, int&) {
        if (item == 50)
            throw std::bad_alloc();
    };
    EXPECT_THROW(ShareOut(100, std::span(rooms), fail), std::bad_alloc);
}

} // namespace
