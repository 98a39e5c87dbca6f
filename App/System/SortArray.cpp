#include "App/System/SortArray.h"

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
