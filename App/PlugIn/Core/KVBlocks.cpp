/*
 * Allocates, resizes and frees memory through the host's procedures and counts the blocks in use.
 * While debugging is on, a header in front of each block links it into a list and a hash index,
 * and callers get the address behind it. Admit and Dismiss convert between the two addresses and
 * keep the books, so memory passes through them on its way in and out. Records and plain blocks
 * use separate host procedures and must be freed by the matching one.
 */
#include "App/PlugIn/Core/KVBlocks.h"

#include <cstring>
#include <limits>

namespace {

// The alignment makes the header's size a multiple of 16, so the block behind it is as well
// aligned to 16 as the host's memory.
struct alignas(16) DebugHeader {
    const char* name;
    DebugHeader* older;
    DebugHeader* newer;
    DebugHeader* nextInBucket;
};

// The headers, newest first, with an index by address: whether a block is one of ours is known without touching it,
// and without a walk.
class DebugList {
public:
    DebugHeader* Newest() const { return newest; }

    void Link(DebugHeader* header, const char* name)
    {
        // A reference to the bucket's head: its old value goes into nextInBucket before the head
        // is overwritten below.
        DebugHeader*& bucket = BucketOf(header);
        *header = {name, newest, nullptr, bucket};
        if (newest)
            newest->newer = header;
        newest = bucket = header;
    }

    bool Unlink(DebugHeader* header)
    {
        // Walks the links rather than the headers, so removing the first entry needs no special
        // case. The given header is compared by address and read only once it has been found.
        DebugHeader** link = &BucketOf(header);
        while (*link && *link != header)
            link = &(*link)->nextInBucket;
        if (!KVAssert(*link, "bad block"))
            return false;
        *link = header->nextInBucket;
        (header->newer ? header->newer->older : newest) = header->older;
        if (header->older)
            header->older->newer = header->newer;
        return true;
    }

private:
    static constexpr int kBucketBits = 18;

    DebugHeader*& BucketOf(const DebugHeader* header)
    {
        constexpr uint64_t kGoldenRatio = 0x9E3779B97F4A7C15;
        // The product's top 18 bits choose the bucket, an index from 0 to 262143.
        return buckets[reinterpret_cast<uintptr_t>(header) * kGoldenRatio >> (64 - kBucketBits)];
    }

