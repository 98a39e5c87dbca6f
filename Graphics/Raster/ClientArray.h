/*
 * Owns one block from the client's memory and frees it at the end, so it cannot be copied, and the
 * memory record must outlive it. Elements are never constructed or destroyed.
 */
#pragma once

#include "Graphics/Raster/Memory.h"

#include <algorithm>

// A growing array of plain values in the client's memory. It keeps its block when it is emptied.
template<class T>
class ClientArray {
public:
    explicit ClientArray(const PVXMemRecord* memory) : memory(memory) {}
    ClientArray(const ClientArray&) = delete;
    ClientArray& operator=(const ClientArray&) = delete;
    ~ClientArray() { PVXDeletePtr(memory, block); }

    // Room for more; Add needs it.
    bool Reserve(int32_t more)
    {
        if (more <= capacity - count)
            return true;
        constexpr int64_t kLeast = 8;
        // At least doubles, so that adding one by one seldom resizes: a full array of 8 goes to
        // 16. The sum is in 64 bits and cannot overflow before it is checked.
        const int64_t wanted = std::max({int64_t(count) + more, 2 * int64_t(capacity), kLeast});
        if (wanted > int64_t(INT32_MAX / sizeof(T)) || !PVXResizePtr(memory, block, size_t(wanted) * sizeof(T)))
            return false;
        capacity = int32_t(wanted);
        return true;
    }
    void Add(const T& value) { Data()[count++] = value; }
    void RemoveLast() { --count; }
    void Clear() { count = 0; }

    int32_t Count() const { return count; }
    bool IsEmpty() const { return count == 0; }
    T* Data() const { return static_cast<T*>(block); }
    T& operator[](int32_t i) const { return Data()[i]; }

private:
    const PVXMemRecord* memory;
    void* block = nullptr;
    int32_t count = 0;
    int32_t capacity = 0;
};
