#pragma once

#include <cstddef>
#include <cstdint>

// A pool of elements of one size. It takes large blocks from the heap, gives a block back when its
// last element is freed, and takes part in scratch mode: each element bears the number of the operation
// that allocated it, so that only a failure costs anything.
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

    unsigned ElementsInUse() const { return inUse; }
    std::size_t ElementSize() const { return elementSize; }

private:
    friend void FreeElementsOfOperation(uint32_t operation);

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
    void FreeBlock(Block* block);
    void FreeElementsOf(uint32_t operation);
    void EnterPoolList();

    BlockMgr* nextPool = nullptr;
    bool listed = false;
    unsigned inUse = 0;
    unsigned initialCount; // elements in the first block
    unsigned growthCount;  // elements in every later one
    unsigned kind;
    std::size_t elementSize;
    std::size_t stride;
    BlockLists blocks;
};

// In every pool that takes part in scratch mode.
void FreeElementsOfOperation(uint32_t operation);