    DebugHeader* newest = nullptr;
    DebugHeader* buckets[1 << kBucketBits] = {};
};

constexpr int32_t kHeaderSize = sizeof(DebugHeader);
constexpr char kBadSize[] = "Block size out of range";

// Changes only while no block is in use, because blocks with and without a header cannot be told
// apart later.
bool isDebugging = false;
int32_t blockCount = 0;
DebugList debugList;

DebugHeader* HeaderOf(void* block)
{
    return static_cast<DebugHeader*>(block) - 1;
}

void* BlockOf(DebugHeader* header)
{
    return header ? header + 1 : nullptr;
}

// With the header, if there is one; negative when that is more than the host can be asked for.
int32_t GrossSize(int32_t size)
{
    if (!isDebugging)
        return size;
    // Subtracts on the limit's side so that the sum cannot overflow. With a header of 32 bytes,
    // 2147483615 is the largest size that passes and 2147483616 gives -1.
    return size > std::numeric_limits<int32_t>::max() - kHeaderSize ? -1 : size + kHeaderSize;
}

// Takes what the host gave into the books.
void* Admit(void* memory, const char* debugName)
{
    ++blockCount;
    if (!isDebugging)
        return memory;
    debugList.Link(static_cast<DebugHeader*>(memory), debugName);
    return BlockOf(static_cast<DebugHeader*>(memory));
}

// Takes the block out of the books and answers what the host gave; null for a block that is not ours.
void* Dismiss(void* block)
{
    if (isDebugging && !debugList.Unlink(HeaderOf(block)))
        return nullptr;
    --blockCount;
    return isDebugging ? HeaderOf(block) : block;
}

KVErr KVAllocateWithProc(void* (*allocate)(int32_t, void*), int32_t size, const char* debugName, void** block)
{
    *block = nullptr;
    // A size of 0 is passed on to the host; a negative one never reaches it and ends as out of
    // memory.
    const bool isPossible = KVAssert(size >= 0, kBadSize) && GrossSize(size) >= 0;
    void* const memory = isPossible ? allocate(GrossSize(size), kvCore.host->hostData) : nullptr;
    if (!memory)
        return KVRaise(KVErrOutOfMemory);
    *block = Admit(memory, debugName);
    return kKVNoError;
}

KVErr KVFreeWithProc(void (*release)(void*, void*), void* block)
{
    // Null is accepted, and a block the debug list does not know is not handed to the host; both
    // still answer no error.
    if (void* const memory = block ? Dismiss(block) : nullptr)
        release(memory, kvCore.host->hostData);
    return kKVNoError;
}

// After a failure the block is as it was.
KVErr KVReallocateWithProc(void* (*reallocate)(void*, int32_t, void*), void* block, int32_t newSize,
                           const char* debugName, void** result)
{
    *result = nullptr;
    // A negative size, or 0 without a block, hands the block back unchanged and answers no error.
    if (!KVAssert(newSize > 0 || (block && newSize == 0), kBadSize)) {
        *result = block;
        return kKVNoError;
    }
    // Leaves the books before the host is asked, since moving the memory would leave neighbours in
    // the list pointing at the old place.
    void* const old = block ? Dismiss(block) : nullptr;
    if (block && !old)
        return KVRaise(KVErrOutOfMemory);
    // Resizing to 0 frees the block, and *result stays null.
    if (newSize == 0) {
        reallocate(old, 0, kvCore.host->hostData);
        return kKVNoError;
    }
    if (void* const memory =
            GrossSize(newSize) < 0 ? nullptr : reallocate(old, GrossSize(newSize), kvCore.host->hostData)) {
        *result = Admit(memory, debugName);
        return kKVNoError;
    }
    // Puts the untouched block back under its old name, which unlinking has left in the header. It
    // now counts as the newest, and *result stays null although the block is still valid.
    if (old)
        Admit(old, isDebugging ? HeaderOf(block)->name : nullptr);
    return KVRaise(KVErrOutOfMemory);
}

template<class Value, class Query>
KVErr AnswerWhileDebugging(Value* answer, Query query)
{
    *answer = isDebugging ? query() : nullptr;
    // The query does not run while debugging is off, when there would be no header to read.
    return isDebugging ? kKVNoError : KVRaise(KVErrNoBlockDebug);
}

} // namespace

KVErr KVAllocateObject(int32_t size, const char* tag, void** record)
{
    const KVErr error = KVAllocateWithProc(kvCore.host->allocateRecord, size, tag, record);
    // Cleared so that a new record starts with null pointers and zero counts.
    if (!error)
        std::memset(*record, 0, size);
    return error;
}

KVErr KVFreeObject(void* record)
{
    return KVFreeWithProc(kvCore.host->freeRecord, record);
}

const KVBlocksSuite kKVBlocks = {
    .AllocateBlock =
        [](int32_t size, const char* debugName, void** block) {
            return KVAllocateWithProc(kvCore.host->allocateBlock, size, debugName, block);
        },
    .FreeBlock = [](void* block) { return KVFreeWithProc(kvCore.host->freeBlock, block); },
    .ReallocateBlock =
        [](void* block, int32_t newSize, const char* debugName, void** result) {
            return KVReallocateWithProc(kvCore.host->reallocateBlock, block, newSize, debugName, result);
        },
};

const KVBlockDebugSuite kKVBlockDebug = {
    .GetDebug =
        [](int32_t* isOn) {
            *isOn = isDebugging;
            return kKVNoError;
        },
    .SetDebug =
        [](int32_t isOn) {
            if (blockCount > 0)
                return KVRaise(KVErrNotNow);
            isDebugging = isOn;
            return kKVNoError;
        },
    .GetFirstBlock =
        [](void** block) { return AnswerWhileDebugging(block, [] { return BlockOf(debugList.Newest()); }); },
    .GetNextBlock =
        [](void* block, void** next) {
            // Goes from newer to older and answers null after the oldest block.
            return AnswerWhileDebugging(next, [&] { return BlockOf(HeaderOf(block)->older); });
        },
    .GetBlockDebugName =
        [](void* block, const char** name) {
            return AnswerWhileDebugging(name, [&] { return HeaderOf(block)->name; });
        },
};
