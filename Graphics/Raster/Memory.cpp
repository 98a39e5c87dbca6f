/*
 * Gets blocks from the client's procs and puts a header in front of each that holds its size and
 * its number of owners. Callers see only the address behind the header, so the functions that take
 * a block need one that PVXNewPtr returned.
 */
#include "Graphics/Raster/Memory.h"

#include <algorithm>
#include <cstring>

namespace {

// Stands in front of every block; 16 bytes keep the client's alignment.
struct BlockHeader {
    uint64_t size;
    uint64_t owners;
};
static_assert(sizeof(BlockHeader) == 16);

BlockHeader* HeaderOf(const void* block)
{
    return static_cast<BlockHeader*>(const_cast<void*>(block)) - 1;
}

} // namespace

void* PVXNewPtr(const PVXMemRecord* memory, size_t size)
{
    // Keeps the size with its header within alloc's 32 bits.
    if (size > UINT32_MAX - sizeof(BlockHeader))
        return nullptr;
    auto* header = static_cast<BlockHeader*>(memory->alloc(uint32_t(size + sizeof(BlockHeader)), memory->clientData));
    if (!header)
        return nullptr;
    *header = {size, 1};
    return header + 1;
}

void PVXDeletePtr(const PVXMemRecord* memory, void* block)
{
    if (block && --HeaderOf(block)->owners == 0)
        memory->free(HeaderOf(block), memory->clientData);
}

bool PVXResizePtr(const PVXMemRecord* memory, void*& block, size_t newSize)
{
    // The new block comes first, so a refusal leaves the old one whole.
    void* larger = PVXNewPtr(memory, newSize);
    if (!larger)
        return false;
    if (block)
        std::memcpy(larger, block, std::min(PVXPtrSize(block), newSize));
    PVXDeletePtr(memory, block);
    block = larger;
    return true;
}

size_t PVXPtrSize(const void* block)
{
    return block ? HeaderOf(block)->size : 0;
}

void PVXSharePtr(void* block)
{
    // The block must not be null here.
    ++HeaderOf(block)->owners;
}

bool PVXPtrIsShared(const void* block)
{
    return block && HeaderOf(block)->owners > 1;
}
