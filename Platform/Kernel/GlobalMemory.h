#pragma once

#include <cstddef>
#include <cstdint>

// Memory blocks that change hands: clipboard data, printer settings, streams that grow. A handle is not the address;
// a block can start with size 0 and grow later, and may move when it does.
using GlobalHandle = struct GlobalBlock*;

constexpr uint32_t GMEM_MOVEABLE = 0x2;
constexpr uint32_t GMEM_ZEROINIT = 0x40; // also for what GlobalReAlloc adds
constexpr uint32_t GMEM_DDESHARE = 0x2000, GMEM_SHARE = GMEM_DDESHARE;

// Null when there is no memory.
GlobalHandle GlobalAlloc(uint32_t flags, size_t size);
// The same handle with its content kept as far as it fits; null, and the block unchanged, when there is no memory.
GlobalHandle GlobalReAlloc(GlobalHandle block, size_t size, uint32_t flags);
// The address stays valid until as many GlobalUnlock have followed; a locked block can grow only in place.
// Null for a null handle or one that was freed.
void* GlobalLock(GlobalHandle block);
void GlobalUnlock(GlobalHandle block);
size_t GlobalSize(GlobalHandle block);
void GlobalFree(GlobalHandle block);
