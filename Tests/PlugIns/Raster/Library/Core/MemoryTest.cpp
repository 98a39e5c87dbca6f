#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"

#include <gtest/gtest.h>

namespace {

TEST(NiMemory, TotalsFollowBlocksAndSurviveAFailedResize)
{
    const int64_t before = NiMemoryInUse().current;
    const ScarceMemory memory(1);
    void* block = NiAllocBytes(100);
    EXPECT_EQ(NiReallocBytes(block, 5000), nullptr);
    EXPECT_EQ(NiMemoryInUse().current - before, 100);
    block = NiReallocBytes(block, 300);
    EXPECT_EQ(NiMemoryInUse().current - before, 300);
    NiFreeBytes(block);
    EXPECT_EQ(NiMemoryInUse().current, before);
    EXPECT_GE(NiMemoryInUse().peak, before + 300);
    EXPECT_EQ(NiAllocBytes(SIZE_MAX - 2), nullptr);
}

TEST(NiMemory, APoolUsesUpItsChunkThenWhatCameBackThenGrows)
{
    const ScarceMemory memory;
    {
        NiBlockPool pool(12, 3, 5);
        void* const first = pool.NiBlockGet();
        pool.Put(first);
        EXPECT_NE(pool.NiBlockGet(), first);
        EXPECT_NE(pool.NiBlockGet(), first);
        EXPECT_EQ(pool.NiBlockGet(), first);
        EXPECT_EQ(pool.TotalBlocks(), 3u);
        pool.NiBlockGet();
        EXPECT_EQ(pool.TotalBlocks(), 8u);
        EXPECT_EQ(pool.BlocksInUse(), 4u);
        EXPECT_EQ(NiBlockPool(12, 0, 5).NiBlockGet(), nullptr);
    }
    EXPECT_EQ(memory.BlocksOut(), 0);
}

TEST(NiMemory, AnArrayThatCannotGrowKeepsItsItems)
{
    ExpectNoLeakAtAnyFailure([](const ScarceMemory&) {
        const NiRef<NiObject> counted = NiObjectNew<NiObject>();
        NiArray<NiRef<NiObject>> array;
        int added = 0;
        for (int i = 0; counted && i < 20; ++i)
            added += array.Append(counted);
        EXPECT_EQ(std::count(array.begin(), array.end(), counted.get()), added);
        EXPECT_TRUE(!counted || counted->refCount == added + 1);
    });
}

} // namespace
