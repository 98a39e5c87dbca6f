#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>
#include <malloc.h>

// What the process has allocated, in its heap and beside it. Nothing is counted with the sanitizer's heap.
inline std::size_t AllocatedBytes()
{
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

// By how much `body` raises that, every time anew.
template<class Body>
std::size_t MemoryGrowth(Body&& body)
{
    body();
    std::size_t growth = std::numeric_limits<std::size_t>::max();
    for (int i = 0; i < 3 && growth != 0; ++i) {
        const std::size_t used = AllocatedBytes();
        body();
        growth = std::min(growth, std::max(AllocatedBytes(), used) - used);
    }
    return growth;
}
