#pragma once

#include "Graphics/Raster/Memory.h"

#include <cstdlib>

// A client's memory that counts its blocks and can run out.
class CountingMemory {
public:
    CountingMemory() = default;
    CountingMemory(const CountingMemory&) = delete;

    operator const PVXMemRecord*() const { return &record; }

    int blocks = 0;     // taken and not given back
    int taken = 0;      // taken in all
    int left = 1000000; // how many more there are

private:
    static void* Alloc(uint32_t size, void* self)
    {
        auto* memory = static_cast<CountingMemory*>(self);
        if (memory->left <= 0)
            return nullptr;
        --memory->left;
        ++memory->blocks;
        ++memory->taken;
        return std::malloc(size);
    }
    static void Free(void* block, void* self)
    {
        --static_cast<CountingMemory*>(self)->blocks;
        std::free(block);
    }

    PVXMemRecord record = {Alloc, Free, this};
};
