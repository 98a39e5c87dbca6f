#pragma once

#include "App/System/Allocation.h"

#include <cstdint>

// The positions of a list's items, to be found by the hashes of the items. They are added in order.
class PositionIndex {
public:
    PositionIndex() = default;
    PositionIndex(const PositionIndex&) = delete;
    PositionIndex& operator=(const PositionIndex&) = delete;
    ~PositionIndex() { Clear(); }

    int32_t Count() const { return count; }
    bool Add(uint32_t hash); // of the item at position Count(); false without memory
    void Clear();

    // The first position with the hash whose item is the right one; -1 without one.
    template<class IsRight>
    int32_t Find(uint32_t hash, IsRight isRight) const
    {
        if (count == 0)
            return -1;
        for (uint32_t i = hash & mask; slots[i].position >= 0; i = (i + 1) & mask)
            if (slots[i].hash == hash && isRight(slots[i].position))
                return slots[i].position;
        return -1;
    }

private:
    struct Slot {
        uint32_t hash;
        int32_t position; // -1 in a free slot
    };

    bool Grow(uint32_t slotCount);
    void Refill(const Slot* old, uint32_t oldMask);
    void Put(const Slot& slot);

    Slot* slots = nullptr; // a power of two, at most half of them used
    uint32_t mask = 0;
    int32_t count = 0;
};
