#pragma once

#include "App/System/Allocation.h"
#include "App/System/ItemOrder.h"

#include <cstdint>
#include <utility>

// A binary heap whose items are addressed by stable handles, so that a queued item can be taken out
// again. The top is the item that comes first by the comparison that each call brings along:
// compare(a, b) answers an ItemOrder. Items that compare equal never move past each other.
template<class Item>
class SweepHeap {
public:
    // Holds up to `size` items at a time, none at all when there is no memory for them.
    explicit SweepHeap(int32_t size);
    SweepHeap(const SweepHeap&) = delete;
    SweepHeap& operator=(const SweepHeap&) = delete;
    ~SweepHeap();

    bool IsEmpty() const { return count == 0; }
    int32_t Count() const { return count; }
    // The handle of the first item, 0 when empty.
    int32_t Top() const { return count ? positions[1] : 0; }
    Item ItemOf(int32_t handle) const { return IsQueued(handle) ? entries[handle].item : Item(); }

    // Answers the item's handle, 0 when the heap is full.
    template<class Compare>
    int32_t Insert(Item item, Compare compare);
    template<class Compare>
    void Remove(int32_t handle, Compare compare);

    // Bulk loading of a new heap: appended items are in no order until Heapify.
    int32_t AppendUnsorted(Item item);
    template<class Compare>
    void Heapify(Compare compare);

private:
    struct Entry {
        Item item;
        int32_t slot; // of a free handle: the next free one, 0 for the handle that follows
    };

    bool IsQueued(int32_t handle) const;
    int32_t TakeHandle();
    Item& ItemAt(int32_t slot) { return entries[positions[slot]].item; }
    void Exchange(int32_t a, int32_t b);
    template<class Compare>
    void SiftUp(int32_t slot, Compare compare);
    template<class Compare>
    void SiftDown(int32_t slot, Compare compare);

    int32_t count = 0;
    int32_t freeHandle = 1;
    int32_t limit; // handles and slots stay below it
    Entry* entries;
    int32_t* positions; // the handles in heap order, from slot 1
};

template<class Item>
SweepHeap<Item>::SweepHeap(int32_t size) : limit(size + 2)
{
    entries = static_cast<Entry*>(AllocateBlock(static_cast<std::size_t>(limit) * sizeof(Entry)));
    positions = static_cast<int32_t*>(AllocateBlock(static_cast<std::size_t>(limit) * sizeof(int32_t)));
    if (entries && positions)
        entries[1].slot = 0;
    else
        limit = 0;
}

template<class Item>
SweepHeap<Item>::~SweepHeap()
{
    ReleaseBlock(entries);
    ReleaseBlock(positions);
}

template<class Item>
template<class Compare>
int32_t SweepHeap<Item>::Insert(Item item, Compare compare)
{
    const int32_t handle = TakeHandle();
    if (!handle)
        return 0;
    ++count;
    entries[handle] = {item, count};
    positions[count] = handle;
    SiftUp(count, compare);
    return handle;
}

template<class Item>
template<class Compare>
void SweepHeap<Item>::Remove(int32_t handle, Compare compare)
{
    if (!IsQueued(handle))
        return;
    const int32_t slot = entries[handle].slot;
    Exchange(slot, count);
    entries[handle].slot = std::exchange(freeHandle, handle);
    --count;
    if (slot <= count) {
        SiftDown(slot, compare);
        SiftUp(slot, compare);
    }
}

template<class Item>
int32_t SweepHeap<Item>::AppendUnsorted(Item item)
{
    if (count + 2 >= limit)
        return 0;
    ++count;
    entries[count] = {item, count};
    positions[count] = count;
    return count;
}

template<class Item>
template<class Compare>
void SweepHeap<Item>::Heapify(Compare compare)
{
    if (limit == 0)
        return;
    freeHandle = count + 1;
    entries[freeHandle].slot = 0;
    for (int32_t slot = count / 2; slot >= 1; --slot)
        SiftDown(slot, compare);
}

// A released handle's link may look like a slot, but the slot holds another handle then.
template<class Item>
bool SweepHeap<Item>::IsQueued(int32_t handle) const
{
    if (handle < 1 || handle >= limit)
        return false;
    const int32_t slot = entries[handle].slot;
    return slot >= 1 && slot <= count && positions[slot] == handle;
}

template<class Item>
int32_t SweepHeap<Item>::TakeHandle()
{
    const int32_t handle = freeHandle;
    if (handle >= limit)
        return 0;
    if (entries[handle].slot != 0) {
        freeHandle = entries[handle].slot;
        return handle;
    }
    if (handle + 1 >= limit)
        return 0;
    freeHandle = handle + 1;
    entries[freeHandle].slot = 0;
    return handle;
}

template<class Item>
void SweepHeap<Item>::Exchange(int32_t a, int32_t b)
{
    std::swap(positions[a], positions[b]);
    entries[positions[a]].slot = a;
    entries[positions[b]].slot = b;
}

template<class Item>
template<class Compare>
void SweepHeap<Item>::SiftUp(int32_t slot, Compare compare)
{
    while (slot > 1 && compare(ItemAt(slot), ItemAt(slot / 2)) == kComesBefore) {
        Exchange(slot, slot / 2);
        slot /= 2;
    }
}

template<class Item>
template<class Compare>
void SweepHeap<Item>::SiftDown(int32_t slot, Compare compare)
{
    while (slot <= count / 2) {
        int32_t child = 2 * slot;
        if (child + 1 <= count && compare(ItemAt(child), ItemAt(child + 1)) != kComesBefore)
            ++child;
        if (compare(ItemAt(slot), ItemAt(child)) != kComesAfter)
            return;
        Exchange(slot, child);
        slot = child;
    }
}
