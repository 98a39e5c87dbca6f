#include "App/System/BlockMgr.h"

#include "App/System/Allocation.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "App/System/Poison.h"

#include <cstdlib>
#include <utility>

// The header in front of an element.
struct BlockMgr::Element {
    union {
        Block* owner;      // while the element is in use
        Element* nextFree; // while it is not
    };
};

struct alignas(16) BlockMgr::Block {
    bool HasRoom() const { return neverUsed || freeElements; }

    Block* next;
    Block* previous;
    Block* nextFree;
    Block* previousFree;
    Element* freeElements; // the one freed last comes first
    char* nextNeverUsed;   // the data of the next element to hand out in sequence
    unsigned count;
    unsigned used;
    unsigned neverUsed;
    bool side;       // the pool's `currentSide` while the block is one of the current ones
    bool listedFree; // on the list of blocks that may have free elements
};

static BlockMgr* poolList = nullptr;

void ForEachPoolBeginScratch()
{
    for (BlockMgr* pool = poolList; pool; pool = pool->nextPool)
        pool->BeginScratch();
}

void ForEachPoolAbortScratch()
{
    for (BlockMgr* pool = poolList; pool; pool = pool->nextPool)
        pool->AbortScratch();
}

void ForEachPoolEndScratch()
{
    for (BlockMgr* pool = poolList; pool; pool = pool->nextPool)
        pool->EndScratch();
}

void ForEachPoolSwapScratchLists()
{
    for (BlockMgr* pool = poolList; pool; pool = pool->nextPool)
        pool->SwapScratchLists();
}

void BlockMgr::BlockLists::Add(Block* block)
{
    block->previous = nullptr;
    block->next = all;
    if (all)
        all->previous = block;
    all = block;
}

void BlockMgr::BlockLists::AddFree(Block* block)
{
    block->previousFree = nullptr;
    block->nextFree = free;
    if (free)
        free->previousFree = block;
    free = block;
    block->listedFree = true;
}

void BlockMgr::BlockLists::Remove(Block* block)
{
    (block->previous ? block->previous->next : all) = block->next;
    if (block->next)
        block->next->previous = block->previous;
}

void BlockMgr::BlockLists::RemoveFree(Block* block)
{
    (block->previousFree ? block->previousFree->nextFree : free) = block->nextFree;
    if (block->nextFree)
        block->nextFree->previousFree = block->previousFree;
    block->listedFree = false;
}

void* BlockMgr::Alloc()
{
    if (AllocationFault::Strikes())
        return OutOfMemory();
    Block* block = BlockWithRoom();
    if (!block)
        return OutOfMemory();

    // A block is used up in sequence before its freed elements come back.
    Element* element;
    if (block->neverUsed) {
        element = HeaderOf(block->nextNeverUsed);
        block->nextNeverUsed += stride;
        --block->neverUsed;
    } else {
        element = block->freeElements;
        block->freeElements = element->nextFree;
    }
    UnpoisonMemory(element, HeaderSize() + elementSize);
    element->owner = block;
    ++block->used;
    ++inUse;
    return reinterpret_cast<char*>(element) + HeaderSize();
}

void BlockMgr::Free(void* data)
{
    Element* element = HeaderOf(data);
    Block* block = element->owner;
    const bool isCurrent = block->side == currentSide;
    BlockLists& lists = isCurrent ? current : setAside;
    if (!block->listedFree)
        lists.AddFree(block);

    PoisonMemory(data, elementSize);
    element->nextFree = block->freeElements;
    block->freeElements = element;
    --inUse;
    if (--block->used > 0)
        return;

    const bool lastWithRoom = isCurrent && current.free == block && !block->nextFree;
    if (!lastWithRoom)
        FreeBlock(lists, block);
    else if (block->neverUsed == 0)
        MakeFresh(block);
}

void BlockMgr::FreeAllBlocks()
{
    FreeBlocks(current);
    FreeBlocks(setAside);
    inScratch = false;
    if (!listed)
        return;
    BlockMgr** link = &poolList;
    while (*link != this)
        link = &(*link)->nextPool;
    *link = nextPool;
    listed = false;
}

void BlockMgr::BeginScratch()
{
    if (!inScratch)
        SwapScratchLists();
}

void BlockMgr::AbortScratch()
{
    if (!inScratch)
        return;
    FreeBlocks(current);
    SwapScratchLists();
}

void BlockMgr::EndScratch()
{
    if (!inScratch)
        return;
    for (Block* block = current.all; block;) {
        Block* const next = block->next;
        if (block->used == 0)
            FreeBlock(current, block);
        block = next;
    }
    while (Block* block = setAside.free) {
        setAside.RemoveFree(block);
        current.AddFree(block);
    }
    while (Block* block = setAside.all) {
        setAside.Remove(block);
        block->side = currentSide;
        current.Add(block);
    }
    inScratch = false;
}

void BlockMgr::SwapScratchLists()
{
    std::swap(current, setAside);
    currentSide = !currentSide;
    inScratch = !inScratch;
}

BlockMgr::Element* BlockMgr::HeaderOf(void* data) const
{
    return reinterpret_cast<Element*>(static_cast<char*>(data) - HeaderSize());
}

BlockMgr::Block* BlockMgr::BlockWithRoom()
{
    while (current.free && !current.free->HasRoom())
        current.RemoveFree(current.free);
    return current.free ? current.free : AddBlock();
}

BlockMgr::Block* BlockMgr::AddBlock()
{
    EnterPoolList();
    const unsigned count = current.all ? growthCount : initialCount;
    // Guarded as by MemAllocChecked; AllocationFault has counted the element's request already.
    const std::size_t size = sizeof(Block) + 16 + count * stride;
    Block* block = EnsureMemory(size) ? static_cast<Block*>(std::malloc(size)) : nullptr;
    if (!block)
        return nullptr;
    block->count = count;
    block->side = currentSide;
    MakeFresh(block);
    current.Add(block);
    current.AddFree(block);
    return block;
}

void BlockMgr::MakeFresh(Block* block) const
{
    char* const elements = reinterpret_cast<char*>(block + 1);
    block->used = 0;
    block->neverUsed = block->count;
    block->freeElements = nullptr;
    block->nextNeverUsed = elements + 16; // the first header ends here, whatever its size
    PoisonMemory(elements, 16 + block->count * stride);
}

void BlockMgr::FreeBlock(BlockLists& lists, Block* block)
{
    if (block->listedFree)
        lists.RemoveFree(block);
    lists.Remove(block);
    inUse -= block->used;
    UnpoisonMemory(block + 1, 16 + block->count * stride);
    MemFree(block);
}

void BlockMgr::FreeBlocks(BlockLists& lists)
{
    while (lists.all)
        FreeBlock(lists, lists.all);
}

// With its first block, so that pools need no constructor to run. One that comes during an operation
// has nothing from before it.
void BlockMgr::EnterPoolList()
{
    if (listed || (kind & kOutsideScratch))
        return;
    nextPool = poolList;
    poolList = this;
    listed = true;
    if (GetScratchLevel() != 0)
        BeginScratch();
}

void* BlockMgr::OutOfMemory()
{
    EnterPoolList();
    if (inScratch)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return nullptr;
}
