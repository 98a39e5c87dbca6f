#pragma once

#include "Platform/Kernel/GlobalMemory.h"

#include <memory>
#include <span>

struct GlobalBlockFreer {
    void operator()(GlobalHandle block) const { GlobalFree(block); }
};
using OwnedBlock = std::unique_ptr<GlobalBlock, GlobalBlockFreer>;

// Filled with zeros, and fit to be given to other programs. Null without memory.
inline OwnedBlock NewSharedBlock(std::size_t size)
{
    return OwnedBlock(GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE | GMEM_ZEROINIT, size));
}

// The bytes of a block, while it exists. A null block has none.
class LockedBlock {
public:
    explicit LockedBlock(GlobalHandle block) : block(block)
    {
        if (void* const start = GlobalLock(block))
            bytes = {static_cast<uint8_t*>(start), GlobalSize(block)};
    }
    ~LockedBlock()
    {
        if (bytes.data())
            GlobalUnlock(block);
    }
    LockedBlock(const LockedBlock&) = delete;
    LockedBlock& operator=(const LockedBlock&) = delete;

    std::span<uint8_t> bytes;

private:
    const GlobalHandle block;
};
