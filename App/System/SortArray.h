#pragma once

#include <algorithm>
#include <cstddef>

// Sorts an array in place, keeping the order of equal elements. `compare` answers negative, zero or positive.
template<class Element>
void SortArray(Element* elements, std::size_t count, int (*compare)(const void* a, const void* b))
{
    std::stable_sort(elements, elements + count,
                     [compare](const Element& a, const Element& b) { return compare(&a, &b) < 0; });
}

// Finds the last element that is not behind the key in a sorted array; -1 when the key comes before
// all. `last` receives the answer of the comparison that decided, 0 for an equal element.
int BinarySearch(const void* base, int count, std::size_t elementSize,
                 int (*compare)(const void* element, const void* key), const void* key, int& last);
