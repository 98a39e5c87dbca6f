/*
 * Gives out memory with a head in front of each block, recording its size and, for a small one,
 * the chunk it was cut from. Resizing and freeing read that head to choose between the hooks and
 * the small-block store, and the totals are kept from the sizes in it. Hooks, store and totals are
 * one set for the whole program.
 */
#include "PlugIns/Raster/Library/Core/Memory.h"

#include "PlugIns/Raster/Library/Core/SmallBlocks.h"

#include <algorithm>
#include <cinttypes>
#include <cstdlib>
#include <cstring>
#include <ctime>

namespace {

// Lies before every block, which stays as well aligned as the hook made it.
struct alignas(std::max_align_t) BlockHead {
    size_t size;
    NiSmallBlocks::Chunk* chunk; // null for a block of the application
};

// Keeps head and block together within PTRDIFF_MAX, so adding the head to an accepted size cannot
// wrap.
constexpr size_t kLargestBlock = PTRDIFF_MAX - sizeof(BlockHead);

NiMemoryHooks hooks = {std::malloc, std::realloc, std::free};
NiSmallBlocks smallBlocks;
NiMemoryTotals totals;

BlockHead* HeadOf(void* block)
{
    return static_cast<BlockHead*>(block) - 1;
}

// Null passes through with the totals untouched. A resize from 100 to 150 bytes comes with
// sizeBefore 100 and adds 50; the head's own bytes are not counted.
void* CountIn(void* memory, const BlockHead& head, size_t sizeBefore = 0)
{
    if (!memory)
        return nullptr;
    totals.current += int64_t(head.size) - int64_t(sizeBefore);
    totals.peak = std::max(totals.peak, totals.current);
    return new (memory) BlockHead(head) + 1;
}

} // namespace

NiMemoryHooks NfSetMemoryHooks(const NiMemoryHooks& newHooks)
{
    return std::exchange(hooks, newHooks);
}

NiMemoryTotals& NiMemoryInUse()
{
    return totals;
}

void* NiAllocBytes(size_t size)
{
    if (size > kLargestBlock)
        return nullptr;
    const size_t withHead = sizeof(BlockHead) + size;
    BlockHead head = {size, nullptr};
    // The limit covers the head too: with one of 16 bytes, 496 is the largest size that comes from
    // a chunk. Take fills in head.chunk, so the head can be written only afterwards.
    void* const memory = hooks.areForLargeBlocks && withHead <= NiSmallBlocks::kLargest
                             ? smallBlocks.Take(hooks, withHead, head.chunk)
                             : hooks.allocate(withHead);
    return CountIn(memory, head);
}

void* NiReallocBytes(void* block, size_t size)
{
    if (!block || size > kLargestBlock)
        return nullptr;
    // A copy, since the reallocate hook may release the memory this head lies in.
    const BlockHead before = *HeadOf(block);
    if (!before.chunk)
        return CountIn(hooks.reallocate(HeadOf(block), sizeof(BlockHead) + size), {size, nullptr}, before.size);
    // A block from a chunk cannot grow in place. The old one is freed only after the copy, so both
    // count toward the peak for a moment.
    void* const moved = NiAllocBytes(size);
    if (moved) {
        std::memcpy(moved, block, std::min(size, before.size));
        NiFreeBytes(block);
    }
    return moved;
}

void NiFreeBytes(void* block)
{
    if (!block)
        return;
    BlockHead* const head = HeadOf(block);
    totals.current -= int64_t(head->size);
    if (head->chunk)
        smallBlocks.GiveBack(hooks, head, *head->chunk);
    else
        hooks.free(head);
}

void NiTimerReport(const char* label)
{
    if (!NiDebugLog)
        return;
    // Set by the first call that gets this far, so that report shows about 0; clock() counts
    // processor time, not time on the wall.
    static const std::clock_t start = std::clock();
    std::fprintf(NiDebugLog, "%7.2f secs: %8" PRId64 " curr, %8" PRId64 " high%s%s\n",
                 double(std::clock() - start) / CLOCKS_PER_SEC, totals.current, totals.peak, label ? ",  " : "",
                 label ? label : "");
}

NiText NiCopyText(std::string_view text)
{
    NiText copy(static_cast<char*>(NiAllocBytes(text.size() + 1)));
    if (copy)
        *std::ranges::copy(text, copy.get()).out = '\0';
    return copy;
}
