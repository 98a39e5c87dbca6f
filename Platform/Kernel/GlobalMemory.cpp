#include "Platform/Kernel/GlobalMemory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <malloc.h>
#include <new>
#include <unordered_set>

struct GlobalBlock {
    void* data = nullptr;
    size_t size = 0;
    int32_t locks = 0;
};

// Handles come back from the clipboard and from other code after they were freed.
static std::unordered_set<GlobalHandle>& LiveBlocks()
{
    static auto& blocks = *new std::unordered_set<GlobalHandle>;
    return blocks;
}

static bool IsLive(GlobalHandle block)
{
    return LiveBlocks().contains(block);
}

GlobalHandle GlobalAlloc(uint32_t flags, size_t size)
{
    const size_t room = std::max<size_t>(size, 1); // an empty block has an address too
    void* const data = flags & GMEM_ZEROINIT ? std::calloc(room, 1) : std::malloc(room);
    if (!data)
        return nullptr;
    GlobalHandle const block = new GlobalBlock{data, size};
    LiveBlocks().insert(block);
    return block;
}

// What grows will grow again: with half as much to spare, a stream that writes into a block moves it only a few times.
static void* Resized(const GlobalBlock& block, size_t size)
{
    const size_t room = malloc_usable_size(block.data);
    if (size > room)
        if (void* const data = std::realloc(block.data, std::max(size, room + room / 2)))
            return data;
    return size > block.size && size <= room ? block.data : std::realloc(block.data, std::max<size_t>(size, 1));
}

GlobalHandle GlobalReAlloc(GlobalHandle block, size_t size, uint32_t flags)
{
    if (!IsLive(block))
        return nullptr;
    if (block->locks == 0) {
        void* const data = Resized(*block, size);
        if (!data)
            return nullptr;
        block->data = data;
    } else if (size > malloc_usable_size(block->data))
        return nullptr;
    if ((flags & GMEM_ZEROINIT) && size > block->size)
        std::memset(static_cast<char*>(block->data) + block->size, 0, size - block->size);
    block->size = size;
    return block;
}

void* GlobalLock(GlobalHandle block)
{
    if (!IsLive(block))
        return nullptr;
    ++block->locks;
    return block->data;
}

void GlobalUnlock(GlobalHandle block)
{
    if (IsLive(block) && block->locks > 0)
        --block->locks;
}

size_t GlobalSize(GlobalHandle block)
{
    return IsLive(block) ? block->size : 0;
}

void GlobalFree(GlobalHandle block)
{
    if (LiveBlocks().erase(block) == 0)
        return;
    std::free(block->data);
    delete block;
}
