/*
 * Copies texts into fixed blocks and chains a new block when none has room, so that a text's
 * address stays valid until KVDisposePoolHeap.
 */
#include "App/PlugIn/Core/KVPoolHeap.h"

#include <cstring>
#include <functional>

KVErr KVNewPoolHeap(KVPoolHeap** heap)
{
    return KVNew(heap);
}

KVErr KVDisposePoolHeap(KVPoolHeap* heap)
{
    return KVFreeList(heap);
}

KVErr KVPoolHeapCopy(KVPoolHeap& heap, const char* data, size_t size, const char** copy)
{
    *copy = nullptr;
    // A copy never spans two blocks, so 30000 bytes are the most that one call can take.
    if (!KVAssert(size <= PoolHeapBlock::kSize, "Pool data too big"))
        return KVRaise(KVErrOutOfMemory);
    // The search goes by free room: with 29990 bytes used, a text of 20 opens a new block, yet a
    // later one of 8 still goes into the old.
    PoolHeapBlock* block = heap.Find([&](const PoolHeapBlock& each) { return each.used + size <= each.kSize; });
    if (!block) {
        if (const KVErr error = KVNew(&block))
            return error;
        heap.AddFirst(block);
    }
    *copy = static_cast<char*>(std::memcpy(block->data + block->used, data, size));
    block->used += size;
    return kKVNoError;
}

bool KVPoolHeapContains(const KVPoolHeap& heap, const char* pointer)
{
    return heap.Find([&](const PoolHeapBlock& block) {
        // std::less orders pointers into unrelated blocks, for which a plain < promises nothing;
        // the end is that of the used bytes, not of the block.
        return !std::less()(pointer, +block.data) && std::less()(pointer, block.data + block.used);
    });
}
