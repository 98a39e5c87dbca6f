#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"

struct NiSkeleton;

// Work that waits for a row. Exactly one of the two procedures is called, and takes the data over.
struct NiYSortElement {
    NiStatus (*enter)(NiSkeleton&, void* data);
    void (*free)(NiSkeleton&, void* data);
    void* data;
    const void* readNext; // what `enter` reads behind the data
    NiYSortElement* next = nullptr;
};

// Row r is sampled at y = r, and the scan goes downward: what begins at y is first seen in the row strictly below.
constexpr int NiFirstRowBelow(NiFixed y)
{
    return int((int64_t(y) - 1) >> 16);
}

// A bucket of elements for each row that the scan has still to enter.
class NiYSortList {
public:
    explicit NiYSortList(NiSkeleton& skeleton) : skeleton(skeleton) {}

    bool Init(int rows);

    // The highest row that still takes elements; negative after the last.
    int CurrentRow() const { return currentRow; }

    // What comes too late for its row enters at the current one. Frees the data when there is no such row, or no memory
    // (NO_YSORT_ELEMENTS).
    NiStatus NiYSortAdd(const NiYSortElement& element, int row);

    // Also those that are added to it meanwhile. Then the row below is the current one.
    NiStatus NiProcessBucket();

    // Frees what waits, and begins at the top again.
    void Clear();

private:
    static constexpr int kFirstChunk = 20, kLaterChunks = 80;

    NiYSortElement Pop(NiYSortElement*& bucket);

    NiSkeleton& skeleton;
    NiPool<NiYSortElement> pool{kFirstChunk, kLaterChunks};
    NiArray<NiYSortElement*> buckets;
    int currentRow = -1;
};
