/*
 * Serves blocks from pools by size class or from the heap, each behind a header that records its
 * size and origin. Release reads only that header, so a block finds its way back whatever
 * PoolsEnabled says by then. Heap blocks made while a scratch level is open are also entered in
 * the scratch list and leave it on release. MemAllocChecked and MemFree lie beneath this and deal
 * in plain memory without a header, so the two pairs must not be mixed.
 */
#include "App/System/Allocation.h"

#include "App/System/AllocationFault.h"
#include "App/System/BlockMgr.h"
#include "App/System/Failure.h"
#include "App/System/Poison.h"
#include "App/System/ScratchList.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <malloc.h>
#include <memory>
#include <sys/mman.h>

int PoolsEnabled = 0;

constexpr std::size_t kLargestPooled = 192;

// The first number is the block size. The order must agree with kClassOfSixteens, and the last
// size with kLargestPooled.
static constinit BlockMgr SizeClassPools[] = {
    {16, 200, 1000, BlockMgr::kLargeHeaders}, {32, 200, 1000, BlockMgr::kLargeHeaders},
    {48, 100, 1000, BlockMgr::kLargeHeaders}, {64, 100, 500, BlockMgr::kLargeHeaders},
    {96, 50, 100, BlockMgr::kLargeHeaders},   {128, 50, 100, BlockMgr::kLargeHeaders},
    {160, 50, 100, BlockMgr::kLargeHeaders},  {192, 50, 100, BlockMgr::kLargeHeaders},
};

static BlockMgr& PoolOf(std::size_t size)
{
    // Size 70 gives (70 - 1) / 16 = 4, class 4, a block of 96; size 97 gives 6, class 5, a block
    // of 128. Size 0 would wrap around, so AllocateBlock sends it to the heap.
    static constexpr uint8_t kClassOfSixteens[] = {0, 1, 2, 3, 4, 4, 5, 5, 6, 6, 7, 7};
    return SizeClassPools[kClassOfSixteens[(size - 1) / 16]];
}

static void* AllocatePooled(std::size_t size)
{
    BlockMgr& pool = PoolOf(size);
    void* block = pool.Alloc();
    if (!block)
        return nullptr;
    BlockHeader* header = BlockHeader::Of(block);
    // The size asked for, not the block's: ReleaseBlock finds the pool again by it.
    header->size = size;
    header->isElement = 1;
    // Marks the unused tail, 26 bytes for a size of 70 in a block of 96.
    PoisonMemory(static_cast<char*>(block) + size, pool.ElementSize() - size);
    return block;
}

static void* AllocateOnHeap(std::size_t size)
{
    // Taken before the memory, so that nothing can fail once the block exists.
    TrackingNode* node = GetScratchLevel() != 0 ? NewTrackingNode() : nullptr;
    // Keeps the sum with the header from overflowing.
    const bool fits = size <= SIZE_MAX / 2 - sizeof(BlockHeader);
    auto* header = static_cast<BlockHeader*>(fits ? MemAllocChecked(sizeof(BlockHeader) + size) : nullptr);
    if (!header) {
        if (!node)
            return nullptr;
        // Inside a scratch level, running out of memory raises a failure instead of returning
        // null. The node goes back first, and the code below relies on RaiseFailure not returning.
        FreeTrackingNode(node);
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    }
    *header = {node, size, 0};
    if (node)
        EnterScratchList(node, header);
    return header->Block();
}

void* AllocateBlock(std::size_t size)
{
    return PoolsEnabled && size >= 1 && size <= kLargestPooled ? AllocatePooled(size) : AllocateOnHeap(size);
}

void ReleaseBlock(void* block)
{
    if (!block)
        return;
    BlockHeader* header = BlockHeader::Of(block);
    if (header->isElement) {
        PoolOf(header->size).Free(block);
        return;
    }
    // Must come before the memory is freed, or the scratch list would still point to it.
    if (header->owner)
        LeaveScratchList(static_cast<TrackingNode*>(header->owner));
    MemFree(header);
}

std::size_t GetBlockSize(const void* block)
{
    return block ? BlockHeader::Of(block)->size : 0;
}

constexpr std::size_t kMegabyte = 1 << 20;
constexpr std::size_t kMappedAlone = 32 * kMegabyte; // blocks from this size on do not come from the heap

// Large arrays come and go all the time. As it is set at first, the heap returns their pages to the system each
// time and waits for cleared ones afterwards, which can take longer than the work on them.
[[maybe_unused]] static const bool heapKeepsItsPages =
    mallopt(M_MMAP_THRESHOLD, kMappedAlone) && mallopt(M_TRIM_THRESHOLD, 256 * kMegabyte);

// The pixels of a large picture would be fetched from the system in tens of thousands of small pages.
static void AskForLargePages(void* block, std::size_t size)
{
    constexpr std::size_t kLargePage = 2 * kMegabyte;
    // Moves the start up to a 2 MB boundary and shortens the size to match. A block of 33 MB that
    // starts 1 MB before a boundary keeps 32 MB, or 16 large pages. The caller's pointer is not
    // changed.
    if (std::align(kLargePage, kLargePage, block, size))
        madvise(block, size / kLargePage * kLargePage, MADV_HUGEPAGE);
}

void* MemAllocChecked(std::size_t size)
{
    if (AllocationFault::Strikes() || !EnsureMemory(size))
        return nullptr;
    void* const block = std::malloc(size);
    if (block && size >= kMappedAlone)
        AskForLargePages(block, size);
    return block;
}

int MemFree(void* block)
{
    std::free(block);
    return 0;
}

void* PlanarMapAlloc(std::size_t size)
{
    return AllocateBlock(size);
}

void* PlanarMapRealloc(void* block, std::size_t size)
{
    if (!block)
        return PlanarMapAlloc(size);
    if (size == 0) {
        PlanarMapFree(block);
        return nullptr;
    }
    void* moved = AllocateBlock(size);
    // The old block is still whole and still the caller's.
    if (!moved)
        return nullptr;
    // Growing from 40 to 100 bytes copies 40; shrinking copies only what fits.
    std::memcpy(moved, block, std::min(GetBlockSize(block), size));
    ReleaseBlock(block);
    return moved;
}

void PlanarMapFree(void* block)
{
    ReleaseBlock(block);
}
