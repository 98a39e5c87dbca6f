#pragma once

#include "Fonts/FontTrap.h"

#include <algorithm>
#include <span>
#include <vector>

// Where the outline crosses the centre line of one row or column: at an on crossing a clockwise contour begins to
// cover it. Each is the first pixel whose centre is at or after the place. The first slot counts the on crossings,
// which follow it; the last counts the off crossings, which go before it.
class CrossingList {
public:
    CrossingList(int16_t* slots, int32_t capacity) : slots(slots), capacity(capacity) {}

    std::span<int16_t> On() const { return {slots + 1, size_t(OnCount())}; }
    std::span<int16_t> Off() const { return {slots + capacity + 1 - OffCount(), size_t(OffCount())}; }

    // Both stay in ascending order.
    void Add(bool isOn, int32_t pixel) const
    {
        if (OnCount() + OffCount() == capacity)
            RaiseFontError(kTooManyVectors);
        int16_t* slot;
        if (isOn) {
            for (slot = slots + ++OnCount(); slot > slots + 1 && slot[-1] > pixel; --slot)
                slot[0] = slot[-1];
        } else {
            for (slot = slots + capacity + 1 - ++OffCount(); slot < slots + capacity && slot[1] < pixel; ++slot)
                slot[0] = slot[1];
        }
        *slot = static_cast<int16_t>(pixel);
    }

    int CountCrossingsAt(int32_t pixel) const
    {
        return std::ranges::binary_search(On(), pixel) + std::ranges::binary_search(Off(), pixel);
    }

private:
    int16_t& OnCount() const { return slots[0]; }
    int16_t& OffCount() const { return slots[capacity + 1]; }

    int16_t* slots;
    int32_t capacity;
};

// The lists of the rows or of the columns from `first` up to, not including, `end`.
class CrossingTable {
public:
    void SetUpCrossingLists(int32_t firstLine, int32_t endLine, int32_t listCapacity)
    {
        first = firstLine;
        end = endLine;
        capacity = listCapacity + kSpareCrossings;
        slots.assign(size_t(end - first) * (capacity + 2), 0);
    }

    bool Has(int32_t line) const { return line >= first && line < end; }
    CrossingList operator[](int32_t line) { return {&slots[size_t(line - first) * (capacity + 2)], capacity}; }

    int32_t first = 0, end = 0;

private:
    // A spike that runs along a centre line and back crosses it twice more than its turns foretell.
    static constexpr int32_t kSpareCrossings = 2;

    int32_t capacity = 0;
    std::vector<int16_t> slots;
};
