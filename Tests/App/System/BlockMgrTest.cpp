/*
 * Tests pools of equal elements: how they grow, which free place they hand out next, and what an
 * operation in scratch mode leaves behind when it ends, aborts or is suspended. Scratch mode is
 * shared by the whole process, so a test closes what it begins, whereas the pools are mostly local
 * to one test. The Pooled tests then reach such pools through new and delete.
 */
#include "App/System/BlockMgr.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "App/System/Pooled.h"

#include <gtest/gtest.h>
#include <vector>

namespace {

// Gives its blocks back when the test ends, even with elements still in use.
struct LocalPool : BlockMgr {
    using BlockMgr::BlockMgr;
    ~LocalPool() { FreeAllBlocks(); }
};

// The lengths of the runs of neighbouring elements: each block is handed out in sequence.
std::vector<int> RunLengths(BlockMgr& pool, int count)
{
    // A run goes on while addresses rise by 32, the distance between elements of 24 bytes. The
    // count therefore suits pools of that element size.
    std::vector<int> runs;
    char* previous = nullptr;
    for (int i = 0; i < count; ++i) {
        char* element = static_cast<char*>(pool.Alloc());
        if (previous && element == previous + 32)
            ++runs.back();
        else
            runs.push_back(1);
        previous = element;
    }
    return runs;
}

} // namespace

TEST(BlockMgr, TheFirstBlockHoldsTheInitialCountAndLaterOnesTheGrowthCount)
{
    LocalPool pool(24, 3, 5);
    EXPECT_EQ(RunLengths(pool, 13), (std::vector<int>{3, 5, 5}));
    BeginScratch(); // an operation takes no blocks of its own
    // The 13 elements before filled 3 + 5 + 5 places exactly, so these 8 start on a fresh block: 5
    // in it and 3 in the next.
    EXPECT_EQ(RunLengths(pool, 8), (std::vector<int>{5, 3}));
    EndScratch();
    EXPECT_EQ(pool.ElementsInUse(), 21u);
}

TEST(BlockMgr, AnEmptiedLastBlockStartsAgainFromItsFirstElement)
{
    LocalPool pool(24, 2, 2);
    void* const first = pool.Alloc();
    void* const second = pool.Alloc();
    // Freed in this order, a plain last-in, first-out list would return the second element first.
    // Getting the first one shows that the empty block was reset.
    pool.Free(first);
    pool.Free(second);
    EXPECT_EQ(pool.Alloc(), first);
    EXPECT_EQ(pool.Alloc(), second);
}

TEST(BlockMgr, ABlockThatWasFullComesFirstWhenAnElementReturns)
{
    LocalPool pool(24, 2, 2);
    std::vector<void*> elements;
    for (int i = 0; i < 5; ++i) // two full blocks and one with room
        elements.push_back(pool.Alloc());
    // The blocks hold elements 0 and 1, 2 and 3, and 4. Each release puts a formerly full block in
    // front, so the block of element 1, released last, serves first, and the one with room from
    // the start has to wait.
    pool.Free(elements[2]);
    pool.Free(elements[1]);
    EXPECT_EQ(pool.Alloc(), elements[1]);
    EXPECT_EQ(pool.Alloc(), elements[2]);
}

TEST(BlockMgr, AnAbortedOperationLosesItsElementsAndKeepsWhatItFreed)
{
    const struct {
        const char* what;
        unsigned kind;
        bool abort;
        unsigned inUse;
    } cases[] = {
        {"aborted", 0, true, 1},
        {"ended", 0, false, 4},
        {"a pool outside scratch mode", BlockMgr::kOutsideScratch, true, 4},
    };
    for (const auto& c : cases) {
        LocalPool pool(24, 2, 2, c.kind);
        // Two elements are in use before the operation, which frees one and takes three. Ending
        // gives 2 - 1 + 3 = 4; aborting drops the three but does not bring back the freed one,
        // which leaves 1.
        void* const older = pool.Alloc();
        pool.Alloc();
        BeginScratch();
        pool.Free(older);
        for (int i = 0; i < 3; ++i)
            pool.Alloc();
        c.abort ? AbortScratch() : EndScratch();
        EXPECT_EQ(pool.ElementsInUse(), c.inUse) << c.what;
    }
}

