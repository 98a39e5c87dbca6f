/*
 * Holds items in one block of raw memory in which the first `count` places are constructed and the
 * rest, up to `capacity`, are not. Whatever adds items asks MakeRoom first and constructs them
 * only after it succeeds, so a failure leaves the array as it was. Growing moves the items to a
 * new block, which ends the life of pointers, spans and references into the old one.
 */
#pragma once

#include "PlugIns/Raster/Library/Core/Memory.h"

#include <algorithm>
#include <span>

// A growing array in the library's memory. What may grow it answers false, and changes nothing, when memory is short.
template<class T>
class NiArray {
public:
    NiArray() = default;
    NiArray(NiArray&& other) noexcept { Swap(other); }
    NiArray& operator=(NiArray&& other) noexcept
    {
        // The temporary takes the new items and leaves with the old ones, which its destructor
        // frees. Moving an array onto itself keeps its items.
        NiArray(std::move(other)).Swap(*this);
        return *this;
    }
    ~NiArray()
    {
        Clear();
        NiFreeBytes(items);
    }

    size_t size() const { return count; }
    bool empty() const { return count == 0; }
    T* data() const { return items; }
    T* begin() const { return items; }
    T* end() const { return items + count; }
    T& back() const { return items[count - 1]; }
    T& operator[](size_t index) const { return items[index]; }

    [[nodiscard]] bool Reserve(size_t wanted)
    {
        if (wanted <= capacity)
            return true;
        // The division keeps the byte count from overflowing.
        T* larger = wanted <= SIZE_MAX / sizeof(T) ? static_cast<T*>(NiAllocBytes(wanted * sizeof(T))) : nullptr;
        if (!larger)
            return false;
        std::uninitialized_move_n(items, count, larger);
        std::destroy_n(items, count);
        NiFreeBytes(std::exchange(items, larger));
        capacity = wanted;
        return true;
    }

    // New items are zero, or what their type starts with.
    [[nodiscard]] bool Resize(size_t wanted)
    {
        if (!MakeRoom(wanted))
            return false;
        if (wanted > count)
            std::uninitialized_value_construct_n(items + count, wanted - count);
        else
            std::destroy_n(items + wanted, count - wanted);
        count = wanted;
        return true;
    }

    [[nodiscard]] bool Append(T item)
    {
        if (!MakeRoom(count + 1))
            return false;
        // The item came by value, so it may be a copy of one in this array even if MakeRoom has
        // just moved them all.
        new (items + count++) T(std::move(item));
        return true;
    }

    [[nodiscard]] bool AppendAll(std::span<const T> added) // not its own
    {
        if (!MakeRoom(count + added.size()))
            return false;
        std::uninitialized_copy(added.begin(), added.end(), end());
        count += added.size();
        return true;
    }

    // The array must not be empty, or the count would wrap round.
    void RemoveLast() { items[--count].~T(); }

    // Keeps the room.
    void Clear() { std::destroy_n(items, std::exchange(count, 0)); }

    void Swap(NiArray& other) noexcept
    {
        std::swap(items, other.items);
        std::swap(count, other.count);
        std::swap(capacity, other.capacity);
    }

private:
    // Doubling keeps repeated appends cheap: from 8, a wish for 9 makes room for 16, and one for
    // 20 makes room for 20.
    bool MakeRoom(size_t wanted) { return wanted <= capacity || Reserve(std::max(wanted, 2 * capacity)); }

    T* items = nullptr;
    size_t count = 0;
    size_t capacity = 0;
};
