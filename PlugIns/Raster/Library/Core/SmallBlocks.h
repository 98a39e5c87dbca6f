#pragma once

#include <cstddef>

struct NiMemoryHooks;

// Cuts small blocks from chunks of the application's memory. Every polygon of a picture takes several, and asking the
// application for each would be a good part of the whole work.
class NiSmallBlocks {
public:
    static constexpr size_t kLargest = 512; // bytes

    struct Chunk;

    // Not cleared, and as well aligned as the chunk. Null without memory.
    void* Take(const NiMemoryHooks& hooks, size_t size, Chunk*& from);
    // With the last block every chunk goes back to the application.
    void GiveBack(const NiMemoryHooks& hooks, void* block, Chunk& to);

private:
    static constexpr size_t kStep = 32; // between the sizes of blocks

    Chunk* NewChunk(const NiMemoryHooks& hooks, size_t blockSize);
    void Retire(const NiMemoryHooks& hooks, Chunk& chunk);

    Chunk* withRoom[kLargest / kStep] = {}; // for each size of blocks, a list
    Chunk* spares = nullptr;                // without any block in use
    int spareCount = 0;
    int chunksInUse = 0;
};
