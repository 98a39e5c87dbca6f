#include "PlugIns/Raster/Library/Core/BlockPool.h"

constexpr size_t kChunkHead = alignof(std::max_align_t); // bytes, for the link to the chunk before
constexpr size_t kLargestChunk = INT32_MAX;

// A free block holds a link, so it is at least as large and as well aligned as one.
NiBlockPool::NiBlockPool(size_t blockSize, int firstChunkCount, int laterChunkCount)
    : blockSize((std::max(blockSize, sizeof(Link)) + alignof(Link) - 1) / alignof(Link) * alignof(Link)),
      firstChunkCount(firstChunkCount),
      laterChunkCount(laterChunkCount)
{
}

NiBlockPool::~NiBlockPool()
{
    while (chunks)
        NiFreeBytes(std::exchange(chunks, chunks->next));
}

bool NiBlockPool::Reserve(size_t count)
{
    while (leftInChunk + freeCount < count) {
        for (; leftInChunk > 0; --leftInChunk)
            Put(std::exchange(nextInChunk, nextInChunk + blockSize));
        if (!AddChunk(count - freeCount))
            return false;
    }
    return true;
}

bool NiBlockPool::AddChunk(size_t wanted)
{
    const size_t count = std::min(wanted, (kLargestChunk - kChunkHead) / blockSize);
    void* const chunk = count > 0 ? NiAllocBytes(kChunkHead + count * blockSize) : nullptr;
    if (!chunk)
        return false;
    chunks = new (chunk) Link{chunks};
    nextInChunk = static_cast<std::byte*>(chunk) + kChunkHead;
    leftInChunk = count;
    totalBlocks += count;
    return true;
}
