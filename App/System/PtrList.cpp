/*
 * Serves list arrays from pools of fixed capacity, larger ones from the common allocator. Release
 * finds the pool by capacity alone, so callers must hand back the exact value they got.
 */
#include "App/System/PtrList.h"

#include "App/System/BlockMgr.h"

constexpr std::size_t kSlotSize = 8;

struct ArrayPool {
    int32_t capacity;
    BlockMgr elements;
};

// Capacities must rise, so that the first fit is the smallest: 12 items get 25 slots.
static constinit ArrayPool PtrListArrayPools[] = {
    {5, {5 * kSlotSize, 100, 300}},  {10, {10 * kSlotSize, 75, 250}}, {25, {25 * kSlotSize, 50, 150}},
    {40, {40 * kSlotSize, 20, 60}},  {70, {70 * kSlotSize, 15, 60}},  {90, {90 * kSlotSize, 5, 30}},
    {110, {110 * kSlotSize, 5, 15}}, {140, {140 * kSlotSize, 5, 15}},
};

void* AllocateListArray(int32_t wanted, int32_t& capacity)
{
    for (ArrayPool& pool : PtrListArrayPools)
        if (wanted <= pool.capacity) {
            // Changed even when the pool then answers null.
            capacity = pool.capacity;
            return pool.elements.Alloc();
        }
    capacity = wanted;
    return AllocateBlock(static_cast<std::size_t>(wanted) * kSlotSize);
}

void ReleaseListArray(void* array, int32_t capacity)
{
    for (ArrayPool& pool : PtrListArrayPools)
        if (capacity == pool.capacity) {
            pool.elements.Free(array);
            return;
        }
    ReleaseBlock(array);
}
