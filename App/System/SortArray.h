#pragma once

#include <cstddef>

// Sorts an array in place, keeping the order of equal elements. `compare` answers negative, zero or positive.
void SortArray(void* base, std::size_t count, std::size_t elementSize, int (*compare)(const void* a, const void* b));

// Finds the last element that is not behind the key in a sorted array; -1 when the key comes before
// all. `last` receives the answer of the comparison that decided, 0 for an equal element.
int BinarySearch(const void* base, int count, std::size_t elementSize,
                 int (*compare)(const void* element, const void* key), const void* key, int& last);
