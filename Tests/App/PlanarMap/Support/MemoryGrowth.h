#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>
#include <malloc.h>

// By how much `body` raises what the process has allocated, every time anew.
template<class Body>
std::size_t MemoryGrowth(Body&& body)
{
    body();
    std::size_t growth = std::numeric_limits<std::size_t>::max();
    for (int i = 0; i < 3 && growth != 0; ++i) {
        const std::size_t used = mallinfo2().uordblks;
        body();
        growth = std::min(growth, std::max(mallinfo2().uordblks, used) - used);
    }
    return growth;
}
