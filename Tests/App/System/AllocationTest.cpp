/*
 * Checks how blocks are allocated, measured, reallocated and released, then how low memory is
 * noticed and relieved. For the second part, the LowMemory fixture replaces the system's memory
 * report and the purge procedure with lambdas. These capture nothing, so they share namespace
 * variables with the tests, and SetUp resets those before each test.
 */
#include "App/System/Allocation.h"
#include "App/System/AllocationFault.h"
#include "Platform/Kernel/MemoryStatus.h"
#include "Tests/App/System/FreeMemory.h"

#include <cstdint>
#include <cstring>
#include <gtest/gtest.h>
#include <utility>

TEST(Allocation, ABlockIsAlignedWritableAndKnowsItsSize)
{
    // Size 0 yields a block with an address of its own too. Both blocks are filled before the
    // sizes are read, so a size kept within the writable bytes would be lost.
    for (const std::size_t size : {0, 1, 16, 17, 48, 64, 65, 96, 128, 129, 160, 161, 192, 193, 100000}) {
        void* const block = AllocateBlock(size);
        void* const other = AllocateBlock(size);
        EXPECT_NE(block, other);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(block) % 16, 0u) << size;
        std::memset(block, 0x11, size);
        std::memset(other, 0x22, size);
        EXPECT_EQ(GetBlockSize(block), size);
        EXPECT_EQ(GetBlockSize(other), size);
        ReleaseBlock(block);
        ReleaseBlock(other);
    }
    EXPECT_EQ(GetBlockSize(nullptr), 0u);
}

TEST(Allocation, ABlockMayOutliveTheSwitchOfThePools)
{
    PoolsEnabled = 0;
    void* const fromBefore = AllocateBlock(40);
    PoolsEnabled = 1;
    void* const element = AllocateBlock(40);
    // A release goes by where the block came from, not by the present state of the switch.
    // Otherwise the pool could hand this one out at the next request.
    ReleaseBlock(fromBefore);
    EXPECT_NE(AllocateBlock(40), fromBefore);
    PoolsEnabled = 0;
    ReleaseBlock(element);
    PoolsEnabled = 1;
}

TEST(Allocation, ASizeThatWouldWrapAroundIsRefused)
{
    EXPECT_EQ(AllocateBlock(SIZE_MAX), nullptr);
}

TEST(Allocation, ReallocatingKeepsWhatFits)
{
    const struct {
        std::size_t size, kept;
    } cases[] = {{40, 40}, {300, 100}};
    for (const auto& c : cases) {
        void* const block = PlanarMapRealloc(nullptr, 100);
        std::memset(block, 0x5A, 100);
        auto* const moved = static_cast<unsigned char*>(PlanarMapRealloc(block, c.size));
        EXPECT_EQ(GetBlockSize(moved), c.size);
        for (std::size_t i = 0; i < c.kept; ++i)
            ASSERT_EQ(moved[i], 0x5A) << i;

        // 400 exceeds both 40 and 300, so either case needs new memory. When there is none, the
        // old block keeps its contents and stays the caller's.
        AllocationFault fault(0);
        EXPECT_EQ(PlanarMapRealloc(moved, 400), nullptr);
        EXPECT_EQ(moved[0], 0x5A);
        EXPECT_EQ(PlanarMapRealloc(moved, 0), nullptr);
    }
}

namespace {

MemoryStatus memory;
int queries = 0;
int purges = 0;
int purgesThatHelp = 0;

constexpr uint32_t kGigabyte = 1 << 30;

struct LowMemory : testing::Test {
    void SetUp() override
    {
        SetMemoryStatus([] {
            ++queries;
            return memory;
        });
        SetPurgeProcedure([] {
            ++purges;
            return purges <= purgesThatHelp ? 3 : 0;
        });
        // This exceeds the 1024000 bytes that pass without a query, so the hook runs here. That is
        // why the counters are cleared after it, not before.
        IsMemoryLow(2000000); // the count starts anew
        queries = purges = purgesThatHelp = 0;
        memory = {kGigabyte, kGigabyte / 100, kGigabyte, kGigabyte / 100};
    }
    void TearDown() override
    {
        SetMemoryStatus(nullptr);
        SetPurgeProcedure(nullptr);
    }
};

} // namespace

TEST_F(LowMemory, TheSystemIsAskedOnceAMegabyte)
{
    EXPECT_EQ(IsMemoryLow(1024000), 0);
    EXPECT_EQ(queries, 0);
    EXPECT_EQ(IsMemoryLow(1), 1);
    const int asked = std::exchange(queries, 0);
    EXPECT_GT(asked, 0);
    EXPECT_EQ(IsMemoryLow(1024000), 0);
    EXPECT_EQ(queries, 0);
}

TEST_F(LowMemory, IsAHighLoadWithLittlePageFileLeft)
{
    const uint32_t percent = kGigabyte / 100;
    // Of the page file, 29 percent is little and 31 is enough, but a floor in bytes applies too:
    // 30000000 of 50000000 is 60 percent and still low, while 30720000 (30 times 1024000) is not.
    const struct {
        const char* what;
        MemoryStatus memory;
        int low;
    } cases[] = {
        {"both", {kGigabyte, 19 * percent, kGigabyte, 29 * percent}, 1},
        {"load of 80 percent", {kGigabyte, 20 * percent, kGigabyte, 29 * percent}, 0},
        {"enough page file", {kGigabyte, 19 * percent, kGigabyte, 31 * percent}, 0},
        {"a small page file", {kGigabyte, 19 * percent, 50000000, 30000000}, 1},
        {"a small page file with enough left", {kGigabyte, 19 * percent, 50000000, 30720000}, 0},
        {"a large machine with 3 percent left", {UINT32_MAX, UINT32_MAX, UINT32_MAX, UINT32_MAX}, 0},
        {"a system that tells nothing", {}, 0},
    };
    for (const auto& c : cases) {
        memory = c.memory;
        EXPECT_EQ(IsMemoryLow(1024001), c.low) << c.what;
    }
}

TEST_F(LowMemory, IsNotLowWhileTheHeapKeepsSomeThatIsFree)
{
    if (!kHeapGivesMemoryBack)
        GTEST_SKIP();
    static int64_t enough;
    LeaveFreedBlocks();
    enough = ResidentBytes() - kFreedBytes / 2;
    // Memory is reported as short until the resident size has dropped by 32 MiB, half of what was
    // freed. EnsureMemory can therefore do without a purge only if the heap gives its free memory
    // back first.
    SetMemoryStatus([] { return ResidentBytes() > enough ? memory : MemoryStatus{}; });
    EXPECT_EQ(EnsureMemory(2000000), 1);
    EXPECT_EQ(purges, 0) << "Undo steps were given up for it";
}

TEST_F(LowMemory, IsPurgedUntilNothingIsLeftToFree)
{
    // Purges 1 and 2 claim to have freed something and are followed by another; the third answers
    // 0, which ends the attempts.
    purgesThatHelp = 2;
    EXPECT_EQ(MemAllocChecked(2000000), nullptr);
    EXPECT_EQ(purges, 3);

    // After a purge that helped, a small request is not asked about again.
    purges = 0;
    EXPECT_EQ(EnsureMemory(1000000), 1);
    EXPECT_EQ(EnsureMemory(1000000), 1);
    EXPECT_EQ(purges, 1);
}
