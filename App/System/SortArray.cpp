#include "App/System/SortArray.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>

namespace {

// A merge sort that borrows room for half of the elements; where even that is not to be had, elements
// are inserted one by one.
class Sorter {
public:
    Sorter(std::size_t elementSize, int (*compare)(const void* a, const void* b), char* room)
        : size(elementSize),
          compare(compare),
          room(room)
    {
    }

    void Merge(char* base, std::size_t count) const
    {
        if (count <= kInsertionCount) {
            Insert(base, count);
            return;
        }
        const std::size_t half = count / 2;
        char* const middle = base + half * size;
        Merge(base, half);
        Merge(middle, count - half);
        if (compare(middle - size, middle) > 0)
            MergeHalves(base, half, base + count * size);
    }

    void Insert(char* base, std::size_t count) const
    {
        for (std::size_t sorted = 1; sorted < count; ++sorted) {
            char* const next = base + sorted * size;
            if (compare(next - size, next) <= 0)
                continue;
            MoveDown(next, EndOfNotAfter(base, sorted, next));
        }
    }

private:
    static constexpr std::size_t kInsertionCount = 8;

    // Most arrays hold pointers, which are copied without a call.
    void Copy(char* to, const char* from) const
    {
        if (size == sizeof(void*))
            std::memcpy(to, from, sizeof(void*));
        else
            std::memcpy(to, from, size);
    }

    // The elements between give way.
    void MoveDown(char* from, char* to) const
    {
        char moved[128];
        if (size > sizeof moved) {
            std::rotate(to, from, from + size);
            return;
        }
        Copy(moved, from);
        std::memmove(to + size, to, static_cast<std::size_t>(from - to));
        Copy(to, moved);
    }

    void MergeHalves(char* out, std::size_t half, const char* end) const
    {
        std::memcpy(room, out, half * size);
        const char* left = room;
        const char* const leftEnd = room + half * size;
        const char* right = out + half * size;
        while (left < leftEnd && right < end) {
            const char*& next = compare(left, right) <= 0 ? left : right;
            Copy(out, next);
            next += size;
            out += size;
        }
        std::memcpy(out, left, static_cast<std::size_t>(leftEnd - left));
    }

    char* EndOfNotAfter(char* base, std::size_t count, const char* element) const
    {
        while (count > 0) {
            const std::size_t half = count / 2;
            if (compare(base + half * size, element) <= 0) {
                base += (half + 1) * size;
                count -= half + 1;
            } else {
                count = half;
            }
        }
        return base;
    }

    std::size_t size;
    int (*compare)(const void* a, const void* b);
    char* room;
};

} // namespace

void SortArray(void* base, std::size_t count, std::size_t elementSize, int (*compare)(const void* a, const void* b))
{
    if (count < 2)
        return;
    char* const elements = static_cast<char*>(base);
    alignas(16) char smallRoom[1024];
    const std::size_t roomNeeded = count / 2 * elementSize;
    if (roomNeeded <= sizeof smallRoom) {
        Sorter(elementSize, compare, smallRoom).Merge(elements, count);
        return;
    }
    const std::unique_ptr<char, void (*)(void*)> room(static_cast<char*>(std::malloc(roomNeeded)), std::free);
    if (room)
        Sorter(elementSize, compare, room.get()).Merge(elements, count);
    else
        Sorter(elementSize, compare, nullptr).Insert(elements, count);
}

int BinarySearch(const void* base, int count, std::size_t elementSize,
                 int (*compare)(const void* element, const void* key), const void* key, int& last)
{
    const auto compareAt = [&](int index) {
        return last = compare(static_cast<const char*>(base) + static_cast<std::size_t>(index) * elementSize, key);
    };
    if (count < 1) {
        last = 1;
        return -1;
    }
    if (compareAt(0) >= 0)
        return last > 0 ? -1 : 0;
    if (compareAt(count - 1) <= 0)
        return count - 1;
    int low = 0;
    int high = count - 1;
    while (high - 1 > low) {
        const int middle = low + (high - low) / 2;
        if (compareAt(middle) == 0)
            return middle;
        (last > 0 ? high : low) = middle;
    }
    return low;
}
