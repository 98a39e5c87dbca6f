/*
 * Counts blocks and fails one chosen allocation through memory hooks, which a ScarceMemory
 * installs and its destructor takes out again. The hooks are plain functions, so the counters are
 * shared by the file and only one ScarceMemory can be used at a time.
 */
#include "Tests/PlugIns/Raster/Library/Core/ScarceMemory.h"

#include <cstdlib>
#include <gtest/gtest.h>

static int64_t allocations, failing, blocksOut;

static void* Reallocate(void* block, size_t size)
{
    // Resizes count as allocations too; with `failing` at -1 no number matches.
    if (allocations++ == failing)
        return nullptr;
    blocksOut += !block;
    return std::realloc(block, size);
}

static void Free(void* block)
{
    --blocksOut;
    std::free(block);
}

ScarceMemory::ScarceMemory(int64_t failingAllocation)
    : before(NfSetMemoryHooks({[](size_t size) { return Reallocate(nullptr, size); }, Reallocate, Free}))
{
    allocations = blocksOut = 0;
    failing = failingAllocation;
}

ScarceMemory::~ScarceMemory()
{
    NfSetMemoryHooks(before);
}

bool ScarceMemory::HasFailed() const
{
    return failing >= 0 && allocations > failing;
}

int64_t ScarceMemory::BlocksOut() const
{
    return blocksOut;
}

int ExpectNoLeakAtAnyFailure(const std::function<void(const ScarceMemory&)>& work, int stride)
{
    for (int runs = 1;; ++runs) {
        const ScarceMemory memory((runs - 1) * stride);
        work(memory);
        EXPECT_EQ(memory.BlocksOut(), 0) << "when allocation " << failing << " fails";
        // With a stride of 1, work that makes 4 allocations ends on run 5, where number 4 is not
        // reached.
        if (!memory.HasFailed() || memory.BlocksOut() != 0)
            return runs;
    }
}
