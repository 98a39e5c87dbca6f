#include "App/System/BlockMgr.h"

#include "App/System/Allocation.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "App/System/Poison.h"

#include <algorithm>
#include <cstdlib>

// The header in front of an element.
struct BlockMgr::Element {
    // Addresses are even, so the lowest bit tells the two apart.
    static constexpr uint32_t kInUse = 1;

    struct Use {
        uint32_t offset;    // from its block, plus kInUse
        uint32_t operation; // that allocated it, or 0
    };

    Block* Owner() { return reinterpret_cast<Block*>(reinterpret_cast<char*>(this) - (use.offset - kInUse)); }
    bool BelongsTo(uint32_t operation) const { return (use.offset & kInUse) && use.operation == operation; }

    union {
        Use use;
        Element* nextFree; // while it is not in use
    };
};

struct alignas(16) BlockMgr::Block {
    bool HasRoom() const { return neverUsed || freeElements; }
    char* FirstData()
    {
        return reinterpret_cast<char*>(this + 1) + 16;
    } // the first header ends here, whatever its size

    Block* next;
    Block* previous;
    Block* nextFree;
    Block* previousFree;
    Element* freeElements; // the one freed last comes first
    char* nextNeverUsed;   // the data of the next element to hand out in sequence
    unsigned count;
    unsigned used;
    unsigned neverUsed;
    uint32_t latestOperation; // of all that have allocated in it
    bool listedFree;          // on the list of blocks that may have free elements
};

static BlockMgr* poolList = nullptr;

void FreeElementsOfOperation(uint32_t operation)
{
    for (BlockMgr* pool = poolList; pool; pool = pool->nextPool)
        pool->FreeElementsOf(operation);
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
    const uint32_t operation = kind & kOutsideScratch ? 0 : RunningOperation();
    Block* block = blocks.free;
    if (const bool isRefused = AllocationFault::Strikes(); isRefused || !block || !block->HasRoom()) [[unlikely]] {
        block = isRefused ? nullptr : BlockWithRoom();
        if (!block && operation != 0)
            RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
        if (!block)
            return nullptr;
    }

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
    const auto offset = static_cast<uint32_t>(reinterpret_cast<char*>(element) - reinterpret_cast<char*>(block));
    element->use = {offset + Element::kInUse, operation};
    block->latestOperation = std::max(block->latestOperation, operation);
    ++block->used;
    ++inUse;
    return reinterpret_cast<char*>(element) + HeaderSize();
}

void BlockMgr::Free(void* data)
{
    Element* element = HeaderOf(data);
    Block* block = element->Owner();
    if (!block->listedFree)
        blocks.AddFree(block);

    PoisonMemory(data, elementSize);
    element->nextFree = block->freeElements;
    block->freeElements = element;
    --inUse;
    if (--block->used > 0)
        return;

    const bool lastWithRoom = blocks.free == block && !block->nextFree;
    if (!lastWithRoom)
        FreeBlock(block);
    else if (block->neverUsed == 0)
        MakeFresh(block);
}

void BlockMgr::FreeAllBlocks()
{
    while (blocks.all)
        FreeBlock(blocks.all);
    if (!listed)
        return;
    BlockMgr** link = &poolList;
    while (*link != this)
        link = &(*link)->nextPool;
    *link = nextPool;
    listed = false;
}

void BlockMgr::FreeElementsOf(uint32_t operation)
{
    for (Block *block = blocks.all, *next; block; block = next) {
        next = block->next;
        if (block->latestOperation < operation)
            continue;
        char* data = block->FirstData();
        // The block may go with its last element, so the walk ends there.
        for (unsigned unseen = block->used; unseen > 0; data += stride) {
            const Element& element = *HeaderOf(data);
            unseen -= element.use.offset & Element::kInUse;
            if (element.BelongsTo(operation))
                Free(data);
        }
    }
}

BlockMgr::Element* BlockMgr::HeaderOf(void* data) const
{
    return reinterpret_cast<Element*>(static_cast<char*>(data) - HeaderSize());
}

BlockMgr::Block* BlockMgr::BlockWithRoom()
{
    while (blocks.free && !blocks.free->HasRoom())
        blocks.RemoveFree(blocks.free);
    return blocks.free ? blocks.free : AddBlock();
}

BlockMgr::Block* BlockMgr::AddBlock()
{
    EnterPoolList();
    const unsigned count = blocks.all ? growthCount : initialCount;
    // Guarded as by MemAllocChecked; AllocationFault has counted the element's request already.
    const std::size_t size = sizeof(Block) + 16 + count * stride;
    Block* block = EnsureMemory(size) ? static_cast<Block*>(std::malloc(size)) : nullptr;
    if (!block)
        return nullptr;
    block->count = count;
    block->latestOperation = 0;
    MakeFresh(block);
    blocks.Add(block);
    blocks.AddFree(block);
    return block;
}

void BlockMgr::MakeFresh(Block* block) const
{
    block->used = 0;
    block->neverUsed = block->count;
    block->freeElements = nullptr;
    block->nextNeverUsed = block->FirstData();
    PoisonMemory(block + 1, 16 + block->count * stride);
}

void BlockMgr::FreeBlock(Block* block)
{
    if (block->listedFree)
        blocks.RemoveFree(block);
    blocks.Remove(block);
    inUse -= block->used;
    UnpoisonMemory(block + 1, 16 + block->count * stride);
    MemFree(block);
}

// With its first block, so that pools need no constructor to run.
void BlockMgr::EnterPoolList()
{
    if (listed || (kind & kOutsideScratch))
        return;
    nextPool = poolList;
    poolList = this;
    listed = true;
}
