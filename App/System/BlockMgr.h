#pragma once

#include <cstddef>
#include <cstdint>

// A pool of elements of one size. It takes large blocks from the heap, gives a block back when its
// last element is freed, and takes part in scratch mode: what an operation allocates lies in blocks
// of its own, which are freed wholesale when it fails.
//
// A static pool is ready before any constructor runs and stays so until the process ends, so that
// static objects may hold elements. Its blocks then go with the process.
class BlockMgr {
public:
    enum Kind : unsigned {
        kOutsideScratch = 1, // not in the global pool list
        kLargeHeaders = 2,   // the size-class allocator keeps the requested size in front of an element
    };

    constexpr BlockMgr(std::size_t elementSize, unsigned initialCount, unsigned growthCount, unsigned kind = 0)
        : initialCount(initialCount),
          growthCount(growthCount),
          kind(kind),
          elementSize(elementSize),
          stride((elementSize + HeaderSize() + 15) / 16 * 16)
    {
    }
    BlockMgr(const BlockMgr&) = delete;
    BlockMgr& operator=(const BlockMgr&) = delete;

    // Null when memory is exhausted; raises kFailOutOfMemory in scratch mode.
    void* Alloc();
    void Free(void* element);
    // Drops every element and leaves the global pool list; for pools that go before the process does.
    void FreeAllBlocks();

    void BeginScratch();
    void AbortScratch();
    void EndScratch();
    // While scratch mode is suspended, elements come from the blocks that outlive the operation.
    void SwapScratchLists();

    unsigned ElementsInUse() const { return inUse; }
    std::size_t ElementSize() const { return elementSize; }

private:
    friend void ForEachPoolBeginScratch();
    friend void ForEachPoolAbortScratch();
    friend void ForEachPoolEndScratch();
    friend void ForEachPoolSwapScratchLists();

    struct Element;
    struct Block;
    struct BlockLists {
        Block* all = nullptr;
        Block* free = nullptr; // those that may have free elements; Alloc takes from the first

        void Add(Block* block);
        void AddFree(Block* block);
        void Remove(Block* block);
        void RemoveFree(Block* block);
    };

    constexpr std::size_t HeaderSize() const { return kind & kLargeHeaders ? 16 : 8; }
    Element* HeaderOf(void* element) const;
    Block* BlockWithRoom();
    Block* AddBlock();
    void MakeFresh(Block* block) const;
    void FreeBlock(BlockLists& lists, Block* block);
    void FreeBlocks(BlockLists& lists);
    void EnterPoolList();
    void* OutOfMemory();

    BlockMgr* nextPool = nullptr;
    bool listed = false;
    bool inScratch = false;
    bool currentSide = false; // changes with the lists, so that swapping them touches no block
    unsigned inUse = 0;
    unsigned initialCount; // elements in the first block
    unsigned growthCount;  // elements in every later one
    unsigned kind;
    std::size_t elementSize;
    std::size_t stride;
    BlockLists current;
    BlockLists setAside; // the blocks from before scratch mode, while it is on
};

void ForEachPoolBeginScratch();
void ForEachPoolAbortScratch();
void ForEachPoolEndScratch();
void ForEachPoolSwapScratchLists();
