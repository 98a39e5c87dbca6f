/*
 * Replaces the library's memory functions with ones that count open blocks in blocks and fail once
 * left has run down, then checks starting, stopping and the filling of procedure records. The
 * tests share both counters, so a test that lowers left has to put it back for the next.
 */
#include "Graphics/Devices/GlobalScreenDevices.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"

#include <gtest/gtest.h>

#include <cstdlib>

// The library's own memory, here with an end to it.

namespace {

int blocks = 0;
int left = INT32_MAX;

constexpr uintptr_t kUntouched = 0x5555;

PVXProcs ProcsRecord(uintptr_t version, uintptr_t count)
{
    PVXProcs procs = {version, count, {}};
    for (PVXProc& proc : procs.procs)
        proc = reinterpret_cast<PVXProc>(kUntouched);
    return procs;
}

// Counts up to the first untouched entry, so a gap ends the count, and stops at kPVXAllProcs when
// the whole record is filled.
uint32_t FilledEntries(const PVXProcs& procs)
{
    uint32_t filled = 0;
    while (filled < kPVXAllProcs && procs.procs[filled] != reinterpret_cast<PVXProc>(kUntouched))
        ++filled;
    return filled;
}

} // namespace

void* LibAlloc(size_t size)
{
    if (left <= 0)
        return nullptr;
    --left;
    ++blocks;
    return std::malloc(size);
}

void* LibAllocCleared(size_t size)
{
    void* const block = LibAlloc(size);
    return block ? std::memset(block, 0, size) : nullptr;
}

void LibFree(void* block)
{
    // Freeing null is allowed and must not lower the count.
    if (block)
        --blocks;
    std::free(block);
}

const PVXMemRecord kLibraryMemory = {
    [](uint32_t size, void*) { return LibAlloc(size); },
    [](void* block, void*) { LibFree(block); },
    nullptr,
};

TEST(Library, LivesUntilEveryStartHadItsEnd)
{
    EXPECT_EQ(PVXVersion(), 131073u);
    EXPECT_TRUE(PVXInit());
    EXPECT_TRUE(PVXInit());
    PVXCleanup();
    EXPECT_NE(gScreenDevices, nullptr);
    PVXCleanup();
    EXPECT_EQ(gScreenDevices, nullptr);
    EXPECT_EQ(blocks, 0);
    PVXCleanup();
    EXPECT_TRUE(PVXInit()) << "an end too many does not count";
    EXPECT_NE(gScreenDevices, nullptr);
    PVXCleanup();
    EXPECT_EQ(blocks, 0);
}

TEST(Library, LeavesNothingBehindWhenItCannotStart)
{
    int failures = 0;
    // Repeats the failed start with one more block each time: left is 0, then 1, then 2, until
    // PVXInit succeeds. It is set anew because a failed start uses it up.
    for (left = 0; !PVXInit(); left = ++failures) {
        ASSERT_EQ(blocks, 0) << "after " << failures << " blocks";
        ASSERT_EQ(gScreenDevices, nullptr);
    }
    EXPECT_GT(failures, 2);
    left = INT32_MAX;
    PVXCleanup();
    EXPECT_EQ(blocks, 0);
}

TEST(Library, FillsProcsRecordsOfTheTwoKnownSizes)
{
    // A count between the two sizes, such as 48, gets the first 42 entries but is reported as not
    // done; version 2 gets none.
    const struct {
        uintptr_t version, count;
        bool done;
        uint32_t filled;
    } cases[] = {{2, 54, false, 0},  {1, 41, false, 0}, {1, 42, true, 42},
                 {1, 48, false, 42}, {1, 54, true, 54}, {1, 55, false, 42}};
    for (const auto& c : cases) {
        PVXProcs procs = ProcsRecord(c.version, c.count);
        EXPECT_EQ(PVXInstallStdProcs(&procs), c.done) << c.count;
        EXPECT_EQ(FilledEntries(procs), c.filled) << c.count;
    }
    PVXProcs procs = ProcsRecord(1, 54);
    PVXInstallStdProcs(&procs);
    // By their number in the record, where the version is number 0.
    EXPECT_EQ(procs.procs[38 - 2], reinterpret_cast<PVXProc>(PVXFill));
    EXPECT_EQ(procs.procs[45 - 2], reinterpret_cast<PVXProc>(PVXDeletePort));
    // The entries begin at number 2, after version and count, so number 55 is index 53, the last
    // of 54.
    EXPECT_EQ(procs.procs[55 - 2], reinterpret_cast<PVXProc>(PVXClipAlphaImage));
}
