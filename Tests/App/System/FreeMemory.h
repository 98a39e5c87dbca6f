#pragma once

#include <cstdint>
#include <cstring>
#include <fstream>
#include <memory>
#include <unistd.h>
#include <vector>

// For tests of what becomes of memory that was freed. The sanitizer has a heap of its own, which keeps it.
#ifdef __SANITIZE_ADDRESS__
constexpr bool kHeapGivesMemoryBack = false;
#else
constexpr bool kHeapGivesMemoryBack = true;
#endif

constexpr int64_t kFreedBytes = 64 << 20;

// Bytes that the process has in memory.
inline int64_t ResidentBytes()
{
    int64_t pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

// Allocates that much in small blocks and frees them.
inline void LeaveFreedBlocks()
{
    constexpr int64_t kBlockSize = 4000;
    std::vector<std::unique_ptr<char[]>> blocks(kFreedBytes / kBlockSize);
    for (auto& block : blocks) {
        block.reset(new char[kBlockSize]);
        std::memset(block.get(), 1, kBlockSize);
    }
}
