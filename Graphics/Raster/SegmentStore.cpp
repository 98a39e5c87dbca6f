/*
 * Manages the counted buffer that a path and its copies append to: New gives a store its first
 * room and one reference, Reserve grows it, and the last Release frees it.
 */
#include "Graphics/Raster/SegmentStore.h"

#include <algorithm>

namespace {

constexpr int32_t kFirstSegments = 40;
constexpr int32_t kMostSegments = 1 << 25; // more than a picture could show

} // namespace

PVXSegmentStore* PVXSegmentStore::New(const PVXMemRecord* memory)
{
    auto* const store = PVXNew<PVXSegmentStore>(memory);
    if (!store)
        return nullptr;
    store->memory = memory;
    if (store->Reserve(kFirstSegments))
        return store;
    store->Release();
    return nullptr;
}

void PVXSegmentStore::Release()
{
    if (--references > 0)
        return;
    PVXDeletePtr(memory, segments);
    PVXDeletePtr(memory, this);
}

bool PVXSegmentStore::Reserve(int32_t more)
{
    if (more <= capacity - used)
        return true;
    if (more > kMostSegments - used)
        return false;
    // Capacity at least doubles until it meets the cap: a full store of 40 grows to 80 for one
    // more segment and to 140 for a hundred. The caller advances used.
    const int32_t wanted = std::max(used + more, int32_t(std::min<int64_t>(int64_t(capacity) * 2, kMostSegments)));
    void* block = segments;
    if (!PVXResizePtr(memory, block, size_t(wanted) * sizeof(PVXSegment)))
        return false;
    segments = static_cast<PVXSegment*>(block);
    capacity = wanted;
    return true;
}
