#pragma once

#include "Graphics/Raster/Memory.h"

#include <cstdlib>

// A client's memory record that counts its blocks and can run dry.
class TestMemory {
public:
    TestMemory() : record{Alloc, Free, this} {}
    TestMemory(const TestMemory&) = delete;

    operator const PVXMemRecord*() const { return &record; }

    int blocks = 0;        // not yet given back
    int allocs = 0;        // asked for and granted
    int allowed = 1 << 30; // how many more are granted
    int most = 1 << 30;    // that there may be at once

private:
    static void* Alloc(uint32_t size, void* data)
    {
        auto* memory = static_cast<TestMemory*>(data);
        if (memory->allowed <= 0 || memory->blocks >= memory->most)
            return nullptr;
        --memory->allowed;
        ++memory->blocks;
        ++memory->allocs;
        return std::malloc(size);
    }
    static void Free(void* block, void* data)
    {
        --static_cast<TestMemory*>(data)->blocks;
        std::free(block);
    }

    PVXMemRecord record;
};
