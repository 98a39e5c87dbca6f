/*
 * Holds its elements in one block that may move when it grows, so pointers and iterators into it
 * last only until the next growth. Appending, resizing and filling get their room from Reserve,
 * which raises the capacity but leaves count to its callers.
 */
#pragma once

#include "App/PlanarMap/EngineMemory.h"

#include <algorithm>
#include <cstdint>
#include <type_traits>

// A growable array of plain records on the engine's allocator, for the length of one operation: it frees
// itself on every way out.
template<class Element>
class EngineArray {
    // Growth hands the storage to realloc1 as bytes and no element's destructor runs, which suits
    // only such types.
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
        // Doubling keeps moves rare when elements come one at a time: with a capacity of 16, a
        // need of 17 gives 32, while a need of 40 gives 40.
        const int64_t larger = std::max<int64_t>({kFirstCapacity, needed, 2 * capacity});
        storage = static_cast<Element*>(realloc1(storage, capacity * sizeof(Element), larger * sizeof(Element)));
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
    void Append(const Element* elements, int32_t n)
    {
        // The source must lie outside this array, for growth may move the storage before the copy
        // reads it.
        Reserve(count + n);
        std::copy(elements, elements + n, storage + count);
        count += n;
    }
    void Resize(int32_t size) // new elements are left as they come
    {
        // A smaller size only lowers count; the capacity stays.
        Reserve(size);
        count = size;
    }
    void Release()
    {
        if (storage)
            destroy1(storage, capacity);
        storage = nullptr;
        capacity = count = 0;
    }
    void Fill(int32_t size, const Element& element)
    {
        Resize(size);
        std::fill_n(storage, count, element);
    }

private:
    static constexpr int64_t kFirstCapacity = 16;

    Element* storage = nullptr;
    int64_t capacity = 0;
    int32_t count = 0;
};
