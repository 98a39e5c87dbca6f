#pragma once

#include <cstddef>
#include <cstdint>

// In front of every block of the allocator.
struct alignas(16) BlockHeader {
    static BlockHeader* Of(const void* block) { return static_cast<BlockHeader*>(const_cast<void*>(block)) - 1; }
    void* Block() { return this + 1; }

    void* owner;               // the tracking node of a heap block, or null; of an element it is the pool's
    std::size_t size : 63;     // as requested
    std::size_t isElement : 1; // of a size-class pool
};

// A heap block that the running operation allocated and that goes with it when it fails.
struct TrackingNode {
    TrackingNode* previous;
    TrackingNode* next;
    BlockHeader* header;
    uint32_t operation;
};

// Raises kFailOutOfMemory when there is none.
TrackingNode* NewTrackingNode();
void FreeTrackingNode(TrackingNode* node);

void EnterScratchList(TrackingNode* node, BlockHeader* header);
// Takes the block off the list and frees its node.
void LeaveScratchList(TrackingNode* node);
