#pragma once

#include "PlugIns/Raster/Library/Core/Memory.h"

#include <functional>

// While it exists, the library's blocks are counted and one of its allocations can be made to fail.
class ScarceMemory {
public:
    explicit ScarceMemory(int64_t failingAllocation = -1); // from 0
    ~ScarceMemory();

    bool HasFailed() const;
    int64_t BlocksOut() const;

private:
    NiMemoryHooks before;
};

// Runs `work` again and again, with each of its allocations failing in turn (or every `stride`th), and expects every
// block back each time. Answers the number of runs.
int ExpectNoLeakAtAnyFailure(const std::function<void(const ScarceMemory&)>& work, int stride = 1);
