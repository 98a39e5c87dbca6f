#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <new>
#include <string_view>
#include <utility>

// The library throws nothing: whatever allocates answers null or false when memory is short.

// Where the memory comes from; the C library's until an application says otherwise.
struct NiMemoryHooks {
    void* (*allocate)(size_t size);
    void* (*reallocate)(void* block, size_t size); // a failure leaves the block valid
    void (*free)(void* block);
    bool areForLargeBlocks = false; // the library then cuts its small ones from such
};

// Answers the hooks before. Only while the library holds no block.
NiMemoryHooks NfSetMemoryHooks(const NiMemoryHooks& hooks);

struct NiMemoryTotals {
    int64_t current = 0; // bytes
    int64_t peak = 0;
};

NiMemoryTotals& NiMemoryInUse();

void* NiAllocBytes(size_t size);                // not cleared
void* NiReallocBytes(void* block, size_t size); // null for a null block; a failure leaves the block valid
void NiFreeBytes(void* block);                  // ignores null

// Writes the time and the totals to NiDebugLog, if an application has opened that.
inline FILE* NiDebugLog = nullptr;
void NiTimerReport(const char* label);

template<class T, class... Arguments>
T* NiNew(Arguments&&... arguments)
{
    void* block = NiAllocBytes(sizeof(T));
    return block ? new (block) T(std::forward<Arguments>(arguments)...) : nullptr;
}

template<class T>
void NiDelete(T* value)
{
    if (value)
        value->~T();
    NiFreeBytes(value);
}

struct NiDeleter {
    template<class T>
    void operator()(T* value) const
    {
        NiDelete(value);
    }
};

// Owns what NiNew made, or plain values from NiAllocBytes.
template<class T>
using NiOwned = std::unique_ptr<T, NiDeleter>;

using NiText = NiOwned<char>;

// With a terminator.
NiText NiCopyText(std::string_view text);
