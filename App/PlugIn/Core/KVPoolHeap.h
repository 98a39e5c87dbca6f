#pragma once

#include "App/PlugIn/Core/KVList.h"

struct PoolHeapBlock {
    static constexpr char kTag[] = "a PoolHeapBlock";
    static constexpr int32_t kSize = 30000;

    PoolHeapBlock* next;
    int32_t used;
    char data[kSize];
};

// A store that only grows: what is copied into it stays where it is until the whole is disposed.
struct KVPoolHeap : KVList<PoolHeapBlock> {
    static constexpr char kTag[] = "an KVPoolHeap";
};

KVErr KVNewPoolHeap(KVPoolHeap** heap);
KVErr KVDisposePoolHeap(KVPoolHeap* heap);
KVErr KVPoolHeapCopy(KVPoolHeap& heap, const char* data, size_t size, const char** copy);
bool KVPoolHeapContains(const KVPoolHeap& heap, const char* pointer);
