/*
 * Tests the engine's allocator and the vectors built on it. Freed small blocks wait in lists by
 * size and are reused from there; an AllocationFault makes the system's allocation fail, which
 * shows where a block came from. The allocator's state, with alloc1s and alloc1smax, is global, so
 * the fixture resets it before and after a test.
 */
#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/EngineFailure.h"
#include "App/PlanarMap/Support/EngineVector.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

class EngineMemory : public testing::Test {
protected:
    EngineMemory() { alloc1init(nullptr); }
    ~EngineMemory() override { alloc1init(nullptr); }
};

} // namespace

TEST_F(EngineMemory, ChecksSizes)
{
    char block[8];
    EXPECT_STREQ(catch1([] { malloc1(3); }).message, "(\"malloc1\", n >= sizeof(void*))");
    EXPECT_EQ(catch1([] { realloc1(nullptr, 4, 8); }).code, kEngineCheck);
    EXPECT_EQ(catch1([&] { realloc1(block, 0, 8); }).code, kEngineCheck);
    EXPECT_EQ(catch1([&] { free1(block, 3); }).code, kEngineCheck);
    EXPECT_EQ(catch1([] { free1(nullptr, 8); }).code, kEngineCheck);
    free1(malloc1(4), 4);
    free1(realloc1(nullptr, 0, 8), 8);
}

TEST_F(EngineMemory, KeepsSmallBlocksByTheirExactSize)
{
    // The sizes rise so that size + 1 is not yet in a list when it is asked for: 7 is tried before
    // 8, and malloc1(8) then has to go to the failing system.
    for (const std::size_t size : {4, 7, 8, 56, 255}) {
        void* const block = malloc1(size);
        std::memset(block, 1, size);
        free1(block, size);
        AllocationFault fault(0);
        EXPECT_EQ(malloc1(size), block) << size;
        EXPECT_EQ(catch1([=] { malloc1(size + 1); }).code, kEngineExhausted) << size;
        EXPECT_TRUE(fault.Struck());
        free1(block, size);
    }
    free1(malloc1(256), 256);
    AllocationFault fault(0);
    EXPECT_EQ(catch1([] { malloc1(256); }).code, kEngineExhausted);
}

TEST_F(EngineMemory, EmptiesItsListsBeforeItGivesUp)
{
    // This block waits in a list. The single fault below makes realloc1 give it back to the system
    // and try again, which is why malloc1(40) fails later.
    free1(malloc1(40), 40);
    void* grown = malloc1(16);
    std::memcpy(grown, "fifteen letters", 16);
    {
        AllocationFault fault(0, 1);
        grown = realloc1(grown, 16, 300);
        EXPECT_TRUE(fault.Struck());
    }
    EXPECT_STREQ(static_cast<char*>(grown), "fifteen letters");
    AllocationFault fault(0);
    EXPECT_STREQ(catch1([] { malloc1(40); }).message, "(\"malloc1\", p)");
    EXPECT_STREQ(catch1([=] { realloc1(grown, 300, 400); }).message, "(\"realloc1\", q)");
    free1(grown, 300);
}

TEST_F(EngineMemory, HonoursALimitOnAllocations)
{
    alloc1smax = 2;
    // malloc1 and realloc1 each use up one of the two allocations.
    void* block = realloc1(malloc1(8), 8, 16);
    EXPECT_STREQ(catch1([] { malloc1(8); }).message, "(\"malloc1\", !alloc1smax || alloc1s < alloc1smax)");
    EXPECT_EQ(catch1([=] { realloc1(block, 16, 32); }).code, kEngineExhausted);
    free1(block, 16);
}

TEST_F(EngineMemory, VectorsGrowToTwiceWhatIsAskedAndNeverShrink)
{
    vtr* v = vtrcre(4);
    // A length beyond the capacity sets the capacity to twice that length: 3 exceeds 2 and gives
    // 6, 6 still fits, 7 gives 14.
    const struct {
        int32_t length, capacity;
    } steps[] = {{1, 2}, {3, 6}, {6, 6}, {0, 6}, {7, 14}};
    for (const auto& step : steps) {
        vtrlenset(v, step.length);
        EXPECT_EQ(vtrlen(v), step.length);
        EXPECT_EQ(v->capacity, step.capacity) << step.length;
    }
    EXPECT_EQ(catch1([=] { vtrlenset(v, -1); }).code, kEngineCheck);
    vtrdes(v);
}

TEST_F(EngineMemory, AVectorThatCannotGrowStaysAsItIs)
{
    vtr* v = vtrcre(1);
    for (const char c : {'a', 'b'})
        vtrapp(v, c);
    // The next allocation fails from here on. The count is above zero by now, which matters
    // because a limit of zero means none.
    alloc1smax = alloc1s;
    EXPECT_EQ(catch1([=] { vtrlenset(v, 100); }).code, kEngineExhausted);
    EXPECT_EQ(vtrlen(v), 2);
    EXPECT_EQ(vtrv<char>(v)[1], 'b');
    vtrdes(v);
}
