#pragma once

#include "App/PlanarMap/Support/EngineRandom.h"

#include <cstdint>
#include <utility>

// Quicksort with random pivots; cmp(a, b) answers a negative number, 0 or a positive one. The order of
// equal elements is not defined.
template<class Element, class Compare>
void srtran(Element* base, int32_t n, Compare&& cmp)
{
    int32_t lo = 0, hi = n;
    while (hi - lo >= 2) {
        std::swap(base[lo], base[lo + rannxt() % (hi - lo)]);
        int32_t i = lo, j = hi;
        for (;;) {
            do
                ++i;
            while (i < hi && cmp(base[i], base[lo]) < 0);
            do
                --j;
            while (j > lo && cmp(base[j], base[lo]) > 0);
            if (j <= i)
                break;
            std::swap(base[i], base[j]);
        }
        std::swap(base[lo], base[j]);
        // The smaller side goes into the recursion, so its depth stays logarithmic.
        if (j - lo < hi - (j + 1)) {
            srtran(base + lo, j - lo, cmp);
            lo = j + 1;
        } else {
            srtran(base + j + 1, hi - (j + 1), cmp);
            hi = j;
        }
    }
}

// The element for which cmp(key, element) is 0 in a sorted array, or null.
template<class Key, class Element, class Compare>
Element* srtfin(const Key& key, Element* base, int32_t n, Compare&& cmp)
{
    int32_t lo = 0, hi = n;
    while (lo < hi) {
        const int32_t mid = lo + (hi - lo - 1) / 2;
        const int32_t order = cmp(key, base[mid]);
        if (order == 0)
            return base + mid;
        if (order > 0)
            lo = mid + 1;
        else
            hi = mid;
    }
    return nullptr;
}