TEST(BlockMgr, APoolFirstUsedDuringAnOperationTakesPartInIt)
{
    LocalPool pool(24, 2, 2);
    BeginScratch();
    {
        ScratchSuspension lasting;
        pool.Alloc();
    }
    pool.Alloc();
    pool.Alloc();
    AbortScratch();
    EXPECT_EQ(pool.ElementsInUse(), 1u);
}

TEST(BlockMgr, AnOperationInsideASuspensionEndsOrFailsByItself)
{
    LocalPool pool(24, 8, 8);
    void* kept = nullptr;
    BeginScratch();
    pool.Alloc();
    AllocateBlock(1000);
    {
        ScratchSuspension lasting;
        // Within the suspension each trap is an operation of its own: the first keeps its element
        // and block, the second loses its element. With the outer element that makes 2 in use, and
        // the outer abort then takes one more away.
        FailureTrap::Run([&] {
            pool.Alloc();
            kept = AllocateBlock(1000);
        });
        FailureTrap::Run([&] {
            pool.Alloc();
            RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
        });
        EXPECT_EQ(pool.ElementsInUse(), 2u);
    }
    AbortScratch();
    EXPECT_EQ(pool.ElementsInUse(), 1u);
    EXPECT_EQ(GetBlockSize(kept), 1000u);
    ReleaseBlock(kept);
}

TEST(BlockMgr, ExhaustedMemoryIsAFailureOnlyDuringAnOperation)
{
    LocalPool pool(24, 2, 2);
    AllocationFault fault(0);
    EXPECT_EQ(pool.Alloc(), nullptr);
    EXPECT_EQ(FailureTrap::Run([&] { pool.Alloc(); }), kFailOutOfMemory);
    EXPECT_EQ(pool.ElementsInUse(), 0u);
}

namespace {

// The virtual destructor matters for the pools as well: deleting through a Base pointer then picks
// the operator delete and the size of the real class.
struct Base : Pooled<Base, 10, 10> {
    virtual ~Base() = default;
    int value = 1;
};
struct Larger : Base {
    char more[100] = {};
};
struct PooledItself : Pooled<PooledItself, 10, 10, Base> {
    char more[50] = {};
};

} // namespace

TEST(Pooled, EachObjectReturnsToWhereItCameFrom)
{
    const struct {
        const char* what;
        Base* (*make)();
        unsigned ofBase, ofItself;
    } cases[] = {
        {"the class itself", [] { return new Base; }, 1, 0},
        {"a larger one", []() -> Base* { return new Larger; }, 0, 0},
        {"one with a pool of its own", []() -> Base* { return new PooledItself; }, 0, 1},
    };
    for (const auto& c : cases) {
        Base* object = c.make();
        EXPECT_EQ(Base::Pool().ElementsInUse(), c.ofBase) << c.what;
        EXPECT_EQ(PooledItself::Pool().ElementsInUse(), c.ofItself) << c.what;
        delete object;
        EXPECT_EQ(Base::Pool().ElementsInUse() + PooledItself::Pool().ElementsInUse(), 0u) << c.what;
    }
    AllocationFault fault(0);
    EXPECT_EQ(new Base, nullptr);
}

#ifdef __SANITIZE_ADDRESS__
TEST(PoolDeathTest, TouchingAFreedElementIsCaught)
{
    auto* object = new Base;
    delete object;
    // The death happens in a child process, so the test goes on with the object untouched.
    EXPECT_DEATH(object->value = 2, "use-after-poison");

    char* block = static_cast<char*>(AllocateBlock(20));
    EXPECT_DEATH(block[20] = 1, "use-after-poison");
    ReleaseBlock(block);
    EXPECT_DEATH(block[0] = 1, "use-after-poison");
}
#endif
