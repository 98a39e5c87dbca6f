/*
 * Keeps its elements in one block and moves them to a larger one when it is full. Whatever needs
 * more room goes through Reserve, so pointers and references into the array hold only until it
 * next grows. The capacity also decides which allocator a block belongs to, so it must always
 * match the storage.
 */
#pragma once

#include "App/PlanarMap/Support/EngineMemory.h"
#include "App/PlanarMap/Support/RecordMemory.h"

#include <algorithm>
#include <cstdint>
#include <type_traits>

// A growable array of plain records for the length of one operation: it frees itself on every way out.
// Even a run on a few lines needs dozens of them, so short ones don't ask the host for their storage.
template<class Element>
class EngineArray {
    // Elements are copied into raw storage and dropped without a destructor call.
    static_assert(std::is_trivially_copyable_v<Element>);

public:
    EngineArray() = default;
    EngineArray(const EngineArray&) = delete;
    EngineArray& operator=(const EngineArray&) = delete;
    ~EngineArray() { Release(); }

    int32_t Count() const { return count; }
    Element* begin() { return storage; }
    Element* end() { return storage + count; }
    const Element* begin() const { return storage; }
    const Element* end() const { return storage + count; }
    Element& operator[](int32_t i) { return storage[i]; }
    const Element& operator[](int32_t i) const { return storage[i]; }

    void Reserve(int32_t needed)
    {
        if (needed <= capacity)
            return;
        // At least doubling keeps repeated appending cheap: 16, 32, 64 and so on.
        const int64_t larger = std::max<int64_t>({kFirstCapacity, needed, 2 * capacity});
        // The members change only after the copy, so a failure in Take leaves the array as it was.
        Element* const moved = Take(larger);
        std::copy_n(storage, count, moved);
        Give(storage, capacity);
        storage = moved;
        capacity = larger;
    }
    void Append(const Element& element)
    {
        if (count == capacity) {
            const Element kept = element; // it may be one of ours
            Reserve(count + 1);
            storage[count++] = kept;
        } else {
            storage[count++] = element;
        }
    }
    // The elements must not lie in this array, as Reserve may give their storage back before they
    // are copied.
    void Append(const Element* elements, int32_t n)
    {
        Reserve(count + n);
        std::copy(elements, elements + n, storage + count);
        count += n;
    }
    // i may equal the count, which appends.
    void Insert(int32_t i, const Element& element)
    {
        const Element kept = element;
        Reserve(count + 1);
        std::copy_backward(storage + i, storage + count, storage + count + 1);
        storage[i] = kept;
        ++count;
    }
    void Remove(int32_t i)
    {
        std::copy(storage + i + 1, storage + count, storage + i);
        --count;
    }
    void Resize(int32_t size) // new elements are left as they come
    {
        Reserve(size);
        count = size;
    }
    // The array is empty afterwards and can be filled again.
    void Release()
    {
        Give(storage, capacity);
        storage = nullptr;
        capacity = count = 0;
    }
    // Overwrites the elements already there as well.
    void Fill(int32_t size, const Element& element)
    {
        Resize(size);
        std::fill_n(storage, count, element);
    }

private:
    static constexpr int64_t kFirstCapacity = 16;
    static constexpr std::size_t kShort = 4096; // bytes

    static Element* Take(int64_t n)
    {
        const std::size_t size = n * sizeof(Element);
        return static_cast<Element*>(size <= kShort ? TakeRecord(size) : malloc1(size));
    }
    // The size must be the one used in Take, since it selects the allocator: 512 elements of 8
    // bytes are still a record, 513 are not.
    static void Give(Element* elements, int64_t n)
    {
        const std::size_t size = n * sizeof(Element);
        if (elements && size <= kShort)
            GiveRecord(elements, size);
        else if (elements)
            free1(elements, size);
    }

    Element* storage = nullptr;
    int64_t capacity = 0;
    int32_t count = 0;
};
