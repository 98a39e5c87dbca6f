#pragma once

#include <cstddef>
#include <cstdint>

// A pool of elements of one size. It takes large blocks from the heap, gives a block back when its
// last element is freed, and takes part in scratch mode: what an operation allocates lies in blocks
// of its own, which are freed wholesale when it fails.
class BlockMgr {
public:
    enum Kind : unsigned {
        kOutsideScratch = 1, // not in the global pool list
        kLargeHeaders = 2,   // the size-class allocator keeps the requested size in front of an element
    };

    BlockMgr(std::size_t elementSize, unsigned initialCount, unsigned growthCount, unsigned kind = 0);
    BlockMgr(const BlockMgr&) = delete;
    BlockMgr& operator=(const BlockMgr&) = delete;
    ~BlockMgr();

    // Null when memory is exhausted; raises kFailOutOfMemory in scratch mode.
    void* Alloc();
    void Free(void* element);
    // Only at program exit: the pool is not usable afterwards.
    void FreeAllBlocks();

    void BeginScratch();
    void AbortScratch();
    void EndScratch();
    void SwapScratchLists();

    unsigned ElementsInUse() const { return inUse; }

private:
    unsigned inUse = 0;
};

void ForEachPoolBeginScratch();
void ForEachPoolAbortScratch();
void ForEachPoolEndScratch();
void ForEachPoolSwapScratchLists();
