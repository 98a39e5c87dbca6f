#pragma once

#include "Graphics/Raster/Memory.h"

#include <algorithm>

// The caller's scratch slot as a place for arrays: it only grows, and keeps its contents when it does.
class ScratchBlock {
public:
    ScratchBlock(void*& slot, const PVXMemRecord* memory) : slot(slot), memory(memory), available(PVXPtrSize(slot)) {}

    bool Reserve(size_t size) { return size <= available || Grow(std::max(size + size / 2, kLeastSize)); }
    template<class T>
    T* At(size_t offset) const
    {
        return static_cast<T*>(static_cast<void*>(static_cast<char*>(slot) + offset));
    }

private:
    static constexpr size_t kLeastSize = 8192;

    bool Grow(size_t size)
    {
        if (!PVXResizePtr(memory, slot, size))
            return false;
        available = size;
        return true;
    }

    void*& slot;
    const PVXMemRecord* memory;
    size_t available;
};
