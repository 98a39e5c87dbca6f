/*
 * Holds work back until the scan reaches its row: one linked stack of pooled elements for each
 * row, worked off from the last row down to 0. Until Init has succeeded currentRow is negative,
 * and what is added is freed at once. NiProcessBucket hands the data to `enter`, Clear to `free`.
 */
#include "PlugIns/Raster/Library/Scan/YSortList.h"

// The records of a scene exceed the cache by far, and rows take them in no order that a processor could foresee.
static void Prefetch(const void* record)
{
    constexpr int kLine = 64, kLines = 3; // bytes; as many as the records of a polygon have
    for (int line = 0; line < kLines; ++line)
        __builtin_prefetch(static_cast<const char*>(record) + line * kLine);
}

bool NiYSortList::Init(int rows)
{
    if (!buckets.Resize(rows))
        return false;
    currentRow = rows - 1;
    return true;
}

NiStatus NiYSortList::NiYSortAdd(const NiYSortElement& element, int row)
{
    NiYSortElement* added = currentRow >= 0 ? pool.New(element) : nullptr;
    if (!added) {
        element.free(skeleton, element.data);
        return currentRow >= 0 ? NO_YSORT_ELEMENTS : NI_OK;
    }
    // With currentRow 5, row 9 goes into bucket 5 and row -3 into bucket 0.
    added->next = std::exchange(buckets[std::clamp(row, 0, currentRow)], added);
    return NI_OK;
}

NiYSortElement NiYSortList::Pop(NiYSortElement*& bucket)
{
    const NiYSortElement element = *bucket;
    pool.Delete(std::exchange(bucket, element.next));
    return element;
}

NiStatus NiYSortList::NiProcessBucket()
{
    while (buckets[currentRow]) {
        // Off the list before `enter` runs, which may add to this very bucket. After a failure the
        // rest still waits, for Clear.
        const NiYSortElement element = Pop(buckets[currentRow]);
        if (const NiYSortElement* const following = buckets[currentRow]) {
            Prefetch(following->data);
            Prefetch(following->readNext);
            __builtin_prefetch(following->next);
        }
        if (NiStatus status = element.enter(skeleton, element.data))
            return status;
    }
    --currentRow;
    return NI_OK;
}

void NiYSortList::Clear()
{
    for (NiYSortElement*& bucket : buckets) {
        while (bucket) {
            const NiYSortElement element = Pop(bucket);
            element.free(skeleton, element.data);
        }
    }
    currentRow = int(buckets.size()) - 1;
}
