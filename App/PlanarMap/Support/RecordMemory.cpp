/*
 * Cuts records from the newest block and threads returned ones on lists by rounded size.
 * TakeRecord prefers a waiting record and cuts a new one only when its list is empty or the size
 * has none. The first bytes of a waiting record hold the link, and the whole of it is poisoned
 * until it is taken again. Callers must give GiveRecord the size they took, as no record stores
 * its own.
 */
#include "App/PlanarMap/Support/RecordMemory.h"

#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/System/Poison.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <new>

namespace {

constexpr std::size_t kStep = 8;             // records of up to this many bytes more or less share a list
constexpr std::size_t kLargestListed = 4096; // larger ones are rare; given back they stay unused
constexpr std::size_t kFirstBlock = 16 * 1024;
constexpr std::size_t kLargestBlock = 1024 * 1024;

struct Block {
    Block* next;
    std::size_t size;
};

struct Waiting {
    Waiting* next;
};

Block* blocks = nullptr; // the newest first
char* unused = nullptr;  // the rest of the newest one
std::size_t left = 0;
Waiting* waiting[kLargestListed / kStep + 1];
int64_t inUse = 0;

std::size_t Rounded(std::size_t size)
{
    // 13 becomes 16 and 16 stays 16, so successive cuts stay on multiples of 8.
    return (size + kStep - 1) / kStep * kStep;
}

void AddBlock(std::size_t needed)
{
    // Blocks run 16 KB, 32 KB and so on up to 1 MB; a record too large for that gets a block made
    // to its measure.
    const std::size_t usual = blocks ? std::min(blocks->size * 2, kLargestBlock) : kFirstBlock;
    const std::size_t size = std::max(usual, sizeof(Block) + needed);
    Block* block = static_cast<Block*>(malloc1(size));
    *block = {blocks, size};
    blocks = block;
    unused = reinterpret_cast<char*>(block + 1);
    left = size - sizeof(Block);
    PoisonMemory(unused, left);
}

void* Cut(std::size_t size)
{
    // What is left of the older block is not cut any more; it goes back with that block.
    if (left < size)
        AddBlock(size);
    char* record = unused;
    unused += size;
    left -= size;
    return record;
}

} // namespace

void* TakeRecord(std::size_t size)
{
    size = Rounded(size);
    void* record;
    if (size <= kLargestListed && waiting[size / kStep]) {
        Waiting*& list = waiting[size / kStep];
        record = list;
        UnpoisonMemory(record, size);
        list = list->next;
    } else {
        record = Cut(size);
        UnpoisonMemory(record, size);
    }
    ++inUse;
    return record;
}

void GiveRecord(void* record, std::size_t size)
{
    size = Rounded(size);
    if (size <= kLargestListed) {
        Waiting*& list = waiting[size / kStep];
        list = new (record) Waiting{list};
    }
    PoisonMemory(record, size);
    if (--inUse == 0)
        DropRecords();
}

void* ShrinkRecord(void* record, std::size_t from, std::size_t to)
{
    if (Rounded(from) == Rounded(to))
        return record;
    // Taken before the old one is given back, so that the count cannot reach 0 and free the blocks
    // in between.
    void* smaller = TakeRecord(to);
    std::memcpy(smaller, record, to);
    GiveRecord(record, from);
    return smaller;
}

void DropRecords()
{
    while (Block* block = blocks) {
        blocks = block->next;
        UnpoisonMemory(block, block->size);
        free1(block, block->size);
    }
    std::fill(std::begin(waiting), std::end(waiting), nullptr);
    unused = nullptr;
    left = 0;
    inUse = 0;
}

int64_t RecordsInUse()
{
    return inUse;
}
