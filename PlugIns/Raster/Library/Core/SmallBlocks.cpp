/*
 * Cuts blocks from chunks of 64 KB, each chunk serving one block size. Take uses the first chunk
 * listed for the size and prefers a returned block to a fresh one; GiveBack links the block into
 * its chunk again and passes a chunk without blocks in use to Retire. Between calls, a chunk in
 * use is in its withRoom list exactly while it has room.
 */
#include "PlugIns/Raster/Library/Core/SmallBlocks.h"

#include "PlugIns/Raster/Library/Core/Memory.h"

constexpr size_t kChunkSize = 1 << 16; // bytes
constexpr int kMostSpares = 32;

struct alignas(std::max_align_t) NiSmallBlocks::Chunk {
    struct Link {
        Link* next;
    };

    std::byte* End() { return reinterpret_cast<std::byte*>(this) + kChunkSize; }
    // A rest smaller than one block counts as full. With a chunk head of 48 bytes, 127 blocks of
    // 512 fit and 464 bytes stay unused.
    bool IsFull() { return !returned && fresh + blockSize > End(); }

    void PutInto(Chunk*& list)
    {
        previous = nullptr;
        next = std::exchange(list, this);
        if (next)
            next->previous = this;
    }

    void TakeOutOf(Chunk*& list)
    {
        (previous ? previous->next : list) = next;
        if (next)
            next->previous = previous;
    }

    size_t blockSize;
    int blocksInUse = 0;
    Link* returned = nullptr;
    std::byte* fresh = reinterpret_cast<std::byte*>(this + 1); // from here on no block has ever been taken
    Chunk *next = nullptr, *previous = nullptr;
};

NiSmallBlocks::Chunk* NiSmallBlocks::NewChunk(const NiMemoryHooks& hooks, size_t blockSize)
{
    void* memory = spares;
    // The link to the next spare must be read first, because the new Chunk is built over it.
    if (memory) {
        spares = spares->next;
        --spareCount;
    } else if (!(memory = hooks.allocate(kChunkSize))) {
        return nullptr;
    }
    ++chunksInUse;
    return new (memory) Chunk{.blockSize = blockSize};
}

void* NiSmallBlocks::Take(const NiMemoryHooks& hooks, size_t size, Chunk*& from)
{
    // Rounds up: 33 bytes take 2 steps, a block of 64 from withRoom[1]. The size must lie between
    // 1 and kLargest, or the index leaves the array.
    const size_t steps = (size + kStep - 1) / kStep;
    Chunk*& list = withRoom[steps - 1];
    if (!list) {
        Chunk* const added = NewChunk(hooks, steps * kStep);
        if (!added)
            return nullptr;
        added->PutInto(list);
    }
    Chunk& chunk = *list;
    void* const block = chunk.returned ? static_cast<void*>(chunk.returned) : chunk.fresh;
    if (chunk.returned)
        chunk.returned = chunk.returned->next;
    else
        chunk.fresh += chunk.blockSize;
    ++chunk.blocksInUse;
    // A full chunk leaves the list at once, so Take can use the first one without searching.
    if (chunk.IsFull())
        chunk.TakeOutOf(list);
    from = &chunk;
    return block;
}

void NiSmallBlocks::GiveBack(const NiMemoryHooks& hooks, void* block, Chunk& to)
{
    Chunk*& list = withRoom[to.blockSize / kStep - 1];
    // Must come before the block is linked in; after that the chunk no longer looks full and would
    // stay off the list.
    if (to.IsFull())
        to.PutInto(list);
    // The link overwrites the beginning of the block, so its contents are gone from here on.
    to.returned = new (block) Chunk::Link{to.returned};
    if (--to.blocksInUse == 0) {
        to.TakeOutOf(list);
        Retire(hooks, to);
    }
}

void NiSmallBlocks::Retire(const NiMemoryHooks& hooks, Chunk& chunk)
{
    chunk.next = std::exchange(spares, &chunk);
    ++spareCount;
    --chunksInUse;
    // When no chunk is in use the limit drops to 0 and the spares are freed as well, so nothing
    // from the old hooks remains when they are replaced.
    while (spareCount > (chunksInUse > 0 ? kMostSpares : 0)) {
        --spareCount;
        hooks.free(std::exchange(spares, spares->next));
    }
}
