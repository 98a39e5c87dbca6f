#pragma once

#include "PlugIns/Raster/Library/Core/Object.h"

#include <algorithm>

// Blocks of one size, cut from chunks that go back only with the whole pool.
class NiBlockPool : public NiObject {
public:
    NiBlockPool(size_t blockSize, int firstChunkCount, int laterChunkCount);
    NiBlockPool(const NiBlockPool&) = delete;
    ~NiBlockPool();

    // Not cleared; null without memory.
    void* NiBlockGet()
    {
        if (leftInChunk == 0 && freeList) {
            --freeCount;
            return std::exchange(freeList, freeList->next);
        }
        if (leftInChunk == 0 && !AddChunk(std::max(chunks ? laterChunkCount : firstChunkCount, 0)))
            return nullptr;
        --leftInChunk;
        return std::exchange(nextInChunk, nextInChunk + blockSize);
    }

    // So that as many can be got without memory. False if there is none.
    bool Reserve(size_t count);

    void Put(void* block)
    {
        freeList = new (block) Link{freeList};
        ++freeCount;
    }

    size_t BlockSize() const { return blockSize; }
    size_t TotalBlocks() const { return totalBlocks; }
    size_t BlocksInUse() const { return totalBlocks - leftInChunk - freeCount; }

private:
    struct Link {
        Link* next;
    };

    bool AddChunk(size_t wanted);

    size_t blockSize;
    int firstChunkCount;
    int laterChunkCount;
    size_t totalBlocks = 0;
    size_t freeCount = 0;
    size_t leftInChunk = 0;
    std::byte* nextInChunk = nullptr;
    Link* freeList = nullptr;
    Link* chunks = nullptr;
};

inline NiBlockPool* NiBlockPoolNew(size_t blockSize, int firstChunkCount, int laterChunkCount)
{
    return NiObjectNew<NiBlockPool>(blockSize, firstChunkCount, laterChunkCount);
}

// A pool of one type. Values still out when it goes are freed without being destroyed.
template<class T>
class NiPool : private NiBlockPool {
public:
    NiPool(int firstChunkCount, int laterChunkCount) : NiBlockPool(sizeof(T), firstChunkCount, laterChunkCount) {}

    template<class... Arguments>
    T* New(Arguments&&... arguments)
    {
        void* block = NiBlockGet();
        return block ? new (block) T(std::forward<Arguments>(arguments)...) : nullptr;
    }

    void Delete(T* value)
    {
        value->~T();
        Put(value);
    }

    using NiBlockPool::BlocksInUse;
    using NiBlockPool::Reserve;
};
