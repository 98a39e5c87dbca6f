/*
 * Open addressing with linear probing finds ascending positions by hash. Add grows the table
 * before Put looks for a slot, so at least half of the slots stay free and each probe, in Find as
 * well, ends.
 */
#include "App/Art/Lists/PositionIndex.h"

#include <algorithm>
#include <utility>

constexpr uint32_t kFirstSlots = 32;

bool PositionIndex::Add(uint32_t hash)
{
    const uint32_t slotCount = slots ? mask + 1 : 0;
    // With 32 slots the 17th item gives 34 > 32, so the table doubles to 64 first.
    if (2 * (static_cast<uint32_t>(count) + 1) > slotCount && !Grow(slots ? 2 * slotCount : kFirstSlots))
        return false;
    Put({hash, count++});
    return true;
}

void PositionIndex::Clear()
{
    ReleaseBlock(std::exchange(slots, nullptr));
    count = 0;
}

bool PositionIndex::Grow(uint32_t slotCount)
{
    auto* const larger = static_cast<Slot*>(AllocateBlock(slotCount * sizeof(Slot)));
    if (!larger)
        return false;
    std::fill_n(larger, slotCount, Slot{0, -1});

    Slot* const old = std::exchange(slots, larger);
    const uint32_t oldMask = std::exchange(mask, slotCount - 1);
    if (old)
        Refill(old, oldMask);
    ReleaseBlock(old);
    return true;
}

// Positions of one hash stay in order: a run of used slots is read from its beginning, which may lie
// before the end of the array.
void PositionIndex::Refill(const Slot* old, uint32_t oldMask)
{
    // Starting at a free slot, no run is cut at the wrap, and Put meets equal hashes in ascending
    // order again.
    uint32_t first = 0;
    while (old[first].position >= 0)
        ++first;
    for (uint32_t i = 0; i <= oldMask; ++i) {
        const Slot& slot = old[(first + i) & oldMask];
        if (slot.position >= 0)
            Put(slot);
    }
}

void PositionIndex::Put(const Slot& slot)
{
    uint32_t i = slot.hash & mask;
    while (slots[i].position >= 0)
        i = (i + 1) & mask;
    slots[i] = slot;
}
