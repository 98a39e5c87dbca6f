/*
 * Tries the library's memory functions against hooks that count or refuse, and checks that nothing
 * is lost, overlapped or left behind. The block pool and the array run on ScarceMemory, which
 * swaps the hooks and puts them back when it goes. The hooks are shared by the whole process, so a
 * block has to be freed while the hooks it came from are still in place.
 */
#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"

#include <cstring>
#include <gtest/gtest.h>
#include <random>

namespace {

TEST(NiMemory, TotalsFollowBlocksAndSurviveAFailedResize)
{
    const int64_t before = NiMemoryInUse().current;
    // Allocation 1 fails, counted from 0: the 100 bytes are number 0, the resize to 5000 is number
    // 1 and gets null, and the resize to 300 is number 2 and works. The refused resize must leave
    // the block and its 100 counted bytes alone.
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

TEST(NiMemory, SmallBlocksShareLargeOnesWithoutOverlapping)
{
    static int64_t largeBlocks;
    largeBlocks = 0;
    // Resizing goes to std::realloc uncounted, as it turns one block into one block.
    const NiMemoryHooks usual = NfSetMemoryHooks({[](size_t size) {
                                                      ++largeBlocks;
                                                      return std::malloc(size);
                                                  },
                                                  std::realloc,
                                                  [](void* block) {
                                                      --largeBlocks;
                                                      std::free(block);
                                                  },
                                                  true});
    struct Block {
        bool IsWhole() const
        {
            return std::ranges::count(std::span(bytes, size), mark) == std::ssize(std::span(bytes, size));
        }

        uint8_t* bytes;
        size_t size;
        uint8_t mark;
    };
    std::vector<Block> blocks;
    std::mt19937 random(1);
    int64_t most = 0;
    for (int step = 0; step < 60000; ++step) {
        const size_t size = random() % 600;
        const auto mark = uint8_t(step);
        const bool grows = step < 30000 ? random() % 4 != 0 : random() % 4 == 0;
        if (grows || blocks.empty()) {
            blocks.push_back({static_cast<uint8_t*>(NiAllocBytes(size)), size, mark});
        } else {
            std::swap(blocks[random() % blocks.size()], blocks.back());
            ASSERT_TRUE(blocks.back().IsWhole());
            if (random() % 4 != 0) {
                NiFreeBytes(blocks.back().bytes);
                blocks.pop_back();
                continue;
            }
            blocks.back() = {static_cast<uint8_t*>(NiReallocBytes(blocks.back().bytes, size)), size, mark};
        }
        EXPECT_EQ(reinterpret_cast<uintptr_t>(blocks.back().bytes) % alignof(std::max_align_t), 0u);
        std::memset(blocks.back().bytes, mark, size);
        most = std::max(most, largeBlocks);
    }
    // Adding a block 3 times in 4 and freeing one 3 times in 16 leaves about 30000 * 9/16 = 16900
    // blocks alive halfway, so a peak under 6000 large blocks shows that they share.
    EXPECT_LT(most, 6000);
    for (const Block& block : blocks) {
        EXPECT_TRUE(block.IsWhole());
        NiFreeBytes(block.bytes);
    }
    EXPECT_EQ(largeBlocks, 0);
    NfSetMemoryHooks(usual);
}

TEST(NiMemory, APoolUsesUpItsChunkThenWhatCameBackThenGrows)
{
    const ScarceMemory memory;
    {
        NiBlockPool pool(12, 3, 5);
        void* const first = pool.NiBlockGet();
        pool.Put(first);
        // The returned block waits until the chunk of 3 is used up: two fresh blocks come first,
        // then `first` again. The next request adds a chunk of 5, which makes 3 + 5 = 8.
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
        // One reference is `counted` itself, so 20 successful appends make 21.
        EXPECT_TRUE(!counted || counted->refCount == added + 1);
    });
}

} // namespace
