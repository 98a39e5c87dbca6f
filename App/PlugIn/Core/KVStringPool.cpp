/*
 * Keeps one copy of each text, so that equal texts from one pool have equal addresses. The
 * characters lie in a KVPoolHeap and never move; the sort blocks hold pointers to them in strcmp
 * order. KVMakeUniqueStringDefault looks a text up by binary search and, if it is new, copies it
 * to the heap and inserts the pointer at the index the search gave. KVMakeUniqueString goes
 * through the host's procedure instead, which may be another one.
 */
#include "App/PlugIn/Core/KVStringPool.h"

#include "App/PlugIn/Core/KVPoolHeap.h"

#include <cstring>
#include <utility>

struct SortBlock {
    static constexpr char kTag[] = "a SortBlock";
    static constexpr int32_t kSize = 250;

    SortBlock* next;
    const char* entries[kSize];
};

// The texts in ascending order, through a chain of blocks of which all but the last are full.
struct KVStringPool : KVList<SortBlock> {
    static constexpr char kTag[] = "an KVStringPool";

    KVPoolHeap* heap = nullptr;
    int32_t stringCount = 0;
};

static const char*& KVSortedEntryAt(const KVStringPool& pool, int32_t index)
{
    SortBlock* block = pool.first;
    // Index 620 passes two blocks of 250 and ends at entry 120 of the third. Should the chain be
    // too short, the loop stops at its last block and the remainder below keeps the index within
    // it.
    for (; index >= SortBlock::kSize && KVAssert(block->next, "Bad string pool"); index -= SortBlock::kSize)
        block = block->next;
    return block->entries[index % SortBlock::kSize];
}

// The index of the first text that is not smaller.
static int32_t KVSearchSorted(const KVStringPool& pool, const char* string)
{
    int32_t low = 0;
    for (int32_t high = pool.stringCount; low < high;) {
        const int32_t middle = (low + high) / 2;
        if (std::strcmp(KVSortedEntryAt(pool, middle), string) < 0)
            low = middle + 1;
        else
            high = middle;
    }
    // With "a" and "c" in the pool, "b" gives 1 and "d" gives 2, which is the string count and so
    // no valid entry. The caller must test for that before it reads.
    return low;
}

static KVErr KVInsertSorted(KVStringPool& pool, int32_t index, const char* string)
{
    // True when each block is full, and also for an empty pool, where both sides are 0. The block
    // has to be there before the shifting, which writes one entry behind the last.
    if (pool.stringCount == pool.count * SortBlock::kSize) {
        SortBlock* block = nullptr;
        if (const KVErr error = KVNew(&block))
            return error;
        SortBlock* const last = pool.Find([](const SortBlock& each) { return !each.next; });
        pool.Insert(last ? last->next : pool.first, block);
    }
    // Each swap puts down the carried text and picks up the one that was there. Inserting "b" at 1
    // into "a", "c" writes "b" there, carries "c" on and puts it at 2.
    for (; index <= pool.stringCount; ++index)
        std::swap(string, KVSortedEntryAt(pool, index));
    ++pool.stringCount;
    return kKVNoError;
}

KVErr KVNewStringPool(KVStringPool** pool)
{
    if (const KVErr error = KVNew(pool))
        return error;
    const KVErr error = KVNewPoolHeap(&(*pool)->heap);
    // A pool without a heap is of no use, so it is freed and the caller gets null.
    if (error)
        KVFreeObject(std::exchange(*pool, nullptr));
    return error;
}

KVErr KVDisposeStringPool(KVStringPool* pool)
{
    KVDisposePoolHeap(pool->heap);
    return KVFreeList(pool);
}

KVErr KVMakeUniqueStringDefault(KVStringPool* pool, const char* string, const char** unique)
{
    pool = pool ? pool : kvCore.pool;
    *unique = string;
    // A text that lies in the heap is unique already, so its address is the answer without a
    // search.
    if (!string || KVPoolHeapContains(*pool->heap, string))
        return kKVNoError;

    const int32_t index = KVSearchSorted(*pool, string);
    if (index < pool->stringCount && std::strcmp(KVSortedEntryAt(*pool, index), string) == 0) {
        *unique = KVSortedEntryAt(*pool, index);
        return kKVNoError;
    }
    // The terminating zero is copied too, since strcmp later reads the text from the heap.
    KVErr error = KVPoolHeapCopy(*pool->heap, string, std::strlen(string) + 1, unique);
    error = error ? error : KVInsertSorted(*pool, index, *unique);
    if (error)
        *unique = nullptr;
    return error;
}

KVErr KVMakeUniqueString(KVStringPool* pool, const char* string, const char** unique)
{
    const KVErr error = kvCore.host->makeUniqueString(pool ? pool : kvCore.pool, string, unique);
    if (error)
        *unique = nullptr;
    return error;
}

const KVStringsSuite kKVStrings = {
    .AllocateStringPool =
        [](KVStringPool** pool) {
            *pool = nullptr;
            return kvCore.host->newStringPool(pool);
        },
    .FreeStringPool = [](KVStringPool* pool) { return kvCore.host->disposeStringPool(pool); },
    .MakeUniqueString = KVMakeUniqueString,
};
